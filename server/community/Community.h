#pragma once

#include "server/Link.h"

namespace server {

// The clan and the social server.
class Community {
 public:
  explicit Community(World& world) : _world(world) {}

  std::shared_ptr<Link> Enter(const std::string& server, const engine::LogIn& logIn);

 private:
  World& _world;
};

}  // namespace server
