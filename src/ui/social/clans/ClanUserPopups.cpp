/*
 * Decides which actions the popup of a clan member offers, by checking for each button what the
 * local user may do with that member.
 */
#include "ui/social/clans/ClanUserPopups.h"

#include "engine/ui/LocalisedLabel.h"
#include "profile/LocalUser.h"
#include "social/clans/ClanUtils.h"
#include "social/friends/FriendsManager.h"
#include "ui/social/clans/ClanScreens.h"

namespace GameUI::Popups {

REGISTER(ClanMemberOptionsPopup)
REGISTER(ClanEnterRequestPopup)

using namespace ClansLogic;

void ClanMemberOptionsPopup::Fill(const MemberPtr& member) {
  Fill(member->Name(), member->UserID());
  const bool isOther = member->UserID() != LocalUser::UserID();
  const auto offer = [&](MemberAccessLevel rank, engine::Object& button, engine::LocalisedParams& caption) {
    caption.Set("VALUE", Clans::RankTerm(rank), true);
    // None means that there is no rank in that direction, and the button is hidden without asking
    // for the right. The caption is set either way. On the player's own entry neither rank button
    // appears.
    button.SetActive(isOther && rank != MemberAccessLevel::None &&
                     ClanUtils::CanLocalUserChangeMemberAccessLevel(member, rank));
  };
  offer(ClanUtils::GetNextAccessLevel(member->MemberAccessLevel()), *_raiseUserClanLvlBtn, *_raiseUserClanLvlLocParams);
  offer(ClanUtils::GetPrevAccessLevel(member->MemberAccessLevel()), *_dropUserClanLvlBtn, *_dropUserClanLvlLocParams);
  _addToFriendsBtn->SetActive(isOther && FriendsManager::Instance().CanSendFriendRequest(member->UserID()));
  _removeUserBtn->SetActive(ClanUtils::CanLocalUserRemoveMember(member));
  // Stands last because the buttons must have their final states by then.
  RescalePopup();
}

}  // namespace GameUI::Popups
