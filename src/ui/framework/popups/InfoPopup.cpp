/*
 * Sets the caption and the plate of a notice's single button; its title and message are filled
 * through the base class.
 */
#include "ui/framework/popups/InfoPopup.h"

#include "engine/ui/Button.h"
#include "engine/ui/LocalisedLabel.h"
#include "ui/framework/widgets/ButtonPlate.h"

namespace GameUI::Popups {

REGISTER(InfoPopup)

void InfoPopup::FillButtonsWithLocalization(const std::string& yesBtnTerm) {
  _yesBtnLocLabel->SetTerm(yesBtnTerm);
}

void InfoPopup::FillButtonsWithText(const std::string& yesBtnText) {
  // The base class's helper silences the localised label first.
  ShowText(_yesBtnLocLabel, _yesBtnLabel, yesBtnText);
}

void InfoPopup::SetBtnsSprites(const std::string& yesBtnSpriteName) {
  SetPlate(*_yesBtn, yesBtnSpriteName);
}

}  // namespace GameUI::Popups
