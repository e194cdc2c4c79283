/*
 * Keeps the list of targets the local player may aim at, chooses the one nearest to the crosshair,
 * and works out how far the view turns towards it. The list is shared by the whole program:
 * UpdateTargets rebuilds it, and GetTargets builds it only when there is none yet. Both Find
 * methods go through Choose, which also corrects the speed in the configuration, and then through
 * TurnTo, which uses that speed. The visibility checks at the end cast into the scene and ask
 * Reaches whether the hit belongs to the target.
 */
#include "battle/weapons/aim/ShotAssistant.h"

#include <algorithm>

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/core/IBattlePlayersList.h"
#include "battle/core/IPlayersRelationshipsController.h"
#include "battle/units/BattleUnitBase.h"
#include "battle/units/BattleUnitViewBase.h"
#include "battle/weapons/aim/PlayerVisibilityManager.h"
#include "battle/weapons/aim/VisibilityInfo.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"

using engine::Physics;
using engine::Vec3;

namespace {

constexpr float SIGHT_LENGTH = 500;
constexpr float SIGHT_RADIUS = 0.05f;

// None until it is first asked for.
std::optional<ShotAssistant::Targets> candidates;

// Units of other types never become candidates.
bool IsShotAt(BattleUnitType type) {
  return type == BattleUnitType::Turret || type == BattleUnitType::Copter || type == BattleUnitType::RadioCar;
}

int LayersWithout(int layerMask) {
  // The default needs its own case: inverting -1 gives 0, a mask without layers. Any other mask is
  // turned round, so 1 << 2 becomes every layer but the third.
  return layerMask == AngleComparableProjection::DEFAULT_LAYERS ? Physics::DefaultMask() : ~layerMask;
}

// Fighters and units may share their root with the map, so a common root alone says nothing.
bool Reaches(const engine::Hit& hit, const engine::Object& target) {
  if (!hit) {
    return false;
  }
  const engine::Ref<engine::Object> aimedAt(const_cast<engine::Object&>(target));
  const engine::Object& struck = hit.Collider->Owner();
  const auto unit = target.GetInParents<Battle::BaseCombatUnit>();
  // A hit counts on something below the aimed object, on its direct parent, or on anything below
  // the combat unit it belongs to. So a ray at a target point may end on another part of the same
  // body.
  return struck.IsChildOf(aimedAt) || target.Parent() == &struck || (unit && struck.IsChildOf(unit->Owner()));
}

template <class Project>
AngleComparableProjection Choose(const ShotAssistant::Targets& targets, ShotAssistant::Configuration& configuration,
                                 Project project) {
  // Starts without a target, which Choose tests for explicitly: its Angle of 0 would otherwise
  // beat each real projection.
  AngleComparableProjection best;
  for (const ShotAssistant::Target& target : targets) {
    // Accepts also turns down null entries, so the dereference below is sound.
    if (!configuration.Accepts(target)) {
      continue;
    }
    const AngleComparableProjection projection = project(*target);
    // Both comparisons are strict. A target exactly at the clamped angle is out, and of two at the
    // same angle the earlier in the list stays.
    if (projection.IsContainerVisibleByObject && projection.Angle < configuration.ClampedAngle() &&
        (!best.IsContainTarget() || projection < best)) {
      best = projection;
    }
  }
  if (best.IsContainTarget()) {
    // Without a target the speed keeps its last value, which does no harm, as TurnTo then does
    // nothing.
    configuration.CorrectSpeedByAngle(best.Angle);
  }
  return best;
}

void TurnTo(const AngleComparableProjection& projection, const engine::Camera& camera, float speed,
            engine::Vec2& axisCorrection) {
  // Without a target axisCorrection keeps what the caller put in.
  if (projection.IsContainTarget()) {
    const Vec3 from = camera.Owner().Angles();
    const Vec3 to = engine::Quat::LookAlong(projection.ProjectionDirection).Angles();
    // However long the frame was, it never turns past the target.
    axisCorrection = engine::Vec2(engine::AngleDifference(from.y, to.y), engine::AngleDifference(from.x, to.x)) *
                     std::min(speed * engine::Time::Frame(), 1.f);
  }
}

}  // namespace

// ---- the candidates

void ShotAssistant::Reset() {
  // Either way a list exists afterwards, though empty. GetTargets then hands out that empty list
  // and does not fill it; only UpdateTargets does.
  if (candidates) {
    candidates->clear();
  } else {
    candidates.emplace();
  }
}

void ShotAssistant::UpdateTargets(IBattlePlayersList& players, IBattleUnitsList* units,
                                  Battle::IPlayersRelationshipsController& relationships) {
  Reset();
  for (const engine::Ref<Battle::IBattlePlayer>& player : players.Players()) {
    // Leaves the living enemies of the local player.
    if (player && !player->IsLocalPlayer() && !player->IsDead() && relationships.IsPlayerEnemyForLocalPlayer(player)) {
      candidates->push_back(player.Cast<Battle::BaseThirdLookCombatUnit>());
    }
  }
  // The units are optional; without them the fighters alone are the candidates.
  if (units == nullptr) {
    return;
  }
  for (const auto& unit : units->Units()) {
    const engine::Ref<BattleUnitViewBase>& view = unit->BattleUnitView();
    // The player's own units are left out, while a unit without an owner stays in.
    if (IsShotAt(unit->Type()) && view && !(view->UnitOwner() && view->UnitOwner()->IsLocalPlayer())) {
      candidates->push_back(view);
    }
  }
}

const ShotAssistant::Targets& ShotAssistant::GetTargets(IBattlePlayersList& players, IBattleUnitsList* units,
                                                        Battle::IPlayersRelationshipsController& relationships) {
  // The arguments matter only for the first filling. Later calls return the same list, and the
  // reference shows each rebuilding, so whoever loops over it while handlers run needs a copy.
  if (!candidates) {
    UpdateTargets(players, units, relationships);
  }
  return *candidates;
}

// ---- the choice

AngleComparableProjection ShotAssistant::GetTargetViewportProjectionInfo(const Targets& targets,
                                                                         Configuration& configuration) {
  // Uses the projection stored in the target's VisibilityInfo, which is only as recent as its last
  // calculation, and casts nothing itself.
  return Choose(targets, configuration, [](const Battle::BaseThirdLookCombatUnit& target) {
    return target.VisibilityInfo().AngleComparableProjection;
  });
}

AngleComparableProjection ShotAssistant::GetProjectableTargetInfo(const Targets& targets, const engine::Camera& camera,
                                                                  Configuration& configuration) {
  // Projects each accepted target anew from the given camera, with the configuration's manual
  // height if one is set. That costs fresh casts for each target.
  return Choose(targets, configuration, [&](Battle::BaseThirdLookCombatUnit& target) {
    return AngleComparableProjection(target, target.Owner(), camera, configuration.ManualTopToBottomTargetLerp());
  });
}

AngleComparableProjection ShotAssistant::FindAutoCorrectionPartViewportProject(
    engine::Vec2& axisCorrection, Configuration* configuration, const Targets& targets, const engine::Camera& camera,
    WeaponType weaponType, Battle::PlayerVisibilityManager& visibility) {
  // With no configuration, or a weapon on its exception list, there is no target and
  // axisCorrection is untouched.
  if (configuration == nullptr || std::ranges::count(configuration->WeaponsWithoutAutoAim(), weaponType) > 0) {
    return {};
  }
  const AngleComparableProjection projection = GetTargetViewportProjectionInfo(targets, *configuration);
  // The speed may be read only after the choice, which has just corrected it for the chosen angle.
  TurnTo(projection, camera, configuration->ClampedSpeed(), axisCorrection);
  visibility.SetAutoTarget(projection.IsContainTarget());
  return projection;
}

AngleComparableProjection ShotAssistant::FindAutoCorrectionProjectable(engine::Vec2& axisCorrection,
                                                                       Configuration& configuration,
                                                                       const Targets& targets,
                                                                       const engine::Camera& camera) {
  // Unlike the method above, this one looks at no weapon and reports to no
  // PlayerVisibilityManager.
  const AngleComparableProjection projection = GetProjectableTargetInfo(targets, camera, configuration);
  TurnTo(projection, camera, configuration.ClampedSpeed(), axisCorrection);
  return projection;
}

// ---- lines of sight

bool ShotAssistant::CheckVisibilityRay(const Vec3& origin, const Vec3& direction, const engine::Object& target,
                                       int layerMask) {
  // What the ray strikes first decides: an obstacle in front of the target makes the answer false,
  // and so does striking nothing within SIGHT_LENGTH.
  return Reaches(Physics::Raycast(origin, direction, SIGHT_LENGTH, LayersWithout(layerMask)), target);
}

bool ShotAssistant::CheckVisibilityRay(const engine::Object& from, const engine::Object& target, int layerMask) {
  return CheckVisibilityRay(from.Position(), target.Position() - from.Position(), target, layerMask);
}

std::optional<Vec3> ShotAssistant::CheckVisibilityRay(const engine::Object& from,
                                                      Battle::ITargetPointsContainer& container,
                                                      const engine::Object& target, int layerMask) {
  // The first point in the container's order that can be reached is returned, not the nearest one.
  // With none reachable, or no points at all, the result is empty.
  for (const engine::Ref<engine::Object>& point : container.GetTargetPoints()) {
    if (CheckVisibilityRay(from.Position(), point->Position() - from.Position(), target, layerMask)) {
      return point->Position();
    }
  }
  return std::nullopt;
}

bool ShotAssistant::CheckVisibilitySphere(const Vec3& origin, const Vec3& direction, const engine::Object& target,
                                          int layerMask) {
  // Only a call with a mask of its own is bound to SIGHT_LENGTH; with the default layers the cast
  // has no limit.
  const float length = layerMask == AngleComparableProjection::DEFAULT_LAYERS ? engine::UNLIMITED : SIGHT_LENGTH;
  // The sphere has some width, so a gap narrower than twice SIGHT_RADIUS blocks it where a ray
  // would slip through.
  return Reaches(Physics::SphereCast(origin, SIGHT_RADIUS, direction, length, LayersWithout(layerMask)), target);
}
