/*
 * Runs battles full of bots and checks how they see, aim, fight, use what they carry, serve the
 * goals of a mode and pass between clients. A test sets the server's rules, starts a battle, and
 * then either lets the watcher follow the crowd until a condition holds, or keeps one bot and
 * posts it on a chosen spot. The order matters: rules go in before the battle is made, and the
 * local player spawns before a bot is turned to him. A bot's shot delay serves as the measure of
 * its strength: the longer, the weaker.
 */
#include "battle/bots/BattleAI.h"
#include "battle/bots/controllers/BattlePlayerAIController.h"
#include "battle/bots/state_machine/handlers/CombatHandlers.h"
#include "battle/core/BattleServerTimeManager.h"
#include "battle/core/bomb/BombGameMode.h"
#include "battle/units/killstreaks/BattleKillstreaksController.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "client/play/Beginner.h"
#include "data/OptionsManager.h"
#include "data/catalogue/Map.h"
#include "engine/core/Random.h"
#include "engine/math/Scalars.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/text/Format.h"
#include "foundation/GameLayers.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "matchmaking/RoomConnectorsFactory.h"
#include "matchmaking/RoomSettingsResponse.h"
#include "network/realtime/battle/CombatEvents.h"
#include "tests/support/BattleGameTest.h"
#include "tests/support/BotWatcher.h"

namespace {

using BattlePlayerAI::BattleManagerAI;
using Action = BattlePlayerAI::BattlePlayerAIActionType;
using Bot = BattlePlayerAI::BattlePlayerAIController;
using Deeds = test::BotWatcher::Deeds;
using engine::Time;
using engine::Vec3;
using GameLogic::GameMods::Bomb::BombGameMode;

// Of the server's lists, in milliseconds. Beginners are given more time.
constexpr int FIRST_SHOT_DELAY = 800;
// A veteran's bots change one by one: from 700 a bot goes to 625 by its own death, or to 775 by
// its kill.
constexpr int VETERANS_SHOT_DELAY = 700;
// For a beginner the steps add up over his deaths: after three of them the bots are expected at
// 800 + 3 * 75 = 1025.
constexpr int SHOT_DELAY_STEP = 75;

class BotsTest : public test::BattleGameTest, public engine::EventTarget {
 protected:
  // Launches the game at once, so a test body begins with it running. What a body sets on the
  // server therefore comes after the launch, but still before its battle is made.
  explicit BotsTest(server::Outfit newcomer = {})
      : BattleGameTest({.Changes = {"battle rules/respawn=0"}, .Newcomer = std::move(newcomer)}) {
    Launch();
  }
  // The watcher was built from the battle, so its report is printed before the base class tears
  // things down. Tests that never filled it print nothing.
  void TearDown() override {
    if (Watcher) {
      std::cout << Watcher->ToText() << '\n';
    }
    BattleGameTest::TearDown();
  }

  // The map is fixed, since tests rely on spots and distances that fit it. The number of players
  // includes the people in the room, not just the bots.
  static RoomSettingsRequest Room(GameModeType mode, std::int16_t players, BattleAIMode aiMode) {
    RoomSettingsRequest room(RoomConnectorsFactory::CreateDefaultMyRoomSettings(RoomConnectionMode::Create, mode));
    room.Map = MapList::GetMap("Port");
    room.AIMode = aiMode;
    room.MaxPlayers = players;
    return room;
  }
  // A failed ASSERT leaves only this helper, not the test that called it.
  void StartBattle(GameModeType mode, std::int16_t players, BattleAIMode aiMode = BattleAIMode::SinglePlayerAI) {
    ASSERT_TRUE(RoomConnectorsFactory::CreateRoom(Room(mode, players, aiMode)));
    WaitForBattle();
    // One place is the local player's, so a room for 16 is full with 15 bots.
    Player.WaitUntil([players] { return std::ssize(AI().Players()) == players - 1; }, "the room is full of bots");
    Watcher.emplace(BotBattle());
  }
  // At each check the watcher looks first and `holds` is asked afterwards, so conditions on its
  // sums see the present state. The comma passes on the result of `holds` alone. The watcher must
  // have been filled before.
  void WatchUntil(const std::function<bool()>& holds, const char* what, float seconds) {
    Player.WaitUntil([&] { return Watcher->Watch(), holds(); }, what, seconds);
  }
  void WatchToTheEnd(float seconds) {
    WatchUntil([] { return Battle().GameState() == GameStateType::Pause; }, "the battle is over", seconds);
  }

  // The cast is to a reference, so a battle of another kind throws std::bad_cast instead of giving
  // a null pointer.
  static BattleManagerAI& BotBattle() { return dynamic_cast<BattleManagerAI&>(Battle()); }
  static BattlePlayerAI::BattleAI& AI() { return *BotBattle().AI(); }
  // Looked up anew at each call, and there must be at least one bot. KeepOneBot() removes from the
  // other end, so this is the same bot before and after it.
  static Bot& FirstBot() { return *AI().Players().begin()->second; }
  static int ShotDelayOf(const Bot& bot) { return bot.BotCalculator().Behaviour().AISettings().ShotDelay; }

  // Who is left of the others doesn't act.
  static void KeepOneBot() {
    while (AI().Players().size() > 1) {
      // Removing changes the container, so the last entry is looked up again each time and no
      // iterator is kept.
      AI().RemoveBotPlayer(std::prev(AI().Players().end())->first);
    }
  }
  // Alive, on this spot with its face to the local player, and slower than a snail.
  void Post(Bot& bot, const Vec3& place) {
    // A dead bot has to come back first. The local player must have spawned by now too, as the bot
    // is turned towards his position.
    Player.WaitUntil([&bot] { return !bot.IsDead(); }, "the bot lives", 15);
    // Only the angle about the vertical axis is taken, so a difference in height doesn't tilt the
    // bot.
    bot.Spawn(place, {0, engine::Quat::LookAlong(Me().Owner().Position() - place).Angles().y, 0});
    bot.UpdateMotionParameters({});
    bot.ResetSpeed();
  }

  struct Duels {
    std::map<int, int> Won;  // by the bot's actor number
    std::map<int, int> Lost;
    int Kills = 0;
    int Deaths = 0;
  };
  // Those of the local player.
  void CountDuels(Duels& duels) {
    // The handler keeps a reference to `duels`, which must live as long as kills can be reported.
    // A kill without a killer, a suicide, or a bot killed by another bot counts for neither side.
    Battle().OnPlayerKilled.Add(this, "", [&duels](const auto& killer, const auto& victim, auto, auto) {
      if (killer && killer != victim && killer->IsLocalPlayer()) {
        ++duels.Kills, ++duels.Won[victim->ActorID()];
      } else if (killer && killer != victim && victim->IsLocalPlayer()) {
        ++duels.Deaths, ++duels.Lost[killer->ActorID()];
      }
    });
  }

  std::optional<test::BotWatcher> Watcher;
  client::Beginner Beginner{Player};
};

class VeteranBotsTest : public BotsTest {
 protected:
  VeteranBotsTest() : BotsTest({.Level = 15}) {}
};

TEST_F(BotsTest, ANewcomersBattleButtonLeadsToBotsThatHeCanBeatAndBackToTheMenu) {
  Server.Set("modes/team/limit=500");
  OptionsManager::SetEnableAutoshot(true);
  Player.Tap("Lobby/Battle");
  WaitForBattle();
  Duels duels;
  CountDuels(duels);
  // The loop has no limit of its own; it ends when the battle leaves the Play state. Every
  // twentieth step takes a picture, so steps 0, 20 and 40 give Newcomer0, Newcomer1 and Newcomer2.
  for (int step = 0; Battle().GameState() == GameStateType::Play; ++step) {
    Beginner.Play(Battle());
    if (step % 20 == 0) {
      Screenshot(Format("Newcomer{0}", step / 20));
    }
  }
  // Lets go of the key in case the last step of play left it pressed.
  Player.SetKeys("w", false);
  std::cout << duels.Kills << " kills, " << duels.Deaths << " deaths\n";
  EXPECT_GT(duels.Kills, 0);
  EXPECT_EQ(AI().Players().size(), 9);
  for (const auto& [actor, bot] : AI().Players()) {
    // Each of his deaths weakens all the bots, not just his killer, and his kills don't make them
    // stronger. After two deaths each of them is at 800 + 150 = 950.
    EXPECT_EQ(ShotDelayOf(*bot), FIRST_SHOT_DELAY + SHOT_DELAY_STEP * duels.Deaths);
  }
  WaitForMenu();
  // Back in the menu, no agent of the battle's bots may be left behind.
  EXPECT_TRUE(engine::Object::FindAll<engine::Agent>().empty());
}

TEST_F(BotsTest, FifteenBotsRoamThePortAndFightEachOther) {
  StartBattle(GameModeType::DEATHMATCH, 16);
  const auto hasWalked = [](const auto& bot) { return bot.second.Metres > 10; };
  const auto allFight = [&] {
    // The least number of shots must be above zero, so a single idle bot holds this up. Fifteen
    // bots use up 15 lives at their first spawn, so 30 lives mean that many have come back.
    return std::ranges::all_of(Watcher->ByActor, hasWalked) && Watcher->Squares.size() > 30 &&
           Watcher->Least(&Deeds::Shots) > 0 && Watcher->Sum(&Deeds::Kills) >= 25 && Watcher->Sum(&Deeds::Lives) >= 30;
  };
  WatchUntil(allFight, "all have walked and shot, and many have died and come back", 120);
  EXPECT_LT(Watcher->LongestStand, 20);
  EXPECT_EQ(Watcher->SightingsThroughWalls, 0);
  EXPECT_EQ(Watcher->SightingsOfItself, 0);
  // Bots have killed each other by now, yet the first and the last are equally strong: in a
  // beginner's battle only his own deaths count, and he hasn't even spawned.
  EXPECT_EQ(ShotDelayOf(FirstBot()), ShotDelayOf(*std::prev(AI().Players().end())->second));
}

TEST_F(VeteranBotsTest, BotsUseAllThatTheyCarry) {
  // Free killstreaks don't have to be earned first, so the bots can launch them early in the
  // battle.
  Server.Set("killstreaks/*/cost=0");
  Server.Set("battle rules/health=200");
  StartBattle(GameModeType::DEATHMATCH, 16);
  // Counts the different events whose name begins with `kind`, not how often they happened: two
  // kinds of killstreak used ten times each give 2. Elsewhere the number just serves as a yes or
  // no.
  const auto hasSeen = [this](const char* kind) {
    return std::ranges::count_if(Watcher->Events,
                                 [=](const auto& e) { return e.first.starts_with(kind) && e.second > 0; });
  };
  // Only half of all bots care for killstreaks, and by bad luck very few.
  const auto carried = [] {
    std::set<KillStreakType> kinds;
    for (const auto& [actor, bot] : AI().Players()) {
      for (const int slot : {0, 1}) {
        const auto killstreak = bot->BotPlayer().BattleKillstreakCtrl()->GetKillstreak(slot);
        // A bot without this trait never launches what it carries, so its killstreaks must not
        // raise the number that is waited for.
        if (killstreak && bot->BotCalculator().Behaviour().HasTrait(Action::LaunchKillStreak)) {
          kinds.insert(killstreak->Type());
        }
      }
    }
    return std::ssize(kinds);
  };
  const auto allAreUsed = [&] {
    // If the bots carry three kinds that they care for, three must be seen; if they carry eight,
    // five are enough. At least one is needed in any case.
    return hasSeen("Booster") && hasSeen("Unit Grenade") && hasSeen("Pick-up") && hasSeen("Killstreak") > 0 &&
           hasSeen("Killstreak") >= std::min<std::ptrdiff_t>(carried(), 5);
  };
  WatchUntil(allAreUsed, "they have healed, thrown, picked up and launched up to five kinds of killstreaks", 240);
}

TEST_F(BotsTest, TheGameMayEndWhileABotLaunchesItsKillstreak) {
  Server.Set("killstreaks/*/cost=0");
  StartBattle(GameModeType::DEATHMATCH, 16);
  const auto launches = [](const auto& entry) {
    return !entry.second->BotPlayer().BattleKillstreakCtrl()->KillstreaksInLaunching().empty();
  };
  Player.WaitUntil([&] { return std::ranges::any_of(AI().Players(), launches); }, "a bot launches its killstreak", 60);
  // Quits in the middle of a launch and runs on for 200 frames, so that whatever is still pending
  // meets the shutdown. Nothing is compared afterwards; getting through is the result.
  engine::App::Quit();
  for (int frame = 0; frame < 200; ++frame) {
    Time::Test::RunFrame();
  }
}

class BotsBesideATurretTest : public BotsTest {
 protected:
  // His killstreak needs a place to be chosen, so he stays in the Launching state while the bot
  // asks for its own.
  BotsBesideATurretTest() : BotsTest({.Level = 15, .Killstreaks = {4}}) {}
};

TEST_F(BotsBesideATurretTest, ARefusedKillstreakIsThatOfTheBotWhoAsked) {
  using enum Battle::Killstreaks::KillstreakState;
  ExpectComplaint("ActivateKillstreakResponse invalid response");
  Server.Set("killstreaks/*/cost=0");
  // Without this the bot could kill him while he stands about, and his launch would end for
  // another reason than the one tested.
  Server.Set("battle rules/bot damage=0");
  StartBattle(GameModeType::DEATHMATCH, 2);
  Spawn();
  const auto stateOf = [](const Battle::IBattlePlayer& player) {
    return player.BattleKillstreakCtrl()->GetKillstreak(0)->CurrentState();
  };
  Player.Tap("Killstreak1");
  Player.WaitUntil([&] { return stateOf(Me()) == Launching; }, "he looks for a place for his turret");

  Bot& bot = FirstBot();
  // Set up only after he has begun to look for a place. He doesn't confirm one, so the request
  // that gets refused is the bot's.
  Server.Break(Format("battle/{0}", static_cast<int>(Vexil::Network::Nexar::Battle::OperationCode::ActivateKillstreak)),
               {});
  const auto launches = [&] {
    // Tried again at each check, as the bot may be dead at first or not able to launch yet.
    if (!bot.IsDead()) {
      bot.BotShotController().LaunchKillstreak(std::uint8_t{0});
    }
    return stateOf(bot.BotPlayer()) != None;
  };
  Player.WaitUntil(launches, "the bot launches one", 15);
  Player.WaitUntil([&] { return stateOf(bot.BotPlayer()) == None; }, "the bot is free again");
  // Both launches were open when the refusal came, so it has to end the bot's and leave his alone.
  EXPECT_EQ(stateOf(Me()), Launching);
}

TEST_F(BotsTest, ThoseWhoCameBeforeTheBattleBeganLiveInIt) {
  StartBattle(GameModeType::DEATHMATCH, 10);
  // Puts the battle back to its loading state by hand. The bots are in the room already, but none
  // of them may live until Play begins.
  Battle().ProcessChangeGameState(GameStateType::Load, 0);
  RunSeconds(6);
  const auto living = [] {
    return std::ranges::count_if(AI().Players(), [](const auto& bot) { return !bot.second->IsDead(); });
  };
  ASSERT_EQ(living(), 0);
  Battle().ProcessChangeGameState(GameStateType::Play, BattleServerTimeManager::ServerTimestamp());
  // Nine of the ten: the local player doesn't spawn here.
  Player.WaitUntil([&] { return living() == 9; }, "all live", 5);
}

TEST_F(BotsTest, BotsTakeControlPointsUntilOneTeamHasWon) {
  Server.Set("modes/points/limit=250");
  StartBattle(GameModeType::CONTROL_POINTS, 8);
  // A set, so a point that is captured several times counts once, and two different ones are
  // needed in the end.
  std::set<int> taken;
  dynamic_cast<ZonesGameMode&>(*Battle().GameMode())
      .OnPointStateChangedEvent.Add(this, "", [&taken](const auto&, int index, ControlPointState state, int, float) {
        if (state == ControlPointState::Captured) {
          taken.insert(index);
        }
      });
  WatchToTheEnd(120);
  EXPECT_GE(taken.size(), 2);
}

TEST_F(BotsTest, BotsWhoCantSeeEachOtherPlantTheBombAndDefuseIt) {
  for (const char* rule : {"warm-up=2", "choosing=1"}) {
    // Shortens what comes before the round, so that the time below is left for the bomb.
    Server.Set(std::string("battle rules/") + rule);
  }
  StartBattle(GameModeType::BOMB, 4);
  auto& mode = dynamic_cast<BombGameMode&>(*Battle().GameMode());
  std::vector<int> teams;
  for (auto* event : {&mode.OnCompletePlant, &mode.OnCompleteDefuse}) {
    // The actor is looked up among the bots without a check. That holds because the local player
    // never spawns, so whoever plants or defuses is a bot.
    event->Add(this, "", [&teams](int actor, const Vec3&) { teams.push_back(AI().Find(actor)->BotPlayer().Team()); });
  }
  const auto isRoundOver = [&] {
    for (const auto& [actor, bot] : AI().Players()) {
      // Forbidden again at each check, so that a bot which comes to life later can't start a fight
      // and end the round by kills.
      bot->BotCalculator().SetAllowTargetUpdate(false);
    }
    return mode.CurrentBombModeState() == BombModeState::EndRound;
  };
  WatchUntil(isRoundOver, "the round is over", 90);
  // One plant by team 2 and then one defusal by team 1, in this order and nothing else.
  EXPECT_EQ(teams, std::vector({2, 1}));
  EXPECT_EQ(mode.LastRoundWinnerTeam(), BattleTeam::Swat);
}

TEST_F(BotsTest, AWallAndAFlashHideThePlayerFromABot) {
  // With so much health he outlives all the hits that are counted here.
  Server.Set("battle rules/health=10000");
  Server.Set("bot skills/level/start=1");
  StartBattle(GameModeType::DEATHMATCH, 4);
  Spawn();
  Player.WaitUntil([] { return Battle().Players().size() == 4; }, "all are there");
  KeepOneBot();
  int hits = 0;
  Battle().OnLocalPlayerHitByEnemy.Add(this, "", [&hits](auto&&...) { ++hits; });
  const auto expectPeace = [&](const std::function<void()>& eachFrame) {
    for (int frame = 0; frame < 150; ++frame) {
      eachFrame();
      Run();
      // The comparison is 0 up to frame 10 and 1 afterwards, so the count is wiped at first and
      // then kept: a hit in frame 4 is forgotten, one in frame 11 fails the test.
      hits *= frame > 10;  // those that were on their way
    }
    EXPECT_EQ(hits, 0);
    EXPECT_FALSE(FirstBot().BotCalculator().VisibleTarget());
  };
  const auto expectFire = [&] { Player.WaitUntil([&hits] { return hits > 0; }, "the bot hits him"); };

  // It has a thin wall before its nose, and knows who stands behind it.
  const engine::Ref<engine::Object> wall = engine::Object::Create("Wall");
  wall->Add<engine::BoxCollider>()->SetSize({0.05f, 8, 8});
  wall->SetPosition(THERE - Vec3(0.4f, 0, 0));
  Post(FirstBot(), THERE);
  // Being hit tells the bot who its enemy is, and it is told so in each frame. The wall alone must
  // keep it from firing.
  expectPeace([] { FirstBot().Hit(Me()); });
  wall->SetActive(false);
  // The peace before has left the count at zero, so the first new hit ends the wait.
  expectFire();
  // Whom it has lost from view it must notice anew.
  wall->SetActive(true);
  // Long enough for the bot to lose him from view; otherwise it would simply go on firing.
  RunSeconds(1);
  wall->SetActive(false);
  const float seen = Time::Now();
  Player.WaitUntil([] { return FirstBot().BotShotController().IsShooting(); }, "it fires again");
  // The delay is in milliseconds and the clock in seconds: at 800 the first shot may not come
  // before 0.8 seconds.
  EXPECT_GT(Time::Now() - seen, FIRST_SHOT_DELAY / 1000.0f);

  // Blinded anew in each frame, so the effect can't wear off while the peace is being checked.
  expectPeace([] { Battle().PlayerImpact(FirstBot().BotPlayer().ActorID(), ImpactType::Blindness, 0, 0, 100); });
  Player.WaitUntil([] { return FirstBot().BotCalculator().AllowTargetUpdate(); }, "it sees again");
  FirstBot().Hit(Me());
  expectFire();

  // It goes on when its magazine is empty, and with its sidearm when there is no other.
  const std::shared_ptr<BattleWeapon> gun = FirstBot().BotShotController().CurrentWeapon();
  // Only the magazine is emptied, so the bot can still reload. The call further down takes the
  // spare rounds too, and then changing the weapon is all that is left.
  gun->SetLoadedAmmo(0);
  Player.WaitUntil([&gun] { return gun->LoadedAmmo() > 0 && !gun->IsNotReady(); }, "it has reloaded");
  gun->UpdateAmmo(0, 0);
  Player.WaitUntil([] { return FirstBot().BotShotController().Holds(WeaponType::HAND_GUN); }, "it has changed");
  RunSeconds(0.2f);
  // The short run before lets shots of the old weapon land. From here on a hit has to come from
  // the sidearm.
  hits = 0;
  expectFire();
}

TEST_F(BotsTest, ABotSeesAndHitsWhoStandsBeforeItsNose) {
  Server.Set("battle rules/health=10000");
  Server.Set("bot skills/level/start=1");
  StartBattle(GameModeType::DEATHMATCH, 4);
  Spawn();
  KeepOneBot();
  int hits = 0;
  Battle().OnLocalPlayerHitByEnemy.Add(this, "", [&hits](auto&&...) { ++hits; });
  const auto expectFire = [&] {
    // The bot keeps firing between the calls, so each wait starts from zero and needs a fresh hit.
    hits = 0;
    Player.WaitUntil([&hits] { return hits > 0; }, "the bot hits him");
  };
  Post(FirstBot(), THERE);
  expectFire();
  // So near that the two almost touch, where a bot's view could easily miss him.
  for (const float distance : {0.65f, 0.8f, 1.0f, 1.4f}) {
    Post(FirstBot(), Me().Owner().Position() + Vec3(distance, 0, 0));
    Run(3);
    int blind = 0;
    for (int frame = 0; frame < 50; ++frame) {
      Run();
      // Adds 1 for each frame in which the bot sees nobody; not one of the 50 is allowed.
      blind += !FirstBot().BotCalculator().VisibleTarget();
    }
    EXPECT_EQ(blind, 0) << distance;
    expectFire();
  }

  // The weaker it is, the slower it turns to him.
  const auto framesToAim = [&] {
    Post(FirstBot(), THERE);
    // Post() has turned the bot straight to the player, so it is spawned once more, 40 degrees
    // off.
    FirstBot().Spawn(THERE, {0, engine::Quat::LookAlong(HERE - THERE).Angles().y + 40, 0});
    FirstBot().ResetSpeed();
    const BattlePlayerAI::BattlePlayerAICalculator& eyes = FirstBot().BotCalculator();
    Player.WaitUntil([&] { return eyes.VisibleTarget(); }, "it sees him");
    // Counted from the moment it sees him, so that only the turning is measured and not the time
    // it takes to notice him.
    const int start = Time::FrameCount();
    Player.WaitUntil([&] { return eyes.TargetAngle() < 5; }, "it aims at him");
    return Time::FrameCount() - start;
  };
  const int before = framesToAim();
  for (int steps = 0; steps < 8; ++steps) {
    FirstBot().BotCalculator().DegradeSettings();
  }
  // The margin keeps chance out of it: if it took 10 frames before, it must take at least 14 after
  // eight steps down.
  EXPECT_GT(framesToAim(), before + 3);
}

TEST_F(BotsTest, WhoWoundsABotFromNearTurnsItAwayFromWhoIsFar) {
  Server.Set("battle rules/health=10000");
  Server.Set("bot skills/level/start=1");
  StartBattle(GameModeType::DEATHMATCH, 4);
  Spawn();
  const auto lives = [](const auto& bot) { return !bot.second->IsDead(); };
  Player.WaitUntil([&] { return std::ranges::all_of(AI().Players(), lives); }, "all live", 15);
  KeepOneBot();
  for (const auto& [actor, other] : Battle().ThirdLookPlayers()) {
    // The bodies of the others are gathered far away as targets. This has to come before the bot
    // is posted, as the loop goes over everyone who isn't the local player.
    other->TransformPlayer(THERE);
  }
  const Vec3 beforeMe = Me().Owner().Position() + Vec3(1.5f, 0, 0);
  Post(FirstBot(), beforeMe);
  // Post() turns the bot to the local player, which would give him away at once. It is turned to
  // the others instead, with him close by.
  FirstBot().Spawn(beforeMe, {0, engine::Quat::LookAlong(THERE - beforeMe).Angles().y, 0});
  FirstBot().ResetSpeed();
  const auto aimsAtMe = [] { return FirstBot().BotCalculator().TargetUnit().Get() == &Me(); };
  // It must have chosen somebody else first, or the turn below would prove nothing.
  Player.WaitUntil([&] { return FirstBot().BotCalculator().HasTargetUnit() && !aimsAtMe(); }, "it fights another");
  FirstBot().Hit(Me());
  Player.WaitUntil(aimsAtMe, "it has turned round", 2);
}

TEST_F(BotsTest, ABotWithAShotgunWalksUpToItsEnemy) {
  constexpr Vec3 END_OF_THE_BASE{-9, 0.05f, -33};
  // This kit makes sure that whichever bot is kept carries the shotgun.
  Server.Set("bot kits/*/weapons=71, 31, 11");
  Server.Set("battle rules/health=10000");
  StartBattle(GameModeType::DEATHMATCH, 4);
  Spawn(END_OF_THE_BASE);
  KeepOneBot();
  Post(FirstBot(), END_OF_THE_BASE + Vec3(18, 0, 0));
  // Post() has made the bot too slow to get anywhere. It starts 18 metres away and has to come
  // within 3, so it gets a proper pace back.
  FirstBot().UpdateMotionParameters({.BotSpeed = 4, .BotRunSpeed = 5});
  FirstBot().ResetSpeed();
  const auto isNear = [] {
    return engine::Distance(FirstBot().GetPosition(), Me().Owner().Position()) < 3 &&
           FirstBot().BotShotController().IsShooting();
  };
  Player.WaitUntil(isNear, "it fires at him from near", 15);
}

// Nobody is there whom it could fight.
TEST_F(BotsTest, ABotThatOnlyWalksHasItsHandsFreeAfterAChangeOfWeaponsOrAMedkit) {
  StartBattle(GameModeType::TEAM_DEATHMATCH, 2);
  auto& hands = FirstBot().BotShotController();
  // Busy hands that never get free are what this test looks for, once after the change of weapons
  // and once after the healing.
  const auto isFree = [&hands] { return !FirstBot().IsDead() && !hands.IsBusy(); };
  Player.WaitUntil(isFree, "the bot lives", 15);
  RunSeconds(1);
  ASSERT_TRUE(hands.ChangeWeapon(2, false));
  Player.WaitUntil(isFree, "it has changed", 3);

  hands.LaunchBooster();
  // The booster is driven from here until it reports that it works, so the update below comes
  // right in the middle of the healing.
  Player.WaitUntil([&hands] { return hands.ProcessBooster(); }, "it heals");
  hands.Update(true);  // as in a retreat, which ends just then
  Player.WaitUntil(isFree, "it has healed", 3);
}

TEST_F(VeteranBotsTest, EachBotGetsWeakerByItsKillsAndStrongerByItsDeaths) {
  // Lets the winner kill him quickly once it is his turn to die.
  Server.Set("battle rules/bot damage=2");
  StartBattle(GameModeType::TEAM_DEATHMATCH, 4);
  Spawn();
  const auto isEnemy = [](const auto& entry) { return entry.second->BotPlayer().Team() != Me().Team(); };
  Bot& winner = *std::ranges::find_if(AI().Players(), isEnemy)->second;
  // Searched from the other end, so that it is another bot than the winner; the team of enemies
  // has two.
  Bot& loser = *std::ranges::find_if(AI().Players() | std::views::reverse, isEnemy)->second;
  Player.WaitUntil([&] { return !winner.IsDead() && !loser.IsDead(); }, "both live", 15);
  for (const auto& [actor, bot] : AI().Players()) {
    // While nobody picks a target there are no other kills, and no delays change except through
    // the deaths brought about here.
    bot->BotCalculator().SetAllowTargetUpdate(false);
  }
  Post(loser, THERE);
  // Repeated because Post() has spawned the bot anew.
  loser.BotCalculator().SetAllowTargetUpdate(false);
  Run(2);
  Kill(loser.BotPlayer());
  // Only the one who died gets faster: 700 - 75 = 625. The other enemy stays at 700.
  EXPECT_EQ(ShotDelayOf(loser), VETERANS_SHOT_DELAY - SHOT_DELAY_STEP);
  EXPECT_EQ(ShotDelayOf(winner), VETERANS_SHOT_DELAY);
  // The bot is sent to where its killer stood.
  EXPECT_EQ(loser.GetDestinationTriggerOverride(), Me().Owner().Position());

  // From here on `loser` must not be used, as the bot it refers to has been removed.
  BotBattle().AI()->RemoveBotPlayer(loser.BotPlayer().ActorID());
  Post(winner, THERE + Vec3(0, 0, 1));
  winner.Hit(Me());
  Player.WaitUntil([] { return Me().IsDead(); }, "he is dead", 20);
  // Its kill makes the winner slower, 700 + 75 = 775, and nobody else, as the loop below checks.
  EXPECT_EQ(ShotDelayOf(winner), VETERANS_SHOT_DELAY + SHOT_DELAY_STEP);
  for (const auto& [actor, bot] : AI().Players()) {
    EXPECT_TRUE(bot.get() == &winner || ShotDelayOf(*bot) == VETERANS_SHOT_DELAY);
  }
}

TEST_F(BotsTest, WhenABeginnerDiesAllBotsGetWeakerAndALostSpawnIsAskedForAgain) {
  Server.Set("battle rules/bot damage=2");
  // The first three requests get no answer. That all bots live in the end shows that they have
  // been sent again.
  Server.Break("battle/150", {.What = server::Fault::Kind::Ignore, .Times = 3});
  StartBattle(GameModeType::DEATHMATCH, 4);
  const auto isAlive = [](const auto& entry) { return !entry.second->IsDead(); };
  WatchUntil([&] { return std::ranges::all_of(AI().Players(), isAlive); }, "all bots live", 20);
  for (const auto& [actor, bot] : AI().Players()) {
    // Checked before the first bot is posted, since that takes its speed away.
    EXPECT_GT(bot->BotCalculator().NavMeshAgent()->Speed(), 3.6f);
  }
  Spawn();
  Post(FirstBot(), THERE);
  Player.WaitUntil([] { return Me().IsDead(); }, "he is dead", 30);
  for (const auto& [actor, bot] : AI().Players()) {
    // One death of his moves every bot to 800 + 75 = 875, not just the one that killed him.
    EXPECT_EQ(ShotDelayOf(*bot), FIRST_SHOT_DELAY + SHOT_DELAY_STEP);
  }
}

TEST_F(BotsTest, TheBotsOfAnOwnerWhoLeavesFightOnAndOneMakesRoomForAPerson) {
  using namespace Vexil::Network::Nexar::Battle;
  Server.Set("battle rules/killstreak time=1");
  test::Puppet& owner = AddPuppet();
  owner.Link.SendCreateRoom("", "", Room(GameModeType::DEATHMATCH, 8, BattleAIMode::MultiPlayerAI).Serialize());
  Player.WaitUntil([&owner] { return owner.KnowsBattle; }, "the owner plays");
  JoinRoom();
  // Eight places less his own: the owner and six bots. They are run by the owner's client, so none
  // of them is in the list of this one.
  ASSERT_EQ(Battle().ThirdLookPlayersCount(), 7);
  ASSERT_TRUE(AI().Players().empty());

  // Three are alive when he goes.
  int living = 0;
  for (const auto& [actor, player] : Battle().ThirdLookPlayers()) {
    // The counter only moves for bots, because the owner is ruled out first. The first three of
    // them are asked to spawn, the others stay dead.
    if (actor != owner.Actor && living++ < 3) {
      owner.Link.OperationRequest(OperationCode::Spawn, {{ParameterKey::Team, std::uint8_t{1}},
                                                         {ParameterKey::KitId, std::uint8_t{1}},
                                                         {ParameterKey::ActorNr, static_cast<std::uint8_t>(actor)}});
    }
  }
  // One of them has paid for a killstreak, which nobody will activate.
  RunSeconds(4);
  const auto isAlive = [](const auto& entry) { return !entry.second->IsDead(); };
  const auto spender = std::ranges::find_if(Battle().ThirdLookPlayers(), isAlive)->second;
  const auto& killstreaks = *spender->BattleKillstreakCtrl();
  owner.Link.SendLaunchKillstreak(0, spender->ActorID());
  Player.WaitUntil([&killstreaks] { return !killstreaks.KillstreaksInLaunching().empty(); }, "it launches");
  spender->SetPlayerMotionState(MotionStateType::CROUCH, true);  // so its owner has said

  Watcher.emplace(BotBattle());
  // The owner leaves with this, so `owner` must not be used any more. The watcher is in place
  // already and sees the bots from their first step here.
  Puppets.clear();
  WatchUntil([] { return AI().Players().size() >= 6; }, "the bots are passed", 5);
  // The launch that the old owner began can't be finished by anyone, so it has to be dropped when
  // the bots are taken over.
  EXPECT_TRUE(killstreaks.KillstreaksInLaunching().empty());
  EXPECT_GE(killstreaks.KillstreakScores(), 0);
  // Exactly three: those who lived must not stand still until they get orders, and the dead have
  // not walked yet.
  WatchUntil(
      [this] { return std::ranges::count_if(Watcher->ByActor, [](auto& bot) { return bot.second.Metres > 3; }) == 3; },
      "the living walk on at once", 2);
  // Crouching was the last thing the old owner said of it, and the new one has to take that back.
  EXPECT_FALSE(spender->MotionState().Crouch);
  WatchUntil([this] { return Watcher->Least(&Deeds::Shots) > 0 && Watcher->Sum(&Deeds::Kills) >= 3; }, "all fight", 90);

  // The server takes a bot out of the full room; its body may be the newcomer's.
  ASSERT_EQ(AI().Players().size(), 7);
  test::Puppet& newcomer = JoinPuppet();
  Spawn(newcomer);
  // The bots were seven once the owner's place had been filled; a person who joins takes one of
  // these places.
  EXPECT_EQ(AI().Players().size(), 6);
  EXPECT_EQ(Body(newcomer).LayerID(), GameLayers::IGNORE_PHYSICS);
  bool hasHeard = false;
  newcomer.Link.OnAnimationStateEvent.Add(&newcomer, "", [&](const auto& event) {
    // Once heard it stays true, even if the next event says that the bot stands again.
    hasHeard |= PlayerMotionState::ReadState(MotionStateType::CROUCH, event.State);
  });
  // Few fights begin so, and this one as often as it takes.
  Vexil::Battle::AI::StateHandlers::AttackHandler fight(FirstBot());
  // Leaves and enters the attack again at each check, so a new fight begins each time, until one
  // of them starts with a crouch that reaches the other client.
  const auto fightAnew = [&] {
    if (!FirstBot().IsDead()) {
      fight.OnExit(*FirstBot().StateMachine());
      fight.OnEnter(*FirstBot().StateMachine());
    }
    return hasHeard;
  };
  Player.WaitUntil(fightAnew, "he sees a bot crouch", 60);
}

TEST_F(VeteranBotsTest, BotsPassFromOneClientToAnotherAndBackInTheMiddleOfTheirFight) {
  Server.Set("killstreaks/*/cost=0");
  Server.Set("battle rules/bot damage=0.05");  // the two who stand about must live to reach their menus
  test::OtherClient& other = LaunchOther();
  StartBattle(GameModeType::DEATHMATCH, 10, BattleAIMode::MultiPlayerAI);
  other.Do("tap Battle\nsee Fight 40\ntap Fight\nsee Joystick");
  // Ten places less two people.
  ASSERT_EQ(AI().Players().size(), 8);
  Spawn();
  WatchUntil([this] { return Watcher->Sum(&Deeds::Shots) > 30; }, "they fight", 60);
  // The watcher belongs to the battle that he is about to leave, so it goes first.
  Watcher.reset();
  LeaveByMenu();

  // He comes back, and sees what the other client makes them do.
  JoinRoom();
  // The bots stay with the other client when he returns; he is only a guest now.
  ASSERT_TRUE(AI().Players().empty());
  Spawn();
  std::set<int> shooters;
  int kills = 0;
  int hits = 0;
  Battle().OnPlayerMadeShot.Add(this, "", [&](const auto& shooter, auto) { shooters.insert(shooter->ActorID()); });
  Battle().OnPlayerKilled.Add(this, "", [&kills](auto&&...) { ++kills; });
  Battle().OnLocalPlayerHitByEnemy.Add(this, "", [&hits](auto&&...) { ++hits; });
  Player.WaitUntil([&] { return shooters.size() >= 8 && kills >= 3 && hits > 0; }, "all fight, also him", 90);

  Watcher.emplace(BotBattle());
  other.Do("tap Menu\ntap Battlescreens/btnLeave\ntap Popups/btnLeaveBattle");
  // Ten places less his own: the bot that replaces the other person is his as well.
  WatchUntil([] { return AI().Players().size() == 9; }, "all are his again", 5);
  WatchUntil([this] { return Watcher->Least(&Deeds::Shots) > 0 && Watcher->Sum(&Deeds::Kills) >= 3; }, "all fight", 90);
  EXPECT_LT(Watcher->LongestStand, 20);
  other.Do("lobby");
}

TEST_F(BotsTest, BotsRunEachOtherDownWithTheShortestKnives) {
  Server.Set("modes/knives/limit=2");
  // With such a short reach a bot has to run right up to a moving enemy, or the battle never gets
  // to its limit of 2.
  Server.Set("weapons/*/range=1.5");
  StartBattle(GameModeType::DEATHMATCH_KNIVES, 8);
  WatchToTheEnd(240);
  EXPECT_GE(Watcher->Sum(&Deeds::Kills), 2);
}

}  // namespace
