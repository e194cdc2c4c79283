/*
 * Lists the clan members and friends who could join the squad, each with the state of his
 * invitation. Events lead either to Fill, which starts the order afresh and scrolls back, or to
 * UpdateUsers, which refreshes the rows while the player may be reading them. UpdateUsers gathers
 * the users, works out a status for each and gives it to the row. A click goes from the row to the
 * handler that the panel's owner has set.
 */
#include "ui/social/squads/OnlineUsersPanel.h"

#include "engine/text/Format.h"
#include "network/realtime/ConnectionManager.h"
#include "profile/LocalUser.h"
#include "social/friends/FriendsManager.h"
#include "social/links/ClanNetworkManager.h"
#include "social/links/SocialNetworkManager.h"
#include "social/squads/SquadController.h"
#include "social/squads/SquadInvitationManager.h"
#include "ui/framework/Redrawing.h"

namespace GameUI::Squads {

REGISTER(OnlineUsersPanelScrollListItem)
REGISTER(OnlineUsersPanel)

namespace {

using PlayerPtr = std::shared_ptr<Player>;

std::vector<PlayerPtr> OnlineUsers() {
  std::vector<PlayerPtr> users;
  const auto add = [&users](const PlayerPtr& user) {
    // The player himself is skipped, as he is among his clan's members. Somebody who is both clan
    // member and friend is added once, by user ID, and keeps his place among the clan because that
    // is read first.
    if (user->UserID() != LocalUser::UserID() && user->OnlineStatus() != UserOnlineStatus::Offline &&
        std::ranges::count(users, user->UserID(), &Player::UserID) == 0) {
      users.push_back(user);
    }
  };
  if (LocalUser::Clan() != nullptr) {
    for (const auto& [id, member] : LocalUser::Clan()->Members()) {
      add(member);
    }
  }
  std::ranges::for_each(FriendsManager::Instance().AllFriends(), add);
  return users;
}

PotentialSquadMemberStatus StatusOf(const Player& user, const Squad& squad) {
  using enum PotentialSquadMemberStatus;
  // The order of the tests decides which state wins. A full squad hides all others; a member
  // counts as invited even while he fights; and a fighting user shows InBattle even if an
  // invitation to him is pending.
  if (squad.IsFull()) {
    return CantSendInvitation;
  }
  if (squad.GetMember(user.UserID()) != nullptr) {
    return InviteHasBeenSent;
  }
  if (user.OnlineStatus() == UserOnlineStatus::InBattle) {
    return InBattle;
  }
  return ConnectionManager::SquadInvitationManager().HaveSentInvitation(squad.ID(), user.UserID())
             ? InviteHasBeenSent
             : InviteHasNotBeenSent;
}

}  // namespace

void OnlineUsersPanelScrollListItem::Fill(const PlayerPtr& squadMember, PotentialSquadMemberStatus status,
                                          bool isInSquadLobbyNow) {
  _member = squadMember;
  // The status is a snapshot from this call, so the panel has to fill the row again when
  // invitations or the squad change.
  _status = status;
  _nameLabel->SetText(_member->Name());
  UpdateMemberStatus(_member->OnlineStatus(), isInSquadLobbyNow);
  // Both markers stay off for the states InBattle and CantSendInvitation.
  _sendInviteMarker->SetActive(status == PotentialSquadMemberStatus::InviteHasNotBeenSent);
  _inviteHasBeenSentMarker->SetActive(status == PotentialSquadMemberStatus::InviteHasBeenSent);
}

void OnlineUsersPanel::OnEnabled() {
  engine::Component::OnEnabled();
  Listen(true);
  Fill();
}

void OnlineUsersPanel::OnDisabled() {
  engine::Component::OnDisabled();
  // While the application closes, the connection manager can be gone before this panel, and Listen
  // needs its managers to unsubscribe.
  if (ConnectionManager::HasInstance()) {
    Listen(false);
  }
}

void OnlineUsersPanel::Listen(bool listens) {
  SquadController& squads = SquadController::Instance();
  SquadInvitationManager& invitations = ConnectionManager::SquadInvitationManager();
  ClanNetworkManager& clan = ConnectionManager::ClanNetworkManager();
  SocialNetworkManager& social = ConnectionManager::SocialNetworkManager();
  // These events renew whole lists, so the order is built afresh. The larger group below concerns
  // single users or the squad and goes to UpdateUsers, which leaves the scroll position alone.
  SetRedrawing(listens, this, &OnlineUsersPanel::Fill, clan.OnMembersStatesUpdatedEvent, clan.OnClanRefreshedEvent,
               social.OnFriendsListInitedOpDone);
  SetRedrawing(listens, this, &OnlineUsersPanel::UpdateUsers, squads.OnLocalUserJoinedEvent,
               squads.OnNewMemberJoinedEvent, squads.OnMemberLeftEvent, squads.OnMemberHasBeenKickedEvent,
               squads.OnSquadTypeHasBeenChangedEvent, squads.OnSquadGameModeHasBeenChangedEvent,
               invitations.OnSentInvitationAddedEvent, invitations.OnSentInvitationRemovedEvent,
               clan.OnInviteAcceptedEvent, clan.OnNewMemberJoinedEvent, clan.OnClanMemberLeftEvent,
               clan.OnClanMemberRemovedEvent, clan.OnMemberStateChangedEvent, social.OnFriendOnlineStatusChangedEvent,
               social.OnOutboxFriendRequestAcceptedEvent, social.OnFriendRemovalOpDone,
               social.OnRemovedFromFriendsEvent);
}

void OnlineUsersPanel::Fill() {
  // With no former order left to keep, the users appear as OnlineUsers collects them.
  _users.clear();
  UpdateUsers();
  _list.View->ResetPosition();
}

void OnlineUsersPanel::UpdateUsers() {
  const std::shared_ptr<Squad>& squad = SquadController::Instance().CurrentSquad();
  // Without a squad the list is empty, so the row function below is not run and may dereference
  // the squad untested.
  KeepPlaces(_users, squad != nullptr ? OnlineUsers() : std::vector<PlayerPtr>());
  _list.Update<OnlineUsersPanelScrollListItem>(_users, [&](OnlineUsersPanelScrollListItem& row, const PlayerPtr& user) {
    // The panel's handler is looked up at the click, not copied here, so one set after the rows
    // were filled still works.
    row.InitCallbacks([this](const OnlineUsersPanelScrollListItem& clicked) { return _onOnlineUserClicked(clicked); });
    row.Fill(user, StatusOf(*user, *squad), squad->GetMember(user->UserID()) != nullptr);
  });
  _onlineUsersCount->SetText(Format("({0})", _users.size()));
  _nobodyHint->SetActive(_users.empty());
}

}  // namespace GameUI::Squads
