/*
 * Hands three terms to the popup's labels, which must all be set, since none is checked before
 * use.
 */
#include "tutorial/menu/TutorialMessagePopup.h"

#include "engine/ui/LocalisedLabel.h"

namespace GameUI::Popups {

REGISTER(TutorialMessagePopup)

void TutorialMessagePopup::Fill(const std::string& titleTerm, const std::string& textTerm, const std::string& btnTerm) {
  _okBtnLocLabel->SetTerm(btnTerm);
  _titleLocLabel->SetTerm(titleTerm);
  _descLocLabel->SetTerm(textTerm);
}

}  // namespace GameUI::Popups
