#pragma once

#include "platform/ads/ADSManager.h"
#include "ui/framework/popups/PopupInfo.h"
#include "ui/progression/battle_results/BattleResultsTabs.h"

namespace GameUI::Popups {

// One kind of reward, and how often the player got it.
struct RewardData {
  GameLogic::Reward::RewardType Type{};
  int Count = 1;

  std::string ToText() const;
};

// Follows a battle that was played to its end: the table, the rewards, and the offer to double them. Every way out
// loads the menu.
class BattleResultsPopup : public PopupInfo {
 public:
  using RewardTypes = std::vector<GameLogic::Reward::RewardType>;
  NAMED_ENUM_IN_CLASS(BattleResultsState, Score = 1, Result = 2, RewardX2 = 3, RewardX2_Total = 4)

  void Fill(const std::shared_ptr<BaseGameMode>& gameMode, const std::shared_ptr<GameScore>& gameScore,
            const std::shared_ptr<RoomSettingsResponse>& roomSettings, BattleTeam localPlayerTeam,
            const RewardTypes& allReceivedRewards);
  void SetViewState(BattleResultsState state);
  void ShowMenuScene();

  void OnClickContinueScoreTab();
  void OnClickContinueResultTab();
  void OnClickOkRewardX2Tab();
  void OnClickCancelRewardX2Tab() { ShowMenuScene(); }
  void OnClickContinueOnReward2XTotalTab() { ShowMenuScene(); }

  // Those given during the battle and those of its end: each kind once, in the order of their first coming.
  static std::vector<RewardData> CollectAllRewards(const RewardTypes& allReceivedRewards, const GameScore& gameScore);
  static void AddReward(std::vector<RewardData>& rewardsList, GameLogic::Reward::RewardType rt);
  // Without what is worth nothing.
  static std::vector<MedalRewardData> PrepareMedalRewardDataList(const std::vector<RewardData>& rewards);

 private:
  static void AskForDoubleReward(engine::Ref<BattleResultsPopup> popup, const std::string& srcType);
  void ShowDoubledTotals();

  engine::Ref<BattleResultsScoresTab> _scoresTab;
  engine::Ref<BattleResultsResultsTab> _resultTab;
  engine::Ref<BattleResultRewardX2Tab> _rewardX2Tab;
  engine::Ref<BattleResultRewardX2Tab_Total> _rewardX2Tab_Total;
  TotalRewardsValues _totalRewardsValues{{}};
  bool _isADSInProgress = false;
  bool _isLeaving = false;

  COMPONENT(BattleResultsPopup, PopupInfo)
  FIELDS(_scoresTab, _resultTab, _rewardX2Tab, _rewardX2Tab_Total)
  METHODS(OnClickContinueScoreTab, OnClickContinueResultTab, OnClickOkRewardX2Tab, OnClickCancelRewardX2Tab,
          OnClickContinueOnReward2XTotalTab)
};

}  // namespace GameUI::Popups
