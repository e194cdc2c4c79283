/*
 * Fits tab buttons to their captions and lays out the bar that holds them. UpdateView() measures
 * the buttons before it calls Reposition(), since their places depend on their widths. While the
 * bar is hidden the work is put off: two flags record what is due, and OnEnabled() does it.
 */
#include "ui/framework/windows/TabTextButtonController.h"

#include "engine/ui/Grid.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/ScrollView.h"
#include "ui/framework/widgets/GUIHelper.h"
#include "ui/menu/CustomLanguageManager.h"

namespace GameUI::Additional {

REGISTER(TabTextButton)
REGISTER(TabTextButtonController)

void TabTextButton::OnAuthoring() {
  _mainWidget = Get<engine::Widget>();
  if (_mainWidget) {
    _mainWidget->SetTouchAreaFollowsSize(true);
  }
}

void TabTextButton::OnEnabled() {
  engine::Component::OnEnabled();
  if (_mainWidget) {
    _mainWidget->SetTouchAreaFollowsSize(true);
  }
}

void TabTextButton::UpdateSize() {
  if (_label) {
    // A bar is measured before the captions in it take their first text by themselves.
    if (const engine::Ref<engine::LocalisedLabel> caption = _label->Get<engine::LocalisedLabel>()) {
      caption->Refresh();
    }
    _mainWidget->SetWidth(_label->Width());
  }
}

void TabTextButtonController::FindButtons() {
  // A button added later isn't measured until this runs again.
  _btns = GetAllInDescendants<TabTextButton>(true);
}

void TabTextButtonController::UpdateView() {
  for (const engine::Ref<TabTextButton>& button : _btns) {
    button->UpdateSize();
  }
  Reposition();
}

void TabTextButtonController::Reposition() {
  if (!ActiveAndEnabled()) {
    _needRepositionOnEnable = true;
    return;
  }
  // Table and grid are each optional, but the scroll view and its panel have to be set.
  if (_table) {
    _table->Reposition();
  }
  if (_grid) {
    _grid->Reposition();
  }
  _scrollViewPanel->ResetAndUpdateAnchors();
  GUIHelper::CustomResetScrollViewPosition(_scrollView, _scrollViewPanel);
}

void TabTextButtonController::OnEnabled() {
  engine::Component::OnEnabled();
  // The flag starts as true, so the first enabling measures the buttons. UpdateView() ends with
  // Reposition(), hence the else.
  if (std::exchange(_needUpdateOnEnable, false)) {
    UpdateView();
  } else if (std::exchange(_needRepositionOnEnable, false)) {
    Reposition();
  }
}

void TabTextButtonController::OnStarted() {
  engine::Component::OnStarted();
  // Disabling doesn't end the subscription, so a hidden bar still learns of a new language and
  // sets its flag.
  CustomLanguageManager::OnCurrentLanguageCodeHasBeenChangedEvent.Add(this,
                                                                      &TabTextButtonController::OnLanguageChanged);
}

void TabTextButtonController::OnLanguageChanged() {
  if (Owner().ActiveInHierarchy()) {
    UpdateView();
  } else {
    _needUpdateOnEnable = true;
  }
}

}  // namespace GameUI::Additional
