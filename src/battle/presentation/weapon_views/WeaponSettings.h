#pragma once

#include <string>
#include <string_view>

#include "engine/core/Object.h"

namespace engine {
class Collider;
class RigidBody;
}  // namespace engine

// A model that the menu shows by itself.
class IInventoryItem {
 public:
  virtual ~IInventoryItem() = default;
  virtual engine::Vec3 DummyLocalRotation() const = 0;
};

// Marks the root of a third-look weapon or grenade, and tells how it falls and how the menu shows it.
class WeaponSettings : public engine::Component, public IInventoryItem {
 public:
  static constexpr std::string_view DUMMY_PREFIX = "Dummy_";
  static constexpr std::string_view DELETE_POSTFIX = "_delete";

  const engine::Ref<engine::Object>& DummyGO() const { return _dummyGO; }
  engine::Vec3 DummyLocalRotation() const override { return _dummyRotation; }
  const engine::Ref<engine::RigidBody>& RigidBody() const { return _rigidBody; }
  const engine::Ref<engine::Collider>& Collider() const { return _boxCollider; }
  float ShopScaleFactor() const { return _shopScaleFactor; }

  // Hands its values to another object, and ends.
  void MoveInfo(const engine::Ref<engine::Object>& target);
  std::string ToText() const override;

 protected:
  // Takes all from its own object.
  void OnAuthoring() override;

 private:
  engine::Ref<engine::Object> _dummyGO;
  engine::Vec3 _dummyRotation;
  engine::Ref<engine::RigidBody> _rigidBody;
  engine::Ref<engine::Collider> _boxCollider;
  float _shopScaleFactor = 1;

  COMPONENT(WeaponSettings, engine::Component, IInventoryItem)
  FIELDS(_dummyGO, _dummyRotation, _rigidBody, _boxCollider, FIELD_AS(_shopScaleFactor, "ShopScaleFactor"))
};
