/*
 * Opens and closes hover panels by taps. While enabled, the controller hears of each click and
 * drag start on the screen: a click on its own object enables the hover, anything else disables
 * it. Enable() and Disable() go through SetState(), so the hooks for derived classes run on a real
 * change and not on a repeated call.
 */
#include "ui/framework/windows/UIHover.h"

#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Touch.h"
#include "foundation/Utils.h"

namespace GameUI {

REGISTER(UIHover)
REGISTER(UIHoverWithOneLabel)
REGISTER(AccesLimiterUIHover)
REGISTER(UIHoverController)

bool UIHover::SetState(bool state) {
  if (state == Owner().ActiveInHierarchy()) {
    return false;
  }
  Owner().SetActive(state);
  return true;
}

void UIHover::Enable() {
  if (SetState(true)) {
    OnHoverEnabled();
  }
}
void UIHover::Disable() {
  if (SetState(false)) {
    OnHoverDisabled();
  }
}

void UIHoverWithOneLabel::SetText(const std::string& text) {
  _label->SetText(text);
}

void AccesLimiterUIHover::SetLevel(int lvl) {
  // An unknown level switches to the text without a number, so the parameters are turned off and
  // LEVEL isn't set.
  const bool isKnown = lvl != -1;
  _params->SetEnabled(isKnown);
  _locLabel->SetTerm(isKnown ? "Gui/hoverTxtLevelNotEnoughForAction" : "Gui/txtComingSoonHover");
  if (isKnown) {
    _params->Set("LEVEL", std::to_string(lvl));
  }
}

void UIHoverController::OnEnabled() {
  engine::Component::OnEnabled();
  engine::Touches::OnAnyClick().Add(this, &UIHoverController::OnSomeObjectClicked);
  engine::Touches::OnAnyDragStart().Add(this, &UIHoverController::OnDragStarted);
}
void UIHoverController::OnDisabled() {
  engine::Component::OnDisabled();
  engine::Touches::OnAnyClick().Remove(this, &UIHoverController::OnSomeObjectClicked);
  engine::Touches::OnAnyDragStart().Remove(this, &UIHoverController::OnDragStarted);
}

void UIHoverController::OnSomeObjectClicked(engine::Ref<engine::Object> go) {
  // A second tap on the same element doesn't close the hover: Enable() finds it active and does
  // nothing.
  if (go == &Owner()) {
    ShowHover(go);
  } else {
    HideHover(go);
  }
}
void UIHoverController::OnDragStarted(engine::Ref<engine::Object> go) {
  HideHover(go);
}

void UIHoverController::ShowHover(const engine::Ref<engine::Object>& /*clickedGo*/) {
  _hover->Enable();
}
void UIHoverController::HideHover(const engine::Ref<engine::Object>& /*clickedGo*/) {
  _hover->Disable();
}

}  // namespace GameUI
