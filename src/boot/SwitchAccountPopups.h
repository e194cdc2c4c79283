#pragma once

#include <any>
#include <functional>

#include "ui/framework/popups/PopupInfo.h"

namespace engine {
class LocalisedLabel;
class LocalisedParams;
}  // namespace engine

namespace GameUI::Popups {

// Asks whether to go on with another account, which the player's identity is already bound to.
class ConnectSwitchAccountPopup : public PopupInfo {
 public:
  // The callback gets the parameter, or nothing from who refuses.
  void Fill(const std::string& userName, int level, std::function<void(const std::any&)> callback, std::any param);

  void OnConnectClicked();
  void OnCloseClicked();

 private:
  engine::Routine Answer(bool isAgreed);

  engine::Ref<engine::LocalisedLabel> _descLoc;
  engine::Ref<engine::LocalisedParams> _locParams;
  std::any _actionParam;
  std::function<void(const std::any&)> _callbackAction;

  COMPONENT(ConnectSwitchAccountPopup, PopupInfo)
  FIELDS(_descLoc, _locParams)
  METHODS(OnConnectClicked, OnCloseClicked)
};

// Asks whether to unbind the account from the player's identity.
class DisconnectSwitchAccountPopup : public PopupInfo {
 public:
  // Called only when the player agrees.
  void SetupPopup(std::function<void()> callback) { _callbackAction = std::move(callback); }

  void OnConnectClicked();
  void OnCloseClicked();

 private:
  engine::Routine Answer(bool isAgreed);

  std::function<void()> _callbackAction;

  COMPONENT(DisconnectSwitchAccountPopup, PopupInfo)
  FIELDS()
  METHODS(OnConnectClicked, OnCloseClicked)
};

}  // namespace GameUI::Popups
