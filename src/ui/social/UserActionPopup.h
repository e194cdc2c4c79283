#pragma once

#include "ui/framework/popups/PopupInfo.h"

namespace engine {
class Arranger;
class Label;
class LocalisedParams;
}  // namespace engine

namespace GameUI::Popups {

// The base of the popups that list what can be done with one user. They only report the choice, as their result. Their
// templates are made of the part "UserActionPopup", with a button for each action as its children.
class UserActionPopup : public PopupInfo {
 public:
  void OnCloseBtnClicked() override { Destroy(DEFAULT_CLOSING_RESULT); }
  virtual void Fill(const std::string& userName, int id);

 protected:
  // After buttons were shown or hidden: the frame is as high as those that are left.
  void RescalePopup();

 private:
  engine::Ref<engine::Label> _userNameLabel;
  engine::Ref<engine::LocalisedParams> _userIDLocParams;
  engine::Ref<engine::Arranger> _btnsGrid;

  COMPONENT(UserActionPopup, PopupInfo)
  FIELDS(_userNameLabel, _userIDLocParams, _btnsGrid)
  METHODS(OnCloseBtnClicked)
};

}  // namespace GameUI::Popups
