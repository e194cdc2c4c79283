/*
 * Aims a gun step by step and fires it once the aim is close enough. TurnToBestTarget searches the
 * enemies, stores the projection of the best one and turns the gun by one step; IsOnTarget and
 * Fire then judge by that stored projection. So a search has to come before Fire in each step, or
 * the decision rests on an old angle.
 */
#include "battle/units/targeting/UnitGunner.h"

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/core/IBattlePlayersLayersManager.h"
#include "battle/core/IPlayersRelationshipsController.h"
#include "battle/units/kinds/ArmedBattleUnit.h"
#include "battle/units/targeting/TeamScaner.h"
#include "battle/weapons/BattleWeapon.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "engine/render/Camera.h"

namespace {

constexpr float MIN_ANGLE = 45;
constexpr float MAX_ANGLE = 90;
constexpr float LOW_ANGLE = 0.25f;
constexpr float MIN_SPEED = 5;
constexpr float MAX_SPEED_PER_VELOCITY = 100;
constexpr float MAX_DISTANCE = 90;

}  // namespace

// The members are initialised in the order of their declaration, so _wpn is set before _limits and
// _shotCalculator use it. They must read the member, as the parameter has been moved from.
UnitGunner::UnitGunner(const engine::Ref<ArmedBattleUnitView>& view, std::shared_ptr<BattleWeapon> wpn,
                       const IBattleUnitsGameDataProvider& game, float minShootAngle)
    : _view(view),
      _wpn(std::move(wpn)),
      _game(game),
      _minShootAngle(minShootAngle),
      _limits(MIN_ANGLE, MAX_ANGLE, LOW_ANGLE, MIN_SPEED, _wpn->Velocity() * MAX_SPEED_PER_VELOCITY, 0, MAX_DISTANCE),
      _shotCalculator(_wpn, view->Camera(), view->UnitOwner(), game.PlayersRelationshipsController(),
                      game.BattlePlayersLayersManager().GetLayerMask(view->UnitOwner())) {}

// Not the list of the aim assist: that has the enemies of the local player, and the owner may be a bot.
std::vector<engine::Ref<Battle::BaseCombatUnit>> UnitGunner::Enemies() const {
  auto enemies = TeamScaner(_game).GetDistanceSortedActiveTargetsForBattleUnit(*_view);
  // The scanner's result is narrowed further: the projection needs target points, and the
  // relationship check has to agree from the owner's side.
  std::erase_if(enemies, [this](const engine::Ref<Battle::BaseCombatUnit>& target) {
    return target->GetTargetPoints().empty() ||
           !_game.PlayersRelationshipsController().IsPlayerEnemyForCombatUnit(_view->UnitOwner(), target);
  });
  return enemies;
}

engine::Ref<engine::Object> UnitGunner::TurnToBestTarget() {
  // Starting empty keeps an enemy from the previous search, who may have left the sight, from
  // winning again.
  _projection = {};
  for (const engine::Ref<Battle::BaseCombatUnit>& enemy : Enemies()) {
    const AngleComparableProjection seen(*enemy, enemy->Owner(), *_view->Camera());
    if (seen.IsContainerVisibleByObject && seen.Angle < _limits.ClampedAngle() &&
        (!_projection.IsContainTarget() || seen < _projection)) {
      _projection = seen;
    }
  }
  if (_projection.IsContainTarget()) {
    // The speed has to be set before the turn, because TurnTowards reads it from the limits.
    _limits.CorrectSpeedByAngle(_projection.Angle);
    TurnTowards(_projection.ProjectionDirection);
  }
  return _projection.TargetTranfrom;
}

void UnitGunner::TurnTowards(const engine::Vec3& direction) {
  // Each step covers a share of what is left: with a share of 0.1, a gun that is 30 degrees off
  // turns by 3, and by 2.7 in the next step if the target stays put.
  const engine::Vec3 wanted = engine::Quat::LookAlong(direction).Angles();
  const engine::Vec3 present = _view->Camera()->Owner().Angles();
  // Beyond 1 the gun would swing past its target, wider with each step.
  const float share = engine::Clamp01(_limits.ClampedSpeed() * engine::Time::Frame());
  _view->AddTurretGunRotation(engine::AngleDifference(present.y, wanted.y) * share,
                              engine::AngleDifference(present.x, wanted.x) * share);
}

bool UnitGunner::IsOnTarget() const {
  // The angle is the one measured before the last turn; it isn't measured again here.
  return _projection.IsContainerVisibleByObject && _projection.Angle < _minShootAngle;
}

std::optional<BattleUnitShotData> UnitGunner::Fire() {
  // The calculator is asked last, so an empty magazine or a poor aim never starts its check of the
  // time.
  return _wpn->LoadedAmmo() > 0 && IsOnTarget() ? _shotCalculator.Fire() : std::nullopt;
}
