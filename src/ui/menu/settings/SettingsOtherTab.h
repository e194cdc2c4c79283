/*
 * Declares the page with the account label, the player's ID and the buttons for links, tutorial
 * and reports.
 */
#pragma once

#include <string>

#include "ui/menu/settings/SettingsTab.h"

namespace engine {
class LocalisedLabel;
}

namespace GameUI {

// The player's account, help, and the maker's pages.
class SettingsOtherTab : public SettingsTab {
 public:
  void OnYoutubeBtnClicked();
  void OnVkBtnClicked();
  void OnFacebookBtnClicked();
  void OnConfidentialityBtnClicked();
  void OnTermsOfUseBtnClicked();
  void OnSendUserReportBtnClicked();
  void OnTutorialBtnClicked();

 protected:
  void OnEnabled() override;

 private:
  engine::Ref<engine::LocalisedLabel> _socialAccountLocLabel;
  Label _userIDLabel;
  // The five addresses have no default here; they are registered in FIELDS, and each is read only
  // by the click handler of its own button.
  std::string _youtubeUrl;
  std::string _vkUrl;
  std::string _facebookUrl;
  std::string _confidentialityURL;
  std::string _termsURL;

  COMPONENT(SettingsOtherTab, SettingsTab)
  FIELDS(_socialAccountLocLabel, _userIDLabel, _youtubeUrl, _vkUrl, _facebookUrl, _confidentialityURL, _termsURL)
  METHODS(OnYoutubeBtnClicked, OnVkBtnClicked, OnFacebookBtnClicked, OnConfidentialityBtnClicked,
          OnTermsOfUseBtnClicked, OnSendUserReportBtnClicked, OnTutorialBtnClicked)
};

}  // namespace GameUI
