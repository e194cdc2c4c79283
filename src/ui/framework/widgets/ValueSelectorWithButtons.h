#pragma once

#include <functional>
#include <string>

#include "engine/core/Component.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

namespace GameUI::Additional {

// A value that two arrows change, from one end to the other and round again.
class ValueSelectorWithButtons : public engine::Component {
 public:
  using TextForValue = std::function<std::string(int)>;
  engine::Event<int> OnValueChangedEvent;

  void Init(int currentIndex, int minValue, int maxIndex, int step, TextForValue getTextForValueHandler);
  int CurrentIndex() const { return _currentIndex; }
  // Beyond one end it takes the other.
  void SetCurrentIndex(int value);
  void SetButtonsStates(bool active);
  void OnLeftBtnClicked() { SetCurrentIndex(_currentIndex - _step); }
  void OnRightBtnClicked() { SetCurrentIndex(_currentIndex + _step); }

 private:
  engine::Ref<engine::Button> _leftBtn;
  engine::Ref<engine::Button> _rightBtn;
  engine::Ref<engine::Label> _valueLabel;
  int _currentIndex = -1;
  int _minValue = 0;
  int _maxIndex = 0;
  int _step = 0;
  TextForValue _getTextForValueHandler;

  COMPONENT(ValueSelectorWithButtons, engine::Component)
  FIELDS(_leftBtn, _rightBtn, _valueLabel)
  METHODS(OnLeftBtnClicked, OnRightBtnClicked)
};

}  // namespace GameUI::Additional
