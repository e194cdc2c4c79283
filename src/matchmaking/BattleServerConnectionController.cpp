#include "matchmaking/BattleServerConnectionController.h"

#include "boot/CustomSceneManager.h"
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

void BattleServerConnectionController::LeaveRoomByUser() {
  engine::Log::Error("[BattleServerConnectionController.LeaveRoomByUser]");
  _currentResponsedRoom = nullptr;
  _currentRoomState = RoomState::None;
  CustomSceneManager::Instance().LoadScene(SceneNames::UnloadBattle);
  OnBattleLeftByUserEvent();
}
