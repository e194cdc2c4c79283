#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "data/catalogue/ItemTypes.h"
#include "data/catalogue/WeaponType.h"
#include "engine/core/Object.h"
#include "foundation/IPoolObject.h"
#include "network/realtime/battle/ShotTarget.h"
#include "network/realtime/battle/WireTypes.h"

namespace engine {
class AudioSource;
}
namespace Battle::Killstreaks {
class BattleKillstreaksController;
}
class BaseItemViewController;
class BaseWeaponController;
class BattleGrenade;
class BattleWeapon;
class BoosterController;
class IBaseGrenadesController;
class ThirdLookBombViewController;

namespace Battle {

class BaseCombatUnit;
class BattlePlayerEffectImpactModification;

// A player in a battle, whether he plays on this device, on another one, or is a bot. Held as an engine::Ref.
class IBattlePlayer : public IPoolObject {
 public:
  using WeaponRef = std::shared_ptr<BattleWeapon>;
  using WeaponCallback = std::function<void(const WeaponRef&)>;
  // Where the turret shall stand and how it is turned, in degrees, and whether it shall at all.
  using TurretCallback =
      std::function<void(const std::optional<engine::Vec3>&, const std::optional<engine::Vec3>&, bool)>;

  // His object, with his place in the world.
  virtual engine::Object& Owner() const = 0;
  // The same player as a combat unit, which has the events of health, armour, team and effects.
  virtual BaseCombatUnit& CombatUnit() = 0;
  virtual const BaseCombatUnit& CombatUnit() const = 0;

  // ---- who he is
  virtual bool IsLocalPlayer() const = 0;
  virtual int UserID() const = 0;
  // His number in the room.
  virtual std::uint8_t ActorID() const = 0;
  virtual const std::string& UserName() const = 0;
  virtual const std::string& ClanTag() const = 0;
  virtual int Level() const = 0;
  virtual int CardId() const = 0;
  virtual int FlagId() const = 0;
  virtual int Medal1() const = 0;
  virtual int Medal2() const = 0;
  virtual std::int16_t Team() const = 0;
  virtual bool IsDominator() const = 0;
  virtual void SetIsDominator(bool isDominator) = 0;

  // ---- how he is
  virtual bool IsDead() const = 0;
  virtual std::optional<int> Health() const = 0;
  virtual std::optional<int> MaxHealth() const = 0;
  virtual std::optional<int> Armor() const = 0;
  virtual std::optional<int> MaxArmor() const = 0;
  virtual engine::Vec3 ViewDirection() const = 0;
  // Replaces the ordinary effect of a hit on him; mostly none.
  virtual const std::shared_ptr<BattlePlayerEffectImpactModification>& ImpactEffectModification() const = 0;
  virtual void SetImpactEffectModification(std::shared_ptr<BattlePlayerEffectImpactModification> modification) = 0;

  // ---- what he has
  virtual engine::Ref<BaseWeaponController> WeaponController() const = 0;
  virtual const std::shared_ptr<IBaseGrenadesController>& GrenadesCtrl() const = 0;
  virtual engine::Ref<::BoosterController> BoosterController() const = 0;
  virtual const std::shared_ptr<Killstreaks::BattleKillstreaksController>& BattleKillstreakCtrl() const = 0;
  virtual engine::Ref<engine::AudioSource> Audio() const = 0;
  // For voices and the sounds of events.
  virtual engine::Ref<engine::AudioSource> SpeakerAudioSource() const = 0;
  virtual engine::Ref<engine::Object> GetFlagConnectionPoint() const = 0;
  virtual WeaponRef GetWeaponByType(WeaponType weaponType) const = 0;

  // ---- life. Damage may lead below zero: only the server kills.
  virtual void CustomUpdate() = 0;
  virtual void ImpactUpdate(ImpactType type, std::int16_t healthDamage, std::int16_t energyDamage,
                            std::uint8_t value) = 0;
  // The server's own values; what is absent stays.
  virtual void UpdateHealth(std::optional<int> health, std::optional<int> maxHealth, std::optional<int> armor,
                            std::optional<int> maxArmor) = 0;
  virtual void Kill(bool endGame, const engine::Vec3& shotImpulse, PlayerHitZone hitZone) = 0;
  // By the rules of the mode: no body falls.
  virtual void InstantKill() = 0;
  // At the end of the battle.
  virtual void Hide() = 0;

  // ---- weapons; slots count from 0
  virtual bool ShowWeapon(WeaponCallback onDone) = 0;
  virtual bool HideWeapon(WeaponCallback onDone) = 0;
  virtual void SwitchWeaponTo(std::uint8_t slotIndex, std::optional<int> timeWhenSwitchingWillBeFinished) = 0;
  // At once, without animation.
  virtual void HardSwitchWeapon(std::uint8_t slotIndex) = 0;
  virtual bool InterruptReloading(const std::optional<WeaponAmmoData>& interruptedReloadingWpnData) = 0;
  virtual void PickWeapon(const WeaponRef& weapon) = 0;
  // The local player also changes to it.
  virtual void PickWeapon_OLD(const WeaponRef& weapon, bool forceChange) = 0;
  virtual WeaponRef PickDroppedWeapon(const WeaponRef& weapon) = 0;
  virtual void ColdArmWeaponLaunch() = 0;

  // ---- other things in his hands
  virtual void LaunchKnife() = 0;
  virtual void LaunchGrenade(const std::shared_ptr<BattleGrenade>& grenade) = 0;
  virtual void LaunchBooster() = 0;
  virtual void ShowLaunchKillstreakTabletAnimation(const engine::Ref<BaseItemViewController>& ksViewCtrl,
                                                   KillStreakType ksType, std::function<void(bool)> onDone) = 0;
  virtual void StartTurretPlacingProcess(TurretCallback onDone) = 0;

  // ---- the bomb; periods are milliseconds
  virtual void PickBomb(const engine::Ref<ThirdLookBombViewController>& bombView) = 0;
  virtual void DropBomb() = 0;
  virtual void DeployBomb() = 0;
  virtual void LaunchPlant(std::int64_t period) = 0;
  virtual void AbortPlant() = 0;
  virtual void LaunchDefuse(std::int64_t period) = 0;
  virtual void AbortDefuse() = 0;
};

}  // namespace Battle
