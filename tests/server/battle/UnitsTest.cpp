/*
 * Checks what players put into the world besides bullets: grenades, turrets, cars, helicopters,
 * rockets and suits, and the killstreaks that bring them. The fixture sets prices and outfits
 * before the two meet, and its helpers keep the order the server asks for: launch, then throw or
 * activate, then blow. The client names whom a blow hits, and the tests check which claims the
 * server accepts and how much damage it gives. Since taking messages removes them, each check
 * speaks of what came after the one before.
 */
#include "battle/units/BattleUnitShotData.h"
#include "tests/server/battle/BattleTest.h"

namespace test::battle {
namespace {

using testing::Contains;
using testing::IsEmpty;
using Flight = std::vector<DataContract::TrajectoryPointData>;

// Bob's usual place, 1.2 above the ground and five metres from Ann.
const Vec3 AT_BOB(5, 1.2f, -25);

// Ann has what a test gives her, and killstreaks cost nothing.
class UnitsTest : public BattleTest {
 protected:
  // The outfit must be set before Meet, because a player takes up what is set when he comes to
  // life. The fire test uses this to arm the two differently.
  void Begin(const server::Outfit& outfit, int cost = 0) {
    Server.Set("killstreaks/*/cost=" + std::to_string(cost));
    Server.Equip(outfit);
    Meet({});
  }
  static BattleUnitShotTarget On(const Guest& target, std::uint8_t zone = 0) {
    return {Byte(target.Actor), ShotTargetType::PLAYER, zone};
  }
  static ShotTarget AtUnit(std::uint8_t id) { return {id, ShotTargetType::BATTLE_UNIT, 0}; }

  // Throws without launching first, so a test can also show that this is refused. The slot is what
  // varies; the 10 stays the same for each grenade.
  void LetFly(Guest& guest, int slot) {
    guest.Link.OperationRequest(OperationCode::ThrowGrenadeBattleUnit,
                                {{1, std::int16_t{10}},
                                 {2, Byte(slot)},
                                 {4, Now() + 2000},
                                 {8, 0},
                                 {6, Flight{{{0, 1, -25}, Now()}, {AT_BOB, Now() + 500}}}});
    Settle();
  }
  // Launches and throws, and returns the message about the new unit, whose UnitID Blow needs.
  BattleUnitAddedEvent Throw(Guest& guest, int slot) {
    guest.Link.SendLaunchGrenadeBattleUnit(slot);
    LetFly(guest, slot);
    return guest.TakeLast<BattleUnitAddedEvent>();
  }
  // Claims that the unit blew up at Bob's place and hit these targets. The answer tells whether
  // the server agreed and what each one lost.
  BattleUnitBlowResponse Blow(Guest& guest, std::uint8_t unit, const std::vector<BattleUnitShotTarget>& targets) {
    guest.Link.SendBattleUnitBlow(unit, AT_BOB, targets);
    Settle();
    return guest.TakeLast<BattleUnitBlowResponse>();
  }
  // Launches and activates at a fixed place, which the turret test compares with. It returns
  // nothing because ASSERT needs a void function, and a failure doesn't stop the calling test.
  void Use(Guest& guest, std::uint8_t slot = 0) {
    guest.Link.SendLaunchKillstreak(slot);
    guest.Link.SendActivateKillstreak(slot, Vec3(2, 0, -25), Vec3(0, 90, 0));
    Settle();
    ASSERT_TRUE(guest.TakeLast<ActivateKillstreakResponse>().IsSuccessful);
  }
};

TEST_F(UnitsTest, AGrenadeFliesBlowsOnceAndIsUsedUp) {
  {
    const auto held = Server.Hold();
    // Leaves Ann a single grenade and a single booster, so that the end of this test can show both
    // used up. The server is held while its data is changed.
    server::Player& ann = *Server.TheWorld().Find(Ann.Id);
    (*ann.Owned("gr", 10))["cnt"] = (*ann.Owned("bo", 1))["cnt"] = 1;
  }
  Begin({});
  LetFly(Ann, 0);
  EXPECT_FALSE(Ann.TakeLast<ThrowGrenadeBattleUnitResponse>().IsSuccessful) << "its pin is still in";
  const auto grenade = Throw(Ann, 0);
  EXPECT_EQ(grenade.GrenadeID, 10);
  EXPECT_EQ(Ann.TakeLast<ThrowGrenadeBattleUnitResponse>().GrenadeUsedCount, 1);
  EXPECT_EQ(Bob.TakeLast<LaunchGrenadeBattleUnitEvent>().ActorNr, Ann.Actor);
  EXPECT_EQ(Bob.TakeLast<BattleUnitAddedEvent>().MoveTrajectoryPoints->size(), 2);

  EXPECT_FALSE(Blow(Bob, grenade.UnitID, {On(Ann)}).IsSuccessful) << "not his";
  const auto hits = *Blow(Ann, grenade.UnitID, {On(Bob), On(Bob), On(Ann)}).ShotTargets;
  // Bob is named twice but hit once. The order is kept, so hits[0] is Bob and hits[1] Ann.
  ASSERT_EQ(hits.size(), 2) << "nobody is hit twice";
  EXPECT_GT(hits[1].TotalDamage(), 0);
  EXPECT_LT(hits[1].TotalDamage(), hits[0].TotalDamage() / 2) << "her own, and five metres away";
  const auto kill = Bob.TakeLast<KillPlayerEvent>();
  EXPECT_EQ(kill.KillerDamageSourceDataBaseID, 10);
  EXPECT_THAT(RewardsOf(kill.KillType), Contains(RewardType::KillGrenade));
  EXPECT_FALSE(Blow(Ann, grenade.UnitID, {On(Ann)}).IsSuccessful);

  Ann.Link.SendLaunchGrenadeBattleUnit(0);
  // Long enough for the server to remove the grenade by itself.
  Pass(20'000);
  EXPECT_FALSE(Ann.TakeLast<LaunchGrenadeBattleUnitResponse>().IsSuccessful) << "one in a life";
  EXPECT_EQ(Bob.TakeLast<BattleUnitDestroyedEvent>().UnitID, grenade.UnitID) << "also when her client says nothing";

  Ann.Link.SendActivateBooster(1);
  Settle();
  EXPECT_TRUE(Ann.TakeLast<ActivateBoosterResponse>().IsSuccessful);
  Revive(Bob, {5, 0, -25});
  Kill(Bob, Ann);
  // A new life would allow another grenade, so the refusals below come from the counts having
  // reached zero.
  Revive(Ann, {0, 0, -25});
  Ann.Link.SendLaunchGrenadeBattleUnit(0);
  Ann.Link.SendActivateBooster(1);
  Settle();
  EXPECT_FALSE(Ann.TakeLast<LaunchGrenadeBattleUnitResponse>().IsSuccessful) << "it was her last";
  EXPECT_FALSE(Ann.TakeLast<ActivateBoosterResponse>().IsSuccessful) << "and so was this";
}

class BlowsTest : public UnitsTest, public testing::WithParamInterface<int> {};
TEST_P(BlowsTest, CostWhoStandsInThemWhatTheShopTells) {
  // Enough health for Bob to outlive the blows, so that none of them is cut short by his death.
  Server.Set("battle rules/health=1000");
  Begin({.Grenades = {GetParam()}});
  // The lambda is called at once, so the hold ends with it and before requests are sent.
  const server::Json item = [this] {
    const auto held = Server.Hold();
    return Server.TheWorld().Goods.Get("grenades", "id", GetParam());
  }();
  // The shop counts slots from 1 and the request from 0: a ws of 2 is slot 1.
  const std::uint8_t grenade = Throw(Ann, item["ws"].get<int>() - 1).UnitID;
  int lost = 0;
  // A grenade may blow more than once. The loop goes on until the server refuses, and the sum of
  // the parts must be the shop's stDa.
  for (auto blow = Blow(Ann, grenade, {On(Bob)}); blow.IsSuccessful; blow = Blow(Ann, grenade, {On(Bob)})) {
    lost += blow.ShotTargets->at(0).TotalDamage();
  }
  EXPECT_EQ(lost, item["stDa"]);
}
INSTANTIATE_TEST_SUITE_P(Grenades, BlowsTest, testing::Values(10, 5, 6));

TEST_F(UnitsTest, WhatHeWasAboutToDoEndsWithHisLife) {
  Begin({});
  Ann.Link.SendSwitchWeapon(1, Now());
  Ann.Link.SendLaunchGrenadeBattleUnit(0);
  Ann.Link.SendLaunchKillstreak(0);
  Kill(Bob, Ann);
  Revive(Ann, {0, 0, -25});
  LetFly(Ann, 0);
  EXPECT_FALSE(Ann.TakeLast<ThrowGrenadeBattleUnitResponse>().IsSuccessful);
  Ann.Link.SendActivateKillstreak(0, {}, {});
  Ann.Link.SendSwitchWeapon(5, Now());
  Settle();
  EXPECT_FALSE(Ann.TakeLast<ActivateKillstreakResponse>().IsSuccessful);
  // Slot 5 was asked for, and the answer names slot 0. It isn't 1 either, the slot she had turned
  // to before she died.
  EXPECT_EQ(Ann.TakeLast<SwitchWeaponResponse>().WpnSlotIndexToSelect, 0) << "the main gun is in hand";
}

TEST_F(UnitsTest, AFlashBlindsLongerWhoFacesIt) {
  Begin({});
  // The two are reported with different zones, 32 for Bob and 0 for Ann, and the number of ticks
  // tells how long each is blinded.
  Blow(Ann, Throw(Ann, 1).UnitID, {On(Bob, 32), On(Ann)});
  Pass(5000);
  std::map<int, int> ticks;
  for (const ImpactEvent& impact : Bob.Take<ImpactEvent>()) {
    EXPECT_EQ(impact.ImpactType, ImpactType::Blindness);
    ++ticks[impact.TargetId];
  }
  EXPECT_GT(ticks[Ann.Actor], 0);
  EXPECT_GT(ticks[Bob.Actor], ticks[Ann.Actor]);
  EXPECT_FALSE(Bob.Has<UpdatePlayerHealthEvent>());
}

TEST_F(UnitsTest, FireBurnsOnUntilACloudPutsItOut) {
  Server.Equip({.Grenades = {5}});
  Gather({});
  Revive(Ann, {0, 0, -25});
  // Ann already lives with grenade 5, so this change reaches Bob alone.
  Server.Equip({.Grenades = {4}});
  Revive(Bob, {5, 0, -25});
  const std::uint8_t fire = Throw(Ann, 1).UnitID;
  EXPECT_EQ(Blow(Ann, fire, {On(Bob)}).NextTimeToBlow, Now() + 500);
  const int scorched = *Bob.TakeLast<UpdatePlayerHealthEvent>().Health;
  Pass(3000);
  EXPECT_LT(Bob.TakeLast<UpdatePlayerHealthEvent>().Health, scorched);
  EXPECT_EQ(Bob.TakeLast<ImpactEvent>().ImpactType, ImpactType::Fire);
  // The earlier ticks have been taken. None in these three seconds means the burning had ended
  // within the first three.
  Pass(3000);
  EXPECT_FALSE(Bob.Has<ImpactEvent>());

  // The cloud's target is the fire itself, named as a unit and not as a player.
  Blow(Bob, Throw(Bob, 1).UnitID, {{fire, ShotTargetType::BATTLE_UNIT, 0}});
  EXPECT_EQ(Ann.TakeLast<BattleUnitDestroyedEvent>().DestroyReason, DestroyReason::SuppressedByOtherUnit);
}

TEST_F(UnitsTest, AKillstreakCostsPointsThatKillsAndTimeBring) {
  Begin({}, 2);
  const auto launches = [this] {
    Ann.Link.SendLaunchKillstreak(0);
    Settle();
    return Ann.TakeLast<LaunchKillstreakResponse>().IsSuccessful;
  };
  // The price is 2. The kill brings one point, which isn't enough, and the 30 seconds below bring
  // the other.
  Kill(Ann, Bob);
  EXPECT_FALSE(launches());
  Ann.Link.SendActivateKillstreak(0, {}, {});
  Pass(30'000);
  EXPECT_FALSE(Ann.TakeLast<ActivateKillstreakResponse>().IsSuccessful);
  EXPECT_EQ(Bob.TakeLast<IncreaseKillstreakScoresByTimeEvent>().ScoresToAdd, 1);
  EXPECT_TRUE(launches());
  Guest& cay = Connect("Cay");
  Join(cay);
  Load(cay);
  Settle();
  EXPECT_EQ(cay.Take<LaunchKillstreakEvent>().size(), 1) << "who comes in the middle of a launch is told of it";
  Ann.Link.SendActivateKillstreak(0, {}, {});
  Settle();
  // The time is sent in 31 bits, so it wraps and stays positive: 0x80000010 becomes 0x10.
  EXPECT_EQ(Bob.TakeLast<ActivateKillstreakEvent>().TimeOfFinishingMSec, (Now() + 15'000) & 0x7FFFFFFF);
  Pass(15'000);
  EXPECT_EQ(Ann.TakeLast<FinishKillstreakResponse>().KillstreakType, KillStreakType::Radar);
  EXPECT_EQ(Bob.TakeLast<FinishKillstreakEvent>().ActorID, Ann.Actor);
  EXPECT_FALSE(launches()) << "they are spent";
}

TEST_F(UnitsTest, ATurretKillsForItsOwnerIsSeenByNewcomersAndCanBeShotDown) {
  Begin({.Killstreaks = {4}});
  Use(Ann);
  const auto turret = Bob.TakeLast<BattleUnitAddedEvent>();
  EXPECT_EQ(turret.Type, BattleUnitType::Turret);
  EXPECT_EQ(turret.Position, Vec3(2, 0, -25));
  EXPECT_TRUE(turret.WeaponData);
  // All 30 shots go out before anything is read, so some arrive when Bob is already dead. They
  // must not kill him again.
  for (int i = 0; i < 30; ++i) {
    Ann.Link.SendBattleUnitShot(turret.UnitID,
                                {*turret.Position, AT_BOB, Vec3::Up(), static_cast<WeaponType>(102), On(Bob)});
  }
  Settle();
  EXPECT_GT(Bob.Take<BattleUnitShotEvent>().at(0).ShotTarget->TotalDamage(), 0);
  const auto kills = Bob.Take<KillPlayerEvent>();
  ASSERT_EQ(kills.size(), 1);
  EXPECT_EQ(kills[0].KillerType, KillerType::BattleUnit);
  // The turret is named as the means, but the kill is Ann's.
  EXPECT_EQ(kills[0].ActorNr, Ann.Actor);

  Guest& cay = Connect("Cay");
  Join(cay);
  const auto state = Load(cay);
  EXPECT_EQ(DataContract::BattleUnitDataContract(state.BattleUnits->at(0)).Health, 300);
  EXPECT_TRUE(state.PlayersActivatedKillstreaksData->Has(Ann.Actor));

  // The same 20 shots do nothing from Ann and destroy the turret when they come from Bob.
  Shoot(Ann, AtUnit(turret.UnitID), WeaponType::MACHINE_GUN, 20);
  EXPECT_FALSE(Bob.Has<BattleUnitDestroyedEvent>()) << "not by its own side";
  Revive(Bob, {5, 0, -25});
  Shoot(Bob, AtUnit(turret.UnitID), WeaponType::MACHINE_GUN, 20);
  EXPECT_EQ(Ann.TakeLast<BattleUnitDestroyedEvent>().DestroyReason, DestroyReason::Killed);
  EXPECT_EQ(Ann.TakeLast<FinishKillstreakResponse>().KillstreakType, KillStreakType::Turret);
}

TEST_F(UnitsTest, ACarEndsWithItsBlowAndAHelicopterWithItsOwner) {
  Begin({.Killstreaks = {5, 6}});
  Use(Ann, 0);
  const auto car = Bob.TakeLast<BattleUnitAddedEvent>();
  EXPECT_EQ(car.MoveSpeed, 7);
  Ann.Link.SendMoveBattleUnit(car.UnitID, Vec3(4, 0, -25), {}, Now());
  ASSERT_TRUE(Await([this] { return Bob.Has<BattleUnitMoveEvent>(); }));
  EXPECT_EQ(Bob.TakeLast<BattleUnitMoveEvent>().Position, Vec3(4, 0, -25));
  const auto hits = *Blow(Ann, car.UnitID, {On(Bob), On(Ann)}).ShotTargets;
  EXPECT_GT(hits[1].TotalDamage(), 0);
  // A grenade spares its owner less: there the bound is a half, here a fifth.
  EXPECT_LT(hits[1].TotalDamage(), hits[0].TotalDamage() / 5) << "her own car hardly hurts her";
  EXPECT_EQ(Bob.TakeLast<KillPlayerEvent>().KillerDamageSourceInnerType, Byte(BattleUnitType::RadioCar));
  EXPECT_EQ(Bob.TakeLast<BattleUnitDestroyedEvent>().DestroyReason, DestroyReason::SelfBlown);
  EXPECT_EQ(Bob.TakeLast<FinishKillstreakEvent>().KillstreakType, KillStreakType::RCBombCar);

  Revive(Bob, {5, 0, -25});
  Use(Ann, 1);
  const auto helicopter = Bob.TakeLast<BattleUnitAddedEvent>();
  EXPECT_EQ(helicopter.Type, BattleUnitType::Copter);
  // Shoots until Bob is dead, and 20 shots bound the loop should he never die.
  for (int shot = 0; shot < 20 && !Bob.Has<KillPlayerEvent>(); ++shot) {
    Ann.Link.SendBattleUnitShot(helicopter.UnitID, {{}, AT_BOB, Vec3::Up(), WeaponType::TURRET_MACHINE_GUN, On(Bob)});
    Settle();
  }
  EXPECT_EQ(Bob.TakeLast<KillPlayerEvent>().KillerDamageSourceInnerType, Byte(BattleUnitType::Copter));
  Ann.Link.SendLeaveRoom();
  Settle();
  EXPECT_EQ(Bob.TakeLast<BattleUnitDestroyedEvent>().UnitID, helicopter.UnitID);
}

TEST_F(UnitsTest, ALauncherTakesTheGunsPlaceUntilItsLastRocket) {
  Begin({.Killstreaks = {3}});
  Use(Ann);
  Shoot(Ann, At(Bob));
  EXPECT_FALSE(Bob.Has<ShotEvent>());
  // Four attempts, each followed by a reload, still give just three rockets. The third ends the
  // killstreak, and the gun works again.
  for (int i = 0; i < 4; ++i) {
    Ann.Link.SendSpecialShot(WeaponType::ROCKET_LAUNCHER, Vec3(0, 1, -25), Vec3(0, 90, 0), Vec3(1, 0, 0),
                             Flight{{AT_BOB, Now()}});
    Ann.Link.SendReloadWeapon(9001, Now());
  }
  Pass(1000);
  const auto rockets = Bob.Take<BattleUnitAddedEvent>();
  ASSERT_EQ(rockets.size(), 3);
  EXPECT_EQ(Bob.TakeLast<FinishKillstreakEvent>().KillstreakType, KillStreakType::RocketLauncher);
  Shoot(Ann, At(Bob));
  EXPECT_TRUE(Bob.Has<ShotEvent>());
  // A rocket already in flight outlives the launcher and can still kill.
  Blow(Ann, rockets[0].UnitID, {On(Bob)});
  EXPECT_EQ(Bob.TakeLast<KillPlayerEvent>().KillerDamageSourceInnerType, Byte(BattleUnitType::Rocket));
}

TEST_F(UnitsTest, ASuitGivesHealthAndEndsWithItsWearer) {
  Begin({.Killstreaks = {8, 9}});
  Use(Ann);
  EXPECT_EQ(Bob.TakeLast<UpdatePlayerHealthEvent>().MaxHealth, 400);
  // 45 seconds end the suit, and the most health he can have falls from 400 back to 100.
  Pass(45'000);
  EXPECT_EQ(Bob.TakeLast<UpdatePlayerHealthEvent>().MaxHealth, 100) << "its time is over";
  // Worn again, so that this time the wearer's death ends it and not the clock.
  Use(Ann);
  Ann.Link.SendLaunchKillstreak(1);
  Settle();
  EXPECT_FALSE(Ann.TakeLast<LaunchKillstreakResponse>().IsSuccessful) << "her hands are full";
  Shoot(Bob, At(Ann, PlayerHitZone::HEAD), WeaponType::MACHINE_GUN, 25);
  EXPECT_TRUE(Bob.Has<KillPlayerEvent>());
  EXPECT_EQ(Bob.TakeLast<FinishKillstreakEvent>().KillstreakType, KillStreakType::Juggernaut);
  // Whoever dies in a suit leaves no weapon behind, and the next life below starts without its
  // health.
  EXPECT_THAT(Bob.Take<DropWeaponEvent>(), IsEmpty());
  EXPECT_LT(Spawn(Ann).Health, 400);
}

}  // namespace
}  // namespace test::battle
