/*
 * Gives a window tabs by passing the tab calls on to a UIObjectWithTabs, with the window's own
 * object as owner and _defaultTab as the first active tab. OnEnabled() shows the active tab again.
 */
#pragma once

#include <optional>

#include "ui/framework/windows/UIObjectWithTabs.h"
#include "ui/framework/windows/WindowBase.h"

namespace GameUI {

// A window with tabs. Each showing brings back the tab that was shown last.
class TabsWindowBase : public WindowBase, public Additional::ITabsUIObject {
 public:
  using ITabsUIObject::GetTab;
  using ITabsUIObject::ShowTabByType;
  void ShowTab(const engine::Ref<TabViewBase>& tab) override { Tabs().ShowTab(tab); }
  engine::Ref<TabViewBase> ShowTabByType(const engine::ClassInfo& type) override;
  engine::Ref<TabViewBase> GetTab(const engine::ClassInfo& type) const override { return Tabs().GetTab(type); }
  const engine::Ref<TabViewBase>& ActiveTab() const { return Tabs().ActiveTab(); }

 protected:
  void OnEnabled() override;

 private:
  Additional::UIObjectWithTabs& Tabs() const;

  engine::Ref<TabViewBase> _defaultTab;
  // Mutable because a const call, such as ActiveTab() or GetTab(), may be the one that creates it.
  mutable std::optional<Additional::UIObjectWithTabs> _uiObjectWithTabs;

  COMPONENT(TabsWindowBase, WindowBase, Additional::ITabsUIObject)
  FIELDS(_defaultTab)
  METHODS(ShowTab)
};

}  // namespace GameUI
