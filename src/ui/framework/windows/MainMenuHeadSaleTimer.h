#pragma once

#include "engine/core/Component.h"
#include "engine/text/DateTime.h"

namespace engine {
class Label;
}

namespace GameUI {

// Counts down the two sales of each day, which begin at fixed hours of the device's clock.
class MainMenuHeadSaleTimer : public engine::Component {
 public:
  void SetPanelActiveState(bool active);
  void SetTimerLabelValue(engine::TimeSpan left);

 protected:
  void OnEnabled() override;

 private:
  engine::Routine CountDown(int saleHours);

  engine::Ref<engine::Object> _mainPanel;
  engine::Ref<engine::Label> _timerLabel;

  COMPONENT(MainMenuHeadSaleTimer, engine::Component)
  FIELDS(_mainPanel, _timerLabel)
};

}  // namespace GameUI
