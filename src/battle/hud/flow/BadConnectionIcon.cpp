/*
 * Reads the ping of the battle server connection once a second while enabled, and shows a warning
 * sprite that gets graver with the ping, or hides it when the ping is suitable.
 */
#include "battle/hud/flow/BadConnectionIcon.h"

#include <algorithm>
#include <array>

#include "battle/hud/HUDHelpers.h"
#include "data/config/Configuration.h"
#include "engine/ui/Pictures.h"
#include "matchmaking/BattleServerConnectionController.h"

namespace GameUI {

REGISTER(BadConnectionIcon)

namespace {

// From bad to worst.
constexpr std::array SPRITES{"IconBadInternetConnection_3", "IconBadInternetConnection_2",
                             "IconBadInternetConnection_1"};

}  // namespace

void BadConnectionIcon::OnEnabled() {
  StopAllRoutines();
  StartRoutine(Process());
}

engine::Routine BadConnectionIcon::Process() {
  while (true) {
    const auto connection = BattleServerConnectionController::Instance();
    ShowPing(connection ? connection->Ping() : -1);
    co_await engine::Seconds(1);
  }
}

void BadConnectionIcon::ShowPing(int ping) {
  if (ping <= Configuration::MaxSuitablePingForBattle()) {
    _isShown = false;
    Battle::HUD::Freeze(_tweenAlpha, 0);
    Battle::HUD::Freeze(_tweenScale, 0);
    return;
  }
  const auto& limits = Configuration::PingLevelValues();
  // Counts the limits that the ping has reached, which needs them in ascending order: one reached
  // gives the first sprite, three or more give the last.
  const auto level = static_cast<std::size_t>(std::ranges::upper_bound(limits, ping) - limits.begin());
  _sprite->SetSpriteName(SPRITES[std::min(level, SPRITES.size()) - 1]);
  // The tweens replay just when the icon appears; later readings change the sprite without a new
  // flash.
  if (!std::exchange(_isShown, true)) {
    Battle::HUD::Replay(_tweenAlpha);
    Battle::HUD::Replay(_tweenScale);
  }
}

}  // namespace GameUI
