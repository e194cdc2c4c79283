#pragma once

#include <map>

#include "battle/core/modes/GunGameMode.h"
#include "battle/hud/popups/TimedPopup.h"
#include "battle/hud/scores/TeamViewPanel.h"

class ScorePlayer;

// How a battle ended, for some seconds before it is left.
namespace GameUI::Popups {

// One of the three best: with his kills, or with his weapon of the ladder.
class BattleShortResultPlayerItem : public engine::Component {
 public:
  void Fill(const ScorePlayer& player);
  void FillStage(int weaponID);

 private:
  engine::Ref<engine::Label> _placeLabel;
  engine::Ref<engine::Label> _nameLabel;
  engine::Ref<engine::TextureWidget> _cardTex;
  engine::Ref<engine::Label> _killsCountLabel;
  engine::Ref<engine::SpriteWidget> _stageSprite;

  COMPONENT(BattleShortResultPlayerItem, engine::Component)
  FIELDS(_placeLabel, _nameLabel, _cardTex, _killsCountLabel, _stageSprite)
};

// The player's place, and the three best.
class DMBattleShortResultPopup : public TimedPopup {
 public:
  void Fill(const GameScore& gameScore, float lifeTime);

 protected:
  engine::Ref<engine::SpriteWidget> _resultLabelBackgroundSprite;
  std::vector<engine::Ref<BattleShortResultPlayerItem>> _players;
  int _ownPlace = 0;

 private:
  engine::Ref<engine::Label> _resultLabel;

  COMPONENT(DMBattleShortResultPopup, TimedPopup)
  FIELDS(_resultLabel, _resultLabelBackgroundSprite, _players)
};

class GGBattleShortResultPopup : public DMBattleShortResultPopup {
 public:
  void Fill(const GameScore& gameScore, const std::map<std::uint8_t, GunGameMode::CurrentWeaponData>& playersWpnIndices,
            float lifeTime);

  COMPONENT(GGBattleShortResultPopup, DMBattleShortResultPopup)
  FIELDS()
};

// Victory, defeat or draw, the points of both teams, and the trophies won.
class TMBattleShortResultPopup : public TimedPopup {
 public:
  void Fill(const GameScore& gameScore, float lifeTime);

 private:
  void FillTrophies(const GameScore& gameScore) const;

  engine::Ref<engine::LocalisedLabel> _resultLabel;
  engine::Ref<engine::SpriteWidget> _resultLabelBackgroundSprite;
  engine::Ref<TeamViewPanel> _myView;
  engine::Ref<TeamViewPanel> _enemyView;
  engine::Ref<engine::Label> _tropiesDeltaLabel;

  COMPONENT(TMBattleShortResultPopup, TimedPopup)
  FIELDS(_resultLabel, _resultLabelBackgroundSprite, _myView, _enemyView, _tropiesDeltaLabel)
};

}  // namespace GameUI::Popups
