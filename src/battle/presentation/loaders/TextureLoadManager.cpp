/*
 * Gives out start times for texture loads, spaced by TextureLoadDelay, from one shared component
 * that Instance creates on first use and keeps across scenes. Only third-look models in a battle
 * take a turn; the others get 0 and leave the queue as it is.
 */
#include "battle/presentation/loaders/TextureLoadManager.h"

#include "engine/core/Time.h"
#include "matchmaking/BattleServerConnectionController.h"

REGISTER(TextureLoadManager)

TextureLoadManager& TextureLoadManager::Instance() {
  static engine::Ref<TextureLoadManager> instance;
  if (!instance) {
    const engine::Ref<engine::Object> object = engine::Object::Create(" TextureLoadManager");
    object->KeepAcrossScenes();
    instance = object->Add<TextureLoadManager>();
    instance->_lastTextureQueue = engine::Time::Now();
  }
  return *instance;
}

bool TextureLoadManager::GetTextureLoadMode(bool isThirdLook) {
  const engine::Ref<BattleServerConnectionController> connection = BattleServerConnectionController::Instance();
  return isThirdLook && connection && connection->IsUserNowInBattle();
}

float TextureLoadManager::GetTextureQueueDelay(bool isThirdLook) {
  if (!GetTextureLoadMode(isThirdLook)) {
    return 0;
  }
  const float now = engine::Time::Now();
  if (now - _lastTextureQueue >= TextureLoadDelay) {
    _lastTextureQueue = now;
  } else {
    // The last turn may lie ahead of now, so waits add up: if it was at 10.0, three requests at
    // 10.0 get 0.1, 0.2 and 0.3 seconds.
    EnqueueTexture();
  }
  return _lastTextureQueue - now;
}

int TextureLoadManager::EnqueueTexture() {
  _lastTextureQueue += TextureLoadDelay;
  return ++_currentTextureCount;
}
