/*
 * Follows grenades, boosters and killstreaks through a whole battle on a real server, seen by
 * their owner, by a scripted enemy or by a second client. A test usually equips everybody, starts
 * a battle, taps a button and waits for the state, unit or effect that the server's answers bring
 * about. Most end by checking two things: nothing is left in the scene, and the rifle is back in
 * hand and fires. The later tests break, delay or drop the server's answers, or let the owner die
 * or leave, to catch hands that stay bound and units that stay behind.
 */
#include "battle/avatar/appearance/PlayerAppearance.h"
#include "battle/core/bomb/BombGameMode.h"
#include "battle/hud/infopanels/InfoProgressBars.h"
#include "battle/presentation/effects/BattleEffectManager.h"
#include "battle/presentation/unit_effects/BaseBattleUnitParticleEffect.h"
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "battle/units/BattleUnitViewBase.h"
#include "battle/units/BattleUnitsManager.h"
#include "battle/units/boosters/BoosterController.h"
#include "battle/units/grenades/IBaseGrenadesController.h"
#include "battle/units/killstreaks/BattleKillstreaksController.h"
#include "battle/units/killstreaks/BattleKillstreaksManager.h"
#include "battle/units/kinds/ArmedBattleUnit.h"
#include "battle/units/placement/PlacerObject.h"
#include "battle/weapons/BattleGrenade.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/ShotController.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "data/OptionsManager.h"
#include "data/config/Configuration.h"
#include "engine/audio/Audio.h"
#include "engine/audio/AudioSource.h"
#include "engine/math/Scalars.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Sprite.h"
#include "engine/text/Format.h"
#include "server/battle/Match.h"
#include "tests/support/BattleGameTest.h"
#include "tests/support/Hands.h"

namespace {

using Battle::Killstreaks::KillstreakRef;
using Battle::Killstreaks::KillstreakState;
using engine::Vec3;
using Operation = Vexil::Network::Nexar::Battle::OperationCode;
using test::Puppet;

// Grenades, boosters and killstreaks, from the button to the server and back. Each second brings a killstreak point.
class UnitsInBattleTest : public test::BattleGameTest {
 protected:
  static constexpr int ALL = 100;  // health
  static constexpr Vec3 FAR_OFF{9, 0.05f, -25};

  UnitsInBattleTest() : BattleGameTest({.Changes = {"battle rules/killstreak time=1"}}) {}

  // The player faces an enemy. Everybody has the outfit.
  Puppet& Begin(server::Outfit outfit, const Vec3& enemyPlace = THERE) {
    outfit.Level = 20;
    Server.Equip(outfit);
    Launch();
    Puppet& enemy = CreateBattle(GameModeType::TEAM_DEATHMATCH);
    Spawn();
    Spawn(enemy, enemyPlace);
    LookAt(enemyPlace + Vec3::Up() * 3);  // above him, or the gun fires by itself
    RunSeconds(1);
    return enemy;
  }
  // A real client plays in his team, and stands where it has spawned. The player watches over its shoulder; the enemy
  // isn't there yet.
  test::OtherClient& BeginBesideOther(server::Outfit outfit) {
    outfit.Level = 20;
    Server.Equip(outfit);
    // Without damage to oneself, the second client survives what it throws at its own feet or near
    // them.
    Server.Set("battle rules/own damage=0");
    Launch();
    test::OtherClient& other = LaunchOther();
    CreateBattle(GameModeType::TEAM_DEATHMATCH);
    // The other client is driven by its own script. Its eight seconds after "tap Battle" are for
    // loading, and it must have spawned before its place can be used on the next line.
    other.Do("tap Battle\nwait 8\ntap Fight\nwait 2");
    // In the teammate's own axes: 1.5 to his right and 1.5 behind him. The look then goes to a
    // point six units in front of him.
    Spawn(Teammate().PointToWorld({1.5f, 0, -1.5f}));
    LookAt(Teammate().PointToWorld({0, 1, 6}));
    return other;
  }
  // The last in the list is taken for the other client, so it must be asked for before another
  // player joins.
  static const engine::Object& Teammate() { return Battle().Players().back()->Owner(); }
  Puppet& BeginWith(int killstreakID, const Vec3& enemyPlace = THERE) {
    return Begin({.Killstreaks = {killstreakID}}, enemyPlace);
  }

  // Slot 0, which belongs to the button Killstreak1. A test that uses a second killstreak has to
  // fetch slot 1 itself.
  static KillstreakRef Killstreak() { return Me().BattleKillstreakCtrl()->GetKillstreak(0); }
  void PressKillstreak() {
    // Up to 70 seconds, since points come at one a second and the killstreak has to be paid for
    // first.
    Player.WaitUntil([] { return Me().BattleKillstreakCtrl()->CanLaunch(Killstreak()); }, "it is earned", 70);
    RunSeconds(0.2f);
    Player.Tap("Killstreak1");
  }
  void WaitFor(KillstreakState state, float seconds = 10) {
    Player.WaitUntil([state] { return Killstreak()->CurrentState() == state; }, "it is " + NameOf(state), seconds);
  }
  void WaitForGhost() {
    Player.WaitUntil([] { return engine::Object::FindFirst<PlacerObject>() != nullptr; }, "the ghost is there");
    RunSeconds(0.3f);
  }
  static const IBattleUnitsList& Units() { return *Battle().BattleUnitsManager(); }
  // The reference is to the first unit in the list and is good while that unit lives. Who watches
  // one until it is gone keeps a UnitRef instead.
  BattleUnitBase& WaitForUnit() {
    Player.WaitUntil([] { return !Units().Units().empty(); }, "the unit is there");
    return *Units().Units().front();
  }
  void WaitUntilDead(const Puppet& puppet, float seconds) {
    Player.WaitUntil([&puppet] { return !puppet.IsAlive; }, "the enemy is dead", seconds);
  }
  // Spoils a single answer: the tests ask for the same thing again afterwards and expect it to
  // work.
  void Refuse(Operation operation) { Server.Break(Format("battle/{0}", static_cast<int>(operation)), {}); }

  void ExpectNothingLeft(float seconds = 10) {
    // Looks for the objects in the scene and not for the battle's list of units, which can be
    // empty while a view or an effect is still visible.
    const auto isClear = [] {
      return engine::Object::FindAll<BattleUnitViewBase>().empty() && !engine::Object::FindFirst<PlacerObject>() &&
             engine::Object::FindAll<BaseBattleUnitParticleEffect>().empty();
    };
    Player.WaitUntil(isClear, "no unit, ghost or effect is left", seconds);
  }
  // He sees his own rifle, and it fires.
  void ExpectWeaponBack() {
    // Time for putting one thing away and drawing the rifle.
    RunSeconds(2.5f);
    ASSERT_FALSE(InHand().IsKillStreak());
    EXPECT_TRUE(InHand().WeaponView()->Owner().ActiveInHierarchy());
    // He looks at the ground two units beside him, so that the trial shots hit nobody.
    LookAt(Me().Owner().Position() + Vec3(-2, 0, 0));
    // Being visible isn't enough: the rifle must also lose rounds when the button is pressed.
    const int rounds = InHand().LoadedAmmo();
    Fire(0.3f);
    EXPECT_LT(InHand().LoadedAmmo(), rounds);
  }
  void ExpectOneThingInHand(float seconds) {
    // Asked in every frame, for two things in hand at once may show for just a moment.
    for (const float end = engine::Time::Now() + seconds; engine::Time::Now() < end; Run()) {
      ASSERT_THAT(test::ThingsInHand(Me()), testing::SizeIs(testing::Le(1)));
    }
  }
  void Fire(float seconds) {
    Player.Press("BottomRight/Fire");
    RunSeconds(seconds);
    Player.Lift("BottomRight/Fire");
    RunSeconds(0.2f);
  }
};

// ---- grenades

struct GrenadeCase {
  const char* Name;
  int ID;
  // The supply button on the HUD. Explosive and tactical grenades have separate ones.
  const char* Button;
  // Whether the enemy beside it must have lost health two seconds after the blow.
  bool Hurts;
  // The effect his body must report, or None if it must report none.
  ImpactType Impact;
};

// An EventTarget too, so that the test itself can be named as the listener of the enemy's effects.
class GrenadesInBattleTest : public UnitsInBattleTest,
                             public testing::WithParamInterface<GrenadeCase>,
                             public engine::EventTarget {};

TEST_P(GrenadesInBattleTest, IsThrownAndDoesItsWork) {
  const std::string name = GetParam().Name;
  Puppet& enemy = Begin({.Grenades = {GetParam().ID}}, FAR_OFF);
  ImpactType impact = ImpactType::None;
  // Registered before the throw, so that an effect that starts with the blow isn't missed.
  Body(enemy).OnEffectStart().Add(this, "", [&](auto&, ImpactType type, std::uint8_t) { impact = type; });
  LookAt(HERE + Vec3(4.5f, 0, 0));
  Player.Tap(GetParam().Button);
  RunSeconds(0.4f);
  Screenshot(name + "Throw");
  const BattleUnitBase& grenade = WaitForUnit();
  RunSeconds(0.3f);
  LookAt(HERE + Vec3(8, 1, 3));
  Screenshot(name + "Flight");
  // He runs to it, and stands facing it.
  for (int frame = 0; frame < 200 && !engine::Object::FindFirst<BaseBattleUnitParticleEffect>(); ++frame) {
    // Just x follows the grenade, and z stays on its line. He stands 1.5 beyond it and is turned
    // by 270 degrees to look back at it, which a flash needs. The loop ends with the first effect
    // or after 200 frames.
    enemy.StandAt({grenade.CurrentPosition().x + 1.5f, 0.05f, FAR_OFF.z}, 270);
    Run();
  }
  RunSeconds(0.2f);
  Screenshot(name + "Blow");
  RunSeconds(2);
  Screenshot(name + "After");
  // An equality of two conditions: a flash or smoke must leave him at full health, just as the
  // others must hurt him.
  EXPECT_EQ(Body(enemy).Health() < ALL, GetParam().Hurts);
  EXPECT_EQ(impact, GetParam().Impact);
  // Longer than the usual ten seconds, because the effects of some kinds stay for a while.
  ExpectNothingLeft(25);
  EXPECT_TRUE(Units().Units().empty());
  ExpectWeaponBack();
}

TEST_P(GrenadesInBattleTest, BlowsWhereASecondClientSeesItLie) {
  BeginBesideOther({.Grenades = {GetParam().ID}}).Do(Format("tap {0}", GetParam().Button));
  WaitForUnit();
  // Keeps the unit alive for the test. It leaves the list when it bursts, and its position is read
  // until that frame.
  const IBattleUnitsList::UnitRef grenade = Units().Units().front();
  // This client just watches the grenade. It belongs to the one who threw it.
  EXPECT_TRUE(Units().GetControllableUnits().empty());
  Vec3 seen;
  engine::Ref<BaseBattleUnitParticleEffect> effect;
  for (int frame = 0; frame < 300 && !effect; ++frame) {
    // Read before each frame, so when the effect appears, seen holds the last place of the grenade
    // before it.
    seen = grenade->CurrentPosition();
    Run();
    effect = engine::Object::FindFirst<BaseBattleUnitParticleEffect>();
  }
  // The effect stands where the thrower's client saw the grenade.
  EXPECT_LT(Distance(effect->Owner().Position(), seen), 0.5f);
  RunSeconds(0.5f);
  Screenshot(Format("Others{0}", GetParam().Name));
  ExpectNothingLeft(25);
}

TEST_P(GrenadesInBattleTest, BouncesOffTheGroundUnlessItBurstsThere) {
  Begin({.Grenades = {GetParam().ID}}, FAR_OFF);
  // Aimed at the ground one unit ahead, so the grenade goes down from the start. A throw that rose
  // first would be taken for a bounce below.
  LookAt(HERE + Vec3(1, 0, 0));
  Player.Tap(GetParam().Button);
  WaitForUnit();
  const IBattleUnitsList::UnitRef grenade = Units().Units().front();
  std::vector<float> heights;
  // At most 60 heights, or fewer if the grenade is gone earlier.
  for (; !Units().Units().empty() && heights.size() < 60; Run()) {
    heights.push_back(grenade->CurrentPosition().y);
  }
  // Finds the first height that is smaller than its successor, the lowest point before it rises.
  // In 1.2, 0.5, 0.05, 0.3 that is 0.05.
  const auto landing = std::ranges::adjacent_find(heights, std::less());
  ASSERT_NE(landing, heights.end());
  EXPECT_LT(*landing, 0.3f);
  // A bounce has to lift it more than 0.2 above the landing: with 0.05 and then 0.3 it does. The
  // fire grenade, which bursts where it lands, must not.
  EXPECT_EQ(*std::max_element(landing, heights.end()) > *landing + 0.2f, GetParam().Impact != ImpactType::Fire);
  // A little below zero is tolerated, but it must not sink into the ground.
  EXPECT_GT(std::ranges::min(heights), -0.05f);
}

INSTANTIATE_TEST_SUITE_P(Kinds, GrenadesInBattleTest,
                         testing::Values(GrenadeCase{"Explosive", 10, "ExplosiveGrenade", true, ImpactType::None},
                                         GrenadeCase{"Spinning", 2, "ExplosiveGrenade", true, ImpactType::None},
                                         GrenadeCase{"Flash", 3, "TacticalGrenade", false, ImpactType::Blindness},
                                         GrenadeCase{"Smoke", 4, "TacticalGrenade", false, ImpactType::None},
                                         GrenadeCase{"Fire", 5, "TacticalGrenade", true, ImpactType::Fire},
                                         GrenadeCase{"Toxic", 6, "TacticalGrenade", true, ImpactType::Poison}),
                         [](const auto& info) { return info.param.Name; });

TEST_F(UnitsInBattleTest, AFlashThrownAheadBlindsOnlyWhoIsThere) {
  Puppet& enemy = Begin({.Grenades = {3}}, FAR_OFF);
  engine::EventTarget ear;
  bool isHeBlind = false;
  bool amIBlind = false;
  Body(enemy).OnEffectStart().Add(&ear, "his", [&](auto&&...) { isHeBlind = true; });
  Me().OnEffectStart().Add(&ear, "mine", [&](auto&&...) { amIBlind = true; });
  enemy.StandAt(FAR_OFF + Vec3(0, 0, 2), 90);  // it flies past him
  RunSeconds(1);
  // The target has the height of his own camera, so the throw is level and the grenade goes well
  // away from him.
  LookAt(Me().Camera()->Owner().Position() + Vec3(10, 0, 0));
  Player.Tap("TacticalGrenade");
  WaitForUnit();
  Player.WaitUntil([] { return Units().Units().empty(); }, "it has burst");
  RunSeconds(0.5f);
  Screenshot("FlashAhead");
  EXPECT_TRUE(isHeBlind);
  EXPECT_FALSE(amIBlind);
}

TEST_F(UnitsInBattleTest, AThrowLowersTheSightAndGivesTheWeaponBackWhenItFails) {
  ExpectComplaint("invalid response");
  Puppet& enemy = Begin({});
  // Taking the grenade in hand and throwing it are two requests. Either can be refused, and each
  // time the rifle must come back and no unit may appear.
  for (const Operation step : {Operation::LaunchGrenadeBattleUnit, Operation::ThrowGrenadeBattleUnit}) {
    Refuse(step);
    Me().ShotController()->SetZoom(true);
    Player.Tap("ExplosiveGrenade");
    // Checked right after the tap: the sight has to be lowered by the request itself and not by
    // the server's answer.
    EXPECT_FALSE(Me().ShotController()->Zoom());
    ExpectWeaponBack();
    EXPECT_TRUE(Units().Units().empty());
  }
  Player.Tap("ExplosiveGrenade");
  // He dies with the grenade asked for and not yet gone, so the next life must not begin with it.
  DieBy(enemy);
  Spawn();
  EXPECT_FALSE(Me().GrenadesCtrl()->IsAnyGrenadeInAction());
  ExpectWeaponBack();
  ExpectNothingLeft();
}

// ---- boosters

class BoostersInBattleTest : public UnitsInBattleTest, public testing::WithParamInterface<int> {};

TEST_P(BoostersInBattleTest, HealsAndGivesTheWeaponBack) {
  Puppet& enemy = Begin({.Boosters = {GetParam()}});
  // Healing can be seen just when something is missing. The pause gives each shot time to arrive
  // before his health is read again.
  while (Me().Health() > 60) {
    enemy.Shoot(Me().ActorID());
    RunSeconds(0.2f);
  }
  const int health = *Me().Health();
  const int armour = *Me().Armor();
  engine::EventTarget ear;
  bool isHeard = false;
  // Collected with |=, because a later sound would otherwise wipe out the one that was heard.
  engine::Audio::OnPlayed().Add(
      &ear, "", [&](auto&, const engine::AudioClip& clip, float) { isHeard |= clip.Name() == "Syringe"; });
  Player.Tap("Booster");
  RunSeconds(0.9f);
  EXPECT_TRUE(isHeard);
  Screenshot(Format("Booster{0}", GetParam()));
  ExpectWeaponBack();
  EXPECT_GT(Me().Health(), health);
  // Armour may rise with the ArmorMedkit alone. With the other boosters the test demands that it
  // doesn't.
  EXPECT_EQ(Me().Armor() > armour, Me().BoosterController()->CurrentBooster()->Type() == BoosterType::ArmorMedkit);
}

INSTANTIATE_TEST_SUITE_P(Kinds, BoostersInBattleTest, testing::Values(1, 2, 3));

// ---- killstreaks

constexpr int RADAR = 1, ANTI_RADAR = 2, ROCKETS = 3, TURRET = 4, CAR = 5, HELICOPTER = 6, SHIELD = 7, JUGGERNAUT = 8,
              FLAMER = 9;

class RadarsInBattleTest : public UnitsInBattleTest, public testing::WithParamInterface<int> {};

TEST_P(RadarsInBattleTest, IsLaunchedWithTheTabletAndRunsItsTime) {
  BeginWith(GetParam());
  PressKillstreak();
  RunSeconds(1);
  Screenshot("Tablet");
  // Launching takes the tablet in hand, and the killstreak runs from Activated on. By then the
  // rifle must be on its way back.
  WaitFor(KillstreakState::Activated);
  ExpectWeaponBack();
  Screenshot(NameOf(Killstreak()->Type()));
  WaitFor(KillstreakState::Finished, 15);
}

INSTANTIATE_TEST_SUITE_P(Kinds, RadarsInBattleTest, testing::Values(RADAR, ANTI_RADAR));

TEST_F(UnitsInBattleTest, ATurretIsPlacedKillsAndOutlivesItsOwner) {
  Puppet& enemy = BeginWith(TURRET, FAR_OFF);
  LookAt(HERE + Vec3(6, 0.6f, -1.5f));
  PressKillstreak();
  WaitForGhost();
  Screenshot("TurretGhost");
  Player.Tap("PlaceTurret");
  WaitForUnit();
  RunSeconds(0.9f);
  Screenshot("Turret");
  WaitUntilDead(enemy, 8);
  // He stands beside his own turret while it fires, and must come out of it unhurt.
  EXPECT_EQ(Me().Health(), ALL);
  ExpectWeaponBack();

  // The enemy comes back behind the owner and kills him. The turret has to stay in the list until
  // its own time is up.
  Spawn(enemy, HERE - Vec3(4, 0, 0));
  DieBy(enemy);
  EXPECT_EQ(Units().Units().size(), 1u);
  WaitFor(KillstreakState::Finished, 40);
  ExpectNothingLeft();
}

TEST_F(UnitsInBattleTest, WhoStopsForTheBombStillPlacesHisTurretWithEmptyHands) {
  Server.Set("killstreaks/*/cost=0");
  Server.Equip({.Level = 20, .Killstreaks = {TURRET}});
  Launch();
  const Vec3 site = BeginBesidePlantedBomb(1.5f);
  // The cast is to a reference, so it throws if the battle isn't played with a bomb.
  const auto& mode = dynamic_cast<GameLogic::GameMods::Bomb::BombGameMode&>(*Battle().GameMode());
  LookAt(site + Vec3(8, 0.6f, 0));
  PressKillstreak();
  WaitForGhost();
  Player.Press("Plant/HudButton");
  // Long enough to begin defusing and too short to finish it, since he lets go a second later.
  RunSeconds(1);
  EXPECT_EQ(mode.Bomb().State(), BombState::Defusion);
  Player.Lift("Plant/HudButton");
  RunSeconds(1);
  Screenshot("TurretGhostAfterBomb");
  // Giving up the bomb normally brings the weapon back. While the ghost waits to be placed, his
  // hands must stay empty instead.
  EXPECT_THAT(test::ThingsInHand(Me()), testing::IsEmpty());
  Player.Tap("PlaceTurret");
  WaitForUnit();
  ExpectWeaponBack();
}

TEST_F(UnitsInBattleTest, WhoOnlyTouchesTheBombHoldsNoWeaponBesideWhatHeHasAskedForBefore) {
  Server.Set("killstreaks/*/cost=0");
  Server.Equip({.Level = 20, .Killstreaks = {RADAR, TURRET}});
  Launch();
  const Vec3 site = BeginBesidePlantedBomb(1.5f);
  LookAt(site + Vec3(8, 0.6f, 0));
  for (const char* button : {"Killstreak1", "Killstreak2"}) {
    SCOPED_TRACE(button);
    WaitForFreeHands();
    // The answer comes 150 ms late, so the tap on the bomb falls between the request and the
    // answer. Both then try to decide what he holds.
    Server.Break(Format("battle/{0}", static_cast<int>(Operation::LaunchKillstreak)),
                 {.What = server::Fault::Kind::Delay, .Milliseconds = 150});
    Player.Tap(button);
    Player.Tap("Plant/HudButton");
    ExpectOneThingInHand(3);
  }
  // The second pass asked for the turret, so its ghost is still waiting to be placed.
  Player.Tap("PlaceTurret");
  WaitForUnit();
  ExpectWeaponBack();
}

TEST_F(UnitsInBattleTest, ACarFindsItsWayToTheEnemy) {
  // Far from the player, so the car has to drive a long way by itself.
  Puppet& enemy = BeginWith(CAR, {10.5f, 0.05f, 33});
  PressKillstreak();
  const BattleUnitBase& car = WaitForUnit();
  RunSeconds(0.3f);
  LookAt(car.CurrentPosition());
  Screenshot("Car");
  WaitUntilDead(enemy, 20);
  WaitFor(KillstreakState::Finished);
  ExpectNothingLeft();
  ExpectWeaponBack();
}

TEST_F(UnitsInBattleTest, WhereAllFightAllACarDrivesPastItsOwnersTurret) {
  Server.Set("killstreaks/*/cost=0");
  Server.Equip({.Level = 20, .Killstreaks = {CAR, TURRET}});
  Launch();
  Puppet& enemy = CreateBattle(GameModeType::DEATHMATCH);
  Spawn();
  Spawn(enemy, {10.5f, 0.05f, 33});
  LookAt(HERE + Vec3(6, 0.6f, -1.5f));
  Player.Tap("Killstreak2");
  WaitForGhost();
  Player.Tap("PlaceTurret");
  WaitForUnit();
  LookAt(HERE + Vec3(0, 0.6f, 6));
  RunSeconds(2);
  // The car is in slot 0 and goes second. It leaves with the turret already standing.
  PressKillstreak();
  WaitUntilDead(enemy, 20);
  RunSeconds(1);
  // The car is used up on the enemy and one unit is left. If that isn't the turret, the car took
  // its owner's own turret for a target.
  ASSERT_EQ(Units().Units().size(), 1u);
  EXPECT_EQ(Units().Units().front()->Type(), BattleUnitType::Turret);
}

TEST_F(UnitsInBattleTest, AHelicopterFliesItsPathAndKillsOnBothSidesOfTheMap) {
  Puppet& enemy = BeginWith(HELICOPTER, {-3, 0.05f, 20});
  PressKillstreak();
  const BattleUnitBase& helicopter = WaitForUnit();
  // A copy, since the position of the unit itself changes while it flies.
  const Vec3 start = helicopter.CurrentPosition();
  WaitUntilDead(enemy, 10);
  // The second place is on the other side of the map, z = -20 after z = 20, so a helicopter that
  // hovers over one half would fail.
  Spawn(enemy, {3, 0.05f, -20});
  WaitUntilDead(enemy, 10);
  LookAt(helicopter.CurrentPosition());
  Screenshot("Helicopter");
  RunSeconds(3);
  EXPECT_GT(Distance(start, helicopter.CurrentPosition()), 10);
  EXPECT_EQ(Me().Health(), ALL);
  WaitFor(KillstreakState::Finished, 35);
  ExpectNothingLeft();
}

class WeaponKillstreaksInBattleTest : public UnitsInBattleTest, public testing::WithParamInterface<int> {};

TEST_P(WeaponKillstreaksInBattleTest, KillsAndGivesTheRifleBackWhenItIsOver) {
  Puppet& enemy = BeginWith(GetParam(), GetParam() == ROCKETS ? FAR_OFF : THERE);
  PressKillstreak();
  WaitFor(KillstreakState::Activated);
  // Activated is reached before the weapon is drawn, so the test waits before it asks what he
  // holds.
  RunSeconds(2);
  ASSERT_TRUE(InHand().IsKillStreak());
  LookAt(Body(enemy).Owner().Position() + Vec3::Up());
  Player.Press("BottomRight/Fire");
  RunSeconds(0.2f);
  Screenshot(NameOf(Killstreak()->Type()));
  Player.Lift("BottomRight/Fire");
  Kill(enemy);
  // Meant to use up what is loaded. The loop stops as soon as the state changes, and after 60
  // pulls at the latest.
  for (int pulls = 0; pulls < 60 && Killstreak()->CurrentState() == KillstreakState::Activated; ++pulls) {
    Fire(0.5f);
  }
  WaitFor(KillstreakState::Finished);
  ExpectWeaponBack();
  ExpectNothingLeft();
}

TEST_P(WeaponKillstreaksInBattleTest, EndsWithItsOwnerWhoeverHeIs) {
  Puppet& enemy = BeginWith(GetParam());
  PressKillstreak();
  WaitFor(KillstreakState::Activated);
  // The enemy has no client of his own, so the test sends what one would: launch, activate, then
  // switch to the slot of the new weapon.
  enemy.Link.SendLaunchKillstreak(0);
  enemy.Link.SendActivateKillstreak(0, {}, {});
  enemy.Link.SendSwitchWeapon(0, enemy.Link.GetServerTimestamp());
  RunSeconds(2);
  EXPECT_TRUE(Body(enemy).WeaponController()->CurrentWeapon()->IsKillStreak());
  LookAt(THERE + Vec3(0, 1, 1.5f));
  Screenshot("Enemy" + NameOf(Killstreak()->Type()));
  enemy.Link.SendFinishKillstreak(Killstreak()->Type());
  enemy.Link.SendSwitchWeapon(0, enemy.Link.GetServerTimestamp());
  RunSeconds(1.5f);
  EXPECT_FALSE(Body(enemy).WeaponController()->CurrentWeapon()->IsKillStreak());
  // A killstreak may change how he looks. Afterwards he must wear his team's clothes again.
  EXPECT_EQ(Body(enemy).PlayerAppearance()->CurrentTeam(), BattleTeam::Terror);

  DieBy(enemy);
  Spawn();
  // Death ends the owner's killstreak, and the next life has to begin with the rifle.
  EXPECT_EQ(Killstreak()->CurrentState(), KillstreakState::Finished);
  ExpectWeaponBack();
}

INSTANTIATE_TEST_SUITE_P(Kinds, WeaponKillstreaksInBattleTest, testing::Values(ROCKETS, SHIELD, JUGGERNAUT, FLAMER));

TEST_F(UnitsInBattleTest, AShieldHoldsUpToItsEdges) {
  Server.Set("killstreaks/*/cost=0");
  Server.Set("weapons/41/aim=5000");  // it hits the very point
  Puppet& bearer = BeginWith(SHIELD, HERE + Vec3(3, 0, 0));
  bearer.Link.SendLaunchKillstreak(0);
  bearer.Link.SendActivateKillstreak(0, {}, {});
  bearer.Link.SendSwitchWeapon(0, bearer.Link.GetServerTimestamp());
  RunSeconds(2);
  const auto colliders = Body(bearer).Owner().GetAllInDescendants<engine::BoxCollider>();
  const auto isShield = [](const auto& collider) { return collider->Owner().Name().starts_with("Shield"); };
  const auto shield = std::ranges::find_if(colliders, isShield);
  // Without the shield the iterator below would point at nothing, so the test stops here.
  ASSERT_NE(shield, colliders.end());
  // A very short pull on the trigger at one exact point. It says whether the bearer has lost
  // health.
  const auto hurts = [&](const Vec3& point) {
    const auto health = Body(bearer).Health();
    LookAt(point);
    Fire(0.05f);
    return Body(bearer).Health() < health;
  };
  // Half the size of the mesh that is drawn, so the shield that stops bullets is measured against
  // the one that is seen.
  const Vec3 seen = (*shield)->Get<engine::MeshRenderer>()->SharedMesh()->Bounds().Extents;
  for (const float across : {-0.9f, 0.0f, 0.9f}) {
    for (const float up : {-0.9f, 0.0f, 0.9f}) {
      // Nine points, in three rows of three, that reach to 0.9 of the way to the edges. With a
      // half width of 0.5 the outermost lie 0.45 from the middle.
      const Vec3 point = (*shield)->Owner().PointToWorld({across * seen.x, up * seen.y, 0});
      EXPECT_FALSE(hurts(point)) << across << ", " << up;
    }
  }
  Screenshot("ShieldHit");
  EXPECT_TRUE(hurts(Body(bearer).Owner().Position() + Vec3(0, 0.35f, 0.1f))) << "his legs are free";
}

TEST_F(UnitsInBattleTest, AFlamerBurnsOnlyWhoIsNearAndAheadUntilItIsEmpty) {
  // With so much health he outlives the flames, and one enemy serves for all the places.
  Server.Set("battle rules/health=2000");
  Puppet& enemy = BeginWith(FLAMER, HERE + Vec3(14, 0, 0));
  PressKillstreak();
  WaitFor(KillstreakState::Activated);
  RunSeconds(2);
  const auto hurts = [&](const Vec3& place) {
    enemy.StandAt(place, 270);
    // Time for his new place to be known before his health is read.
    RunSeconds(1);
    const auto health = Body(enemy).Health();
    const int fuel = InHand().LoadedAmmo();
    Fire(0.6f);
    // The flamer must really have fired, or an unhurt enemy would prove nothing.
    EXPECT_LT(InHand().LoadedAmmo(), fuel);
    return Body(enemy).Health() < health;
  };
  // The aim stays the same for the three places, and just the enemy moves.
  LookAt(THERE + Vec3::Up() * 1.2f);
  EXPECT_FALSE(hurts(HERE + Vec3(14, 0, 0))) << "too far";
  EXPECT_FALSE(hurts(HERE + Vec3(2, 0, 4))) << "aside";
  EXPECT_TRUE(hurts(THERE));

  Player.Press("BottomRight/Fire");
  RunSeconds(1);
  Screenshot("FlamerBurns");
  // Shared, because the weapon leaves his hands when it is empty, and its ammunition is read after
  // that.
  const std::shared_ptr<BattleWeapon> flamer = Me().WeaponController()->CurrentWeapon();
  WaitFor(KillstreakState::Finished, 25);
  Player.Lift("BottomRight/Fire");
  EXPECT_EQ(flamer->LoadedAmmo(), 0);
  ExpectWeaponBack();
}

TEST_F(UnitsInBattleTest, RocketsFlyWhereHeAimsAndAreLoadedOneByOne) {
  Server.Set("battle rules/health=2000");
  // He stands 2.5 units beside the point aimed at, so he has to be hurt by the blast and not by a
  // direct hit.
  Puppet& enemy = BeginWith(ROCKETS, FAR_OFF + Vec3(0, 0, 2.5f));
  PressKillstreak();
  WaitFor(KillstreakState::Activated);
  RunSeconds(2);
  const std::shared_ptr<BattleWeapon> launcher = Me().WeaponController()->CurrentWeapon();
  // The loaded rocket counts with the reserve. With a total of three, the passes expect 1 loaded
  // and then 2, 1 and 0 in reserve.
  int rockets = launcher->LoadedAmmo() + launcher->AmmoReserve();
  ASSERT_GT(rockets, 1);
  for (; rockets > 0; --rockets) {
    Player.WaitUntil([&] { return launcher->CurrentState() == WeaponState::ReadyToShooting; }, "it is loaded");
    EXPECT_EQ(launcher->LoadedAmmo(), 1);
    EXPECT_EQ(launcher->AmmoReserve(), rockets - 1);
    const auto health = Body(enemy).Health();
    LookAt(FAR_OFF);
    Player.Hold("mouse0", 0.05f);
    WaitForUnit();
    Run(6);
    Screenshot("RocketFlies");
    Player.WaitUntil([] { return engine::Object::FindByName("RocketExplo_BATTLEUNIT") != nullptr; }, "it blows", 2);
    // The blast must be near the point he aimed at, wherever the rocket started.
    EXPECT_LT(Distance(engine::Object::FindByName("RocketExplo_BATTLEUNIT")->Position(), FAR_OFF), 2.5f);
    Run(8);
    Screenshot("RocketBlows");
    EXPECT_LT(Body(enemy).Health(), health) << "beside him";
    RunSeconds(0.8f);
    Screenshot("RocketReloads");
    // The old explosion must be gone before the next shot, or the search by name would find it
    // again.
    ExpectNothingLeft();
  }
  WaitFor(KillstreakState::Finished);
  ExpectWeaponBack();
}

TEST_F(UnitsInBattleTest, AnEnemysLauncherFlashes) {
  Server.Set("killstreaks/*/cost=0");
  Puppet& enemy = BeginWith(ROCKETS);
  enemy.Link.SendLaunchKillstreak(0);
  enemy.Link.SendActivateKillstreak(0, {}, {});
  enemy.Link.SendSwitchWeapon(0, enemy.Link.GetServerTimestamp());
  RunSeconds(2);
  LookAt(THERE + Vec3(0, 1, 1.5f));
  const BattleWeapon& launcher = InHand(Body(enemy));
  ASSERT_EQ(launcher.Type(), WeaponType::ROCKET_LAUNCHER);
  const Vec3 muzzle = launcher.WeaponView()->ShotTarget()->Position();
  const int now = enemy.Link.GetServerTimestamp();
  // The path has two points with their times: the muzzle now, and 20 units above it 1000 ticks
  // later.
  enemy.Link.SendSpecialShot(launcher.Type(), {}, Vec3::Up(), Vec3::Up(),
                             {{{muzzle, now}, {muzzle + Vec3::Up() * 20, now + 1000}}});
  // The weapon is changed right after the shot, with the same time. The flash still has to appear,
  // and at the launcher's own muzzle.
  enemy.Link.SendSwitchWeapon(1, now);
  const auto flash = [] { return engine::Object::FindByName("MuzzleFlashBig"); };
  Player.WaitUntil([&] { return static_cast<bool>(flash()); }, "it flashes", 0.2f);
  EXPECT_EQ(flash()->Parent(), launcher.WeaponView()->ShotTarget());
  Screenshot("EnemysRocket");
}

TEST_F(UnitsInBattleTest, ABlastPushesHimAwayOnlyWhereTheServerWantsIt) {
  BeginWith(ROCKETS);
  PressKillstreak();
  WaitFor(KillstreakState::Activated);
  // The case without a push comes first. After a push he would already stand beyond the limit, and
  // the other case could not be told from it.
  for (const bool pushes : {false, true}) {
    Configuration::SetMoveShotForce(pushes);
    // The blast is made directly, without a rocket, one unit on his side of smaller x. A push
    // therefore makes his x grow, and 0.005 is allowed for trembling.
    BattleEffectManager::Instance().ExplosionEffect(WeaponType::ROCKET_LAUNCHER, HERE - Vec3(1, 0, 0), Vec3::Up(),
                                                    Me());
    RunSeconds(1);
    EXPECT_EQ(Me().Owner().Position().x > HERE.x + 0.005f, pushes) << Me().Owner().Position().x;
  }
}

TEST_F(UnitsInBattleTest, AnEnemysUnitIsShotDownOrLeavesWithHim) {
  Puppet& enemy = Begin({.Killstreaks = {TURRET, HELICOPTER}}, FAR_OFF + Vec3(0, 0, 3));
  // Waits for the points, as the turret is launched through the link without asking whether it is
  // earned.
  RunSeconds(15);
  enemy.Link.SendLaunchKillstreak(0);
  RunSeconds(1);
  enemy.Link.SendActivateKillstreak(0, THERE, Vec3(0, 240, 0));
  LookAt(WaitForUnit().CurrentPosition() + Vec3::Up());
  // Taken from the view while the turret stands, and kept until after it has been shot down, when
  // the same picture must be invisible again.
  const auto health = Units().Units().front()->BattleUnitView()->GetInDescendants<Battle::HPProgressBar>();
  const auto picture = health->GetInDescendants<engine::SpriteRenderer>();
  Fire(0.3f);
  EXPECT_GT(picture->Colour().a, 0);
  Screenshot("EnemyTurret");
  // Aims anew before each burst, and stops when the unit is gone or after 20 bursts.
  for (int pulls = 0; pulls < 20 && !Units().Units().empty(); ++pulls) {
    LookAt(THERE + Vec3::Up());
    Fire(0.3f);
  }
  Screenshot("EnemyTurretBlown");
  EXPECT_TRUE(Units().Units().empty());
  EXPECT_EQ(picture->Colour().a, 0) << "the next turret from the pool shows nothing before it is hit";

  enemy.Link.SendLaunchKillstreak(1);
  RunSeconds(2);
  enemy.Link.SendActivateKillstreak(1, THERE + Vec3(6, 7, 0), Vec3());
  LookAt(WaitForUnit().CurrentPosition());
  RunSeconds(0.5f);
  Screenshot("EnemyHelicopter");
  // A new puppet joins before the first one goes, so the enemy's place isn't empty when the
  // helicopter has to vanish with its owner.
  JoinPuppet();
  Puppets.pop_front();
  ExpectNothingLeft();
}

TEST_F(UnitsInBattleTest, WhoLeavesAtAnyPhaseOfAKillstreakLeavesNothingOfIt) {
  // Counts the sounds that repeat and are playing. One that stays on after its unit shows up as a
  // higher number than before.
  const auto loopingSounds = [] {
    return std::ranges::count_if(engine::Object::FindAll<engine::AudioSource>(),
                                 [](const auto& source) { return source->Loop() && source->IsPlaying(); });
  };
  Server.Set("killstreaks/*/cost=0");
  Puppet& enemy = Begin({}, {10.5f, 0.05f, 33});
  const auto ambience = loopingSounds();
  for (const int id : {RADAR, ANTI_RADAR, TURRET, CAR, HELICOPTER, JUGGERNAUT}) {
    // Set before the puppet joins, so that he brings just this one killstreak.
    Server.Equip({.Killstreaks = {id}});
    for (const KillstreakState phase : {KillstreakState::Launched, KillstreakState::Activated}) {
      SCOPED_TRACE(Format("killstreak {0}, {1}", id, phase));
      Puppet& owner = JoinPuppet();
      Spawn(owner);
      const KillstreakRef his = Body(owner).BattleKillstreakCtrl()->GetKillstreak(0);
      owner.Link.SendLaunchKillstreak(0);
      // For the phase Launched nothing more is sent, and he leaves with the killstreak begun but
      // not in force.
      if (phase == KillstreakState::Activated) {
        RunSeconds(0.3f);
        owner.Link.SendActivateKillstreak(0, FAR_OFF, {});
      }
      Player.WaitUntil([&] { return his->CurrentState() == phase; }, "it has come so far");
      RunSeconds(0.3f);
      // Dropping the puppet closes his link, so he leaves without finishing anything.
      Puppets.pop_back();
      // One other player remains, the enemy, and the checks below begin after that.
      Player.WaitUntil([] { return Battle().ThirdLookPlayers().size() == 1; }, "he has left");
      ExpectNothingLeft();
      EXPECT_EQ(loopingSounds(), ambience);
      EXPECT_FALSE(Player.Sees("Radar/Scan") || Player.Sees("Radar/Watched") || Player.Sees("Radar/Noise") ||
                   Player.Sees("Radar/Hidden"));
      // His own entry can't be asked for any more, so the limit is checked through the two who
      // remain. Both must be free to launch the same type.
      const auto& limiter = Battle().KillstreakMngr()->Limiter();
      EXPECT_EQ(limiter.GetActiveKillstreaksCount(Me(), his->Type()), 0);
      EXPECT_EQ(limiter.GetActiveKillstreaksCount(Body(enemy), his->Type()), 0);
    }
  }
}

TEST_F(UnitsInBattleTest, TheGhostOfATurretGoesWithTheBattle) {
  BeginWith(TURRET);
  PressKillstreak();
  WaitForGhost();
  Server.SkipBattleTime(20 * 60'000);
  WaitForEnd();
  // A single second is allowed, because the ghost must go with the battle and not at some later
  // clean-up.
  ExpectNothingLeft(1);
}

TEST_F(UnitsInBattleTest, WhoDiesWithTheTabletInHandLeavesTheOneHelicopterToOthers) {
  Server.Set("killstreaks/*/cost=0");
  Server.Equip({.Level = 20, .Killstreaks = {HELICOPTER}});
  Launch();
  Puppet& rival = CreateBattle(GameModeType::DEATHMATCH);
  Spawn();
  Spawn(rival);
  const auto isTaken = [] {
    return Battle().KillstreakMngr()->IsKillstreakCountLimitReached(Battle().LocalPlayer(), Killstreak());
  };
  // Launched but not activated, which already uses up the limit for helicopters.
  rival.Link.SendLaunchKillstreak(0);
  Player.WaitUntil(isTaken, "he launches it");
  Kill(rival);
  // The place must be free again as soon as he is dead, although his helicopter never came.
  EXPECT_FALSE(isTaken());
}

TEST_F(UnitsInBattleTest, ATurretThatIsRefusedOrNeverPlacedCanBeLaunchedAgain) {
  ExpectComplaint("[OnLaunchKillstreakResponse] Invalid response");
  ExpectComplaint("ActivateKillstreakResponse invalid response");
  ExpectComplaint("Error Place Turret Not Finished");
  Puppet& enemy = BeginWith(TURRET, FAR_OFF);
  // The three failures come one after another: the launch is refused, then the placing, and then
  // he dies with the ghost before him.
  Refuse(Operation::LaunchKillstreak);
  PressKillstreak();
  ExpectWeaponBack();

  Refuse(Operation::ActivateKillstreak);
  LookAt(HERE + Vec3(6, 0, 0));
  PressKillstreak();
  WaitForGhost();
  Player.Tap("PlaceTurret");
  ExpectWeaponBack();

  PressKillstreak();
  WaitForGhost();
  DieBy(enemy);
  ExpectNothingLeft();
  Spawn();
  ExpectWeaponBack();
  // A launch that came to nothing must not count against the limit, or no turret could follow.
  EXPECT_EQ(Battle().KillstreakMngr()->Limiter().GetActiveKillstreaksCount(Me(), KillStreakType::Turret), 0);

  LookAt(HERE + Vec3(6, 0, 0));
  PressKillstreak();
  WaitForGhost();
  Player.Tap("PlaceTurret");
  // After all three failures, an ordinary launch and placing must still go through.
  WaitFor(KillstreakState::Activated);
}

TEST_F(UnitsInBattleTest, WhoPlacesATurretKeepsItWhenHisRadarEnds) {
  Server.Set("killstreaks/*/cost=0");
  // The turret is in slot 0 and the radar in slot 1, so PressKillstreak() means the turret.
  Puppet& enemy = Begin({.Killstreaks = {TURRET, RADAR}});
  Player.Tap("Killstreak2");
  const KillstreakRef radar = Me().BattleKillstreakCtrl()->GetKillstreak(1);
  Player.WaitUntil([&] { return radar->CurrentState() == KillstreakState::Activated; }, "the radar runs");
  RunSeconds(2);
  PressKillstreak();
  WaitForGhost();
  // A trap: with autoshot on and the enemy's head in view, the rifle would fire by itself if the
  // end of the radar gave it back.
  OptionsManager::SetEnableAutoshot(true);
  LookAt(Body(enemy).Owner().Position() + Vec3::Up() * 1.6f);
  const int rounds = InHand().LoadedAmmo();
  Player.WaitUntil([&] { return radar->CurrentState() == KillstreakState::Finished; }, "the radar ends", 20);
  Screenshot("TurretGhostAfterRadar");
  Player.WaitUntil([&] { return radar->CanLaunch(); }, "the radar could run again");
  EXPECT_EQ(InHand().LoadedAmmo(), rounds) << "his rifle is put away";
  // Asking for the radar again while the ghost is there must not take the turret away from him.
  Player.Tap("Killstreak2");
  RunSeconds(1);
  Player.Tap("PlaceTurret");
  WaitFor(KillstreakState::Activated);
}

TEST_F(UnitsInBattleTest, TheTurretAndTheHelicopterOfASecondClientAreSeenAtWork) {
  // Along the base: before some of its places stands a wall, where no turret can be put.
  Server.Set("places/*/looking=90");
  test::OtherClient& other = BeginBesideOther({.Killstreaks = {TURRET, HELICOPTER}});
  other.Do("wait 3\ntap Killstreak1\nwait 1\ntap PlaceTurret");
  const auto turret = WaitForUnit().BattleUnitView().As<ArmedBattleUnitView>();
  const Vec3 stand = turret->Owner().Position();
  // The ghost stands three units from its owner, and the turret must be seen in that same place
  // from here.
  EXPECT_NEAR(Distance(stand, Teammate().Position()), 3, 0.2f);
  Puppet& enemy = Puppets.front();
  // Ahead of the teammate and a little to the right, about 1.6 units from the turret, so the gun
  // has to turn by a visible angle.
  const Vec3 way = Teammate().Forward() * 1.4f + Teammate().Right() * 0.8f;
  enemy.StandAt(stand + way);
  enemy.Spawn();
  Player.WaitUntil([&] { return enemy.IsAlive && Body(enemy).Health() < ALL; }, "the enemy is hit");
  const float toEnemy = engine::Quat::LookAlong(way).Angles().y;
  // AngleDifference is used since plain subtraction would make 359 and 1 degrees look 358 apart.
  Player.WaitUntil([&] { return std::abs(engine::AngleDifference(turret->GunRotation().y, toEnemy)) < 5; },
                   "the gun is seen to point at him");
  Screenshot("OthersTurret");
  WaitUntilDead(enemy, 8);

  other.Do("wait 9\ntap Killstreak2");
  Player.WaitUntil([] { return Units().Units().size() == 2; }, "the helicopter is there");
  // The helicopter came second, so it is at the back of the list, behind the turret.
  const Vec3 start = Units().Units().back()->CurrentPosition();
  RunSeconds(12);
  EXPECT_GT(Distance(start, Units().Units().back()->CurrentPosition()), 10);
  // Neither unit may be steered from this client, for both belong to the other one.
  EXPECT_TRUE(Units().GetControllableUnits().empty());
  EXPECT_EQ(Me().Health(), ALL);
}

TEST_F(UnitsInBattleTest, DeathWithTheTabletOrABoosterInHandLeavesTheNextLifeFree) {
  Server.Set("killstreaks/*/cost=0");
  Puppet& enemy = Begin({.Killstreaks = {RADAR, ROCKETS}});
  // He dies before he gets the launcher.
  Server.Break(Format("battle/{0}", static_cast<int>(Operation::ActivateKillstreak)),
               {.What = server::Fault::Kind::Ignore});
  for (const char* button : {"Killstreak1", "Booster", "Killstreak2"}) {
    RunSeconds(3);
    // Brings him near death first, so the booster has something to heal and the killing below is
    // short.
    while (Me().Health() > 25) {
      enemy.Shoot(Me().ActorID());
      RunSeconds(0.2f);
    }
    Player.Tap(button);
    RunSeconds(0.5f);
    DieBy(enemy);
    Spawn();
    // Death must take the unfinished killstreak back to None, not leave it waiting for an answer.
    EXPECT_EQ(Killstreak()->CurrentState(), KillstreakState::None);
    ExpectWeaponBack();
  }
  // The last proof that his hands are free: a grenade can still be thrown.
  Player.Tap("ExplosiveGrenade");
  WaitForUnit();
}

// What he asks for while the link hangs, and what he tries a second later. Both would be answered in one go.
struct HangingCase {
  const char* Name;
  // The operation whose answer is held back when the first button is tapped.
  Operation Asked;
  const char* Button;
  // Tapped 1100 ms later, while the first answer is still on its way.
  const char* NextButton;
};

class HangingLinkTest : public UnitsInBattleTest, public testing::WithParamInterface<HangingCase> {};

TEST_P(HangingLinkTest, CostsHimNeitherHisHandsNorASecondUse) {
  constexpr int COST = 10;
  // The second delay is HANGS - TRIES_AGAIN, or 400 ms. Sent 1100 ms after the first, it runs out
  // at the same 1500 ms, so both answers arrive together.
  constexpr int HANGS = 1500;
  constexpr int TRIES_AGAIN = 1100;
  const auto delay = [this](Operation operation, int milliseconds) {
    Server.Break(Format("battle/{0}", static_cast<int>(operation)),
                 {.What = server::Fault::Kind::Delay, .Milliseconds = milliseconds});
  };
  const auto points = [] { return Me().BattleKillstreakCtrl()->KillstreakScores(); };
  const auto boostersUsed = [this] {
    // The hold ends when the lambda returns, so the server stands still just for this reading.
    const auto held = Server.Hold();
    const auto match = Server.TheRooms().Open(Server.TheRooms().All().rbegin()->first);
    return match->Find(Me().ActorID())->Score.Record.Boosters[1];
  };
  Server.Set(Format("killstreaks/*/cost={0}", COST));
  Puppet& enemy = Begin({.Boosters = {1}, .Killstreaks = {RADAR}});
  // More than twice the cost, so that he could afford a second use. If he had too little, the test
  // would pass for the wrong reason.
  Player.WaitUntil([&] { return points() > 2 * COST; }, "he has earned it twice", 30);
  while (Me().Health() > 30) {
    enemy.Shoot(Me().ActorID());
    RunSeconds(0.2f);
  }
  const int pointsBefore = points();

  delay(GetParam().Asked, HANGS);
  Player.Tap(GetParam().Button);
  RunSeconds(TRIES_AGAIN / 1000.0f);
  // The next button may start any of these three, so all of them are delayed.
  for (const Operation next :
       {Operation::LaunchKillstreak, Operation::ActivateBooster, Operation::LaunchGrenadeBattleUnit}) {
    delay(next, HANGS - TRIES_AGAIN);
  }
  Player.Tap(GetParam().NextButton);
  RunSeconds(4);
  ExpectWeaponBack();
  EXPECT_TRUE(Me().ShotController()->AreHandsFree());
  // At most one cost may be missing. From 21 points he may fall to 11 but no lower, and points
  // earned meanwhile just add to that.
  EXPECT_GE(points(), pointsBefore - COST);
  EXPECT_LE(boostersUsed(), 1);
}

INSTANTIATE_TEST_SUITE_P(
    Deeds, HangingLinkTest,
    testing::Values(HangingCase{"RadarAndBooster", Operation::LaunchKillstreak, "Killstreak1", "Booster"},
                    HangingCase{"RadarAndGrenade", Operation::LaunchKillstreak, "Killstreak1", "ExplosiveGrenade"},
                    HangingCase{"RadarTwice", Operation::LaunchKillstreak, "Killstreak1", "Killstreak1"},
                    HangingCase{"BoosterTwice", Operation::ActivateBooster, "Booster", "Booster"}),
    [](const auto& info) { return info.param.Name; });

TEST_F(UnitsInBattleTest, AKeyThatWaitsForFreeHandsWaitsForALateStabToo) {
  Server.Set("killstreaks/*/cost=0");
  // The enemy stands right before him, and the rifle would otherwise fire by itself.
  OptionsManager::SetEnableAutoshot(false);
  const Vec3 beside = HERE + Vec3(1.2f, 0, 0);
  BeginWith(RADAR, beside);
  LookAt(beside + Vec3::Up());
  Player.WaitUntil([] { return client::AutoPlayer::CanTap("BottomRight/KnifeAttack"); }, "he can stab");
  // The stab travels as a raised event. Its 1300 ms of delay last beyond the key that is pressed
  // half a second after it.
  Server.Break(Format("battle/{0}", static_cast<int>(Operation::RaiseEvent)),
               {.What = server::Fault::Kind::Delay, .Milliseconds = 1300});
  Player.Hold("v");
  RunSeconds(0.5f);
  Player.Hold("4");
  ExpectOneThingInHand(4);
  // The key wasn't lost while it waited: the radar has been launched after the stab.
  EXPECT_EQ(Killstreak()->CurrentState(), KillstreakState::Activated);
  ExpectWeaponBack();
}

TEST_F(UnitsInBattleTest, AServerThatNeverAnswersGivesHisHandsBackInTheEnd) {
  Server.Set("killstreaks/*/cost=0");
  Puppet& enemy = BeginWith(RADAR);
  while (Me().Health() > 30) {
    enemy.Shoot(Me().ActorID());
    RunSeconds(0.2f);
  }
  // Grenades and killstreaks appear twice, because each asks the server in two steps and either
  // may stay unanswered.
  for (const auto& [operation, button] : {std::pair(Operation::ActivateBooster, "Booster"),
                                          {Operation::LaunchGrenadeBattleUnit, "ExplosiveGrenade"},
                                          {Operation::ThrowGrenadeBattleUnit, "ExplosiveGrenade"},
                                          {Operation::LaunchKillstreak, "Killstreak1"},
                                          {Operation::ActivateKillstreak, "Killstreak1"}}) {
    SCOPED_TRACE(NameOf(operation));
    Server.Break(Format("battle/{0}", static_cast<int>(operation)), {.What = server::Fault::Kind::Ignore});
    Player.Tap(button);
    RunSeconds(5);
    // After five seconds he still waits, and eight seconds later he must have given up. The limit
    // therefore has to lie between 5 and 13 seconds.
    EXPECT_FALSE(Me().ShotController()->AreHandsFree());
    RunSeconds(8);
    EXPECT_TRUE(Me().ShotController()->AreHandsFree());
    ExpectWeaponBack();
  }
}

TEST_F(UnitsInBattleTest, ALostLinkLeavesNoUnitCloudOrGhost) {
  Begin({.Grenades = {6}, .Killstreaks = {HELICOPTER, TURRET}}, {10.5f, 0.05f, 33});
  RunSeconds(15);
  PressKillstreak();
  WaitForUnit();
  RunSeconds(1.5f);
  Player.Tap("TacticalGrenade");
  RunSeconds(3);
  Player.Tap("Killstreak2");
  WaitForGhost();
  // The helicopter and the toxic grenade. The turret is still a ghost and doesn't count as a unit.
  ASSERT_EQ(Units().Units().size(), 2u);

  Allow("isManagedDisconnection=False");
  ExpectComplaint("The connection to the battle was lost");
  Server.Drop("battle");
  Player.Tap("GameErrorPopup/Ok");
  WaitForMenu();
  // Hardly any time is given: when the menu is there, everything from the battle must already be
  // gone.
  ExpectNothingLeft(0.1f);
}

}  // namespace
