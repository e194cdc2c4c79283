/*
 * Drives two full-screen effects: the white and frozen picture of a blinded player, and the blood
 * pulse. Blindness starts at a fixed alpha, holds until EndSequence starts both fades, and then
 * deactivates itself through a callback. The overlay owns its screenshot and destroys it when
 * another replaces it or the overlay goes.
 */
#include "battle/hud/panels/HUDOverlays.h"

#include "battle/hud/HUDHelpers.h"
#include "engine/math/Scalars.h"
#include "engine/render/Texture.h"
#include "engine/ui/Pictures.h"
#include "ui/framework/widgets/CustomAlphaTween.h"

namespace GameUI::Battle::HUD {

using engine::Ref;

REGISTER(HUDBlindOverlay)
REGISTER(HUDBloodOverlay)

void HUDBlindOverlay::StartSequence(const Ref<engine::Texture>& screenshot, float power) {
  Owner().SetActive(true);
  SetScreenshot(screenshot);
  for (const auto& tween : {_whiteTexAlphaTween, _screenShotAlphaTween}) {
    // A new blindness can begin during the fade of the last one. Without clearing the callback and
    // stopping the tween, the old fade would switch the overlay off midway.
    tween->InitCallback(nullptr);
    tween->StopHardly();
    tween->SetMaxValue(engine::Clamp01(power));
  }
  _whiteTex->SetAlpha(power);
  _screenshotTex->SetAlpha(power);
}

void HUDBlindOverlay::EndSequence() {
  if (!Owner().ActiveInHierarchy()) {
    return;
  }
  // The longer fade reports the end, so neither layer is cut off: with 0.5 s and 2 s, the overlay
  // goes after 2 s. On a tie the screenshot's tween does it.
  const bool whiteIsLonger =
      _whiteTexAlphaTween->TotalOneCycleDuration() > _screenShotAlphaTween->TotalOneCycleDuration();
  (whiteIsLonger ? _whiteTexAlphaTween : _screenShotAlphaTween)->InitCallback([this] { OnAnimationDone(); });
  _whiteTexAlphaTween->Play(true);
  _screenShotAlphaTween->Play(true);
}

// Inactive, so that the end of the blindness of one who has died doesn't flash it up again.
void HUDBlindOverlay::Hide() {
  _whiteTexAlphaTween->StopHardly();
  _screenShotAlphaTween->StopHardly();
  ResetView();
  Owner().SetActive(false);
}

void HUDBlindOverlay::ResetView() {
  _whiteTex->SetAlpha(0);
  _screenshotTex->SetAlpha(0);
}

void HUDBlindOverlay::SetScreenshot(const Ref<engine::Texture>& screenshot) {
  // Passing the same picture again must not destroy it, as it is about to be shown.
  if (_screenshot && _screenshot != screenshot) {
    engine::Destroy(_screenshot);
  }
  _screenshot = screenshot;
  if (_screenshotTex) {
    _screenshotTex->SetTexture(screenshot);
  }
}

void HUDBloodOverlay::StartTween() {
  if (!_tweenAlpha->Enabled()) {
    Replay(_tweenAlpha);
  }
}

void HUDBloodOverlay::StopTween() {
  if (_tweenAlpha->Enabled()) {
    _tweenAlpha->Stop();
    // Stopping leaves the alpha wherever the pulse was, so it is cleared here.
    Hide();
  }
}

void HUDBloodOverlay::Hide() {
  _bloodOverlayWidget->SetAlpha(0);
}

void HUDBloodOverlay::SetBloodOverlayState(bool active) {
  _bloodOverlayWidget->Owner().SetActive(active);
}

}  // namespace GameUI::Battle::HUD
