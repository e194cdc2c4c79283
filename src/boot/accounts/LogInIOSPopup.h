#pragma once

#include "ui/framework/popups/PopupInfo.h"

namespace engine {
class Button;
}

namespace GameUI::Popups {

// Asks at the first start with which account to play.
class LogInIOSPopup : public PopupInfo {
 public:
  // Its results.
  static constexpr const char* GUEST_BTN_CLICKED = "GUEST_BTN_CLICKED";
  static constexpr const char* FB_BTN_CLICKED = "FB_BTN_CLICKED";
  static constexpr const char* GAME_CENTER_BTN_CLICKED = "GAME_CENTER_BTN_CLICKED";

  // Binds the account while the popup stays open.
  void OnLoginWithFacebookBtnClicked();
  void OnLoginAsGuestBtnClicked() { Destroy(GUEST_BTN_CLICKED); }
  void OnLoginWithGameCenterBtnClicked() { Destroy(GAME_CENTER_BTN_CLICKED); }

 protected:
  void OnFrame() override;

 private:
  void OnConnected();
  void OnConnectionError(const std::string& error);
  void Listen(bool on);

  engine::Ref<engine::Button> _fbBtn;
  engine::Ref<engine::Button> _guestBtn;
  engine::Ref<engine::Button> _gameCenterBtn;

  COMPONENT(LogInIOSPopup, PopupInfo)
  FIELDS(_fbBtn, _guestBtn, _gameCenterBtn)
  METHODS(OnLoginWithFacebookBtnClicked, OnLoginAsGuestBtnClicked, OnLoginWithGameCenterBtnClicked)
};

}  // namespace GameUI::Popups
