/*
 * Fades or tints a group of widgets towards a target, a step in each Update. A reset restarts the
 * delay and sets the progress; after that Counts lets a frame through once the tween is switched
 * on and the delay has run out. The progress may grow past 1 and is clamped only where it is used.
 */
#include "ui/framework/widgets/GroupWidgetTweeners.h"

#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"
#include "engine/ui/Widget.h"

namespace GameUI::Additional {

void GroupWidgetTweener::Restart(float progress) {
  _delayLeft = _delay;
  _progress = progress;
}

// The delay runs only while the tween is switched on, so time spent switched off doesn't shorten
// it.
bool GroupWidgetTweener::Counts() {
  if (!_processTween) {
    return false;
  }
  _delayLeft -= engine::Time::Frame();
  return _delayLeft <= 0;
}

// ---- alpha

void GroupWidgetAlphaTweener::SetProgress(float progress) {
  _progress = progress;
  for (const engine::Ref<engine::Widget>& widget : _widgets) {
    // The step starts from the present alpha, not from the start alpha. From 0 to 1, a progress of
    // 0.1 and then 0.2 gives 0.1 and then 0.1 + 0.9 * 0.2 = 0.28.
    widget->SetAlpha(engine::Lerp(widget->Alpha(), _targetAlpha, engine::Clamp01(progress)));
  }
}

void GroupWidgetAlphaTweener::SetAlphas(float alpha) {
  for (const engine::Ref<engine::Widget>& widget : _widgets) {
    widget->SetAlpha(alpha);
  }
}

void GroupWidgetAlphaTweener::ResetToStart() {
  Restart(0);
  SetAlphas(_startAlpha);
}
void GroupWidgetAlphaTweener::ResetToEnd() {
  Restart(1);
  SetAlphas(_targetAlpha);
}

void GroupWidgetAlphaTweener::Update() {
  if (Counts()) {
    SetProgress(_progress + engine::Time::Frame() * LerpSpeed());
  }
}

// ---- colour

void GroupWidgetColorTweener::ResetToStart(bool resetColor) {
  Restart(0);
  if (resetColor) {
    for (const engine::Ref<engine::Widget>& widget : _widgets) {
      widget->SetColour(_startColor);
    }
  }
}

void GroupWidgetColorTweener::Update() {
  if (!Counts()) {
    return;
  }
  for (const engine::Ref<engine::Widget>& widget : _widgets) {
    _progress += engine::Time::Frame() * LerpSpeed();
    const engine::Colour colour = widget->Colour();
    // The blend would change the alpha as well, so the widget's own is put back.
    widget->SetColour((colour + (_targetColor - colour) * engine::Clamp01(_progress)).WithAlpha(colour.a));
  }
}

std::string GroupWidgetColorTweener::ToText() const {
  const auto text = [](const engine::Colour& c) { return Format("({0}, {1}, {2}, {3})", c.r, c.g, c.b, c.a); };
  return Format(
      "[GroupWidgetColorTweener] Delay={0}, LerpSpeed={1}, StartColor={2}, TargetColor={3}, ProcessTween={4}, Widgets "
      "count={5}",
      Delay(), LerpSpeed(), text(_startColor), text(_targetColor), ProcessTween(), _widgets.size());
}

}  // namespace GameUI::Additional
