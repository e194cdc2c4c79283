#pragma once

#include <deque>

#include "engine/ui/LocalisedLabel.h"
#include "progression/AchievementManager.h"
#include "ui/progression/MedalTexture.h"
#include "ui/progression/popups/RewardRequestPopup.h"

namespace GameUI::Popups {

// Shows earned medals one after the other, and takes each from the server.
class NewMedalPopup : public RewardRequestPopup {
 public:
  void Init(const AchievementManager::List& list);
  void OnContinueBtnClicked();

 protected:
  void GoOnWithoutAnswer() override { ShowNext(); }

 private:
  // The first of the queue; closes when there is none.
  void Fill();
  void ShowNext();

  engine::Ref<engine::TextureWidget> _achTex;
  engine::Ref<engine::LocalisedLabel> _achNameLocLabel;
  engine::Ref<engine::Label> _achRankLabel;
  engine::Ref<MedalTexture> _medalTex;
  engine::Ref<engine::Button> _continueBtn;
  std::deque<AchievementManager::AchievementRef> _queue;

  COMPONENT(NewMedalPopup, RewardRequestPopup)
  FIELDS(_achTex, _achNameLocLabel, _achRankLabel, _medalTex, _continueBtn)
  METHODS(OnContinueBtnClicked)
};

}  // namespace GameUI::Popups
