#pragma once

#include "ui/framework/windows/TabView.h"

namespace GameUI::Additional {

// Shows one of its tabs at a time. Tabs are found by their class:
//
//   window.Cast<ShopWindow>()->ShowTabByType<Shop::GoldTab>();
class ITabsUIObject {
 public:
  virtual ~ITabsUIObject() = default;

  // None hides the active tab, which comes back with the next showing of the window.
  virtual void ShowTab(const engine::Ref<TabViewBase>& tab) = 0;
  // None, and nothing changes, when there is no such tab.
  virtual engine::Ref<TabViewBase> ShowTabByType(const engine::ClassInfo& type) = 0;
  virtual engine::Ref<TabViewBase> GetTab(const engine::ClassInfo& type) const = 0;

  template <class T>
  engine::Ref<T> ShowTabByType() {
    return ShowTabByType(T::StaticClass()).template As<T>();
  }
  template <class T>
  engine::Ref<T> GetTab() const {
    return GetTab(T::StaticClass()).template As<T>();
  }
};

// The tabs below one object.
class UIObjectWithTabs : public ITabsUIObject {
 public:
  // The default tab is the first active one.
  UIObjectWithTabs(const engine::Ref<engine::Object>& owner, const engine::Ref<TabViewBase>& defaultTab)
      : _activeTab(defaultTab), _defaultTab(defaultTab), _owner(owner) {}

  using ITabsUIObject::GetTab;
  using ITabsUIObject::ShowTabByType;
  void ShowTab(const engine::Ref<TabViewBase>& tab) override;
  engine::Ref<TabViewBase> ShowTabByType(const engine::ClassInfo& type) override;
  engine::Ref<TabViewBase> GetTab(const engine::ClassInfo& type) const override;
  void HideActiveTab();

  const engine::Ref<TabViewBase>& ActiveTab() const { return _activeTab; }
  const engine::Ref<TabViewBase>& DefaultTab() const { return _defaultTab; }

 private:
  engine::Ref<TabViewBase> _activeTab;
  engine::Ref<TabViewBase> _defaultTab;
  engine::Ref<engine::Object> _owner;
};

}  // namespace GameUI::Additional
