#pragma once

#include "ui/framework/popups/PopupInfo.h"

namespace GameUI::Popups {

// Asks a new player whether he wants the training battle. Closed in any other way than by a button, it says yes.
class StartTutorialPromptPopup : public PopupInfo {
 public:
  static constexpr const char* START_TUTORIAL_BTN_CLICKED = "START_TUTORIAL_BTN_CLICKED";
  static constexpr const char* SKIP_TUTORIAL_BTN_CLICKED = "SKIP_TUTORIAL_BTN_CLICKED";

  StartTutorialPromptPopup() { SetClosingResult(START_TUTORIAL_BTN_CLICKED); }

  void OnStartTutorialBtnClicked() { Destroy(START_TUTORIAL_BTN_CLICKED); }
  void OnSkipTutorialBtnClicked() { Destroy(SKIP_TUTORIAL_BTN_CLICKED); }

  COMPONENT(StartTutorialPromptPopup, PopupInfo)
  FIELDS()
  METHODS(OnStartTutorialBtnClicked, OnSkipTutorialBtnClicked)
};

}  // namespace GameUI::Popups
