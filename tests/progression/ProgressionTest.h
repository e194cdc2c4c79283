#pragma once

#include "tests/profile/EquipmentTest.h"

namespace test {

// A player who is logged in, and whose battles the game-logic server saves.
class ProgressionTest : public EquipmentTest {
 protected:
  // What can go wrong with an answer that the server would have given.
  static std::vector<server::Fault> LateOrLost() {
    return {{.What = server::Fault::Kind::Lose},
            {.What = server::Fault::Kind::Ignore},
            {.What = server::Fault::Kind::Delay, .Milliseconds = 200}};
  }
  // Those after which the client is left without one.
  static std::vector<server::Fault> Missing() {
    return {{.What = server::Fault::Kind::Refuse},
            {.What = server::Fault::Kind::Answer, .Text = "no JSON"},
            {.What = server::Fault::Kind::Ignore, .Times = 6}};
  }

  void Save(const engine::Table& saved) {
    const engine::Table data{{std::uint8_t{52}, saved}};
    const auto held = Server.Hold();
    Server.Links("gm").front()->Raise({205, {{241, LocalUser::UserID()}, {213, data}}});
  }
  int Purse(const char* name) {
    const auto held = Server.Hold();
    return Me()["info"][name];
  }
};

}  // namespace test
