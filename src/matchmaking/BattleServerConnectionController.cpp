#include "matchmaking/BattleServerConnectionController.h"

#include "engine/core/Log.h"

REGISTER(BattleServerConnectionController)

namespace {
engine::Ref<BattleServerConnectionController> instance;
}

engine::Ref<BattleServerConnectionController> BattleServerConnectionController::Instance() {
  return instance;
}

void BattleServerConnectionController::Init() {
  if (!instance) {
    instance = this;
    engine::Log::Info("[BATTLE LYFECIRCLE] BattleServerConnectionController has been created");
  }
}
