#pragma once

#include <memory>
#include <string>

#include "battle/weapons/BattleGrenade.h"
#include "data/catalogue/ItemTypes.h"
#include "data/catalogue/WeaponType.h"

class Grenade;
class KillStreak;

// What the player carries in the training battle. Whatever asks the catalogue throws for an item that isn't there.
namespace Tutorial::Battle {

// Durations are milliseconds, ranges metres.
struct TutorialWeaponValues {
  int WpnID = 0;
  int Rapidity = 0;
  int Velocity = 0;
  int ReloadingDur = 0;
  int ShowingDur = 0;
  int HidingDur = 0;
  int MaxLoadedAmmo = 0;
  int MaxReservedAmmo = 0;
  float ShortRange = 0;
  float MediumRange = 0;
  float LongRange = 0;
};

class TutorialWeapon : public TutorialWeaponValues {
 public:
  explicit TutorialWeapon(const TutorialWeaponValues& values) : TutorialWeaponValues(values) {}
  virtual ~TutorialWeapon() = default;

  virtual ::WeaponType WeaponType() const;
  // From 0.
  virtual std::uint8_t Slot() const;
  virtual std::string SystemName() const;
};

// The weapon of a killstreak; only the rocket launcher has one. The game itself doesn't use it.
class TutorialKillstreakWeapon : public TutorialWeapon {
 public:
  TutorialKillstreakWeapon(int killstreakID, std::uint8_t slotIndex, const TutorialWeaponValues& values);

  ::WeaponType WeaponType() const override;
  std::uint8_t Slot() const override;
  std::string SystemName() const override;
  std::uint8_t SlotIndex() const { return _slotIndex; }
  KillStreakType KsType() const;
  int Cooldown() const;
  int Cost() const;

 private:
  const KillStreak& ShopKillstreak(const char* question) const;
  void ExpectLauncher(const char* question) const;

  int _killstreakID;
  std::uint8_t _slotIndex;
};

struct TutorialGrenade {
  int GrenadeID;
  std::uint8_t Slot;
  int Rapidity;
  int MaxLoadedAmmo;
  int MaxReservedAmmo;
  int Radius;
  BattleGrenade::MovementTypes MovementType;

  const Grenade& ShopGrenade() const;
};

struct TutorialWear {
  int WearID;
  JexWearType WearType;
  const char* SystemName;
};

// A rifle, a hand gun and the knife, in the order of their slots.
struct TutorialFirstLookWeaponsConfig {
  static const TutorialWeapon FirstWeapon;
  static const TutorialWeapon SecondWeapon;
  static const TutorialWeapon ThirdWeapon;
};

struct TutorialFirstLookGrenadesConfig {
  static constexpr TutorialGrenade ExplosiveTutorialGrenade{.GrenadeID = 10,
                                                            .Slot = 0,
                                                            .Rapidity = 1000,
                                                            .MaxLoadedAmmo = 255,
                                                            .MaxReservedAmmo = 255,
                                                            .Radius = 10,
                                                            .MovementType = BattleGrenade::MovementTypes::OnlyPosition};
};

struct TutorialFirstLookWearsConfig {
  static constexpr TutorialWear Skin{202, JexWearType::Shirts, "Swat_fss"};
};

}  // namespace Tutorial::Battle
