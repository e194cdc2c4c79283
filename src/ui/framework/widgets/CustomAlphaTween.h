#pragma once

#include <functional>

#include "ui/framework/widgets/CustomTweenBase.h"

namespace engine {
class Widget;
}

namespace GameUI::Additional::Tween {

// Fades a widget between two alphas.
class CustomAlphaTween : public CustomTweenBase {
 public:
  void InitCallback(std::function<void()> onLoopDone) { _onLoopDone = std::move(onLoopDone); }
  float MinValue() const { return _minAlphaValue; }
  void SetMinValue(float alpha);
  float MaxValue() const { return _maxAlphaValue; }
  void SetMaxValue(float alpha);

 protected:
  void OnValueTweenUpdated() override;
  void OnForwardDone() override {}
  void OnBackwardDone() override {}
  void OnLoopDone() override;

 private:
  engine::Ref<engine::Widget> _widget;
  float _minAlphaValue = 0.3f;
  float _maxAlphaValue = 1;
  std::function<void()> _onLoopDone;

  COMPONENT(CustomAlphaTween, CustomTweenBase)
  FIELDS(_widget, _minAlphaValue, _maxAlphaValue)
};

// For screens that show a player's blindness. The game itself doesn't use it.
class BlindEffectTween : public CustomAlphaTween {
  COMPONENT(BlindEffectTween, CustomAlphaTween)
  FIELDS()
};

}  // namespace GameUI::Additional::Tween
