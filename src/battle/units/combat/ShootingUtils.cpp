/*
 * Turns what a shot has met into target records, and decides who may be shot at all. Wall and
 * shield records carry a fixed id and a WallHitZone in the place of a player's hit zone. Nothing
 * here keeps state; whether two sides are enemies is left to the relationships controller that the
 * caller passes in.
 */
#include "battle/units/combat/ShootingUtils.h"

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/core/IPlayersRelationshipsController.h"
#include "battle/units/BattleUnitViewBase.h"
#include "battle/units/combat/PlayerBodyParts.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "engine/physics/Physics.h"

namespace WeaponCalculation {

namespace {

constexpr int WALL_ID = 58;
constexpr int SHIELD_ID = 59;

constexpr std::pair<std::string_view, WallHitZone> WALL_TAGS[] = {{"HitZoneMetal", WallHitZone::METAL},
                                                                  {"HitZoneStone", WallHitZone::STONE},
                                                                  {"HitZoneWood", WallHitZone::WOOD},
                                                                  {"HitZoneGlass", WallHitZone::GLASS},
                                                                  {"HitZoneGrass", WallHitZone::GRASS}};

}  // namespace

// The tag has to match exactly, case included. An unknown tag gives NONE, so such a hit still
// makes a wall record.
WallHitZone ShootingUtils::GetWallHitZoneByTag(std::string_view wallTag) {
  for (const auto& [tag, zone] : WALL_TAGS) {
    if (tag == wallTag) {
      return zone;
    }
  }
  return WallHitZone::NONE;
}

ShotTarget ShootingUtils::CreateWallShotTarget(const engine::Hit& hit) {
  // The hit must have an object, since its tag is read without a check.
  return {WALL_ID, ShotTargetType::WALLS, static_cast<std::uint8_t>(GetWallHitZoneByTag(hit.Object->Tag()))};
}

// A shield counts as a player's item, yet its zone is a wall's: it is hit like metal.
ShotTarget ShootingUtils::CreateShieldShotTarget() {
  return {SHIELD_ID, ShotTargetType::PLAYER_ITEM, static_cast<std::uint8_t>(WallHitZone::METAL)};
}

bool ShootingUtils::IsItShield(const BasePlayerBodyPart& bodyPart, const PlayerRef& player) {
  const auto zone = static_cast<PlayerHitZone>(bodyPart.HitZone());
  // The zone is tested before the player is touched, so player may be null for parts other than
  // hands.
  if (zone != PlayerHitZone::LEFT_HAND && zone != PlayerHitZone::RIGHT_HAND) {
    return false;
  }
  const engine::Ref<BaseWeaponController> weapons = player->WeaponController();
  return weapons && weapons->CurrentWeapon() && weapons->CurrentWeapon()->Type() == WeaponType::HAND_GUN_SHIELD;
}

bool ShootingUtils::CanPlayerBeShot(const PlayerRef& enemy, const PlayerRef& shooter,
                                    const Battle::IPlayersRelationshipsController& relationships) {
  // The null test has to stay first, as the next one asks the enemy himself.
  return enemy && !enemy->IsDead() && relationships.ArePlayersEnemies(enemy, shooter);
}

bool ShootingUtils::CanBattleUnitBeShot(const engine::Ref<BattleUnitViewBase>& unitView, const PlayerRef& shooter,
                                        const Battle::IPlayersRelationshipsController& relationships) {
  return unitView && relationships.IsPlayerEnemyForCombatUnit(shooter, unitView);
}

}  // namespace WeaponCalculation
