#pragma once

#include "progression/AchievementManager.h"
#include "ui/framework/windows/WindowBase.h"
#include "ui/shop/CellList.h"

namespace GameUI {

class BattleRewardScrollViewItem;

// The medals that achievements give. Its opener fills it right after asking to show it.
class BattleRewardsWindow : public WindowBase {
 public:
  // Of each family those that he has, and the next.
  void FillLocalUser();
  // Those that another player has; empty until the server has told.
  void FillUser(int userId);

 protected:
  void OnEnabled() override;

 private:
  void Fill(const AchievementManager::List& achievements, bool isLocalUser);
  void OnMedalItemClicked(BattleRewardScrollViewItem& clicked);
  void OnUserMedalsLoaded(const std::string& result, AjaxRequest& request);

  CellList _list;
  engine::Ref<engine::Object> _emptyNote;
  engine::Ref<BattleRewardScrollViewItem> _prevSelectedMedal;
  int _userId = 0;  // whose answer is awaited

  COMPONENT(BattleRewardsWindow, WindowBase)
  FIELDS(_list, _emptyNote)
};

}  // namespace GameUI
