#pragma once

#include <vector>

#include "server/Link.h"

namespace server {

// The game-logic server (GM): takes the signed changes and tells the client what was saved.
class GameLogicLink : public Link {
 public:
  using Link::Link;

  // What the player gained meanwhile, as differences.
  void SendSave();
  void SendError(int type, const std::string& message);

 protected:
  void OnConnected() override;
  void Serve(std::uint8_t operation, const engine::Parameters& parameters) override;
};

}  // namespace server
