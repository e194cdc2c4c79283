/*
 * Turns a pose into the server's keyed table and back, with a check of each value on the way in.
 */
#include "battle/core/movement/NetworkTransform.h"

#include "foundation/Utils.h"
#include "network/realtime/battle/Keys.h"

using Keys = TarskTransformKeys;

std::optional<NetworkTransform> NetworkTransform::FromHashtable(const engine::Table& data) {
  NetworkTransform pose;
  // Fails on a wrong type, and on NaN or infinity. The field is already overwritten by then, which
  // does no harm because a failure throws the whole pose away.
  const auto read = [&data](Keys key, float& field) {
    return data.At(key).Is<float>() && std::isfinite(field = data.Get<float>(key));
  };
  // A missing rotation key is accepted, but one that is there must hold a finite float, or the
  // whole pose is refused.
  const auto readIfThere = [&](Keys key, float& field) { return !data.Has(key) || read(key, field); };
  if (!read(Keys::X, pose.Position.x) || !read(Keys::Y, pose.Position.y) || !read(Keys::Z, pose.Position.z) ||
      !readIfThere(Keys::RotationX, pose.Rotation.x) || !readIfThere(Keys::RotationY, pose.Rotation.y) ||
      !readIfThere(Keys::RotationZ, pose.Rotation.z) ||
      (data.Has(Keys::Timestamp) && !data.At(Keys::Timestamp).Is<std::int64_t>())) {
    return {};
  }
  data.Read(Keys::Timestamp, pose.TimeStamp);
  return pose;
}

engine::Vec3 NetworkTransform::HashtableToVector3(const engine::Table& data) {
  return Vexil::Utils::FromHashtable(data);
}

// A table without RotationZ still reads back, since FromHashtable takes rotations as optional.
engine::Table NetworkTransform::ToHashtable(bool sendHeight) const {
  engine::Table table{{Keys::X, Position.x},         {Keys::Y, Position.y},        {Keys::Z, Position.z},
                      {Keys::RotationY, Rotation.y}, {Keys::Timestamp, TimeStamp}, {Keys::RotationX, Rotation.x}};
  if (sendHeight) {
    table[Keys::RotationZ] = Rotation.z;
  }
  return table;
}
