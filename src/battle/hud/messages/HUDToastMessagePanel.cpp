/*
 * Finds the entry for a message type in the configured list, puts its icon, background, text and
 * colours into the widgets, and drives an alpha tween that makes the panel visible or invisible.
 * The kill streak and bomb methods all go through Show, which first clears the second line and the
 * own-kill-streak mark. Whatever a caller adds to a message, be it extra text or the mark, must
 * therefore be set after Show has returned.
 */
#include "battle/hud/messages/HUDToastMessagePanel.h"

#include <algorithm>
#include <map>

#include "battle/core/bomb/BombGameMode.h"
#include "battle/hud/HUDHelpers.h"
#include "engine/localisation/Localisation.h"
#include "engine/math/Scalars.h"
#include "engine/text/Texts.h"
#include "engine/ui/Label.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "foundation/ExceptionAnalytic.h"
#include "ui/framework/widgets/GUIHelper.h"

namespace GameUI::Battle::HUD {

REGISTER(HUDToastMessagePanel)

void HUDToastMessagePanel::Show(MessageType msgType, bool force) {
  // Returns before anything is touched, so the old content, the second line and the mark stay as
  // they were.
  if (!Owner().ActiveInHierarchy()) {
    return;
  }
  HideAdditionalMsg();
  _isOfOwnKillStreak = false;
  // Compares only the type. If two entries share one, the first in the list wins.
  const auto data = std::ranges::find(_msgData, msgType, &MessageData::_msgType);
  if (data == _msgData.end()) {
    ExceptionAnalytic::Instance().AddException(
        "[HUDToastMessagePanel.Show(...)] Exception! Cant find MsgData! msgType={0}", msgType);
    return;
  }
  Fill(*data);
  if (force) {
    // 1 is the shown end of the tween; Hide uses 0 for the other.
    Freeze(_alphaTween, 1);
  } else {
    Replay(_alphaTween);
  }
}

void HUDToastMessagePanel::Fill(const MessageData& data) {
  GUIHelper::SetAndFitSprite(_icon, data._iconSpriteName, _iconSize);
  _icon->SetColour(data._iconColor);
  _backgroundSprite->SetEnabled(!data._backgroundSpriteName.empty());
  _backgroundSprite->SetSpriteName(data._backgroundSpriteName);
  _backgroundSprite->SetColour(data._backgroundColor);
  _msgLocLabel->SetTerm(data._locTerm);
  _msgLabel->SetColour(data._msgTextColor);
}

void HUDToastMessagePanel::Hide(bool force) {
  if (force) {
    Freeze(_alphaTween, 0);
  } else {
    _alphaTween->PlayReverse();
  }
}

float HUDToastMessagePanel::Duration() const {
  return _alphaTween->Duration();
}

void HUDToastMessagePanel::SetDuration(float seconds) {
  _alphaTween->SetDuration(seconds);
}

void HUDToastMessagePanel::ShowKillStreakReadyMsg(KillStreakType ksT) {
  // Built once, at the first call. A new kill streak needs a pair here and also an entry in the
  // message list, or Show will report it and display nothing.
  static const std::map<KillStreakType, MessageType> MESSAGES = {
      {KillStreakType::RocketLauncher, MessageType::RocketLauncherIsReady},
      {KillStreakType::Radar, MessageType::RadarIsReady},
      {KillStreakType::AntiRadar, MessageType::AntiRadarIsReady},
      {KillStreakType::Turret, MessageType::TurretIsReady},
      {KillStreakType::RCBombCar, MessageType::RCarIsReady},
      {KillStreakType::HelicopterTurret, MessageType::HelicopterIsReady},
      {KillStreakType::Shield, MessageType::HandGunShieldIsReady},
      {KillStreakType::Juggernaut, MessageType::JuggernautIsReady},
      {KillStreakType::Flamer, MessageType::FlamerIsReady},
      {KillStreakType::GrenadeLauncher, MessageType::GrenadeLauncherIsReady}};
  if (MESSAGES.contains(ksT)) {
    Show(MESSAGES.at(ksT), false);
    // Set after Show, which resets it to false.
    _isOfOwnKillStreak = true;
  } else {
    ExceptionAnalytic::Instance().AddException(
        "[HUDKillStreakMessagePanel.ShowKillStreakReadyMsg(...)] Exception! Unknown killstreak type! ksT={0}", ksT);
  }
}

// Only the two radar kinds have usage messages, each in a teammate and an enemy version. The own
// mark stays false here, so HideOwnKillStreakMsg leaves these messages alone.
void HUDToastMessagePanel::ShowKillStreakUsageMsg(KillStreakType ksT, bool usedByTeammate) {
  if (ksT == KillStreakType::Radar) {
    Show(usedByTeammate ? MessageType::TeammateIsUsingRadar : MessageType::EnemyIsUsingRadar, false);
  } else if (ksT == KillStreakType::AntiRadar) {
    Show(usedByTeammate ? MessageType::TeammateIsUsingAntiRadar : MessageType::EnemyIsUsingAntiRadar, false);
  } else {
    ExceptionAnalytic::Instance().AddException(
        "[HUDKillStreakMessagePanel.ShowKillstreakUsageMsg(...)] Exception! Unknown killstreak type! ksT={0}, "
        "usedByTeammate={1}",
        ksT, usedByTeammate);
  }
}

void HUDToastMessagePanel::ShowKillStreakMustWaitMsg(const std::string& reason) {
  Show(MessageType::KillstreakMustWait, false);
  // Must follow Show, which hides the second line.
  ShowAdditionalMsg(reason);
  _isOfOwnKillStreak = true;
}

void HUDToastMessagePanel::HideOwnKillStreakMsg() {
  if (_isOfOwnKillStreak) {
    Hide(true);
  }
}

void HUDToastMessagePanel::ShowBombHasBeenPlantedMsg() {
  Show(MessageType::BombHasBeenPlanted, false);
  // The cast gives null in any other mode and before Init; the message then goes without its
  // second line.
  if (const auto* bombMode = dynamic_cast<const GameLogic::GameMods::Bomb::BombGameMode*>(_gameMode.get())) {
    // The countdown is in milliseconds. Dividing by 1000.0 keeps the fraction and the result is
    // rounded up: 44500 gives 44.5 and is shown as 45.
    const int seconds = engine::CeilToInt(bombMode->BombModeConfig().BombCountdown / 1000.0);
    ShowAdditionalMsg(engine::ReplaceAll(engine::Localisation::Translate("Battlescreens/leftSecondsToExplosion"),
                                         "{[SEC]}", std::to_string(seconds)));
  }
}

void HUDToastMessagePanel::ShowAdditionalMsg(const std::string& text) {
  _additionalMsgPanel->SetActive(true);
  _additionalMsgLabel->SetText(text);
}

}  // namespace GameUI::Battle::HUD
