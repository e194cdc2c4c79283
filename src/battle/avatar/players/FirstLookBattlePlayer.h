#pragma once

#include <map>

#include "battle/avatar/players/BattlePlayer.h"
#include "battle/units/combat/BaseCombatUnit.h"
#include "network/realtime/battle/BattleTeam.h"

namespace engine {
class Camera;
}
class BaseBombProcessor;
class BaseGameMode;
class BattleBooster;
class FirstLookBombController;
class FirstLookPlayerAppearance;
class FirstLookWeaponController;
class IControllerProcessor;
class ShotController;
class SoldierController;
class ThirdLookBattlePlayer;
enum class BodyTargetType;

extern template class Battle::BattlePlayer<Battle::BaseCombatUnit>;

// The player of this device, who sees the battle through his own eyes. He owns the controllers of his body and of what
// he holds, steps them, and hands the battle's commands on to them.
class FirstLookBattlePlayer : public Battle::BattlePlayer<Battle::BaseCombatUnit> {
 public:
  using ShotAssistConfig = Vexil::Network::Nexar::Battle::DataContract::Config::ShotAssistConfigDataContract;
  using MotorSettingData = Vexil::Network::Nexar::Battle::DataContract::Config::MotorSettingDataContract;

  engine::Event<const WeaponRef&> OnWeaponShot;
  engine::Event<const WeaponRef&> OnKillStreakWeaponChange;
  // With the time of the battle at which it will be over, or 0.
  engine::Event<const WeaponRef&, int> OnWeaponSwitchingHasBeenStartedEvent;
  engine::Event<const WeaponRef&> OnWeaponSwitchingHasBeenFinishedEvent;
  engine::Event<const WeaponRef&> OnWeaponReloadingStartedEvent;
  engine::Event<const WeaponRef&> OnWeaponReloadingDataProcessedEvent;
  engine::Event<const WeaponRef&> OnWeaponReloadingInterruptedEvent;
  engine::Event<const WeaponRef&> OnWeaponReloadingFinishedEvent;
  engine::Event<const BattleWeapon&> OnPickedDroppedWeaponEvent;
  engine::Event<const BattleGrenade&> OnLaunchGrenade;
  engine::Event<> OnCurrentGrenadeSlotHasBeenChangedEvent;
  engine::Event<const std::shared_ptr<BattleBooster>&> OnLaunchBooster;
  // Something else owns his hands now.
  engine::Event<> OnChangeProcessor;
  // His weapon is back after a strike, a throw or a booster.
  engine::Event<> OnReturnWeapon;

  // ---- life
  void CacheAssistTargetsAndTargetPoints();
  void Init(std::uint8_t actorNr, const PlayerData& playerData, BaseGameMode& gameMode,
            const ShotAssistConfig& shotAssistConfig, const MotorSettingData& motorSettings,
            const std::optional<ShotForceSettings>& shotForce, MapWeaponController& mapWpnCtrl,
            BattleManager& battleMngr, BattleNetworkManager& battleNetMngr);
  void InitUserKit(const KitData& kit);
  // Throws, and leaves him dead, when the data name no place or none of his weapons can be made.
  void Spawn(const SpawnData& spawnData, int defaultWpnIndex);
  void CustomUpdate() override;
  void Kill(bool endGame, const engine::Vec3& shotImpulse, PlayerHitZone hitZone) override;
  void InstantKill() override;
  void Hide() override;
  void OnPop() override {}
  void OnSendToPool() override {}
  // Gives back what he took from the pool; his own object is the battle's business.
  void AddToPool() override;

  bool IsFirstSpawn() const { return _isFirstSpawn; }
  bool CanSpawn() const;
  // Milliseconds; 0 when the time has come.
  std::int64_t TimeTillCanSpawn() const;
  std::int64_t TimeTillAutoSpawn() const;
  // The kit that his next spawn asks for.
  std::uint8_t SelectedKitSlot() const { return _selectedKitSlot; }
  void SetSelectedKitSlot(std::uint8_t slot) { _selectedKitSlot = slot; }

  // ---- what he is and has
  Battle::CombatUnitType CombatUnitType() const override { return Battle::CombatUnitType::FirstLookPlayer; }
  bool IsLocalPlayer() const override { return true; }
  bool IsEnemy() const { return false; }
  engine::Ref<engine::Camera> Camera() const;
  engine::Vec3 ViewDirection() const override;
  const std::shared_ptr<::ShotController>& ShotController() const { return _shotController; }
  const std::shared_ptr<::SoldierController>& SoldierController() const { return _soldierController; }
  const engine::Ref<FirstLookPlayerAppearance>& Appearance() const { return _appearance; }
  const engine::Ref<ThirdLookBattlePlayer>& DeathDummy() const { return _deathDummy; }
  // None, and logged, without a marker of this type.
  engine::Ref<engine::Object> GetAssistTarget(BodyTargetType bodyTargetType);

  // ---- hits and motion
  void Hit(const Battle::IBattlePlayer& fromPlayer, const IShotTarget& shotTarget, WeaponType weaponType);
  void ShotForce(WeaponType weaponType, const engine::Vec3& sourcePosition);
  bool IsStunned() const;
  // Both answer whether the flag changed. The server hears of crouching and of being in the air.
  bool SetPlayerMotionState(MotionStateType state, bool value, bool forceSet = false);
  bool SetInAirLocal(bool inAirLocal);

  // ---- weapons
  WeaponRef GetWeaponByType(WeaponType weaponType) const override;
  bool ShowWeapon(WeaponCallback onDone) override;
  bool HideWeapon(WeaponCallback onDone) override;
  void SwitchWeaponTo(std::uint8_t slotIndex, std::optional<int> timeWhenSwitchingWillBeFinished) override;
  void OnWeaponSwitchingHasBeenFinished();
  void HardSwitchWeapon(std::uint8_t slotIndex) override;
  void StartWeaponReloading();
  void ProcessReloadingData(int weaponID, int timeWhenReloadingWillBeFinished, std::int16_t loadedAmmo,
                            std::int16_t reservedAmmo);
  bool InterruptReloading(const std::optional<WeaponAmmoData>& interruptedReloadingWpnData) override;
  void OnWeaponReloadingHasFinishedCallback(const WeaponRef& weapon);
  // The server has confirmed a shot of his.
  void OnShot(WeaponType weaponType);
  void PickWeapon(const WeaponRef& weapon) override;
  void PickWeapon_OLD(const WeaponRef& weapon, bool forceChange) override;
  WeaponRef PickDroppedWeapon(const WeaponRef& weapon) override;
  void ColdArmWeaponLaunch() override;

  // ---- other things in his hands
  // What owns them; null before the first spawn.
  IControllerProcessor* ControllerProcessor() const { return _controllerProcessor.get(); }
  // Nothing else has his hands, or waits for them.
  bool HoldsWeapon() const;
  void LaunchKnife() override;
  void LaunchGrenade(const std::shared_ptr<BattleGrenade>& grenade) override;
  void LaunchBooster() override;
  void ShowLaunchKillstreakTabletAnimation(const engine::Ref<BaseItemViewController>& ksViewCtrl, KillStreakType ksType,
                                           std::function<void(bool)> onDone) override;
  void StartTurretPlacingProcess(TurretCallback onDone) override;

  // ---- the bomb. Without a team they take his own; the view comes before the processor.
  void InitModeView();
  void InitModeView(BattleTeam team);
  void InitModeProcessor();
  void InitModeProcessor(BattleTeam team);
  const std::shared_ptr<BaseBombProcessor>& BombModeProcessor() const { return _bombModeProcessor; }
  void PickBomb(const engine::Ref<ThirdLookBombViewController>& bombView) override;
  void LaunchPlant(std::int64_t period) override;
  void AbortPlant() override;
  void LaunchDefuse(std::int64_t period) override;
  void AbortDefuse() override;

 private:
  // Shares the ownership of a bomb processor; the others are components of his own object.
  using Processor = std::shared_ptr<IControllerProcessor>;

  void InitPlayerAppearance(const KitData& kit);
  void InitDeathDummy(const PlayerData& playerData, BaseGameMode& gameMode);
  void InitCanSpawnTime();
  void StopActing();
  void ShowDeathBody(bool endGame, const engine::Vec3& shotImpulse, PlayerHitZone hitZone);
  void ApplyCurrentSkin(const BattleWeapon& weapon);
  void PutWeaponAside();
  void TakeWeaponBack();
  void ChangeProcessorHandler(const Processor& newProcessor, std::function<void()> callback = nullptr);
  // None when the object is none.
  static Processor Borrow(IControllerProcessor* component) { return {Processor(), component}; }
  void LaunchBombProcessor(std::int64_t period, std::function<void()> onComplete);
  void EmptyHands();

  std::shared_ptr<::ShotController> _shotController;
  std::shared_ptr<::SoldierController> _soldierController;
  engine::Ref<FirstLookWeaponController> _firstLookWpnCtrl;
  engine::Ref<FirstLookPlayerAppearance> _appearance;
  engine::Ref<FirstLookBombController> _bombCtrl;
  engine::Ref<ThirdLookBattlePlayer> _deathDummy;
  std::shared_ptr<BaseBombProcessor> _bombModeProcessor;
  Processor _weaponsProcessor;
  Processor _controllerProcessor;
  // Counts the wishes for his hands: only the last one comes true, and none outlives him.
  int _handOver = 0;
  std::map<BodyTargetType, engine::Ref<engine::Object>> _assistTargetsCache;
  bool _isFirstSpawn = true;
  std::uint8_t _selectedKitSlot = 0;
  // Milliseconds of the battle.
  std::int64_t _canSpawnTime = 0;
  int _lastHit = 0;

  COMPONENT(FirstLookBattlePlayer, Battle::BaseCombatUnit, Battle::IBattlePlayer)
  FIELDS(_speakerAudioSource, _boosterCtrl)
};
