#pragma once

#include "social/squads/Squad.h"
#include "ui/framework/windows/WindowBase.h"

namespace engine {
class Button;
}

namespace GameUI {

namespace Squads {
class MembersListPanel;
class OnlineUsersPanel;
class OnlineUsersPanelScrollListItem;
class SquadWindowHead;
}  // namespace Squads

// Where a squad is put together. It keeps nothing of its own, but draws what SquadController holds.
class SquadWindow : public WindowBase {
 public:
  // Shows the player's squad; without one it is made first, like this. The handler hears when that fails.
  static void Open(Squad::LobbyType sType, GameModeType gMode, const std::string& mapName,
                   std::function<void()> onFailed = nullptr);
  // A new one is open, for a team deathmatch on any map.
  static void Open(std::function<void()> onFailed = nullptr);
  // By his level.
  static bool IsOpenToLocalUser();
  // For who has just made or joined one.
  static void ShowIfInSquad();

  void Fill();
  // Only the owner can start, and not alone. The squad may be none.
  void UpdateStartBattleBtnState(const std::shared_ptr<Squad>& s);
  void OnStartBattleBtnClicked();
  void OnLeaveSquadBtnClicked();
  // True when an invitation went out.
  static bool OnOnlineUserClickedHandler(const Squads::OnlineUsersPanelScrollListItem& view);

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Listen(bool listens);
  void Redraw();
  void OnMemberKicked(const Squad::MemberPtr& kicked, const Squad::MemberPtr& kicker);
  void OnTeamsChanged(const Squad::MemberPtr& member);
  // The friend for whom the squad was made. One who fights is invited when he is back and there is a place.
  void InviteAwaitedFriend();

  engine::Ref<Squads::OnlineUsersPanel> _onlineUsersPanel;
  engine::Ref<engine::Button> _startBattleBtn;
  engine::Ref<engine::Object> _startHint;
  engine::Ref<Squads::SquadWindowHead> _head;
  engine::Ref<Squads::MembersListPanel> _openLobbyMembersListPanel;
  engine::Ref<Squads::MembersListPanel> _privateLobbyMembersListPanel;

  COMPONENT(SquadWindow, WindowBase)
  FIELDS(_onlineUsersPanel, _startBattleBtn, _startHint, _head, _openLobbyMembersListPanel,
         _privateLobbyMembersListPanel)
  METHODS(OnStartBattleBtnClicked, OnLeaveSquadBtnClicked)
};

}  // namespace GameUI
