/*
 * Declares a popup whose title, text and button caption are terms, handed over together in one
 * call.
 */
#pragma once

#include "ui/framework/popups/PopupInfo.h"

namespace engine {
class LocalisedLabel;
}

namespace GameUI::Popups {

// Tells something; both of its buttons close it.
class TutorialMessagePopup : public PopupInfo {
 public:
  // All three are plain strings, so a swapped pair still compiles: title, text, button.
  void Fill(const std::string& titleTerm, const std::string& textTerm, const std::string& btnTerm);
  void OnCloseBtnClicked() override { Destroy(); }

 private:
  engine::Ref<engine::LocalisedLabel> _titleLocLabel;
  engine::Ref<engine::LocalisedLabel> _descLocLabel;
  engine::Ref<engine::LocalisedLabel> _okBtnLocLabel;

  COMPONENT(TutorialMessagePopup, PopupInfo)
  FIELDS(_titleLocLabel, _descLocLabel, _okBtnLocLabel)
  METHODS(OnCloseBtnClicked)
};

}  // namespace GameUI::Popups
