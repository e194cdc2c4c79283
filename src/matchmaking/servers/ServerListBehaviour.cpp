/*
 * Hands out one shared component, and creates an engine object to carry it whenever the kept
 * reference is empty.
 */
#include "matchmaking/servers/ServerListBehaviour.h"

#include "engine/core/Object.h"

REGISTER(ServerListBehaviour)

engine::Ref<ServerListBehaviour> ServerListBehaviour::Instance() {
  static engine::Ref<ServerListBehaviour> instance;
  if (!instance) {
    instance = engine::Object::Create("ServerListBehaviour")->Add<ServerListBehaviour>();
  }
  return instance;
}
