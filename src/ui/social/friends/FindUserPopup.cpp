/*
 * Searches for players by a typed name and hands the result to _onSearchDone. A click begins the
 * request and locks both buttons; the answer unlocks them, then either closes the popup or shows
 * its error.
 */
#include "ui/social/friends/FindUserPopup.h"

#include "foundation/ExceptionAnalytic.h"
#include "foundation/Listening.h"
#include "network/web/Ajax.h"

namespace GameUI::Popups {

REGISTER(FindUserPopup)

void FindUserPopup::SetState(bool canFind) {
  // The button and the error panel take turns, so just one of them is switched on.
  _findBtn->Owner().SetActive(canFind);
  _errorPanelObj->SetActive(!canFind);
}

void FindUserPopup::SetBtnsStates(bool findBtn, bool closeBtn) {
  _findBtn->SetIsEnabled(findBtn);
  _closeBtn->SetIsEnabled(closeBtn);
}

void FindUserPopup::OnFindBtnClicked() {
  // If no request can be made from the name, no answer will come to unlock the buttons, so they
  // stay enabled.
  const bool isFree = !SearchName(_input->Value());
  SetBtnsStates(isFree, isFree);
}

bool FindUserPopup::SearchName(const std::string& name) {
  const AjaxRequestPtr request = PlayerSearch::MakeRequest(name);
  if (request == nullptr) {
    return false;
  }
  // The same search may be open since another popup began it.
  const AjaxRequestPtr pending = Ajax::Request(request);
  // Listens to the request that Ajax returned, which needn't be the one made above.
  SetListening(true, pending->OnComplete, this, &FindUserPopup::OnSearchName);
  SetListening(true, pending->OnFail, this, &FindUserPopup::OnSearchFailed);
  return true;
}

void FindUserPopup::OnSearchName(const std::string& answer, AjaxRequest&) {
  SetBtnsStates(true, true);
  // Stays empty if reading throws, so an unreadable answer is reported and then ends in the error
  // panel.
  std::optional<PlayerSearch::Players> players;
  try {
    players = PlayerSearch::ReadAnswer(answer);
  } catch (const engine::Error& error) {
    ExceptionAnalytic::Instance().AddException(
        "[FindUserPopup.OnSearchName(...)] Json = {0}, Exception Msg = {1}, Exception stacktrace = {2}", answer,
        error.Message(), "");
  }
  if (!players) {
    return SetState(false);
  }
  Destroy();
  // The callback is optional. It is read after Destroy, so the object must outlive that call.
  if (_onSearchDone) {
    _onSearchDone(*players);
  }
}

}  // namespace GameUI::Popups
