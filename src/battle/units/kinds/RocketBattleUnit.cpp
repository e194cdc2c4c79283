/*
 * Flies a rocket along a trajectory known from the start and blows it up. Prepare takes a model
 * from the effects manager, and StartFlight hands the whole flight to the interpolator. The
 * controllable form doesn't steer: it watches the server's time and scans for targets nearby, and
 * Blow reports the blow once. ProcessBlowingData hides the rocket and starts the explosion, and
 * DestroyUnit gives the model back.
 */
#include "battle/units/kinds/RocketBattleUnit.h"

#include "battle/core/BattleServerTimeManager.h"
#include "battle/presentation/effects/BattleEffectManager.h"
#include "battle/presentation/unit_effects/WhizzbangManager.h"
#include "battle/units/targeting/BlowTargets.h"
#include "battle/units/targeting/TeamScaner.h"
#include "battle/weapons/BattleWeapon.h"
#include "data/config/Configuration.h"
#include "engine/render/Particles.h"
#include "foundation/GameLayers.h"
#include "foundation/Utils.h"

REGISTER(RocketBattleUnitView)

namespace {

// Targets are searched beyond the weapon's distance: 4 becomes 6.
constexpr float BLOW_RADIUS_FACTOR = 1.5f;

}  // namespace

void RocketBattleUnitView::SetRocketVisible(bool visible) {
  for (const engine::Ref<engine::ParticleSystem>& trail : {_smokeParticles, _flameParticles}) {
    if (visible) {
      trail->Play();
    } else {
      trail->StopEmitting();
    }
  }
  for (const engine::Ref<engine::Renderer>& renderer : GetAllInDescendants<engine::Renderer>()) {
    renderer->SetEnabled(visible);
  }
}

// ---- the remote form

RocketBattleUnit::RocketBattleUnit(const PlayerRef& owner, std::uint8_t unitID, Flight moveTrajectory,
                                   const engine::Vec3& blowNormal, std::shared_ptr<BattleWeapon> wpn,
                                   IBattleUnitsGameDataProvider& gameDataProvider)
    : TrajectoryBattleUnit(owner, unitID, BattleUnitType::Rocket, std::move(moveTrajectory), gameDataProvider),
      _wpn(std::move(wpn)),
      _blowNormal(blowNormal) {}

WeaponType RocketBattleUnit::WpnType() const {
  return _wpn->Type();
}

bool RocketBattleUnit::Prepare(const engine::Vec3& position, const engine::Vec3& rotation) {
  const engine::Ref<RocketBattleUnitView> view =
      BattleEffectManager::Instance().WhizzbangManager().GetRocketBattleUnit();
  if (!view) {
    return false;
  }
  Vexil::Utils::SetLayerRecursively(view->Owner(), GameLayers::IGNORE_PHYSICS);
  // StartFlight works on the bound view, so this has to come first.
  BindView(view);
  StartFlight(position, rotation);
  view->SetRocketVisible(true);
  return true;
}

void RocketBattleUnit::SetPositionAndRotation(const std::optional<engine::Vec3>& position,
                                              const std::optional<engine::Vec3>& rotation) {
  if (BattleUnitView() && position) {
    BattleUnitView()->Owner().SetPosition(*position);
  }
  if (BattleUnitView() && rotation) {
    BattleUnitView()->Owner().SetAngles(*rotation);
  }
}

void RocketBattleUnit::ProcessBlowingData(const engine::Vec3& blowPos, std::optional<int> /*nextTimeToBlow*/) {
  BattleUnitView()->SetIsDeadFlag(true);
  BattleUnitView()->Owner().SetActive(false);
  if (const auto explosion =
          BattleEffectManager::Instance().WhizzbangManager().LaunchRocketExplosion(blowPos, _blowNormal)) {
    // Held weakly, so the unit doesn't keep the effect alive; RemoveUnit has to lock it before
    // use.
    _explosion = explosion->Playing();
  }
}

void RocketBattleUnit::DestroyUnit(DestroyReason /*reason*/) {
  if (const engine::Ref<engine::Object> model = EndFlight()) {
    BattleEffectManager::Instance().WhizzbangManager().ReturnRocketBattleUnit(model);
  }
}

void RocketBattleUnit::RemoveUnit() {
  // Does all that DestroyUnit does and then cuts off the explosion, which DestroyUnit leaves
  // playing.
  DestroyUnit(DestroyReason::None);
  if (const auto explosion = _explosion.lock()) {
    explosion->StopParticlesForcely();
  }
}

std::shared_ptr<BattleUnitBase> RocketBattleUnit::TurnIntoControllable(const BattleUnitsCreationData& creationData) {
  return std::make_shared<RocketBattleUnitControllable>(*this, creationData);
}

std::string RocketBattleUnit::ToText() const {
  return "[RocketBattleUnit] " + FlightText();
}

// ---- the controllable form

RocketBattleUnitControllable::RocketBattleUnitControllable(const RocketBattleUnit& remote,
                                                           BattleUnitsCreationData creationData)
    : RocketBattleUnit(remote), _reports(std::move(creationData)) {
  // The interpolator goes on with the same flight, but sends its results to this copy.
  TakeOver();
}

void RocketBattleUnitControllable::UpdateUnit() {
  if (_hasSentBlow) {
    return;
  }
  // Landing is tested first, and its blow is placed at the flight's last point, not at the current
  // position. The flight must hold at least one point, as back() on an empty one is undefined.
  if (BattleServerTimeManager::Since(_moveTrajectory.back().Timestamp) > 0) {
    Blow(_moveTrajectory.back().Position);
  } else if (BattleServerTimeManager::Since(_nextScanTime) > 0) {
    // A scan at 1000 stores 1050, and the next one runs from 1051 on, as the test asks for more
    // than 0. The start value 0 lets the first update scan at once.
    _nextScanTime = std::int64_t{BattleServerTimeManager::ServerTimestamp()} + SCAN_PERIOD_MSEC;
    const engine::Vec3 position = CurrentPosition();
    if (TeamScaner(_gameDataProvider).Scan(position, Configuration::RocketActivationSqrRadius(), _owner, *this) > 0) {
      Blow(position);
    }
  }
}

void RocketBattleUnitControllable::Blow(const engine::Vec3& blowPos) {
  // Set before the callback, so ProcessBlowingData already sees it if the callback leads there
  // directly.
  _hasSentBlow = true;
  _reports.OnUnitMadeBlowCallback(*this, blowPos, GetBlowTargets(blowPos));
}

std::vector<BattleUnitShotTarget> RocketBattleUnitControllable::GetBlowTargets(const engine::Vec3& blowPos) const {
  return BlowTargets(*this, _owner, _gameDataProvider, blowPos, _wpn->Distance() * BLOW_RADIUS_FACTOR)
      .AddPlayers(BlowTargets::Edge::In)
      .AddDamageableUnits()
      .List();
}

void RocketBattleUnitControllable::ProcessBlowingData(const engine::Vec3& blowPos, std::optional<int> nextTimeToBlow) {
  RocketBattleUnit::ProcessBlowingData(blowPos, nextTimeToBlow);
  // Only the unit that sent the blow reports its own end; otherwise just the explosion is shown.
  if (_hasSentBlow) {
    _reports.OnUnitSelfDestroyingCallback(*this);
  }
}

std::string RocketBattleUnitControllable::ToText() const {
  // Signed 64-bit arithmetic lets the value fall below 0 once the landing time has passed: a
  // landing at 10000 seen at 10200 gives -200.
  return Format("[RocketBattleUnitControllable] {0}, hasSentBlow={1}, willLandInMsec={2}", FlightText(), _hasSentBlow,
                std::int64_t{_moveTrajectory.back().Timestamp} - BattleServerTimeManager::ServerTimestamp());
}
