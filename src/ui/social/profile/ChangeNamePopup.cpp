/*
 * Sends the name the player typed to ChangeNameManager and keeps the controls locked until the
 * change is no longer under way. An answer of NotValid turns the input into a red error field for
 * a second and then hands it back empty; any other answer closes the popup. The flag _showsError
 * carries a refusal over the time the popup is out of view, and OnEnabled picks it up from there.
 */
#include "ui/social/profile/ChangeNamePopup.h"

#include "data/config/Configuration.h"
#include "engine/core/Log.h"
#include "engine/localisation/Localisation.h"
#include "engine/ui/Theme.h"
#include "engine/ui/TouchArea.h"
#include "profile/LocalUser.h"
#include "ui/shop/BigPriceView.h"

namespace GameUI::Popups {

REGISTER(ChangeNamePopup)

// It listens for as long as it exists, since the answer may come while another popup covers it.
void ChangeNamePopup::OnCreated() {
  PopupInfo::OnCreated();
  ChangeNameManager::Instance().OnCheckCallback.Add(this, &ChangeNamePopup::OnChangeNameCheck);
}

void ChangeNamePopup::OnEnabled() {
  PopupInfo::OnEnabled();
  ShowState(LocalUser::FreeChangeName() > 0);
  // A refusal still pending in _showsError gets its second of display from the start; otherwise a
  // change still under way locks the controls again.
  StartRoutine(_showsError ? BlockScreenAndShowError() : AwaitAnswer());
}

void ChangeNamePopup::ShowState(bool isFree) {
  _freeNamePart->Owner().SetActive(isFree);
  _buyNewNamePart->Owner().SetActive(!isFree);
  _price->FillWithInGameCurrency(Configuration::CHANGE_NAME_COST(), false, false);
}

void ChangeNamePopup::OnChangeButtonClicked(bool isPaid) {
  ChangeNameManager::ChangeName(_changeNameInput->Value(), isPaid);
  StartRoutine(AwaitAnswer());
}

engine::Routine ChangeNamePopup::AwaitAnswer() {
  while (ChangeNameManager::Instance().IsChanging()) {
    SetUsable(false);
    co_await engine::Frames(1);
  }
  // The refusal may have arrived before this loop ends. The controls then stay locked until
  // SetBlocked(false) frees them.
  SetUsable(!_showsError);
}

void ChangeNamePopup::InputNameChanged() {
  engine::Log::Info("New Name is   " + _changeNameInput->Value());
}

void ChangeNamePopup::OnChangeNameCheck(ChangeNameManager::NameState state, const std::string&,
                                        const std::vector<std::string>&) {
  if (state != ChangeNameManager::NameState::NotValid) {
    return Destroy();
  }
  SetBlocked(true);
  if (ActiveAndEnabled()) {  // else the player reads it once the popup is in view again
    StartRoutine(BlockScreenAndShowError());
  }
}

engine::Routine ChangeNamePopup::BlockScreenAndShowError() {
  const std::string code = Format("{0}", ChangeNameManager::Instance().CurrentLastError());
  const std::string reason = "Profile/nameError_" + code;
  // A code without a term of its own falls back to the general one.
  _changeNameLabel->SetTerm(engine::Localisation::HasTerm(reason) ? reason : "Profile/nameError_NONE");
  _changeNameInput->SetValue(code, false);
  co_await engine::Seconds(1);
  SetBlocked(false);
  _changeNameInput->Focus();
}

void ChangeNamePopup::SetBlocked(bool blocked) {
  // A repeated call with the same state stops here, so it can't wipe what stands in the input.
  if (std::exchange(_showsError, blocked) == blocked) {
    return;
  }
  _changeNameInput->RemoveFocus();
  _changeNameInput->SetTextColour(blocked ? engine::Colour(1, 0, 0, 1) : engine::Theme::TEXT);
  // Going in, this drops the refused name; coming out, the error code shown in its place.
  _changeNameInput->SetValue("", false);
  SetUsable(!blocked);
}

void ChangeNamePopup::SetUsable(bool usable) {
  _changeNameInput->Get<engine::TouchArea>()->SetEnabled(usable);
  _freeNamePart->SetIsEnabled(usable);
  _buyNewNamePart->SetIsEnabled(usable);
}

}  // namespace GameUI::Popups
