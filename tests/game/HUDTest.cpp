/*
 * Plays battles as a phone's user would, with taps, keys and fingers, and compares what the screen
 * shows with what the server in the same process holds. HUDTest launches the game, and its Begin()
 * sets up a duel with a puppet, a second player driven by the test. The fixtures derived from it
 * change the outfit, the mode or the rules before a room is made. Input goes through Player or the
 * engine's input queue, frames must then run before the screen is read, and Sight finds widgets by
 * name. Server state is read under Server.Hold().
 */
#include <random>

#include "battle/avatar/control/SoldierController.h"
#include "battle/core/bomb/BombGameMode.h"
#include "battle/core/bomb/ThirdLookBombViewController.h"
#include "battle/core/modes/ControlPointGameMode.h"
#include "battle/core/score/FragKill.h"
#include "battle/core/score/GameScore.h"
#include "battle/hud/BattleUIManager.h"
#include "battle/hud/HUDView.h"
#include "battle/hud/chat/BattleChatManager.h"
#include "battle/hud/controls/HUDConsumableButtons.h"
#include "battle/hud/infopanels/InfoProgressBars.h"
#include "battle/hud/infopanels/ThirdLookCombatUnitInfoPanel.h"
#include "battle/hud/layout/DraggableItemWithBounds.h"
#include "battle/hud/layout/HUDLayoutConstructorPopup.h"
#include "battle/hud/layout/HUDLayoutDataManager.h"
#include "battle/hud/markers/HUDControlPointPointerController.h"
#include "battle/hud/markers/HUDHitsPointers.h"
#include "battle/hud/messages/InGameMessagesController.h"
#include "battle/hud/panels/HUDLeftTopPanel.h"
#include "battle/hud/radar/HUDRadarPanel.h"
#include "battle/hud/scores/TabScorePanelView.h"
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "battle/units/BattleUnitViewBase.h"
#include "battle/units/BattleUnitsManager.h"
#include "battle/units/grenades/IBaseGrenadesController.h"
#include "battle/units/killstreaks/BattleKillstreaksController.h"
#include "battle/units/killstreaks/BattleKillstreaksManager.h"
#include "battle/weapons/BattleGrenade.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/ShotController.h"
#include "battle/weapons/aim/VisibilityInfo.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "boot/CustomSceneManager.h"
#include "client/play/Beginner.h"
#include "data/OptionsManager.h"
#include "data/catalogue/Map.h"
#include "data/config/BattleRewardsConfig.h"
#include "engine/core/App.h"
#include "engine/core/Random.h"
#include "engine/input/Input.h"
#include "engine/localisation/Localisation.h"
#include "engine/math/Scalars.h"
#include "engine/render/Texture.h"
#include "engine/settings/Settings.h"
#include "engine/text/Format.h"
#include "engine/text/Unicode.h"
#include "engine/ui/Pictures.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Touch.h"
#include "engine/ui/UI.h"
#include "matchmaking/RoomConnectorsFactory.h"
#include "matchmaking/RoomSettingsResponse.h"
#include "server/battle/Match.h"
#include "server/battle/Scores.h"
#include "tests/support/BattleGameTest.h"
#include "ui/framework/popups/PopupManager.h"

namespace {

using namespace GameUI::Battle;
using client::Sight;
using engine::App;
using engine::Ref;
using engine::Vec2;
using engine::Vec3;
using test::Puppet;
using UnitView = Ref<::Battle::BaseThirdLookCombatUnit>;
using testing::HasSubstr;

// It is an EventTarget besides a fixture because a test hands itself to OnSpawnPlayer.Add() as the
// owner of its listener.
class HUDTest : public test::BattleGameTest, public engine::EventTarget {
 protected:
  // The changed rules shorten the waits and make killstreaks free, so that a test can launch one
  // at once with a key instead of earning it by kills. Derived fixtures pass the outfit with which
  // the new player starts.
  explicit HUDTest(server::Outfit outfit = {})
      : BattleGameTest({.Changes = {"battle rules/warm-up=6", "battle rules/choosing=2", "battle rules/capture=2",
                                    "killstreaks/*/cost=0"},
                        .Newcomer = std::move(outfit)}) {
    // The game is launched before the body of a derived constructor runs. The rules which those
    // bodies set with Server.Set() therefore reach a running server, but still come before the
    // room of the test is created.
    Launch();
    // Begin() leaves the enemy right in front of him, where automatic fire would shoot without
    // being asked. That would spoil the counts of rounds and of health, so tests that want it
    // switch it on themselves.
    OptionsManager::SetEnableAutoshot(false);
  }

  // Both alive, face to face.
  Puppet& Begin(GameModeType mode = GameModeType::TEAM_DEATHMATCH) {
    // He stands at HERE and the enemy six metres away at THERE, along the x axis. Many checks rest
    // on this: looking along z puts the enemy on his right, and looking towards negative x puts
    // him behind. The second at the end lets both appear before anything is measured.
    Puppet& enemy = CreateBattle(mode);
    Spawn();
    Spawn(enemy);
    LookAt(THERE + Vec3::Up() * 1.2f);
    RunSeconds(1);
    return enemy;
  }

  // On a phone's long screen.
  void WideScreenshot(const std::string& name) {
    // The layout needs frames to follow a new size, both here and on the way back. The return to
    // 1280 by 720 matters to the caller, since tests name places by pixels of that screen, such as
    // "900,400".
    App::SetScreen(2340, 1080);
    Run(2);
    Screenshot(name);
    App::SetScreen(1280, 720);
    Run(2);
  }

  static HUDManager& Hud() { return *BattleUIManager::Instance()->HUD(); }
  static HUD::HUDRadarPanel& Radar() { return *Hud().LeftTopPanel()->Radar(); }
  // Gives an empty reference when the radar has no point for him, as after an anti-radar. A point
  // that has merely faded is still there, with IsVisible() false, so tests must tell the two cases
  // apart.
  static Ref<HUD::CombatUnitRadarPointView> PointOf(const Puppet& puppet) {
    return Radar().FindGameUnitPoint(Ref<ThirdLookBattlePlayer>(&Body(puppet)));
  }
  // The object must be in view: the result of Find() is used without a test, and value() throws if
  // there is no pixel for it.
  static Vec2 PixelOf(std::string_view what) { return Sight::PixelOf(*Sight::Find(what)).value(); }
  // Opens the editor directly, without the way through the settings, so it works over the main
  // menu as well as over a battle.
  static void OpenLayoutEditor() {
    using GameHUDLayoutConstruction::HUDLayoutConstructorPopup;
    GameUI::PopupManager::Instance()
        ->ShowPopup<HUDLayoutConstructorPopup>(GameUI::PopupType::HUDLayoutConstructorPopup)
        ->Init();
  }
};

TEST_F(HUDTest, ShowsWhatTheServerSaysOfAFight) {
  Puppet& enemy = Begin();
  Screenshot("HUD");
  EXPECT_EQ(Player.Read("Vitals/Health"), std::to_string(*Me().Health()));
  EXPECT_TRUE(Player.Sees("Reload/Inspect"));

  // The hit goes through the server, so the mark is awaited rather than expected in the next
  // frame. Health is read from the player and from the panel after that, when both should have the
  // new value.
  enemy.Shoot(Me().ActorID());
  Player.WaitFor("Hits/Hit(Clone)");
  ASSERT_LT(Me().Health(), Me().MaxHealth());
  EXPECT_EQ(Player.Read("Vitals/Health"), std::to_string(*Me().Health()));
  EXPECT_EQ(Player.Read("Vitals/Armour"), std::to_string(*Me().Armor()));
  LookAt(HERE + Vec3(0, 1.6f, 10));
  Run();
  // Angles grow counterclockwise. He now looks along z and the shooter is at his right, 90 degrees
  // clockwise, so the mark has turned to 360 - 90 = 270.
  EXPECT_NEAR(Sight::Find("Hits/Hit(Clone)")->Angles().z, 270, 5) << "he stands to the right";
  Screenshot("HUDHit");

  Kill(enemy);
  RunSeconds(0.4f);
  WideScreenshot("HUDKill");
  EXPECT_EQ(Player.Read("TopRight/Weapon"), Format("{0} /{1}", InHand().LoadedAmmo(), InHand().AmmoReserve()));
  EXPECT_THAT(Player.Read("Corner/Lines"), HasSubstr(Me().UserName() + " " + Body(enemy).UserName()));
  EXPECT_TRUE(Player.Sees("Medals/Centre"));
  EXPECT_EQ(PointOf(enemy)->Get<engine::SpriteWidget>()->SpriteName(), "EnemyIconSkullRadar");
  // The button serves two purposes: it offers to inspect a full gun and to reload one that has
  // been fired. Kill() has used rounds, so the first is gone until the reload below fills the
  // magazine again.
  EXPECT_FALSE(Player.Sees("Reload/Inspect"));
  Player.WaitUntilGone("Lines/Kill");
  Player.WaitUntilGone("Medals/Centre");

  Player.Tap("BottomRight/Reload/Pulse/HudButton");
  Player.WaitFor("Reload/Inspect");
  EXPECT_THAT(Player.Read("TopRight/Weapon"), testing::StartsWith(Format("{0} /", InHand().MaxLoadedAmmo())));
}

TEST_F(HUDTest, LongNamesAndTheOpenChatLeaveTheMiddleAndTheBarsInView) {
  Begin();
  const auto place = [](std::string_view what) { return engine::UI::AbsoluteBounds(Sight::Find(what)); };
  // Bounds are measured in a scale where 360 units of the layout make 1. The limit is thus 150
  // units left of the middle, or about -0.417, and what belongs to the left side must end before
  // it.
  constexpr float ARCS = -150 / 360.0f;  // where those that point to shooters begin
  const FragKill::Blow blow{.KillerType = KillerType::Weapon, .SourceType = static_cast<std::uint8_t>(0)};
  // Sixteen of a very wide letter make the feed's line about as long as a name of that length can
  // make it.
  const std::string name(16, 'W');
  const auto kill = std::make_shared<FragKill>(PlayerIdentity{.UserID = 1, .Name = name},
                                               PlayerIdentity{.UserID = 2, .Name = name}, blow, FragType::None, 3);
  // The kill is handed straight to the feed, so nobody has to die and both names can be chosen
  // freely.
  Hud().ParentForGameUIObjects()->GetInDescendants<HUD::InGameMessagesController>()->OnFrag({kill});
  Run();
  EXPECT_LT(place("Corner/Lines").Highest().x, ARCS);

  Player.Tap("OpenChat");
  Player.WaitFor("Windows/Chat");
  EXPECT_LT(place("Windows/Chat").Highest().x, ARCS);
  EXPECT_LT(place("Windows/Chat").Highest().y, place("Vitals").Lowest().y);
  EXPECT_GT(place("Windows/Chat").Highest().x, place("Corner/Lines").Highest().x) << "it covers the feed";
}

// Gives the parts of the screen as boxes and finds the pairs that cover each other. The parameter
// is the mode, since the modes put different things on the screen.
class HUDOfAModeTest : public HUDTest, public testing::WithParamInterface<GameModeType> {
 protected:
  struct Part {
    std::string Name;
    engine::Box Place;
  };

  // What takes a place of its own on the screen now.
  static std::vector<Part> PartsInView() {
    // The order of this list matters. The clock's parent has index 0 and the seven names below
    // follow it, so the chat window is found[6] and the phrases are found[7]. A name put in before
    // them would shift both.
    std::vector<Ref<engine::Object>> found{Sight::Find("Clock")->Parent()};
    for (const char* name :
         {"Menu", "OpenChat", "OpenPhrases", "Radar/Ground", "Vitals", "Windows/Chat", "Windows/Phrases"}) {
      // What is missing goes in as an empty reference, which keeps the indices in step with the
      // names. The loop that builds the result drops it.
      found.push_back(Sight::Find(name));
    }
    if (!found[6] && !found[7]) {
      found.push_back(Sight::Find("Corner/Lines"));  // else it lies below them
    }
    for (const char* corner : {"BottomLeft", "BottomRight", "TopRight"}) {
      // The corners are mere holders whose children lie side by side. Taking a corner as one box
      // would report overlaps with things that stand in its empty space.
      for (const auto& part : Sight::Find(corner)->Children()) {
        found.emplace_back(*part);
      }
    }
    std::vector<Part> parts;
    for (const Ref<engine::Object>& part : found) {
      // Being in the tree is not enough: a hidden part, or one under a hidden parent, takes no
      // room and must not count.
      if (part && part->ActiveInHierarchy()) {
        parts.push_back({part->Name(), engine::UI::AbsoluteBounds(part)});
      }
    }
    return parts;
  }

  // Returns the pairs by name instead of a bool, so that a failed comparison with "" tells at once
  // what collides. Empty means that nothing does.
  static std::string Overlaps() {
    constexpr float UNIT = 1 / 360.0f;
    std::string found;
    const std::vector<Part> parts = PartsInView();
    for (std::size_t i = 0; i < parts.size(); ++i) {
      // With j below i each pair is tried once, and no part is compared with itself.
      for (std::size_t j = 0; j < i; ++j) {
        const Vec3 apart = parts[i].Place.Centre - parts[j].Place.Centre;
        const Vec3 room = parts[i].Place.Extents + parts[j].Place.Extents;
        // Two boxes overlap when their centres are closer than the sum of their half sizes on both
        // axes. One unit is forgiven for rounding: with half widths of 40 and 30 units the sum is
        // 70, so centres 69.5 apart pass, while 68 apart count if the heights meet as well.
        if (std::abs(apart.x) < room.x - UNIT && std::abs(apart.y) < room.y - UNIT) {
          found += Format("{0} lies on {1}. ", parts[i].Name, parts[j].Name);
        }
      }
    }
    return found;
  }
};

TEST_P(HUDOfAModeTest, NothingLiesOnAnotherOnAnyScreen) {
  Puppet& enemy = Begin(GetParam());
  const std::string name(16, 'W');
  const FragKill::Blow blow{.KillerType = KillerType::Weapon, .SourceType = static_cast<std::uint8_t>(0)};
  for (const auto& [width, height] : {std::pair(1280, 720), {1024, 768}, {2340, 1080}}) {
    const std::string screen = Format("{0}x{1}", width, height);
    const std::string mode = NameOf(GetParam());
    App::SetScreen(width, height);
    // Several long lines in a row fill the feed, which is at its largest then.
    for (int line = 0; line < 6; ++line) {
      const auto kill = std::make_shared<FragKill>(PlayerIdentity{.UserID = 1, .Name = name},
                                                   PlayerIdentity{.UserID = 2, .Name = name}, blow, FragType::None, 3);
      Hud().ParentForGameUIObjects()->GetInDescendants<HUD::InGameMessagesController>()->OnFrag({kill});
    }
    Run(3);
    EXPECT_EQ(Overlaps(), "") << screen;
    Screenshot("HUDParts." + mode);
    for (int line = 0; line < 5; ++line) {
      // Pictures and a long run of wide letters stretch the chat as far as a message may. They are
      // sent through the enemy's connection, so they take the same way as real ones.
      enemy.Link.SendChatMessage("👍🔥🙏😂 " + std::string(90, 'W'), 0, 0);
    }
    for (const char* window : {"OpenChat", "OpenPhrases"}) {
      Player.Tap(window);
      RunSeconds(0.3f);
      EXPECT_EQ(Overlaps(), "") << screen;
      Screenshot(Format("HUD{0}.{1}", window, mode));
      // The same button closes the window again, so that the next window is judged without this
      // one.
      Player.Tap(window);
    }
  }
}

INSTANTIATE_TEST_SUITE_P(Modes, HUDOfAModeTest,
                         testing::Values(GameModeType::TEAM_DEATHMATCH, GameModeType::CONTROL_POINTS,
                                         GameModeType::BOMB, GameModeType::DEATHMATCH, GameModeType::GUN_GAME,
                                         GameModeType::DEATHMATCH_KNIVES),
                         [](const auto& one) { return NameOf(one.param); });

// Puts the player among bots and compares the whole screen with the server's match, which it keeps
// for the length of the test.
class HUDAmongBotsTest : public HUDTest {
 protected:
  explicit HUDAmongBotsTest(const std::string& rule = "battle rules/bot damage=2") {
    // The rule must be set before the room is made below, so that the match begins with it.
    // HUDNewsTest passes a far smaller damage here.
    Server.Set(rule);
    RoomSettingsRequest room(
        RoomConnectorsFactory::CreateDefaultMyRoomSettings(RoomConnectionMode::Create, GameModeType::TEAM_DEATHMATCH));
    room.Map = MapList::GetMap("Port");
    room.AIMode = BattleAIMode::SinglePlayerAI;
    room.MaxPlayers = 8;
    RoomConnectorsFactory::CreateRoom(room);
    WaitForBattle();
    const auto held = Server.Hold();
    // The server has just this one room, so the first entry is the battle. The shared pointer
    // keeps the match alive even if the room is closed while the test still reads it.
    _match = Server.TheRooms().Open(Server.TheRooms().All().begin()->first);
  }

  // What the screen shows otherwise than the server has it; empty when they agree.
  std::string Differences() {
    // The hold lasts until the method returns, so the values compared below belong to one moment
    // of the match.
    const auto held = Server.Hold();
    std::string found;
    // The known text is a regular expression that has to match the whole of what is shown. That
    // lets the clock below leave a digit open.
    const auto compare = [&](const std::string& what, const std::string& known) {
      if (const std::string shown = Sight::TextOf(*Sight::Find(what));
          !testing::Value(shown, testing::MatchesRegex(known))) {
        found += Format("{0} is '{1}', not '{2}'. ", what, shown, known);
      }
    };
    server::Fighter& me = *_match->Find(Me().ActorID());
    compare("Vitals/Health", std::to_string(me.Health));
    compare("Vitals/Armour", std::to_string(me.Armour));
    // During a reload the two sides may count the rounds differently for a moment, so the panel is
    // left out until it is over.
    if (me.InHand() != nullptr && !InHand().IsReloading()) {
      compare("TopRight/Weapon", Format("{0} /{1}", me.InHand()->Loaded, me.InHand()->Reserve));
    }
    // The match counts milliseconds from 0 to five minutes. At 115000 there are 300 - 115 = 185
    // seconds left, which gives 3 and 5: the pattern "03 : 0?5" then accepts "03 : 05". His own
    // side's points stand on the left.
    const std::int64_t left = 5 * 60 - _match->Now() / 1000;
    compare("HUD/Team", Format("{0} 0{1} : 0?{2} {3}", _match->Scores().PointsOf(me.Team), left / 60, left % 60,
                               _match->Scores().PointsOf(server::Opposite(me.Team))));

    const float unitsPerMetre = static_cast<float>(Radar().RadarMapSize()) / 100;
    for (const auto& [actor, body] : Battle().ThirdLookPlayers()) {
      const server::Fighter& bot = *_match->Find(actor);
      if (!bot.IsAlive()) {
        continue;
      }
      const auto point = Radar().FindGameUnitPoint(body);
      // A teammate must have a visible point wherever he is. An enemy may lack one, since he shows
      // only while he is seen or heard, so his absence is no difference.
      if (bot.Team == me.Team && !(point && point->IsVisible())) {
        found += bot.Name + " is not on the radar. ";
      }
      // Those of his own side stop at the radar's edge.
      const Vec3 place = Me().Owner().PointToLocal(bot.Position);
      if (point && point->IsVisible() && place.Length() < 15) {
        // Counts the comparisons that really took place. Without it a battle in which nobody came
        // within 15 metres would pass without having tested the radar.
        ++PointsCompared;
        // The radar is flat: metres to the right stay x, and metres ahead, which are z in the
        // world, become y. After the division both sides are in metres, and one and a half are
        // allowed for the delay of movements.
        if (Distance(point->Owner().LocalPosition() / unitsPerMetre, Vec3(place.x, place.z, 0)) > 1.5f) {
          found += bot.Name + " is elsewhere on the radar. ";
        }
        // The picture shows a square of 100 m around the map's origin.
        const Vec3 onPicture = Sight::Find("Radar/SchemeTexture")->PointToLocal(point->Owner().Position());
        if (Distance(onPicture / unitsPerMetre, Vec3(bot.Position.x, bot.Position.z, 0)) > 1.5f) {
          found += Format("{0} is at {1} of the radar's picture, not at {2}. ", bot.Name, onPicture / unitsPerMetre,
                          bot.Position);
        }
      }
      // The bar holds a share of the full health, so it is multiplied back before the comparison:
      // 0.37 of 100 gives 37. Rounding hides the error of the float.
      const float health = body->InfoPanel()->GetInDescendants<::Battle::HPProgressBar>(true)->Value();
      if (bot.Team != me.Team && engine::RoundToInt(health * static_cast<float>(bot.MaxHealth)) != bot.Health) {
        found += bot.Name + " has another health over his head. ";
      }
    }
    return found;
  }
  // Adds up both sides and the player himself, so it tells that somebody has died, not who did it.
  int KillsOnTheServer() {
    const auto held = Server.Hold();
    int kills = 0;
    for (const auto& [actor, fighter] : _match->Fighters()) {
      kills += fighter.Score.Kills();
    }
    return kills;
  }

  // Returns a copy, which stays valid and unchanged after the hold has ended. Watch() needs that
  // to compare one frame with the one before.
  std::map<int, server::Fighter> Fighters() {
    const auto held = Server.Hold();
    return _match->Fighters();
  }
  void Heal() {
    const auto held = Server.Hold();
    server::Fighter& me = *_match->Find(Me().ActorID());
    // A dead man must keep his health at zero: giving him some here would leave the server with a
    // state that no rule leads to.
    if (me.IsAlive()) {
      me.Health = me.MaxHealth;
    }
  }

  int PointsCompared = 0;

 private:
  std::shared_ptr<server::Match> _match;
};

TEST_F(HUDAmongBotsTest, AgreesWithTheServer) {
  int comparisons = 0;
  // Goes on until enough has been seen of each kind, not for a fixed time. The check of the game
  // state in the loop ends the test with a failure if the battle is over first.
  while (KillsOnTheServer() < 6 || comparisons < 30 || PointsCompared == 0) {
    ASSERT_EQ(Battle().GameState(), GameStateType::Play);
    if (Me().IsDead()) {
      Spawn();
    }
    const int kills = KillsOnTheServer();
    Player.Hold("mouse0", 0.1f);
    RunSeconds(0.4f);
    if (KillsOnTheServer() > kills) {
      Run(3);
      // If he has died himself, the screen of the dead may hide the feed, so the line is demanded
      // only of the living.
      EXPECT_TRUE(Me().IsDead() || Player.Sees("Lines/Kill"));
      Screenshot("HUDAmongBots");
    }
    // Messages take some frames.
    std::string differences;
    // Compares again after each frame and stops at the first agreement, so a delay of up to ten
    // frames is accepted but a lasting difference is not. The assignment inside the condition
    // keeps the last result for the assertion below.
    for (int frame = 0; frame < 10 && !Me().IsDead() && !(differences = Differences()).empty(); ++frame) {
      Run();
    }
    // He may have died during those frames, and then the texts compared are no longer on the
    // screen. Such a round doesn't count as a comparison.
    if (!Me().IsDead()) {
      ++comparisons;
      ASSERT_EQ(differences, "");
    }
  }
}

// The player fights. The bots only scratch him, and he heals at once, since the dead don't see all that happens.
class HUDNewsTest : public HUDAmongBotsTest {
 protected:
  // So small a damage lets him be hit often, which is what brings the arcs, while Heal() makes
  // good each loss before it adds up.
  HUDNewsTest() : HUDAmongBotsTest("battle rules/bot damage=0.04") {}

  // In each frame.
  void Watch() {
    // Compares the server's fighters with those of the frame before. Each new kill and each new
    // wound of the player becomes something awaited, and at the end the list is checked against
    // the screen. It must run once in each frame, or short-lived messages could be missed.
    Heal();
    // The new state goes into _known and the old one comes out. In the first frame the old map is
    // empty; before[actor] then makes a fighter with no kills and no wounds, so whatever has
    // already happened counts as news.
    std::map<int, server::Fighter> before = std::exchange(_known, Fighters());
    const server::Fighter& me = _known.at(Me().ActorID());
    for (const auto& [actor, fighter] : _known) {
      std::string line;  // of several who die in one blast, the feed may only have room for the last
      for (const auto& [victim, kills] : fighter.Score.Unanswered) {
        // Only a rise is a new kill. If the count rises from 1 to 2 there is a line to wait for; a
        // count that falls back tells nothing about the feed.
        if (kills > before[actor].Score.Unanswered[victim]) {
          line = fighter.Name + " " + _known.at(victim).Name;
        }
      }
      if (!line.empty()) {
        // The line is captured by value because the check is kept and asked again in later frames,
        // when this local string is gone.
        Await("line", line, [line] {
          const Ref<engine::Object> feed = Sight::Find("Corner/Lines");
          return feed && Sight::TextOf(*feed).find(line) != std::string::npos;
        });
      }
      // Counts how he was wounded by each shooter. What he does to himself is left out, since no
      // arc would point anywhere.
      if (me.Wounds.contains(actor) && me.Wounds.at(actor) > before[me.Actor].Wounds[actor] && actor != me.Actor) {
        Await("arc", fighter.Name,
              [this, actor] { return !_known.at(actor).IsAlive() || AnArcPointsTo(_known.at(actor)); });
      }
    }
    // An entry leaves the list as soon as it is shown or too late, so it is counted or reported
    // once. One shown in the very frame in which its time runs out still passes.
    std::erase_if(_awaited, [this](const Awaited& news) {
      const bool isShown = news.IsShown(), isLate = engine::Time::Now() > news.Due;
      EXPECT_TRUE(isShown || !isLate) << "No " << news.Kind << " for " << news.What << " in frame "
                                      << engine::Time::FrameCount();
      Shown[news.Kind] += isShown;
      return isShown || isLate;
    });
    // Collects whatever the medal reads in this frame, so the set also gets unfinished words. The
    // test allows for that when it compares.
    if (const Ref<engine::Object> medal = Sight::Find("Medals/Centre")) {
      Medals.insert(Sight::TextOf(*medal));
    }
  }

  std::map<std::string, int> Shown;
  std::set<std::string> Medals;  // also while they are being typed
  // Each step of this player runs one frame and then watches it. A Beginner who plays through it
  // therefore can't let a frame pass unwatched.
  client::AutoPlayer Watching{[this] { Run(), Watch(); }};

 private:
  struct Awaited {
    std::string Kind;
    std::string What;
    std::function<bool()> IsShown;
    float Due;
  };
  // The message has 0.3 seconds of game time to appear. The clock starts when the change is seen
  // on the server, so the way to the client is included.
  void Await(const std::string& kind, const std::string& what, std::function<bool()> isShown) {
    _awaited.push_back({kind, what, std::move(isShown), engine::Time::Now() + 0.3f});
  }
  static bool AnArcPointsTo(const server::Fighter& shooter) {
    const Vec3 place = Me().Owner().PointToLocal(shooter.Position);
    // The angle from straight ahead, clockwise: a shooter at x = 6, z = 0 gives 90. His arc stands
    // at 270, and -270 is the same direction as 90, which AngleDifference() takes into account. Up
    // to 20 degrees are allowed, and the arc must also carry that shooter's ID.
    const float clockwise = std::atan2(place.x, place.z) * engine::DEGREES;
    return std::ranges::any_of(Hud().HudGO()->GetAllInDescendants<HUD::TargetPointer>(), [&](const auto& arc) {
      return arc->EnemyID() == shooter.UserId &&
             std::abs(engine::AngleDifference(-arc->Owner().Angles().z, clockwise)) < 20;
    });
  }

  std::map<int, server::Fighter> _known;
  std::vector<Awaited> _awaited;
};

TEST_F(HUDNewsTest, FeedArcsAndMedalsTellWhatHappensOnTheServer) {
  using GameLogic::Reward::RewardHelper;
  // HUDTest has switched it off. Here he should fight as much as possible, for kills and medals
  // are what the test waits for.
  OptionsManager::SetEnableAutoshot(true);
  Spawn();
  client::Beginner beginner(Watching);
  // Asks the server anew at each call, because the deeds grow while he plays.
  const auto deeds = [this] { return Fighters().at(Me().ActorID()).Score.Record.Deeds; };
  while (Shown["line"] < 8 || Shown["arc"] < 5 || deeds().size() < 2) {
    ASSERT_FALSE(Me().IsDead());
    ASSERT_EQ(Battle().GameState(), GameStateType::Play);
    beginner.Play(Battle());
  }
  Server.Set("battle rules/bot damage=0");  // the dead see no more medals
  OptionsManager::SetEnableAutoshot(false);
  Watching.SetKeys("w", false);
  // Waits for 100 frames in a row without a medal. One that appears sets the count back to 0, so
  // several that queue up are all seen to their end before the sets are compared.
  for (int quiet = 0; quiet < 100; quiet = Player.Sees("Medals/Centre") ? 0 : quiet + 1) {
    Run();
    Watch();
  }

  std::set<std::string> earned;
  for (int value = 0; value < 256; ++value) {
    // The server keeps deeds by name, not by number. Trying the 256 values that a byte can have
    // finds each type whose name is among them, and from the type the text that the medal shows.
    if (const auto reward = static_cast<server::RewardType>(value); deeds().contains(NameOf(reward))) {
      earned.insert(engine::ToUpper(engine::Localisation::Translate(RewardHelper::GetNameLocalizationTerm(reward))));
    }
  }
  EXPECT_THAT(Medals, testing::IsSupersetOf(earned));
  for (const std::string& medal : Medals) {
    // The check above asks that each medal earned was shown in full. This one asks the reverse:
    // nothing was shown that he hadn't earned. A text caught while it was typed is the beginning
    // of the full one, hence the prefix.
    EXPECT_THAT(earned, testing::Contains(testing::StartsWith(medal)));
  }
  std::cout << Shown["line"] << " lines, " << Shown["arc"] << " arcs, " << testing::PrintToString(earned) << '\n';
}

TEST_F(HUDTest, TheRadarShowsEnemiesWhereTheyStandWhileTheyAreSeenOrHeard) {
  Puppet& enemy = Begin();
  const float unitsPerMetre = static_cast<float>(Radar().RadarMapSize()) / 100;
  EXPECT_TRUE(PointOf(enemy)->IsVisible());
  // The enemy is six metres ahead, so his point lies 6 * unitsPerMetre above the middle. After the
  // turn below the same distance lies on the x axis: the radar turns with the player.
  EXPECT_LT(Distance(PointOf(enemy)->Owner().LocalPosition(), Vec3(0, 6 * unitsPerMetre, 0)), 1.5f) << "ahead";
  EXPECT_TRUE(Body(enemy).InfoPanel()->Owner().ActiveSelf());

  LookAt(HERE + Vec3(0, 1.6f, 10));
  RunSeconds(0.1f);
  EXPECT_LT(Distance(PointOf(enemy)->Owner().LocalPosition(), Vec3(6 * unitsPerMetre, 0, 0)), 1.5f) << "to the right";
  LookAt(HERE + Vec3(-10, 1.6f, 0));
  RunSeconds(1.5f);
  // The two signs end at different times. With his back turned for 1.5 seconds the panel over the
  // enemy's head is gone but the point remains, and a second later the point has faded too.
  EXPECT_FALSE(Body(enemy).InfoPanel()->Owner().ActiveSelf());
  EXPECT_TRUE(PointOf(enemy)->IsVisible());
  RunSeconds(1);
  EXPECT_FALSE(PointOf(enemy)->IsVisible());

  enemy.Shoot(Me().ActorID());
  // A shot brings the point back although the player still looks away, so being heard is enough.
  Player.WaitUntil([&] { return PointOf(enemy)->IsVisible(); }, "his shot is heard", 1);

  LookAt(HERE + Vec3(0, 1.6f, 10));
  Run();
  // The picture under the player's marker: open ground here, a wall of the base beside it.
  const auto scheme = Sight::Find("Radar/SchemeTexture")->Get<engine::TextureWidget>();
  const auto brightnessAt = [&](const Vec2& metresFromPlayer) {
    const Vec3 world = Radar().Owner().PointToWorld(metresFromPlayer * unitsPerMetre);
    // Turns a place on the radar into a share of the picture. Local coordinates run from -0.5 to
    // 0.5 of its width, so adding a half gives 0 to 1. The width serves for both axes, which needs
    // a square picture.
    const Vec3 share = scheme->Owner().PointToLocal(world) / scheme->LocalSize().x + Vec3(0.5f, 0.5f, 0);
    const engine::Image& image = *scheme->Texture()->Pixels();
    // A pixel takes four bytes and the first is read. In a picture of 256 by 256 the shares 0.5
    // and 0.5 give row 128 and column 128, so byte 4 * (128 * 256 + 128) = 131584. at() throws if
    // the place is outside the picture.
    return image.Pixels.at(
        4 * (static_cast<int>(share.y * image.Height) * image.Width + static_cast<int>(share.x * image.Width)));
  };
  EXPECT_LT(brightnessAt({}), 100);
  EXPECT_GT(brightnessAt({3, -4.35f}), 100);
}

TEST_F(HUDTest, WhoHasKilledHimIsShownInHisNextLifeOnlyIfHeIsStillInSight) {
  Puppet& enemy = Begin();
  // He is back where he fell, without a frame elsewhere.
  Battle().OnSpawnPlayer.Add(this, "", [](const BattlePlayerRef& player, bool) {
    if (player->IsLocalPlayer()) {
      // Runs inside the event of his spawning, so he faces the enemy from the first moment of his
      // new life. A frame at another place could change what he sees and with it the result.
      Me().SoldierController()->Spawn(HERE, {0, 90, 0});
    }
  });
  for (const bool isInSight : {true, false}) {
    ASSERT_TRUE(PointOf(enemy)->IsVisible());
    DieBy(enemy);
    // The enemy moves while the player is dead. In the first round he stays in view, in the second
    // he is far off, and a sign left from the former life would show there.
    enemy.StandAt(isInSight ? THERE : Vec3(0, 0.05f, 33));
    Spawn();
    EXPECT_EQ(Body(enemy).VisibilityInfo().IsVisible, isInSight);
    EXPECT_EQ(PointOf(enemy)->IsVisible(), isInSight);
    EXPECT_EQ(Body(enemy).InfoPanel()->Owner().ActiveSelf(), isInSight);
  }
}

TEST_F(HUDTest, ATeammateIsAlwaysOnTheRadarAndNamedWhenLookedAt) {
  Begin();
  Puppet& friendly = JoinPuppet();
  // The teammate stands along z while the player looks along x, so he is well off the crosshair.
  // His point must show even so, but not yet his name.
  const Vec3 place = HERE + Vec3(-1.5f, 0, 8);
  Spawn(friendly, place);
  EXPECT_THAT(Player.Read("Lines/Notice"), HasSubstr("joins your team"));
  const Ref<engine::Object> name = Body(friendly).InfoPanel()->Owner().Child("Facing/UnitSigns/Name/Text");
  // Five seconds are more than an enemy's point needs to fade in the test above, so a point that
  // is still there doesn't depend on sight.
  RunSeconds(5);
  EXPECT_TRUE(PointOf(friendly)->IsVisible());
  EXPECT_FALSE(name->ActiveInHierarchy());
  LookAt(place + Vec3::Up() * 1.5f);
  RunSeconds(0.6f);
  EXPECT_TRUE(name->ActiveInHierarchy());
  Screenshot("HUDTeammate");

  friendly.StandAt({0, 0.05f, 33});
  RunSeconds(2);
  // Out of range his point isn't dropped but stays at the edge with another picture.
  EXPECT_TRUE(PointOf(friendly)->IsOutOfTheVisibleArea());
  EXPECT_EQ(PointOf(friendly)->Get<engine::SpriteWidget>()->SpriteName(), "TeammateOutOfRadarMarker");
}

TEST_F(HUDTest, KeysAndMousePressTheControls) {
  CreateBattle(GameModeType::TEAM_DEATHMATCH);
  Run(2);
  // Before he spawns he needs the pointer for the buttons on the screen. In the fight the mouse
  // turns him, so the cursor is locked.
  EXPECT_FALSE(App::CursorLocked());
  Spawn();
  RunSeconds(1);
  EXPECT_TRUE(App::CursorLocked());

  Player.Hold("mouse0", 0.5f);
  RunSeconds(0.3f);
  EXPECT_LT(InHand().LoadedAmmo(), InHand().MaxLoadedAmmo());
  // Checks that the release arrives as well: a lost one would leave him firing.
  EXPECT_FALSE(Me().ShotController()->IsShooting());
  // Automatic fire hides the buttons, but takes no mouse away.
  OptionsManager::SetEnableAutoshot(true);
  EXPECT_FALSE(Player.Sees("BottomRight/Fire/HudButton"));
  const int loaded = InHand().LoadedAmmo();
  Player.Hold("mouse0", 0.5f);
  RunSeconds(0.3f);
  EXPECT_LT(InHand().LoadedAmmo(), loaded);
  EXPECT_FALSE(Me().ShotController()->IsShooting());
  OptionsManager::SetEnableAutoshot(false);
  Player.Hold("r");
  RunSeconds(0.3f);
  ASSERT_TRUE(InHand().IsReloading());
  Player.Hold("1");
  EXPECT_TRUE(InHand().IsReloading()) << "it is in his hands already";
  Player.WaitUntil([] { return InHand().LoadedAmmo() == InHand().MaxLoadedAmmo() && !InHand().IsReloading(); },
                   "he has reloaded");
  RunSeconds(0.5f);
  Player.Hold("mouse1");
  RunSeconds(0.5f);
  EXPECT_TRUE(Me().ShotController()->Zoom());
  engine::InputQueue::Wheel(1);
  RunSeconds(0.2f);
  // While he aims, the wheel must neither lower the sight nor change the weapon.
  EXPECT_TRUE(Me().ShotController()->Zoom());
  Screenshot("HUDAiming");
  // The right button and the key for crouching are switches, so each is pressed a second time to
  // leave him as he was before.
  Player.Hold("mouse1");
  Player.Hold("c");
  EXPECT_TRUE(Hud().IsCrouchBtnPressed());
  Player.Hold("c");

  // The order counts, for each key starts from the slot before it. Q is pressed with slot 1 in
  // hand and has to lead to 0; the last key asks for the slot that he already holds.
  for (const auto& [key, slot] : {std::pair("3", 2), {"2", 1}, {"q", 0}, {"1", 0}}) {
    Player.Hold(key);
    RunSeconds(2);
    EXPECT_EQ(InHand().SlotIndex(), slot) << key;
  }
  // What is asked for while the hands still draw a weapon comes after it.
  for (const char* key : {"1", "q"}) {
    Player.Hold("2");
    // After 0.2 seconds the second weapon is still being drawn, so the next key comes while the
    // hands are busy. It must be remembered, not lost.
    RunSeconds(0.2f);
    Player.Hold(key);
    RunSeconds(2);
    EXPECT_EQ(InHand().SlotIndex(), 0) << key;
  }

  // Who holds the button fires on when the sight is up, and with the next weapon.
  Player.SetKeys("mouse0", true);
  Player.Hold("mouse1");
  RunSeconds(1);
  EXPECT_TRUE(Me().ShotController()->Zoom());
  EXPECT_TRUE(Me().ShotController()->IsShooting());
  Player.Hold("2");
  RunSeconds(2);
  EXPECT_EQ(InHand().SlotIndex(), 1);
  EXPECT_LT(InHand().LoadedAmmo(), InHand().MaxLoadedAmmo());
  for (const auto& [key, slot] : {std::pair("3", 2), {"1", 0}}) {
    Player.Hold(key);
    RunSeconds(2.5f);
    EXPECT_EQ(InHand().SlotIndex(), slot) << "also while he stabs on";
  }
  Player.SetKeys("mouse0", false);
  RunSeconds(0.5f);
  EXPECT_FALSE(Me().ShotController()->IsShooting());

  const std::shared_ptr<BattleGrenade> grenade = (*Me().GrenadesCtrl())[GrenadeSlotNumber::Explosive];
  const int grenades = grenade->LoadedGrenadesCount();
  // He looks at the ground two metres ahead, so the grenade stays near enough for its pointer to
  // appear. GoTo() below takes him away before it goes off.
  LookAt(HERE + Vec3(2, 0, 0));
  Player.Hold("2");
  RunSeconds(0.2f);
  // The grenade is also asked for during the draw, and the count must still fall by exactly one.
  Player.Hold("g");
  Player.WaitFor("Grenades/Pointer(Clone)/Body");
  Screenshot("HUDGrenade");
  EXPECT_EQ(Player.Read("BottomRight/ExplosiveGrenade"), std::to_string(grenades - 1));
  GoTo(THERE + Vec3(0, 0, 12));

  Player.SetKeys("mouse0 tab", true);
  Run(3);
  // The table needs the pointer, so the cursor is free while it is open and locked again
  // afterwards.
  EXPECT_FALSE(App::CursorLocked());
  EXPECT_FALSE(Me().ShotController()->IsShooting()) << "the score table hides the button that was held";
  Player.SetKeys("mouse0 tab", false);
  Run(3);
  EXPECT_TRUE(App::CursorLocked());

  Player.Hold("m");
  Run(2);
  EXPECT_FALSE(App::CursorLocked());
}

// As over a slow link.
TEST_F(HUDTest, AnAnswerForTheGunThatHeHasPutAwayLeavesThePanelAlone) {
  Begin();
  // Keeps the rifle itself, since InHand() will be another weapon by the time its answers come.
  const std::shared_ptr<BattleWeapon> rifle = Me().WeaponController()->CurrentWeapon();
  const auto rounds = [](const BattleWeapon& gun) { return Format("{0} /{1}", gun.LoadedAmmo(), gun.AmmoReserve()); };
  Player.Hold("mouse0", 0.3f);
  Player.Hold("2");
  RunSeconds(2);
  // Calls the handlers by hand with the rifle while the second gun is held, as when the server's
  // answer arrives after the change. The panel must go on showing the gun in his hands.
  Me().OnWeaponShot(rifle);
  Me().OnWeaponReloadingInterruptedEvent(rifle);
  Screenshot("HUDLateAnswer");
  EXPECT_EQ(Player.Read("TopRight/Weapon"), rounds(InHand()));
  EXPECT_TRUE(Player.Sees("Reload/Inspect"));
  EXPECT_FALSE(Player.Sees("Reload/Pulse"));

  Player.Hold("1");
  RunSeconds(2);
  Player.Hold("3");
  RunSeconds(2);
  // With the knife in hand the panel shows the gun he held last, which is why slot 1 comes before
  // slot 3. The number 7 makes the change visible: now an answer for the rifle does have to reach
  // the panel.
  rifle->SetLoadedAmmo(7);
  Me().OnWeaponShot(rifle);
  EXPECT_EQ(Player.Read("TopRight/Weapon"), rounds(*rifle)) << "the knife has no rounds of its own";
}

TEST_F(HUDTest, TheScoreTableLeavesNoArrowOfAnOldHit) {
  Puppet& enemy = Begin();
  Player.SetKeys("tab", true);
  Player.WaitFor("Battlescreens/txtKillsShort");
  enemy.Shoot(Me().ActorID());
  // The table stays open long enough for the mark to run out unseen. The loss of health proves
  // that he was really hit, or the last check would mean nothing.
  RunSeconds(4);
  ASSERT_LT(Me().Health(), Me().MaxHealth());
  Player.SetKeys("tab", false);
  Player.WaitFor("BottomRight/Jump");
  Screenshot("HUDAfterTable");
  EXPECT_FALSE(Player.Sees("Hits/Hit(Clone)"));
}

TEST_F(HUDTest, WhoWalksWithKeysSeesThemAndNeedsNoPointer) {
  CreateBattle(GameModeType::TEAM_DEATHMATCH);
  Player.WaitFor("Fight/Ready");
  for (int look = 0; look < 2; ++look) {  // the second at once
    Player.SetKeys("tab", true);
    Player.WaitFor("Battlescreens/txtKillsShort", 1);
    Player.SetKeys("tab", false);
    Player.WaitUntilGone("Battlescreens/txtKillsShort");
  }
  Player.Hold("m");
  Player.Tap("GameMenuPopup/Resume");
  Player.WaitUntilGone("GameMenuPopup");
  Player.Hold("space");
  Player.WaitFor("BottomRight/Jump");
  // The signs of keys appear at the first step with W, not at the first key. Space alone isn't
  // taken as proof that he has a keyboard under his hands.
  EXPECT_FALSE(Player.Sees("KeyCap")) << "he may still play with his thumbs";
  Player.Hold("w", 0.3f);
  EXPECT_EQ(Player.Read("ExplosiveGrenade/KeyCap"), "G");
  EXPECT_EQ(Player.Read("Reload/KeyCap"), "R");
  EXPECT_EQ(Player.Read("OpenPhrases/KeyCap"), "Z");
  Screenshot("HUDKeys");
  Player.Hold("m");
  Player.WaitFor("GameMenuPopup");
  Player.Hold("m");
  Player.WaitUntilGone("GameMenuPopup");

  // Starts in slot 0: a turn by -2 has to end in slot 1, and one by 1 back in slot 0.
  for (const auto& [steps, slot] : {std::pair(-2, 1), {1, 0}}) {
    engine::InputQueue::Wheel(static_cast<float>(steps));
    RunSeconds(2);
    EXPECT_EQ(InHand().SlotIndex(), slot) << steps;
  }
}

TEST_F(HUDTest, WhoHasTurnedTheWheelOverTheTableStaysThereWhenAScoreChanges) {
  Begin(GameModeType::DEATHMATCH);
  GameScore& score = *Battle().GameScore();
  // These players exist only in the score, with IDs from 90000 to 90013. They make the list longer
  // than its window, so that there is something to scroll.
  for (int more = 0; more < 14; ++more) {
    score.AddPlayer({.UserID = 90000 + more, .Name = "More", .Team = score.Teams().front()->Team()});
  }
  Player.SetKeys("tab", true);
  Player.WaitFor("Battlescreens/txtKillsShort");
  RunSeconds(1);
  const engine::Ref<engine::ScrollView> list =
      engine::Object::FindAll<GameUI::TabScorePanelView>().front()->GetInDescendants<engine::ScrollView>();
  const float top = list->Owner().LocalPosition().y;
  // The wheel acts on what lies under the pointer, so it is moved 150 pixels below the heading,
  // onto the rows.
  engine::InputQueue::MouseMoved(PixelOf("Battlescreens/txtKillsShort") - Vec2(0, 150), {});
  Run();
  engine::InputQueue::Wheel(-3);
  RunSeconds(1);
  const float place = list->Owner().LocalPosition().y;
  EXPECT_GT(place, top + 50);
  // A changed score makes the table refresh its rows. The list must keep its place then and not
  // jump back to the top.
  score.UpdatePlayerGameScore(90000, {.Kills = 1, .Points = 100});
  RunSeconds(1);
  EXPECT_NEAR(list->Owner().LocalPosition().y, place, 1);
  Player.SetKeys("tab", false);
}

TEST_F(HUDTest, TheKnifeIsOfferedWhileAnyEnemyIsInItsReach) {
  Puppet& first = Begin(GameModeType::DEATHMATCH);
  Puppet& second = JoinPuppet();
  // Each stands about 1.17 metres away, 1.1 ahead and 0.4 to one side. Both are enemies, as in
  // this mode everybody is.
  Spawn(second, HERE + Vec3(1.1f, 0, 0.4f));
  first.StandAt(HERE + Vec3(1.1f, 0, -0.4f));
  const auto isClose = [](const Puppet& puppet) { return Body(puppet).VisibilityInfo().IsClose; };
  Player.WaitUntil([&] { return isClose(first) && isClose(second); }, "both are close");
  EXPECT_TRUE(Sight::Find("KnifeAttack/HudButton"));

  first.StandAt(THERE);
  Player.WaitUntil([&] { return !isClose(first); }, "one has gone away");
  // The button depends on whether anyone is left in reach. If it went by the enemy who changed
  // last, it would vanish here although the second still stands close.
  EXPECT_TRUE(Sight::Find("KnifeAttack/HudButton"));
  Kill(second);
  Player.WaitUntilGone("KnifeAttack/HudButton");
}

TEST_F(HUDTest, ThreeFingersMoveLookAndFireAtOnce) {
  Begin();
  const float yaw = Me().Owner().Angles().y;
  // The stick stays held while the second finger fires and the third turns the view. Each check
  // below belongs to one of them, so a finger that takes over another's role is noticed.
  Player.Press("Joystick/Stick");
  Player.Slide("Joystick/Stick", {-60, 0});
  Player.Press("Fire/HudButton");
  Player.Drag("800,420", {-100, 0});
  EXPECT_GT(Distance(Me().Owner().Position(), HERE), 0.5f);
  EXPECT_LT(engine::AngleDifference(yaw, Me().Owner().Angles().y), -5);
  EXPECT_LT(InHand().LoadedAmmo(), InHand().MaxLoadedAmmo());
  EXPECT_LT(PixelOf("Stick/Thumb").x, PixelOf("Stick/Ring").x - 20);
  Player.Lift("Fire/HudButton");
  Player.Lift("Joystick/Stick");

  OptionsManager::SetEnableAutoshot(true);
  EXPECT_FALSE(Player.Sees("Fire/HudButton"));
}

TEST_F(HUDTest, Chat) {
  Puppet& enemy = Begin();
  // The message is for all and has both a colour tag and too many letters. The feed must show it
  // without the tag and cut to 100.
  enemy.Link.SendChatMessage("[FF0000]" + std::string(150, 'a'), 0, 0);
  // Team 2 is the enemy's own. Neither the feed nor the number on the button may betray it, so the
  // badge stays at 1.
  enemy.Link.SendChatMessage("our secret", 2, 0);
  EXPECT_THAT(Player.Read("Lines/Chat"), testing::EndsWith("[All]: " + std::string(100, 'a')));
  EXPECT_EQ(Player.Read("OpenChat/Badge"), "1");

  Player.Hold("return");
  Run(3);
  EXPECT_TRUE(BattleUIManager::Instance()->IsControlBlocked());
  Player.Type("cover me\n");
  Player.WaitUntil([] { return Hud().ChatManager()->History().size() == 2; }, "his own message is back");
  EXPECT_FALSE(BattleUIManager::Instance()->IsControlBlocked());
  // What is written after the return key goes to his own team unless he chooses otherwise.
  EXPECT_EQ(Hud().ChatManager()->History().back().TargetTeam, Me().Team());

  Player.Tap("OpenPhrases");
  Player.Tap("Phrases/All");
  Screenshot("HUDPhrases");
  Player.Tap("Battlescreens/chatSample_GoodLuck");
  RunSeconds(0.3f);
  Screenshot("HUDChatLines");
  Player.Tap("OpenChat");
  Screenshot("HUDChat");
  // The newest message comes first. The dots stand for the closing brackets, which would have a
  // meaning of their own in the expression.
  EXPECT_THAT(Player.Read("Chat/Content"), testing::MatchesRegex(".*All.: Good luck!.*Team.: cover me.*aaa"));
  EXPECT_FALSE(Player.Sees("OpenChat/Badge"));

  Player.Tap("Chat/Toggle");
  enemy.Link.SendChatMessage("listen!", 0, 0);
  RunSeconds(0.5f);
  // Three are the long message, his own and the phrase. The chat has been switched off, so the one
  // just sent must not be added.
  EXPECT_EQ(Hud().ChatManager()->History().size(), 3u);
  Player.Tap("900,400");
  EXPECT_FALSE(Hud().IsChatOpened());
  RunSeconds(0.5f);

  // Wherever he clicks in the chat, its line takes all that he types.
  const std::shared_ptr<BattleGrenade> grenade = (*Me().GrenadesCtrl())[GrenadeSlotNumber::Explosive];
  const int grenades = grenade->LoadedGrenadesCount();
  Player.Hold("return");
  Run(3);
  Player.Type("g");
  Player.Tap("Chat/Toggle");
  Player.Tap("Chat/Team");
  // G is the key for a grenade as well as a letter. While the line is open the key must not throw
  // one, whatever he has tapped in the window before. The toggle tapped above also switches the
  // chat on again, so his message comes back as the fourth.
  Player.Hold("g");
  Player.Type("g\n");
  Player.WaitUntil([] { return Hud().ChatManager()->History().size() == 4; }, "his message is back");
  EXPECT_EQ(Hud().ChatManager()->History().back().Text, "gg");
  EXPECT_EQ(Hud().ChatManager()->History().back().TargetTeam, Me().Team());
  EXPECT_FALSE(Hud().IsChatOpened());
  EXPECT_EQ(grenade->LoadedGrenadesCount(), grenades);
}

TEST_F(HUDTest, WhereAllFightAllTheChatIsForAll) {
  Puppet& enemy = Begin(GameModeType::DEATHMATCH);
  // Sent to one team, yet shown as for all: in this mode the teams have no meaning. His own
  // message goes out with 0 for the same reason.
  enemy.Link.SendChatMessage("hello", 1, 0);
  EXPECT_THAT(Player.Read("Lines/Chat"), testing::EndsWith("[All]: hello"));
  for (const char* window : {"Phrases", "Chat"}) {
    Player.Tap(Format("Open{0}", window));
    EXPECT_TRUE(Player.Sees(Format("{0}/All", window)));
    EXPECT_FALSE(Player.Sees(Format("{0}/Team", window)));
  }
  Player.Hold("return");
  Player.Type("hi\n");
  Player.WaitUntil([] { return Hud().ChatManager()->History().size() == 2; }, "his own message is back");
  EXPECT_EQ(Hud().ChatManager()->History().back().TargetTeam, 0);
}

TEST_F(HUDTest, AFingerBesideTheChatClosesItAndFights) {
  Begin();
  // Presses and slides but doesn't lift, so the finger is still down when it returns. The caller
  // has to lift "900,400", and the test uses this to open the chat while that finger is held.
  const auto look = [this] {
    const float before = Me().Owner().Angles().y;
    Player.Press("900,400");
    Player.Slide("900,400", {100, 0});
    return engine::AngleDifference(before, Me().Owner().Angles().y);
  };
  EXPECT_GT(look(), 10);
  Player.Tap("OpenChat");
  Player.Lift("900,400");
  Player.Press("Joystick/Stick");  // with the number of the finger that was lifted
  Player.Slide("Joystick/Stick", {0, 60});
  RunSeconds(1);
  EXPECT_FALSE(Hud().IsChatOpened());
  EXPECT_GT(Distance(Me().Owner().Position(), HERE), 1);
  // Looking must work a second time, now with another finger on the stick. A finger still
  // remembered from before the chat would block it.
  EXPECT_GT(look(), 10);
  Player.Lift("900,400");
  Player.Lift("Joystick/Stick");

  Player.Tap("OpenChat");
  Player.Press("Fire/HudButton");
  RunSeconds(0.5f);
  EXPECT_TRUE(Me().ShotController()->IsShooting());
  Player.Lift("Fire/HudButton");
}

TEST_F(HUDTest, AFingerOnAButtonIsNotTheSticks) {
  Begin();
  Player.Press("SecondFire/HudButton");
  RunSeconds(1);
  // The second fire button is near the stick. The finger on it must fire without walking, and must
  // not keep a later finger from taking the stick.
  EXPECT_TRUE(Me().ShotController()->IsShooting());
  EXPECT_LT(Distance(Me().Owner().Position(), HERE), 0.1f);
  Player.Press("Joystick/Stick");
  Player.Slide("Joystick/Stick", {0, 60});
  RunSeconds(1);
  EXPECT_GT(Distance(Me().Owner().Position(), HERE), 1);
  Player.Lift("Joystick/Stick");
  Player.Lift("SecondFire/HudButton");
}

TEST_F(HUDTest, AutomaticFireEndsWithItsOption) {
  Begin();
  OptionsManager::SetEnableAutoshot(true);
  Player.WaitUntil([] { return Me().ShotController()->IsShooting(); }, "he fires by himself");
  OptionsManager::SetEnableAutoshot(false);
  Run(2);
  // The target is still there, so the fire has stopped because of the option and not for want of
  // an enemy.
  EXPECT_TRUE(Me().ShotController()->HasTarget());
  EXPECT_FALSE(Me().ShotController()->IsShooting());
}

TEST_F(HUDTest, TheQuestionWhetherToLeaveStaysUntilItIsAnswered) {
  Puppet& enemy = Begin();
  Player.Tap("Menu");
  Player.Tap("Battlescreens/btnLeave");
  Player.WaitFor("Popups/btnFightOn");
  DieBy(enemy);
  // Ten seconds take the question through his death and the screens that follow, none of which may
  // close or replace it.
  for (int second = 0; second < 10; ++second) {
    RunSeconds(1);
    ASSERT_TRUE(Player.Sees("Popups/btnFightOn"));
  }
  EXPECT_EQ(Sight::Matches("Corner/Lines").front()->LocalPosition().x, 96) << "the hidden screen of the dead moves it";
  Player.Tap("Popups/btnFightOn");
  Spawn();
  EXPECT_FALSE(BattleUIManager::Instance()->IsControlBlocked());
}

TEST_F(HUDTest, AControlStaysWhereTheLayoutEditorPutsIt) {
  // A layout under the former key has to be gone once the editor has opened, as the check below
  // asks.
  engine::Settings::SetText("GameHUDConstructorJsonDataKey_24", "[]");
  const auto update = [] {  // what is stored as the default is that of another HUD
    engine::Settings::SetText("GameHUDConstructorDefaultJsonDataKey_25", "[]");
  };
  update();
  OpenLayoutEditor();
  Run(3);
  Screenshot("LayoutEditor");
  EXPECT_FALSE(engine::Settings::Has("GameHUDConstructorJsonDataKey_24"));
  const Vec2 home = PixelOf("BottomRight/Fire");

  Player.Tap("TopRight/Weapon");
  Screenshot("LayoutEditorTop");
  EXPECT_NEAR(Sight::Find("Tools/Selected/Line")->Get<engine::Widget>()->Height(), 72 + 12, 1);

  Player.Drag("BottomRight/Fire", PixelOf("BottomRight/Jump") - home);
  EXPECT_LT(Distance(PixelOf("BottomRight/Fire"), home), 1) << "not on another control";
  // Growing is limited like moving: this pull would enlarge the button into its neighbour, so it
  // has to stop below 1.3. Further down, in open space, a shorter pull gets beyond that.
  Player.Drag("Tools/Size/Thumb", {110, 0});
  EXPECT_LT(Sight::Find("BottomRight/Fire")->LocalScale().x, 1.3f) << "nor into one";
  Player.Drag("BottomRight/Fire", PixelOf("Main/Score") - home);
  EXPECT_LT(Distance(PixelOf("BottomRight/Fire"), home), 1) << "nor on what stands there in a battle";
  const Vec2 drop = PixelOf("BottomRight/DropBomb");
  Player.Drag("BottomRight/DropBomb", {1279 - drop.x, 60});
  // The drop aims at the last column of pixels, but the control stays whole: its centre stops 36
  // pixels, half its width, before the edge, at 1244. Only x is held back; y takes the full 60.
  EXPECT_LT(Distance(PixelOf("BottomRight/DropBomb"), Vec2(1280 - 36, drop.y + 60)), 2) << "whole on the screen";

  Player.Drag("BottomRight/Fire", {-450, 130});
  Player.Drag("Tools/Size/Thumb", {42, 0});
  Screenshot("LayoutEditorMoved");
  const Vec2 place = PixelOf("BottomRight/Fire");
  const float scale = Sight::Find("BottomRight/Fire")->LocalScale().x;
  EXPECT_LT(Distance(place, home + Vec2(-450, 130)), 2);
  EXPECT_GT(scale, 1.3f);
  Player.Tap("BattleUI/btnLayoutSave");
  EXPECT_THAT(engine::Settings::GetText("GameHUDConstructorJsonDataKey_25"), HasSubstr(R"("name":"Fire")"));

  OpenLayoutEditor();
  Run(3);
  // Resets what the editor shows, and Cancel then leaves without saving. The layout saved before
  // has to survive this, which the restart below proves.
  Player.Tap("BattleUI/btnLayoutDefault");
  EXPECT_LT(Distance(PixelOf("BottomRight/Fire"), home), 1);
  Player.Tap("Gui/btnCancel");

  // The game starts anew after a crash, and knows only what its file says.
  engine::Settings::UseFile(App::DataFolder() + "settings.json");
  CustomSceneManager::Instance().RestartGame(false, "test");
  RunSeconds(0.1f);
  WaitForMenu();
  update();
  Puppet& enemy = Begin();
  EXPECT_LT(Distance(PixelOf("BottomRight/Fire"), place), 2);
  EXPECT_NEAR(Sight::Find("BottomRight/Fire")->LocalScale().x, scale, 1e-5);
  Kill(enemy);

  // On another screen two that were apart may meet.
  GameHUDLayoutConstruction::HUDLayoutDataManager::Instance().Store(R"([
    {"name": "Booster", "position": {"x": "-600", "y": "300", "z": "0"}, "scale": {"x": "1", "y": "1", "z": "1"}},
    {"name": "Fire", "position": {"x": "-600", "y": "320", "z": "0"}, "scale": {"x": "1", "y": "1", "z": "1"}},
    {"name": "Crouch", "position": {"x": "-1400", "y": "320", "z": "0"}, "scale": {"x": "1", "y": "1", "z": "1"}}])");
  // The two places stored above are only 20 units apart, too close for both buttons. They must end
  // up more than 100 pixels from each other.
  EXPECT_GT(Distance(PixelOf("BottomRight/Fire"), PixelOf("BottomRight/Booster")), 100);
  // The stored x of -1400 lies beyond a screen 1280 wide. The control must be brought back to
  // where a finger reaches it.
  EXPECT_TRUE(Player.CanTap("BottomRight/Crouch")) << "a wider one had room for it";

  // Has to come before the broken text is stored, since the complaint is raised by that call. The
  // controls then return to their default places.
  ExpectComplaint("tried to update player`s HUD layout");
  GameHUDLayoutConstruction::HUDLayoutDataManager::Instance().Store("{broken");
  EXPECT_LT(Distance(PixelOf("BottomRight/Fire"), home), 2);
}

// Two fingers drag, shrink and enlarge whatever they find.
TEST_F(HUDTest, NobodyLosesAControlInTheLayoutEditor) {
  using Item = GameHUDLayoutConstruction::BaseDraggableItemWithBounds;
  OpenLayoutEditor();
  Run(3);
  const Ref<engine::Object> main = Sight::Find("Main/Ground")->Parent();
  const std::vector<Ref<Item>> items = main->GetAllInDescendants<Item>();
  const engine::Box screen = engine::UI::AbsoluteBounds(main->Child("Ground"));
  // Gives a number from 0 to sides - 1. It is used as an index into the items, so the upper end
  // must stay excluded.
  const auto chance = [](std::size_t sides) {
    return static_cast<std::size_t>(engine::Random::Range(0, static_cast<int>(sides)));
  };
  const auto anywhere = [&] { return Vec2(static_cast<float>(chance(1280)), static_cast<float>(chance(720))); };
  const auto grab = [&](int finger) {
    const Ref<Item>& item = items[chance(items.size())];
    // One grab in four begins anywhere, the others on a control. Purely random places would too
    // often take hold of nothing.
    engine::Touches::Down(finger, chance(4) == 0 ? anywhere() : Sight::PixelOf(item->Owner()).value());
  };
  for (int step = 0; step < 400; ++step) {
    grab(1);
    // Each third step has a second finger, which may land on the same control or on another. It is
    // lifted in each step, also when it was never put down.
    if (step % 3 == 0) {
      grab(2);
      engine::Touches::Move(2, anywhere());
    }
    engine::Touches::Move(1, anywhere());
    Run();
    engine::Touches::Up(1, anywhere());
    engine::Touches::Up(2, anywhere());
    // The thumb for the size is there only when a control is selected. It is pulled to a random
    // place too, so sizes change as wildly as positions.
    if (const Ref<engine::Object> thumb = Sight::Find("Tools/Size/Thumb")) {
      engine::Touches::Down(1, Sight::PixelOf(*thumb).value());
      engine::Touches::Up(1, anywhere());
    }
    for (const Ref<Item>& item : items) {
      const engine::Box& place = item->Bounds();
      // Checked after each step, so a failure names the first step that broke the rule. A
      // thousandth is forgiven at the edges for rounding.
      ASSERT_TRUE(place.Lowest().x > screen.Lowest().x - 1e-3f && place.Highest().x < screen.Highest().x + 1e-3f &&
                  place.Lowest().y > screen.Lowest().y - 1e-3f && place.Highest().y < screen.Highest().y + 1e-3f)
          << item->Name() << " has left the screen in step " << step;
      for (const Ref<Item>& other : items) {
        ASSERT_TRUE(item == other || !place.Overlaps(other->Bounds()))
            << item->Name() << " lies on " << other->Name() << " in step " << step;
      }
      for (const char* fixed : {"Main/Corner", "Main/Feed", "Main/Score", "Tools/Commands"}) {
        ASSERT_FALSE(place.Overlaps(engine::UI::AbsoluteBounds(Sight::Find(fixed))))
            << item->Name() << " lies on " << fixed << " in step " << step;
      }
    }
  }
  Screenshot("LayoutEditorRandom");
}

TEST_F(HUDTest, TheLayoutEditorKnowsWhereABattleHasWhatCantBeMoved) {
  Begin();
  // The places are taken from the running battle before the editor opens and covers it.
  std::map<std::string, engine::Box> places;
  for (const char* part :
       {"Menu", "OpenChat", "OpenPhrases", "Radar/Ground", "Vitals/Health", "Vitals/Armour", "HUD/Team"}) {
    places[part] = engine::UI::AbsoluteBounds(Sight::Find(part));
  }
  OpenLayoutEditor();
  Run(3);
  // The battle's screen and the editor's are drawn at different places in the world. This is the
  // way from one to the other, and it is added to each box before the comparison.
  const engine::Vec3 apart = Sight::Find("Main/Ground")->Position() - Sight::Find("HUD/LeftZone")->Parent()->Position();
  for (const auto& [part, place] : places) {
    const auto holds = [&, &place = place](const char* fixed) {
      const engine::Box known = engine::UI::AbsoluteBounds(Sight::Find(fixed));
      // Only the plane of the screen matters. Taking the difference of the depths cancels the
      // part's own z: with 2 for the part and 5 for the area, 2 + (5 - 2) = 5, so depth can't
      // decide the result.
      return known.Contains(place.Centre + engine::Vec3(apart.x, apart.y, known.Centre.z - place.Centre.z));
    };
    EXPECT_TRUE(holds("Main/Corner") || holds("Main/Score")) << part;
  }
}

TEST_F(HUDTest, TheLayoutIsChangedInABattleEvenAcrossADeath) {
  Puppet& enemy = Begin();
  Vec2 place = PixelOf("BottomRight/Fire");
  // The second round starts from where the first left the button, so place is carried on. It also
  // shows that a layout changed once in a battle can be changed again.
  for (const bool dies : {false, true}) {
    Player.Hold("m");
    Player.Tap("Battlescreens/btnSettings");
    Player.Tap("GamePage/Layout");
    Player.WaitFor("BattleUI/btnLayoutSave");
    RunSeconds(0.5f);
    // While the editor is open the soldier must not obey, or each drag would also turn him or
    // fire.
    EXPECT_TRUE(BattleUIManager::Instance()->IsControlBlocked());
    const Vec2 way = dies ? Vec2(-100, 0) : Vec2(-450, 160);
    Player.Drag(Format("{0:0},{1:0}", place.x, place.y), way);
    place += way;
    if (dies) {
      // The editor stays over the popups of his death.
      DieBy(enemy);
      Spawn();
    }
    Screenshot("LayoutEditorInBattle");
    EXPECT_EQ(Player.Read("Tools/Size"), "100%");
    Player.Tap("BattleUI/btnLayoutSave");
    RunSeconds(0.5f);
    EXPECT_LT(Distance(PixelOf("BottomRight/Fire"), place), 2);
    EXPECT_FALSE(BattleUIManager::Instance()->IsControlBlocked());
    Kill(enemy);
    Spawn(enemy);
  }
}

TEST_F(HUDTest, TheStickMovesHimWhereverTheLayoutEditorPutsIt) {
  // Aiming help could turn him by itself, and the check below demands that the stick alone leaves
  // his direction unchanged to a tenth of a degree.
  OptionsManager::SetEnableAutoaim(false);
  Begin();
  // Above the middle of the screen, and in its right half, where the other half turns him.
  for (const auto& [way, look] : {std::pair(Vec2(240, 215), "800,420"), {{315, 0}, "300,420"}}) {
    // Asked anew in each round, since the second move starts from where the first has left the
    // stick.
    const Vec2 from = PixelOf("Joystick/Stick");
    OpenLayoutEditor();
    RunSeconds(0.5f);
    Player.Drag(Format("{0:0},{1:0}", from.x, from.y), way);
    Screenshot(Format("LayoutEditorStick{0}", look));
    Player.Tap("BattleUI/btnLayoutSave");
    RunSeconds(0.5f);
    ASSERT_LT(Distance(PixelOf("Joystick/Stick"), from + way), 2);

    GoTo(HERE);
    const float yaw = Me().Owner().Angles().y;
    Player.Press("Joystick/Stick");
    Player.Slide("Joystick/Stick", {-60, 0});
    RunSeconds(0.4f);
    EXPECT_GT(Distance(Me().Owner().Position(), HERE), 0.5f);
    // The stick's finger may only move him. If its new place counted as part of the area for
    // looking, the yaw would change here.
    EXPECT_NEAR(engine::AngleDifference(yaw, Me().Owner().Angles().y), 0, 0.1f);
    Player.Drag(look, {-100, 0});
    EXPECT_LT(engine::AngleDifference(yaw, Me().Owner().Angles().y), -5);
    Player.Lift("Joystick/Stick");
  }
}

TEST_F(HUDTest, ControlPointsHaveMarkersThatTellWhoHoldsThem) {
  Puppet& enemy = Begin(GameModeType::CONTROL_POINTS);
  // The cast is to a reference, so a battle in another mode throws at once instead of going on
  // with a null pointer.
  const auto& mode = dynamic_cast<ControlPointGameMode&>(*Battle().GameMode());
  EXPECT_EQ(Player.Read("ControlPointPointers"), "A B C");
  const auto marker = Hud().HudGO()->GetAllInDescendants<HUD::HUDControlPointPointer>().at(1);
  const auto ring = marker->Owner().Child("Body/Progress")->Get<engine::SpriteWidget>();
  const auto held = marker->Owner().Child("Body/Held")->Get<engine::SpriteWidget>();
  LookAt(mode.GetPoint(1)->Owner().Position());
  enemy.StandAt(mode.GetPoint(1)->Owner().Position());
  // Taking a point lasts two seconds by the rules set in HUDTest. The ring is caught while it is
  // partly filled, and only then is the end awaited.
  Player.WaitUntil([&] { return ring->FillAmount() > 0; }, "the ring fills");
  EXPECT_LT(ring->FillAmount(), 1);
  Player.WaitUntil([&] { return held->Enabled(); }, "it is taken");
  EXPECT_EQ(held->SpriteName(), "controlPointPointerHighlighRed");
  EXPECT_FALSE(mode.GetPoint(1)->Pill()->Owner().ActiveSelf()) << "two letters in one place";
  EXPECT_NEAR(marker->Owner().LocalPosition().x, 0, 10);
  WideScreenshot("HUDControlPoints");

  // Those that are out of view stay clear of the feed, and of each other.
  enemy.StandAt(THERE);
  RunSeconds(1);
  Kill(enemy);
  LookAt(HERE + Vec3(6, 0, -3));
  RunSeconds(0.5f);
  Screenshot("HUDControlPointsAndFeed");
  const auto line = Sight::Find("Lines/Kill/Shade")->Get<engine::Widget>();
  // PixelOf() gives the middle of the line's shade, so half its width is taken off to get its left
  // end.
  const float lineBegin = PixelOf("Lines/Kill/Shade").x - line->LocalSize().x / 2;
  std::vector<float> heights;
  for (const auto& pointer : Hud().HudGO()->GetAllInDescendants<HUD::HUDControlPointPointer>()) {
    const Vec3 place = pointer->Owner().LocalPosition();
    // The marker's x counts from the middle of a screen 1280 wide, so 640 turns it into a pixel,
    // and 23 is half the marker's width. At x = 300 its right edge is at 963. Two markers need 46,
    // a whole one, between their heights.
    EXPECT_LT(640 + place.x + 23, lineBegin);
    EXPECT_TRUE(std::ranges::none_of(heights, [&](float other) { return std::abs(other - place.y) < 46; }));
    heights.push_back(place.y);
  }
}

TEST_F(HUDTest, TheLadderOfTheGunGame) {
  Puppet& enemy = Begin(GameModeType::GUN_GAME);
  EXPECT_FALSE(Player.Sees("Killstreaks") || Player.Sees("ExplosiveGrenade"));
  LookAt(HERE + Vec3(0, 0, 9));
  Player.Hold("h");
  Player.WaitForText("TacticalGrenade", "0");
  EXPECT_THAT(Player.Read("Ladder"), HasSubstr(" 1/"));
  const int first = InHand().WeaponID();
  // Goes on until the weapon changes, which is the sign of the next step, with five kills as the
  // limit. The enemy is brought back before each further kill.
  for (int kills = 0; kills < 5 && InHand().WeaponID() == first; ++kills) {
    if (!enemy.IsAlive) {
      Spawn(enemy);
    }
    Kill(enemy);
    RunSeconds(1);
  }
  EXPECT_THAT(Player.Read("Ladder"), HasSubstr(" 2/"));
  EXPECT_EQ(Player.Read("LevelMessage"), "LEVEL UP");
  Screenshot("HUDGunGame");
  Player.WaitUntilGone("LevelMessage");
  EXPECT_EQ(Player.Read("TopRight/Weapon"), Format("{0} /{1}", InHand().LoadedAmmo(), InHand().AmmoReserve()));

  Spawn(enemy);
  // Only death by a blade takes a step from him, so the kind of weapon is given here. He must end
  // with the number and the gun with which he began.
  DieBy(enemy, WeaponType::ONE_HANDED_COLD_ARMS);
  Spawn();
  EXPECT_EQ(Player.Read("LevelMessage"), "LEVEL DOWN");
  Screenshot("HUDGunGameDown");
  EXPECT_THAT(Player.Read("Ladder"), HasSubstr(" 1/"));
  RunSeconds(1);
  EXPECT_EQ(InHand().WeaponID(), first);
  Player.Hold("3");
  Player.WaitUntil([] { return InHand().IsColdWeapon(); }, "he still has his blade");
}

TEST_F(HUDTest, TheBestOfTheGunGameIsCountedDownWhenABladeBringsHimDown) {
  // With one kill for each step, a single death lifts the leader to step 2, and one stab brings
  // him back to 1.
  Server.Set("gun game/*/kills=1");
  Puppet& leader = Begin(GameModeType::GUN_GAME);
  Puppet& rival = JoinPuppet();
  Spawn(rival, THERE + Vec3(0, 0, 1));
  DieBy(leader, WeaponType::HAND_GUN);
  Spawn();
  Player.WaitForText("Leader", "1st 2");
  rival.Link.SendSwitchWeapon(2, 0);  // else the stab would bring him up
  for (int stabs = 0; stabs < 30 && leader.IsAlive; ++stabs) {
    rival.Shoot(leader.Actor, WeaponType::ONE_HANDED_COLD_ARMS);
    Run(5);
  }
  Spawn(leader);
  Player.WaitForText("Leader", "1st 1");
}

TEST_F(HUDTest, TheBombIsDefusedCarriedDroppedAndPlantedWithOneKey) {
  Server.Set("battle rules/rounds=2");
  Server.Set("battle rules/fuse=75");
  Puppet& enemy = CreateBattle(GameModeType::BOMB);
  const auto& mode = dynamic_cast<GameLogic::GameMods::Bomb::BombGameMode&>(*Battle().GameMode());
  const Vec3 site = mode.GetPoint(1)->Owner().Position() + Vec3(0, 0.05f, 0);
  // Makes each round start alike: the enemy at his place, then the player, then the bomb in
  // somebody's hands. The long limit of 40 seconds covers the end of the round before.
  const auto beginRound = [&](const Vec3& enemyPlace) {
    Player.WaitUntil([&] { return mode.CurrentBombModeState() == BombModeState::BombPlacement; }, "a round begins", 40);
    Spawn(enemy, enemyPlace);
    Spawn();
    Player.WaitUntil([&] { return mode.Bomb().Captured(); }, "somebody has the bomb");
  };
  Puppet& mate = JoinPuppet();
  Spawn();
  EXPECT_THAT(Player.Read("WarmingUp"), testing::AnyOf(HasSubstr("WARM-UP"), HasSubstr("GET READY")));
  Screenshot("HUDWarmUp");
  beginRound(site);
  Spawn(mate, site + Vec3(0, 0, 1.5f));
  EXPECT_EQ(Player.Read("WarmupMessage"), "ROUND 1 OF 2");
  EXPECT_FALSE(Player.Sees("Points/Bomb"));
  enemy.Ask(BombEventType::DeploymentStart);
  Player.WaitFor("Toast/More");
  RunSeconds(0.3f);
  Screenshot("HUDBombPlanted");
  // The fuse was set to 75, so a few seconds later the clock still reads seventy-odd.
  EXPECT_THAT(Player.Read("Bomb/Value"), testing::StartsWith("7")) << "seconds";
  enemy.StandAt(THERE);
  GoTo(site + Vec3(1.5f, 0, 0));
  EXPECT_TRUE(Player.Sees("Plant/HudButton"));
  GoTo(HERE);
  mate.Ask(BombEventType::DefusionStart);
  Player.WaitUntil([&] { return mode.Bomb().State() == BombState::Defusion; }, "his mate defuses it");
  mate.Ask(BombEventType::DefusionInterupt);
  Player.WaitUntil([&] { return mode.Bomb().State() == BombState::Activated; }, "he has stopped");
  // Since the defusing was broken off the bomb can be defused again, but not from HERE. The button
  // must depend on his own distance and not just on the bomb's state.
  EXPECT_FALSE(Player.Sees("Plant/HudButton")) << "it is far away";
  GoTo(site + Vec3(1.5f, 0, 0));
  Player.SetKeys("f", true);
  RunSeconds(1.5f);
  Screenshot("HUDDefusing");
  EXPECT_TRUE(BattleUIManager::Instance()->IsMovementBlocked());
  // His hands are at the bomb: he can neither walk nor fire, and the buttons for it are hidden.
  // All of it must come back when the defusing ends.
  EXPECT_FALSE(Player.Sees("BottomRight/Fire") || Player.Sees("SecondFire"));
  EXPECT_GT(Sight::Find("Planting/Progress")->Get<engine::SpriteWidget>()->FillAmount(), 0.1f);
  Player.WaitUntil([&] { return mode.FinishedRoundsCount() == 1; }, "it is defused");
  EXPECT_FALSE(BattleUIManager::Instance()->IsMovementBlocked());
  Player.SetKeys("f", false);

  // After the change of sides the radar is his new side's.
  beginRound(THERE + Vec3(0, 0, 6));
  // The bomb's site was hidden from him as a defender in the first round and has to show now that
  // he attacks.
  Player.WaitFor("Points/Bomb");
  EXPECT_TRUE(Player.Sees("BottomRight/Fire") && Player.Sees("SecondFire"));
  Player.WaitFor("DropBomb");
  WideScreenshot("HUDBombCarried");
  LookAt(HERE + Vec3(4, 1, 0));
  Player.Hold("b");
  Player.WaitFor("BombPointer/Body");
  RunSeconds(2);
  Screenshot("HUDBombDropped");
  // Walking to the bomb picks it up again, and with that the pointer to it goes.
  GoTo(mode.BombView()->Owner().Position());
  Player.WaitUntilGone("BombPointer/Body");
  GoTo(site);
  // One second is too short to plant it. Letting go must give the fire button back and take the
  // progress away, before the full attempt follows.
  Player.Hold("f", 1);
  Player.WaitFor("BottomRight/Fire");
  EXPECT_FALSE(Player.Sees("Planting"));
  Player.SetKeys("f", true);
  RunSeconds(1);
  // The local time jumps by an hour while he plants. What is measured by it would end at the wrong
  // moment, so the planting has to be finished regardless.
  engine::Time::Test::SetZone(engine::TimeSpan::FromHours(-1).Ticks());  // summer time ends
  Player.WaitUntil([&] { return mode.Bomb().State() == BombState::Activated; }, "it is planted");
  EXPECT_FALSE(Player.Sees("Plant/HudButton") || Player.Sees("DropBomb"));
  RunSeconds(2);
  EXPECT_FALSE(Me().ShotController()->IsBusy()) << "his hands are free again";
}

class HUDKillstreaksTest : public HUDTest {
 protected:
  // A sniper rifle, a radar and a turret.
  HUDKillstreaksTest() : HUDTest({.Level = 30, .Weapons = {101}, .Killstreaks = {1, 4}}) {}
};

TEST_F(HUDKillstreaksTest, ARadarShowsTheUnseenAndATurretIsPlaced) {
  Puppet& enemy = Begin();
  Player.Hold("mouse1");
  RunSeconds(1);
  Screenshot("HUDScope");
  Player.Hold("mouse1");
  LookAt(HERE + Vec3(-10, 1.6f, 0));
  Player.WaitUntil([&] { return !PointOf(enemy)->IsVisible(); }, "he has faded");
  Player.Hold("4");
  Player.WaitFor("Radar/Scan");
  // Long after a point would have faded the enemy is still shown, though nobody sees him. So it is
  // the scan that keeps him there.
  RunSeconds(5);
  EXPECT_TRUE(PointOf(enemy)->IsVisible());
  Screenshot("HUDRadarScan");

  LookAt(HERE + Vec3(0, 1, 10));
  Player.Hold("5");
  Player.WaitFor("PlaceTurret/HudButton");
  EXPECT_FALSE(Player.Sees("BottomRight/Fire") || Player.Sees("SecondFire"));
  RunSeconds(2.5f);
  Screenshot("HUDTurretPlacing");
  for (const float distance : {2.5f, 1.4f, 0.5f}) {
    // The wall is at z = -29.35, so he stands at -26.85, -27.95 and -28.85 and faces it. At each
    // of these distances the turret would reach into the wall, and the button must refuse.
    GoTo({0, 0.05f, -29.35f + distance});
    LookAt({0, 1.6f, -40});
    RunSeconds(0.3f);
    Screenshot(Format("HUDTurretAtWall{0}", distance));
    EXPECT_FALSE(Player.CanTap("PlaceTurret/HudButton")) << "it can't stand in the wall";
  }
  GoTo(HERE);
  LookAt(HERE + Vec3(0, 1, 10));
  Player.WaitUntil([] { return client::AutoPlayer::CanTap("PlaceTurret/HudButton"); }, "there is room again");
  Player.Hold("f");
  Player.WaitUntilGone("PlaceTurret/HudButton");
  EXPECT_TRUE(Player.Sees("BottomRight/Fire"));
  RunSeconds(1.5f);
  Screenshot("HUDTurret");
  // Kept beyond the turret's end, as the last check asks the radar for the point of a unit that is
  // no longer in the list.
  const UnitView turret = Battle().BattleUnitsManager()->Units().at(0)->BattleUnitView();
  EXPECT_TRUE(Radar().FindGameUnitPoint(turret)->IsVisible());
  EXPECT_TRUE(turret->InfoPanel()->Owner().ActiveInHierarchy());

  // Moves the server's clock by two minutes, so the turret's time runs out without that many
  // frames.
  Server.SkipBattleTime(120'000);
  Player.WaitUntil([] { return Battle().BattleUnitsManager()->Units().empty(); }, "the turret is gone");
  Player.WaitUntilGone("Radar/Scan");
  EXPECT_FALSE(Radar().FindGameUnitPoint(turret));
}

TEST_F(HUDKillstreaksTest, EachTurretOfAnEnemyIsOnTheRadar) {
  // Without this the enemy's turret could kill the player while he waits.
  Server.Set("killstreaks/*/damage=0");
  Puppet& enemy = Begin();
  const auto& units = Battle().BattleUnitsManager()->Units();
  for (const char* turret : {"the first", "one in its place"}) {
    enemy.Link.SendLaunchKillstreak(1);
    RunSeconds(1);
    enemy.Link.SendActivateKillstreak(1, THERE + Vec3(0, 0, 2), {});
    Player.WaitUntil([&units] { return !units.empty(); }, "it stands");
    RunSeconds(1);
    // The second turret takes the same index as the first. A radar that still held the former one
    // under it would show no point for the new one.
    EXPECT_TRUE(Radar().FindGameUnitPoint(units.at(0)->BattleUnitView())->IsVisible()) << turret;
    Server.SkipBattleTime(50'000);
    Player.WaitUntil([&units] { return units.empty(); }, "it is gone");
  }
}

TEST_F(HUDKillstreaksTest, NoFingerAndNoKeyReachesTheHUDUnderTheMenu) {
  Begin();
  std::vector<std::string> places;
  for (const char* control :
       {"ExplosiveGrenade", "TacticalGrenade", "BottomRight/Fire", "Killstreaks/Slots/Killstreak1",
        "Killstreaks/Slots/Killstreak2", "OpenChat", "OpenPhrases", "TopRight/Knife", "HUD/Team"}) {
    // The places are noted as pixels before the menu opens. Afterwards the taps go to where the
    // controls are, whatever then lies over them.
    const Vec2 pixel = PixelOf(control);
    places.push_back(Format("{0:0},{1:0}", pixel.x, pixel.y));
  }
  const auto grenades = [] { return (*Me().GrenadesCtrl())[GrenadeSlotNumber::Explosive]->LoadedGrenadesCount(); };
  const int before = grenades();
  const int weapon = InHand().WeaponID();
  const auto pressKeys = [this] {
    // M closes the menu and opens it again.
    for (const char* key : {"mouse0", "g", "h", "4", "5", "3", "v", "x", "z", "tab", "m", "m"}) {
      Player.Hold(key, 0.1f);
    }
    Player.Hold("return");
    Player.Type("hello\n");
  };
  Player.Tap("Menu");
  // Each round first tries all places and keys, then takes the button it is named for. The first
  // opens the question whether to leave, the second answers it and leads back to the battle.
  for (const char* way : {"Battlescreens/btnLeave", "Popups/btnFightOn"}) {
    Player.WaitFor(way);
    for (const std::string& place : places) {
      Player.Tap(place);
    }
    pressKeys();
    Player.Tap(way);
  }
  Player.Tap("Menu");
  Player.Tap("Battlescreens/btnSettings");
  Player.WaitFor("GamePage/Layout");
  pressKeys();
  Player.Tap("MainMenuHead/Back");
  RunSeconds(3);
  EXPECT_EQ(grenades(), before);
  EXPECT_EQ(InHand().WeaponID(), weapon);
  EXPECT_EQ(InHand().LoadedAmmo(), InHand().MaxLoadedAmmo());
  EXPECT_THAT(Hud().ChatManager()->History(), testing::IsEmpty());
  EXPECT_FALSE(Player.Sees("Radar/Scan") || Player.Sees("PlaceTurret/HudButton"));
  EXPECT_FALSE(BattleUIManager::Instance()->IsControlBlocked());
  // The same key that had no effect under the menu works now. This shows that the killstreak was
  // ready, so the checks above didn't pass for want of one.
  Player.Hold("4");
  Player.WaitFor("Radar/Scan");
}

TEST_F(HUDKillstreaksTest, OneThatOutlastsItsCooldownIsInUseUntilItsEnd) {
  Server.Set("killstreaks/1/cooldown=3");
  Begin();
  Player.Hold("4");
  Player.WaitFor("Radar/Scan");
  Player.WaitFor("Killstreak1/Cooldown");
  // The cooldown is over after three seconds but the scan runs on. From here until its end the
  // button must say that it is in use, and a tap must give that as the reason.
  Player.WaitUntilGone("Killstreak1/Cooldown");
  EXPECT_TRUE(Player.Sees("Killstreak1/Busy"));
  Player.Tap("Killstreak1");
  Player.WaitForText("Toast", "NOT YET Still in use: Radar");
  Player.WaitUntilGone("Radar/Scan", 20);
  EXPECT_FALSE(Player.Sees("Killstreak1/Busy"));
}

TEST_F(HUDKillstreaksTest, AClickPlacesTheTurretAndFiresNoShot) {
  Begin();
  LookAt(HERE + Vec3(0, 1, 10));
  Player.Hold("5");
  Player.WaitUntil([] { return client::AutoPlayer::CanTap("PlaceTurret/HudButton"); }, "it may be placed");
  Player.Hold("mouse0");
  Player.WaitUntilGone("PlaceTurret/HudButton");
  // The click that places the turret also is the one that fires. A full magazine shows that it was
  // used for one thing only.
  EXPECT_EQ(InHand().LoadedAmmo(), InHand().MaxLoadedAmmo());
}

TEST_F(HUDKillstreaksTest, ATurretThatIsRefusedGivesTheControlsBack) {
  Begin();
  Player.Hold("5");
  Player.WaitFor("PlaceTurret/HudButton");
  RunSeconds(2.5f);
  // Does by hand what follows when the launch is refused while he is still placing the turret. The
  // fire button must be back within a second.
  Battle().KillstreakMngr()->CancelLaunches(Battle().LocalPlayer());
  Player.WaitFor("BottomRight/Fire", 1);
  EXPECT_FALSE(Player.Sees("PlaceTurret/HudButton"));
}

TEST_F(HUDKillstreaksTest, NothingOfALifeStaysOnTheScreenForTheNext) {
  Puppet& enemy = Begin();
  Player.Hold("c");
  Player.Hold("mouse1");
  Player.WaitFor("Crosshairs/Scope");
  // Space is still held when he dies, so its release falls outside this life. The jump must be
  // forgotten with the rest, or he would begin the next one with it.
  Player.SetKeys("space", true);
  DieBy(enemy, WeaponType::HAND_GUN);
  Run(2);
  EXPECT_FALSE(App::CursorLocked());
  Spawn();
  EXPECT_FALSE(Player.Sees("Crosshairs/Scope") || Player.Sees("Hits/Hit(Clone)"));
  EXPECT_TRUE(Player.Sees("Guns/Lines"));
  EXPECT_EQ(Hud().HudGO()->Child("Blood")->Get<engine::Widget>()->Alpha(), 0);
  EXPECT_FALSE(Hud().IsCrouchBtnPressed() || Hud().IsJumpBtnPressed());
  EXPECT_EQ(Player.Read("Vitals/Health"), "100");
}

TEST_F(HUDKillstreaksTest, WhateverHeDiesFromTheNextLifeLooksLikeTheFirst) {
  Server.Set("weapons/31/loaded=100");
  Server.Set("battle rules/respawn=0");
  Puppet& enemy = Begin();
  // Puts the three impacts on him directly, without the grenades that would cause them.
  const auto suffer = [] {
    for (const ImpactType impact : {ImpactType::Blindness, ImpactType::Fire, ImpactType::Poison}) {
      Me().ImpactUpdate(impact, 0, 0, 1);
    }
  };
  // What is made at its first use: the signs of keys on the buttons, and the ringing in his ears.
  Player.Hold("w");
  // The first use creates objects that stay for good. Made after the first snapshot they would
  // show up as differences, so all of it is brought about before.
  suffer();
  GoTo(HERE);
  const test::Snapshot first = TakeSnapshot(enemy);
  Body(enemy).SetPlayerMotionStates(static_cast<std::uint8_t>(MotionStateType::CROUCH), true);
  Body(enemy).ImpactUpdate(ImpactType::Fire, 0, 0, 1);
  Kill(enemy);
  Spawn(enemy);
  EXPECT_FALSE(Body(enemy).MotionState().Crouch) << "else nobody would see him crouch again";
  // Each set of keys is held through the moment of his death, so he dies crouching and aiming,
  // jumping and firing, or with a killstreak begun. The snapshot of the next life must equal the
  // first in each case.
  for (const char* keys : {"c mouse1 a", "space mouse0", "4"}) {
    LookAt(HERE + Vec3(0, 1.6f, 10));
    Player.SetKeys(keys, true);
    RunSeconds(0.5f);
    while (!Me().IsDead()) {
      suffer();
      enemy.Shoot(Me().ActorID(), WeaponType::HAND_GUN);
      Run(5);
    }
    Player.SetKeys(keys, false);
    Spawn();
    EXPECT_EQ(Differences(first, TakeSnapshot(enemy)), "") << keys;
  }
}

class HUDLauncherTest : public HUDTest {
 protected:
  HUDLauncherTest() : HUDTest({.Level = 30, .Killstreaks = {3}}) {}
};

TEST_F(HUDLauncherTest, TheWeaponOfAKillstreakLeavesNoHandForAnythingElse) {
  Begin();
  const auto others = {"ExplosiveGrenade", "TacticalGrenade", "BottomRight/Booster", "TopRight/Knife"};
  EXPECT_TRUE(std::ranges::all_of(others, &client::AutoPlayer::Sees));
  Player.Hold("4");
  Player.WaitUntil([] { return InHand().IsKillStreak(); }, "he has the launcher");
  // The four are hidden together and must return together when the launcher's time is over.
  EXPECT_TRUE(std::ranges::none_of(others, &client::AutoPlayer::Sees));
  Server.SkipBattleTime(120'000);
  Player.WaitUntil([] { return !InHand().IsKillStreak(); }, "it is gone");
  Player.WaitFor("ExplosiveGrenade");
  EXPECT_TRUE(std::ranges::all_of(others, &client::AutoPlayer::Sees));
}

TEST_F(HUDLauncherTest, NoRocketGoesOffBecauseTheMouseIsStillHeld) {
  // Counts loaded rounds and reserve together, so a reload doesn't look like a shot.
  const auto rockets = [] { return InHand().LoadedAmmo() + InHand().AmmoReserve(); };
  Begin();
  LookAt(HERE + Vec3(0, 1, 10));
  Player.SetKeys("mouse0", true);
  RunSeconds(0.3f);
  Player.Hold("4");
  Player.WaitUntil([] { return InHand().IsKillStreak(); }, "he has the launcher");
  RunSeconds(2);
  // The button has been down since before the launcher came, and all three rockets are still there
  // after two seconds. Only a fresh press, after the release below, may fire one.
  EXPECT_EQ(rockets(), 3);
  Player.SetKeys("mouse0", false);
  RunSeconds(0.1f);
  Player.Hold("mouse0");
  Player.WaitUntil([&] { return rockets() == 2; }, "one flies");
}

TEST_F(HUDLauncherTest, NorDoesItAfterHisOtherHandWasAtTheBomb) {
  const Vec3 site = BeginBesidePlantedBomb(4);
  Player.Hold("4");
  Player.WaitUntil([] { return InHand().IsKillStreak(); }, "he has the launcher");
  GoTo(site + Vec3(1.5f, 0, 0));
  // Starts to defuse and lets go. That gives the fire button back, but grenade and knife must stay
  // hidden because he still holds the launcher.
  Player.Hold("f", 1);
  Player.WaitFor("BottomRight/Fire");
  EXPECT_FALSE(Player.Sees("ExplosiveGrenade") || Player.Sees("TopRight/Knife"));
}

class HUDCarTest : public HUDTest {
 protected:
  // A radar and a bomb car.
  HUDCarTest() : HUDTest({.Level = 30, .Killstreaks = {1, 5}}) {}
};

TEST_F(HUDCarTest, AKillstreakThatMustWaitSaysWhy) {
  Puppet& enemy = CreateBattle(GameModeType::BOMB);
  const auto& mode = dynamic_cast<GameLogic::GameMods::Bomb::BombGameMode&>(*Battle().GameMode());
  Player.WaitUntil([&] { return mode.CurrentBombModeState() == BombModeState::BombPlacement; }, "a round begins", 40);
  Spawn(enemy);
  Spawn();
  Player.Hold("g");
  RunSeconds(0.3f);
  Player.Tap("Killstreak2");
  RunSeconds(0.5f);
  // Three reasons are tried in turn: the grenade he is throwing, the radar that still runs and the
  // end of the round. Killstreak 2 is tapped each time, so only the cause differs.
  EXPECT_EQ(Player.Read("Toast"), "NOT YET Your hands are busy");
  RunSeconds(1);
  Player.Hold("4");
  RunSeconds(0.1f);
  EXPECT_FALSE(Player.Sees("Toast")) << "that is over now";
  Player.WaitFor("Radar/Scan");
  RunSeconds(2);
  Player.Tap("Killstreak2");
  RunSeconds(0.5f);
  Screenshot("HUDKillstreakMustWait");
  EXPECT_EQ(Player.Read("Toast"), "NOT YET Still in use: Radar");
  Player.WaitUntilGone("Radar/Scan", 20);
  Kill(enemy);
  Player.WaitUntil([&] { return mode.CurrentBombModeState() == BombModeState::EndRound; }, "the round is won");
  Player.Tap("Killstreak2");
  RunSeconds(0.5f);
  EXPECT_EQ(Player.Read("Toast"), "NOT YET The round is over");
}

class HUDRadarsTest : public HUDTest {
 protected:
  // Everybody has a radar and an anti-radar.
  HUDRadarsTest() : HUDTest({.Level = 30, .Killstreaks = {1, 2}}) {}

  // Launches and activates for a puppet. The slot counts from 0, so with this outfit 0 is the
  // radar and 1 the anti-radar. The two seconds between stand for the time that a player's hands
  // need.
  void Use(Puppet& puppet, std::uint8_t slot) {
    puppet.Link.SendLaunchKillstreak(slot);
    RunSeconds(2);
    puppet.Link.SendActivateKillstreak(slot, {}, {});
    RunSeconds(0.5f);
  }
};

TEST_F(HUDRadarsTest, ARadarRunsOnWhenATeammatesEnds) {
  Begin();
  Puppet& friendly = JoinPuppet();
  Spawn(friendly, HERE + Vec3(-1.5f, 0, 8));
  Use(friendly, 0);
  RunSeconds(5);
  Player.Hold("4");
  // The teammate began five seconds earlier, so his ends while the player's own still runs. The
  // scan on the screen must not be switched off with it.
  Player.WaitUntil([&] { return Body(friendly).BattleKillstreakCtrl()->GetActiveKillstreaks().empty(); },
                   "his has ended", 20);
  RunSeconds(0.2f);
  EXPECT_TRUE(Player.Sees("Radar/Scan"));
  Player.WaitUntilGone("Radar/Scan", 15);
}

TEST_F(HUDRadarsTest, WhoComesLateSeesOnlyWhatStillRuns) {
  Puppet& host = AddPuppet();
  host.CreateRoom(GameModeType::TEAM_DEATHMATCH);
  Player.WaitUntil([&host] { return host.Actor != 0; }, "the room is there");
  Puppet& other = JoinPuppet();
  RunSeconds(3);
  host.Spawn();
  other.Spawn();
  RunSeconds(1);
  // The anti-radar starts about eight seconds before the radar, so one has ended and the other
  // still runs when he looks at his screen.
  Use(other, 1);
  RunSeconds(6);
  Use(host, 0);
  JoinRoom();
  Player.WaitUntil([&] { return Body(other).BattleKillstreakCtrl()->GetActiveKillstreaks().empty(); }, "one has ended");
  for (int shots = 0; shots < 30 && other.IsAlive; ++shots) {
    host.Shoot(other.Actor);
    Run(5);
  }
  ASSERT_TRUE(Me().IsDead());
  Spawn();
  Screenshot("HUDLateComer");
  EXPECT_FALSE(Player.Sees("Radar/Noise") || Player.Sees("Radar/Hidden"));
  // It isn't settled which side he joins: on the host's he sees the scan, on the other he is told
  // that he is watched. Either shows that the running radar has reached him.
  EXPECT_TRUE(Player.Sees("Radar/Scan") || Player.Sees("Radar/Watched"));
}

TEST_F(HUDRadarsTest, AnAntiRadarEndsTheOtherSidesRadar) {
  Puppet& enemy = Begin();
  Use(enemy, 0);
  EXPECT_TRUE(Player.Sees("Radar/Watched"));
  EXPECT_EQ(Player.Read("Toast"), "THE ENEMY SEES YOU");
  Player.Hold("5");
  Player.WaitFor("Radar/Hidden");
  EXPECT_FALSE(Player.Sees("Radar/Watched"));

  RunSeconds(2);
  Player.Hold("4");
  Player.WaitFor("Radar/Scan");
  Use(enemy, 1);
  Screenshot("HUDJammed");
  EXPECT_TRUE(Player.Sees("Radar/Noise"));
  EXPECT_FALSE(Player.Sees("Radar/Scan"));
  enemy.Shoot(Me().ActorID());
  RunSeconds(0.5f);
  // The anti-radar removes the point itself, so the reference is empty and not merely invisible.
  // Even a shot, which otherwise brings it back, doesn't.
  EXPECT_FALSE(PointOf(enemy)) << "neither seen nor heard";
}

TEST_F(HUDTest, BlindnessAndLowHealthCoverTheScreenUntilTheyPass) {
  Puppet& enemy = Begin();
  LookAt(HERE + Vec3(2, 0, 0));
  Player.Hold("h");
  Player.WaitFor("BlindOverlay/White");
  Screenshot("HUDBlind");
  Player.WaitUntilGone("BlindOverlay/View", 15);

  // Shoots until his health is 70 or less, with ten shots as the limit in case some miss. The
  // blood is looked for only after that.
  for (int shots = 0; shots < 10 && Me().Health() > 70; ++shots) {
    enemy.Shoot(Me().ActorID());
    RunSeconds(0.3f);
  }
  RunSeconds(0.4f);
  const auto blood = Hud().HudGO()->Child("Blood")->Get<engine::Widget>();
  EXPECT_GT(blood->Alpha(), 0.2f);
  Screenshot("HUDHurt");
  EXPECT_TRUE(InHand().WeaponView()->VisualState());
  Player.Hold("x");
  Player.WaitUntil([] { return Me().Health() > 70; }, "he is healed");
  // The blood must be gone as soon as his health is above 70 again, not fade on afterwards.
  EXPECT_EQ(blood->Alpha(), 0);
  EXPECT_EQ(Player.Read("BottomRight/Booster"), "1");
}

TEST_F(HUDTest, WhoFellsHimselfIsToldSo) {
  // Makes his own grenade strong enough to kill him, as it lands at his feet.
  Server.Set("battle rules/own damage=9");
  Begin();
  LookAt(HERE + Vec3(0.2f, 0, 0));
  Player.Hold("g");
  Player.WaitFor("Battlescreens/txtKilledYourself");
  EXPECT_FALSE(Player.Sees("Battlescreens/txtYouAndKiller"));
}

// Presses keys and touches places at random through a whole battle, and from time to time lets go
// of everything to see whether he is free. Short rounds and a battle of one minute bring many
// changes of state into little time.
class RandomInputTest : public HUDTest, public testing::WithParamInterface<GameModeType> {
 protected:
  RandomInputTest() : HUDTest({.Level = 30, .Killstreaks = {4, 8}}) {
    Server.Set("battle rules/rounds=2");
    Server.Set("battle rules/round=14");
    Server.Set("battle rules/side change=2");
    Server.Set("modes/*/minutes=1");
    Allow("Error Place Turret Not Finished");  // he may die with one in his hands
  }

  // A finger beside the menu's button, which leads out of the battle, and a key.
  void DoAnything() {
    static const std::vector<std::string> keys = {"mouse0", "mouse1", "space", "c", "r",   "v",  "g", "h",
                                                  "x",      "f",      "b",     "q", "1",   "2",  "3", "4",
                                                  "5",      "w",      "a",     "z", "tab", "alt"};
    // x runs from 90 to 1279 and y from 0 to 719. The strip on the left is spared because of the
    // menu's button.
    const Vec2 pixel(static_cast<float>(90 + _chance() % 1190), static_cast<float>(_chance() % 720));
    engine::InputQueue::FingerDown(20, pixel);
    // Half of the calls press and half release, and a key pressed here may stay down through many
    // later steps. So the changes of the battle meet keys that are still held.
    Player.SetKeys(keys[_chance() % keys.size()], _chance() % 2 == 0);
    Run(1 + static_cast<int>(_chance() % 4));
    engine::InputQueue::FingerUp(20, pixel);
  }
  // He lets go of everything, and closes the table and the chat.
  void ExpectToBeFree() {
    engine::InputQueue::ReleaseAll();
    Player.Hold("tab");
    Player.Tap("900,420");
    RunSeconds(0.2f);
    // He may be dead, or the battle over, and then blocked controls and a free cursor are right.
    // Such a call checks nothing and isn't counted.
    if (IsFighting()) {
      ++TimesFree;
      EXPECT_FALSE(BattleUIManager::Instance()->IsControlBlocked());
      EXPECT_FALSE(BattleUIManager::Instance()->IsMovementBlocked());
      EXPECT_FALSE(Me().ShotController()->IsShooting());
      EXPECT_FALSE(Hud().IsJumpBtnPressed() || Hud().IsSecondFireBtnPressed() || Hud().IsPlantingDifusingBtnPressed());
      EXPECT_TRUE(App::CursorLocked());
    }
  }
  static bool IsOver() { return Battle().GameState() == GameStateType::Pause; }
  static bool IsFighting() { return !IsOver() && !Me().IsDead() && Sight::Find("BottomRight/Jump"); }

  // The test asks for at least three of these, so it can't pass by finding him dead at each check.
  int TimesFree = 0;

 private:
  // The seed is fixed, so the generator gives the same numbers in each run.
  std::mt19937 _chance{7};
};

TEST_P(RandomInputTest, LeavesNothingBlockedOrHeldThroughAWholeBattle) {
  Puppet& enemy = CreateBattle(GetParam());
  for (int step = 1; !IsOver(); ++step) {
    DoAnything();
    if (step % 60 == 0) {
      ExpectToBeFree();
      enemy.Spawn();
    }
    // In the last 29 of each 300 steps the enemy shoots, from 271 to 299. That brings deaths at
    // random moments but leaves him long stretches to live.
    if (step % 300 > 270 && enemy.IsAlive) {
      enemy.Shoot(Me().ActorID(), Body(enemy).WeaponController()->CurrentWeapon()->Type());
    }
  }
  EXPECT_GE(TimesFree, 3);
  // The input goes on after the battle has ended, so the screens of its end are tried too. All is
  // released before the menu is awaited.
  for (int step = 0; step < 30; ++step) {
    DoAnything();
  }
  engine::InputQueue::ReleaseAll();
  WaitForMenu();
  EXPECT_FALSE(App::CursorLocked());
}

INSTANTIATE_TEST_SUITE_P(Modes, RandomInputTest,
                         testing::Values(GameModeType::TEAM_DEATHMATCH, GameModeType::BOMB, GameModeType::PICK_WEAPON));

}  // namespace
