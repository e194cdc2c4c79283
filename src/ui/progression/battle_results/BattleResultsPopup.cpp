/*
 * Drives the steps after a battle and prepares what they show. Fill merges two reward lists into
 * counted kinds, prices them through the rewards config and hands rows and totals to the tabs
 * while Score is in view. The click handlers then move on to Result, RewardX2 and RewardX2_Total,
 * or leave early through ShowMenuScene. _totalRewardsValues lasts between the steps: it decides
 * whether Result is shown at all and later feeds the doubled totals, so Fill has to come before
 * the handlers.
 */
#include "ui/progression/battle_results/BattleResultsPopup.h"

#include "battle/core/modes/BaseGameMode.h"
#include "battle/core/score/GameScore.h"
#include "boot/CustomSceneManager.h"
#include "data/config/BattleServerConfigsController.h"
#include "data/config/Configuration.h"
#include "data/json/JSONHelper.h"
#include "data/json/Response.h"
#include "engine/core/Log.h"
#include "engine/text/Encoding.h"
#include "engine/text/Format.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/web/WebUrls.h"
#include "profile/LocalUser.h"
#include "progression/RewardRequest.h"
#include "ui/framework/popups/PopupManager.h"

using engine::Log;
using GameLogic::Config::BattleServerConfigsController;
using GameLogic::Reward::RewardType;
using Vexil::ADS::ADSType;
using Vexil::ADS::ShowResult;

namespace GameUI::Popups {

REGISTER(BattleResultsPopup)

std::string RewardData::ToText() const {
  return Format("{0}=>{1}", Type, Count);
}

void BattleResultsPopup::Fill(const std::shared_ptr<BaseGameMode>& gameMode,
                              const std::shared_ptr<GameScore>& gameScore,
                              const std::shared_ptr<RoomSettingsResponse>& roomSettings, BattleTeam localPlayerTeam,
                              const RewardTypes& allReceivedRewards) {
  SetViewState(BattleResultsState::Score);
  _scoresTab->Fill(gameScore, gameMode, roomSettings, localPlayerTeam);
  const std::vector<MedalRewardData> rows =
      PrepareMedalRewardDataList(CollectAllRewards(allReceivedRewards, *gameScore));
  const TotalRewardsValues& totals = _totalRewardsValues = TotalRewardsValues(rows);
  // The KoefPremium entry holds factors for premium, not a reward of its own. The tab accepts null
  // for it and then shows no amounts.
  _resultTab->Fill(gameScore, gameMode->GameModeType(), rows, totals,
                   BattleServerConfigsController::RewardsConfig().GetReward(RewardType::KoefPremium));
  _rewardX2Tab->Fill(totals.TotalExp, totals.TotalVCur, totals.TotalRCur, totals.TotalPCur, totals.EarnedSCur());
}

std::vector<RewardData> BattleResultsPopup::CollectAllRewards(const RewardTypes& allReceivedRewards,
                                                              const GameScore& gameScore) {
  std::vector<RewardData> rewards;
  for (const RewardType type : allReceivedRewards) {
    AddReward(rewards, type);
  }
  // A player without an entry in the score, or with an entry that has no reward list, keeps just
  // the rewards given during the battle.
  if (const PlayerBattleResultsData* results = gameScore.GetBattleResultsData(LocalUser::UserID())) {
    for (const RewardType type : results->Rewards.value_or(RewardTypes())) {
      AddReward(rewards, type);
    }
  }
  return rewards;
}

void BattleResultsPopup::AddReward(std::vector<RewardData>& rewardsList, RewardType rt) {
  // A linear search keeps the order of first coming, which a map would lose. With A, B and then A
  // again, the list ends as A with 2 and B with 1.
  if (const auto known = std::ranges::find(rewardsList, rt, &RewardData::Type); known != rewardsList.end()) {
    ++known->Count;
  } else {
    rewardsList.push_back({rt});
  }
}

std::vector<MedalRewardData> BattleResultsPopup::PrepareMedalRewardDataList(const std::vector<RewardData>& rewards) {
  std::vector<MedalRewardData> rows;
  for (const auto& [type, count] : rewards) {
    const auto* worth = BattleServerConfigsController::RewardsConfig().GetReward(type);
    // A kind that the config doesn't know, or has not enabled, is dropped here and so counts
    // neither in the rows nor in the totals.
    if (worth != nullptr && worth->Enable()) {
      // PVPCur of the config becomes PCur of the row. The values are for one reward; the row
      // multiplies them by the count itself.
      rows.emplace_back(type, worth->VCur, worth->RCur, worth->PVPCur, worth->SCur, worth->Exp, count);
    }
  }
  return rows;
}

void BattleResultsPopup::SetViewState(BattleResultsState state) {
  _scoresTab->Owner().SetActive(state == BattleResultsState::Score);
  _resultTab->Owner().SetActive(state == BattleResultsState::Result);
  _rewardX2Tab->Owner().SetActive(state == BattleResultsState::RewardX2);
  _rewardX2Tab_Total->Owner().SetActive(state == BattleResultsState::RewardX2_Total);
}

void BattleResultsPopup::ShowMenuScene() {
  // Clicks, the advert's callback and the web answer can each end up here. The exchange lets the
  // first call through and turns later ones into no-ops, so the scene is loaded once.
  if (!std::exchange(_isLeaving, true)) {
    PopupManager::Instance()->ShowPopup(PopupType::WaitingPopup, PopupPriority::Critical, false);
    CustomSceneManager::Instance().LoadScene(SceneNames::Menu);
  }
}

void BattleResultsPopup::OnClickContinueScoreTab() {
  // With all totals at zero there is nothing to list or to double, so both the result tab and the
  // offer are skipped.
  if (_totalRewardsValues.IsEmpty()) {
    ShowMenuScene();
  } else {
    SetViewState(BattleResultsState::Result);
  }
}

void BattleResultsPopup::OnClickContinueResultTab() {
  // Kept in a local so that the condition and the log line below report the same answer.
  const bool haveAds = ADSManager::HaveAds(ADSType::BattleRewardX2);
  if (Configuration::AdsRewardX2Enable() && !LocalUser::HavePremium() && haveAds) {
    SetViewState(BattleResultsState::RewardX2);
    return;
  }
  Log::Info(
      Format("[BattleResultsPopup.OnClickContinueResultTab] Can't show ads. AdsRewardX2Enable={0}, HavePremium={1}, "
             "HaveAds(BattleRewardX2)={2}",
             Configuration::AdsRewardX2Enable(), LocalUser::HavePremium(), haveAds));
  ShowMenuScene();
}

void BattleResultsPopup::OnClickOkRewardX2Tab() {
  // Nothing clears this flag again, so one popup asks for one advert at most, however often the
  // button is clicked.
  if (std::exchange(_isADSInProgress, true)) {
    Log::Info("[BattleResultsPopup.OnClickOkRewardX2Tab] ADS is already in progress!");
    return;
  }
  // The advert may outlast the popup, so the callback holds a Ref and tests it before use. Only
  // Finished leads to the reward; other results just leave.
  const auto onShown = [popup = engine::Ref<BattleResultsPopup>(this)](ShowResult result, const std::string& srcType) {
    if (result == ShowResult::Finished) {
      AskForDoubleReward(popup, srcType);
    } else if (popup) {
      popup->ShowMenuScene();
    }
  };
  if (!ADSManager::Show(ADSType::BattleRewardX2, onShown)) {
    Log::Info("[BattleResultsPopup.OnClickOkRewardX2Tab] Cannot show ads");
    ShowMenuScene();
  }
}

// The player gets it also when he has gone on to the menu meanwhile.
void BattleResultsPopup::AskForDoubleReward(engine::Ref<BattleResultsPopup> popup, const std::string& srcType) {
  // The encoding keeps a character such as an ampersand in srcType from being read as the start of
  // another query parameter.
  const std::string url = Format("{0}&ads={1}", WebUrls::ADS_BATLLE_X2(), engine::PercentEncode(srcType));
  RewardRequest::Send(url, [popup](const std::string& text, const auto*) {
    const auto answer = JSONHelper::ReadAnswer<GameLogic::JSON::JSON_SendToGMRequest>(text);
    // The web answer carries the request that is passed on to the realtime server. This happens
    // before the popup is looked at, so it doesn't depend on it.
    if (answer.result) {
      ConnectionManager::GMNetworkManager().BattleRewardX2(answer.gmreq);
    }
    if (popup) {
      answer.result ? popup->ShowDoubledTotals() : popup->ShowMenuScene();
    }
  });
}

void BattleResultsPopup::ShowDoubledTotals() {
  const TotalRewardsValues& totals = _totalRewardsValues;
  SetViewState(BattleResultsState::RewardX2_Total);
  // The undoubled totals go in with the factor 2, because the tab shows both: 150 experience
  // appears as +300 beside a struck 150.
  _rewardX2Tab_Total->Fill(totals.TotalExp, totals.TotalVCur, totals.TotalRCur, totals.TotalPCur, totals.TotalSCur, 2);
}

}  // namespace GameUI::Popups
