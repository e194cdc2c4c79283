/*
 * Declares a wearable catalogue item that holds a type and a set of bonuses, filled once by the
 * constructor from a JSON record and then just read through getters. The class is a catalogue item
 * itself and also implements the interfaces for upgrading and for being part of an assemblage.
 * Equipping and the check for it concern the local user and go through the virtual methods.
 */
#pragma once

#include "data/catalogue/JexItem.h"

namespace GameLogic::JSON {
// A declaration is enough here, since the header only takes the record by reference; the
// constructor's file includes the full type.
struct JSON_Wear;
}

// A piece of clothing or equipment, with what it adds.
class Wear : public JexItem, public IUpgradableJexItem, public IPartOfAssemblage {
 public:
  explicit Wear(const GameLogic::JSON::JSON_Wear& json);

  JexItemType ItemType() const override { return JexItemType::WEAR; }
  // Hands out this same object, so the reference is valid only as long as the wear lives.
  JexItem& Item() override { return *this; }
  JexWearType WearType() const { return _type; }
  // Only for what the character doesn't wear.
  std::string ResourceMenuModelPath() const override;
  bool IsUsedByLocalUser() const override;
  void EquipToLocalUser() override;

  // The getters from here on return the record's numbers as they came, without clamping or
  // scaling.
  float Additional_Armor() const { return _armor; }
  float Additional_MovementSpeed() const { return _movementSpeed; }
  float Additional_HeadshotProtection() const { return _headshotProtection; }
  float Additional_Health() const { return _health; }
  float Additional_Grenades() const { return _grenades; }
  float Additional_ExplosionProtection() const { return _explosionProtection; }
  float Additional_HeadDamage() const { return _headDamage; }
  float Additional_GrenadeDamage() const { return _grenadeDamage; }
  float Additional_ArmorPenetration() const { return _armorPenetration; }
  float Additional_DamageProtection() const { return _damageProtection; }
  float Additional_MachineGunProtection() const { return _machineGunProtection; }
  float Additional_SubMachineGunProtection() const { return _subMachineGunProtection; }
  float Additional_GatlingGunProtection() const { return _gatlingGunProtection; }
  float Additional_ShotgunProtection() const { return _shotgunProtection; }
  float Additional_SniperRifleProtection() const { return _sniperRifleProtection; }

 private:
  // None of these fields has a default value, so a new one must also be added to the constructor's
  // list, in the same order as here, or it stays uninitialised.
  JexWearType _type;
  float _armor;
  float _movementSpeed;
  float _headshotProtection;
  float _health;
  float _grenades;
  float _explosionProtection;
  float _headDamage;
  float _grenadeDamage;
  float _armorPenetration;
  float _damageProtection;
  float _machineGunProtection;
  float _subMachineGunProtection;
  float _gatlingGunProtection;
  float _shotgunProtection;
  float _sniperRifleProtection;
};

// All wear types that a character has a place for, in the order of their numbers.
inline constexpr JexWearType WEAR_TYPES[] = {JexWearType::Hats,      JexWearType::Masks,  JexWearType::Gloves,
                                             JexWearType::Shirts,    JexWearType::Pants,  JexWearType::Boots,
                                             JexWearType::Backpacks, JexWearType::Others, JexWearType::Heads};
