#pragma once

#include "engine/core/Component.h"

// An object of its own for work on the list of servers.
// The game itself doesn't use it: BattleServersManager does the job.
class ServerListBehaviour : public engine::Component {
 public:
  static engine::Ref<ServerListBehaviour> Instance();

  COMPONENT(ServerListBehaviour, engine::Component)
  FIELDS()
};
