/*
 * Moves and aims one bot: an agent walks the navigation mesh, while one pivot turns for yaw,
 * another for pitch, and the camera is placed just ahead of them. Seeing takes two steps:
 * GetNextTargets sorts the shot assistant's candidates into lines of sight, and TargetUpdate then
 * asks the vision manager what was found for this actor and turns the pivots part of the way.
 * Targets, attackers and directions carry the time they were set, so that UpdateCalculator can
 * drop them later. Init must come before Spawn, which clears the memory of the former life.
 */
#include "battle/bots/controllers/BattlePlayerAICalculator.h"

#include "battle/avatar/animation/ThirdLookPlayerAnimator.h"
#include "battle/avatar/players/CharacterManager.h"
#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/bots/BattleAI.h"
#include "battle/bots/controllers/BattlePlayerAIJumpController.h"
#include "battle/bots/controllers/BotSampleUtility.h"
#include "battle/core/BattleManager.h"
#include "battle/presentation/item_views/BaseGrenadeViewController.h"
#include "battle/units/grenades/IBaseGrenadesController.h"
#include "battle/weapons/BattleGrenade.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "data/config/Configuration.h"
#include "engine/core/Constraints.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "foundation/ExceptionAnalytic.h"

namespace BattlePlayerAI {

REGISTER(BattlePlayerAICalculator)

using engine::Log;
using engine::Time;
using engine::Vec3;
using Utility::BotSampleUtility::ModifyPositionByNavMesh;

namespace {

constexpr float TURNING_SPEED = 120;  // degrees per second, along its path
constexpr float SIGHT_ANGLE = 45;
constexpr float DEFAULT_ATTACK_RANGE = 100;
// From here on a bot looks at its destination.
constexpr float NEARLY_THERE = 4;
// How far the mesh is looked for: first around a destination, then as far down as from a helicopter.
constexpr float SEARCH_RADII[] = {1, 4, 30};

}  // namespace

// ---- life

engine::Ref<BattlePlayerAICalculator> BattlePlayerAICalculator::Instantiate(
    const engine::Ref<ThirdLookBattlePlayer>& botPlayer, BattleAI& battleAI, const BattleManager& battleMngr) {
  const auto calculator = CharacterManager::GetRemotePlayerAICalculator()->Get<BattlePlayerAICalculator>();
  calculator->Init(botPlayer, battleAI, battleMngr);
  return calculator;
}

void BattlePlayerAICalculator::Init(const engine::Ref<ThirdLookBattlePlayer>& botPlayer, BattleAI& battleAI,
                                    const BattleManager& battleMngr) {
  _botPlayer = botPlayer;
  _battleAI = &battleAI;
  _battleMngr = &battleMngr;
  // A clone, because DegradeSettings and UpgradeSettings change the settings in place, and this
  // must not reach the battle's other bots. UpdateSettings reads it, so it has to exist first.
  _behaviour.emplace(battleAI.AISettings().Clone());
  UpdateSettings();
  _navMeshAgent->SetEnabled(false);
  _navMeshAgent->SetAngularSpeed(TURNING_SPEED);
  if (_jumpController) {
    const Setting::AIMotorConfig& motor = battleAI.AISettings().AIMotorConfig;
    _jumpController->SetBotJump(motor.JumpHeight, motor.JumpDuration);
    _jumpController->OnCompleteJump.Add(this, &BattlePlayerAICalculator::OnJumpComplete);
  }
  const auto rider = _upDownTransform->Get<engine::PositionConstraint>();
  rider->SetSources({{botPlayer->ThirdLookMainAnimator()->GetBodyPart(HumanBone::Head)->boneTransform}});
  rider->SetActive(true);
  _shotAssistant.emplace(botPlayer, battleMngr);
}

// Starts a life from any state, even from a running one: Kill first ends a jump under way and
// switches the agent off. Only after the object has moved is the agent switched on and warped to
// the same point.
void BattlePlayerAICalculator::Spawn(const Vec3& position, const Vec3& rotation) {
  Kill();
  _isDead = false;
  _playerPushProgress = 0;
  _allowTargetUpdate = true;
  _currentDirection.reset();
  TotalyResetTargeting();

  Owner().SetPosition(position);
  _orbitalTransform->SetLocalAngles(rotation);
  _upDownTransform->SetLocalAngles({});
  _navMeshAgent->SetEnabled(true);
  _navMeshAgent->Warp(position);
  for (const auto& [slot, grenade] : *_botPlayer->GrenadesCtrl()) {
    if (grenade->GrenadeView()) {
      grenade->GrenadeView()->SetShotTarget(_grenadeShotTarget);
    }
  }
}

void BattlePlayerAICalculator::Kill() {
  _isDead = true;
  _resetsAfterJump = false;
  _navMeshAgent->SetEnabled(false);
  if (_jumpController) {
    _jumpController->Abort();
  }
}

// ---- skill

void BattlePlayerAICalculator::UpdateSettings() {
  constexpr float LOW_ANGLE = 0.5f;
  constexpr float SPEED_IN_ZOOM = 25;
  constexpr float CORRECTION_DISTANCE = 30;
  const AISettings& settings = _behaviour->AISettings();
  // Replaced as a whole, so the next look or turn uses the new values. The filter holds a bare
  // this, which stays valid because the configuration is a member and ends with the object.
  _autoAimConfiguration.emplace(SIGHT_ANGLE, settings.MaxAngle, LOW_ANGLE, settings.MinPower, settings.MaxPower,
                                SPEED_IN_ZOOM, CORRECTION_DISTANCE,
                                [this](const UnitRef& unit) { return MayAimAt(unit); });
  _autoAimConfiguration->SetManualTopToBottomTargetLerp(settings.ManualBottomToTop);
}

void BattlePlayerAICalculator::DegradeSettings() {
  _behaviour->AISettings().Degrade();
  UpdateSettings();
}

void BattlePlayerAICalculator::UpgradeSettings() {
  _behaviour->AISettings().Upgrade();
  UpdateSettings();
}

// ---- walking

void BattlePlayerAICalculator::SetDestination(const Vec3& position) {
  if (!_navMeshAgent) {
    return ExceptionAnalytic::Instance().AddException(
        "QUIL-446 Something wrong with navMesh reference! please check FighterAICalculator prefab");
  }
  // A new order cancels a reset that still waits for the end of a jump. Otherwise OnJumpComplete
  // would wipe out the path set below.
  _resetsAfterJump = false;
  // An order may be repeated without a new path search. The comparison is with the point as asked
  // for, not the one found on the mesh. After a reset there is no path, so the same point is
  // accepted again.
  if (_navMeshAgent->HasPath() && _currentDestination == position) {
    return;
  }
  _navMeshAgent->SetEnabled(true);
  if (!_navMeshAgent->IsOnMesh()) {
    Log::Error(Format("Try to set destination but agent is out of nav mesh: ActorID={0}", _botPlayer->ActorID()), this);
  }
  _currentDestination = position;
  Vec3 ground = position;
  // The smallest radius that finds the mesh wins, which keeps the goal close to what was asked.
  // With the mesh 3 away, 1 fails and 4 succeeds, so 30 isn't tried.
  for (const float radius : SEARCH_RADII) {
    if (ModifyPositionByNavMesh(ground, radius)) {
      break;
    }
  }
  _navMeshAgent->SetDestination(ground);
}

// In the air the path stays and a flag is left for OnJumpComplete, which calls this again. On the
// ground the flag is cleared and the path goes at once, provided that the agent is on the mesh.
void BattlePlayerAICalculator::ResetDestination() {
  _resetsAfterJump = IsInAir();
  if (!IsInAir() && _navMeshAgent->IsOnMesh()) {
    _navMeshAgent->ClearPath();
  }
}

void BattlePlayerAICalculator::OnJumpComplete(const Vec3&, const Vec3&) {
  if (_resetsAfterJump) {
    ResetDestination();
  }
}

// ---- seeing

bool BattlePlayerAICalculator::MayAimAt(const UnitRef& unit) const {
  return !unit->IsDead() && _battleMngr->GameMode()->IsPlayerEnemyForCombatUnit(_botPlayer, unit) &&
         ValidateTargetReachablity(unit->Owner().Position());
}

// A knife is of no use against whom it can't walk to.
bool BattlePlayerAICalculator::ValidateTargetReachablity(const Vec3& position) const {
  const std::shared_ptr<BattleWeapon>& weapon = _botPlayer->WeaponController()->CurrentWeapon();
  if (!weapon) {
    Log::Error("QUIL-404 ValidateTargetReachablity error! bot current weapon is null");
    return true;
  }
  // Other weapons pass without a search. With a blade the target has to be within the agent's
  // radius of the mesh: at a radius of 0.5, one on a crate 2 above it is refused.
  return weapon->Type() != WeaponType::ONE_HANDED_COLD_ARMS ||
         engine::Navigation::Sample(position, _navMeshAgent->Radius()).Hit;
}

// To what is nearest to the crosshair. The place of a unit is on the ground, and at arm's length out of sight.
float BattlePlayerAICalculator::AngleTo(const Battle::BaseCombatUnit& unit) const {
  float least = 180;
  for (const engine::Ref<engine::Object>& point : unit.GetTargetPoints()) {
    const Vec3 way = point->Position() - _upDownTransform->Position();
    least = std::min(least, engine::AngleBetween(way, _upDownTransform->Forward()));
  }
  return least;
}

std::vector<BattleAIVisionItem> BattlePlayerAICalculator::GetNextTargets() {
  if (_isDead || !_botPlayer || _botPlayer->IsDead()) {
    return {};
  }
  PlaceCamera();
  const Vec3 eye = _botCamera->Owner().Position();
  std::multimap<float, UnitRef> byAngle;
  for (const UnitRef& unit : _shotAssistant->GetTargets()) {
    // A null unit gets 180, so an aim angle of 180 or less drops it before the filter, which would
    // use it.
    const float angle = unit ? AngleTo(*unit) : 180;
    if (angle < _autoAimConfiguration->ClampedAngle() && !IsNothingBesideAttacker(unit) &&
        _autoAimConfiguration->Accepts(unit)) {
      byAngle.emplace(angle, unit);
    }
  }
  std::vector<BattleAIVisionItem> looks;
  for (const auto& [angle, unit] : byAngle) {
    // One look for each point, so a unit half behind cover can still be seen.
    for (const engine::Ref<engine::Object>& point : unit->GetTargetPoints()) {
      looks.emplace_back(_botPlayer->ActorID(), eye, point->Position(), unit->Owner(), point);
    }
  }
  return looks;
}

// Blinded, it does nothing, so the pivots stay where they are. Otherwise the aim configuration
// sets the speed for a target in sight, and Reaction the speed for anything else. A remembered
// unit is followed to where it stands now, not to where it was last seen.
void BattlePlayerAICalculator::TargetUpdate() {
  if (!_allowTargetUpdate) {
    return;
  }
  const engine::Object& eye = *_upDownTransform;
  const BattleAIVisionItem* seen = _battleAI->VisionManager().HaveTarget(_botPlayer->ActorID());
  _visibleTarget = seen != nullptr;
  if (seen != nullptr) {
    const Vec3 direction = seen->Point->Position() - eye.Position();
    _targetAngle = engine::AngleBetween(direction, eye.Forward());
    SetTargetUnit(*seen->MainContainer);
    return Rotate(direction, _autoAimConfiguration->ClampedSpeed());
  }
  // With nothing to look at it levels its gaze, which its last fight may have left on the ground or in the sky.
  Rotate(AnyTarget() ? AnyTarget()->Owner().Position() - eye.Position()
                     : _currentDirection.value_or(_orbitalTransform->Forward()),
         _behaviour->AISettings().Reaction);
}

// Closes a share of the angle that is left.
void BattlePlayerAICalculator::Rotate(const Vec3& direction, float speed) {
  // With a speed of 5 and a frame of 0.02 s the share is 0.1: of 40 degrees 36 are left, then
  // 32.4. The turn slows as it nears its goal.
  const Vec3 goal = engine::Quat::LookAlong(direction).Angles();
  const float share = speed * Time::Frame();
  _orbitalTransform->SetLocalAngles({0, engine::LerpAngle(_orbitalTransform->LocalAngles().y, goal.y, share), 0});
  _upDownTransform->SetLocalAngles({engine::LerpAngle(_upDownTransform->LocalAngles().x, goal.x, share), 0, 0});
  PlaceCamera();
}

// Ahead of the bot's own arms, which would block its sight and its shots; but never in or behind a wall or a body.
void BattlePlayerAICalculator::PlaceCamera() {
  constexpr float ARMS_LENGTH = 0.6f;
  constexpr float PAST = 0.01f;
  const float margin = 2 * _botCamera->Near();
  const float length = ARMS_LENGTH + margin;
  const Vec3 head = _upDownTransform->Position();
  const Vec3 forward = _upDownTransform->Forward();
  const int mask = _battleMngr->GetLayerMask(_botPlayer);
  float free = 0;
  engine::Hit ahead;
  // Steps through the bot's own parts and stops at the first foreign hit. With Near at 0.05 the
  // length is 0.7. An own arm at 0.3 makes free 0.31; if nothing follows, free becomes 0.7 and the
  // camera sits at 0.6. A wall at 0.4 makes free 0.41, and the camera sits at 0.31. PAST starts
  // the next ray behind the surface just hit, so the loop moves on.
  do {
    ahead = engine::Physics::Raycast(head + forward * free, forward, length - free, mask);
    free = ahead ? free + ahead.Distance + PAST : length;
  } while (free < length && ahead.Object->IsChildOf(_botPlayer->Owner()));
  _botCamera->Owner().SetLocalPosition({0, 0, std::min(free, length) - margin});
}

// ---- what it remembers

void BattlePlayerAICalculator::UpdateCalculator() {
  const auto expire = [](UnitRef& unit, float until) {
    if (unit && (unit->IsDead() || Time::Now() > until)) {
      unit = nullptr;
    }
  };
  // While blinded, the bot keeps an attacker who hits it; his time is judged once it can see
  // again.
  if (_allowTargetUpdate) {
    expire(_targetUnit, _targetTime + TargetTimePeriod);
    expire(_attackUnit, _attackTime + AttackTimePeriod);
  }
  if (Time::Now() > _directionTime + DirectionTimePeriod) {
    _currentDirection.reset();
  }
}

void BattlePlayerAICalculator::SetTargetUnit(const engine::Object& object) {
  _targetUnit = object.Get<Battle::BaseCombatUnit>();
  _targetTime = Time::Now();
}

// The attacker is stored first, because IsNothingBesideAttacker compares the target with him.
void BattlePlayerAICalculator::Hit(const UnitRef& unit) {
  _attackUnit = unit;
  _attackTime = Time::Now();
  if (IsNothingBesideAttacker(_targetUnit)) {
    _targetUnit = nullptr;
  }
}

// Whoever wounds it from near turns it away from those who are far off.
bool BattlePlayerAICalculator::IsNothingBesideAttacker(const UnitRef& unit) const {
  // With an attacker at 3, a unit at 7 is ignored, as 7 is more than 6, and one at 5 isn't. An
  // attacker at 6 is too far off to count. The attacker himself isn't ignored, since no distance
  // is more than twice itself.
  constexpr float NEAR = 5;
  constexpr float TIMES_FARTHER = 2;
  const auto distance = [this](const UnitRef& to) {
    return engine::Distance(Owner().Position(), to->Owner().Position());
  };
  const bool isAttacked = _attackUnit && !_attackUnit->IsDead() && Time::Now() < _attackTime + AttackTimePeriod;
  return isAttacked && unit && distance(_attackUnit) < NEAR && distance(unit) > TIMES_FARTHER * distance(_attackUnit);
}

void BattlePlayerAICalculator::TotalyResetTargeting() {
  _targetUnit = nullptr;
  _attackUnit = nullptr;
  _visibleTarget = false;
}

// Only the sign of the mix counts. While more than NEARLY_THERE of the path is left, an earlier
// direction is dropped and the new one ignored.
void BattlePlayerAICalculator::SetDirection(const Vec3& direction, float mixNavigationDirection) {
  if (mixNavigationDirection > 0 && _navMeshAgent->RemainingDistance() > NEARLY_THERE) {
    _currentDirection.reset();
    return;
  }
  _currentDirection = direction == Vec3() ? Vec3::Forward() : direction;
  _directionTime = Time::Now();
}

// ---- distances

bool BattlePlayerAICalculator::IsTargetWithin(float distance) const {
  return _targetUnit && engine::Distance(Owner().Position(), _targetUnit->Owner().Position()) < distance;
}

float BattlePlayerAICalculator::AttackRange() const {
  const std::shared_ptr<BattleWeapon>& weapon = _botPlayer->WeaponController()->CurrentWeapon();
  const bool countsRange =
      weapon && (weapon->Type() == WeaponType::ONE_HANDED_COLD_ARMS || weapon->Type() == WeaponType::FLAMER ||
                 Configuration::BotUseWeaponRangeForAttack());
  return countsRange ? weapon->ActualWeaponRange() : DEFAULT_ATTACK_RANGE;
}

// The margin brings the bot inside its range, as IsTargetWithin wants less than the range, not
// equal. With a range of 1.5 and a chase distance of 3 the result is 1.25.
float BattlePlayerAICalculator::FightingDistance() const {
  constexpr float MARGIN = 0.25f;
  return std::min(Utility::BotStaticParams::MinTargetChaseDistance, AttackRange() - MARGIN);
}

}  // namespace BattlePlayerAI
