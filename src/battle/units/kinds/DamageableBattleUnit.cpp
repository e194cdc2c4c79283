/*
 * Loads a killstreak's model, feeds relayed moves to its interpolator, applies damage and gives
 * the model back at the end. Prepare binds the view before it calls Place and Start, as both work
 * on what it has bound. Moves go into the interpolator, whose results come back through
 * ProcessInterpolationResults and reach the model by SetPositionAndRotation. TakeOver swaps this
 * path for whatever the subclass's Start sets up.
 */
#include "battle/units/kinds/DamageableBattleUnit.h"

#include <algorithm>

#include "battle/hud/infopanels/ThirdLookCombatUnitInfoPanel.h"
#include "battle/presentation/loaders/PersonModelLoader.h"
#include "data/catalogue/Supplies.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/GameLayers.h"
#include "foundation/PoolWrapper.h"

namespace {

// Gives whether nothing is left.
bool Lower(std::int16_t& value, int damage) {
  // The difference is an int, so it can't wrap before the clamp: 30 less 40 gives -10, which is
  // stored as 0.
  value = static_cast<std::int16_t>(std::clamp(value - damage, 0, INT16_MAX));
  return value == 0;
}

}  // namespace

DamageableBattleUnit::DamageableBattleUnit(const PlayerRef& owner, std::uint8_t unitID, BattleUnitType type,
                                           KillStreakType ksType, const Durability& durability,
                                           IBattleUnitsGameDataProvider& gameDataProvider)
    : BattleUnitBase(owner, unitID, type, gameDataProvider), _ksType(ksType), _durability(durability) {}

void DamageableBattleUnit::ApplyDamage(std::int16_t healthDmg, std::int16_t armorDmg,
                                       const engine::Ref<Battle::BaseCombatUnit>& /*shooter*/) {
  const engine::Ref<BattleUnitViewBase> view = BattleUnitView();
  if (!view || healthDmg + armorDmg <= 0) {
    return;
  }
  const bool hasHealth = _durability.MaxHealth > 0;
  // Just one of the two decides death: health if there is a maximum of it, else armour. With such
  // a maximum, 20 health hit for 25 is dead even with armour left, while armour at 0 alone doesn't
  // kill.
  if (hasHealth ? Lower(_durability.Health, healthDmg) : Lower(_durability.Armor, armorDmg)) {
    view->SetIsDeadFlag(true);
  }
  if (hasHealth) {
    view->DispatchOnHealthHasBeenChangedEvent(true);
    Lower(_durability.Armor, armorDmg);
  }
  view->DispatchOnEnergyHasBeenChangedEvent(true);
}

bool DamageableBattleUnit::Prepare(const engine::Vec3& position, const engine::Vec3& rotation) {
  const engine::Ref<engine::Object> model = PersonModelLoader::LoadKillstreak(
      KillStreak::GetKillstreakModelnameByType(_ksType), _gameDataProvider.GameRoot(), GameLayers::IGNORE_PHYSICS);
  const auto view = model ? model->Get(ViewClass()).As<BattleUnitViewBase>() : nullptr;
  if (!view) {
    // The text tells the two failures apart: "go" when no model was loaded, "view" when the model
    // lacks the component.
    engine::Log::Error(Format("{0} {1} is null", ViewClass().Name(), model ? "view" : "go"));
    engine::Destroy(model);
    return false;
  }
  BindView(view);
  _interpolator = model->Get<INetworkInterpolator>();
  Place(position, rotation);
  model->SetActive(true);
  Start(position, rotation);
  return true;
}

void DamageableBattleUnit::Place(const engine::Vec3& position, const engine::Vec3& rotation) {
  BattleUnitView()->Owner().SetPose(position, engine::Quat::FromAngles(rotation));
}

void DamageableBattleUnit::Start(const engine::Vec3& position, const engine::Vec3& rotation) {
  _interpolator->Init(this);
  _interpolator->StartReceiving(position, rotation);
}

// Has to be called from the constructor body of the final class: only then are its own members
// ready and does the virtual Start reach its override.
void DamageableBattleUnit::TakeOver() {
  if (const engine::Ref<BattleUnitViewBase> view = BattleUnitView()) {
    StopInterpolating();
    view->Init(*this, _owner);
    Start(view->Owner().Position(), view->Owner().Angles());
  }
}

void DamageableBattleUnit::ProcessNewPositionAndRotation(const NetworkTransformData& move) {
  if (_interpolator) {
    _interpolator->ReceiveTransform(move);
  }
}

void DamageableBattleUnit::ProcessInterpolationResults(const engine::Vec3& position, const engine::Vec3& rotation) {
  SetPositionAndRotation(position, rotation);
}

void DamageableBattleUnit::StopInterpolating() {
  // The reference is emptied first, so a second call does nothing and
  // ProcessNewPositionAndRotation drops later moves.
  if (const engine::Ref<INetworkInterpolator> interpolator = std::exchange(_interpolator, nullptr)) {
    interpolator->StopReceiving();
    interpolator->Clean();
  }
}

void DamageableBattleUnit::RemoveUnit() {
  StopInterpolating();
  // The panel is reached through the view, so it is hidden before ReleaseView.
  if (BattleUnitView() && BattleUnitView()->InfoPanel()) {
    BattleUnitView()->InfoPanel()->Hide();
  }
  if (const engine::Ref<engine::Object> model = ReleaseView()) {
    DisposeOf(model);
  }
}

void DamageableBattleUnit::DisposeOf(const engine::Ref<engine::Object>& model) const {
  model->SetActive(false);
  PoolWrapper::Instance().AddObjectToPool(GroupKey::ThirdLookKillstreak, model,
                                          KillStreak::GetKillstreakModelnameByType(_ksType));
}
