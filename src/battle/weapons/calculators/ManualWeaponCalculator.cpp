/*
 * Runs the knife through its swing and works out whom it strikes. CanFire notes a request,
 * UpdateWeapon turns it into a launch and then moves the state on by the clock, and Fire makes the
 * strike. The stages share one start time, _lastLaunchTime, so their limits count from the launch
 * and not from the stage before.
 */
#include "battle/weapons/calculators/ManualWeaponCalculator.h"

#include <algorithm>

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/units/combat/BaseThirdLookCombatUnit.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/aim/VisibilityInfo.h"
#include "battle/weapons/calculators/HitScan.h"
#include "battle/weapons/calculators/RaycastUtils.h"
#include "data/config/Configuration.h"
#include "engine/core/Log.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"

using enum WeaponState;
using Battle::IBattlePlayer;
using engine::Vec3;

namespace {

constexpr int LONGEST_ACTION_MSEC = 1700;
constexpr float SIGHT_CHECK_LENGTH = 100;

Vec3 ChestOf(const IBattlePlayer& player) {
  return player.Owner().Position() + Vec3(0, 1.35f, 0);
}

// Reads what VisibilityInfo::CalculateVisibility stored last, which already includes sight, angle
// and knife reach. A combat unit of another type counts as not close.
bool IsCloseToLocalPlayer(const IBattlePlayer& enemy) {
  const auto* unit = dynamic_cast<const Battle::BaseThirdLookCombatUnit*>(&enemy.CombatUnit());
  return unit != nullptr && unit->VisibilityInfo().IsClose;
}

}  // namespace

// A shot duration of 1200 gives an action time of 1200. One of 2500 gives 1700, and
// KnifeIsShooting then fills the time up to 2500.
ManualWeaponCalculator::ManualWeaponCalculator(BattleWeapon& weapon, const WeaponServices& services)
    : WeaponCalculator(weapon, services), _knifeActionTime(std::min(LONGEST_ACTION_MSEC, weapon.ShotDurMSec())) {}

// Clearing the request makes one CanFire yield one swing.
void ManualWeaponCalculator::Launch() {
  _state = LaunchingKnife;
  _shot = false;
  _lastLaunchTime = Now();
}

void ManualWeaponCalculator::ResetWeapon() {
  _shot = false;
  WeaponCalculator::ResetWeapon();
}

void ManualWeaponCalculator::UpdateWeapon() {
  // One update moves at most one state on, however late it comes.
  const auto advanceAt = [this](double msec, WeaponState next) {
    if (static_cast<double>(Since(_lastLaunchTime)) >= msec) {
      _state = next;
    }
  };
  switch (_state) {
    case ReadyToShooting:
      if (_shot) {
        Launch();
      }
      return;
    case LaunchingKnife:
      // A knife speed of 2 ends the wind-up 100 msec after the launch, a speed of 0.5 after 400.
      return advanceAt(engine::Div<double>(KNIFE_HIT_DELAY, Configuration::KnifeSpeed(), KNIFE_HIT_DELAY),
                       KnifeIsInAction);
    case KnifeIsInAction:
      return advanceAt(_knifeActionTime, KnifeIsShooting);
    case KnifeIsShooting:
      return advanceAt(_weapon.ShotDurMSec(), ReadyToShooting);
    default:
      return WeaponCalculator::UpdateWeapon();
  }
}

// A request made during a swing is dropped, not queued: the flag is set only in the ready state
// and once the last shot's time is over.
bool ManualWeaponCalculator::CanFire() {
  if (_state == ReadyToShooting && Since(_whenShotWillBeDone) >= 0) {
    _shot = true;
  }
  return false;
}

bool ManualWeaponCalculator::CalculateTarget(const engine::Camera&, IBattlePlayer& player) {
  return std::ranges::any_of(LivingEnemiesOf(player), [&](const engine::Ref<IBattlePlayer>& enemy) {
    return player.IsLocalPlayer() ? IsCloseToLocalPlayer(*enemy) : ManualIsClose(player, *enemy);
  });
}

bool ManualWeaponCalculator::ManualIsClose(IBattlePlayer& attacker, IBattlePlayer& enemy) const {
  const Vec3 way = enemy.Owner().Position() - attacker.Owner().Position();
  return way.Length() < _weapon.ShortRange() && engine::Dot(way, attacker.Owner().Forward()) >= 0;
}

std::optional<Shot> ManualWeaponCalculator::Fire(const PlayerMotionState&, const engine::Camera&,
                                                 IBattlePlayer& player) {
  BeginShooting();
  // The following updates go on from this state, still timed from the last launch.
  _state = KnifeIsInAction;
  return SegmentShotV2(player);
}

std::optional<Shot> ManualWeaponCalculator::SegmentShotV2(IBattlePlayer& attacker) const {
  std::vector<engine::Ref<IBattlePlayer>> enemies = LivingEnemiesOf(attacker);
  std::erase_if(enemies, [&](const engine::Ref<IBattlePlayer>& enemy) { return !ManualIsClose(attacker, *enemy); });
  // Nobody in reach means no shot. Enemies in reach but behind walls still give a shot, with no
  // targets.
  if (enemies.empty()) {
    return std::nullopt;
  }
  const Vec3 origin = ChestOf(attacker);
  std::vector<engine::Ray> rays;
  for (const engine::Ref<IBattlePlayer>& enemy : enemies) {
    rays.push_back({origin, (ChestOf(*enemy) - origin).Normalised()});
  }
  const std::vector<engine::Hit> hits =
      RaycastUtils::AsyncRaycast(rays, SIGHT_CHECK_LENGTH, HitScan(_services, attacker).LayerMask());

  const Vec3 firstChest = ChestOf(*enemies.front());
  Shot shot(firstChest, origin - firstChest, _weapon.Type());
  for (std::size_t i = 0; i < enemies.size(); ++i) {
    // hits[i] belongs to enemies[i], so both lists must keep their order. Any player's collider
    // will do, so an enemy standing behind another is struck as well.
    if (HitScan::IsPlayerCollider(hits[i])) {
      shot.AddTarget({enemies[i]->ActorID(), ShotTargetType::PLAYER, static_cast<std::uint8_t>(PlayerHitZone::BASE)});
    }
  }
  return shot;
}

std::optional<Shot> ManualWeaponCalculator::LaunchShot(const PlayerMotionState& motionState,
                                                       const engine::Camera& camera) {
  if (!_weapon.WeaponView()) {
    engine::Log::Error(Format("Launch Shot. Knife WeaponView is Not Init : {0}", _weapon));
    return std::nullopt;
  }
  const engine::Ray ray = CalculateShotRay(motionState, camera);
  // A launch has no struck point yet: the ray's origin and direction take the places of hit point
  // and normal, and LaunchMode marks the difference.
  Shot shot(ray.Origin, ray.Direction, _weapon.Type());
  shot.LaunchMode = LaunchModes::LAUNCH;
  return shot;
}
