/*
 * Runs the popups that rename a clan, found one or change its description. Each handler sends the
 * typed texts through ClansAjaxManager, whose returned state tells whether there is an answer to
 * wait for, and the outcome itself comes later through a callback. Renaming and founding block on
 * a PendingAnswer meanwhile and share ShowErrors, which either points at the wrong input or closes
 * the popup. The callbacks hold a Ref to the popup and check it, since it may be gone by then.
 */
#include "ui/social/clans/ClanTextPopups.h"

#include "data/config/Configuration.h"
#include "engine/core/Log.h"
#include "engine/localisation/Localisation.h"
#include "engine/text/Format.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextInput.h"
#include "profile/LocalUser.h"
#include "social/clans/ClanManagerWrapper.h"
#include "ui/shop/BigPriceView.h"
#include "ui/social/clans/ClanWindow.h"

namespace GameUI::Popups {

REGISTER(ClanChangeNameTagPopup)
REGISTER(ClanCreatePopup)
REGISTER(ClanChangeDescriptionPopup)

using Clans::PendingAnswer;
using ClansLogic::ClanRequestState;

namespace {

std::string NotValidCharactersOf(const std::string& text, ClanRequestState state, const char* field) {
  std::string characters;
  // The pieces are joined without a separator, so "#" and "!?" become "#!?".
  for (const std::string& run : ClansLogic::ClanUtils::GetNotValidCharacters(text)) {
    characters += run;
  }
  // Finding nothing is expected for an empty text, which is what a refusal by the server brings,
  // so only a typed text is worth a log entry.
  if (characters.empty() && !text.empty()) {
    engine::Log::Info(Format("[ClanCreationWindow.ShowErrors(...)] Cant find not valid characters. rState={0}, {1}={2}",
                             state, field, text));
  }
  return characters;
}

}  // namespace

// ---- name and tag

void ClanChangeNameTagPopup::Fill(const Clans::AnyClan& clan) {
  _clan = clan;
  // The old name and tag are mere placeholders, so the inputs' values don't come from them.
  _nameInput->SetPlaceholder(clan->Name());
  _tagInput->SetPlaceholder(clan->Tag());
  _buyBtnView->FillWithInGameCurrency(Configuration::ClanNameTagChangingCost(), false, true);
}

void ClanChangeNameTagPopup::OnBuyBtnClicked() {
  const PendingAnswer answer;
  const auto onAnswer = [answer, self = engine::Ref(this)](State state) {
    // This comes before the check of self, so the waiting ends even if the popup is gone.
    answer.Arrive();
    if (self) {
      self->OnNameTagChangingDone(state);
    }
  };
  const State state =
      ClansAjaxManager::Instance().ChangeNameAndTag(_clan, _nameInput->Value(), _tagInput->Value(), onAnswer);
  // A refusal at this point is shown at once, and the typed texts go along so that their wrong
  // characters can be named.
  state == State::OK ? answer.Await() : ShowErrors(state, _nameInput->Value(), _tagInput->Value());
}

void ClanChangeNameTagPopup::OnNameTagChangingDone(State rState) {
  rState == State::OK ? Destroy(NAME_OR_TAG_HAS_BEEN_CHANGED) : ShowErrors(rState);
}

void ClanChangeNameTagPopup::ShowErrors(State rState, const std::string& name, const std::string& tag) {
  // Both panels are hidden first, so an error of the last attempt doesn't stay beside the new one.
  // If the name was wrong and now the tag is, only the tag's panel is left.
  _nameErrorPanel->TotalHideHover();
  _tagErrorPanel->TotalHideHover();
  switch (rState) {
    case State::NotEnoughMoney:
      return Destroy();  // the shop is open already
    case State::InvalidName:
      return _nameErrorPanel->ShowHover(rState, NotValidCharactersOf(name, rState, "name"));
    case State::InvalidNameLength:
    case State::NameAlreadyExists:
      return _nameErrorPanel->ShowHover(rState);
    case State::InvalidTag:
      return _tagErrorPanel->ShowHover(rState, NotValidCharactersOf(tag, rState, "tag"));
    case State::InvalidTagLength:
    case State::TagAlredyExists:
      return _tagErrorPanel->ShowHover(rState);
    // Remembering this keeps the founding button of ClanTopListWindow disabled from its next
    // update on. The rest is the same as for other states without a panel: close, then tell the
    // state.
    case State::UserHaveAlreadyCreatedOneClan:
      LocalUser::SetHaveUserCreatedClan(true);
      [[fallthrough]];
    default:
      Destroy();
      ClanManagerWrapper::ShowRequestState(rState);
  }
}

// ---- founding

// It listens for as long as it exists, since the waiting popup hides it.
void ClanCreatePopup::OnCreated() {
  ClanChangeNameTagPopup::OnCreated();
  LocalUser::OnClanHasBeenSetEvent.Add(this, &ClanCreatePopup::OnClanSet);
  _nameInput->SetPlaceholder(engine::Localisation::Translate("Clans/txtTouchToEnter"));
  _tagInput->SetPlaceholder("[   ]");
  _buyBtnView->FillWithInGameCurrency(Configuration::ClanCreationCost(), false, true);
}

void ClanCreatePopup::OnBuyBtnClicked() {
  const PendingAnswer answer;
  const auto onAnswer = [answer, self = engine::Ref(this)](const Clans::ClanPtr&, State state) {
    answer.Arrive();
    // OnClanSet may have destroyed the popup before the answer comes, while the Ref still holds
    // it, so both are checked.
    if (self && !self->IsDestroyed()) {
      self->OnClanCreationDone(state);
    }
  };
  const State state = ClansAjaxManager::Instance().CreateClan(_nameInput->Value(), _tagInput->Value(), "", onAnswer);
  state == State::OK ? answer.Await() : ShowErrors(state, _nameInput->Value(), _tagInput->Value());
}

void ClanCreatePopup::OnClanSet() {
  // The event can still reach a popup that is destroyed already, and the clan window must not be
  // opened a second time.
  if (!IsDestroyed()) {
    Destroy();
    Clans::ClanWindow::OpenOverLobby();
  }
}

// A success that hasn't closed the popup yet: the clan is founded, but couldn't be read. Its founder finds it in the
// search.
void ClanCreatePopup::OnClanCreationDone(State rState) {
  // Changing OK into that state sends a success down the path that sets the flag, closes the popup
  // and shows a message. A refusal such as InvalidName passes unchanged and leaves the popup open
  // with its error, but without characters, since no texts are given.
  ShowErrors(rState == State::OK ? State::UserHaveAlreadyCreatedOneClan : rState);
}

// ---- description

void ClanChangeDescriptionPopup::Fill(const Clans::AnyClan& clan) {
  _clan = clan;
  // Unlike the name and tag, the old description is put in as the value, so he can edit it instead
  // of typing it anew.
  _input->SetValue(clan->Desc(), false);
}

void ClanChangeDescriptionPopup::OnChangeDescBtnClicked() {
  const auto onAnswer = [self = engine::Ref(this)](ClanRequestState state) {
    if (self) {
      self->OnDescChangingDone(state);
    }
  };
  if (ClansAjaxManager::Instance().ChangeDescription(_clan, _input->Value(), onAnswer) == ClanRequestState::OK) {
    // Once the request is accepted, a second click can't send it again. Nothing enables the button
    // afterwards, because whatever the answer is, it closes the popup.
    _saveDescBtn->SetIsEnabled(false);
  }
}

void ClanChangeDescriptionPopup::OnDescChangingDone(ClanRequestState rState) {
  const bool isInvalid = rState == ClanRequestState::InvalidDesc || rState == ClanRequestState::InvalidDescLength;
  Destroy(isInvalid ? DESC_HAS_NOT_BEEN_CHANGED : DESC_HAS_BEEN_CHANGED);
  if (rState != ClanRequestState::OK) {
    ClanManagerWrapper::ShowRequestState(rState);
  }
}

}  // namespace GameUI::Popups
