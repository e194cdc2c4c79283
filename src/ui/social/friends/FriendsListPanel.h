/*
 * Declares the list of friends, which draws two groups in one scrolling table and passes a clicked
 * friend on to its owner. The owner calls InitCallbacks before a row can be clicked, since the
 * handler is called without a check.
 */
#pragma once

#include "engine/ui/Label.h"
#include "social/friends/Friend.h"
#include "ui/social/RowList.h"

namespace GameUI {

// Defined beside the rows in the .cpp, as it is used nowhere but there.
class FriendActionMenu;

// The friends: first those who are online or in a battle, then the others.
class FriendsListPanel : public engine::Component {
 public:
  using ClickHandler = std::function<void(const Friends::FriendPtr&)>;

  void InitCallbacks(ClickHandler handler) { _onFriendClickedHandler = std::move(handler); }
  // Needs the friends to have arrived. Otherwise it logs an error and leaves the rows as they are.
  void Fill();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  struct Group {
    engine::Ref<engine::Arranger> Grid;
    engine::Ref<engine::Label> CountLabel;  // its parent is the header
    // The friends in the order of their rows, kept between redraws.
    std::vector<Friends::FriendPtr> Shown;
    FIELDS(Grid, CountLabel)
  };

  void Listen(bool listens);
  void UpdateRows();
  void FillGroup(Group& group, std::vector<Friends::FriendPtr> friends);
  void OnFriendItemClicked(const Friends::FriendPtr& f);

  RowList _mainTable;
  Group _online;
  Group _offline;
  engine::Ref<engine::Object> _noFriendsTextGO;
  engine::Ref<FriendActionMenu> _actionMenu;
  ClickHandler _onFriendClickedHandler;
  // 0 while nobody is chosen.
  int _selectedUserID = 0;

  COMPONENT(FriendsListPanel, engine::Component)
  FIELDS(_mainTable, _online, _offline, _noFriendsTextGO, _actionMenu)
};

}  // namespace GameUI
