/*
 * Checks once a second whether a sale is on, shows or hides the panel to match and writes the time
 * left. OnEnabled() starts this loop if the configured duration is above zero.
 */
#include "ui/framework/windows/MainMenuHeadSaleTimer.h"

#include <algorithm>
#include <array>

#include "data/config/Configuration.h"
#include "engine/ui/Label.h"
#include "foundation/TimeUtils.h"
#include "foundation/Utils.h"

namespace GameUI {

REGISTER(MainMenuHeadSaleTimer)

namespace {
constexpr int SALE_FIRST_TIMER_START_HOUR = 9;
constexpr int SALE_SECOND_TIMER_START_HOUR = 16;
}  // namespace

void MainMenuHeadSaleTimer::OnEnabled() {
  engine::Component::OnEnabled();
  // Without this, another enabling could leave two loops running side by side.
  StopAllRoutines();
  if (const int seconds = Configuration::SaleDurationSec(); seconds > 0) {
    // Whole hours: 5400 seconds count as 1.
    StartRoutine(CountDown(seconds / 3600));
  }
}

engine::Routine MainMenuHeadSaleTimer::CountDown(int saleHours) {
  const engine::DateTime today = engine::DateTime::Now().Date();
  for (;;) {
    const engine::DateTime now = engine::DateTime::Now();
    bool isSale = false;
    for (const int start : {SALE_FIRST_TIMER_START_HOUR, SALE_SECOND_TIMER_START_HOUR}) {
      const engine::DateTime end = today + engine::TimeSpan::FromHours(start + saleHours);
      // The earlier sale wins where the two overlap: with 8 hours the first lasts until 17:00, so
      // at 16:30 the label shows 30 minutes, not the second sale's seven and a half hours.
      if (!isSale && now.Hour() >= start && now < end) {
        isSale = true;
        SetTimerLabelValue(end - now);
      }
    }
    SetPanelActiveState(isSale);
    co_await engine::Seconds(1);
  }
}

void MainMenuHeadSaleTimer::SetPanelActiveState(bool active) {
  Vexil::Utils::ChangeGameObjectActiveState(_mainPanel, active);
}
void MainMenuHeadSaleTimer::SetTimerLabelValue(engine::TimeSpan left) {
  _timerLabel->SetText(TimeUtils::Get_HH_MM_SS_FormattedTime(left));
}

}  // namespace GameUI
