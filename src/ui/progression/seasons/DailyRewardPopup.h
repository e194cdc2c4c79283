/*
 * Holds the daily reward calendar popup and the cell for one of its days. A cell has two flags,
 * opened and selected, and its public setters give only three of the four combinations, so a
 * closed day can't be marked as selected from outside. The popup keeps the season it was filled
 * with and today's reward, which may be absent, and switches its buttons through ShowButton.
 */
#pragma once

#include "engine/ui/LocalisedLabel.h"
#include "progression/UserSeason.h"
#include "ui/progression/RewardLook.h"
#include "ui/progression/popups/RewardRequestPopup.h"
#include "ui/shop/CellList.h"

namespace GameUI::Popups {

// One day of the calendar. Closed is a day that was taken.
class DailyRewardItem : public engine::Component {
 public:
  void Fill(int day, const RewardLook::SeasonReward& item);
  void SetOpened(bool isSelected) { SetState(true, isSelected); }
  void SetClosed() { SetState(false, false); }

 private:
  void SetState(bool isOpened, bool isSelected);

  engine::Ref<engine::Label> _dayLabel;
  engine::Ref<engine::Label> _rewardLabel;
  engine::Ref<engine::SpriteWidget> _rewardNameBackground;
  RewardPicture _picture;
  engine::Ref<engine::Object> _selectedState;
  engine::Ref<engine::Object> _closedState;
  engine::Ref<engine::Object> _day7ItemRewardBG;
  engine::Ref<engine::Widget> _alphaContainer;
  engine::Colour _dayNameColorClosed = engine::Colour::FromBytes(0x7A, 0xD1, 0x26);
  engine::Colour _dayNameColorOpened = engine::Colour::FromBytes(0xA9, 0xDA, 0xF9);
  float _openedAlpha = 1;
  float _closedAlpha = 0.3f;

  COMPONENT(DailyRewardItem, engine::Component)
  FIELDS(_dayLabel, _rewardLabel, _rewardNameBackground, _picture, _selectedState, _closedState, _day7ItemRewardBG,
         _alphaContainer, _dayNameColorClosed, _dayNameColorOpened, _openedAlpha, _closedAlpha)
};

// The calendar of daily rewards. When today's was taken, it closes with that reward as its data.
class DailyRewardPopup : public RewardRequestPopup {
 public:
  // The spelling is part of the value, so code that compares the popup's data should use this
  // constant.
  static constexpr const char* DAYLI_REWARD_TAKEN = "DayliRewardTaken";

  void Fill(const std::shared_ptr<::Seasons::UserSeason>& s);
  void OnTakeRewardBtnClicked();
  void OnToLobbyBtnClicked() { Destroy(); }

 protected:
  // Without an answer the popup stays open, as nothing here destroys it, and only the buttons
  // change.
  void GoOnWithoutAnswer() override { ShowButton(false); }

 private:
  void ShowButton(bool takesReward);

  CellList _days;
  engine::Ref<engine::Button> _toLobbyBtn;
  engine::Ref<engine::Button> _takeRewardBtn;
  std::shared_ptr<::Seasons::UserSeason> _s;
  // Empty when there is no reward for today, so test it before reading the value.
  std::optional<RewardLook::SeasonReward> _todayReward;

  COMPONENT(DailyRewardPopup, RewardRequestPopup)
  FIELDS(_days, _toLobbyBtn, _takeRewardBtn)
  METHODS(OnTakeRewardBtnClicked, OnToLobbyBtnClicked)
};

}  // namespace GameUI::Popups
