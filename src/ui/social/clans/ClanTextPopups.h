/*
 * Declares the popups in which a clan's name, tag and description are typed. The founding popup
 * derives from the renaming one and takes over its inputs, price button and error display, but
 * replaces what buying does. The renaming and description popups must be given their clan through
 * Fill before anything is sent, whereas the founding one sets itself up in OnCreated.
 */
#pragma once

#include "ui/framework/popups/PopupInfo.h"
#include "ui/social/clans/ClanActionErrorHover.h"
#include "ui/social/clans/ClanScreens.h"

namespace engine {
class Button;
class TextInput;
}  // namespace engine
namespace GameUI {
class BigPriceView;
}

namespace GameUI::Popups {

// Sells a new name and tag; both must be typed.
class ClanChangeNameTagPopup : public PopupInfo {
 public:
  // Passed to Destroy once the change is accepted; the popup's other ways of closing pass no
  // result.
  static constexpr const char* NAME_OR_TAG_HAS_BEEN_CHANGED = "NAME_OR_TAG_HAS_BEEN_CHANGED";

  void Fill(const Clans::AnyClan& clan);
  void OnCloseBtnClicked() override { Destroy(); }
  // Virtual because founding sends another request from the same button.
  virtual void OnBuyBtnClicked();

 protected:
  using State = ClansLogic::ClanRequestState;

  // The texts are empty for a refusal by the server.
  void ShowErrors(State rState, const std::string& name = {}, const std::string& tag = {});

  // Protected, since ClanCreatePopup reads the inputs and sets the price itself. The error panels
  // are private, and it reaches them through ShowErrors.
  engine::Ref<engine::TextInput> _nameInput;
  engine::Ref<engine::TextInput> _tagInput;
  engine::Ref<BigPriceView> _buyBtnView;

 private:
  void OnNameTagChangingDone(State rState);

  engine::Ref<Additional::ClanActionErrorHoverCtrl> _nameErrorPanel;
  engine::Ref<Additional::ClanActionErrorHoverCtrl> _tagErrorPanel;
  Clans::AnyClan _clan;

  COMPONENT(ClanChangeNameTagPopup, PopupInfo)
  FIELDS(_nameInput, _tagInput, _buyBtnView, _nameErrorPanel, _tagErrorPanel)
  METHODS(OnCloseBtnClicked, OnBuyBtnClicked)
};

// Founds a clan, and leads into its window.
class ClanCreatePopup : public ClanChangeNameTagPopup {
 public:
  void OnBuyBtnClicked() override;

 protected:
  void OnCreated() override;

 private:
  void OnClanSet();
  void OnClanCreationDone(State rState);

  COMPONENT(ClanCreatePopup, ClanChangeNameTagPopup)
  FIELDS()
  METHODS(OnBuyBtnClicked)
};

// Edits the description alone. It has no error panel, so a refusal in the answer closes it and is
// told outside.
class ClanChangeDescriptionPopup : public PopupInfo {
 public:
  static constexpr const char* DESC_HAS_BEEN_CHANGED = "DESC_HAS_BEEN_CHANGED";
  static constexpr const char* DESC_HAS_NOT_BEEN_CHANGED = "DESC_HAS_NOT_BEEN_CHANGED";

  void Fill(const Clans::AnyClan& clan);
  void OnCloseBtnClicked() override { Destroy(); }
  void OnChangeDescBtnClicked();

 private:
  void OnDescChangingDone(ClansLogic::ClanRequestState rState);

  engine::Ref<engine::TextInput> _input;
  engine::Ref<engine::Button> _saveDescBtn;
  Clans::AnyClan _clan;

  COMPONENT(ClanChangeDescriptionPopup, PopupInfo)
  FIELDS(_input, _saveDescBtn)
  METHODS(OnCloseBtnClicked, OnChangeDescBtnClicked)
};

}  // namespace GameUI::Popups
