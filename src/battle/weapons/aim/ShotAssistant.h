#pragma once

#include <optional>
#include <span>
#include <vector>

#include "battle/weapons/aim/AngleComparableProjection.h"
#include "battle/weapons/aim/AutoAimConfiguration.h"

class IBattlePlayersList;
class IBattleUnitsList;
namespace Battle {
class BaseThirdLookCombatUnit;
class IPlayersRelationshipsController;
class PlayerVisibilityManager;
}  // namespace Battle

// Finds the enemy nearest to the crosshair, and how far to turn towards him: for the local player, turrets and
// helicopters. A correction is yaw and pitch in degrees for this frame; without a target it stays as it was.
class ShotAssistant {
 public:
  using Target = engine::Ref<Battle::BaseThirdLookCombatUnit>;
  using Targets = std::vector<Target>;
  using Configuration = AutoAimConfiguration<Battle::BaseThirdLookCombatUnit>;

  // ---- the one list of candidates: living enemy players, and the turrets, helicopters and cars of others
  static void UpdateTargets(IBattlePlayersList& players, IBattleUnitsList* units,
                            Battle::IPlayersRelationshipsController& relationships);
  static const Targets& GetTargets(IBattlePlayersList& players, IBattleUnitsList* units,
                                   Battle::IPlayersRelationshipsController& relationships);
  static void Reset();

  // ---- the choice; it sets the speed of the configuration
  // By what the visibility pass of this frame stored.
  static AngleComparableProjection GetTargetViewportProjectionInfo(const Targets& targets,
                                                                   Configuration& configuration);
  static AngleComparableProjection GetProjectableTargetInfo(const Targets& targets, const engine::Camera& camera,
                                                            Configuration& configuration);

  static AngleComparableProjection FindAutoCorrectionPartViewportProject(
      engine::Vec2& axisCorrection, Configuration* configuration, const Targets& targets, const engine::Camera& camera,
      WeaponType weaponType, Battle::PlayerVisibilityManager& visibility);
  static AngleComparableProjection FindAutoCorrectionProjectable(engine::Vec2& axisCorrection,
                                                                 Configuration& configuration, const Targets& targets,
                                                                 const engine::Camera& camera);

  // ---- whether a cast meets the target before anything else; the masks name the layers to leave out
  static bool CheckVisibilityRay(const engine::Vec3& origin, const engine::Vec3& direction,
                                 const engine::Object& target,
                                 int layerMask = AngleComparableProjection::DEFAULT_LAYERS);
  static bool CheckVisibilityRay(const engine::Object& from, const engine::Object& target,
                                 int layerMask = AngleComparableProjection::DEFAULT_LAYERS);
  // The first target point that is reached.
  static std::optional<engine::Vec3> CheckVisibilityRay(const engine::Object& from,
                                                        Battle::ITargetPointsContainer& container,
                                                        const engine::Object& target,
                                                        int layerMask = AngleComparableProjection::DEFAULT_LAYERS);
  static bool CheckVisibilitySphere(const engine::Vec3& origin, const engine::Vec3& direction,
                                    const engine::Object& target, int layerMask);
};
