/*
 * Sends the server a fixed code when an object named "Fighter_calculator" enters the trigger, and
 * does nothing while there is no connection.
 */
#include "battle/core/markup/BaseEnterTrigger.h"

#include "engine/physics/Collider.h"
#include "matchmaking/BattleServerConnectionController.h"

REGISTER(BaseEnterTrigger)

namespace {
constexpr int ENTER_BASE_CHEAT = 3;
}

void BaseEnterTrigger::OnTriggerEnter(engine::Collider& other) {
  const auto connection = BattleServerConnectionController::Instance();
  if (connection && other.Owner().Name() == "Fighter_calculator") {
    connection->ProcessEnterBaseRequest(ENTER_BASE_CHEAT);
  }
}
