#pragma once

#include "engine/core/Component.h"

// An object of its own for work on the list of servers.
class ServerListBehaviour : public engine::Component {
 public:
  static engine::Ref<ServerListBehaviour> Instance();

  COMPONENT(ServerListBehaviour, engine::Component)
  FIELDS()
};
