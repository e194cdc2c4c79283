#pragma once

#include "engine/core/Component.h"

namespace engine {
class Label;
}

namespace GameUI {

// One balance in the menu head. It counts towards a new amount in about ten steps.
class MainMenuHeadItem : public engine::Component {
 public:
  // At once; a running count ends.
  void Fill(int value);
  void StartAmountChanging(int value);
  void SetState(bool state);

 private:
  engine::Routine Count(float step);
  void Show(int value);

  engine::Ref<engine::Label> _itemLabel;
  int _oldItemValue = 0;
  int _newItemValue = 0;
  engine::RoutineHandle _counting;

  COMPONENT(MainMenuHeadItem, engine::Component)
  FIELDS(_itemLabel)
};

}  // namespace GameUI
