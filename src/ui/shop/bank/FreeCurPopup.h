#pragma once

#include "ui/framework/popups/PopupInfo.h"

namespace GameUI::Popups {

// Offers keys for an advert.
class FreeCurPopup : public PopupInfo {
 public:
  static constexpr const char* CLOSE_BTN_CLICKED = "CLOSE_BTN_CLICKED";

  // There are keys to get, and an advert to get them for.
  static bool IsOnOffer();
  // The last keys were taken too short a time ago, or are on their way.
  static bool IsChestUnlocking();
  void SetFreeCurState(bool isUnlockingInProgress, bool haveAds);
  // For who wanted to buy something: this is why he is offered keys.
  void TellThatCreditsAreShort() { _creditsAreShort->SetActive(true); }

  void OnOpenFreeCurChestBtnClicked();
  void OnCloseBtnClicked() override { Destroy(CLOSE_BTN_CLICKED); }

 protected:
  void OnEnabled() override;

 private:
  engine::Ref<engine::Object> _getBtnGo;
  engine::Ref<engine::Object> _creditsAreShort;

  COMPONENT(FreeCurPopup, PopupInfo)
  FIELDS(_getBtnGo, _creditsAreShort)
  METHODS(OnOpenFreeCurChestBtnClicked, OnCloseBtnClicked)
};

}  // namespace GameUI::Popups
