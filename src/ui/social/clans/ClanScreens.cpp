/*
 * Holds what several clan screens share: the wait for an answer, the look of ranks, statuses and
 * access types, localisation keys, and the retreat to the lobby. The member marks are set in full
 * at each call, visibility included, so a reused row keeps nothing of its former member.
 */
#include "ui/social/clans/ClanScreens.h"

#include "engine/text/Format.h"
#include "engine/ui/Label.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "profile/LocalUser.h"
#include "social/clans/ClanUtils.h"
#include "ui/framework/popups/WaitingPopup.h"
#include "ui/framework/windows/UIUtils.h"
#include "ui/framework/windows/WindowsManager.h"

namespace GameUI::Clans {

using namespace ClansLogic;

void PendingAnswer::Await() const {
  if (!HasArrived()) {
    // The test holds a copy that shares its flag with the handler's copy, so the object this was
    // called on may be gone before the answer comes.
    Popups::WaitingPopup::ShowPopupWhile([answer = *this] { return !answer.HasArrived(); }, LONGEST_WAIT_SEC);
  }
}

void MemberMarks::ShowRank(const MemberPtr& member) const {
  const MemberAccessLevel rank = member ? member->MemberAccessLevel() : MemberAccessLevel::None;
  const engine::Colour colour = UIUtils::GetClanMemberLevelColor(rank);
  Rank->Get<engine::LocalisedLabel>()->SetTerm(RankTerm(rank));
  Rank->SetColour(colour);
  // The colour decides whether the rank is seen: zero alpha hides the label.
  Rank->Owner().SetActive(colour.a > 0);
}

void MemberMarks::ShowStatus(const MemberPtr& member) const {
  const UserOnlineStatus status = member ? member->OnlineStatus() : UserOnlineStatus::Offline;
  // No member counts as offline, and offline hides the label, so the term set below isn't seen
  // then.
  Status->Owner().SetActive(status != UserOnlineStatus::Offline);
  Status->Get<engine::LocalisedLabel>()->SetTerm(status == UserOnlineStatus::InBattle ? "Clans/txtMemberIsInBattle"
                                                                                      : "Clans/txtMemberIsOnline");
}

void AccessTypeView::Show(ClanAccessType type) const {
  Icon->SetSpriteName(ClanUtils::AccessTypeToSpriteName(type));
  Caption->SetTerm(ClanUtils::AccessTypeToLocTerm(type));
  Caption->Get<engine::Label>()->SetColour(UIUtils::GetClanAccessTypeColor(type));
}

std::string RankTerm(MemberAccessLevel rank) {
  // The rank becomes part of the key, so each rank that is shown needs its own term.
  return Format("Clans/MemberAccessLevel_{0}", rank);
}

std::string EntryTerm(const Clan& clan) {
  return clan.ClanAccessType() == ClanAccessType::Open ? "Clans/btnJoinOpenedClan" : "Clans/btnApply";
}

std::string PlainNumber(int value) {
  // Digits without grouping: 1500 gives 1500.
  return std::to_string(value);
}

void LeaveUnlessOwnClan(const AnyClan& clan) {
  // Compares pointers, so another object for the same clan counts as a different clan.
  if (!clan || clan != LocalUser::Clan()) {
    WindowsManager::Instance()->ShowInstantlyWithoutAddingToStack(WindowType::Lobby);
  }
}

}  // namespace GameUI::Clans
