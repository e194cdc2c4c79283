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
  // "30/90" and "+0/10"; hidden without a difference.
  void FillAsAmmo(float curLoadedAmmo, float curTotalAmmo, float totalAmmoDiff);

 private:
  void Show(bool isShown, const std::string& value, const std::string& difference, bool hasArrow);

  engine::Ref<engine::Label> _currentValue;
  engine::Ref<engine::Label> _diffLabel;
  engine::Ref<engine::Object> _arrowGO;

  COMPONENT(CharacteristicValue, engine::Component)
  FIELDS(_currentValue, _diffLabel, _arrowGO)
};

}  // namespace GameUI
