/*
 * Shows the player's ID and lets buttons open web pages, the tutorial or the report popup. The
 * labels are written each time the tab is enabled, and each link handler passes its own address
 * field to the system.
 */
#include "ui/menu/settings/SettingsOtherTab.h"

#include "engine/core/App.h"
#include "engine/text/Format.h"
#include "engine/ui/LocalisedLabel.h"
#include "profile/LocalUser.h"
#include "tutorial/MainTutorialController.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/windows/GameWindowsManager.h"

namespace GameUI {

REGISTER(SettingsOtherTab)

void SettingsOtherTab::OnEnabled() {
  _socialAccountLocLabel->SetTerm("Gui/txtAccountGooglePlay");
  _userIDLabel->SetText(Format("ID: {0}", LocalUser::UserID()));
  // The base arranges the page and scrolls to its top, so the texts are set before it.
  SettingsTab::OnEnabled();
}

void SettingsOtherTab::OnYoutubeBtnClicked() {
  engine::App::OpenUrl(_youtubeUrl);
}
void SettingsOtherTab::OnVkBtnClicked() {
  engine::App::OpenUrl(_vkUrl);
}
void SettingsOtherTab::OnFacebookBtnClicked() {
  engine::App::OpenUrl(_facebookUrl);
}
void SettingsOtherTab::OnConfidentialityBtnClicked() {
  engine::App::OpenUrl(_confidentialityURL);
}
void SettingsOtherTab::OnTermsOfUseBtnClicked() {
  engine::App::OpenUrl(_termsURL);
}

void SettingsOtherTab::OnTutorialBtnClicked() {
  Tutorial::MainTutorialController::Instance().StartTutorial(false);
}

void SettingsOtherTab::OnSendUserReportBtnClicked() {
  GameWindowsManager::MakeRoomForPopup();  // the report's picture shall show the battle
  // The order counts: room is made before the popup is asked for.
  PopupManager::Instance()->ShowPopup(PopupType::UserReportingPopup, PopupPriority::Critical);
}

}  // namespace GameUI
