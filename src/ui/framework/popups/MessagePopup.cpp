/*
 * Fills the title and message of a popup, either by terms or with ready texts that bypass
 * localisation.
 */
#include "ui/framework/popups/MessagePopup.h"

#include "engine/ui/Button.h"
#include "engine/ui/LocalisedLabel.h"

namespace GameUI::Popups {

REGISTER(MessagePopup)

void MessagePopup::FillWithLocalization(const std::string& titleTerm, const std::string& msgTerm) {
  _titleLocLabel->SetTerm(titleTerm);
  _msgLocLabel->SetTerm(msgTerm);
}

void MessagePopup::FillWithText(const std::string& title, const std::string& msg) {
  ShowText(_titleLocLabel, _titleLabel, title);
  ShowText(_msgLocLabel, _msgLabel, msg);
}

void MessagePopup::ShowText(const engine::Ref<engine::LocalisedLabel>& localised,
                            const engine::Ref<engine::Label>& label, const std::string& text) {
  // Switched off first, so that the localised label doesn't put its term over the text.
  localised->SetEnabled(false);
  label->SetText(text);
}

}  // namespace GameUI::Popups
