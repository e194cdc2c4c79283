#pragma once

#include "battle/core/BattleFwd.h"
#include "battle/hud/popups/BattleScoresPopup.h"

namespace GameUI::Popups {

// What a dead player has while he waits: the score, arrows to watch others, the menu, and his side in a bomb battle.
class SpectatorPopup : public BattleScoresPopup {
 public:
  virtual void Init(BattleManager& battle);

  void OnLeftBtnClicked();
  void OnRightBtnClicked();
  void OnMenuBtnClicked();

 protected:
  void Refill() override;
  void OnDisabled() override;

 private:
  void FillTeamPanel() const;
  void UpdateArrows() const;
  void LookAwayFrom(const BattlePlayerRef& player) const;

  engine::Ref<engine::Button> _leftArrowBtn;
  engine::Ref<engine::Button> _rightArrowBtn;
  engine::Vec3 _smallMessagesTableLocalPos{24, -76, 0};  // below the menu button
  engine::Ref<engine::Object> _teamPanel;
  engine::Ref<engine::SpriteWidget> _teamSprite;
  engine::Ref<engine::LocalisedLabel> _teamNameLocLabel;

  std::weak_ptr<BattleCameraManager> _battleCamerasMngr;

  COMPONENT(SpectatorPopup, BattleScoresPopup)
  FIELDS(_leftArrowBtn, _rightArrowBtn, _smallMessagesTableLocalPos, _teamPanel, _teamSprite, _teamNameLocLabel)
  METHODS(OnLeftBtnClicked, OnRightBtnClicked, OnMenuBtnClicked)
};

}  // namespace GameUI::Popups
