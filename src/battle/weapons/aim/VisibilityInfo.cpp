/*
 * Works out how one remote unit stands to the local player: its distance, then its angle to the
 * camera, whether it is visible, and whether the knife reaches it. The two steps are separate
 * calls, and the second reads the distance stored by the first, so an outdated distance gives an
 * outdated IsClose.
 */
#include "battle/weapons/aim/VisibilityInfo.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/IPlayersRelationshipsController.h"
#include "battle/units/combat/BaseThirdLookCombatUnit.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "battle/weapons/kinds/ColdWeapon.h"
#include "engine/core/Log.h"
#include "engine/render/Camera.h"
#include "foundation/ExceptionAnalytic.h"

namespace Battle {

namespace {

constexpr float KNIFE_ANGLE = 50;

// 0 without a knife.
float KnifeReachOf(const FirstLookBattlePlayer& player) {
  const engine::Ref<BaseWeaponController> weapons = player.WeaponController();
  if (!weapons || !weapons->IsValid()) {
    engine::Log::Error(
        Format("JXR-1211 Try get current knife but weapons not inited yet: AuthID: {0}", player.UserID()));
    return 0;
  }
  const std::shared_ptr<ColdWeapon> knife = weapons->CurrentKnife();
  return knife ? knife->Distance() : 0;
}

}  // namespace

void VisibilityInfo::CalculateDistance(const engine::Object& from, const engine::Object& target) {
  DistanceToLocalPlayer = engine::Distance(from.Position(), target.Position());
}

void VisibilityInfo::CalculateVisibility(FirstLookBattlePlayer& localPlayer,
                                         const engine::Ref<BaseThirdLookCombatUnit>& target,
                                         IPlayersRelationshipsController& relationships, int layerMask) {
  // The return comes before any field is written, so a null target leaves the results of the
  // previous call standing.
  if (!target) {
    ExceptionAnalytic::Instance().AddException("QUIL-406 CalcaulateVisibility passed target is null");
    return;
  }
  AngleComparableProjection = {*target, target->Owner(), *localPlayer.Camera(), std::nullopt, layerMask};
  AngleToCamera = AngleComparableProjection.Angle;
  IsVisible = AngleComparableProjection.IsContainerVisibleByObject;
  // With a knife distance of 3, a visible enemy at 2.5 and 40 degrees is close, but at 60 degrees
  // he is not. Without a knife the reach is 0, and no distance lies below that.
  IsClose = DistanceToLocalPlayer < KnifeReachOf(localPlayer) && IsVisible && AngleToCamera < KNIFE_ANGLE &&
            relationships.IsEnemyForLocalPlayer(target);
}

}  // namespace Battle
