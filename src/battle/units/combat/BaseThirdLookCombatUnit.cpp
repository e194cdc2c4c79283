/*
 * Gives a unit seen from outside its visibility record and finds its info panel.
 */
#include "battle/units/combat/BaseThirdLookCombatUnit.h"

#include "battle/hud/infopanels/ThirdLookCombatUnitInfoPanel.h"
#include "battle/weapons/aim/VisibilityInfo.h"

namespace Battle {

REGISTER(BaseThirdLookCombatUnit)

BaseThirdLookCombatUnit::BaseThirdLookCombatUnit() : _visibilityInfo(std::make_unique<::Battle::VisibilityInfo>()) {}
// Defined here because the header only declares VisibilityInfo, and unique_ptr needs the complete
// type to delete it.
BaseThirdLookCombatUnit::~BaseThirdLookCombatUnit() = default;

engine::Ref<CombatUnitsInfoView::ThirdLookCombatUnitInfoPanel> BaseThirdLookCombatUnit::InfoPanel() const {
  return _info ? _info->Get<CombatUnitsInfoView::ThirdLookCombatUnitInfoPanel>() : nullptr;
}

}  // namespace Battle
