/*
 * Fills the rows that show an achievement, and asks for the reward when the player presses a row's
 * button. The base Fill sets what all rows share; the derived ones call it first, and then switch
 * the parts that depend on the achievement's state. The manager's answer refills the row, and if
 * the reward was taken, goes on to the handler from InitCallbacks. Fill must come before a press,
 * as it sets the achievement that is asked for.
 */
#include "ui/progression/achievements/AchievementItemViews.h"

#include "economy/Chests.h"
#include "foundation/Utils.h"
#include "profile/LocalUser.h"

using enum Achievement::RewardType;

namespace GameUI::QuestsUI {

REGISTER(AchievementItemView)
REGISTER(AchievementsTabItemView)
REGISTER(CompleteAchievementsItemView)

std::optional<ShopCost::Currency> AchievementItemView::RewardCurrency() const {
  switch (_achievement->RType()) {
    case ACHIEVEMENT_REWARD_VCUR:
      return ShopCost::Currency::VCur;
    case ACHIEVEMENT_REWARD_RCUR:
      return ShopCost::Currency::RCur;
    default:
      return std::nullopt;
  }
}

void AchievementItemView::Fill(const AchievementRef& ach, bool markNewAchivments) {
  _achievement = ach;
  _icon->SetTexture(ach->Ico());
  _nameLocLabel->SetTerm(ach->Name());
  _descLocLabel->SetTerm(ach->Description());
  // The casts keep 3 of 4 at 0.75 instead of 0, and a maximum of 0 is divided by as 1.
  _progressBar->SetValue(static_cast<float>(ach->Value()) / static_cast<float>(std::max(ach->MaxValue(), 1)));
  _progressBarText->SetText(Format("{0}/{1}", std::max(std::min(ach->Value(), ach->MaxValue()), 0), ach->MaxValue()));

  const bool givesChest = ach->RType() == ACHIEVEMENT_REWARD_CHEST_TYPE;
  const auto currency = RewardCurrency();
  _picture.Show({.Sprite = givesChest  ? Chests::BaseChest::GetSpriteName(static_cast<Chests::ChestType>(ach->Reward()))
                           : !currency ? ""
                           : currency == ShopCost::Currency::VCur ? "IconMoneyContracts"
                                                                  : "IconGoldColorContracts"});
  // For a chest the next line hides the -1; a reward of an unknown type shows it, with no sprite
  // beside it.
  _rewardValueLabel->SetText(Vexil::Utils::GetMoneyFormattedStr(currency ? ach->Reward() : -1));
  _rewardValueLabel->Owner().SetActive(!givesChest);
  // Only the player's present level counts as new, not the levels before it.
  _newItem->SetActive(markNewAchivments && ach->UserLvl() == LocalUser::Level());
  _takeRewardBtn->SetIsEnabled(ach->IsDone());
}

void AchievementItemView::OnTakeRewardBtnClicked() {
  // Off until the answer, so that a second press can't ask again.
  _takeRewardBtn->SetIsEnabled(false);
  // By the time of the answer the row may show another one.
  const auto onAnswer = [view = engine::Ref(this), asked = _achievement](bool isTaken) {
    if (view && view->_achievement == asked) {
      // Done after a refusal too, since it sets the button again from IsDone. Being virtual, it
      // also updates the parts of the derived row.
      view->Fill(asked, false);
      if (isTaken && view->_onTaken) {
        view->_onTaken(*view);
      }
    }
  };
  AchievementManager::Instance().GetAchievementReward(_achievement, onAnswer);
}

void AchievementsTabItemView::Fill(const AchievementRef& ach, bool markNewAchivments) {
  AchievementItemView::Fill(ach, markNewAchivments);
  // At level 5, an uncompleted achievement of level 7 is locked and one of level 5 is in process.
  // A completed one is neither, whatever its level.
  const bool isTooEarly = LocalUser::Level() < ach->UserLvl();
  const bool isInProcess = !ach->IsCompleted() && !isTooEarly;
  _lockedStateGo->SetActive(!ach->IsCompleted() && isTooEarly);
  _needLvlParam->Set("LEVEL", std::to_string(ach->UserLvl()));
  _textInProcess->SetActive(isInProcess);
  _takeRewardBtn->Owner().SetActive(ach->IsDone());
  _progressBar->Owner().SetActive(isInProcess || ach->IsDone());
  _takenStateGo->SetActive(ach->IsCompleted() && ach->HasTakenReward());
  for (const engine::Ref<engine::Widget>& widget :
       std::initializer_list<engine::Ref<engine::Widget>>{_picture.Sprite, _descLabel, _rewardValueLabel}) {
    // The full alpha has to be set as well, for the row may have shown a locked achievement
    // before.
    widget->SetAlpha(isTooEarly ? 0.5f : 1);
  }
}

void CompleteAchievementsItemView::Fill(const AchievementRef& ach, bool markNewAchivments) {
  AchievementItemView::Fill(ach, markNewAchivments);
  _contractBackground->SetSpriteName(ach->IsCompleted() ? "BgQuestsActive" : "BgQuestsInactive");
  _takeRewardBtn->Owner().SetActive(ach->IsCompleted());
  _textInProcess->SetActive(!ach->IsCompleted());
}

}  // namespace GameUI::QuestsUI
