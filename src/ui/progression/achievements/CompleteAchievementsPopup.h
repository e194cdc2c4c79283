#pragma once

#include "economy/ShopChestsManager.h"
#include "ui/framework/popups/PopupInfo.h"
#include "ui/progression/achievements/AchievementItemViews.h"
#include "ui/shop/CellList.h"

namespace GameUI {
class WindowBase;
}

namespace GameUI::Popups {

// The achievements whose reward waits. A chest is opened on the spot; after the last reward it closes.
class CompleteAchievementsPopup : public PopupInfo {
 public:
  void Fill();
  void OnCloseBtnClicked() override;

 protected:
  void OnPopupWasDestroyed() override;

 private:
  void OnRewardTaken(QuestsUI::AchievementItemView& view);
  // False when nothing was asked.
  bool OpenChest(Chests::ChestType type);
  void ShowDrops(Chests::ChestType type, const ShopChestsManager::Drops& drops);
  void OnDropsHidden(const std::string& result, const engine::Ref<WindowBase>& next);
  void StepAside(bool aside);
  void MakeRoom();
  void DestroyIfAllTaken();

  CellList _list;
  bool _isAside = false;

  COMPONENT(CompleteAchievementsPopup, PopupInfo)
  FIELDS(_list)
  METHODS(OnCloseBtnClicked)
};

}  // namespace GameUI::Popups
