#pragma once

#include "engine/ui/LocalisedLabel.h"
#include "ui/framework/popups/PopupInfo.h"
#include "ui/progression/RewardLook.h"

namespace GameUI::Popups {

// Invites a player who has just become able to take part in the season.
class SeasonLevelUpPopup : public PopupInfo {
 public:
  // Closes it when there is no season.
  void Fill();
  void OnReviewBtnClicked();
  void OnCloseBtnClicked() override { Destroy(); }

 private:
  engine::Ref<engine::LocalisedLabel> _seasonNameLoc;
  engine::Ref<engine::TextureWidget> _seasonTex;

  COMPONENT(SeasonLevelUpPopup, PopupInfo)
  FIELDS(_seasonNameLoc, _seasonTex)
  METHODS(OnReviewBtnClicked, OnCloseBtnClicked)
};

// What a step of a season, or a day, has just given. Not for chests.
class SeasonPassRewardPopup : public PopupInfo {
 public:
  void Fill(const RewardLook::SeasonReward& item);
  void OnContinueBtnClicked() { Destroy(); }

 private:
  // A type without a text, and an empty value, have no line.
  void FillView(const RewardLook& look, const std::string& nameTerm, const std::string& typeTerm,
                const std::string& value);

  engine::Ref<engine::SpriteWidget> _backgroundSprite;
  RewardPicture _picture;
  engine::Ref<engine::LocalisedLabel> _itemNameLoc;
  engine::Ref<engine::LocalisedLabel> _itemTypeLoc;
  engine::Ref<engine::Label> _itemValueLabel;

  COMPONENT(SeasonPassRewardPopup, PopupInfo)
  FIELDS(_backgroundSprite, _picture, _itemNameLoc, _itemTypeLoc, _itemValueLabel)
  METHODS(OnContinueBtnClicked)
};

}  // namespace GameUI::Popups
