/*
 * Declares the objects that connect one mode's events to its HUD widgets. They derive from the
 * engine's event target, so their private methods can be subscribed to the mode, the battle and
 * the score. Each Init stores the widgets its handlers use later, so it has to run before any
 * event arrives.
 */
#pragma once

#include <memory>

#include "battle/core/modes/ControlPoint.h"
#include "battle/hud/BattleTypes.h"
#include "engine/core/Object.h"
#include "network/realtime/battle/KillerType.h"

class ScorePlayer;

namespace GameUI::Battle::HUD {

class HUDControlPointPointerController;
class HUDGunGameBecomeLeaderPanel;
class HUDGunGameInfoPanel;
class HUDGunGameMsgPanel;

// Drives the parts of the HUD that only one mode has, from its Init until it is destroyed. Given another mode than its
// own, it does nothing.
class HUDBaseGameModeExtension : public engine::EventTarget {
 public:
  // Virtual, so that an owner can delete any extension through a pointer to this base.
  virtual ~HUDBaseGameModeExtension() = default;
};

class HUDControlPointModeExtension : public HUDBaseGameModeExtension {
 public:
  void Init(BattleManager& battleMngr, const engine::Ref<engine::UIRoot>& uiRoot,
            const engine::Ref<HUDControlPointPointerController>& pointersCtrl);

 private:
  using PointRef = engine::Ref<ControlPoint>;

  // The number counts from one, while the index in OnPointStateChanged counts from zero.
  void OnNewPoint(const PointRef& point, int number);
  void OnPointStateChanged(const PointRef& point, int index, ControlPointState state, int team, float progress);
  void OnSpawnPlayer(const BattlePlayerRef& player, bool success);
  void OnPlayerKilled(const BattlePlayerRef& killer, const BattlePlayerRef& victim, KillerType killerType,
                      std::optional<std::uint8_t> source);

  engine::Ref<FirstLookBattlePlayer> _localPlayer;
  // Kept from Init, since each handler ends in a call on it.
  engine::Ref<HUDControlPointPointerController> _pointersCtrl;
};

class HUDGunGameModeExtension : public HUDBaseGameModeExtension {
 public:
  void Init(BaseGameMode& gameMode, std::shared_ptr<GameScore> gameScore,
            const engine::Ref<HUDGunGameMsgPanel>& gunGameMsg, const engine::Ref<HUDGunGameInfoPanel>& gunGameInfoPanel,
            const engine::Ref<HUDGunGameBecomeLeaderPanel>& gunGameBecomeLeaderMsg);

 private:
  void OnScoreUpdated(const std::shared_ptr<ScorePlayer>& player);
  void OnStageChanged(int currentStageIndex, int totalLevels);

  std::shared_ptr<GameScore> _gameScore;
  // The leader as of the last score update; a change is found by comparing with it.
  std::shared_ptr<ScorePlayer> _bestPlayer;
  engine::Ref<HUDGunGameMsgPanel> _gunGameMsg;
  engine::Ref<HUDGunGameBecomeLeaderPanel> _gunGameBecomeLeaderMsg;
};

}  // namespace GameUI::Battle::HUD
