/*
 * Drives the marker, the health and armour bars, and the size and facing of a unit's panel. Init
 * ties it to a unit and fills the bars without a flash, and Hide brings it back to a neutral
 * state. CustomLateUpdate reads the owner, so Init has to come before it.
 */
#include "battle/hud/infopanels/ThirdLookCombatUnitInfoPanel.h"

#include <algorithm>

#include "battle/hud/infopanels/InfoProgressBars.h"
#include "battle/units/combat/BaseThirdLookCombatUnit.h"
#include "battle/weapons/aim/VisibilityInfo.h"

namespace Battle::CombatUnitsInfoView {

REGISTER(ThirdLookCombatUnitInfoPanel)

std::optional<float> ThirdLookCombatUnitInfoPanel::ShareOf(std::optional<int> value, std::optional<int> maximum) {
  if (!value || !maximum) {
    return std::nullopt;
  }
  // 35 of 140 gives 0.25; without the casts the integer division would give 0. NaN lets the armour
  // bar tell "has no armour at all" from "has lost it".
  return *maximum == 0 ? NAN : static_cast<float>(*value) / static_cast<float>(*maximum);
}

void MarkerView::SetTeam(bool isEnemy) const {
  _teammateMarkerGO->SetActive(!isEnemy);
  _enemyMarkerGO->SetActive(isEnemy);
}

void ThirdLookCombatUnitInfoPanel::Init(const engine::Ref<BaseThirdLookCombatUnit>& owner, bool isEnemy) {
  _owner = owner;
  _isEnemy = isEnemy;
  _markerView.SetTeam(isEnemy);
  _markerView.SetVisibility(true);
  // This tests whether there is a share, not its size: 0 still sets the bar, while a missing one
  // leaves the bar at its former value.
  if (const std::optional<float> health = ShareOf(owner->Health(), owner->MaxHealth())) {
    SetHP(*health, false);
  }
  if (const std::optional<float> armor = ShareOf(owner->Armor(), owner->MaxArmor())) {
    SetArmor(*armor, false);
  }
}

void ThirdLookCombatUnitInfoPanel::Hide() {
  SetHP(1, false);
  SetArmor(1, false);
  // Setting a value silently doesn't end a flash that is under way; this does.
  _hpProgressBar->SetZeroAlpha();
  _armorProgressBar->SetZeroAlpha();
  _markerView.SetVisibility(false);
  _markerView.SetTeam(true);
}

void ThirdLookCombatUnitInfoPanel::SetHP(float val, bool show) {
  _hpProgressBar->SetValue(val, show);
}

void ThirdLookCombatUnitInfoPanel::SetArmor(float val, bool show) {
  _armorProgressBar->SetValue(val, show);
}

void ThirdLookCombatUnitInfoPanel::CustomLateUpdate(bool isLocalPlayerDead, const engine::Object& localPlayer,
                                                    const engine::Object& observer) {
  _cachedTransform->LookAt(observer.Position());
  // A teammate is measured from the observer once the local player is dead, as the view is no
  // longer tied to his body.
  const float distance =
      _isEnemy ? _owner->VisibilityInfo().DistanceToLocalPlayer
               : engine::Distance(_owner->Owner().Position(), (isLocalPlayerDead ? observer : localPlayer).Position());
  // With the default fields a distance of 3 gives 1.5, a distance of 1 is raised from 0.5 to 0.75,
  // and 10 is cut from 5 to 2.5.
  _cachedTransform->SetLocalScale(engine::Vec3::One() * std::clamp(distance * _distanceFactor, _minScale, _maxScale));
}

}  // namespace Battle::CombatUnitsInfoView
