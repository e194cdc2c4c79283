/*
 * Switches the look of a row of filter tabs and passes a tap up to their panel. The tapped button
 * finds the panel among its parents and raises OnTabClicked with itself. The tap alone moves no
 * mark: a listener has to call SelectTypeTab for that.
 */
#include "ui/shop/items/FilterPanel.h"

#include "foundation/Utils.h"

namespace GameUI {

REGISTER(BaseFilterButton)
REGISTER(BaseFilterPanel)

void BaseFilterButton::SetSpriteState(bool isSelected) {
  // The counters hide with their container, so a count set on the selected tab shows once another
  // is selected.
  Vexil::Utils::ChangeGameObjectActiveState(_notificationsContainer, !isSelected);
  _selectedSprite->SetActive(isSelected);
  _label->SetColour(isSelected ? _activeTextColor : _inactiveTextColor);
  if (_iconSprite) {
    _iconSprite->SetColour(isSelected ? _iconSelectedColor : _iconUnselectedColor);
  }
}

void BaseFilterButton::SetNewItemNotificationsCount(int count) {
  if (_newItemNotification) {
    _newItemNotification->SetCount(count);
  }
}

void BaseFilterButton::SetNewUpgradeItemNotification(int count) {
  if (_newUpgradeItemNotification) {
    _newUpgradeItemNotification->SetCount(count);
  }
}

void BaseFilterButton::SetBtnStates(bool enabled) {
  _btn->SetIsEnabled(enabled);
}

void BaseFilterButton::OnBtnClickedHandler() {
  GetInParents<BaseFilterPanel>()->OnTabClicked(*this);
}

void BaseFilterPanel::SelectTypeTab(const engine::Ref<BaseFilterButton>& selected) {
  if (selected) {
    // The tabs are looked up anew on each call.
    for (const engine::Ref<BaseFilterButton>& tab : Tabs<BaseFilterButton>()) {
      tab->SetSpriteState(tab == selected);
    }
  }
}

void BaseFilterPanel::SetGlobalPanelState(bool active) {
  _mainWidget->SetAlpha(active ? 1 : _inactivePanelAlpha);
  for (const engine::Ref<BaseFilterButton>& tab : Tabs<BaseFilterButton>()) {
    tab->SetBtnStates(active);
  }
}

}  // namespace GameUI
