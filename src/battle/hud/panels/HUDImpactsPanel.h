#pragma once

#include <vector>

#include "battle/hud/BattleTypes.h"
#include "data/catalogue/ItemTypes.h"
#include "engine/core/Object.h"

namespace GameUI::Battle::HUD {

// The icon of one impact.
class HUDImpactView : public engine::Component {
 public:
  ImpactType Type() const { return _it; }
  void SetVisibility(bool visible) { Owner().SetActive(visible); }

 private:
  ImpactType _it = ImpactType::None;

  COMPONENT(HUDImpactView, engine::Component)
  FIELDS(_it)
};

// What the player suffers from, by the icons below it.
class HUDImpactsPanel : public engine::Component {
 public:
  void ShowImpact(ImpactType it) { SetVisibility(it, true); }
  void HideImpact(ImpactType it) { SetVisibility(it, false); }
  // None, and logged, for an impact without an icon.
  engine::Ref<HUDImpactView> GetView(ImpactType it) const;
  void ResetView();

 private:
  void SetVisibility(ImpactType it, bool visible);

  engine::Ref<engine::Grid> _grid;

  COMPONENT(HUDImpactsPanel, engine::Component)
  FIELDS(_grid)
};

}  // namespace GameUI::Battle::HUD
