#pragma once

#include "server/community/SocialLink.h"

namespace server {

// What one player does with his friends, and with those who may become such. Each deed tells the other one, and gives
// the answer to its operation.
class Friends {
 public:
  Friends(World& world, Player& me) : _world(world), _me(me) {}

  engine::Parameters Describe();
  engine::Parameters Ask(int other);
  engine::Parameters Accept(int other);
  engine::Parameters Decline(int other);
  engine::Parameters Withdraw(int other);
  engine::Parameters Part(int other);
  engine::Parameters Write(int other, const std::string& text);

  // His status, to all on his lists.
  void TellStatus();
  // A client doesn't know the status of those who have asked it.
  void ExchangeStatus(int other);

 private:
  engine::Parameters Describe(int player);
  void TellStatus(int hearer, int subject);
  // Each on a list of the other one.
  void Tie(const char* mine, const char* theirs, int other);
  engine::Parameters Untie(const char* mine, const char* theirs, int other, social::Event news);

  World& _world;
  Player& _me;
};

}  // namespace server
