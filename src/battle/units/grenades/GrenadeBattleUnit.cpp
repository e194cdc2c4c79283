/*
 * Carries a thrown grenade from its start to its blow: Prepare takes a model from the whizzbang
 * manager and sets it on the trajectory, ProcessBlowingData shows the blow, and ReturnModel gives
 * the model back. Derived grenades supply the view class, the effect and the targets. Fuse is the
 * part that decides: it watches the server's clock, reports each blow once, and then waits for
 * OnBlown to say whether another follows or the unit is to be destroyed.
 */
#include "battle/units/grenades/GrenadeBattleUnit.h"

#include "battle/core/BattleServerTimeManager.h"
#include "battle/presentation/effects/BattleEffectManager.h"
#include "battle/presentation/unit_effects/WhizzbangManager.h"
#include "battle/units/grenades/GrenadeBattleUnitViews.h"
#include "battle/weapons/BattleGrenade.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"

GrenadeBattleUnit::GrenadeBattleUnit(const PlayerRef& owner, std::uint8_t unitID, const Throw& thrown,
                                     IBattleUnitsGameDataProvider& gameDataProvider)
    : TrajectoryBattleUnit(owner, unitID, BattleUnitType::Grenade, thrown.Flight, gameDataProvider),
      _grenade(thrown.Grenade),
      _blowNormal(thrown.BlowNormal),
      _timeToBlow(thrown.TimeToBlow) {}

GrenadeType GrenadeBattleUnit::GrenadeType() const {
  return _grenade->GType();
}

engine::Ref<GrenadeBattleUnitViewBase> GrenadeBattleUnit::View() const {
  // Null while no model is bound, so code that may run before Prepare or after ReturnModel has to
  // check it.
  return BattleUnitView().As<GrenadeBattleUnitViewBase>();
}

bool GrenadeBattleUnit::IsTimeToBlow() const {
  // Strictly later than the set time: at the very millisecond it is still false.
  return BattleServerTimeManager::Since(_timeToBlow) > 0;
}

BlowTargets GrenadeBattleUnit::TargetsAround(const engine::Vec3& blowPoint) const {
  return {*this, _owner, _gameDataProvider, blowPoint, _grenade->Radius()};
}

bool GrenadeBattleUnit::Prepare(const engine::Vec3& /*position*/, const engine::Vec3& rotation) {
  WhizzbangManager& models = BattleEffectManager::Instance().WhizzbangManager();
  const engine::Ref<GrenadeBattleUnitViewBase> view = models.GetGrenadeBattleUnit(_grenade->SystemName());
  // A view derived from the wanted class will do as well. A wrong model goes back under the name
  // it was taken by, or it would be lost to the pool.
  if (!view || !view->Class().IsA(ViewClass())) {
    engine::Log::Error(Format("[{0}.Prepare] Grenade {1} has no model with a {2}!", ClassName(), _grenade->SystemName(),
                              ViewClass().Name()));
    if (view) {
      models.ReturnGrenadeBattleUnit(view->Owner(), _grenade->SystemName());
    }
    return false;
  }
  BindView(view);
  view->SetGrenade(_grenade, _gameDataProvider);
  // The flight starts at the trajectory's first point, not at the position passed in, so the
  // trajectory must not be empty.
  StartFlight(_moveTrajectory.front().Position, rotation);
  // Has to be last: derived grenades use View() in it without a check.
  OnPrepared();
  return true;
}

void GrenadeBattleUnit::SetPositionAndRotation(const std::optional<engine::Vec3>& position,
                                               const std::optional<engine::Vec3>& rotation) {
  const engine::Ref<GrenadeBattleUnitViewBase> view = View();
  if (view && position) {
    view->MovePosition(*position);
  }
  if (view && rotation) {
    view->MoveRotation(engine::Quat::FromAngles(*rotation));
  }
}

// Without a next time the old one stays. A new one must be stored before Fuse::OnBlown allows
// another blow, or the time already past would set it off at the next Update.
void GrenadeBattleUnit::ProcessBlowingData(const engine::Vec3& blowPos, std::optional<int> nextTimeToBlow) {
  // The remote form keeps the time too, for the day when it is taken over.
  _timeToBlow = nextTimeToBlow.value_or(_timeToBlow);
  ShowBlow(blowPos);
}

void GrenadeBattleUnit::ReturnModel() {
  if (const engine::Ref<GrenadeBattleUnitViewBase> view = View()) {
    // A blow may have removed the pointer already, but a grenade taken back before its blow still
    // has it.
    view->RemoveUIPointer();
    BattleEffectManager::Instance().WhizzbangManager().ReturnGrenadeBattleUnit(EndFlight(), _grenade->SystemName());
  }
}

std::string GrenadeBattleUnit::ClassName() const {
  return NameOf(GrenadeType()) + "GrenadeBattleUnit";
}

std::string GrenadeBattleUnit::ToText() const {
  return Format("[{0}] {1}, timeToBlow={2}", ClassName(), FlightText(), _timeToBlow);
}

void GrenadeBattleUnit::Fuse::Update(GrenadeBattleUnit& grenade) {
  if (_hasSentSelfDestroying || _hasSentBlow || !grenade.IsTimeToBlow()) {
    return;
  }
  // Set before the report goes out. If the callback answers at once through OnBlown, the flag it
  // clears stays clear; set afterwards, it would hold back the next blow for good.
  _hasSentBlow = true;
  const engine::Vec3 blowPoint = grenade.CurrentPosition();
  _reports.OnUnitMadeBlowCallback(grenade, blowPoint, grenade.CalculateTargets(blowPoint));
}

void GrenadeBattleUnit::Fuse::OnBlown(GrenadeBattleUnit& grenade, bool blowsAgain) {
  if (blowsAgain) {
    _hasSentBlow = false;
  } else {
    // Final: Update does nothing from then on, even if the time to blow changes.
    _hasSentSelfDestroying = true;
    _reports.OnUnitSelfDestroyingCallback(grenade);
  }
}

std::string GrenadeBattleUnit::Fuse::Describe(const GrenadeBattleUnit& grenade) const {
  return Format("[{0}Controllable] {1}, hasSentBlow={2}, hasSentSelfDestroying={3}, timeToBlow={4}, willBlowInMSec={5}",
                grenade.ClassName(), grenade.FlightText(), _hasSentBlow, _hasSentSelfDestroying, grenade._timeToBlow,
                std::int64_t{grenade._timeToBlow} - BattleServerTimeManager::ServerTimestamp());
}
