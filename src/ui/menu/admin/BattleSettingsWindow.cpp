/*
 * Shows four groups of toggles and writes each choice straight into a settings object that the
 * caller shares, with no step to confirm it. OnStarted subscribes the handlers; Init takes the
 * settings and has Fill label the toggles. After that a change runs from a group to its handler
 * and into the object. The handlers use the settings unchecked, so Init has to come before any
 * toggle changes.
 */
#include "ui/menu/admin/BattleSettingsWindow.h"

#include "data/catalogue/Map.h"
#include "data/config/MyRoomSettings.h"
#include "engine/text/Format.h"
#include "engine/ui/Label.h"
#include "ui/framework/widgets/UIToggle.h"

namespace GameUI::BattleModes::Dev {

REGISTER(BattleSettingsWindow)

namespace {

// Toggles beyond the options are hidden.
template <class Options>
void Offer(Additional::ComplexUIToggle& group, const Options& options, int chosen) {
  for (int i = 0; i < std::ssize(group.Toggles()); ++i) {
    group.SetVisibleStateByIndex(i, i < std::ssize(options));
    if (i < std::ssize(options)) {
      group[i]->GetInDescendants<engine::Label>(true)->SetText(Format("{0}", options[i]));
    }
  }
  group.EnableByIndex(chosen);
}

}  // namespace

void BattleSettingsWindow::OnStarted() {
  WindowBase::OnStarted();
  _maxPlayersCountToggle->OnToggleIndexChanged.Add(this, &BattleSettingsWindow::OnMaxPlayerCountStateToggled);
  _roundTimeToggle->OnToggleIndexChanged.Add(this, &BattleSettingsWindow::OnRoundTimeStateToggled);
  _hiddenRoomToggle->OnToggleIndexChanged.Add(this, &BattleSettingsWindow::OnHiddenRoomStateToogled);
  _worldTypeToggle->OnToggleIndexChanged.Add(this, &BattleSettingsWindow::OnWorldTypeStateToogled);
}

void BattleSettingsWindow::Init(const std::shared_ptr<MyRoomSettings>& roomSettings) {
  _roomSettingsForUI = roomSettings;
  // Goes back to index 1 each time the window is given its settings, before Fill reads it, so a
  // duration chosen earlier isn't kept.
  roomSettings->SetTimeLimitIndex(1);
  Fill();
}

void BattleSettingsWindow::Fill() {
  static constexpr std::array HIDDEN = {"NULL", "YES", "NO"};
  static constexpr std::array WORLDS = {"NULL", "0 - NONE", "1 - BOT SINGLE", "2 - BOT MULTIPLAYER", "3 - BOT PVE"};
  const MyRoomSettings& room = *_roomSettingsForUI;
  Offer(*_maxPlayersCountToggle, room.Map()->AvailPlayers(), room.SelectPlayerIndex());
  Offer(*_roundTimeToggle, room.PossibleRoundDurations(), room.TimeLimitIndex());
  // Index 0 is unset, 1 is true and 2 is false. OnHiddenRoomStateToogled reverses this, so the
  // order of HIDDEN must suit both.
  Offer(*_hiddenRoomToggle, HIDDEN, !room.DBG_HiddenRoom() ? 0 : *room.DBG_HiddenRoom() ? 1 : 2);
  // Shifted by one to leave index 0 for unset: a stored 2 lights index 3, "2 - BOT MULTIPLAYER",
  // and the handler turns 3 back into 2.
  Offer(*_worldTypeToggle, WORLDS, room.DBG_WorldType() ? *room.DBG_WorldType() + 1 : 0);
}

void BattleSettingsWindow::OnMaxPlayerCountStateToggled(int newIndex, int /*prevIndex*/) {
  _roomSettingsForUI->SetSelectPlayerIndex(newIndex);
}

void BattleSettingsWindow::OnRoundTimeStateToggled(int newIndex, int /*prevIndex*/) {
  _roomSettingsForUI->SetTimeLimitIndex(newIndex);
}

void BattleSettingsWindow::OnHiddenRoomStateToogled(int newIndex, int /*prevIndex*/) {
  _roomSettingsForUI->SetDBG_HiddenRoom(newIndex == 0 ? std::nullopt : std::optional(newIndex == 1));
}

void BattleSettingsWindow::OnWorldTypeStateToogled(int newIndex, int /*prevIndex*/) {
  _roomSettingsForUI->SetDBG_WorldType(newIndex == 0 ? std::nullopt : std::optional<std::uint8_t>(newIndex - 1));
}

}  // namespace GameUI::BattleModes::Dev
