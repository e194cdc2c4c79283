#pragma once

#include "battle/hud/BaseHUDObject.h"

namespace GameUI::Additional::Tween {
class CustomAlphaTween;
}

namespace GameUI::Battle::HUD {

// What a blinded player sees: white over a frozen picture of his view.
class HUDBlindOverlay : public BaseHUDObject {
 public:
  // The picture is the overlay's from then on. The power is the alpha of both layers.
  void StartSequence(const engine::Ref<engine::Texture>& screenshot, float power);
  // Fades out.
  void EndSequence();
  void Hide();
  void ResetView();
  void OnAnimationDone() { Owner().SetActive(false); }

 protected:
  void OnDestroyed() override { SetScreenshot(nullptr); }

 private:
  void SetScreenshot(const engine::Ref<engine::Texture>& screenshot);

  engine::Ref<engine::Widget> _whiteTex;
  engine::Ref<engine::TextureWidget> _screenshotTex;
  engine::Ref<Additional::Tween::CustomAlphaTween> _whiteTexAlphaTween;
  engine::Ref<Additional::Tween::CustomAlphaTween> _screenShotAlphaTween;

  engine::Ref<engine::Texture> _screenshot;

  COMPONENT(HUDBlindOverlay, BaseHUDObject)
  FIELDS(_whiteTex, _screenshotTex, _whiteTexAlphaTween, _screenShotAlphaTween)
};

// Pulses at the edges of the screen while the player is badly hurt.
class HUDBloodOverlay : public BaseHUDObject {
 public:
  // One that runs goes on.
  void StartTween();
  void StopTween();
  void Hide();
  void SetBloodOverlayState(bool active);

 private:
  engine::Ref<engine::Widget> _bloodOverlayWidget;
  engine::Ref<engine::AlphaTween> _tweenAlpha;

  COMPONENT(HUDBloodOverlay, BaseHUDObject)
  FIELDS(_bloodOverlayWidget, _tweenAlpha)
};

}  // namespace GameUI::Battle::HUD
