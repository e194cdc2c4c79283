/*
 * Checks that a reload which gets no answers keeps trying at growing intervals, and catches up
 * once the server answers again.
 */
#include "profile/PlayerReload.h"

#include "data/json/Clans.h"
#include "engine/http/Http.h"
#include "social/clans/Clan.h"
#include "tests/profile/EquipmentTest.h"

namespace {

using PlayerReloadTest = test::EquipmentTest;

// Each frame takes a second of the game's time.
void Pass(int seconds) {
  for (int i = 0; i < seconds; ++i) {
    // The game's time jumps by a second, but requests take real time, so each frame waits for them
    // to end.
    engine::Time::Test::RunFrame(1);
    while (engine::Http::IsBusy()) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  }
}

TEST_F(PlayerReloadTest, WhatWasMissedIsAskedForUntilItComesButLessAndLessOften) {
  Load();
  GameLogic::JSON::JSON_Clan left;
  left.cid = 7;
  // Only the client believes in this clan, so a successful reload has to remove it.
  LocalUser::SetClan(std::make_shared<ClansLogic::ClanExtended>(left), false);
  Server.Break("*", {.What = server::Fault::Kind::Ignore, .Times = -1});
  {
    const auto held = Server.Hold();
    Me()["info"]["vcur"] = 777;
  }
  PlayerReload::Load();
  Pass(60);
  const std::size_t first = Server.TheWeb().Requests().size();
  Pass(29 * 60);
  EXPECT_NE(LocalUser::VCur(), 777);
  EXPECT_TRUE(LocalUser::Clan());
  // If the first minute made 10 requests, the whole half hour must stay below 29 * 10 / 2 = 145.
  EXPECT_LT(Server.TheWeb().Requests().size(), 29 * first / 2);
  {
    const auto held = Server.Hold();
    Server.TheWorld().Faults.Clear();
  }
  Pass(75);
  EXPECT_EQ(LocalUser::VCur(), 777);
  EXPECT_FALSE(LocalUser::Clan()) << "he was excluded meanwhile";
}

}  // namespace
