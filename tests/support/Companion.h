#pragma once

#include "battle/core/GameGlobalRoutineHost.h"
#include "tests/server/community/Person.h"

namespace test {

// Another player beside a running game, who is only links to the social and the clan server. His steps take no frames.
class Companion : public Person {
 public:
  Companion(server::LocalServer& server, const std::string& device)
      : Person(server, device), _host(engine::Object::Create("Companion")->Add<GameGlobalRoutineHost>()) {
    _host->Owner().KeepAcrossScenes();
    _host->StartRoutine(KeepLinks());
  }
  ~Companion() {
    if (_host) {
      engine::DestroyNow(_host->Owner());
    }
  }

  // An operation of the social server that is about another user.
  Social::Operations::ReturnCode TryAbout(int user, Social::OperationCode operation, Parameters parameters = {}) {
    parameters[Social::ParameterCode::UserId] = user;
    return Try(operation, parameters);
  }
  // The first clan of the server, which is open; he is in its room.
  void FoundClan(const std::string& name = "Wolves", const std::string& tag = "WLF") {
    EXPECT_EQ(Get("clan/create/&data[name]=" + name + "&data[tag]=" + tag + "&data[desc]=")["id"], 1);
    Change("reqjoin/", Clan::OperationCode::Join);
  }

 private:
  engine::Routine KeepLinks() {
    for (;;) {
      Social->Peer.Service();
      Clan->Peer.Service();
      co_await engine::NextFrame();
    }
  }

  engine::Ref<engine::Component> _host;
};

}  // namespace test
