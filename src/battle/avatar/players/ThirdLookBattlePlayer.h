#pragma once

#include "battle/avatar/players/BattlePlayer.h"
#include "battle/units/combat/BaseThirdLookCombatUnit.h"

namespace engine {
class Collider;
}
class NetworkPlayerInterpolator;
class PlayerAppearance;
class ThirdLookPlayerAnimator;
class ThirdLookWeaponAnimator;

extern template class Battle::BattlePlayer<Battle::BaseThirdLookCombatUnit>;

// Marks a combat unit that has a panel with its name above it.
class IBattleCombatUnitInfoController {
 public:
  virtual ~IBattleCombatUnitInfoController() = default;
};

// Any other player as this device shows him: a whole body that the server's messages move, arm, wound and kill. Also
// the body of a bot, and the one that falls when the local player dies.
class ThirdLookBattlePlayer : public Battle::BattlePlayer<Battle::BaseThirdLookCombatUnit>,
                              public IBattleCombatUnitInfoController {
 public:
  static constexpr int DefaultThirdLookColliderLayer = 10;

  engine::Event<> OnPlayerWeaponSwitchTo;

  // ---- life
  virtual void Init(std::uint8_t actorNr, const PlayerData& playerData, MapWeaponController& mapWpnCtrl,
                    BattleManager& battleMngr, BattleNetworkManager& battleNetMngr,
                    Battle::IPlayersRelationshipsController& playersRelationshipsCtrl);
  void InitUserKit(const KitData& kit);
  // Throws, and leaves him dead, when the data name no place or none of his weapons can be made.
  virtual void Spawn(const SpawnData& spawnData, int defaultWpnIndex);
  // Only the body, without weapons and health. The rotation is in degrees.
  virtual void SpawnBody(const engine::Vec3& position, const engine::Vec3& rotation, std::int16_t team);
  void CustomUpdate() override;
  void Kill(bool endGame, const engine::Vec3& shotImpulse, PlayerHitZone hitZone) override;
  void InstantKill() override;
  void Hide() override;
  void OnPop() override;
  void OnSendToPool() override;
  void AddToPool() override;

  // ---- what he is and has
  Battle::CombatUnitType CombatUnitType() const override { return Battle::CombatUnitType::ThirdLookPlayer; }
  bool IsLocalPlayer() const override { return false; }
  const engine::Ref<NetworkPlayerInterpolator>& Interpolator() const { return _interpolator; }
  const engine::Ref<::PlayerAppearance>& PlayerAppearance() const { return _appearance; }
  const engine::Ref<ThirdLookPlayerAnimator>& ThirdLookMainAnimator() const { return _bodyAnimator; }
  // Milliseconds, as he last reported them.
  std::int16_t Ping() const { return _ping; }
  void SetPing(std::int16_t ping) { _ping = ping; }

  // ---- hits
  void Hit(const IShotTarget& shotTarget);
  // Since his last spawn.
  bool IsGetHitBefore() const { return _isGetHitBefore; }
  // 0 to 1; 0 without a maximum.
  float NormalizedTotalHealth() const;
  float NormalizedTotalHealthAndArmor() const;
  // Whether his body is in the local player's way, as the configuration wants it for enemies and teammates.
  void SetupCollider(bool isEnemyForLocalPlayer);
  // Of the parts that shots hit.
  int LayerID() const { return _layerID; }
  void SetColliderLayer(int layerID);

  // ---- motion
  // Whether the flag changed.
  bool SetPlayerMotionState(MotionStateType state, bool value, bool forceSet = false);
  void SetPlayerMotionStates(std::uint8_t stateByte, bool forceSet = false);
  // The yaw is in degrees, the pitch as it travels over the network.
  void TransformPlayer(const engine::Vec3& position, float orbitalRotationAngle, float upsideDownRotationAngle);
  void TransformPlayer(const engine::Vec3& position);

  // ---- weapons
  WeaponRef GetWeaponByType(WeaponType weaponType) const override;
  // Only the models, at the moments that the arms' animation marks.
  void ShowWeapon();
  void HideWeapon();
  // The animation of the arms. Showing never calls back.
  bool ShowWeapon(WeaponCallback onDone) override;
  bool HideWeapon(WeaponCallback onDone) override;
  void SwitchWeaponTo(std::uint8_t slotIndex, std::optional<int> timeWhenSwitchingWillBeFinished) override;
  void HardSwitchWeapon(std::uint8_t slotIndex) override;
  void StartWeaponReloading();
  // His ammunition isn't known here: these two only log.
  void ProcessReloadingData(int weaponID, int timeWhenReloadingWillBeFinished, std::int16_t loadedAmmo,
                            std::int16_t reservedAmmo);
  bool InterruptReloading(const std::optional<WeaponAmmoData>& interruptedReloadingWpnData) override;
  void OnPlayShotEffect();
  void PickWeapon(const WeaponRef& weapon) override;
  void PickWeapon_OLD(const WeaponRef& weapon, bool forceChange) override;
  WeaponRef PickDroppedWeapon(const WeaponRef& weapon) override;
  void ColdArmWeaponLaunch() override;

  // ---- other things in his hands
  void LaunchKnife() override;
  void LaunchGrenade(const std::shared_ptr<BattleGrenade>& grenade) override;
  void LaunchBooster() override;
  void ShowLaunchKillstreakTabletAnimation(const engine::Ref<BaseItemViewController>& ksViewCtrl, KillStreakType ksType,
                                           std::function<void(bool)> onDone) override;
  void StartTurretPlacingProcess(TurretCallback onDone) override;

  // ---- the bomb
  void PickBomb(const engine::Ref<ThirdLookBombViewController>& bombView) override;
  void LaunchPlant(std::int64_t period) override;
  void AbortPlant() override;
  void DeployBomb() override;
  void LaunchDefuse(std::int64_t) override {}
  void AbortDefuse() override {}

 protected:
  bool _isGetHitBefore = false;

 private:
  void InitAnimation();
  void ListenToArms();
  void TakeUpSpawnWeapon(int defaultWpnIndex);
  void StopActing();
  engine::Routine TurnLegs(float targetYaw);
  void RaiseCurrentWeapon();
  void StrikeWithKnife();
  bool HasKnifeView(const std::string& when) const;
  void PutBombOnBack();

  engine::Ref<NetworkPlayerInterpolator> _interpolator;
  engine::Ref<engine::Collider> _characterCollider;
  // The legs follow the look only when he moves or looks far aside.
  bool _legsSmooth = false;

  engine::Ref<::PlayerAppearance> _appearance;
  engine::Ref<ThirdLookPlayerAnimator> _bodyAnimator;
  engine::Ref<ThirdLookWeaponAnimator> _weaponAnimator;
  engine::Ref<ThirdLookBombViewController> _bombView;
  engine::RoutineHandle _legsEqualizerRoutine;
  int _layerID = DefaultThirdLookColliderLayer;
  std::int16_t _ping = 0;

  COMPONENT(ThirdLookBattlePlayer, Battle::BaseThirdLookCombatUnit, Battle::IBattlePlayer)
  FIELDS(_interpolator, FIELD_AS(_legsSmooth, "legsSmooth"), FIELD_AS(_characterCollider, "characterCollider"),
         FIELD_AS(_audio, "mainAudioSource"), _speakerAudioSource, _boosterCtrl)
};
