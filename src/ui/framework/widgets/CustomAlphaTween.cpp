/*
 * Turns the base tween's value into a widget's alpha and passes the end of a single run to a
 * callback.
 */
#include "ui/framework/widgets/CustomAlphaTween.h"

#include "engine/math/Scalars.h"
#include "engine/ui/Widget.h"

namespace GameUI::Additional::Tween {

REGISTER(CustomAlphaTween)
REGISTER(BlindEffectTween)

void CustomAlphaTween::SetMinValue(float alpha) {
  // Only stored: the widget shows it at the next update of the value.
  _minAlphaValue = engine::Clamp01(alpha);
}
void CustomAlphaTween::SetMaxValue(float alpha) {
  _maxAlphaValue = engine::Clamp01(alpha);
}

void CustomAlphaTween::OnValueTweenUpdated() {
  // With alphas 0.3 and 1, a value of 0.5 gives 0.65.
  _widget->SetAlpha(engine::Lerp(_minAlphaValue, _maxAlphaValue, Value()));
}

void CustomAlphaTween::OnLoopDone() {
  if (_onLoopDone) {
    // It may be replaced in its own call.
    const std::function<void()> handler = _onLoopDone;
    handler();
  }
}

}  // namespace GameUI::Additional::Tween
