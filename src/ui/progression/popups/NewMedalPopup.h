#pragma once

#include <deque>

#include "engine/ui/Button.h"
#include "engine/ui/LocalisedLabel.h"
#include "progression/AchievementManager.h"
#include "ui/framework/popups/PopupInfo.h"
#include "ui/progression/MedalTexture.h"

namespace GameUI::Popups {

// Shows earned medals one after the other, and takes each from the server.
class NewMedalPopup : public PopupInfo {
 public:
  void Init(const AchievementManager::List& list);
  void OnContinueBtnClicked();

 private:
  // The first of the queue; closes when there is none.
  void Fill();

  engine::Ref<engine::TextureWidget> _achTex;
  engine::Ref<engine::LocalisedLabel> _achNameLocLabel;
  engine::Ref<engine::Label> _achRankLabel;
  engine::Ref<MedalTexture> _medalTex;
  engine::Ref<engine::Button> _continueBtn;
  std::deque<AchievementManager::AchievementRef> _queue;

  COMPONENT(NewMedalPopup, PopupInfo)
  FIELDS(_achTex, _achNameLocLabel, _achRankLabel, _medalTex, _continueBtn)
  METHODS(OnContinueBtnClicked)
};

}  // namespace GameUI::Popups
