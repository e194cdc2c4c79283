/*
 * Adds to the shared message popup what a notice needs for its one button.
 */
#pragma once

#include "ui/framework/popups/MessagePopup.h"

namespace GameUI::Popups {

// A notice with one button.
class InfoPopup : public MessagePopup {
 public:
  void FillButtonsWithLocalization(const std::string& yesBtnTerm);
  void FillButtonsWithText(const std::string& yesBtnText);
  // True picks the main sprite, by default BtnYellowCraft, false the other one.
  void SetMainBtn(bool yes) { SetBtnsSprites(BtnSpriteName(yes)); }
  void SetBtnsSprites(const std::string& yesBtnSpriteName);

  COMPONENT(InfoPopup, MessagePopup)
  FIELDS()
};

}  // namespace GameUI::Popups
