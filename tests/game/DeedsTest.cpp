// Short here. A thousand lives on each link, 250 at the bomb, and the one of seed 77 once more, after those whose
// weapons still lie there:
//   RUNS=1000 SEED=1 build/release/tests --gtest_filter='*DeedsTest*'
//   RUNS=6 SEED=72 build/release/tests --gtest_filter='*DeedsTest*/Hanging'

#include "battle/core/GameGlobalRoutineHost.h"
#include "battle/core/bomb/BombGameMode.h"
#include "battle/units/boosters/BoosterController.h"
#include "battle/units/grenades/IBaseGrenadesController.h"
#include "battle/units/killstreaks/BattleKillstreaksController.h"
#include "battle/units/killstreaks/BattleKillstreaksManager.h"
#include "battle/weapons/BattleGrenade.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/ShotController.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "battle/weapons/drops/DroppedWeaponController.h"
#include "data/OptionsManager.h"
#include "engine/core/Random.h"
#include "engine/text/Format.h"
#include "engine/text/Texts.h"
#include "network/realtime/ServerConfigManager.h"
#include "server/battle/Match.h"
#include "tests/engine/realtime/Harness.h"
#include "tests/support/BattleGameTest.h"
#include "tests/support/Dice.h"
#include "tests/support/Hands.h"

namespace {

using client::AutoPlayer;
using engine::InputQueue;
using engine::Vec3;
using GameLogic::GameMods::Bomb::BombGameMode;

// Text that is not a number counts as 0, so RUNS=abc would run no life at all.
int Setting(const char* name, int usual) {
  const char* given = std::getenv(name);
  return given == nullptr ? usual : std::atoi(given);
}

// What he does with a control of the HUD, or with the key that does the same.
struct Deed {
  // Name appears only in reports. An empty Control means that the HUD offers nothing for the deed,
  // and a Key of 0 that it can only be done by touch.
  const char* Name;
  const char* Control;
  char Key = 0;
};

constexpr Deed FIRE{"fire", "BottomRight/Fire"};
constexpr Deed PICK_UP{"pick up", "BottomRight/PickUp", 'f'};
constexpr Deed RELOAD{"reload", "BottomRight/Reload", 'r'};
constexpr Deed PLANT{"plant", "BottomRight/Plant", 'f'};
// Plan draws an index into this table, so a new, removed or moved entry changes the lives that
// existing seeds stand for. PLANT is left out because only a life at the bomb may draw it.
constexpr Deed DEEDS[] = {FIRE,
                          RELOAD,
                          PICK_UP,
                          {"drop", ""},  // for which there is no control
                          {"aim", "BottomRight/Aim"},
                          {"other gun", "TopRight/Weapon", 'q'},
                          {"main gun", "TopRight/Weapon", '1'},
                          {"sidearm", "TopRight/Weapon", '2'},
                          {"knife", "TopRight/Knife", '3'},
                          {"stab", "BottomRight/KnifeAttack", 'v'},
                          {"first grenade", "BottomRight/ExplosiveGrenade", 'g'},
                          {"second grenade", "BottomRight/TacticalGrenade", 'h'},
                          {"heal", "BottomRight/Booster", 'x'},
                          {"first killstreak", "Killstreaks/Slots/Killstreak1", '4'},
                          {"second killstreak", "Killstreaks/Slots/Killstreak2", '5'},
                          {"jump", "BottomRight/Jump", ' '},
                          {"crouch", "BottomRight/Crouch", 'c'}};

// A life drawn from a seed. He has fired a little, and has just done something, when he does two things within a
// second. Frames count from the first of these.
struct Plan : test::Dice {
  // The first shots begin here, early enough for the deed before frame 0 to follow them: that one
  // begins at -150 at the earliest.
  static constexpr int BEGIN = -190;
  static constexpr int SECOND = 50;
  struct Step {
    Deed What;
    bool HasKey;
    // The finger or key goes down in frame From and up in frame Until, which is at least one frame
    // later.
    int From;
    int Until;
  };

  // The draws come in a fixed sequence, and some are made only under a condition, so one more
  // Chance or Any changes every later choice of the same seed. A seed also means different lives
  // at the bomb and away from it.
  Plan(int seed, bool isAtBomb) : Dice(seed), IsAtBomb(isAtBomb) {
    const int killstreak = Any(9);
    // The second killstreak lies 1 to 8 places after the first in a ring of nine, so the two
    // always differ. With 8 drawn first and 7 second, they are 9 and 1 + 16 % 9 = 8.
    Outfit = {.Weapons = {OneOf({41, 42, 42, 43, 61, 71, 73, 101, 171}), OneOf({31, 32})},
              .Grenades = {OneOf({10, 2}), OneOf({3, 4, 5, 6})},
              .Boosters = {OneOf({1, 2, 3})},
              .Killstreaks = {1 + killstreak, 1 + (killstreak + 1 + Any(8)) % 9}};
    ChangesByItself = Chance(0.5);
    StandsAtDrop = Chance(0.3);
    // From -75 to 49. At 50 frames a second a hang of 1.5 s lasts 75 frames, so the earliest ends
    // about when the two deeds begin, and the latest begins in the last frame in which the second
    // of them can.
    HangsAt = Any(125) - 75;
    // Cleared only after its draw, but before the first AnyDeed, which reads it.
    StandsAtDrop &= !IsAtBomb;
    Add(FIRE, BEGIN, 20);
    Add(Chance(0.4) ? RELOAD : AnyDeed(), -1 - Any(150), 40);
    Add(AnyDeed(), 0, 40);
    // Now and then he does the same thing twice, perhaps before the first finger is up.
    Add(Chance(0.15) ? Steps.back().What : AnyDeed(), Any(SECOND), 40);
    FiresByItself = Chance(0.5);
  }
  // Each chance applies only to what the ones before it have left. Away from bomb and drop, 15% go
  // to FIRE and the other 85% are spread over the 17 entries, 5% each; as FIRE is among them too,
  // it comes to 20%.
  Deed AnyDeed() {
    return IsAtBomb && Chance(0.4)       ? PLANT
           : Chance(0.15)                ? FIRE
           : StandsAtDrop && Chance(0.3) ? PICK_UP
                                         : DEEDS[Any(std::size(DEEDS))];
  }
  void Add(const Deed& deed, int from, int longest) {
    // Only fire and plant are worth holding for long; anything else is let go after 1 to 8 frames.
    // The pointers are compared, not the texts, so this recognises copies of FIRE and PLANT, but
    // not surely another Deed that spells out the same path.
    longest = deed.Control == FIRE.Control || deed.Control == PLANT.Control ? longest : 8;
    Steps.push_back({deed, deed.Key != 0 && Chance(0.5), from, from + 1 + Any(longest)});
  }
  std::string ToText() const {
    std::string text = Format("weapons {0} and {1}, killstreaks {2} and {3}{4}{5}{6}link hangs at {7}",
                              Outfit.Weapons[0], Outfit.Weapons[1], Outfit.Killstreaks[0], Outfit.Killstreaks[1],
                              ChangesByItself ? ", changes by itself" : "", StandsAtDrop ? ", at a drop" : "",
                              FiresByItself ? ", automatic fire, " : ", ", HangsAt);
    for (const Step& step : Steps) {
      text += Format("; {0}{1} {2} to {3}", step.What.Name, step.HasKey ? " (key)" : "", step.From, step.Until);
    }
    return text;
  }

  bool IsAtBomb;
  server::Outfit Outfit;
  bool ChangesByItself;
  bool StandsAtDrop;
  bool FiresByItself;
  int HangsAt;
  std::vector<Step> Steps;
};

enum class Work { None, Planting, Defusing };

struct Way {
  const char* Name;
  int Delay;   // ms, in each direction
  bool Hangs;  // for 1.5 s; then all comes at once
  int Seed;    // of the first life; among those that follow some have gone wrong once
  Work AtBomb = Work::None;
};

// Each test starts one battle in which he lives many lives over a link that can be slow or hang.
// Carry moves the traffic and Watch looks at his hands in every frame, beside the test itself. For
// each life BeginLife brings him into a known state, Live plays the plan, and Settle waits until
// client and server agree. PaidForNothing, HeldTogether and ProveHands then look for what
// agreement alone would not show.
class DeedsTest : public test::BattleGameTest, public testing::WithParamInterface<Way>, public engine::EventTarget {
 protected:
  static constexpr Vec3 NEARBY = HERE + Vec3(1.2f, 0, 0);
  // Far more than a life can cost him; BeginLife lowers it to 1 when he has to die.
  static constexpr int HEALTH = 30000;
  // Enough for three killstreaks at COST, and a plan has just three deeds besides the first shots,
  // so he never lacks the points for one.
  static constexpr int POINTS = 6;
  static constexpr int COST = 2;
  using Things = std::map<std::string, int>;

  // Nobody dies of what he does. Some magazines are small, killstreaks are short, and a plant or defusal is never done.
  DeedsTest()
      : BattleGameTest(
            {.Changes = {"modes/*/minutes=9000", "modes/team/team=0", "battle rules/killstreak time=9000000",
                         "battle rules/own damage=0", Format("battle rules/health={0}", HEALTH), "weapons/42/loaded=6",
                         "weapons/42/rounds=14", "weapons/43/loaded=5", "weapons/43/rounds=5", "weapons/32/loaded=4",
                         "weapons/32/rounds=9", Format("killstreaks/*/cost={0}", COST), "killstreaks/*/seconds=3",
                         "killstreaks/*/cooldown=1"},
             .Newcomer = {.Level = 20}}) {
    // Where he is to defuse, the enemy has to finish planting first, so only there is planting
    // short.
    for (const char* rule : {"warm-up=1", "choosing=1", "round end=1", "rounds=500", "round=9000", "fuse=9000",
                             "defusing=9000", GetParam().AtBomb == Work::Defusing ? "planting=1" : "planting=9000"}) {
      Server.Set(Format("battle rules/{0}", rule));
    }
    // What he asks for in vain.
    for (const char* line : {"invalid response", "Can't change weapon!", "limit has reached", "[FLWC."}) {
      Allow(line);
    }
    Launch();
    // The link needs the bare port of the server, which is what follows the last colon.
    const std::string address = Server.Address("battle");
    _way.emplace(std::stoi(address.substr(address.rfind(':') + 1)), 1);
    _way->Delay = GetParam().Delay;
    _host = engine::Object::Create("Way")->Add<GameGlobalRoutineHost>();
    // Entering a battle changes the scene. If the host went with the old one, Carry would stop and
    // nothing would get through any more.
    _host->Owner().KeepAcrossScenes();
    _host->StartRoutine(Carry());
    _host->StartRoutine(Watch());
    using namespace Vexil::Network::Config;
    // The client is told the port of the link instead of the server's, so all it says in battle
    // passes through _way. This has to be done before the battle is created or joined below.
    ServerConfigManager::Instance().SetBattleServerForTest(
        std::make_shared<ServerConfig>(1, "127.0.0.1", "127.0.0.1", 0, _way->Port(), ServerNetworkType::Battle, ""));
    // Who creates the room decides the sides: to plant, he must join a room that the enemy has
    // made.
    _enemy = GetParam().AtBomb == Work::Planting
                 ? &JoinBattleOfBomb()
                 : &CreateBattle(IsAtBomb() ? GameModeType::BOMB : GameModeType::TEAM_DEATHMATCH);
    OptionsManager::SetEnableAutoshot(false);
    Battle().KillstreakMngr()->OnKillstreakHasBeenActivatedEvent.Add(this, "", [this](const auto&) { ++_killstreaks; });
    // At the bomb both are spawned anew in BeginRound, for every round.
    if (!IsAtBomb()) {
      Spawn();
      Spawn(*_enemy, NEARBY);
    }
  }
  // Carry and Watch use members of this object, so their host has to go before the members do.
  ~DeedsTest() override {
    if (_host) {
      engine::DestroyNow(_host->Owner());
    }
  }

  engine::Routine Carry() {
    for (;; co_await engine::NextFrame()) {
      // While the link hangs nothing is pumped, in either direction. The first Pump afterwards
      // finds all that has gathered.
      if (engine::Time::Now() >= _hangsUntil) {
        _way->Pump();
      }
    }
  }

  static bool IsAtBomb() { return GetParam().AtBomb != Work::None; }
  // On the side that plants.
  test::Puppet& JoinBattleOfBomb() {
    test::Puppet& defender = AddPuppet();
    defender.CreateRoom(GameModeType::BOMB);
    // Only when the defender has an actor is there a room to join.
    Player.WaitUntil([&defender] { return defender.Actor != 0; }, "the room is there");
    JoinRoom();
    return defender;
  }

  // What he holds beside another thing, and in how many frames.
  engine::Routine Watch() {
    for (;; co_await engine::NextFrame()) {
      const auto player = engine::Object::FindFirst<FirstLookBattlePlayer>();
      if (!player) {
        // This still waits for the next frame, since the co_await stands in the head of the loop.
        continue;
      }
      std::vector<std::string> held = test::ThingsInHand(*player);
      // Work on the bomb should keep the trigger busy. If it doesn't, the free trigger counts as
      // one more thing in his hands, beside whatever he holds.
      if (IsAtBomb() && !player->IsDead() && !player->ShotController()->IsBusy() && IsAtWork()) {
        held.emplace_back("trigger, while he plants or defuses");
      }
      if (held.size() > 1) {
        ++_heldTogether[engine::Join(held, " and ")];
      }
    }
  }

  static bool IsAtWork() {
    // The cast throws in any other mode, so ask IsAtBomb first, as Watch does. The state belongs
    // to the bomb, whoever works on it; the enemy's planting before a defusal is a different state
    // and does not count.
    const BombState state = dynamic_cast<BombGameMode&>(*Battle().GameMode()).Bomb().State();
    return state == (GetParam().AtBomb == Work::Planting ? BombState::Deployment : BombState::Defusion);
  }

  server::Fighter& Fighter(int actor) {
    // Looks in the room with the highest key, the newest if keys grow. Keep Server.Hold() for as
    // long as the reference is used, as all callers here do.
    return *Server.TheRooms().Open(Server.TheRooms().All().rbegin()->first)->Find(actor);
  }

  // ---- a life
  void BeginLife(const Plan& plan) {
    if (!Me().IsDead()) {
      {
        // The hold ends with this block, because the server must be free to deal with the stab
        // that follows. With a health of 1 that stab is enough.
        const auto held = Server.Hold();
        Fighter(Me().ActorID()).Health = 1;
      }
      DieBy(*_enemy, WeaponType::ONE_HANDED_COLD_ARMS);
    }
    OptionsManager::SetAutoSwitchWeapon(plan.ChangesByItself);
    // The outfit changes while he is dead, so that he doesn't spawn with the one of the life
    // before.
    Server.Equip(plan.Outfit);
    RunSeconds(0.1f);
    if (IsAtBomb()) {
      BeginRound();
    } else {
      // The request may be refused at first, so it is repeated until it has been sent.
      Player.WaitUntil([] { return Battle().SendSpawnRequest(); }, "he may ask for his next life");
      Player.WaitUntil([] { return !Me().IsDead(); }, "he is alive");
      GoTo(HERE);
      LookAt(NEARBY + Vec3::Up());
    }
    // Drops remain from earlier lives, so a seed run alone may find none where the same seed in a
    // series finds one. He then stays where he is.
    if (const auto drops = Battle().DroppedWpnCtrl()->Drops(); plan.StandsAtDrop && !drops.empty()) {
      const Vec3 place = drops.back()->Owner().Position();
      GoTo({place.x - 0.9f, HERE.y, place.z});
      LookAt(place);
    }
    _enemy->Shoot(Me().ActorID(), WeaponType::ONE_HANDED_COLD_ARMS);  // so that he can heal
    {
      const auto held = Server.Hold();
      // The points are set on both sides, here and in the client below. Set on one side only, they
      // would show up in Differences for the whole life.
      Fighter(Me().ActorID()).Score.KillstreakPoints = POINTS;
      Fighter(_enemy->Actor).Health = HEALTH;
    }
    Me().BattleKillstreakCtrl()->SetKillstreakScores(POINTS);
    // Comes last, so that only killstreaks of this life are set against the points paid.
    _killstreaks = 0;
  }
  // He stands where he can plant or defuse, beside his enemy.
  void BeginRound() {
    const auto& mode = dynamic_cast<BombGameMode&>(*Battle().GameMode());
    const auto isOn = [&mode] { return mode.CurrentBombModeState() == BombModeState::BombPlacement; };
    // Without this wait the round still running would pass for the new one.
    Player.WaitUntil([&] { return !isOn(); }, "the last round is over");
    Player.WaitUntil(isOn, "a round begins", 20);
    const Vec3 site = mode.GetPoint(1)->Owner().Position() + Vec3(0, 0.05f, 0);
    Spawn(*_enemy, site + Vec3(1.2f, 0, 0));
    Spawn(site);
    LookAt(site + Vec3(1.2f, 1, 0));
    Player.WaitUntil([&mode] { return mode.Bomb().Captured(); }, "somebody has the bomb");
    if (GetParam().AtBomb == Work::Defusing) {
      // The enemy needs a moment on the site before he asks to plant. Afterwards he steps aside,
      // so that the place is free for the one who defuses.
      _enemy->StandAt(site);
      RunSeconds(0.3f);
      _enemy->Ask(BombEventType::DeploymentStart);
      Player.WaitUntil([&mode] { return mode.Bomb().State() == BombState::Activated; }, "it is planted");
      _enemy->StandAt(site + Vec3(1.2f, 0, 0), 270);
      RunSeconds(0.3f);
    }
  }
  void Live(const Plan& plan) {
    constexpr int REST = 10;
    OptionsManager::SetEnableAutoshot(plan.FiresByItself);
    // The last deed begins at frame 49 at the latest and ends by 89, while the loop runs to 99. If
    // it were shorter, a finger or key could stay down for good.
    for (int frame = Plan::BEGIN; frame < Plan::SECOND + 40 + REST; ++frame) {
      if (GetParam().Hangs && frame == plan.HangsAt) {
        _hangsUntil = engine::Time::Now() + 1.5f;
      }
      int finger = 0;
      for (const Plan::Step& step : plan.Steps) {
        // Each step has a finger of its own, numbered from 1, so deeds that overlap don't lift
        // each other's.
        ++finger;
        if (frame == step.From || frame == step.Until) {
          Do(finger, step, frame == step.From);
        }
      }
      Run();
    }
    // A hang that begins at frame 49 lasts until about frame 124, well after the loop.
    Player.WaitUntil([this] { return engine::Time::Now() >= _hangsUntil; }, "the link is back");
    OptionsManager::SetEnableAutoshot(false);
  }
  void Do(int finger, const Plan::Step& step, bool begins) {
    if (step.HasKey) {
      InputQueue::SetKey(engine::KeyOf(step.What.Key), begins);
    } else if (*step.What.Control != 0) {
      Touch(finger, step.What.Control, begins);
    } else if (begins) {
      Me().ShotController()->DropCurrentWeapon();
    }
  }
  // Nothing happens where no finger gets to.
  void Touch(int finger, const char* control, bool begins) {
    // A control that can't be found leaves no entry in _fingers, so the later release does nothing
    // either. Since the release takes the entry out, a second one is harmless, which Works relies
    // on.
    if (const auto pixel = begins ? client::Sight::Locate(control) : std::nullopt) {
      InputQueue::FingerDown(finger, _fingers[finger] = *pixel);
    } else if (!begins && _fingers.contains(finger)) {
      InputQueue::FingerUp(finger, _fingers.extract(finger).mapped());
    }
  }

  // ---- what he has
  static Things AsHeSees() {
    Things things = {{"in hand", InHand().SlotIndex()},
                     {"medkits", Me().BoosterController()->CurrentBooster()->LoadedAmmo()},
                     {"points", Me().BattleKillstreakCtrl()->KillstreakScores()}};
    for (const auto& weapon : Me().WeaponController()->Weapons()) {
      AddWeapon(things, weapon->SlotIndex(), weapon->WeaponID(), weapon->LoadedAmmo(), weapon->AmmoReserve());
    }
    for (const auto& [slot, grenade] : *Me().GrenadesCtrl()) {
      things[Format("grenades {0}", grenade->SlotIndex())] = grenade->LoadedGrenadesCount();
    }
    return things;
  }
  Things AsTheServerCounts() {
    // Held until the map is complete, so that all numbers are of one moment.
    const auto held = Server.Hold();
    const server::Fighter& me = Fighter(Me().ActorID());
    Things things = {
        {"in hand", me.Slot}, {"medkits", me.Carried.Booster->Left}, {"points", me.Score.KillstreakPoints}};
    for (const auto& [slot, weapon] : me.Carried.Weapons) {
      AddWeapon(things, slot, weapon.Id, weapon.Loaded, weapon.Reserve);
    }
    for (const auto& [slot, grenade] : me.Carried.Grenades) {
      things[Format("grenades {0}", slot)] = grenade.Left;
    }
    return things;
  }
  static void AddWeapon(Things& things, int slot, int id, int loaded, int reserve) {
    things[Format("weapon {0}", slot)] = id;
    things[Format("loaded {0}", slot)] = loaded;
    things[Format("reserve {0}", slot)] = reserve;
  }

  // ---- what is wrong; empty when nothing is
  static std::string ObstacleOfHands() {
    const auto& killstreaks = *Me().BattleKillstreakCtrl();
    const WeaponState state = InHand().CurrentState();
    if (!killstreaks.KillstreaksInLaunching().empty() || !killstreaks.GetActiveKillstreaks().empty()) {
      return "killstreak runs; ";
    }
    if (!Me().ShotController()->AreHandsFree()) {
      return "hands are busy; ";
    }
    if (state != WeaponState::ReadyToShooting && state != WeaponState::TargetReady) {
      return "weapon is " + NameOf(state) + "; ";
    }
    // A killstreak can be over and still count towards the limit, which would keep him from the
    // next one.
    for (const auto& [slot, killstreak] : killstreaks.KitKillstreaks()) {
      if (Battle().KillstreakMngr()->IsKillstreakCountLimitReached(engine::Ref(&Me()), killstreak)) {
        return "killstreak has ended and counts; ";
      }
    }
    // A gun with an empty magazine isn't ready, whatever its state says; a knife needs no rounds.
    return InHand().IsColdWeapon() || InHand().LoadedAmmo() > 0 ? "" : "gun is empty; ";
  }
  std::string Differences() {
    std::string text = ObstacleOfHands();
    Things counted = AsTheServerCounts();
    for (const auto& [name, seen] : AsHeSees()) {
      // Whatever matches by name is taken out, so the second loop is left with what only the
      // server has. A -1 in the text stands for a thing that one side lacks altogether.
      const auto found = counted.extract(name);
      if (!found || found.mapped() != seen) {
        text += Format("{0}: he {1}, server {2}; ", name, seen, found ? found.mapped() : -1);
      }
    }
    for (const auto& [name, count] : counted) {
      text += Format("{0}: he -1, server {1}; ", name, count);
    }
    return text;
  }
  // Until nothing has been wrong for a while: what is on its way may differ, and a killstreak takes its time.
  std::string Settle() {
    constexpr float LONGEST = 9;
    constexpr int QUIET = 30;
    std::string wrong;
    const float end = engine::Time::Now() + LONGEST;
    for (int quiet = 0; quiet < QUIET && engine::Time::Now() < end; Run()) {
      // A turret waits to be placed, and until then his hands would not come free. He looks at
      // another spot and taps, at most once in 20 frames.
      if (engine::Time::FrameCount() % 20 == 0 && AutoPlayer::CanTap("PlaceTurret")) {
        LookAt(HERE + Vec3(-4, 0.6f, 1));
        Player.Tap("PlaceTurret");
      }
      wrong = Differences();
      // The 30 frames must follow one another; a single difference starts the count again. When
      // time runs out, the result is what the last frame showed.
      quiet = wrong.empty() ? quiet + 1 : 0;
    }
    return wrong;
  }
  // Two medkits would have needed a cooldown in between.
  std::string PaidForNothing() const {
    std::string text;
    // With two killstreaks activated, 4 of the 6 points must be gone. More means that he paid for
    // one that never came, less that one came for free.
    const int points = POINTS - Me().BattleKillstreakCtrl()->KillstreakScores();
    if (points != COST * _killstreaks) {
      text += Format("points paid: {0} for {1} killstreaks; ", points, _killstreaks);
    }
    if (Me().BoosterController()->CurrentBooster()->LoadedAmmo() == 0) {
      text += "medkits paid: two at once; ";
    }
    return text;
  }
  std::string HeldTogether() {
    std::string text;
    // Empties the record for the next life. It reaches back to the last call, so what was seen
    // while the hands of the previous life were proved is reported with this one.
    for (const auto& [things, frames] : std::exchange(_heldTogether, {})) {
      text += Format("in his hands for {0} frames: {1}; ", frames, things);
    }
    return text;
  }
  // He fires, changes and heals.
  std::string ProveHands() {
    // Without a round left in any gun there is nothing he could fire.
    if (!Me().WeaponController()->HasWeaponWithAmmo(false)) {
      return {};
    }
    const auto changes = [this](const char* control) {
      // The slot is noted before the finger goes down and compared with the one in hand later.
      return Works(control, 0.1f, [slot = InHand().SlotIndex()] { return InHand().SlotIndex() != slot; });
    };
    if (InHand().IsColdWeapon() && !changes("TopRight/Weapon")) {
      return "he can't draw a gun; ";
    }
    const auto gun = Me().WeaponController()->CurrentWeapon();
    // Held for as long as Works has patience, so a gun that needs a while to fire still gets its
    // chance.
    if (!Works(FIRE.Control, 3, [&gun, rounds = gun->LoadedAmmo()] { return gun->LoadedAmmo() < rounds; })) {
      return "he can't fire; ";
    }
    if (!InHand().IsColdWeapon() && !changes("TopRight/Knife")) {
      return "he can't draw his knife; ";
    }
    const auto medkit = Me().BoosterController()->CurrentBooster();
    if (medkit->CanLaunch() && !Works("BottomRight/Booster", 0.1f, [&] { return medkit->IsInAction(); })) {
      return "he can't heal; ";
    }
    return {};
  }
  // Held for so long, the control brings it about.
  bool Works(const char* control, float seconds, const std::function<bool()>& holds) {
    constexpr float PATIENCE = 3;
    Touch(1, control, true);
    // Lets go after the given seconds but goes on watching, since the effect may come later than
    // the touch, above all over a slow link.
    for (const float begin = engine::Time::Now(); !holds() && engine::Time::Now() < begin + PATIENCE; Run()) {
      if (engine::Time::Now() > begin + seconds) {
        Touch(1, control, false);
      }
    }
    Touch(1, control, false);
    // Asked before the wait below, because an effect such as a running medkit may be over by the
    // time his hands are free.
    const bool works = holds();
    for (int frame = 0; frame < 500 && !ObstacleOfHands().empty(); ++frame) {
      Run();
    }
    return works;
  }

  std::optional<engine::BadNetwork> _way;
  // Live sets it and Carry obeys it; at 0 the link is open.
  float _hangsUntil = 0;
  engine::Ref<engine::Component> _host;
  test::Puppet* _enemy = nullptr;
  int _killstreaks = 0;
  std::map<std::string, int> _heldTogether;
  // Where each finger went down, for those that are still down.
  std::map<int, engine::Vec2> _fingers;
};

TEST_P(DeedsTest, LeaveHimWithWhatTheServerCountsAndFreeHands) {
  constexpr int FIRST_HALF = 250;  // rounds; then the sides change, and he could do none of this
  const int wanted = Setting("RUNS", 50);
  const int runs = IsAtBomb() ? std::min(wanted, FIRST_HALF) : wanted;
  const int first = Setting("SEED", GetParam().Seed);
  for (int seed = first; seed < first + runs; ++seed) {
    const Plan plan(seed, IsAtBomb());
    // The plan has dice of its own; this makes the engine's chance repeat with the seed as well.
    engine::Random::Seed(static_cast<std::uint64_t>(seed));
    BeginLife(plan);
    // If a life can't even begin in agreement, those after it would prove nothing, so the test
    // ends here. A fault found after a life is only noted, and the next seed follows.
    ASSERT_EQ(Settle(), "") << "Before seed " << seed;
    Live(plan);
    std::string wrong = Settle() + PaidForNothing() + HeldTogether();
    // Hands are proved only when all else is right, so that one fault isn't reported again as its
    // consequences.
    if (wrong.empty()) {
      wrong = ProveHands() + Settle();
    }
    EXPECT_EQ(wrong, "") << "Seed " << seed << ": " << plan.ToText();
  }
}

// The names become part of the test names, so they must be unique and made of letters, digits or
// underscores; a filter can pick a way by them.
INSTANTIATE_TEST_SUITE_P(Ways, DeedsTest,
                         testing::Values(Way{"Quick", 0, false, 750}, Way{"Slow", 100, false, 750},
                                         Way{"Hanging", 0, true, 539}, Way{"Planting", 0, false, 1, Work::Planting},
                                         Way{"SlowPlanting", 100, false, 1, Work::Planting},
                                         Way{"Defusing", 0, false, 1, Work::Defusing}),
                         [](const auto& info) { return info.param.Name; });

}  // namespace
