#pragma once

#include "engine/core/Component.h"

namespace engine {
class Label;
}

namespace GameUI {

// The row of one characteristic, and what an upgrade changes of it. A template may leave out any piece.
class CharacteristicValue : public engine::Component {
 public:
  // Hidden when either is 0.
  void Fill(float currentValue, float diffValue, bool isInProgress);
  void Fill(float currentValue);
  // Loaded and in reserve: "30/120" and "+5/20". Hidden without a difference.
  void FillAsAmmo(int loaded, int reserve, int loadedDiff, int reserveDiff);

 private:
  void Show(bool isShown, const std::string& value, const std::string& difference, bool hasArrow);

  engine::Ref<engine::Label> _currentValue;
  engine::Ref<engine::Label> _diffLabel;
  engine::Ref<engine::Object> _arrowGO;

  COMPONENT(CharacteristicValue, engine::Component)
  FIELDS(_currentValue, _diffLabel, _arrowGO)
};

}  // namespace GameUI
