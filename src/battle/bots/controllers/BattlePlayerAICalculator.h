#pragma once

#include "battle/bots/BattleAIVisionManager.h"
#include "battle/bots/BattlePlayerAIBehaviour.h"
#include "battle/bots/controllers/AINavigation.h"
#include "battle/bots/controllers/BattlePlayerAIShotAssistant.h"
#include "battle/weapons/aim/AutoAimConfiguration.h"

namespace engine {
class Camera;
}

namespace BattlePlayerAI {

class BattleAI;
class BattlePlayerAIJumpController;

// The unseen body and the eyes of a bot: it walks the navigation mesh, turns a camera that rides on the avatar's head,
// and remembers whom it saw and who hit it. The avatar follows it.
class BattlePlayerAICalculator : public engine::Component, public INavigation {
 public:
  using UnitRef = engine::Ref<Battle::BaseCombatUnit>;

  // Seconds for which each is remembered.
  static constexpr float TargetTimePeriod = 5;
  static constexpr float AttackTimePeriod = 3;
  static constexpr float DirectionTimePeriod = 1;

  // From the pool. The registry and the battle live longer.
  static engine::Ref<BattlePlayerAICalculator> Instantiate(const engine::Ref<ThirdLookBattlePlayer>& botPlayer,
                                                           BattleAI& battleAI, const BattleManager& battleMngr);
  // The rotation is in degrees.
  void Spawn(const engine::Vec3& position, const engine::Vec3& rotation);
  void Kill();

  // ---- skill
  const BattlePlayerAIBehaviour& Behaviour() const { return *_behaviour; }
  void DegradeSettings();
  void UpgradeSettings();

  // ---- walking
  const engine::Ref<engine::Agent>& NavMeshAgent() const override { return _navMeshAgent; }
  // As near as the mesh lets it get.
  void SetDestination(const engine::Vec3& position) override;
  // A jump is finished first.
  void ResetDestination() override;
  bool IsInAir() const { return _navMeshAgent->OnLink(); }
  // The weight of the last point that it has reached in this life.
  std::uint8_t PlayerPushProgress() const { return _playerPushProgress; }
  void SetPlayerPushProgress(std::uint8_t progress) { _playerPushProgress = progress; }

  // ---- seeing
  const engine::Ref<engine::Camera>& BotCamera() const { return _botCamera; }
  // What turns about the vertical axis.
  engine::Object& OrbitalTransform() const { return *_orbitalTransform; }
  void UpdateTargets() { _shotAssistant->UpdateTargets(); }
  // Its looks at the enemies in front of it, those nearest to the crosshair first.
  std::vector<BattleAIVisionItem> GetNextTargets();
  // Takes what the looks of this frame have found, and turns: to that, else to whom it remembers, else to its
  // direction.
  void TargetUpdate();
  // Forgets the dead, and what is too long ago.
  void UpdateCalculator();
  // False while it is blinded.
  bool AllowTargetUpdate() const { return _allowTargetUpdate; }
  void SetAllowTargetUpdate(bool allow) { _allowTargetUpdate = allow; }

  // As of the last TargetUpdate. The angle is that to the crosshair, in degrees.
  bool VisibleTarget() const { return _visibleTarget; }
  float TargetAngle() const { return _targetAngle; }

  // ---- what it remembers
  const UnitRef& TargetUnit() const { return _targetUnit; }
  const UnitRef& AttackUnit() const { return _attackUnit; }
  bool HasTargetUnit() const { return static_cast<bool>(_targetUnit); }
  bool HasAttackUnit() const { return static_cast<bool>(_attackUnit); }
  // The target, else the attacker.
  const UnitRef& AnyTarget() const { return _targetUnit ? _targetUnit : _attackUnit; }
  // The same, but none while it is blinded.
  UnitRef GetTargetUnit() const { return _allowTargetUpdate ? AnyTarget() : nullptr; }
  void SetTargetUnit(const engine::Object& object);
  void Hit(const UnitRef& unit);
  void TotalyResetTargeting();

  bool HasDirection() const { return _currentDirection.has_value(); }
  engine::Vec3 TargetDirection() const { return _currentDirection.value_or(engine::Vec3()); }
  // With a mix above 0 it looks along its path until it is nearly there.
  void SetDirection(const engine::Vec3& direction, float mixNavigationDirection = 0);

  // ---- distances
  // Within which it throws grenades.
  float Reach() const { return _reach; }
  void SetReach(float reach) { _reach = reach; }
  bool IsTargetInReach() const { return IsTargetWithin(_reach); }
  bool IsTargetInWeaponRange() const { return IsTargetWithin(AttackRange()); }
  // How close it gets to its target; closer with a blade that wouldn't reach him from there.
  float FightingDistance() const;

 private:
  void Init(const engine::Ref<ThirdLookBattlePlayer>& botPlayer, BattleAI& battleAI, const BattleManager& battleMngr);
  void UpdateSettings();
  void OnJumpComplete(const engine::Vec3& from, const engine::Vec3& to);

  bool IsTargetWithin(float distance) const;
  float AttackRange() const;
  bool MayAimAt(const UnitRef& unit) const;
  float AngleTo(const Battle::BaseCombatUnit& unit) const;
  bool IsNothingBesideAttacker(const UnitRef& unit) const;
  bool ValidateTargetReachablity(const engine::Vec3& position) const;
  void Rotate(const engine::Vec3& direction, float speed);
  void PlaceCamera();

  engine::Ref<engine::Agent> _navMeshAgent;
  engine::Ref<BattlePlayerAIJumpController> _jumpController;
  engine::Ref<engine::Object> _orbitalTransform;
  engine::Ref<engine::Object> _upDownTransform;
  engine::Ref<engine::Camera> _botCamera;
  engine::Ref<engine::Object> _grenadeShotTarget;

  BattleAI* _battleAI = nullptr;
  const BattleManager* _battleMngr = nullptr;
  engine::Ref<ThirdLookBattlePlayer> _botPlayer;
  std::optional<BattlePlayerAIBehaviour> _behaviour;
  std::optional<BattlePlayerAIShotAssistant> _shotAssistant;
  std::optional<AutoAimConfiguration<Battle::BaseCombatUnit>> _autoAimConfiguration;

  bool _isDead = true;
  bool _resetsAfterJump = false;
  std::optional<engine::Vec3> _currentDestination;
  std::uint8_t _playerPushProgress = 0;
  float _reach = 0;

  bool _allowTargetUpdate = true;
  bool _visibleTarget = false;
  float _targetAngle = 0;
  UnitRef _targetUnit;
  float _targetTime = 0;
  UnitRef _attackUnit;
  float _attackTime = 0;
  std::optional<engine::Vec3> _currentDirection;
  float _directionTime = 0;

  COMPONENT(BattlePlayerAICalculator, engine::Component, INavigation)
  FIELDS(_navMeshAgent, _jumpController, FIELD_AS(_orbitalTransform, "OrbitalTransform"),
         FIELD_AS(_upDownTransform, "UpDownTransform"), FIELD_AS(_botCamera, "botCamera"),
         FIELD_AS(_grenadeShotTarget, "GrenadeShotTarget"))
};

}  // namespace BattlePlayerAI
