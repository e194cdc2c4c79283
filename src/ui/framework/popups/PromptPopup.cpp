/*
 * Sets the words and sprites of both buttons of a question, the yes button being inherited and the
 * no button its own.
 */
#include "ui/framework/popups/PromptPopup.h"

#include "engine/ui/Button.h"
#include "engine/ui/LocalisedLabel.h"
#include "ui/framework/widgets/ButtonPlate.h"

namespace GameUI::Popups {

REGISTER(PromptPopup)

void PromptPopup::FillButtonsWithLocalization(const std::string& yesBtnTerm, const std::string& noBtnTerm) {
  _yesBtnLocLabel->SetTerm(yesBtnTerm);
  _noBtnLocLabel->SetTerm(noBtnTerm);
}

void PromptPopup::FillButtonsWithText(const std::string& yesBtnText, const std::string& noBtnText) {
  ShowText(_yesBtnLocLabel, _yesBtnLabel, yesBtnText);
  ShowText(_noBtnLocLabel, _noBtnLabel, noBtnText);
}

void PromptPopup::HideYesBtn() {
  // Switches off the button's whole object, not only its label. No method here brings it back.
  _yesBtn->Owner().SetActive(false);
}

void PromptPopup::SetBtnsSprites(const std::string& yesBtnSpriteName, const std::string& noBtnSpriteName) {
  SetPlate(*_yesBtn, yesBtnSpriteName);
  SetPlate(*_noBtn, noBtnSpriteName);
}

}  // namespace GameUI::Popups
