/*
 * Runs killstreaks that end at a point in server time. Launch sets the state to Launching and may
 * wait for the tablet or for the turret's placing; EndLaunch then settles the state and reports
 * the result and the place to the handler. Activate fixes the finishing time, which IsUsedUp
 * compares with the server's clock. Callbacks can come late, so they first check that the
 * killstreak still exists.
 */
#include "battle/units/killstreaks/TimedKillstreaks.h"

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/core/BattleServerTimeManager.h"
#include "battle/presentation/item_views/BaseItemViewController.h"
#include "engine/navigation/Navigation.h"
#include "foundation/Spline.h"
#include "network/realtime/battle/Keys.h"
#include "network/realtime/battle/RecordReader.h"

namespace Battle::Killstreaks {

namespace {

constexpr float CAR_DISTANCE = 2;
constexpr float CAR_SEARCH_RADIUS = 6;

}  // namespace

BattleKillstreakTimedBase::BattleKillstreakTimedBase(const engine::Parameters& data, const PlayerRef& owner)
    : BattleKillstreakBase(data, owner) {
  Vexil::Network::Nexar::Battle::RecordReader(this, data).Required(KillstrikeDataKey::Duration, _durationMSec);
}

void BattleKillstreakTimedBase::Launch(KillstreakLaunching onLaunchedHandler) {
  _currentState = KillstreakState::Launching;
  // Without a view there is no tablet to raise, so the launch ends within this call.
  if (!KillstreakView()) {
    EndLaunch(onLaunchedHandler, FindPlace());
    return;
  }
  const auto onTabletDone = [self = engine::Ref(this), onLaunchedHandler](bool) {
    if (self) {
      // The state may have changed during the animation. Then the weapon is left alone, and
      // EndLaunch reports a failure.
      if (self->_currentState == KillstreakState::Launching) {
        self->ReturnWeapon();
      }
      self->EndLaunch(onLaunchedHandler, self->FindPlace());
    }
  };
  _owner->ShowLaunchKillstreakTabletAnimation(KillstreakView(), TabletType(), onTabletDone);
}

void BattleKillstreakTimedBase::EndLaunch(const KillstreakLaunching& handler, const std::optional<Place>& place) {
  // Any other state means the launch was overtaken: the state stays as it is and only the failure
  // is reported, even if a place was found.
  const bool isLaunching = _currentState == KillstreakState::Launching;
  const bool success = isLaunching && place;
  if (success) {
    _currentState = KillstreakState::Launched;
  } else if (isLaunching) {
    CancelLaunch();
  }
  if (handler) {
    // An empty Place is still a success, as with the default FindPlace: the handler then gets true
    // with neither position nor rotation.
    const Place reported = success ? *place : Place();
    handler(*this, success, reported.Position, reported.Rotation);
  }
}

void BattleKillstreakTimedBase::ReturnWeapon() const {
  if (!_owner->IsDead()) {
    _owner->ShowWeapon(nullptr);
  }
}

void BattleKillstreakTimedBase::Activate(std::optional<int> timeOfFinishingMSec) {
  // Widened to 64 bits before the addition, so that clock plus duration can't overflow an int.
  _timeToFinish = timeOfFinishingMSec ? *timeOfFinishingMSec : std::int64_t{CurrentTimeMSec()} + _durationMSec;
  _currentState = KillstreakState::Activated;
  // Counts the cooldown from the start of the run, worked back from its end: a finish at 50000
  // with a duration of 20000 gives 30000, even if the activation arrives at 32000.
  StartCooldown(_timeToFinish - _durationMSec);
}

bool BattleKillstreakTimedBase::IsUsedUp() const {
  return BattleServerTimeManager::Since(_timeToFinish) > 0;
}

std::optional<BattleKillstreakTimedBase::Place> BattleKillstreakRadioCar::FindPlace() const {
  const engine::Object& owner = _owner->Owner();
  // Searches around a point 2 units ahead. As the radius is 6, the car may also start beside or
  // behind its owner.
  const engine::NavigationHit ground =
      engine::Navigation::Sample(owner.Position() + owner.Forward() * CAR_DISTANCE, CAR_SEARCH_RADIUS);
  return ground ? std::optional(Place{ground.Position, owner.Angles()}) : std::nullopt;
}

std::optional<BattleKillstreakTimedBase::Place> BattleKillstreakHelicopter::FindPlace() const {
  if (!_copterWaypoints || _copterWaypoints->points.empty()) {
    return std::nullopt;
  }
  return Place{_copterWaypoints->Sample(0), engine::Vec3()};
}

// ---- the turret

void BattleKillstreakTurret::Launch(KillstreakLaunching onLaunchedHandler) {
  _currentState = KillstreakState::Launching;
  // Placing begins only once the weapon is away. If the owner can't hide it, the launch fails at
  // once.
  const bool hides = _owner->HideWeapon([self = engine::Ref(this), onLaunchedHandler](const IBattlePlayer::WeaponRef&) {
    if (self) {
      self->StartPlacing(onLaunchedHandler);
    }
  });
  if (!hides) {
    EndLaunch(onLaunchedHandler, std::nullopt);
  }
}

void BattleKillstreakTurret::StartPlacing(const KillstreakLaunching& handler) {
  // The launch may have been overtaken while the weapon was being put away; placing must not start
  // then.
  if (_currentState != KillstreakState::Launching) {
    EndLaunch(handler, std::nullopt);
    return;
  }
  _owner->StartTurretPlacingProcess([self = engine::Ref(this), handler](std::optional<engine::Vec3> position,
                                                                        std::optional<engine::Vec3> rotation,
                                                                        bool success) {
    if (self) {
      self->EndLaunch(handler, success ? std::optional(Place{position, rotation}) : std::nullopt);
    }
  });
}

void BattleKillstreakTurret::CancelLaunch() {
  if (IsOwnerBusy()) {
    ReturnWeapon();
  }
  BattleKillstreakTimedBase::CancelLaunch();
}

void BattleKillstreakTurret::Activate(std::optional<int> timeOfFinishingMSec) {
  // Asked before the base method moves the state to Activated.
  if (IsOwnerBusy()) {
    ReturnWeapon();
  }
  BattleKillstreakTimedBase::Activate(timeOfFinishingMSec);
}

}  // namespace Battle::Killstreaks
