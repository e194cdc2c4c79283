/*
 * Declares the list of users who can be invited to the squad and the row that shows one of them.
 * The row keeps the user and the status it was last filled with, and passes itself to the click
 * handler, which reads both to decide whether to invite. The handler is given to the panel first,
 * and the panel hands clicks on to it.
 */
#pragma once

#include "ui/social/BaseUsersListPanelScrollItem.h"
#include "ui/social/RowList.h"

namespace GameUI::Squads {

// InviteHasBeenSent also covers users who are already in the squad. None is the state of a row
// before its first Fill.
enum class PotentialSquadMemberStatus { None, InviteHasBeenSent, InviteHasNotBeenSent, InBattle, CantSendInvitation };

// Somebody who could be invited.
class OnlineUsersPanelScrollListItem : public BaseUsersListPanelScrollItem {
 public:
  using ClickHandler = std::function<bool(const OnlineUsersPanelScrollListItem&)>;

  void InitCallbacks(ClickHandler handler) { _onItemClicked = std::move(handler); }
  void Fill(const std::shared_ptr<Player>& squadMember, PotentialSquadMemberStatus status, bool isInSquadLobbyNow);
  const std::shared_ptr<Player>& Member() const { return _member; }
  PotentialSquadMemberStatus Status() const { return _status; }
  // A handler must be set before the first click, because calling an empty std::function throws.
  void OnItemClicked() override { _onItemClicked(*this); }

 private:
  engine::Ref<engine::Object> _sendInviteMarker;
  engine::Ref<engine::Object> _inviteHasBeenSentMarker;
  std::shared_ptr<Player> _member;
  PotentialSquadMemberStatus _status = PotentialSquadMemberStatus::None;
  ClickHandler _onItemClicked;

  COMPONENT(OnlineUsersPanelScrollListItem, BaseUsersListPanelScrollItem)
  FIELDS(_sendInviteMarker, _inviteHasBeenSentMarker)
};

// The clan's members and the friends who are online or in a battle.
class OnlineUsersPanel : public engine::Component {
 public:
  void InitCallbacks(OnlineUsersPanelScrollListItem::ClickHandler handler) {
    _onOnlineUserClicked = std::move(handler);
  }
  // The clan first.
  void Fill();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Listen(bool listens);
  void UpdateUsers();

  RowList _list;
  engine::Ref<engine::Label> _onlineUsersCount;
  engine::Ref<engine::Object> _nobodyHint;
  OnlineUsersPanelScrollListItem::ClickHandler _onOnlineUserClicked;
  // The users in the order shown. It outlives a single update so that the next one can keep their
  // places; Fill empties it to start over.
  std::vector<std::shared_ptr<Player>> _users;

  COMPONENT(OnlineUsersPanel, engine::Component)
  FIELDS(_list, _onlineUsersCount, _nobodyHint)
};

}  // namespace GameUI::Squads
