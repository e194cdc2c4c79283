/*
 * A window with two tabs that share one list; it opens on the current tab each time it is enabled.
 * Each tab sorts its achievements and passes them to ShowTab, which chooses between the list and
 * the empty state, fills the rows and marks them as inspected. If some are new, Reveal may scroll
 * to them a frame later. A reward taken in a row comes back through ShowReward.
 */
#include "profile/LocalUser.h"
#include "ui/framework/windows/WindowBase.h"
#include "ui/progression/RewardPopup.h"
#include "ui/progression/SelectableTab.h"
#include "ui/progression/achievements/AchievementItemViews.h"
#include "ui/shop/CellList.h"

using engine::Ref;

namespace GameUI {

using QuestsUI::AchievementItemView;

// The achievements without a medal: those still to earn or to take, and those behind the player.
class AchievementsWindow : public WindowBase {
 public:
  void OnCurrentTabClicked() {
    // This is a copy, so sorting it leaves the manager's list in its order; the other tab sorts
    // the manager's own list.
    AchievementManager::List list = AchievementManager::Instance().SimpleActiveAchievements();
    // False sorts before true, so a completed one of level 9 stands above an uncompleted one of
    // level 2. Those equal in both keep the manager's order.
    std::ranges::stable_sort(list, {}, [](const auto& ach) { return std::pair(!ach->IsCompleted(), ach->UserLvl()); });
    ShowTab(true, "Gui/txtCompletedAllContracts", list);
  }

  void OnCompleteTabClicked() {
    AchievementManager::List& list = AchievementManager::Instance().CompleteSimpleAchievements();
    std::ranges::sort(list, {}, &Achievement::CodeID);
    ShowTab(false, "Gui/txtNoCompletedContracts", list);
  }

 protected:
  void OnEnabled() override {
    WindowBase::OnEnabled();
    OnCurrentTabClicked();
  }

 private:
  void ShowTab(bool isCurrent, const char* emptyTerm, const AchievementManager::List& list) {
    _currentTabBtn.SetSelectedState(isCurrent);
    _completeTabBtn.SetSelectedState(!isCurrent);
    _emptyStateLoc->SetTerm(emptyTerm);
    _emptyState->SetActive(list.empty());
    _notEmptyState->SetActive(!list.empty());
    if (list.empty()) {
      // Returning here also leaves the new ones uninspected, as none has been shown.
      return;
    }
    // Kept from before the news is marked as inspected, because the rows are filled after that and
    // still need it.
    const bool marksNew = AchievementManager::Instance().GetNewSimpleAchievementsCount() > 0;
    if (marksNew) {
      AchievementManager::Instance().SetInspectedNewSimpleAchievments();
    }
    Ref<engine::Object> firstNew;
    Ref<engine::Object> lastNew;
    _list.Fill<QuestsUI::AchievementsTabItemView>(list, [&](AchievementItemView& view, const auto& ach) {
      view.InitCallbacks(&ShowReward);
      view.Fill(ach, marksNew);
      ach->SetInspectedByUser(true);
      if (marksNew && ach->UserLvl() == LocalUser::Level()) {
        // The first match stays in firstNew, while lastNew moves on to the latest one.
        firstNew = firstNew ? firstNew : view.Owner();
        lastNew = view.Owner();
      }
    });
    _list.Rewind();
    // They stand below those of earlier levels, and nobody would see what the lobby has announced.
    if (lastNew && !list.front()->IsCompleted()) {
      // Not done when a completed one heads the list: the view then stays at the top, where it
      // stands.
      StartRoutine(Reveal(firstNew, lastNew));
    }
  }

  engine::Routine Reveal(Ref<engine::Object> first, Ref<engine::Object> last) {
    co_await engine::NextFrame();  // by then the list has its room
    // A change of tab during the wait may have taken the rows away. If the first new row is
    // already in view, the list isn't moved.
    if (first && last && !_list.View->Panel()->Shows(first->Position())) {
      _list.View->Reveal(last);
    }
  }

  // A chest waits in the inventory.
  static void ShowReward(AchievementItemView& view) {
    const Achievement& ach = *view.AchievementModel();
    if (const auto currency = view.RewardCurrency()) {
      Popups::RewardPopup::ShowInMenu(ach.Reward(), *currency);
    } else if (ach.RType() != Achievement::RewardType::ACHIEVEMENT_REWARD_CHEST_TYPE) {
      engine::Log::Error(
          Format("[AchievementsTab.OnGetAchievementRewardBtnClicked(...)] Unknown reward type={0}", ach.RType()));
    }
  }

  CellList _list;
  Ref<engine::Object> _emptyState;
  Ref<engine::Object> _notEmptyState;
  Ref<engine::LocalisedLabel> _emptyStateLoc;
  SelectableTab _currentTabBtn;
  SelectableTab _completeTabBtn;

  COMPONENT(AchievementsWindow, WindowBase)
  FIELDS(_list, _emptyState, _notEmptyState, _emptyStateLoc, _currentTabBtn, _completeTabBtn)
  METHODS(OnCurrentTabClicked, OnCompleteTabClicked)
};

REGISTER(AchievementsWindow)

}  // namespace GameUI
