/*
 * Draws one clan as a row of a list and handles its button for asking to enter. FillList sorts the
 * clans, then fills and numbers a row for each. Fill stores the clan before it draws, as both
 * Redraw and the button update read _clan. A click on the button goes through
 * ProcessSendEnterRequestBtnClicking, which either lets the owner's handler run or explains the
 * refusal in the hover.
 */
#include "ui/social/clans/ClanItemView.h"

#include "engine/localisation/Localisation.h"
#include "engine/text/Format.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pictures.h"
#include "foundation/ExceptionAnalytic.h"
#include "foundation/Utils.h"

namespace GameUI::Clans {

REGISTER(ClanItemView)

using ClansLogic::ClanRequestState;
using ClansLogic::ClanUtils;

void ClanItemView::FillList(const RowList& list, std::vector<AnyClan> clans, const ErrorHover& errorHover,
                            const Handler& onItemClicked, const Handler& onSendEnterRequestBtnClicked) {
  // Sorts the copy taken by value, so the caller's order stays. Clans that compare equal keep the
  // order they came in.
  std::ranges::stable_sort(clans, [](const AnyClan& a, const AnyClan& b) { return a->CompareTo(*b) < 0; });
  int place = 0;
  list.Fill<ClanItemView>(clans, [&](ClanItemView& row, const AnyClan& clan) {
    row.Fill(clan, errorHover, onItemClicked, onSendEnterRequestBtnClicked);
    // Places start at 1, and clans that compare equal still get different ones.
    row.FillPlaceLabel(++place);
  });
}

void ClanItemView::Fill(const AnyClan& clan, const ErrorHover& errorHover, Handler onItemClicked,
                        Handler onSendEnterRequestBtnClicked) {
  _clan = clan;
  _sendEnterRequestErrorHover = errorHover;
  _onItemClickedHandler = std::move(onItemClicked);
  _onSendEnterRequestBtnClicked = std::move(onSendEnterRequestBtnClicked);
  Redraw();
  // Clears the mark that a former clan may have left on this row. It also brings the button up to
  // date, which Redraw doesn't do.
  SetAlreadySentRequest(false);
}

void ClanItemView::FillPlaceLabel(int pos) {
  // The label is optional: a row without it shows no place.
  if (_positionLabel) {
    _positionLabel->SetText(PlainNumber(pos));
  }
}

void ClanItemView::Redraw() {
  _nameLabel->SetText(_clan->ClanNameWithTag());
  _trophiesCountLabel->SetText(Vexil::Utils::GetMoneyFormattedStr(_clan->ClanTropiesCount()));
  const bool hasRoom = _clan->MembersCount() < _clan->MaxMembersCount();
  // The count is coloured by whether there is room: 12 of 50 gives [B7E65C]12[-][B2B2B2]/50[-],
  // while 50 of 50 has B2B2B2 in both parts.
  _membersCountLabel->SetText(Format("[{0}]{1}[-][{2}]/{3}[-]", hasRoom ? "B7E65C" : "B2B2B2", _clan->MembersCount(),
                                     "B2B2B2", _clan->MaxMembersCount()));
  _accessTypeView.Show(_clan->ClanAccessType());
}

void ClanItemView::SetAlreadySentRequest(bool isSent) {
  _alreadySentRequest = isSent;
  UpdateSendEnterRequestBtnState();
}

void ClanItemView::UpdateSendEnterRequestBtnState() {
  // The sprite stands for the whole button: without it the caption and the check mark are left
  // alone too.
  if (_sendEnterRequestBtnSprite) {
    _sendEnterRequestBtnSprite->Get<engine::Button>()->SetTintTarget(nullptr);
    _sendEnterRequestBtnLocLabel->SetTerm(EntryTerm(*_clan));
    _checkedSpriteGO->SetActive(_alreadySentRequest);
    _sendEnterRequestBtnSprite->Owner().SetActive(!_alreadySentRequest);
    // A refusal changes just the colour and doesn't disable the button, so that a click can still
    // explain it.
    _sendEnterRequestBtnSprite->SetColour(CanEnterTheClan() ? _sendRequestBtnActiveColor
                                                            : _sendRequestBtnInactiveColor);
  }
}

bool ClanItemView::CanEnterTheClan() const {
  return ClanUtils::CanLocalUserEnterTheClan(_clan) == ClanRequestState::OK && !_alreadySentRequest;
}

void ClanItemView::OnSendRequestBtnClicked() {
  if (ProcessSendEnterRequestBtnClicking()) {
    _onSendEnterRequestBtnClicked(*this);
  }
}

bool ClanItemView::ProcessSendEnterRequestBtnClicking() {
  if (CanEnterTheClan()) {
    return true;
  }
  // Without a hover there is nowhere to explain, so the click ends here.
  if (!_sendEnterRequestErrorHover) {
    return false;
  }
  switch (const ClanRequestState state = ClanUtils::CanLocalUserEnterTheClan(_clan)) {
    case ClanRequestState::NotEnoughUserLevel:
    case ClanRequestState::NotEnoughUserTropies:
    case ClanRequestState::ClanIsClosed:
    case ClanRequestState::ClanIsFull:
    case ClanRequestState::UserIsInClanNow:
      // The state becomes part of the localisation key, so each of the cases above needs its own
      // text.
      _sendEnterRequestErrorHover->Fill(
          engine::Localisation::Translate(Format("Clans/sendEnterRequestAttemptError_{0}", state)));
      _sendEnterRequestErrorHover->StayAt(_sendEnterRequestBtnSprite->Owner());
      break;
    // A state without a case above goes to the analytics, and the hover isn't filled.
    default:
      ExceptionAnalytic::Instance().AddException(
          "[ClanItemView.ProcessSendEnterRequestBtnClicking(...)] Unknown state={0}", state);
  }
  return false;
}

}  // namespace GameUI::Clans
