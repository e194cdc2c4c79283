#pragma once

#include <optional>

#include "battle/bots/controllers/BattlePlayerAIPoint.h"
#include "battle/core/bomb/BombGameMode.h"

// What the states of one bot hand on to each other about the goals of a mode.
namespace Vexil::Battle::AI::StateHandlers {

using GameLogic::GameMods::Bomb::BombGameMode;

struct ControlPointAIContext {
  engine::Ref<ControlPoint> Point;
  std::optional<BattlePlayerAI::BattlePlayerAIPoint> CurrentControlPointTarget;  // a place in it
};

struct BombModeOffenceAIContext {
  int PlantPushIndex = -1;
  engine::Ref<ControlPoint> Point;
  std::optional<BattlePlayerAI::BattlePlayerAIPoint> CurrentDestination;  // a place in it
};

}  // namespace Vexil::Battle::AI::StateHandlers
