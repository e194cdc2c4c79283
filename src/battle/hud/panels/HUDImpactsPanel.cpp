/*
 * Shows and hides the icons of impacts among the panel's descendants and lays the grid out again
 * after a change. The icons are looked up by type at each call, so no list has to be kept in step
 * with them.
 */
#include "battle/hud/panels/HUDImpactsPanel.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/ui/Grid.h"

namespace GameUI::Battle::HUD {

using engine::Ref;

REGISTER(HUDImpactView)
REGISTER(HUDImpactsPanel)

Ref<HUDImpactView> HUDImpactsPanel::GetView(ImpactType it) const {
  // The search has to reach hidden icons too, since showing one starts here. The first match wins.
  for (const Ref<HUDImpactView>& view : GetAllInDescendants<HUDImpactView>(true)) {
    if (view->Type() == it) {
      return view;
    }
  }
  engine::Log::Error(Format("[HUDImpactsPanel.GetView] Can't find view for impact '{0}'!", it));
  return nullptr;
}

void HUDImpactsPanel::ResetView() {
  for (const Ref<HUDImpactView>& view : GetAllInDescendants<HUDImpactView>(true)) {
    view->SetVisibility(false);
  }
  _grid->Reposition();
}

void HUDImpactsPanel::SetVisibility(ImpactType it, bool visible) {
  if (const Ref<HUDImpactView> view = GetView(it)) {
    view->SetVisibility(visible);
    _grid->Reposition();
  }
}

}  // namespace GameUI::Battle::HUD
