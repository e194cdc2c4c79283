/*
 * Plays a banner of a label and a background that grow in, stay and fade out, after which the
 * object switches itself off. Both ways of showing go through ShowText, which stops what still
 * runs and starts from nothing. Show then runs the Play routine, while ShowWithoutAnimation sets
 * full size at once. _isPlaying tells OnDisabled whether a routine was under way.
 */
#include "battle/hud/messages/HUDKillStreak.h"

#include <algorithm>

#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Tween.h"
#include "engine/ui/Widget.h"

namespace GameUI::Battle::HUD {

using engine::Tween;

REGISTER(HUDKillStreak)

namespace {

void PlayAnimation(const engine::Widget& widget, float alpha, float duration, float alphaDelay, float scaleDelay) {
  Tween::Begin<engine::AlphaTween>(widget.Owner(), duration, alpha)->SetDelay(alphaDelay);
  // Full size is the goal when hiding too; the banner has it already, so it fades without
  // shrinking.
  Tween::Begin<engine::ScaleTween>(widget.Owner(), duration, engine::Vec3::One())->SetDelay(scaleDelay);
}

}  // namespace

void HUDKillStreak::Show(const std::string& term, bool gold) {
  ShowText(term, gold);
  // Under a hidden parent no routine starts, and the banner stays at size 0.
  if (Owner().ActiveInHierarchy()) {
    StartRoutine(Play());
  }
}

void HUDKillStreak::ShowWithoutAnimation(const std::string& term, bool gold) {
  ShowText(term, gold);
  SetShown(1);
}

void HUDKillStreak::ShowText(const std::string& term, bool gold) {
  Owner().SetActive(true);
  _labelLocalization->SetTerm(term);
  _label->SetColour(gold ? engine::Colour(1, 0.8f, 0.5f) : engine::Colour::White());
  Reset();
}

void HUDKillStreak::Reset() {
  StopAllRoutines();
  _isPlaying = false;
  SetShown(0);
}

void HUDKillStreak::SetShown(float share) {
  for (const engine::Ref<engine::Widget>& widget : {_label, _background}) {
    for (const engine::Ref<Tween>& tween : widget->Owner().GetAll<Tween>()) {
      // A tween still running would write over the scale and alpha set below.
      tween->Stop();
    }
    widget->Owner().SetLocalScale(engine::Vec3::One() * share);
    widget->SetAlpha(share);
  }
}

// One that is cut short doesn't come back with the HUD.
void HUDKillStreak::OnDisabled() {
  // ShowWithoutAnimation leaves the flag false, so its banner does come back with the HUD.
  if (std::exchange(_isPlaying, false)) {
    Owner().SetActive(false);
  }
}

engine::Routine HUDKillStreak::Play() {
  _isPlaying = true;
  PlayAnimation(*_label, 1, labelShowingDuration, labelAlphaShowingDelay, labelScaleShowingDelay);
  PlayAnimation(*_background, 1, textureShowingDuration, textureAlphaShowingDelay, textureScaleShowingDelay);
  const float delay =
      std::max({labelAlphaShowingDelay, labelScaleShowingDelay, textureAlphaShowingDelay, textureScaleShowingDelay});
  // By default 2 + 1 + 1 = 4 seconds: the background is complete after 2, which leaves 2 of full
  // view. The longest delay and the longest duration are added even if they belong to different
  // widgets.
  co_await engine::Seconds(showingTime + delay + std::max(labelShowingDuration, textureShowingDuration));

  PlayAnimation(*_label, 0, labelHidingDuration, labelHidingDelay, labelHidingDelay);
  PlayAnimation(*_background, 0, textureHidingDuration, textureHidingDelay, textureHidingDelay);
  co_await engine::Seconds(std::max(labelHidingDelay, textureHidingDelay) +
                           std::max(labelHidingDuration, textureHidingDuration));
  Owner().SetActive(false);
}

}  // namespace GameUI::Battle::HUD
