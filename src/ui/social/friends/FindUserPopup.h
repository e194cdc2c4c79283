#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/TextInput.h"
#include "ui/framework/popups/PopupInfo.h"
#include "ui/social/friends/PlayerSearch.h"

namespace GameUI::Popups {

// Asks for a name, and hands everybody who is found to its opener.
class FindUserPopup : public PopupInfo {
 public:
  using Handler = std::function<void(const PlayerSearch::Players&)>;

  void InitCallbacks(Handler onSearchDone) { _onSearchDone = std::move(onSearchDone); }
  // True when the question went out.
  bool SearchName(const std::string& name);
  // Else it tells that nobody was found.
  void SetState(bool canFind);
  void SetBtnsStates(bool findBtn, bool closeBtn);

  void OnFindBtnClicked();
  void OnTextChanged() { SetState(true); }
  void OnCloseBtnClicked() override { Destroy(); }

 private:
  void OnSearchName(const std::string& answer, AjaxRequest&);
  void OnSearchFailed(const std::string&, AjaxRequest&) { SetBtnsStates(true, true); }

  engine::Ref<engine::TextInput> _input;
  engine::Ref<engine::Button> _findBtn;
  engine::Ref<engine::Button> _closeBtn;
  engine::Ref<engine::Object> _errorPanelObj;
  Handler _onSearchDone;

  COMPONENT(FindUserPopup, PopupInfo)
  FIELDS(_input, _findBtn, _closeBtn, _errorPanelObj)
  METHODS(OnFindBtnClicked, OnTextChanged, OnCloseBtnClicked)
};

}  // namespace GameUI::Popups
