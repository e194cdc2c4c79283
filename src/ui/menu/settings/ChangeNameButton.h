/*
 * A component without state of its own, whose tap handler opens the name popup.
 */
#pragma once

#include "engine/core/Component.h"

namespace GameUI {

class ChangeNameButton : public engine::Component {
 public:
  void OnChangeNameBtnClicked();

  COMPONENT(ChangeNameButton, engine::Component)
  FIELDS()
  METHODS(OnChangeNameBtnClicked)
};

}  // namespace GameUI
