/*
 * Draws a clan's description, entry rules and members. Fill stores the clan, draws it through
 * Refill and returns the list to its beginning, while Refill alone keeps the scroll position.
 * InitCallbacks has to come before either, since each row receives the handler as it is filled.
 */
#include "ui/social/clans/BaseClanInfoPanel.h"

#include "engine/core/Log.h"
#include "engine/ui/Label.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "foundation/Utils.h"
#include "progression/LeagueManager.h"

namespace GameUI::Clans::Common {

REGISTER(ClanMemberItemView)
REGISTER(ClanInfoMemberItemView)
REGISTER(BaseClanInfoPanel)

void ClanMemberItemView::Fill(const MemberPtr& member) {
  // Stored first, because UpdateSenderState reads it at the end.
  _member = member;
  _nameLabel->SetText(member->Name());
  _marks.ShowRank(member);
  _levelLabel->SetText(PlainNumber(member->Level()));
  _tropiesCountLabel->SetText(Vexil::Utils::GetMoneyFormattedStr(member->Trophies()));
  const engine::Colour league =
      LeagueManager::GetLeagueColor(LeagueManager::Instance().CalculateLeague(member->Trophies()));
  _tropiesCountLabel->SetColour(league);
  _tropiesSprite->SetColour(league);
  UpdateSenderState();
}

void ClanMemberItemView::FillPlaceLabel(int place) {
  _placeLabel->SetText(PlainNumber(place));
}

// ---- the panel

void BaseClanInfoPanel::InitCallbacks(ClanMemberItemView::Handler onMemberItemClicked) {
  _onMemberItemClicked = std::move(onMemberItemClicked);
}

void BaseClanInfoPanel::Fill(const ClanPtr& clanInfo) {
  _clan = clanInfo;
  Refill();
  // Has to follow Refill, whose update of the rows keeps the old position.
  _members.View->ResetPosition();
}

void BaseClanInfoPanel::Refill() {
  FillDescription();
  FillClanAccessRules();
  FillMembers();
}

void BaseClanInfoPanel::FillDescription() {
  _descLabel->SetText(_clan ? _clan->Desc() : "Unknown error!");
  // Stays hidden without a clan, when the label above already shows an error.
  _emptyDescNote->SetActive(_clan && _clan->Desc().empty());
}

void BaseClanInfoPanel::FillClanAccessRules() {
  // Only logs and goes on: the labels then show -1 and the access type Any.
  if (!_clan) {
    engine::Log::Error("[ClanInfoTab.FillClanAccessRules()] Error! Clan is null!");
  }
  _minLvlLabel->SetText(PlainNumber(_clan ? _clan->MinUserLevelToEnterClan() : -1));
  _minTrophiesCountLabel->SetText(Vexil::Utils::GetMoneyFormattedStr(_clan ? _clan->MinUserTropiesToEnterClan() : -1));
  _accessTypeView.Show(_clan ? _clan->ClanAccessType() : ClansLogic::ClanAccessType::Any);
}

void BaseClanInfoPanel::FillMembers() {
  std::vector<MemberPtr> members;
  if (_clan) {
    for (const auto& [id, member] : _clan->Members()) {
      members.push_back(member);
    }
  }
  // The greater member by CompareTo comes first, and equal ones keep the order of Members().
  std::ranges::stable_sort(members, [](const MemberPtr& a, const MemberPtr& b) { return a->CompareTo(*b) > 0; });
  int place = 0;
  _members.Update<ClanMemberItemView>(members, [&](ClanMemberItemView& row, const MemberPtr& member) {
    row.InitCallbacks(_onMemberItemClicked);
    row.Fill(member);
    // Places are counted by row, so two equal members at the top get 1 and 2.
    row.FillPlaceLabel(++place);
  });
  _membersClanProgressParams->Set("value", PlainNumber(_clan ? _clan->MembersCount() : 0));
  _membersClanProgressParams->Set("value_2", PlainNumber(_clan ? _clan->MaxMembersCount() : 0));
}

}  // namespace GameUI::Clans::Common
