#pragma once

#include <memory>

#include "battle/units/combat/BaseCombatUnit.h"

namespace Battle {

struct VisibilityInfo;
namespace CombatUnitsInfoView {
class ThirdLookCombatUnitInfoPanel;
}

// A fighter that is seen from outside: remote players, the local player's dead body, the views of battle units.
class BaseThirdLookCombatUnit : public BaseCombatUnit {
 public:
  BaseThirdLookCombatUnit();
  ~BaseThirdLookCombatUnit() override;

  // Name and health above the unit; may be none.
  engine::Ref<CombatUnitsInfoView::ThirdLookCombatUnitInfoPanel> InfoPanel() const;
  // How the local player sees it.
  ::Battle::VisibilityInfo& VisibilityInfo() const { return *_visibilityInfo; }

 private:
  engine::Ref<engine::Object> _info;
  std::unique_ptr<::Battle::VisibilityInfo> _visibilityInfo;

  COMPONENT(BaseThirdLookCombatUnit, BaseCombatUnit)
  FIELDS(_info)
};

}  // namespace Battle
