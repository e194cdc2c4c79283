#pragma once

#include <string>
#include <string_view>

#include "data/catalogue/JexItem.h"

namespace GameLogic::JSON {
struct JSON_Booster;
struct JSON_Enhancer;
struct JSON_Grenade;
struct JSON_KillStreak;
}  // namespace GameLogic::JSON

class Grenade : public ConsumableJexItem {
 public:
  explicit Grenade(const GameLogic::JSON::JSON_Grenade& json);

  JexItemType ItemType() const override { return JexItemType::GRENADE; }
  bool IsUsedByLocalUser() const override;
  void EquipToLocalUser() override;
  std::string ResourceMenuModelPath() const override { return "Grenades/Prefabs/" + ModelName(); }
  ::GrenadeType GrenadeType() const { return _type; }
  // An unknown name is that of an explosive one.
  static ::GrenadeType DetermineGrenadeTypeByItsSystemName(std::string_view systemName);
  std::string ModelName() const;
  // That of a similar one when this client is too old to have the model. One that spins in its flight needs one that
  // can.
  static std::string GetKnownSystemName(const std::string& systemName, ::GrenadeType type, bool spins = false);
  // The place of a kit that it goes to.
  GrenadeSlotNumber Slot() const { return _slot; }

  std::uint32_t Ammo() const { return _ammo; }
  int Damage() const { return _damage; }
  // Seconds.
  std::int64_t Delay() const { return _delay; }
  int Rapidity() const { return _rapidity; }
  int Distance() const { return _distance; }
  int Deviation() const { return _deviation; }

  std::string ToText() const override;

 private:
  ::GrenadeType _type;
  GrenadeSlotNumber _slot;
  std::uint32_t _ammo;
  int _damage;
  std::int64_t _delay;
  int _rapidity;
  int _distance;
  int _deviation;
};

class Booster : public ConsumableJexItem {
 public:
  NAMED_ENUM_IN_CLASS(Type, None = 0, First_AidKit = 1, First_AidKit_Armor = 2)

  explicit Booster(const GameLogic::JSON::JSON_Booster& json);

  JexItemType ItemType() const override { return JexItemType::BOOSTER; }
  bool IsUsedByLocalUser() const override;
  void EquipToLocalUser() override;
  std::string ResourceMenuModelPath() const override { return "Gui/Prefabs/Menu3DModels/Boosters/" + ModelName(); }
  Type BoosterType() const { return _type; }
  // The place of a kit that it goes to.
  int Slot() const { return _slot; }
  int CooldownMillisec() const { return _cooldown; }
  int Value() const { return _value; }
  const std::string& ModelName() const { return _modelName; }
  // That of another one when this client is too old to have it.
  static std::string GetKnownModelName(std::string_view systemName);

  std::string ToText() const override;

 private:
  Type _type;
  int _slot;
  int _cooldown;
  int _value;
  std::string _modelName;
};

// Support that a player calls in a battle.
class KillStreak : public JexItem, public IUpgradableJexItem {
 public:
  explicit KillStreak(const GameLogic::JSON::JSON_KillStreak& json);

  JexItemType ItemType() const override { return JexItemType::KILLSTREAK; }
  bool IsUsedByLocalUser() const override;
  JexItem& Item() override { return *this; }
  std::string ResourceMenuModelPath() const override;
  KillStreakType KType() const { return _type; }
  // The player carries it, in place of a weapon.
  bool IsWeaponKillstreak() const;
  // A term.
  std::string ReadyLocalizedMessage() const;
  // Empty for those without a model of their own.
  static std::string GetKillstreakModelnameByType(KillStreakType type);
  std::string BattleSpriteName() const { return "ks_" + NameOf(_type); }

  int Cooldown() const { return _cooldown; }
  // Of one launch in a battle.
  int CostExecution() const { return _costExecution; }
  float Range() const { return _range; }
  float Damage() const { return _damage; }
  float Mobility() const { return _mobility; }
  float Ammo() const { return _ammo; }
  float Health() const { return _health; }
  float Armor() const { return _armor; }
  float Strength() const { return _strength; }
  float DurationSec() const { return _durationSec; }

 private:
  KillStreakType _type;
  int _cooldown;
  int _costExecution;
  float _range;
  float _damage;
  float _mobility;
  float _ammo;
  float _health;
  float _armor;
  float _strength;
  float _durationSec;
};

// An advantage that is bought for a time, such as more experience.
class Enhancer : public JexRentableItem {
 public:
  explicit Enhancer(const GameLogic::JSON::JSON_Enhancer& json);

  JexItemType ItemType() const override { return JexItemType::ENHANCER; }
  bool IsClan() const { return _isClan; }
  // One pixel.
  static engine::Ref<engine::Texture> GetEmptyTexture();
  bool IsUsedByLocalUser() const override { return false; }
  void EquipToLocalUser() override {}

 private:
  bool _isClan;
};
