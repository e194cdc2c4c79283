#pragma once

#include "network/realtime/SocialCodes.h"
#include "server/Link.h"
#include "social/Player.h"

namespace server {

class Squads;

// What the parts of the social server share.
namespace social {

using Operation = Vexil::Network::Nexar::Social::OperationCode;
using Event = Vexil::Network::Nexar::Social::EventCode;
using Key = Vexil::Network::Nexar::Social::ParameterCode;
using Code = Vexil::Network::Nexar::Social::Operations::ReturnCode;

// Thrown to refuse an operation with this code.
struct No {
  Code Why;
};

// An event about one player for another. Who isn't connected doesn't hear it.
void Tell(World& world, int hearer, Event event, int subject, engine::Parameters parameters = {});
UserOnlineStatus StatusOf(World& world, int player);
// A text of the operation; throws when it is none, or longer than a chat line may be.
const std::string& LineIn(const engine::Parameters& parameters, Key key);

}  // namespace social

// A client of the social server: friends, squads, and where everybody is.
class SocialLink : public Link {
 public:
  SocialLink(World& world, Squads& squads, const engine::LogIn& logIn)
      : Link(world, "social", logIn), _squads(squads) {}

  bool IsInBattle() const { return _isInBattle; }

 private:
  void OnConnected() override;
  void OnDisconnected(engine::StatusCode reason) override;
  void Serve(std::uint8_t operation, const engine::Parameters& parameters) override;
  void Refuse(const engine::OperationRequest& request, const std::string& reason) override;
  void ServePlayer(social::Operation operation, const engine::Parameters& parameters);

  Squads& _squads;
  bool _isInBattle = false;
  Json _session;
};

}  // namespace server
