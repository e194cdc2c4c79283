#pragma once

#include "battle/bots/state_machine/RuntimeAIController.h"
#include "engine/assets/Asset.h"

namespace BattlePlayerAI {

// A bot's mind as a file "*.mind", which may build on another one:
//
//   {"like": "AIStateMachines/Fighter",
//    "parameters": {"Bool": "HasTarget Roam", "Int": "WeaponType", "Float": "Distance", "Trigger": "Dead"},
//    "layers": [{"name": "Main", "entry": "Dead", "ways": [
//      ["any", "Dead", "Dead"],
//      ["Roam Camping", "Attack", "HasTarget !Roam WeaponType!=1 Distance<20"],
//      ["Attack", "Roam"]]}]}
//
// - A way names the states that it leaves, the one that it leads to, and what must hold. A state is whatever is named.
// - Whole numbers are compared with = and !=, others with < and >.
// - The first way whose conditions hold is taken; those from "any" state come first, and those of a file before those
//   of the one that it builds on.
// - A state that no way leaves is mostly a misspelt one, so the log tells of it. One that is meant so names a way to
//   itself: ["End", "End", "Dead"].
class AIControllerAsset : public engine::Asset {
 public:
  // Throws ParseError for a mind that can't be run.
  static std::unique_ptr<AIControllerAsset> Read(std::string_view json);

  const AIController& Controller() const { return _controller; }

 private:
  AIController _controller;

  COMPONENT(AIControllerAsset, engine::Asset)
  FIELDS()
};

}  // namespace BattlePlayerAI
