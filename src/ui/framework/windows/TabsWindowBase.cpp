#include "ui/framework/windows/TabsWindowBase.h"

namespace GameUI {

REGISTER(TabsWindowBase)

// Callers choose a tab before the window is first shown, so the set is made at the first use.
Additional::UIObjectWithTabs& TabsWindowBase::Tabs() const {
  if (!_uiObjectWithTabs) {
    _uiObjectWithTabs.emplace(engine::Ref<engine::Object>(Owner()), _defaultTab);
  }
  return *_uiObjectWithTabs;
}

engine::Ref<TabViewBase> TabsWindowBase::ShowTabByType(const engine::ClassInfo& type) {
  return Tabs().ShowTabByType(type);
}

void TabsWindowBase::OnEnabled() {
  WindowBase::OnEnabled();
  if (const engine::Ref<TabViewBase> tab = ActiveTab()) {
    ShowTab(tab);
  }
}

}  // namespace GameUI
