/*
 * Plays battles with the client against a local server and a scripted enemy, and compares three
 * accounts of each shot: the client's weapons, the hits the enemy is told of and the rounds the
 * server counts. Begin equips, launches, creates the battle and brings both fighters in, so most
 * server settings are made before it. A listener gathers the enemy's hits in a shared list, which
 * HitsOfOnePull clears and reads. Break makes the server mishandle a chosen operation, and
 * ExpectWorkingWeapon then tests whether the client has recovered. Some fixtures repeat their test
 * over weapons or kinds of fault, others add killstreak weapons or a clock about to wrap.
 */
#include "battle/avatar/animation/ThirdLookPlayerAnimator.h"
#include "battle/avatar/control/SoldierController.h"
#include "battle/core/BattleServerTimeManager.h"
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/ShotController.h"
#include "battle/weapons/aim/ShotAssistant.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "battle/weapons/drops/DroppedWeaponController.h"
#include "battle/weapons/kinds/ColdWeapon.h"
#include "data/OptionsManager.h"
#include "engine/physics/Collider.h"
#include "engine/text/Format.h"
#include "network/realtime/battle/CombatEvents.h"
#include "server/battle/Match.h"
#include "social/friends/FriendsTempDateManager.h"
#include "tests/support/BattleGameTest.h"

namespace {

using engine::Vec3;
using server::Fault;
using Operation = Vexil::Network::Nexar::Battle::OperationCode;

// The ids of the local server.
enum WeaponID {
  KNIFE = 11,
  BOATHOOK = 21,
  HAND_GUN = 31,
  RIFLE = 41,
  GATLING = 61,
  SHOTGUN = 71,
  TWO_BARRELS = 73,
  SNIPER = 101,
  SUBMACHINE = 171
};
constexpr int RADAR = 1;

// Weapons from the buttons to the server and back, against an enemy who survives it all.
class WeaponsInBattleTest : public test::BattleGameTest, public engine::EventTarget {
 protected:
  static constexpr const char* TRIGGER = "BottomRight/Fire";
  static constexpr Vec3 NEARBY = HERE + Vec3(2.5f, 0, 0);

  // With 30000 health nobody dies by accident. Tests that need a death set the health lower or
  // call Weaken.
  WeaponsInBattleTest() : BattleGameTest({.Changes = {"modes/team/minutes=20", "battle rules/health=30000"}}) {}

  void Begin(int weaponID, const Vec3& enemyPlace = NEARBY, std::vector<int> killstreaks = {}) {
    Server.Equip({.Level = 20, .Weapons = {weaponID}, .Killstreaks = std::move(killstreaks)});
    Launch();
    // The automatic helpers are off, so a shot, a turn or a switch comes from the test's own
    // input. Tests about them turn them on after Begin.
    OptionsManager::SetEnableAutoshot(false);
    OptionsManager::SetEnableAutoaim(false);
    OptionsManager::SetAutoSwitchWeapon(false);
    _enemy = &CreateBattle(GameModeType::TEAM_DEATHMATCH);
    _enemy->Link.OnShotEvent.Add(this, "", [this](const auto& shot) {
      // A shot without targets adds nothing, and one that reports several adds an entry for each
      // of them.
      for (const ShotTarget& hit : shot.Targets.value_or(std::vector<ShotTarget>())) {
        _hits.push_back(static_cast<PlayerHitZone>(hit.HitZone));
      }
    });
    Spawn();
    Spawn(*_enemy, enemyPlace);
    Settle();
    for (const auto& weapon : Weapons().Weapons()) {
      // The weapon asked for need not be the one he spawns with, a knife for instance, so its slot
      // is looked up and drawn.
      if (weapon->WeaponID() == weaponID && weapon.get() != &InHand()) {
        Draw(weapon->SlotIndex());
      }
    }
    // A failure here leaves Begin but not the test that called it.
    ASSERT_EQ(InHand().WeaponID(), weaponID);
  }

  static BaseWeaponController& Weapons() { return *Me().WeaponController(); }
  void Break(Operation operation, Fault fault) {
    Server.Break(Format("battle/{0}", static_cast<int>(operation)), fault);
  }

  void Settle() {
    // The first pause lets an action start, or hands that are not yet busy would pass for free.
    // The second leaves time for what follows once they are free.
    RunSeconds(0.3f);
    WaitForFreeHands();
    RunSeconds(0.3f);
  }
  void Draw(int slot) {
    // Slots count from 0 and keys from 1, so Draw(0) holds key "1".
    Player.Hold(std::to_string(slot + 1));
    Settle();
  }
  void AimAt(HumanBone bone) {
    // The aim goes to where the client shows that part of the body now, so it must be taken again
    // after either of them has moved.
    LookAt(Body(*_enemy).ThirdLookMainAnimator()->GetBodyPart(bone)->collider->WorldBounds().Centre);
  }
  void Pull(float seconds = 0.05f) {
    Player.Press(TRIGGER);
    RunSeconds(seconds);
    Player.Lift(TRIGGER);
  }
  // What the enemy hears of.
  std::vector<PlayerHitZone> HitsOfOnePull(HumanBone bone = HumanBone::Spine) {
    AimAt(bone);
    // Older hits are dropped just before the pull, and the list is read after settling, when the
    // enemy has been told. An empty list means that no hit was reported.
    _hits.clear();
    Pull();
    Settle();
    return _hits;
  }
  void FireUntil(const std::function<bool()>& holds) {
    Player.Press(TRIGGER);
    Player.WaitUntil(holds, "he has fired enough", 60);
    Player.Lift(TRIGGER);
  }
  // As the server knows him; it must be held.
  server::Fighter& Fighter(int actor = Me().ActorID()) {
    // This takes the last room in the list and returns a reference into the server's own data,
    // which is why callers keep the hold until they have finished with it.
    return *Server.TheRooms().Open(Server.TheRooms().All().rbegin()->first)->Find(actor);
  }
  // One more hit kills him.
  void Weaken(int actor) {
    const auto held = Server.Hold();
    Fighter(actor).Health = 1;
  }
  // The slot in hand, and its rounds.
  std::tuple<int, int, int> AsTheServerCounts() {
    const auto held = Server.Hold();
    server::Fighter& me = Fighter();
    // The numbers are copied into the tuple while the hold still stands.
    return {me.Slot, me.InHand()->Loaded, me.InHand()->Reserve};
  }
  static std::string StateOfHands() {
    // One line of text covers the hands and all weapons, so a single comparison finds any
    // difference and a failure prints both states in full.
    const ShotController& hands = *Me().ShotController();
    std::string text = Format("free {0}, fires {1}, sight {2} {3}", hands.AreHandsFree(), hands.IsShooting(),
                              hands.Zoom(), Me().MotionState().Aim);
    for (const auto& weapon : Weapons().Weapons()) {
      text += Format("; {0} {1} {2}/{3}, shown {4}", weapon->SystemName(), weapon->CurrentState(), weapon->LoadedAmmo(),
                     weapon->AmmoReserve(), weapon->WeaponView()->VisualState());
    }
    return text;
  }
  // One model shows, it hits, and he and the server agree.
  void ExpectWorkingWeapon() {
    // This check fires a round itself. The enemy must therefore be within reach, and counts noted
    // before it are out of date afterwards.
    Settle();
    for (const auto& weapon : Weapons().Weapons()) {
      EXPECT_EQ(weapon->WeaponView()->Owner().ActiveInHierarchy(), weapon.get() == &InHand()) << weapon->SystemName();
    }
    EXPECT_FALSE(HitsOfOnePull().empty());
    // The shot has settled by now, so both sides must have booked it: slot 0 with 29 rounds loaded
    // and 90 in reserve has to read the same on the server.
    EXPECT_EQ(AsTheServerCounts(),
              std::tuple(int{InHand().SlotIndex()}, InHand().LoadedAmmo(), InHand().AmmoReserve()));
  }
  void PickUp(int weaponID) {
    // The weapon gets time to fall and come to rest before its place is read.
    RunSeconds(2);
    const auto drops = Battle().DroppedWpnCtrl()->Drops();
    ASSERT_EQ(drops.size(), 1);
    const Vec3 place = drops[0]->Owner().Position();
    EXPECT_NEAR(place.y, 0, 0.3f);
    // He stops 0.9 short of it, so that he looks at the weapon from the side and the button
    // appears. Afterwards he returns to HERE, from where the distances to the enemy are reckoned.
    GoTo({place.x - 0.9f, HERE.y, place.z});
    LookAt(place);
    Player.WaitFor("PickUp/Glass");
    Screenshot(Format("Dropped{0}", weaponID));
    Player.Tap("PickUp/Glass");
    GoTo(HERE);
    Settle();
  }

  // The puppet belongs to the battle fixture, and this pointer is set anew with each battle.
  test::Puppet* _enemy = nullptr;
  std::vector<PlayerHitZone> _hits;
};

class GunsInBattleTest : public WeaponsInBattleTest, public testing::WithParamInterface<int> {};

TEST_P(GunsInBattleTest, HitsRunsEmptyReloadsAndIsDroppedAndPickedUp) {
  Begin(GetParam());
  const int magazine = InHand().MaxLoadedAmmo();
  const int slot = InHand().SlotIndex();

  // From the front his arms would be in the way.
  _enemy->StandAt(NEARBY, 90);
  Player.Hold("c");
  for (const auto& [bone, zone] : {std::pair(HumanBone::Head, PlayerHitZone::HEAD),
                                   {HumanBone::Spine, PlayerHitZone::BASE},
                                   {HumanBone::LeftLowerLeg, PlayerHitZone::LEFT_LEG}}) {
    Me().ShotController()->SetZoom(true);
    RunSeconds(0.8f);
    // One pull can report several zones, so the zone aimed at has to be among them and need not be
    // alone.
    EXPECT_THAT(HitsOfOnePull(bone), testing::Contains(zone)) << NameOf(bone);
  }
  Me().ShotController()->SetZoom(false);
  Player.Hold("c");

  AimAt(HumanBone::Spine);
  // He keeps the trigger down until the empty magazine makes the gun reload without being asked.
  FireUntil([] { return InHand().IsReloading(); });
  Settle();
  EXPECT_EQ(InHand().LoadedAmmo(), magazine);
  ExpectWorkingWeapon();

  // This is read after the check above has fired its shot. The gun must come back from the ground
  // with the same number of rounds.
  const int loaded = InHand().LoadedAmmo();
  // He turns away from the enemy, who stands along x, and throws the gun along z.
  LookAt(HERE + Vec3(0, 1, 5));
  EXPECT_TRUE(Me().ShotController()->DropCurrentWeapon());
  Settle();
  EXPECT_FALSE(Weapons().HasSlot(slot));
  ExpectWorkingWeapon();
  PickUp(GetParam());
  EXPECT_EQ(std::pair(int{InHand().WeaponID()}, InHand().LoadedAmmo()), std::pair(GetParam(), loaded));
  EXPECT_TRUE(Battle().DroppedWpnCtrl()->Drops().empty());
  ExpectWorkingWeapon();
}

INSTANTIATE_TEST_SUITE_P(Kinds, GunsInBattleTest,
                         testing::Values(HAND_GUN, RIFLE, GATLING, SHOTGUN, TWO_BARRELS, SNIPER, SUBMACHINE));

class BladesInBattleTest : public WeaponsInBattleTest, public testing::WithParamInterface<int> {};

TEST_P(BladesInBattleTest, StrikesOnceWithinReachAlsoFromBehindAGun) {
  Begin(GetParam(), THERE);
  // From HERE the blade does not reach THERE. From 1.2 away it does, and one pull must count as
  // one strike.
  EXPECT_TRUE(HitsOfOnePull().empty());
  GoTo(THERE - Vec3(1.2f, 0, 0));
  EXPECT_EQ(HitsOfOnePull().size(), 1);

  Draw(0);
  // The quick stab does not go through HitsOfOnePull, so the list is cleared by hand.
  _hits.clear();
  Player.Tap("KnifeAttack");
  RunSeconds(0.3f);
  Screenshot(Format("QuickBlade{0}", GetParam()));
  Settle();
  EXPECT_EQ(_hits.size(), 1);
  // After the stab the gun he held before must be back in his hand.
  EXPECT_EQ(InHand().WeaponID(), RIFLE);
  ExpectWorkingWeapon();
}

INSTANTIATE_TEST_SUITE_P(Kinds, BladesInBattleTest, testing::Values(KNIFE, BOATHOOK));

TEST_F(WeaponsInBattleTest, HeTakesTheWeaponOfWhomHeHasKilledAndHasHisOwnInTheNextLife) {
  Server.Set("battle rules/health=100");
  Begin(SUBMACHINE, THERE);
  // This changes what the next to join will carry, so the victim brings the shotgun that is picked
  // up later.
  Server.Equip({.Weapons = {SHOTGUN}});
  JoinPuppet();  // who joins next is an enemy again
  test::Puppet& victim = JoinPuppet();
  _enemy->StandAt(THERE + Vec3(0, 0, 3));
  Spawn(victim, NEARBY);
  Kill(victim);
  PickUp(SHOTGUN);
  EXPECT_EQ(InHand().WeaponID(), SHOTGUN);
  // The weapon's data is copied under the hold, because it is used again after the life in which
  // he carried it.
  const engine::Parameters shotgun = [this] {
    const auto held = Server.Hold();
    return Fighter().InHand()->Data;
  }();
  Spawn(victim, NEARBY);
  RunSeconds(1);
  EXPECT_GT(InHand(Body(victim)).WeaponView()->Owner().Position().y, 0.7f)
      << "the one that lay there serves again, and no longer falls";

  // His own equipment is put back before he dies, so that the next life begins with the submachine
  // gun.
  Server.Equip({.Weapons = {SUBMACHINE}});
  DieBy(*_enemy, WeaponType::SUB_MACHINE_GUN);
  // The answer to a pick reaches him while he is dead, and must not put the shotgun into his next
  // life.
  Battle().PickDroppedWeapon(0, shotgun, {}, {});  // as if its model had loaded too late
  Spawn();
  _enemy->StandAt(NEARBY);
  EXPECT_EQ(InHand().WeaponID(), SUBMACHINE);
  ExpectWorkingWeapon();
}

TEST_F(WeaponsInBattleTest, WhoPicksUpAnEmptyGunDrawsOneThatFires) {
  Server.Set("weapons/41/loaded=1");
  Server.Set("weapons/41/rounds=1");
  Begin(RIFLE);
  // With a single round in the rifle, one shot by the enemy leaves nothing in it to load, and the
  // rifle is then dropped in that state.
  _enemy->Shoot(Me().ActorID());
  _enemy->Link.SendDropWeapon(0, {NEARBY, {}}, _enemy->Link.GetServerTimestamp());
  PickUp(RIFLE);
  EXPECT_EQ(Weapons()[0]->LoadedAmmo(), 0);
  EXPECT_EQ(InHand().WeaponID(), HAND_GUN);
  ExpectWorkingWeapon();
}

TEST_F(WeaponsInBattleTest, EachLifeBeginsWithTheWeaponsOfTheFirst) {
  // The client logs these lines when the server misbehaves, so they are allowed beforehand.
  for (const char* line : {"returnCode", "[FLWC.HardSwitchWeapon"}) {
    Allow(line);
  }
  Begin(SNIPER, HERE + Vec3(1.2f, 0, 0));
  const std::string first = StateOfHands();
  // Each deed leaves something unfinished at the moment of death: a raised sight, a lost weapon
  // with a reload under way, or requests that are never answered.
  const std::pair<const char*, std::function<void()>> deeds[] = {
      {"he aims",
       [&] {
         Player.Tap("BottomRight/Aim");
         RunSeconds(0.8f);
       }},
      {"he has thrown his sidearm away, and reloads",
       [&] {
         Pull(1);
         Draw(1);
         Me().ShotController()->DropCurrentWeapon();
         Settle();
         Player.Hold("r");
       }},
      {"his link hangs while he draws and reaches for a grenade", [&] {
         Break(Operation::SwitchWeapon, {.What = Fault::Kind::Ignore});
         Draw(1);
         Break(Operation::LaunchGrenadeBattleUnit, {.What = Fault::Kind::Ignore});
         Player.Tap("ExplosiveGrenade");
       }}};
  for (const auto& [deed, begin] : deeds) {
    SCOPED_TRACE(deed);
    begin();
    // The trigger is down while he dies and is released before he spawns, so a press must not
    // carry over into the new life.
    Player.Press(TRIGGER);
    Weaken(Me().ActorID());
    DieBy(*_enemy, WeaponType::SNIPER_RIFLE);
    Player.Lift(TRIGGER);
    Spawn();
    RunSeconds(1);
    EXPECT_EQ(StateOfHands(), first);
  }
  // This switch is refused, so asking for slot 1 must leave the sniper rifle in his hand and in
  // working order.
  Break(Operation::SwitchWeapon, {});
  Draw(1);
  EXPECT_EQ(InHand().WeaponID(), SNIPER) << "that refusal was for this life";
  ExpectWorkingWeapon();
}

TEST_F(WeaponsInBattleTest, TheSecondBattleBeginsLikeTheFirst) {
  Begin(SNIPER);
  // The state covers scores, rewards, drops, people met and targets besides the hands, so whatever
  // outlives the first battle shows up as a difference.
  const auto state = [] {
    const GameScore& score = *Battle().GameScore();
    const ScorePlayer& me = *score.GetPlayer(Me().UserID());
    return Format("{0}; kills {1}, deaths {2}, points {3}, rewards {4}, drops {5}, others {6}, met {7}, in sight {8}",
                  StateOfHands(), me.Kills(), me.Deaths(), score.GetTeamPoints(BattleTeam::Swat),
                  Battle().AllReceivedRewards().size(), Battle().DroppedWpnCtrl()->Drops().size(),
                  Battle().ThirdLookPlayersCount(),
                  FriendsTempDateManager::Instance().LastBattle.LastBattlePlayers().size(),
                  ShotAssistant::GetTargets(Battle(), nullptr, *Battle().GameMode()).size());
  };
  const std::string first = state();
  // A kill, a death, spent rounds, a raised sight and a reload under way all mark the first battle
  // before he leaves it.
  Weaken(_enemy->Actor);
  Kill(*_enemy);
  Spawn(*_enemy, NEARBY);
  Weaken(Me().ActorID());
  DieBy(*_enemy, WeaponType::SNIPER_RIFLE);
  Spawn();
  Settle();
  Player.Tap("BottomRight/Aim");
  RunSeconds(0.8f);
  AimAt(HumanBone::Spine);
  Pull(1);
  Player.Hold("r");
  LeaveByMenu();
  // The puppets of the first battle are gone after this, so _enemy must not be used until the next
  // line sets it.
  Puppets.clear();

  _enemy = &CreateBattle(GameModeType::TEAM_DEATHMATCH);
  Spawn();
  Spawn(*_enemy, NEARBY);
  Settle();
  Draw(0);
  EXPECT_EQ(state(), first);
  EXPECT_TRUE(FriendsTempDateManager::Instance().LastBattle.Contain(_enemy->UserID));
}

TEST_F(WeaponsInBattleTest, WhoRunsOutOfEverythingEndsWithHisKnife) {
  Server.Set("weapons/41/rounds=40");
  Server.Set("weapons/31/rounds=14");
  // The enemy is just 1.2 away, so that the knife he ends up with can reach him too.
  Begin(RIFLE, HERE + Vec3(1.2f, 0, 0));
  // The 60 pulls are a bound for the case that he never gets to the knife. Normally the loop ends
  // as soon as a cold weapon is in his hand.
  for (int pulls = 0; pulls < 60 && !InHand().IsColdWeapon(); ++pulls) {
    AimAt(HumanBone::Spine);
    Pull(0.6f);
  }
  EXPECT_EQ(InHand().WeaponID(), KNIFE);
  EXPECT_FALSE(Weapons().HasWeaponWithAmmo(false));
  ExpectWorkingWeapon();
}

TEST_F(WeaponsInBattleTest, AnEmptyRifleGivesWayToTheSidearmWhenHeWantsIt) {
  Server.Set("weapons/41/loaded=5");
  Server.Set("weapon types/*/drawing=100");
  Begin(RIFLE);
  // This has to come after Begin, which turns the automatic switch off.
  OptionsManager::SetAutoSwitchWeapon(true);
  AimAt(HumanBone::Spine);
  FireUntil([] { return InHand().WeaponID() == HAND_GUN; });
  ExpectWorkingWeapon();
  Draw(0);
  // The rifle was put away empty, so drawing it again must load it without a press of the reload
  // key.
  EXPECT_EQ(InHand().LoadedAmmo(), InHand().MaxLoadedAmmo());

  // Who takes the rifle back at once keeps it, though a shot of the sidearm is confirmed only then.
  FireUntil([] { return InHand().WeaponID() == HAND_GUN; });
  // The check runs until the period for an automatic change is over, since the unwanted switch
  // could come at any frame of it.
  const float end = engine::Time::Now() + ShotController::WeaponAutoChangePeriod;
  WaitForFreeHands();
  // The sidearm's shot is confirmed 200 milliseconds late, which is after he has asked for the
  // rifle.
  Break(Operation::Shot, {.What = Fault::Kind::Delay, .Milliseconds = 200});
  Pull();
  // ChangeWeapon counts slots from 1, unlike Draw, so 1 is the rifle here and 3 is the knife in
  // the tests below.
  EXPECT_TRUE(Me().ShotController()->ChangeWeapon(1));
  for (; engine::Time::Now() < end; Run()) {
    ASSERT_EQ(InHand().WeaponID(), RIFLE) << "he has just asked for it";
  }
}

TEST_F(WeaponsInBattleTest, WhoPicksUpAnotherWhileHeReloadsKeepsBothInOrder) {
  Begin(RIFLE);
  LookAt(HERE + Vec3(0, 1, 5));
  ASSERT_TRUE(Me().ShotController()->DropCurrentWeapon());
  Settle();
  AimAt(HumanBone::Spine);
  // Fewer than three rounds are left, so a count above three later on can come from the reload
  // alone.
  FireUntil([] { return InHand().LoadedAmmo() < 3; });
  RunSeconds(2);
  const Vec3 place = Battle().DroppedWpnCtrl()->Drops().at(0)->Owner().Position();
  // The steps of PickUp are written out here, because the reload has to begin between the button's
  // appearance and the tap on it.
  GoTo({place.x - 0.9f, HERE.y, place.z});
  LookAt(place);
  Player.WaitFor("PickUp/Glass");
  Player.Hold("r");
  Player.WaitUntil([] { return InHand().LoadedAmmo() > 3; }, "the server has begun to reload it");
  Player.Tap("PickUp/Glass");
  GoTo(HERE);
  Settle();
  EXPECT_EQ(InHand().WeaponID(), RIFLE);
  ExpectWorkingWeapon();
  Draw(1);
  ExpectWorkingWeapon();
}

TEST_F(WeaponsInBattleTest, AnEmptyGunReloadsByItselfEvenIfHisHandsAreBusyJustThen) {
  Server.Set("weapons/41/loaded=1");
  Begin(RIFLE, HERE + Vec3(1.2f, 0, 0));
  AimAt(HumanBone::Spine);
  Player.Tap("KnifeAttack");
  // The loop waits first for the stab to begin and then for it to end. The pull that follows
  // empties the gun while his hands are barely free.
  for (const bool stabs : {true, false}) {
    Player.WaitUntil([=] { return Weapons().CurrentKnife()->IsInAction() == stabs; }, "he has stabbed");
  }
  Pull();
  Settle();
  RunSeconds(3);
  EXPECT_EQ(InHand().LoadedAmmo(), 1);
}

TEST_F(WeaponsInBattleTest, SoDoesASniperRifleWhoseLastShotIsConfirmedWhileTheBoltIsWorked) {
  Server.Set("weapons/101/loaded=1");
  Begin(SNIPER);
  AimAt(HumanBone::Spine);
  // The answer takes longer than the trigger is held, 600 against 500 milliseconds, so the
  // magazine counts as empty after he has let go.
  Break(Operation::Shot, {.What = Fault::Kind::Delay, .Milliseconds = 600});
  Pull(0.5f);
  Player.WaitUntil([] { return InHand().LoadedAmmo() == 0; }, "the server has heard of it");
  RunSeconds(5);
  EXPECT_EQ(InHand().LoadedAmmo(), 1);
}

TEST_F(WeaponsInBattleTest, ARifleThatIsPutAwayWhileItsBoltIsWorkedIsLoaded) {
  Begin(RIFLE);
  AimAt(HumanBone::Spine);
  FireUntil([] { return InHand().IsReloading(); });
  // The reload has filled the magazine but the bolt is still being worked, and switching now must
  // not lose the rounds.
  Player.WaitUntil([] { return InHand().IsBolt(); }, "the magazine is in");
  Draw(1);
  Draw(0);
  EXPECT_EQ(InHand().LoadedAmmo(), InHand().MaxLoadedAmmo());
  ExpectWorkingWeapon();

  // Another server may count it as cut short.
  const BattleWeapon& rifle = InHand();
  Draw(1);
  // The rifle is out of his hand by now, so the answer has to find it by its id. The client must
  // take over the 2 and 30 even though it had counted a full magazine.
  Battle().InterruptReloading(WeaponAmmoData{RIFLE, 2, 30});
  EXPECT_EQ(std::pair(rifle.LoadedAmmo(), rifle.AmmoReserve()), std::pair(2, 30)) << "he would fire blanks";
}

TEST_F(WeaponsInBattleTest, AWeaponThatFallsFromTheRoofIsPickedUpFromTheQuay) {
  Begin(SNIPER);
  // He stands 4.3 high and looks up and outwards, so the rifle flies over the edge. The distance
  // checked below shows that it did not stay beside him.
  GoTo({-15, 4.3f, -24});
  LookAt({-14, 8, -15});
  ASSERT_TRUE(Me().ShotController()->DropCurrentWeapon());
  RunSeconds(5);
  const Vec3 place = Battle().DroppedWpnCtrl()->Drops().at(0)->Owner().Position();
  EXPECT_GT(Distance(place, Me().Owner().Position()), 8);
  GoTo({place.x, HERE.y, place.z + 1.5f});
  Player.Tap("PickUp/Glass");
  Settle();
  EXPECT_EQ(InHand().WeaponID(), SNIPER);
}

TEST_F(WeaponsInBattleTest, WhoDropsOneAndAsksForAnotherAtOnceGetsThat) {
  Begin(RIFLE, HERE + Vec3(1.2f, 0, 0));
  LookAt(HERE + Vec3(0, 1, 5));
  ASSERT_TRUE(Me().ShotController()->DropCurrentWeapon());
  // The request comes before the drop has settled, so it competes with the weapon that would be
  // drawn in place of the lost one.
  ASSERT_TRUE(Me().ShotController()->ChangeWeapon(3));
  Settle();
  EXPECT_EQ(InHand().WeaponID(), KNIFE);
  ExpectWorkingWeapon();
  // Skipping 20 seconds of battle time lets the dropped weapon expire without waiting for it.
  Server.SkipBattleTime(20'000);
  RunSeconds(1);
  EXPECT_TRUE(Battle().DroppedWpnCtrl()->Drops().empty()) << "it has had its time";
}

TEST_F(WeaponsInBattleTest, SoDoesWhoAsksForTheLostOneBefore) {
  Begin(RIFLE, HERE + Vec3(1.2f, 0, 0));
  LookAt(HERE + Vec3(0, 1, 5));
  ASSERT_TRUE(Me().ShotController()->DropCurrentWeapon());
  // Slot 1 has just been emptied, yet both requests are accepted and the later one must win.
  for (const int slot : {1, 3}) {
    ASSERT_TRUE(Me().ShotController()->ChangeWeapon(slot, true));
  }
  Settle();
  EXPECT_EQ(InHand().WeaponID(), KNIFE);
  ExpectWorkingWeapon();
}

TEST_F(WeaponsInBattleTest, AMissIntoTheSkyTakesARound) {
  Begin(RIFLE);
  const int loaded = InHand().LoadedAmmo();
  LookAt(HERE + Vec3(2, 9, 0));
  Pull();
  Settle();
  EXPECT_LT(InHand().LoadedAmmo(), loaded);
  ExpectWorkingWeapon();
}

TEST_F(WeaponsInBattleTest, AutomaticFireShootsAtEnemiesOnlyAndWhileItIsOn) {
  Begin(RIFLE, THERE);
  // The second to join is on his own side, so the automatic fire must spare him.
  Spawn(JoinPuppet(), THERE + Vec3(0, 0, 3));
  const auto roundsSpentOn = [this](const Vec3& place) {
    const int loaded = InHand().LoadedAmmo();
    LookAt(place + Vec3::Up());
    RunSeconds(0.7f);
    // Looking up takes the target out of the sight and ends the fire before the rounds are
    // counted.
    LookAt(place + Vec3::Up() * 4);
    Settle();
    return loaded - InHand().LoadedAmmo();
  };
  EXPECT_EQ(roundsSpentOn(THERE), 0);
  OptionsManager::SetEnableAutoshot(true);
  EXPECT_EQ(roundsSpentOn(THERE + Vec3(0, 0, 3)), 0);
  // This point lies halfway between friend and enemy, where there is nobody to shoot at.
  EXPECT_EQ(roundsSpentOn(THERE + Vec3(0, 0, 1.5f)), 0);
  EXPECT_GT(roundsSpentOn(THERE), 3);
  EXPECT_FALSE(_hits.empty());
}

TEST_F(WeaponsInBattleTest, ASniperRifleThatFiresByItselfAimsFirst) {
  Begin(SNIPER);
  // He looks over the enemy's head at first, so turning the automatic fire on does not start the
  // aiming before the sight is up.
  LookAt(NEARBY + Vec3::Up() * 4);
  OptionsManager::SetEnableAutoshot(true);
  Me().ShotController()->SetZoom(true);
  RunSeconds(1);
  AimAt(HumanBone::Spine);
  Player.WaitUntil([] { return InHand().GetTargetTime() > 0.5f; }, "he has half aimed");
  EXPECT_TRUE(_hits.empty());
  Screenshot("SniperAims");
  Player.WaitUntil([this] { return !_hits.empty(); }, "it has fired", 2);
}

TEST_F(WeaponsInBattleTest, WhatTakesASnipersHandsLowersHisSightAndCallsHisShotOff) {
  Server.Set("killstreaks/*/cost=0");
  Begin(SNIPER, HERE + Vec3(1.2f, 0, 0), {RADAR});
  AimAt(HumanBone::Spine);
  for (const char* button : {"ExplosiveGrenade", "KnifeAttack", "Killstreak1"}) {
    const int rounds = InHand().LoadedAmmo();
    Player.Tap("BottomRight/Aim");
    RunSeconds(0.8f);
    ASSERT_TRUE(Me().MotionState().Aim);
    // The pull starts the aiming that comes before the shot, and the button pressed right after it
    // must cancel that shot.
    Pull();
    Player.Tap(button);
    RunSeconds(0.2f);
    EXPECT_FALSE(Me().MotionState().Aim) << button;
    // Three seconds give a shot that was merely put off the time to show itself in the count.
    RunSeconds(3);
    EXPECT_EQ(InHand().LoadedAmmo(), rounds) << button;
    EXPECT_EQ(InHand().GetTargetTime(), 0) << button;
  }
}

TEST_F(WeaponsInBattleTest, ASniperRifleFiresAsOftenAsTheShopSaysAndABipodAimsFaster) {
  constexpr int RATE = 45;  // a minute
  constexpr int BIPOD = 23;
  Server.Set("battle rules/health=100");
  // With 100 health a hand gun can kill him later, while a damage of 1 lets the enemy outlive all
  // the hits of this test.
  Server.Set(Format("weapons/{0}/damage=1", SNIPER));
  Begin(SNIPER);
  // Until the first shot, and from there to the next.
  const auto waits = [this] {
    AimAt(HumanBone::Spine);
    _hits.clear();
    // The first time holds the aiming. The second runs from hit to hit with the trigger down, so
    // it shows the rate of fire: 45 a minute are 1.33 seconds apart.
    const float begin = engine::Time::Now();
    Player.Press(TRIGGER);
    Player.WaitUntil([this] { return _hits.size() == 1; }, "it has fired", 2);
    const float first = engine::Time::Now();
    Player.WaitUntil([this] { return _hits.size() == 2; }, "it has fired again", 3);
    Player.Lift(TRIGGER);
    return std::pair(first - begin, engine::Time::Now() - first);
  };
  const auto [plain, next] = waits();
  EXPECT_NEAR(next, 60.0f / RATE, 0.1f);
  {
    const auto held = Server.Hold();
    (*Server.TheWorld().Find(Me().UserID())->Owned("we", SNIPER))["s3"] = BIPOD;
  }
  // The bipod was written into the server's record, and it takes effect with the weapons he gets
  // in the next life.
  DieBy(*_enemy, WeaponType::HAND_GUN);
  Spawn();
  Settle();
  const auto [supported, afterThat] = waits();
  EXPECT_LT(supported, plain - 0.05f);
  EXPECT_NEAR(afterThat, next, 0.05f);
}

TEST_F(WeaponsInBattleTest, TheAimAssistDrawsToEnemiesOnlyAndWhileItIsOn) {
  Begin(RIFLE, THERE);
  Spawn(JoinPuppet(), THERE + Vec3(0, 0, 5));
  const auto degreesDrawnFrom = [this](const Vec3& point) {
    LookAt(point + Vec3::Up() * 1.3f);
    // He gives no input for the following second, so a change of this angle is the assistant's
    // doing.
    const float yaw = Me().Owner().Angles().y;
    RunSeconds(1);
    return Me().Owner().Angles().y - yaw;
  };
  EXPECT_NEAR(degreesDrawnFrom(THERE + Vec3(0, 0, 0.35f)), 0, 0.01f);
  OptionsManager::SetEnableAutoaim(true);
  // Looking 0.35 past the enemy on one side must turn him one way, and on the other side the
  // opposite way, so both turns lead back to the enemy.
  EXPECT_GT(degreesDrawnFrom(THERE + Vec3(0, 0, 0.35f)), 0.5f);
  EXPECT_LT(degreesDrawnFrom(THERE - Vec3(0, 0, 0.35f)), -0.5f);
  // This is the same 0.35 beside the friend, who stands 5 further on and must not attract the aim.
  EXPECT_NEAR(degreesDrawnFrom(THERE + Vec3(0, 0, 5.35f)), 0, 0.01f);
  Weaken(_enemy->Actor);
  Kill(*_enemy);
  EXPECT_NEAR(degreesDrawnFrom(THERE + Vec3(0, 0, 0.35f)), 0, 0.01f);
}

// The weapons that only a killstreak brings.
class KillstreakWeaponsInBattleTest : public WeaponsInBattleTest {
 protected:
  static constexpr int ROCKETS = 3, SHIELD = 7, FLAMER = 9;

  KillstreakWeaponsInBattleTest() {
    Server.Set("killstreaks/*/cost=0");
    Server.Set("killstreaks/*/seconds=200");
    // The launcher's test goes through six faults with two or three pulls each, 18 at most, so 20
    // rounds last to its end.
    Server.Set("killstreaks/3/ammo=20");
  }
  void Take(const char* button) {
    Player.Tap(button);
    Player.WaitUntil([] { return InHand().IsKillStreak(); }, "he holds it");
    Settle();
  }
};

TEST_F(KillstreakWeaponsInBattleTest, HitWhereHeAimsAndAreNeitherPutAwayNorDropped) {
  Server.Set("battle rules/health=300");
  Begin(RIFLE, NEARBY, {FLAMER, SHIELD});
  for (const char* button : {"Killstreak1", "Killstreak2"}) {
    SCOPED_TRACE(button);
    Take(button);
    _enemy->StandAt(NEARBY, 90);
    RunSeconds(1);
    EXPECT_THAT(HitsOfOnePull(HumanBone::Head), testing::Contains(PlayerHitZone::HEAD));
    EXPECT_THAT(HitsOfOnePull(HumanBone::Spine), testing::Contains(PlayerHitZone::BASE));
    // Asking for another slot must do nothing while a killstreak weapon is held, and neither must
    // dropping it.
    Draw(1);
    EXPECT_FALSE(Me().ShotController()->DropCurrentWeapon());
    EXPECT_TRUE(InHand().IsKillStreak());

    DieBy(*_enemy);
    Spawn();
    // Whatever lies on the ground after his death may be an ordinary weapon but not the
    // killstreak's. The loop also passes when nothing was dropped.
    for (const auto& drop : Battle().DroppedWpnCtrl()->Drops()) {
      EXPECT_THAT(drop->Name(), testing::StartsWith("MG_"));
    }
    EXPECT_EQ(InHand().WeaponID(), RIFLE);
  }
}

TEST_F(KillstreakWeaponsInBattleTest, BadAnswersNeverLeaveALaunchersTriggerDead) {
  Begin(RIFLE, THERE, {ROCKETS});
  Take("Killstreak1");
  for (const char* line : {"returnCode", "[FLWC.ProcessReloadingData]"}) {
    Allow(line);
  }
  const auto hurts = [this] {
    const auto health = Body(*_enemy).Health();
    AimAt(HumanBone::Spine);
    Pull();
    // The pause covers the rocket's flight and a reload, even with an answer that is 900
    // milliseconds late.
    RunSeconds(4.5f);
    return Body(*_enemy).Health() < health;
  };
  for (const Operation operation : {Operation::SpecialShot, Operation::ReloadWeapon}) {
    for (const Fault::Kind kind : {Fault::Kind::Delay, Fault::Kind::Refuse, Fault::Kind::Ignore}) {
      SCOPED_TRACE(Format("{0}, fault {1}", operation, static_cast<int>(kind)));
      Break(operation, {.What = kind, .Milliseconds = 900});
      // This pull is the one that meets the fault, so its outcome is left open.
      hurts();
      EXPECT_TRUE(hurts() || hurts()) << "at the latest after a pull that asks for the reload again";
      EXPECT_EQ(std::get<1>(AsTheServerCounts()), InHand().LoadedAmmo());
      EXPECT_EQ(std::get<2>(AsTheServerCounts()), InHand().AmmoReserve());
    }
  }
}

// The battle's clock has 31 bits, and begins anew every 25 days.
class ClockWrapTest : public WeaponsInBattleTest {
 protected:
  // Counted in milliseconds, 2,147,483,647 is a little under 24.9 days.
  static constexpr int LAST = std::numeric_limits<int>::max();

  static int Now() { return BattleServerTimeManager::ServerTimestamp(); }
  void BeginJustBeforeTheWrap(int milliseconds) {
    // The clock is set 25 seconds before its end, which leaves Begin time to launch and spawn
    // before it wraps.
    Server.SetBattleTime(LAST - 25'000);
    Begin(RIFLE);
    // Times before the wrap lie in the upper half of the range and times after it near zero, so
    // comparing with the half tells which side the clock is on.
    ASSERT_GT(Now(), LAST / 2);
    Player.WaitUntil([=] { return Now() > LAST - milliseconds; }, "the clock is about to wrap", 25);
  }
};

TEST_F(ClockWrapTest, ABurstAndAWalkGoOn) {
  BeginJustBeforeTheWrap(300);
  // The burst lasts 0.6 seconds and at most 0.3 are left, so it runs across the wrap.
  Pull(0.6f);
  ASSERT_LT(Now(), LAST / 2);
  ExpectWorkingWeapon();
  Player.Hold("s", 0.5f);
  RunSeconds(1);
  EXPECT_LT(Distance(Me().Owner().Position(), Me().SoldierController()->Position()), 0.01f);
}

TEST_F(ClockWrapTest, WhoHasJustDiedComesBack) {
  Server.Set("battle rules/health=100");
  BeginJustBeforeTheWrap(4000);
  DieBy(*_enemy);
  // He must have died before the wrap, so that the moment of his return lies beyond it.
  ASSERT_GT(Now(), LAST / 2);
  Player.WaitUntil([] { return !Me().IsDead(); }, "he is back by himself", 30);
}

class BadAnswersInBattleTest : public WeaponsInBattleTest,
                               public testing::WithParamInterface<std::tuple<int, Fault::Kind>> {};

TEST_P(BadAnswersInBattleTest, NeverLeaveTheHandsEmptyOrTheTriggerDead) {
  const auto [weaponID, kind] = GetParam();
  // The delay of 900 milliseconds is shorter than the one-second waits below, so a late answer has
  // arrived before the weapon is checked.
  const Fault fault{.What = kind, .Milliseconds = 900};
  Server.Set("battle rules/drop time=60");  // a pick that is never answered keeps his hands for a while
  Begin(weaponID);
  for (const char* line : {"returnCode", "[FLWC.HardSwitchWeapon", "[FLWC.ProcessReloadingData]"}) {
    Allow(line);
  }
  {
    SCOPED_TRACE("a shot");
    Break(Operation::Shot, fault);
    // This shot meets the fault and may or may not hit, so its result is not looked at.
    HitsOfOnePull();
    RunSeconds(1);
    ExpectWorkingWeapon();
  }
  {
    SCOPED_TRACE("the reload of an empty magazine");
    Break(Operation::ReloadWeapon, fault);
    FireUntil([] { return InHand().IsReloading(); });
    RunSeconds(1);
    Settle();
    // A reload that was refused or never answered leaves the gun empty, and another pull asks for
    // it again.
    Pull();
    ExpectWorkingWeapon();
  }
  {
    SCOPED_TRACE("a reload that a switch overtakes");
    Break(Operation::ReloadWeapon, fault);
    Player.Hold("r");
    // He switches 0.2 seconds into the reload, so a late answer finds another weapon in his hand.
    RunSeconds(0.2f);
    Draw(1);
    RunSeconds(1);
    ExpectWorkingWeapon();
    Draw(0);
    ExpectWorkingWeapon();
  }
  {
    SCOPED_TRACE("a switch");
    Break(Operation::SwitchWeapon, fault);
    Draw(1);
    RunSeconds(1);
    // After a faulty switch either weapon may be in his hand, so at first it merely has to hit.
    // The full check follows the next switch.
    EXPECT_FALSE(HitsOfOnePull().empty());
    Draw(0);
    ExpectWorkingWeapon();
  }
  {
    SCOPED_TRACE("a drop and a pick");
    Break(Operation::DropWeapon, fault);
    // The first drop meets the fault and may fail, so a second is tried if the slot is still
    // filled.
    for (int attempts = 0; attempts < 2 && Weapons().HasSlot(0); ++attempts) {
      LookAt(HERE + Vec3(0, 1, 5));
      Me().ShotController()->DropCurrentWeapon();
      RunSeconds(1);
      ExpectWorkingWeapon();
    }
    Break(Operation::PickDroppedWeapon, fault);
    // A pick gets a second try as well, unless the weapon has already gone from the ground.
    for (int attempts = 0; attempts < 2 && !Battle().DroppedWpnCtrl()->Drops().empty(); ++attempts) {
      PickUp(weaponID);
      RunSeconds(1);
      ExpectWorkingWeapon();
    }
    // An answer without the weapon says that it is gone.
    EXPECT_EQ(InHand().WeaponID(), kind == Fault::Kind::Refuse ? HAND_GUN : weaponID);
  }
}

INSTANTIATE_TEST_SUITE_P(Kinds, BadAnswersInBattleTest,
                         testing::Combine(testing::Values(RIFLE, SHOTGUN),
                                          testing::Values(Fault::Kind::Delay, Fault::Kind::Refuse,
                                                          Fault::Kind::Ignore)));

}  // namespace
