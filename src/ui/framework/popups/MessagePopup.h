/*
 * Declares the common base of popups that end with a named button. Each click handler destroys the
 * popup with its own result string, by which a listener can tell the choice. Subclasses fill the
 * first button through the protected members, while title and message are reached only through the
 * two fill methods.
 */
#pragma once

#include "ui/framework/popups/PopupInfo.h"

namespace engine {
class Button;
class Label;
class LocalisedLabel;
}  // namespace engine

namespace GameUI::Popups {

// What notices and questions share: a title, a message and a first button, each by its term or with a text of its own.
class MessagePopup : public PopupInfo {
 public:
  static constexpr const char* YES_BTN_CLICKED = "YES_BTN_CLICKED";
  static constexpr const char* NO_BTN_CLICKED = "NO_BTN_CLICKED";
  // The back key too.
  static constexpr const char* CLOSE_BTN_CLICKED = "CLOE_BTN_CLICKED";

  void FillWithLocalization(const std::string& titleTerm, const std::string& msgTerm);
  void FillWithText(const std::string& title, const std::string& msg);

  void OnYesBtnClicked() { Destroy(YES_BTN_CLICKED); }
  // This class holds no second button; the handler serves subclasses that have one.
  void OnNoBtnClicked() { Destroy(NO_BTN_CLICKED); }
  void OnCloseBtnClicked() override { Destroy(CLOSE_BTN_CLICKED); }

 protected:
  static void ShowText(const engine::Ref<engine::LocalisedLabel>& localised, const engine::Ref<engine::Label>& label,
                       const std::string& text);
  // Returns a reference into the popup, so it mustn't be kept longer than the popup lives.
  const std::string& BtnSpriteName(bool isMain) const { return isMain ? _mainBtnSpriteName : _otherBtnSpriteName; }

  engine::Ref<engine::LocalisedLabel> _yesBtnLocLabel;
  engine::Ref<engine::Label> _yesBtnLabel;
  engine::Ref<engine::Button> _yesBtn;

 private:
  engine::Ref<engine::LocalisedLabel> _titleLocLabel;
  engine::Ref<engine::LocalisedLabel> _msgLocLabel;
  engine::Ref<engine::Label> _titleLabel;
  engine::Ref<engine::Label> _msgLabel;
  // Defaults only, since both names are listed among the fields below.
  std::string _mainBtnSpriteName = "BtnYellowCraft";
  std::string _otherBtnSpriteName = "BtnGreyWhiteFrameContracts";

  COMPONENT(MessagePopup, PopupInfo)
  FIELDS(_titleLocLabel, _msgLocLabel, _titleLabel, _msgLabel, _yesBtnLocLabel, _yesBtnLabel, _yesBtn,
         _mainBtnSpriteName, _otherBtnSpriteName)
  METHODS(OnYesBtnClicked, OnCloseBtnClicked)
};

}  // namespace GameUI::Popups
