/*
 * Shows the daily reward season as a calendar and lets the player take today's reward.
 * DailyRewardPopup::Fill draws a cell for each reward and keeps today's in _todayReward if it can
 * be taken, which decides whether the button for taking it or the one to the lobby is shown. A
 * successful answer closes the popup with that reward as its result.
 */
#include "ui/progression/seasons/DailyRewardPopup.h"

#include "engine/localisation/Localisation.h"

using Seasons::SeasonsManager;

namespace GameUI::Popups {

REGISTER(DailyRewardItem)
REGISTER(DailyRewardPopup)

void DailyRewardItem::Fill(int day, const RewardLook::SeasonReward& item) {
  using enum RewardLook::SeasonReward::RewardItemType;
  constexpr int WEEK = 7;
  RewardLook look = RewardLook::Of(item);
  // The calendar has plates of its own: the credits get the golden one.
  if (item.RewardType == VCUR) {
    look.Rarity = ItemRarityType::Legendary;
  } else if (item.RewardType == RCUR || item.RewardType == CHEST || look.Rarity == ItemRarityType::Supreme) {
    look.Rarity = ItemRarityType::Common;
  }
  _dayLabel->SetText(
      engine::ReplaceAll(engine::Localisation::Translate("Seasons/txtDay"), "{[DAY]}", std::to_string(day)));
  // Comes before the label is replaced below, so the picture is given the label that
  // RewardLook::Of made.
  _picture.Show(look);
  // Items go by their translated name. Boosters, and rewards without an item, keep the label they
  // have.
  if (const std::shared_ptr<JexItem> thing = RewardLook::ItemOf(item); thing && item.RewardType != BOOSTER) {
    look.Label = engine::Localisation::Translate(thing->Name());
  }
  _rewardLabel->SetText(look.Label);
  _rewardNameBackground->SetSpriteName(look.NameBackground());
  // Marks every seventh step, such as 7 and 14, unless it gives a chest.
  _day7ItemRewardBG->SetActive(item.StepIndex % WEEK == 0 && item.RewardType != CHEST);
}

void DailyRewardItem::SetState(bool isOpened, bool isSelected) {
  RewardLook::LightName(*_rewardNameBackground, *_rewardLabel, isSelected);
  _selectedState->SetActive(isSelected);
  _closedState->SetActive(!isOpened);
  _alphaContainer->SetAlpha(isOpened ? _openedAlpha : _closedAlpha);
  _dayLabel->SetColour(isOpened ? _dayNameColorOpened : _dayNameColorClosed);
}

void DailyRewardPopup::Fill(const std::shared_ptr<::Seasons::UserSeason>& s) {
  if (s->ID() != SeasonsManager::DAILY_REWARD_SEASON_ID) {
    engine::Log::Error(Format("ERROR! [DailyRewardPopup.Fill] This is not daily reward season. ID={0}, must be {1}",
                              s->ID(), SeasonsManager::DAILY_REWARD_SEASON_ID));
    return Destroy();
  }
  _s = s;
  // A reward left from an earlier Fill must not bring up the button for taking it.
  _todayReward.reset();
  int day = 0;
  _days.Fill<DailyRewardItem>(s->Data()->RewardItems(), [&](DailyRewardItem& cell, const auto& item) {
    cell.Fill(++day, item);
    // At step 3 with the reward still to be taken, days 1 and 2 are closed, day 3 is today's, and
    // day 4 onwards is open but not current. Once it is taken, day 3 is closed too.
    if (day == s->StepNum() && s->CanTakeReward()) {
      _todayReward = item;
      cell.SetOpened(true);
    } else {
      day > s->StepNum() ? cell.SetOpened(false) : cell.SetClosed();
    }
  });
  _days.Reposition();
  ShowButton(_todayReward.has_value());
}

void DailyRewardPopup::ShowButton(bool takesReward) {
  _takeRewardBtn->Owner().SetActive(takesReward);
  _toLobbyBtn->Owner().SetActive(!takesReward);
}

void DailyRewardPopup::OnTakeRewardBtnClicked() {
  AwaitAnswer(_takeRewardBtn);
  const bool isSent =
      SeasonsManager::Instance().TakeDailyBonusStepReward(_s, [popup = engine::Ref(this)](bool isTaken) {
        if (popup) {
          // The button for taking is offered when _todayReward has a value, which is read here.
          isTaken ? popup->Destroy(DAYLI_REWARD_TAKEN, *popup->_todayReward) : popup->Destroy();
        }
      });
  if (!isSent) {
    // No request went out, so the player gets the lobby button instead of waiting for an answer.
    ShowButton(false);
  }
}

}  // namespace GameUI::Popups
