#pragma once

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
  void Refuse(const engine::OperationRequest& request, const std::string& reason) override;
};

// At once when he is on the game-logic server, else when he comes.
void SendSave(World& world, Player& player);
// To the client that plays this account when another one logs in: its key ends.
void TellOfAnotherClient(World& world, const Player& player);

}  // namespace server
