/*
 * Adds a no button and a close button to a message popup, and lets callers set up yes and no as a
 * pair, in that order.
 */
#pragma once

#include "ui/framework/popups/MessagePopup.h"

namespace GameUI::Popups {

// A question with two buttons.
class PromptPopup : public MessagePopup {
 public:
  void FillButtonsWithLocalization(const std::string& yesBtnTerm, const std::string& noBtnTerm);
  void FillButtonsWithText(const std::string& yesBtnText, const std::string& noBtnText);
  // Leaves only the second.
  void HideYesBtn();
  // Which of the two stands out.
  void SetMainBtn(bool yes) { SetBtnsSprites(BtnSpriteName(yes), BtnSpriteName(!yes)); }
  // SetMainBtn(true) comes here with BtnSpriteName(true) for yes and BtnSpriteName(false) for no.
  void SetBtnsSprites(const std::string& yesBtnSpriteName, const std::string& noBtnSpriteName);

 private:
  // The counterparts for the yes button are inherited.
  engine::Ref<engine::LocalisedLabel> _noBtnLocLabel;
  engine::Ref<engine::Label> _noBtnLabel;
  engine::Ref<engine::Button> _noBtn;
  engine::Ref<engine::Button> _closeBtn;

  COMPONENT(PromptPopup, MessagePopup)
  FIELDS(_noBtnLocLabel, _noBtnLabel, _noBtn, _closeBtn)
  METHODS(OnNoBtnClicked)
};

}  // namespace GameUI::Popups
