/*
 * Mixes moments of animation clips into one pose and writes it to the objects of a hierarchy. A
 * BoneTable numbers bones by name, and poses and rigs use those numbers as indices, so the table
 * must know its clips before Rig::Bind sizes the arrays and takes the rest pose. Add then sums
 * weighted samples on top of that rest pose, Finish turns the sums into a pose, ComeFrom and Cover
 * mix finished poses, and Apply writes the result.
 */
#include "engine/animation/Rig.h"

#include <algorithm>

namespace engine {

std::vector<int> BoneTable::NumbersOf(const AnimationClip& clip) {
  std::vector<int> result;
  for (const BoneTrack& track : clip.Tracks()) {
    // The size is read before the name is added, so it is the index which that name gets. A known
    // bone keeps its first number.
    const auto [place, added] = _numbers.emplace(track.Bone(), static_cast<int>(_names.size()));
    if (added) {
      _names.push_back(track.Bone());
    }
    result.push_back(place->second);
  }
  return result;
}

int BoneTable::Find(const std::string& bone) const {
  const auto found = _numbers.find(bone);
  return found == _numbers.end() ? -1 : found->second;
}

void Pose::Add(const AnimationClip& clip, const std::vector<int>& bones, float time, float weight, const Pose& rest) {
  // A bone has a track for its rotation, one for its position, or both side by side.
  for (std::size_t i = 0; i < bones.size(); ++i) {
    const std::size_t number = static_cast<std::size_t>(bones[i]);
    BonePose& bone = _bones[number];
    const BoneTrack& track = clip.Tracks()[i];
    // Only neighbours count as a pair. With the numbers 4, 4, 7 the first round takes both tracks
    // of bone 4 and skips one, so that its weight is added once.
    const bool hasBoth = i + 1 < bones.size() && bones[i + 1] == bones[i];
    Quat rotation = rest[number].Rotation;
    Vec3 position = rest[number].Position;
    for (const BoneTrack* part : {&track, hasBoth ? &clip.Tracks()[i + 1] : nullptr}) {
      if (part != nullptr) {
        const BoneTrack::Value value = part->Sample(time);
        if (part->What() == BoneTrack::Kind::Rotation) {
          rotation = rotation * Quat(value[0], value[1], value[2], value[3]).Normalised();
        } else {
          position += Vec3(value[0], value[1], value[2]);
        }
      }
    }
    // A quaternion and its negative are the same rotation; without the flip two nearly equal ones
    // could cancel out in the sum.
    const float side = Dot(bone.Rotation, rotation) < 0 ? -weight : weight;
    bone.Rotation = Quat(bone.Rotation.x + rotation.x * side, bone.Rotation.y + rotation.y * side,
                         bone.Rotation.z + rotation.z * side, bone.Rotation.w + rotation.w * side);
    bone.Position += position * weight;
    bone.Weight += weight;
    i += hasBoth ? 1 : 0;
  }
}

void Pose::Finish() {
  for (BonePose& bone : _bones) {
    if (bone.Weight > 0) {
      bone.Rotation = bone.Rotation.Normalised();
      // Positions 2 and 4 with weights 0.5 and 1.5 sum to 7, and 7 / 2 = 3.5. The rotation needs
      // only its length mended.
      bone.Position = bone.Position / bone.Weight;
      bone.Weight = std::min(bone.Weight, 1.0f);
    }
  }
}

void Pose::ComeFrom(const Pose& other, float factor) {
  for (std::size_t i = 0; i < _bones.size(); ++i) {
    const BonePose& from = other._bones[i];
    BonePose& to = _bones[i];
    const float weight = from.Weight + (to.Weight - from.Weight) * factor;
    // A bone that one side alone moves takes its stance from that side unmixed; only its weight
    // changes gradually.
    if (to.Weight <= 0) {
      to = from;
    } else if (from.Weight > 0) {
      to.Rotation = Lerp(from.Rotation, to.Rotation, factor);
      to.Position = from.Position + (to.Position - from.Position) * factor;
    }
    to.Weight = weight;
  }
}

void Pose::Cover(const Pose& top, float weight, const std::vector<char>& where) {
  for (std::size_t i = 0; i < _bones.size(); ++i) {
    const BonePose& over = top._bones[i];
    const float share = where[i] ? over.Weight * weight : 0;
    if (share >= 1) {
      _bones[i] = over;
    } else if (share > 0) {
      _bones[i].Rotation = Lerp(_bones[i].Rotation, over.Rotation, share);
      _bones[i].Position += (over.Position - _bones[i].Position) * share;
    }
  }
}

namespace {

void Find(const Object& object, const BoneTable& bones, std::vector<Ref<Object>>& found) {
  const int number = bones.Find(object.Name());
  // Parents come before children, and the first object of a name keeps the number.
  if (number >= 0 && !found[static_cast<std::size_t>(number)]) {
    found[static_cast<std::size_t>(number)] = Ref<Object>(const_cast<Object&>(object));
  }
  for (const std::unique_ptr<Object>& child : object.Children()) {
    Find(*child, bones, found);
  }
}

}  // namespace

void Rig::Bind(const Object& root, const BoneTable& bones) {
  _objects.assign(bones.Names().size(), nullptr);
  _rest = Pose(_objects.size());
  Find(root, bones, _objects);
  for (std::size_t i = 0; i < _objects.size(); ++i) {
    if (_objects[i]) {
      _rest[i] = {_objects[i]->LocalRotation(), _objects[i]->LocalPosition(), 1};
    }
  }
}

void Rig::Apply(const Pose& pose) const {
  for (std::size_t i = 0; i < _objects.size(); ++i) {
    if (Object* object = _objects[i].Get()) {
      object->SetLocalRotation(pose[i].Rotation);
      object->SetLocalPosition(pose[i].Position);
    }
  }
}

std::vector<char> Rig::Below(const std::vector<std::string>& names) const {
  // Without names each bone is marked.
  std::vector<char> result(_objects.size(), names.empty());
  for (std::size_t i = 0; i < _objects.size() && !names.empty(); ++i) {
    for (Ref<Object> object = _objects[i]; object && !result[i]; object = object->Parent()) {
      result[i] = std::find(names.begin(), names.end(), object->Name()) != names.end();
    }
  }
  return result;
}

}  // namespace engine
