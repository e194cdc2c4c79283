#pragma once

#include "engine/core/Component.h"

namespace GameUI::Additional {

// A tip that any touch hides.
class TipsController : public engine::Component {
 public:
  void Show();
  void Hide();

 protected:
  void OnFrame() override;

  COMPONENT(TipsController, engine::Component)
  FIELDS()
  METHODS(Show, Hide)
};

}  // namespace GameUI::Additional
