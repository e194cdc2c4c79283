#pragma once

#include "battle/bots/controllers/BattlePlayerAICalculator.h"
#include "battle/bots/controllers/BattlePlayerAIShotController.h"
#include "battle/units/grenades/BotGrenadesBattleUnitController.h"

enum class MotionStateType : std::uint8_t;
struct WeaponAmmoData;

namespace BattlePlayerAI {

class AIStateMachineController;
class RuntimeAIController;

// The whole of one bot that this client runs. Its avatar is an ordinary remote player, which it moves and speaks for.
// The states of its mind reach all its parts through it.
class BattlePlayerAIController : public engine::EventTarget {
 public:
  static constexpr int MAIN_LAYER = 0;
  static constexpr int ADDITIONAL_LAYER = 1;

  // The registry and the managers live longer.
  BattlePlayerAIController(int ownerID, const engine::Ref<ThirdLookBattlePlayer>& botPlayer,
                           BattlePlayerAI::BattleAI& battleAI, BattleManagerAI& battleMngr,
                           BattleNetworkManagerAI& battleNetMngr);
  BattlePlayerAIController(const BattlePlayerAIController&) = delete;
  ~BattlePlayerAIController() override;

  // ---- its parts
  BattleManagerAI& BattleMngr() const { return _battleMngr; }
  BattleNetworkManagerAI& BattleNetMngr() const { return _battleNetMngr; }
  BattlePlayerAI::BattleAI& BattleAI() const { return _battleAI; }
  ThirdLookBattlePlayer& BotPlayer() const { return *_botPlayer; }
  BattlePlayerAICalculator& BotCalculator() const { return *_botCalculator; }
  INavigation& Navigation() const { return *_botCalculator; }
  BattlePlayerAIShotController& BotShotController() { return _botShotController; }
  BotGrenadesBattleUnitController& BotGrenadeController() { return _botGrenadeController; }
  // None in a mode that bots don't know.
  const std::shared_ptr<RuntimeAIController>& StateMachine() const { return _stateMachine; }

  int OwnerID() const { return _ownerID; }
  bool IsMyBot() const;
  bool IsDead() const;

  // ---- what the battle tells it
  void Update();
  // The rotation is in degrees.
  void Spawn(const engine::Vec3& position, const engine::Vec3& rotation);
  // There may be no killer.
  void Kill(const BattlePlayerRef& killer);
  // Another client has run it so far.
  void Pass();
  void ResetAIController();
  void Hit(const engine::Ref<Battle::BaseCombatUnit>& fromUnit) { _botCalculator->Hit(fromUnit); }
  void ProcessReloadingData(int weaponID, int timeWhenReloadingWillBeFinished, std::int16_t loadedAmmo,
                            std::int16_t reservedAmmo);
  // What the server has left in a weapon that was put away in the middle of a reload.
  void InterruptReloading(const WeaponAmmoData& interrupted);

  // ---- moving
  const BotMotionParameters& MotionParameters() const { return _motionParameters; }
  void UpdateMotionParameters(const BotMotionParameters& parameters);
  void UpdateSpeed();
  void ResetSpeed();
  // Moves the avatar after the calculator, and tells the server.
  void SendState();
  // All clients must see the same body.
  void SetMotionState(MotionStateType state, bool value);
  engine::Vec3 GetPosition() const { return _botCalculator->Owner().Position(); }
  // The pitch from 0 to 1, and the yaw in degrees.
  engine::Vec3 GetOrientation() const;

  // After a death it goes to where its killer stood. Getting the place uses it up.
  bool ContainDestinationOverride() const { return _destinationOverride.has_value(); }
  engine::Vec3 GetDestinationTriggerOverride();
  void ResetOverrideDestination() { _destinationOverride.reset(); }

  // ---- what it may do now
  bool CanLaunchBooster() const;
  bool CanLaunchAnyKillstreak() const;
  bool CanLaunchKillstreak(int index) const;
  void LaunchKillstreak(int index);
  bool CanLaunchAnyGrenade() const;
  bool CanLaunchGrenade(GrenadeSlotNumber slot) const;
  void LaunchGrenade(GrenadeSlotNumber slot);
  bool CanRetreat() const;
  bool CanBeCamper() const;
  // It has one of that type in its hands, which is nearly empty.
  bool CanPickUpWeapon(WeaponType droppedWeaponType) const;

 private:
  void InitStateMachine();
  void OnEffectStart(Battle::BaseCombatUnit& owner, ImpactType type, std::uint8_t value);
  void OnEffectEnd(Battle::BaseCombatUnit& owner, ImpactType type);
  void StopHearingEffects();

  void SendTransform();

  // Bots have the skill, and this one holds no weapon of a killstreak.
  bool MayUse(AISkillLevel skill) const;
  bool IsFreeToThrow() const;
  bool HasGrenadeTarget() const;
  std::shared_ptr<BattleWeapon> FindWeapon(int weaponID) const;

  int _ownerID;
  engine::Ref<ThirdLookBattlePlayer> _botPlayer;
  BattlePlayerAI::BattleAI& _battleAI;
  BattleManagerAI& _battleMngr;
  BattleNetworkManagerAI& _battleNetMngr;

  engine::Ref<BattlePlayerAICalculator> _botCalculator;
  BattlePlayerAIShotController _botShotController;
  BotGrenadesBattleUnitController _botGrenadeController;
  engine::Ref<AIStateMachineController> _stateMachineController;
  std::shared_ptr<RuntimeAIController> _stateMachine;

  BotMotionParameters _motionParameters;
  SpeedController _botAccelerator{0, 1};
  std::int64_t _lastSendTime = 0;
  std::optional<engine::Vec3> _destinationOverride;
};

}  // namespace BattlePlayerAI
