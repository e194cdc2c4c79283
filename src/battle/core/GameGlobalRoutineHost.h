#pragma once

#include "engine/core/Component.h"

// Runs the routines of a battle's plain objects. It stands on the battle's root, and they end with it.
class GameGlobalRoutineHost : public engine::Component {
 public:
  void StopAllBattleRoutines() { StopAllRoutines(); }

  COMPONENT(GameGlobalRoutineHost, engine::Component)
  FIELDS()
};
