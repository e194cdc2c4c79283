#pragma once

#include <array>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "data/catalogue/JexItem.h"
#include "data/catalogue/WeaponType.h"

class LocalWeaponPartSlot;
class Weapon;
class WeaponPartSlot;
namespace GameLogic::JSON {
struct JSON_Weapon;
struct JSON_WeaponPart;
}  // namespace GameLogic::JSON

// What can be mounted on a weapon, with what it adds.
class WeaponPart : public JexItem {
 public:
  // One place for each on a weapon, but for the last.
  NAMED_ENUM_IN_CLASS_OF(Type, std::uint8_t, NONE = 0, OPTIC = 1, MUZZLE = 2, UNDERBARREL = 3, MAGAZINE = 4, BUTT = 5,
                         SKIN = 6, TRINKET = 7, OPTIC_EXTEND = 255)

  // Looks for the weapons that it fits in the shop; missing ones are reported.
  explicit WeaponPart(const GameLogic::JSON::JSON_WeaponPart& json);

  JexItemType ItemType() const override { return JexItemType::WEAPON_PART; }
  int PartID() const { return ItemID(); }
  Type PartType() const { return _type; }
  // The weapons that it fits.
  std::vector<std::shared_ptr<Weapon>> AllowedWeapons() const;

  float FireratePercent() const { return _fireratePercent; }
  float RangePoint() const { return _rangePoint; }
  float DamagePercent() const { return _damagePercent; }
  float AccuraryPoint() const { return _accuraryPoint; }
  float Power() const { return _power; }
  float ZoomPoint() const { return _zoomPoint; }
  float ReloadTimePercent() const { return _reloadTimePercent; }
  std::uint32_t AmmoTotalPercent() const { return _ammoTotalPercent; }
  std::uint32_t AdditionalAmmo() const { return _additionalAmmo; }
  // Who carries it.
  bool IsInvisibleForRadar() const { return _isInvisibleForRadar; }
  float DamageAtDistancePercent() const { return _damageAtDistancePercent; }
  float PrecisionInMotionPercent() const { return _precisionInMotionPercent; }
  float ArmorPenetration() const { return _armorPenetration; }
  float AimingTime() const { return _aimingTime; }
  float HeadDamage() const { return _headDamage; }
  float MovementSpeed() const { return _movementSpeed; }

  bool IsEquippedWithAnyWeapon() const;
  bool IsUsedByLocalUser() const override { return IsEquippedWithAnyWeapon(); }
  // Parts are mounted in a window of their own.
  void EquipToLocalUser() override {}
  // When the player owns a weapon that it fits.
  bool CanBeUsed() const override;
  // Marks the player's weapons that it fits, too.
  void ChangeNewAddedStatus(bool status) override;
  std::string ToText() const override;

 private:
  Type _type;
  std::vector<std::weak_ptr<Weapon>> _allowedWeapons;
  float _fireratePercent;
  float _rangePoint;
  float _damagePercent;
  float _accuraryPoint;
  float _power;
  float _zoomPoint;
  float _reloadTimePercent;
  std::uint32_t _ammoTotalPercent;
  std::uint32_t _additionalAmmo;
  bool _isInvisibleForRadar;
  float _damageAtDistancePercent;
  float _precisionInMotionPercent;
  float _armorPenetration;
  float _aimingTime;
  float _headDamage;
  float _movementSpeed;
};

// A gun or a knife of the catalogue.
class Weapon : public JexRentableItem, public IUpgradableJexItem, public IPartOfAssemblage {
 public:
  explicit Weapon(const GameLogic::JSON::JSON_Weapon& json);
  ~Weapon() override;

  JexItemType ItemType() const override { return JexItemType::WEAPON; }
  JexItem& Item() override { return *this; }
  int WeaponID() const { return ItemID(); }
  ::WeaponType WeaponType() const { return _type; }
  // The place of a kit that it goes to: WeaponSlot::SlotType.
  int Slot() const { return _slot; }
  // Names the model, the icons and the animations.
  const std::string& ModelName() const { return _modelName; }
  static std::string GetModelNameBySystemName(std::string_view systemName);
  // The same, but that of a similar weapon when this client is too old to have it.
  static std::string GetKnownModelName(std::string_view systemName, ::WeaponType type);
  std::string ResourceMenuModelPath() const override { return "Weapons/Prefabs/" + SystemName(); }

  float Firerate() const { return _firerate; }
  float Range() const { return _range; }
  float Damage() const { return _damage; }
  float Accurary() const { return _accurary; }
  float ReloadSpeed() const { return _reloadSpeed; }
  float MoveSpeed() const { return _moveSpeed; }
  float Power() const { return _power; }
  int Crit() const { return _crit; }
  int LoadedAmmo() const { return _loadedAmmo; }
  // With parts that add so much, as many as in a battle.
  int LoadedAmmoWith(float percentToAdd) const;
  int AmmoReserve() const { return _totalAmmo - _loadedAmmo; }
  int TotalAmmo() const { return _totalAmmo; }

  // The best weapon of its chain; this one when there is none. Throws BadCast when it is no weapon.
  const Weapon& LastUpgrade() const;
  float MaxPower() const { return LastUpgrade().Power(); }
  // With the parts that the player mounted.
  float TotalPower() const;
  // In this order whole numbers stay whole, and aren't rounded up.
  static float GetTotalPointsValue(float value, float percentToAdd) { return value + value * percentToAdd / 100; }

  // What the player mounted, and what it comes with.
  LocalWeaponPartSlot& PartSlot() const;
  WeaponPartSlot& IncludedPartsSlot() const;
  // The shop calls it once it has all parts.
  void InitIncludedWeaponParts();

  // The parts that fit it.
  const std::vector<std::shared_ptr<WeaponPart>>& PossibleParts() const { return _possibleParts; }
  void AddPossibleWeaponPart(const std::shared_ptr<WeaponPart>& part);
  bool IsWeaponPartSuitable(const std::shared_ptr<WeaponPart>& part) const;
  // The most that a full set of them can add.
  float MaxGivenPowerPercentByWeaponPart() const { return MaxGiven(&WeaponPart::Power); }
  float MaxGivenDamagePercentByWeaponPart() const { return MaxGiven(&WeaponPart::DamagePercent); }
  float MaxGivenFireratePercentByWeaponPart() const { return MaxGiven(&WeaponPart::FireratePercent); }
  float MaxGivenAccuraryPointsByWeaponPart() const { return MaxGiven(&WeaponPart::AccuraryPoint); }
  float MaxGivenRangePointsByWeaponPart() const { return MaxGiven(&WeaponPart::RangePoint); }
  float MaxGivenTotalAmmoPercentByWeaponPart() const { return MaxGiven(&WeaponPart::AmmoTotalPercent); }

  bool CanCompareWith(const Weapon& other) const { return _type == other._type; }
  bool IsUsedByLocalUser() const override;
  void EquipToLocalUser() override;
  std::string ToText() const override;

 private:
  template <class T>
  float MaxGiven(T (WeaponPart::*value)() const) const {
    std::map<WeaponPart::Type, float> best;
    for (const std::shared_ptr<WeaponPart>& part : _possibleParts) {
      const float given = static_cast<float>((part.get()->*value)());
      const auto [entry, isNew] = best.emplace(part->PartType(), given);
      entry->second = std::max(entry->second, given);
    }
    float sum = 0;
    for (const auto& [type, given] : best) {
      sum += given;
    }
    return sum;
  }

  ::WeaponType _type;
  int _slot;
  std::string _modelName;
  float _firerate;
  float _range;
  float _damage;
  float _accurary;
  float _reloadSpeed;
  float _moveSpeed;
  float _power;
  int _crit;
  int _loadedAmmo;
  int _totalAmmo;
  std::array<int, 7> _includedParts;
  std::vector<std::shared_ptr<WeaponPart>> _possibleParts;
  mutable std::unique_ptr<LocalWeaponPartSlot> _partSlot;
  mutable std::unique_ptr<WeaponPartSlot> _includedPartsSlot;
};
