#pragma once

#include <string_view>

#include "engine/core/Life.h"
#include "network/realtime/battle/ShotTarget.h"

class BattleUnitViewBase;

namespace Battle {
class IBattlePlayer;
class IPlayersRelationshipsController;
}  // namespace Battle
namespace engine {
struct Hit;
}

namespace WeaponCalculation {

class BasePlayerBodyPart;

// What all who shoot need: the records for walls and shields, and who may be shot.
class ShootingUtils {
  using PlayerRef = engine::Ref<Battle::IBattlePlayer>;

 public:
  static constexpr std::string_view PLAYER_COLLIDER_NAME_PREFIX = "CAT";
  static constexpr std::string_view BATTLE_UNIT_TAG = "BattleUnit";

  static WallHitZone GetWallHitZoneByTag(std::string_view wallTag);
  // The caller sets the hit point.
  static ShotTarget CreateWallShotTarget(const engine::Hit& hit);
  static ShotTarget CreateShieldShotTarget();
  // A hand of somebody who holds the pistol with the shield.
  static bool IsItShield(const BasePlayerBodyPart& bodyPart, const PlayerRef& player);

  // Where all fight all, the shooter is his own enemy too: his ray has to leave him out.
  static bool CanPlayerBeShot(const PlayerRef& enemy, const PlayerRef& shooter,
                              const Battle::IPlayersRelationshipsController& relationships);
  static bool CanBattleUnitBeShot(const engine::Ref<BattleUnitViewBase>& unitView, const PlayerRef& shooter,
                                  const Battle::IPlayersRelationshipsController& relationships);
};

}  // namespace WeaponCalculation
