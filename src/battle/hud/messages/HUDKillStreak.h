#pragma once

#include <string>

#include "battle/hud/BaseHUDObject.h"

namespace GameUI::Battle::HUD {

// A banner that grows in, stays and fades out by itself. All times are seconds.
// The game itself doesn't use it: HUDKillReward does the job.
class HUDKillStreak : public BaseHUDObject {
 public:
  void Show(const std::string& term, bool gold);
  // It stays.
  void ShowWithoutAnimation(const std::string& term, bool gold);
  void Reset();

 protected:
  void OnDisabled() override;

 private:
  void ShowText(const std::string& term, bool gold);
  void SetShown(float share);
  engine::Routine Play();

  engine::Ref<engine::LocalisedLabel> _labelLocalization;
  engine::Ref<engine::Widget> _label;
  engine::Ref<engine::Widget> _background;
  float labelAlphaShowingDelay = 0;
  float labelScaleShowingDelay = 0;
  float labelHidingDelay = 0;
  float labelShowingDuration = 1;
  float labelHidingDuration = 1;
  float textureAlphaShowingDelay = 1;
  float textureScaleShowingDelay = 1;
  float textureHidingDelay = 0;
  float textureShowingDuration = 1;
  float textureHidingDuration = 1;
  float showingTime = 2;

  bool _isPlaying = false;

  COMPONENT(HUDKillStreak, BaseHUDObject)
  FIELDS(_labelLocalization, _label, _background, labelAlphaShowingDelay, labelScaleShowingDelay, labelHidingDelay,
         labelShowingDuration, labelHidingDuration, textureAlphaShowingDelay, textureScaleShowingDelay,
         textureHidingDelay, textureShowingDuration, textureHidingDuration, showingTime)
};

}  // namespace GameUI::Battle::HUD
