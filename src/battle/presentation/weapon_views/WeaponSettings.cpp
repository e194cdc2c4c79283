/*
 * Records a model's object, rotation, body and collider during authoring, and can move that record
 * to another object.
 */
#include "battle/presentation/weapon_views/WeaponSettings.h"

#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/text/Format.h"

REGISTER(WeaponSettings)

void WeaponSettings::OnAuthoring() {
  _dummyGO = Owner();
  _dummyRotation = Owner().LocalAngles();
  _rigidBody = Get<engine::RigidBody>();
  _boxCollider = Get<engine::Collider>();
}

void WeaponSettings::MoveInfo(const engine::Ref<engine::Object>& target) {
  const engine::Ref<WeaponSettings> known = target->Get<WeaponSettings>();
  WeaponSettings& heir = known ? *known : *target->Add<WeaponSettings>();
  // The references are copied as they are, so the heir still points at the object, body and
  // collider recorded here.
  heir._dummyGO = _dummyGO;
  heir._dummyRotation = _dummyRotation;
  heir._rigidBody = _rigidBody;
  heir._boxCollider = _boxCollider;
  heir._shopScaleFactor = _shopScaleFactor;
  // Comes last, as the fields must be read before this component is destroyed.
  engine::DestroyNow(this);
}

std::string WeaponSettings::ToText() const {
  return Format("[BattleWeaponInfo] SystemName={0}, Type={1}, ShopScaleFactor={2}, DummyGO={3}", "nan", "nan",
                _shopScaleFactor, _dummyGO);
}
