/*
 * Shows the medals won through achievements as a list of tiles, at once for the local player and
 * in two steps for another. FillLocalUser picks from the achievement manager, while FillUser
 * empties the list, asks the server and leaves it to OnUserMedalsLoaded to fill it from the ids in
 * the answer. _userId ties the two steps together, as an answer counts only if its tag matches it.
 * A tile passes its tap back to the window, which moves the selection, and serves the hover as the
 * source of its medal.
 */
#include "ui/progression/medals/BattleRewardsWindow.h"

#include "data/json/JSONHelper.h"
#include "data/json/Response.h"
#include "foundation/Listening.h"
#include "network/web/Ajax.h"
#include "network/web/WebUrls.h"
#include "ui/framework/windows/UIUtils.h"
#include "ui/progression/medals/MedalInfoHover.h"

using engine::Ref;

namespace GameUI {

// The tile of one achievement.
class BattleRewardScrollViewItem : public engine::Component, public MedalHoverSource {
 public:
  // Must come before the first tap: OnItemClicked calls the handler unchecked, and an empty
  // std::function throws.
  void InitCallbacks(std::function<void(BattleRewardScrollViewItem&)> handler) {
    _onItemClickedHandler = std::move(handler);
  }

  void Fill(const std::shared_ptr<Achievement>& ach, bool isLocalUser) {
    _achievement = ach;
    _isLocalReward = isLocalUser;
    // HoverMedal looks up the reward of _achievement, so that has to be set by now.
    const std::shared_ptr<Medal> medal = HoverMedal();
    // A missing medal is logged and costs only the fog's colour; the rest of the tile is filled
    // all the same.
    if (medal == nullptr) {
      engine::Log::Error(Format("[BattleRewardScrollViewItem.Fill] Can't find medal for achievement {0}:{1}.",
                                ach->ID(), ach->CodeID()));
    } else {
      _fogSprite->SetColour(UIUtils::GetBattleRewardsRarityColorForFog(medal->RarityType()));
    }
    // Another player's tiles are not drawn as locked, whatever state the achievement itself is in.
    const bool isLocked = isLocalUser && !ach->IsCompleted();
    _nameLocLabel->SetTerm(ach->Name());
    _rankLabel->SetText(UIUtils::ToRoman(ach->Grade()));
    _achTex->SetTexture(ach->Ico());
    _achTex->SetAlpha(isLocked ? _lockedAchTexAlpha : 1);
    _lockedState->SetActive(isLocked);
    // A value of 3 out of 4 gives 0.75. The floor of 1 keeps a target of 0 from dividing by zero,
    // and the casts keep the fraction.
    _progressBar->SetValue(static_cast<float>(ach->Value()) / static_cast<float>(std::max(ach->MaxValue(), 1)));
    _progressBar->Owner().SetActive(isLocalUser);
  }

  void SetSelectedState(bool selected) {
    _container->SetLocalScale(engine::Vec3(1, 1, 1) * (selected ? _selectedScale : 1));
    _selectedState->SetActive(selected);
  }

  void OnItemClicked() {
    _achievement->SetInspectedByUser(true);
    _onItemClickedHandler(*this);
  }

  std::shared_ptr<Medal> HoverMedal() const override {
    return MedalsList::Instance().GetMedal(_achievement->Reward(), MedalSlotNumber::None);
  }
  bool IsLocalReward() const override { return _isLocalReward; }

 private:
  Ref<engine::Object> _container;
  Ref<engine::TextureWidget> _achTex;
  Ref<engine::LocalisedLabel> _nameLocLabel;
  Ref<engine::Label> _rankLabel;
  Ref<engine::Object> _lockedState;
  Ref<engine::SpriteWidget> _fogSprite;
  float _lockedAchTexAlpha = 0.2f;
  Ref<engine::Object> _selectedState;
  float _selectedScale = 1.1f;
  Ref<engine::Slider> _progressBar;
  std::shared_ptr<Achievement> _achievement;
  bool _isLocalReward = false;
  std::function<void(BattleRewardScrollViewItem&)> _onItemClickedHandler;

  COMPONENT(BattleRewardScrollViewItem, engine::Component)
  FIELDS(_container, _achTex, _nameLocLabel, _rankLabel, _lockedState, _fogSprite, _lockedAchTexAlpha, _selectedState,
         _selectedScale, _progressBar)
  METHODS(OnItemClicked)
};

REGISTER(BattleRewardScrollViewItem)
REGISTER(BattleRewardsWindow)

void BattleRewardsWindow::OnEnabled() {
  WindowBase::OnEnabled();
  _list.Rewind();
}

// Relies on the grades of a family coming in rising order. With 1 and 2 completed and 3 and 4 not,
// the loop adds 1, 2 and 3 and stops; a family completed throughout is shown whole.
void BattleRewardsWindow::FillLocalUser() {
  // An answer still on its way for another player is dropped by this, as its tag differs from 0.
  _userId = 0;
  AchievementManager::List shown;
  for (const auto& [family, grades] : AchievementManager::Instance().MedalsActiveAchievementsByLevels()) {
    for (const auto& ach : grades) {
      shown.push_back(ach);
      if (!ach->IsCompleted()) {
        break;
      }
    }
  }
  Fill(shown, true);
}

void BattleRewardsWindow::FillUser(int userId) {
  _userId = userId;
  // Takes away the previous player's medals. It hides the note as well, so that waiting doesn't
  // look like having no medals.
  Fill({}, false);
  // HideHover starts a routine, so only a running controller is asked. One that is still off hides
  // the hover in its own OnEnabled.
  if (const Ref<MedalInfoHoverController> hovers = Get<MedalInfoHoverController>(); hovers->ActiveAndEnabled()) {
    hovers->HideHover(nullptr);
  }
  const AjaxRequestPtr request = Ajax::GetRequest(Format("{0}{1}", WebUrls::GET_USER_MEDALS(), userId), userId);
  // The same question may be open since before a battle.
  SetListening(true, Ajax::Request(request)->OnComplete, this, &BattleRewardsWindow::OnUserMedalsLoaded);
}

void BattleRewardsWindow::OnUserMedalsLoaded(const std::string& result, AjaxRequest& request) {
  // If player 7 was opened and then player 9, the answer for 7 comes with tag 7 against a _userId
  // of 9 and is ignored.
  if (request.Tag<int>() != _userId) {
    return;
  }
  const auto answer = JSONHelper::ReadAnswer<GameLogic::JSON::JSON_UserMedals>(result);
  // No list at all is an error and leaves the window empty without a note; an empty list is a
  // valid answer and brings the note up.
  if (!answer.d) {
    return engine::Log::Error("User Medals is null!");
  }
  const auto& known = AchievementManager::Instance().BaseAchievementsList();
  AchievementManager::List owned;
  for (const int id : *answer.d) {
    const auto found = known.find(id);
    // Ids that the manager doesn't know are passed over, and so are achievements that reward
    // something other than a medal.
    if (found != known.end() && found->second->RType() == Achievement::RewardType::ACHIEVEMENT_REWARD_MEDAL) {
      owned.push_back(found->second);
    }
  }
  Fill(owned, false);
  // Has to follow Fill, which hides the note itself.
  _emptyNote->SetActive(owned.empty());
}

void BattleRewardsWindow::Fill(const AchievementManager::List& achievements, bool isLocalUser) {
  _list.Fill<BattleRewardScrollViewItem>(achievements, [&](BattleRewardScrollViewItem& tile, const auto& ach) {
    tile.InitCallbacks(std::bind_front(&BattleRewardsWindow::OnMedalItemClicked, this));
    tile.Fill(ach, isLocalUser);
    tile.SetSelectedState(false);
  });
  _list.Rewind();
  _emptyNote->SetActive(false);
}

void BattleRewardsWindow::OnMedalItemClicked(BattleRewardScrollViewItem& clicked) {
  // A second tap on the selected tile switches it off and on again, so it stays selected.
  if (_prevSelectedMedal) {
    _prevSelectedMedal->SetSelectedState(false);
  }
  _prevSelectedMedal = clicked;
  clicked.SetSelectedState(true);
}

}  // namespace GameUI
