// Short here. For an hour of the game's time:
//   MINUTES=60 build/debug/tests --gtest_filter='*Endurance*/1'

#include "battle/avatar/appearance/RimSettings.h"
#include "boot/CustomSceneManager.h"
#include "engine/animation/Animator.h"
#include "engine/assets/Missing.h"
#include "engine/audio/Audio.h"
#include "engine/audio/Voice.h"
#include "engine/services/DesktopDevice.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Touch.h"
#include "engine/ui/TouchArea.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "matchmaking/RoomConnectorsFactory.h"
#include "tests/support/BattleGameTest.h"
#include "tests/support/Dice.h"
#include "tutorial/MainTutorialController.h"
#include "ui/framework/popups/PopupManager.h"

namespace {

using engine::Ref;
using engine::Value;
using server::Fault;

// Whatever happens may be logged as an error, and reported; but nothing may throw, or be missing from the content.
class EnduranceTest : public test::BattleGameTest,
                      public testing::WithParamInterface<int>,
                      public engine::EventTarget,
                      protected test::Dice {
 protected:
  // The parameter seeds the dice, so each instance of a test makes its own choices.
  EnduranceTest()
      : BattleGameTest({.Changes = {"battle rules/respawn=0"},
                        .Newcomer = {.Level = 12, .Credits = 90000, .Gold = 3000, .Killstreaks = {4, 6}}}),
        Dice(GetParam()) {
    Allow("");
    // Asked to close the game, this phone takes its time.
    engine::NativeBridge::Use<engine::DesktopDevice>()->Activity->On("closeApp",
                                                                     [](const auto&) { return engine::NativeValue(); });
    engine::Log::OnMessage().Add(this, &EnduranceTest::OnLine);
    engine::Missing::OnMissing().Add(this, &EnduranceTest::OnMissing);
  }
  ~EnduranceTest() override { engine::Log::OnMessage().Remove(this, &EnduranceTest::OnLine); }

  // In seconds. MINUTES replaces the default of either test: 2 gives 120 and 0.5 gives 30, but
  // with MINUTES=60 both get 3600. Text that isn't a number makes std::stof throw.
  static float Duration(float minutes) {
    const char* wanted = std::getenv("MINUTES");
    return 60 * (wanted == nullptr ? minutes : std::stof(wanted));
  }
  static bool IsInBattle() {
    const auto controller = BattleServerConnectionController::Instance();
    return controller != nullptr && controller->Battle() != nullptr;
  }

  // What he has touched least, so that he gets around.
  void TapSomething() {
    std::optional<engine::Vec2> best;
    std::string bestPath;
    double least = 0;
    // The lowest weight wins: the taps so far plus a random part. With shares of 0.1 and 0.9, a
    // thing tapped twice weighs 2.3 and goes before an untapped one at 2.7, so the order varies
    // while rarely touched things still catch up.
    for (const Ref<engine::TouchArea>& area : engine::Object::FindAll<engine::TouchArea>()) {
      const std::optional<engine::Vec2> pixel = client::Sight::PixelOf(area->Owner());
      const std::string path = area->Owner().ScenePath();
      const double weight = _taps[path] + 3 * AnyShare();
      // An area counts only if a touch at its pixel would reach its own object, and not something
      // that lies over it.
      if (pixel && (!best || weight < least) && engine::Touches::ObjectAt(*pixel) == &area->Owner()) {
        best = pixel, bestPath = path, least = weight;
      }
    }
    if (best) {
      ++_taps[bestPath];
      _lastDeed = bestPath;
      engine::InputQueue::FingerDown(9, *best);
      Run(1 + Any(3));
      engine::InputQueue::FingerUp(9, *best);
    }
  }

  void PressKey() {
    if (engine::TextInput::Focused()) {
      Player.Type(
          OneOf<const char*>({"Ann\n", "[ff0000]{0}{[A]}\n", "a b c d e f g h i j k l m n o p q r s t u v w\n", "\n"}));
    } else {
      // The key is noted before it is pressed, so that a failure it causes names it. It is held
      // for 0 to 0.35 seconds.
      _lastDeed = OneOf(
          {"escape", "w", "a space", "mouse0", "mouse1", "r", "1", "2", "3", "g", "h", "x", "4", "f", "tab", "v"});
      Player.Hold(_lastDeed, 0.05f * static_cast<float>(Any(8)));
    }
  }

  void Sabotage() {
    using enum Fault::Kind;
    if (Chance(0.3)) {
      Server.Drop(OneOf({"gm", "clan", "social", "battle"}));
    } else {
      // The fault hits one to three times. The texts range from nothing, through JSON that is
      // empty or has unexpected fields, to something that isn't JSON at all.
      Server.Break(
          "*", {.What = OneOf({Refuse, Answer, Lose}),
                .Text = OneOf({"", "{}", "[]", R"({"result":true})", R"({"result":true,"d":7,"data":[]})", "<html>"}),
                .Times = 1 + Any(3)});
    }
  }

  // The training has no way out but through, and random taps don't get through: after a while he starts the game anew.
  void GiveUpTheTraining() {
    // Each call outside the training moves the start of the 15 seconds, so this has to be called
    // regularly for the time to be measured from when the training began.
    if (!Tutorial::MainTutorialController::Instance().IsTutorialActive()) {
      _lastFreeMoment = engine::Time::Now();
    } else if (engine::Time::Now() > _lastFreeMoment + 15) {
      CustomSceneManager::Instance().RestartGame(false, "The training is too hard");
    }
  }

  // With no more mishaps, and by whatever ways out there are.
  void ExpectThatABattleStarts() {
    MendServer();
    const float end = engine::Time::Now() + 400;
    // The lobby's button must be free at four checks in a row, half a second apart. A popup that
    // comes up in between sets the count back to 0, so a lobby seen for a moment isn't enough.
    for (int quiet = 0; quiet < 4; RunSeconds(0.5f)) {
      ASSERT_LT(engine::Time::Now(), end) << "There is no way back to the lobby";
      quiet = client::AutoPlayer::CanTap("Lobby/Battle") ? quiet + 1 : 0;
      GiveUpTheTraining();
      // The order matters, as the first one that can be tapped is taken: leaving a battle goes
      // before moving through the menu. If there is none, a random tap has to help.
      static constexpr std::array WAYS_OUT = {"Popups/btnLeaveBattle", "Battlescreens/btnLeave", "MainMenuHead/Home",
                                              "MainMenuHead/Back", "Menu"};
      if (const auto way = std::ranges::find_if(WAYS_OUT, client::AutoPlayer::CanTap);
          quiet == 0 && way != WAYS_OUT.end()) {
        Player.Tap(*way);
      } else if (quiet == 0) {
        TapSomething();
      }
    }
    Player.Tap("Lobby/Battle");
    Player.WaitUntil([] { return IsInBattle() && Battle().IsInit(); }, "a battle has begun", 120);
  }

  // A key is gone, or has another type, or a number at its limit; at any depth.
  template <class Map>
  Map Damaged(Map map) {
    // An empty map has no entry to pick, and ends the descent into nested tables.
    if (map.IsEmpty()) {
      return map;
    }
    const auto [key, value] = *std::next(map.begin(), Any(map.Count()));
    // A nested table is entered in 80% of cases. Any other value is removed in 30%, set to a limit
    // of its type in 42% and replaced by one of a fixed choice in 28%.
    if (value.template Is<engine::Table>() && Chance(0.8)) {
      map[key] = Damaged(value.template Get<engine::Table>());
    } else if (Chance(0.3)) {
      map.Remove(key);
    } else {
      map[key] =
          Chance(0.6) ? AtItsLimit(value) : OneOf<Value>({nullptr, 7, std::uint8_t{7}, "text", 1.5f, engine::Table()});
    }
    return map;
  }
  // Keeps the type and changes only the number, so that the damage gets past checks of the type.
  // Types not listed here become an empty value. One float is drawn for all three parts of a
  // vector.
  Value AtItsLimit(const Value& value) {
    constexpr float HUGE_FLOAT = std::numeric_limits<float>::max();
    const float odd = OneOf({HUGE_FLOAT, -HUGE_FLOAT, std::nanf(""), 0.f});
    return value.Is<int>()            ? Value(OneOf({INT_MAX, INT_MIN, -1, 0}))
           : value.Is<std::int16_t>() ? Value(OneOf<std::int16_t>({SHRT_MAX, SHRT_MIN, -1, 0}))
           : value.Is<std::uint8_t>() ? Value(OneOf<std::uint8_t>({255, 128, 0, 3}))
           : value.Is<float>()        ? Value(odd)
           : value.Is<engine::Vec3>() ? Value(engine::Vec3(odd, odd, odd))
                                      : Value();
  }

  // Set by a test that damages data on purpose; it silences both listeners below.
  bool _mayThrow = false;
  std::map<std::string, int> _taps;

 private:
  void OnLine(const std::string& text, const std::string& stack, engine::LogType type) {
    const bool isReport = text.starts_with("Error: ");
    // The insertion comes last, so only what is really told is remembered, and the same stack
    // fails the test once instead of at every repetition.
    if (type == engine::LogType::Exception && !isReport && !_mayThrow && _told.insert(stack).second) {
      ADD_FAILURE() << "After " << _lastDeed << ": " << text << '\n' << stack;
    }
  }
  void OnMissing(const std::string& what) {
    // This text is typed by PressKey itself, so its absence from the content is no failure.
    const bool hasTypedIt = what.find("{[A]}") != std::string::npos;
    if (!_mayThrow && !hasTypedIt && _told.insert(what).second) {
      ADD_FAILURE() << "After " << _lastDeed << ": missing " << what;
    }
  }

  float _lastFreeMoment = 0;
  std::string _lastDeed;
  std::set<std::string> _told;
};

TEST_P(EnduranceTest, RandomTapsAndMishapsLeaveAGameThatCanBePlayed) {
  LaunchWithNews();
  for (const float end = engine::Time::Now() + Duration(2); engine::Time::Now() < end; Run(1 + Any(20))) {
    // 2% of the turns are mishaps. Of the others, 40% are taps in battle, where keys matter more,
    // and 95% elsewhere.
    Chance(0.02) ? Sabotage() : Chance(IsInBattle() ? 0.4 : 0.95) ? TapSomething() : PressKey();
    GiveUpTheTraining();
  }
  // TapSomething also makes an entry of 0 for everything it merely weighs, hence the filter.
  std::cout << std::ranges::count_if(_taps, [](const auto& each) { return each.second > 0; }) << " things tapped\n";
  ExpectThatABattleStarts();
}

// What can't be read throws where it enters, and is caught there.
TEST_P(EnduranceTest, ABattleGoesOnOrEndsWhateverItsEventsHold) {
  Launch();
  // Set only after the launch, which is still held to the strict rule.
  _mayThrow = true;
  std::optional<engine::EventData> late;
  int damaged = 0;
  // Of 100 events about 85 pass untouched. Of the other 15, about 1.5 come twice, 1.35 are held
  // back and the remaining 12 or so are damaged.
  const auto tamper = [&](engine::EventData event) -> std::vector<engine::EventData> {
    if (!Chance(0.15)) {
      return {event};
    }
    ++damaged;
    if (Chance(0.1)) {
      return {event, event};
    }
    if (Chance(0.1)) {
      // The held event takes the place of the one before it, which goes out now, late and out of
      // order. The first one held sends nothing. As the variable outlives the rounds, an event may
      // even turn up in a later battle.
      const auto earlier = std::exchange(late, event);
      return earlier ? std::vector{*earlier} : std::vector<engine::EventData>();
    }
    return {{event.Code, Damaged(event.Parameters)}};
  };
  // Reaches only the links that exist at the moment, so it is called anew once each battle has
  // begun. The hold lasts until the function returns, while the links are changed.
  const auto useTamper = [this](const decltype(server::Link::Tamper)& function) {
    const auto held = Server.Hold();
    std::ranges::for_each(Server.Links("battle"), [&](const auto& link) { link->Tamper = function; });
  };

  using enum GameModeType;
  constexpr std::array MODES = {TEAM_DEATHMATCH, BOMB, CONTROL_POINTS, GUN_GAME, DEATHMATCH, PICK_WEAPON};
  const float end = engine::Time::Now() + Duration(0.5f);
  // How much is told in a battle depends on whom its bots meet.
  for (int round = GetParam(); engine::Time::Now() < end || damaged <= 20; ++round) {
    Server.Set("battle rules/bots=5");
    RoomConnectorsFactory::FastJoinRoom(MODES[round % MODES.size()]);
    Player.WaitUntil([] { return IsInBattle() && Battle().IsInit(); }, "a battle has begun", 120);
    useTamper(tamper);
    for (const float over = engine::Time::Now() + 45; IsInBattle() && engine::Time::Now() < over; Run(5)) {
      Player.Hold(OneOf({"w", "a", "mouse0", "w mouse0", "r", "2", "1", "g", "4"}), 0.3f);
      Player.MoveMouse({static_cast<float>(Any(200)), 0}, 0.04f);
    }
    // From here on events arrive whole, so what is checked next is whether the game has recovered.
    useTamper(nullptr);
    ExpectThatABattleStarts();
    // The battle just started is cut off, so that the next round can join from the lobby.
    Server.Drop("battle");
    Player.Tap("GameErrorPopup/Ok");
    Player.GoToLobby();
  }
  std::cout << damaged << " events damaged\n";
}

// The end is excluded, so the seeds are 1, 2 and 3. Test names count from 0: the one ending in /1
// has seed 2.
INSTANTIATE_TEST_SUITE_P(Seeds, EnduranceTest, testing::Range(1, 4));

// The device has been on for weeks, and so has the game.
class WeeksLaterTest : public test::BattleGameTest, public engine::EventTarget {
 protected:
  WeeksLaterTest() : BattleGameTest({.Changes = {"battle rules/spawn shield=4"}}) {
    constexpr std::uint32_t SECONDS = 25 * 24 * 60 * 60;
    engine::Time::Test::SetNow(SECONDS);
    // 25 days are 2,160,000,000 milliseconds, more than the 2,147,483,647 a signed 32-bit number
    // holds, so the ticks have wrapped to -2,134,967,296. The seconds are large too: a float near
    // 2,160,000 moves in steps of 0.25. Both are set before the launch, so the game starts with
    // them.
    engine::Time::Test::SetTicks(static_cast<std::int32_t>(SECONDS * 1000));
    engine::Audio::OnPlayed().Add(this, "", [this](auto&, engine::AudioClip& clip, float) {
      _steps += clip.Path().find("Step") != std::string::npos ? 1 : 0;
    });
    Launch();
  }

  int _steps = 0;
};

TEST_F(WeeksLaterTest, OthersStillRunAreHeardAndStopGlowing) {
  test::Puppet& runner = CreateBattle(GameModeType::DEATHMATCH);
  Spawn();
  Spawn(runner, {-24, 0.05f, -30});
  runner.Velocity = {5, 0, 0};
  // The shield lasts 4 seconds: after 2 the glow must still be there, and after the 5 more below
  // it must be gone.
  RunSeconds(2);
  const Ref<RespawnShaderAnimator> glow = Body(runner).Get<RespawnShaderAnimator>();
  EXPECT_TRUE(glow->Enabled());

  const Ref<engine::Animator> legs = Body(runner).GetInDescendants<engine::Animator>();
  // Steps from the first two seconds don't count; more than 10 must be heard in the next five.
  _steps = 0;
  for (int second = 0; second < 5; ++second) {
    RunSeconds(1);
    EXPECT_NEAR(legs->GetFloat("Speed"), 5, 0.5f);
  }
  EXPECT_GT(_steps, 10);
  EXPECT_FALSE(glow->Enabled());
}

}  // namespace
