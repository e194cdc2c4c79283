#pragma once

#include <memory>

#include "battle/hud/BaseHUDObject.h"
#include "engine/math/Colour.h"

class GunGameMode;
class ScorePlayer;

namespace GameUI::Battle::HUD {

// A banner that hides when its tween ends, or the HUD is hidden.
class HUDGunGameBanner : public engine::Component {
 public:
  bool IsShowed() const { return Owner().ActiveSelf(); }
  void Hide();
  void OnTweenAlphaDoneHandler() { Hide(); }

 protected:
  void Play();
  void OnDisabled() override { Hide(); }

  engine::Ref<engine::LocalisedLabel> _locLabel;
  engine::Ref<engine::Widget> _background;

 private:
  engine::Ref<engine::AlphaTween> _tweenAlpha;

  COMPONENT(HUDGunGameBanner, engine::Component)
  FIELDS(_locLabel, _background, _tweenAlpha)
  METHODS(OnTweenAlphaDoneHandler)
};

// Tells who has taken the lead.
class HUDGunGameBecomeLeaderPanel : public HUDGunGameBanner {
 public:
  // Nothing for none.
  void Show(const std::shared_ptr<ScorePlayer>& bestPlayer);

 private:
  engine::Ref<engine::TextureWidget> _cardTex;
  engine::Ref<engine::Label> _userNameLabel;

  COMPONENT(HUDGunGameBecomeLeaderPanel, HUDGunGameBanner)
  FIELDS(_cardTex, _userNameLabel)
};

// Tells the player that he has gone up or down the ladder.
class HUDGunGameMsgPanel : public HUDGunGameBanner {
 public:
  void Show(int stage);

 private:
  engine::Colour _levelUpColor{0, 0, 1};
  engine::Colour _levelDownColor{1, 0, 0};

  int _userStage = 0;

  COMPONENT(HUDGunGameMsgPanel, HUDGunGameBanner)
  FIELDS(_levelUpColor, _levelDownColor)
};

// The player's rung of the ladder, and the weapon that comes next.
class HUDGunGameInfoPanel : public BaseHUDObject {
 public:
  // Without a mode it shows nothing new.
  void Init(std::shared_ptr<GunGameMode> gameMode, std::uint8_t localPlayerActorID);

 protected:
  void OnEnabled() override { Prepare(); }
  void OnDisabled() override;

 private:
  void Prepare();
  void OnPlayerWpnDataChanged(int currentStageIndex, int totalLevels);

  engine::Ref<engine::LocalisedLabel> _nextLoc;
  engine::Ref<engine::Label> _progressLabel;
  engine::Ref<engine::SpriteWidget> _nextWpn;

  std::shared_ptr<GunGameMode> _gm;
  std::uint8_t _localPlayerActorID = 0;

  COMPONENT(HUDGunGameInfoPanel, BaseHUDObject)
  FIELDS(_nextLoc, _progressLabel, _nextWpn)
};

}  // namespace GameUI::Battle::HUD
