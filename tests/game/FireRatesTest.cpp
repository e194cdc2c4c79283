#include "battle/weapons/BattleWeapon.h"
#include "engine/math/Scalars.h"
#include "server/battle/Match.h"
#include "tests/support/BattleGameTest.h"

namespace {

using engine::Time;
using server::Json;

// How many rounds a minute a gun fires, by the frames a second of a phone.
class FireRatesTest : public test::BattleGameTest, public testing::WithParamInterface<int> {
 protected:
  // No magazine runs empty.
  FireRatesTest() : BattleGameTest({.Changes = {"modes/team/minutes=20", "weapons/*/loaded=500"}}) {}

  // ALL_WEAPONS takes them all; else the fastest of each type.
  std::vector<Json> Guns() {
    const auto held = Server.Hold();
    std::vector<Json> guns = Server.TheWorld().Goods.List("weapons");
    std::erase_if(guns,
                  [](const Json& gun) { return gun["wt"] == static_cast<int>(WeaponType::ONE_HANDED_COLD_ARMS); });
    if (std::getenv("ALL_WEAPONS") == nullptr) {
      std::ranges::sort(guns, std::greater(), [](const Json& gun) { return std::pair(gun["wt"], gun["stRa"]); });
      const auto others = std::ranges::unique(guns, {}, [](const Json& gun) { return gun["wt"]; });
      guns.erase(others.begin(), others.end());
    }
    return guns;
  }

  // As if he had found it on the ground.
  void Take(int weaponID) {
    engine::Parameters data;
    {
      const auto held = Server.Hold();
      const server::Weapon weapon = server::Weapon::Plain(Server.TheWorld().Goods, weaponID);
      server::Match& match = *Server.TheRooms().Open(Server.TheRooms().All().rbegin()->first);
      match.Find(Me().ActorID())->Carried.Weapons[weapon.Slot] = weapon;
      data = weapon.Data;
    }
    Battle().PickDroppedWeapon(0, data, {}, {});
    RunSeconds(0.3f);
    WaitForFreeHands();
  }

  // From the first round that the server counts to the last.
  float RateOfFire(float seconds) {
    const int loaded = InHand().LoadedAmmo();
    std::map<int, float> times;
    Player.Press("BottomRight/Fire");
    for (const float end = Time::Now() + seconds; Time::Now() < end;) {
      RunFrame();
      times.try_emplace(loaded - InHand().LoadedAmmo(), Time::Now());
    }
    Player.Lift("BottomRight/Fire");
    RunSeconds(0.1f);  // the last one may still be on its way
    times.erase(0);
    const auto [first, begin] = *times.begin();
    const auto [last, end] = *times.rbegin();
    return 60 * static_cast<float>(last - first) / (end - begin);
  }

 private:
  void RunFrame() {
    const float seconds = 1.0f / static_cast<float>(GetParam());
    _owed += seconds;
    const int steps = engine::ToInt(_owed / Time::PhysicsStep());
    _owed -= static_cast<float>(steps) * Time::PhysicsStep();
    Time::Test::RunFrame(seconds, steps);
    Server.ServeNow();
  }

  float _owed = 0;  // to the physics
};

TEST_P(FireRatesTest, AGunFiresAsFastAsItsCardSays) {
  Launch();
  CreateBattle(GameModeType::TEAM_DEATHMATCH);
  Spawn();
  LookAt(HERE + engine::Vec3(-5, 1.6f, 0));
  const std::vector<Json> guns = Guns();
  ASSERT_GT(guns.size(), 5u);
  for (const Json& gun : guns) {
    SCOPED_TRACE(gun["sname"]);
    Take(gun["w_id"]);
    ASSERT_EQ(InHand().WeaponID(), gun["w_id"]);
    const float card = gun["stRa"];
    const float rate = RateOfFire(std::max(4.0f, 10 * 60 / card));
    const bool aimsOrBolts = InHand().Type() == WeaponType::SNIPER_RIFLE || InHand().Type() == WeaponType::SHOT_GUN;
    EXPECT_GT(rate, card * (aimsOrBolts ? 0.9f : 0.96f));
    EXPECT_LT(rate, card * 1.01f);
  }
}

INSTANTIATE_TEST_SUITE_P(Frames, FireRatesTest, testing::Values(60, 20));

}  // namespace
