#pragma once

#include "network/realtime/ClanCodes.h"
#include "network/realtime/SocialCodes.h"
#include "tests/server/Visitor.h"

namespace test {

namespace Social = Vexil::Network::Nexar::Social;
namespace Clan = Vexil::Network::Nexar::Clan;

// With links to the social and the clan server.
struct Person : Visitor {
  Person(server::LocalServer& server, const std::string& device) : Visitor(server.TheWeb().Port(), device) {
    Come(server);
  }

  void Come(server::LocalServer& server) {
    Port = server.TheWeb().Port();
    EXPECT_TRUE(Social.emplace().Connect(server.Address("social"), "Social", LogIn()));
    EXPECT_TRUE(Clan.emplace().Connect(server.Address("clan"), "Clan", LogIn()));
  }
  // The next one of this kind; others before it are passed over.
  static Parameters Hear(Client& link, engine::ByteKey event) {
    while (link.NextEvent().Code != event) {
    }
    return link.Events[link.Read - 1].Parameters;
  }
  Parameters Hear(Social::EventCode event) { return Hear(*Social, event); }
  Parameters Hear(Clan::OperationCode event) { return Hear(*Clan, event); }
  Social::Operations::ReturnCode Try(Social::OperationCode operation, const Parameters& parameters = {}) {
    return static_cast<Social::Operations::ReturnCode>(Social->Ask(operation, parameters).ReturnCode);
  }
  const Parameters& Answer() { return Social->Responses.back().Parameters.value(); }
  // At the web server, and then at the clan server; gives the event that he hears himself.
  Parameters Change(const std::string& request, Clan::OperationCode operation) {
    Clan->Peer.Send(operation, {{1, 1}, {2, Get("clan/" + request + "&cid=1").at("req").get<std::string>()}});
    return Hear(operation);
  }
  int Refusal(const std::string& request) const { return Get("clan/" + request + "&cid=1")["code"]; }
  std::string Uid() const { return "&uid=" + std::to_string(Id); }

  std::optional<Client> Social;
  std::optional<Client> Clan;
};

}  // namespace test
