#include "boot/SwitchAccountPopups.h"

#include "engine/ui/LocalisedLabel.h"

namespace GameUI::Popups {

REGISTER(ConnectSwitchAccountPopup)
REGISTER(DisconnectSwitchAccountPopup)

// Both wait for the end of the frame, since the callbacks may start the game anew; and call back once, however often
// the buttons are pressed until then.

void ConnectSwitchAccountPopup::Fill(const std::string& userName, int level,
                                     std::function<void(const std::any&)> callback, std::any param) {
  _locParams->Set("NAME", userName);
  _locParams->Set("LVL", std::to_string(level));
  _actionParam = std::move(param);
  _callbackAction = std::move(callback);
}

void ConnectSwitchAccountPopup::OnConnectClicked() {
  StartRoutine(Answer(true));
}

void ConnectSwitchAccountPopup::OnCloseClicked() {
  StartRoutine(Answer(false));
}

engine::Routine ConnectSwitchAccountPopup::Answer(bool isAgreed) {
  co_await engine::EndOfFrame();
  if (const auto callback = std::exchange(_callbackAction, nullptr)) {
    callback(isAgreed ? _actionParam : std::any());
  }
  Destroy();
}

void DisconnectSwitchAccountPopup::OnConnectClicked() {
  StartRoutine(Answer(true));
}

void DisconnectSwitchAccountPopup::OnCloseClicked() {
  StartRoutine(Answer(false));
}

engine::Routine DisconnectSwitchAccountPopup::Answer(bool isAgreed) {
  co_await engine::EndOfFrame();
  const auto callback = std::exchange(_callbackAction, nullptr);
  if (isAgreed && callback) {
    callback();
  }
  Destroy();
}

}  // namespace GameUI::Popups
