#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/math/Colour.h"
#include "engine/ui/Button.h"
#include "ui/framework/widgets/SmallNotificationView.h"

namespace GameUI {

// A tab above a list. While it isn't selected it counts what is new behind it. A template may leave out the icon and
// the counters.
class BaseFilterButton : public engine::Component {
 public:
  // The selected look or the other.
  void SetSpriteState(bool isSelected);
  void SetNewItemNotificationsCount(int count);
  void SetNewUpgradeItemNotification(int count);
  void SetState(bool active) { Owner().SetActive(active); }
  void SetBtnStates(bool enabled);
  // Tells the panel above it.
  void OnBtnClickedHandler();

 private:
  engine::Ref<engine::Button> _btn;
  engine::Ref<engine::Object> _selectedSprite;
  engine::Ref<engine::Widget> _label;
  engine::Ref<engine::Widget> _iconSprite;
  engine::Ref<engine::Object> _notificationsContainer;
  engine::Ref<SmallNotificationView> _newItemNotification;
  engine::Ref<SmallNotificationView> _newUpgradeItemNotification;
  engine::Colour _activeTextColor = engine::Colour::White();
  engine::Colour _inactiveTextColor = engine::Colour::FromBytes(0x92, 0xB4, 0xB5);
  engine::Colour _iconSelectedColor = engine::Colour::White();
  engine::Colour _iconUnselectedColor = engine::Colour::FromBytes(198, 199, 204);

  COMPONENT(BaseFilterButton, engine::Component)
  FIELDS(_btn, _selectedSprite, _label, _iconSprite, _notificationsContainer, _newItemNotification,
         _newUpgradeItemNotification, _activeTextColor, _inactiveTextColor, _iconSelectedColor, _iconUnselectedColor)
  METHODS(OnBtnClickedHandler)
};

// A row of such tabs, all of one class. It only shows and marks them: what a tab does, its window decides.
class BaseFilterPanel : public engine::Component {
 public:
  engine::Event<BaseFilterButton&> OnTabClicked;

  // None changes nothing.
  virtual void SelectTypeTab(const engine::Ref<BaseFilterButton>& selected);
  // Else it is dimmed and takes no touches.
  void SetGlobalPanelState(bool active);

  template <class Tab>
  std::vector<engine::Ref<Tab>> Tabs() const {
    return GetAllInDescendants<Tab>(true);
  }
  // The first that has this value, shown or not; else none.
  template <class Tab, class Value>
  engine::Ref<Tab> FindTab(Value (Tab::*read)() const, Value value) const {
    for (const engine::Ref<Tab>& tab : Tabs<Tab>()) {
      if ((*tab.*read)() == value) {
        return tab;
      }
    }
    return {};
  }

 private:
  engine::Ref<engine::Widget> _mainWidget;
  float _inactivePanelAlpha = 0.5f;

  COMPONENT(BaseFilterPanel, engine::Component)
  FIELDS(_mainWidget, _inactivePanelAlpha)
};

}  // namespace GameUI
