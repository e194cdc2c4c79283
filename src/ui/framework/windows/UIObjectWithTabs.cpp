/*
 * Keeps track of the active tab below an owner and swaps it for another. ShowTabByType() finds the
 * tab with GetTab(), which searches the owner's descendants anew on each call, and hands it to
 * ShowTab().
 */
#include "ui/framework/windows/UIObjectWithTabs.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/ui/Touch.h"

namespace GameUI::Additional {

void UIObjectWithTabs::HideActiveTab() {
  if (_activeTab) {
    _activeTab->SetState(false);
  }
}

void UIObjectWithTabs::ShowTab(const engine::Ref<TabViewBase>& tab) {
  // Hiding comes first, so that showing the active tab again leaves it visible. With no tab given,
  // _activeTab stays as it was.
  HideActiveTab();
  if (tab) {
    tab->SetState(true);
    _activeTab = tab;
    engine::Touches::IgnoreSecondTap();
  }
}

engine::Ref<TabViewBase> UIObjectWithTabs::GetTab(const engine::ClassInfo& type) const {
  const std::vector<engine::Ref<TabViewBase>> tabs = _owner->GetAllInDescendants<TabViewBase>(true);
  // Derived classes match too, and the first match wins.
  const auto found =
      std::find_if(tabs.begin(), tabs.end(), [&type](const auto& tab) { return tab->Class().IsA(type); });
  return found == tabs.end() ? nullptr : *found;
}

engine::Ref<TabViewBase> UIObjectWithTabs::ShowTabByType(const engine::ClassInfo& type) {
  const engine::Ref<TabViewBase> tab = GetTab(type);
  if (tab) {
    ShowTab(tab);
  } else {
    engine::Log::Error(Format("Tab with type {0} does not exist.", type.Name()));
  }
  return tab;
}

}  // namespace GameUI::Additional
