#pragma once

#include "social/squads/Squad.h"
#include "ui/framework/windows/TabView.h"
#include "ui/menu/admin/DevListItem.h"

namespace engine {
class Button;
class TextInput;
}  // namespace engine

namespace GameUI {
namespace Additional {
class ComplexUIToggle;
class UIToggle;
}  // namespace Additional

namespace BattleModes::Dev {

// The squad, by ids. Mode and map change on this device only: they count for a battle that is started here.
class BattleModesSquadTab : public TabView {
 public:
  void OnCreateBtnClicked();
  void OnJoinBtnClicked();
  void OnLeaveBtnClicked();
  void OnInviteBtnClicked();
  void OnKickBtnClicked();
  void OnWriteMsgBtnClicked();
  void OnStartBattleBtnClicked();
  void OnPrivateSquadToggled();

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnAfterFrame() override;

 private:
  void Listen(bool on);
  // Some events come before the squad has changed.
  void FillLater() { _isStale = true; }
  void Fill();
  void FillMembersList(const Squad* squad);
  void FillChat(const Squad* squad);
  void FillReceivedInvitesList();
  void FillAllowedMapsList();
  static GameModeType ModeOf(const engine::Ref<Additional::UIToggle>& toggle);
  void ShowMode(GameModeType mode);
  void OnGameModeToggleIndexChanged(int newToggleIndex, int prevToggleIndex);

  engine::Ref<engine::Label> _squadIDLabel;
  engine::Ref<engine::TextInput> _joinSquadInput;
  engine::Ref<engine::TextInput> _kickUserInput;
  engine::Ref<engine::TextInput> _inviteUserInput;
  DevListItem::ListRef _membersScrollView;
  DevListItem::ListRef _chatScrollView;
  DevListItem::ListRef _invitesScrollView;
  DevListItem::ListRef _mapsScrollView;
  engine::Ref<engine::Button> _btn;  // starts the battle
  engine::Ref<Additional::UIToggle> _privateSquadToggle;
  engine::Ref<Additional::ComplexUIToggle> _gameModesToggle;  // the objects of its toggles are named after the modes

  GameModeType _mode = GameModeType::NONE;
  bool _isStale = false;

  COMPONENT(BattleModesSquadTab, TabView)
  FIELDS(_squadIDLabel, _joinSquadInput, _kickUserInput, _inviteUserInput, _membersScrollView, _chatScrollView,
         _invitesScrollView, _mapsScrollView, _btn, _privateSquadToggle, _gameModesToggle)
  METHODS(OnCreateBtnClicked, OnJoinBtnClicked, OnLeaveBtnClicked, OnInviteBtnClicked, OnKickBtnClicked,
          OnWriteMsgBtnClicked, OnStartBattleBtnClicked, OnPrivateSquadToggled)
};

}  // namespace BattleModes::Dev
}  // namespace GameUI
