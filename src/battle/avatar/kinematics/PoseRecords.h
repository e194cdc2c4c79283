/*
 * Keeps named positions and rotations as plain floats, and converts them from and to engine
 * vectors and quaternions. The constructors split the engine value into its components, and the
 * Create methods put them together again. OrientationData adds a position to a rotation record, so
 * it can be used where a RotationData is expected.
 */
#pragma once

#include <string>

#include "engine/math/Rotation.h"

// Poses as stored configurations hold them; they are looked up by their names.

struct PositionData {
  PositionData() = default;
  PositionData(std::string poseName, const engine::Vec3& position)
      : name(std::move(poseName)), PosX(position.x), PosY(position.y), PosZ(position.z) {}

  std::string name;
  float PosX = 0;
  float PosY = 0;
  float PosZ = 0;
  FIELDS(name, PosX, PosY, PosZ)

  engine::Vec3 CreatePosition() const { return {PosX, PosY, PosZ}; }
};

struct RotationData {
  RotationData() = default;
  RotationData(std::string poseName, const engine::Quat& rotation)
      : name(std::move(poseName)), QuatX(rotation.x), QuatY(rotation.y), QuatZ(rotation.z), QuatW(rotation.w) {}

  std::string name;
  float QuatX = 0;
  float QuatY = 0;
  float QuatZ = 0;
  // Zero by default too, so a record that was never filled gives four zeros, not the identity with
  // W = 1.
  float QuatW = 0;
  FIELDS(name, QuatX, QuatY, QuatZ, QuatW)

  // As stored, not normalised.
  engine::Quat CreateOrientation() const { return {QuatX, QuatY, QuatZ, QuatW}; }
};

struct OrientationData : RotationData {
  OrientationData() = default;
  OrientationData(std::string poseName, const engine::Vec3& position, const engine::Quat& rotation)
      : RotationData(std::move(poseName), rotation), PosX(position.x), PosY(position.y), PosZ(position.z) {}

  float PosX = 0;
  float PosY = 0;
  float PosZ = 0;
  FIELDS_WITH(RotationData, PosX, PosY, PosZ)

  engine::Vec3 CreatePosition() const { return {PosX, PosY, PosZ}; }
};
