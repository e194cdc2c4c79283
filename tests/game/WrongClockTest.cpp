/*
 * Plays the lobby on a phone whose clock disagrees with the servers' by two hours, once in each
 * direction. The constructor shifts the local server's clock and leaves the phone's alone, so
 * whatever is computed from the phone's time comes out wrong by far more than the tolerances. One
 * test compares premium, a daily offer and the season with the server's time; the other follows
 * the news of a clan through changes and restarts.
 */
#include "boot/CustomSceneManager.h"
#include "economy/BankManager.h"
#include "economy/ShopManager.h"
#include "engine/text/DateTime.h"
#include "network/realtime/ConnectionManager.h"
#include "profile/LocalUser.h"
#include "progression/GroupedSeasonPass.h"
#include "server/web/Calendar.h"
#include "social/clans/Clan.h"
#include "social/clans/ClanManagerWrapper.h"
#include "social/clans/ClansAjaxManager.h"
#include "social/links/ClanNetworkManager.h"
#include "tests/support/Companion.h"
#include "tests/support/GameTest.h"

namespace test {
namespace {

constexpr int HOUR = 60 * 60;
constexpr int DAY = 24 * HOUR;

// A phone whose clock is so many hours ahead of the servers'.
class WrongClockTest : public GameTest, public testing::WithParamInterface<int> {
 protected:
  WrongClockTest()
      : GameTest({.Changes = {"item packs/4/day=-"}, .Newcomer = {.Level = 6, .Credits = 50'000, .Gold = 2000}}) {
    Allow("StatusCode: DisconnectByServer");
    // With a zone five hours from UTC, local time taken for UTC would show up as well.
    engine::Time::Test::SetZone(engine::TimeSpan::FromHours(5).Ticks());
    const auto held = Server.Hold();
    // Computed anew at each call, so the server's time runs on. With 2 it lies two hours behind
    // the phone's, with -2 two hours ahead.
    Server.TheWorld().Clock = [] { return engine::DateTime::UtcNow().ToUnixSeconds() - GetParam() * HOUR; };
  }
  std::int64_t ServersNow() {
    const auto held = Server.Hold();
    return Server.TheWorld().Now();
  }
  // An hour, in the direction in which the clock's error would hide it.
  void LaunchWithPremium() {
    // With 2, premium ends in an hour, though by the phone's clock it ended an hour ago. With -2
    // it ended an hour ago, though the phone would still give it an hour.
    const std::int64_t end = ServersNow() + (GetParam() > 0 ? HOUR : -HOUR);
    ChangeNewcomer([end](server::Player& player) { player["info"]["pE"] = end; });
    Launch();
  }
};

TEST_P(WrongClockTest, WhatIsPaidForAndOnOfferLastsByTheServersClock) {
  constexpr float SECONDS = 5;
  LaunchWithPremium();
  EXPECT_EQ(Player.Sees("Premium/Running"), GetParam() > 0);
  EXPECT_EQ(LocalUser::HavePremium(), GetParam() > 0);

  const std::int64_t now = ServersNow();
  const auto onlyToday = ShopManager::Find(BankManager::UniqueSetPacks(), 4);
  // The remainder is the time since midnight UTC: at 22:00 the offer has 7200 seconds left. The
  // tolerance covers the moments between the two readings.
  EXPECT_NEAR(onlyToday->AvailabilitySecLeft(), DAY - now % DAY, SECONDS);
  EXPECT_NEAR(LocalUser::CurrentSeasonPass()->TimeToEndSeason().TotalSeconds(), server::SeasonEnd(now) - now, SECONDS);
}

TEST_P(WrongClockTest, TheNewsOfHisClanReachHim) {
  using Change = Clan::OperationCode;
  using Rank = ClansLogic::MemberAccessLevel;
  // Asked for afresh each time, because a pointer kept from before the restart could be stale. It
  // is null until he belongs to a clan, which areBothThere tests first.
  const auto clan = [] { return LocalUser::Clan(); };
  const auto areBothThere = [&] { return clan() && clan()->GetOnlineMembersCount() == 2; };
  Launch();
  Companion bob(Server, "Bob");
  bob.FoundClan();
  ClansAjaxManager::Instance().SearchClan("wol", 0, ClansLogic::ClanAccessType::Any, [](const auto& clans) {
    ClanManagerWrapper::SendEntranceRequest(clans->at(0), nullptr);
  });
  Player.WaitUntil(areBothThere, "he is in the clan");
  const std::string me = "&uid=" + std::to_string(LocalUser::UserID());
  // The second round runs after a restart, so the news must also arrive over a new connection.
  // Rank and name differ between the rounds, so what the first one left can't satisfy the second.
  for (const Rank rank : {Rank::Moder, Rank::Admin}) {
    bob.Change(Format("cmaccess/&mlvl={0}{1}", static_cast<int>(rank), me), Change::ChangeMemberLevel);
    Player.WaitUntil([&] { return LocalUser::ClanMember()->MemberAccessLevel() == rank; }, "his rank");
    bob.Change("cnamtag/&data[name]=" + NameOf(rank) + "&data[tag]=BRS", Change::ChangeNameTag);
    Player.WaitUntil([&] { return clan()->Name() == NameOf(rank); }, "the clan's name");
    bob.Clan->Peer.Send(Change::ChatMsg, {{Clan::ParameterCode::Message, "hello"}});
    Player.WaitFor("Lobby/Clans/Badge");

    Allow("RestartGame");
    CustomSceneManager::Instance().RestartGame(false, "test");
    // The old lobby has to go first, or the next wait would find its button and end at once.
    Player.WaitUntilGone("Lobby/Battle");
    Player.WaitFor("Lobby/Battle", 60);
    Player.WaitUntil(areBothThere, "he is in the clan again");
  }
}

// The error must be larger than the hour in LaunchWithPremium; otherwise both clocks would agree
// about premium.
INSTANTIATE_TEST_SUITE_P(Hours, WrongClockTest, testing::Values(2, -2));

}  // namespace
}  // namespace test
