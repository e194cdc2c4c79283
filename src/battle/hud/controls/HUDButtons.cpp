/*
 * Switches the look and touchability of the simple HUD buttons: pulse, reload, knife, turret,
 * crouch and planting. They decide nothing about the battle; callers pass in the state to show.
 * The pulse is made of an alpha and a scale tween that start and stop together.
 */
#include "battle/hud/controls/HUDButtons.h"

#include "battle/hud/HUDHelpers.h"
#include "engine/math/Scalars.h"
#include "engine/ui/Button.h"
#include "engine/ui/Pictures.h"
#include "foundation/Utils.h"

namespace GameUI::Battle::HUD {

REGISTER(HUDBtnWithPulseAnimation)
REGISTER(HUDReloadBtn)
REGISTER(HUDSwitchableBtn)
REGISTER(HUDKnifeBtn)
REGISTER(HUDPlaceKillStreakBtn)
REGISTER(HUDCrouchBtn)
REGISTER(HUDPlantingDifusingButton)
REGISTER(HUDPlantingDifusingProgressMarker)

namespace {

constexpr float PULSE_GROWTH = 1.05f;

// Skips a missing button and one that is already in the wanted state.
void SetTouchable(const engine::Ref<engine::Button>& button, bool active) {
  if (button && button->IsEnabled() != active) {
    button->SetIsEnabled(active);
  }
}

}  // namespace

bool HUDBtnWithPulseAnimation::IsRunning() const {
  return _tweenAlpha->Enabled() && _tweenScale->Enabled();
}

void HUDBtnWithPulseAnimation::SetAnimationState(bool active) {
  // Lets callers repeat the same state without restarting the pulse from its beginning.
  if (active == IsRunning()) {
    return;
  }
  if (active) {
    Replay(_tweenAlpha);
    Replay(_tweenScale);
  } else {
    Freeze(_tweenAlpha, 0);
    Freeze(_tweenScale, 0);
  }
}

void HUDBtnWithPulseAnimation::UpdateTweenScaleFromToValues() {
  // In the middle of a pulse the scale is the pulse's own, unless somebody has set another.
  const engine::Vec3 pulsed =
      engine::Lerp(_tweenScale->From(), _tweenScale->To(), _tweenScale->Curve().Evaluate(_tweenScale->Factor()));
  // Taking a pulsing scale as the resting one would make the button grow with each call. With From
  // 1 and To 1.05, a value of 1.025 halfway keeps 1 as the base; otherwise the next peak would be
  // about 1.076. A scale of 1.2 set from outside becomes the new base, with a peak of 1.26.
  const engine::Vec3 resting =
      IsRunning() && _tweenScale->Value() == pulsed ? _tweenScale->From() : _tweenScale->Value();
  _tweenScale->SetFrom(resting);
  _tweenScale->SetTo(resting * PULSE_GROWTH);
}

void HUDReloadBtn::SetButtonState(bool active) {
  SetTouchable(_button, active);
}

void HUDReloadBtn::ResetView() {
  SetButtonState(true);
  SetAnimationState(false);
}

void HUDSwitchableBtn::SetButtonGOState(bool active) {
  Vexil::Utils::ChangeGameObjectActiveState(_btnObj, active);
}

void HUDSwitchableBtn::SetButtonCompState(bool active) {
  SetTouchable(_button, active);
}

void HUDCrouchBtn::UpdateBtnStateSprite(bool crouch) {
  _activeSprite->SetEnabled(crouch);
  _inactiveSprite->SetEnabled(!crouch);
}

void HUDPlantingDifusingButton::Show(bool planting) {
  _mainGO->SetActive(true);
  _bombIconGO->SetActive(planting);
  _difuseKitIconGO->SetActive(!planting);
}

void HUDPlantingDifusingProgressMarker::Show(bool planting, float progress) {
  // The base shows the object and picks the icon; only the bar is added here.
  HUDPlantingDifusingButton::Show(planting);
  UpdateProgress(progress);
}

void HUDPlantingDifusingProgressMarker::UpdateProgress(float progress) {
  _progressBar->SetFillAmount(progress);
}

}  // namespace GameUI::Battle::HUD
