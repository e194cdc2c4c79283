#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Slider.h"
#include "progression/AchievementManager.h"
#include "ui/progression/RewardLook.h"

namespace GameUI::QuestsUI {

// A row for an achievement whose reward is money or a chest.
class AchievementItemView : public engine::Component {
 public:
  using AchievementRef = AchievementManager::AchievementRef;

  // The handler hears of a reward that the player has got.
  void InitCallbacks(std::function<void(AchievementItemView&)> onTaken) { _onTaken = std::move(onTaken); }
  virtual void Fill(const AchievementRef& ach, bool markNewAchivments);
  const AchievementRef& AchievementModel() const { return _achievement; }
  // Of its reward; none for a chest.
  std::optional<ShopCost::Currency> RewardCurrency() const;
  void OnTakeRewardBtnClicked();

 protected:
  engine::Ref<engine::Label> _descLabel;
  engine::Ref<engine::Slider> _progressBar;
  engine::Ref<engine::Button> _takeRewardBtn;
  engine::Ref<engine::Label> _rewardValueLabel;
  RewardPicture _picture;
  engine::Ref<engine::Object> _textInProcess;

 private:
  engine::Ref<engine::LocalisedLabel> _nameLocLabel;
  engine::Ref<engine::LocalisedLabel> _descLocLabel;
  engine::Ref<engine::TextureWidget> _icon;
  engine::Ref<engine::Label> _progressBarText;
  engine::Ref<engine::Object> _newItem;
  AchievementRef _achievement;
  std::function<void(AchievementItemView&)> _onTaken;

  COMPONENT(AchievementItemView, engine::Component)
  FIELDS(_descLabel, _progressBar, _takeRewardBtn, _rewardValueLabel, _picture, _textInProcess, _nameLocLabel,
         _descLocLabel, _icon, _progressBarText, _newItem)
  METHODS(OnTakeRewardBtnClicked)
};

// In the window, which also lists those that are locked or taken.
class AchievementsTabItemView : public AchievementItemView {
 public:
  void Fill(const AchievementRef& ach, bool markNewAchivments) override;

 private:
  engine::Ref<engine::Object> _takenStateGo;
  engine::Ref<engine::Object> _lockedStateGo;
  engine::Ref<engine::LocalisedParams> _needLvlParam;

  COMPONENT(AchievementsTabItemView, AchievementItemView)
  FIELDS(_takenStateGo, _lockedStateGo, _needLvlParam)
};

// In the popup.
class CompleteAchievementsItemView : public AchievementItemView {
 public:
  void Fill(const AchievementRef& ach, bool markNewAchivments) override;

 private:
  engine::Ref<engine::SpriteWidget> _contractBackground;

  COMPONENT(CompleteAchievementsItemView, AchievementItemView)
  FIELDS(_contractBackground)
};

}  // namespace GameUI::QuestsUI
