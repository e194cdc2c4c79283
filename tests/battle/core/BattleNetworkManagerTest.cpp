/*
 * Checks the bridge between the network listener and the battle in both directions. Events are
 * raised directly on the listener, and a battle that only keeps notes shows which of them get
 * through and in what order. Operations sent by the bridge travel over a real connection to a test
 * server, whose last request is then searched for keys. What passes depends on the state of the
 * game: much is held back or dropped until play has begun.
 */
#include "battle/core/BattleNetworkManager.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/core/BattleServerTimeManager.h"
#include "battle/core/modes/DeathmatchMode.h"
#include "battle/core/movement/Lagometer.h"
#include "battle/weapons/Shot.h"
#include "network/realtime/battle/BattleListener.h"
#include "network/realtime/battle/Keys.h"
#include "tests/engine/realtime/Harness.h"

namespace {

using engine::Parameters;
using engine::Table;
using testing::ElementsAre;
using testing::IsEmpty;
namespace Told = Vexil::Network::Nexar::Battle::Event;

// Only notes what it is told.
class NotingBattle : public BattleManager {
 public:
  // None of the collaborators are needed, but the mode and the local player are, since the bridge
  // and the tests reach for them.
  NotingBattle() : BattleManager(nullptr, nullptr, nullptr, nullptr) {
    _gameMode = std::make_shared<DeathmatchMode>(this, nullptr);
    _localPlayer = engine::Object::Create("Player")->Add<FirstLookBattlePlayer>();
    OnGameStateChangedEvent.Add(this, "", [this](GameStateType state) { Notes.emplace_back(NameOf(state)); });
  }
  void SetGameState(const GameStateData&) override {
    Notes.emplace_back("state");
    _gameMode->ProcessChangeGameState(GameStateType::Load, 0);
  }
  // Nothing is created for an enemy; the note alone shows that the bridge handed the player on.
  ThirdLookRef InitEnemy(int actorID, const PlayerData&) override {
    Notes.push_back("player " + std::to_string(actorID));
    return nullptr;
  }
  void OnBattleIsReadyToPlay() override { Notes.emplace_back("ready"); }
  void MovePlayer(const MoveEvent&) override { Notes.emplace_back("move"); }
  void HardSwitchWeapon(std::uint8_t slot, const InterruptedReload&) override {
    Notes.push_back("slot " + std::to_string(slot));
  }

  // SetIsDead cannot be called from here. A derived class may name it, though, and the pointer to
  // member it obtains that way works on any FirstLookBattlePlayer.
  void BringToLife() {
    struct Access : FirstLookBattlePlayer {
      static void Revive(FirstLookBattlePlayer& player) { (player.*&Access::SetIsDead)(false); }
    };
    Access::Revive(*_localPlayer);
  }

  std::vector<std::string> Notes;
};

class Bridge : public BattleNetworkManager {
 public:
  Bridge(std::shared_ptr<BattleListener> listener, std::shared_ptr<BattleManager> battle)
      : BattleNetworkManager(std::move(listener), nullptr, nullptr) {
    // Put in after the base class has been built, so the base constructor does not see a battle
    // yet.
    _battleMngr = std::move(battle);
  }
};

class BattleNetworkManagerTest : public engine::RealtimeTest {
 protected:
  // The connection comes first, then the bridge, then the server time, which reads its clock from
  // the bridge.
  BattleNetworkManagerTest() {
    StartServer();
    _link->Connect(Address(), "BATTTLE");
    // Connecting makes progress only while both sides are being run, which is what Pass does.
    while (!_link->IsPeerConnected()) {
      Pass(5);
    }
    _bridge = BattleNetworkManager::Create<Bridge>(_link, _battle);
    BattleServerTimeManager::Instance().StartWork(_bridge.get());
  }

  // Runs client and server in turn in slices of 5 milliseconds; other lengths are rounded up, so
  // 12 passes as 15.
  void Pass(int milliseconds) {
    for (int passed = 0; passed < milliseconds; passed += 5) {
      _link->Service();
      Step();
    }
  }
  // Which of these keys the last operation had.
  std::vector<int> SentOf(const std::vector<int>& keys) {
    // Gives the operation time to reach the server. At least one request must have arrived by
    // then, because the last one is read without a check. The result keeps the order of the keys
    // passed in.
    Pass(20);
    std::vector<int> found;
    std::ranges::copy_if(keys, std::back_inserter(found),
                         [this](int key) { return Guest->Requests.back().Parameters.Has(key); });
    return found;
  }
  // Raised on the listener itself, so the bridge hears it at once and no time has to pass.
  void TellState(GameStateType state) {
    const Table data{{TarskParameterKeys::GameState, static_cast<std::uint8_t>(state)},
                     {TarskParameterKeys::StartTime, 1}};
    _link->OnGameStateEvent(Told::GameStateEvent({{TarskEventKey::Data, data}}));
  }
  void TellPlayer(std::uint8_t actorID) {
    Told::PlayerDataReadyEvent player({});
    player.ActorNr = actorID;
    _link->OnPlayerDataReadyEvent(player);
  }
  std::vector<std::string> Notes() { return std::exchange(_battle->Notes, {}); }

  std::shared_ptr<BattleListener> _link = std::make_shared<BattleListener>(engine::ConnectionProtocol::Udp);
  std::shared_ptr<NotingBattle> _battle = std::make_shared<NotingBattle>();
  std::shared_ptr<Bridge> _bridge;
};

// Before the answer to the state request nothing reaches the battle, whatever the order of events.
TEST_F(BattleNetworkManagerTest, EarlyEventsWaitForTheStateAndTheRestForPlay) {
  TellPlayer(7);
  TellState(GameStateType::Load);
  TellState(GameStateType::Play);
  TellPlayer(4);
  _link->OnMoveEvent({});
  EXPECT_THAT(Notes(), IsEmpty());
  _link->OnGameStateRequestEvent({});
  _link->OnMoveEvent({});
  // The changes of state are handed on before the players, although player 7 was told first. Two
  // moves were raised, one before the answer and one after it, but only one is noted, and it
  // follows "ready".
  EXPECT_THAT(Notes(), ElementsAre("state", "Load", "Play", "player 7", "player 4", "ready", "move"));

  // A newer server's overtime.
  constexpr GameStateType OVERTIME{4};
  // A state without a name here causes no note and does not end play, so moves still get through.
  TellState(OVERTIME);
  _link->OnMoveEvent({});
  EXPECT_THAT(Notes(), ElementsAre("move"));
  _battle->GameMode()->InitializationData({{TarskParameterKeys::GameMode, std::uint8_t{1}},
                                           {TarskParameterKeys::GameState, static_cast<std::uint8_t>(OVERTIME)},
                                           {TarskParameterKeys::StartTime, 1}});
  EXPECT_TRUE(_battle->GameMode()->IsPlayState()) << "who joins in it plays, too";

  TellState(GameStateType::Load);
  // Back in Load, moves are dropped in both directions, while new players are still let in.
  _link->OnMoveEvent({});
  TellPlayer(9);
  EXPECT_THAT(Notes(), ElementsAre("Load", "player 9"));
  EXPECT_FALSE(_bridge->SendMove({}, 0, 0));

  _bridge->Clean();
  // Cleaning twice must do no harm. Afterwards events no longer reach the battle, the listener
  // holds no handler for shots, and sending reports failure.
  _bridge->Clean();
  TellPlayer(10);
  EXPECT_THAT(Notes(), IsEmpty());
  EXPECT_FALSE(_link->OnShotEvent.HasHandlers());
  EXPECT_FALSE(_bridge->SendLaunchKnife());
}

TEST_F(BattleNetworkManagerTest, AMoveCarriesTheLagOrThePingWhenItIsDue) {
  constexpr int LAG = 53, PING = 81, TIME = 16, BOT = 24;
  // Lets the given time pass, sends a move and tells which of the four keys it carried. Reading
  // the request takes another 20 milliseconds, which count towards the next interval.
  const auto move = [&](int after, std::optional<std::uint8_t> bot = {}) {
    Pass(after);
    EXPECT_TRUE(_bridge->SendMove({1, 2, 3}, 0, 0, bot));
    return SentOf({LAG, PING, TIME, BOT});
  };
  _battle->GameMode()->ProcessChangeGameState(GameStateType::Play, 0);
  // The meter is shared by the whole process, so reports from an earlier test would otherwise
  // count here.
  Lagometer::Restart();
  // After 1.5 seconds the ping is not due yet; after another second it is, and it travels together
  // with the time.
  EXPECT_THAT(move(1500), IsEmpty());
  EXPECT_THAT(move(1000), ElementsAre(PING, TIME));
  // A bot's move carries the bot's key and neither of the measurements.
  EXPECT_THAT(move(100, 9), ElementsAre(BOT));
  for (int i = 0; i < 200; ++i) {
    Lagometer::Report(100, 50);
  }
  EXPECT_THAT(move(3000), ElementsAre(PING, TIME));
  Lagometer::Report(100, 50);
  // Lag and ping do not share a move. The lag goes first, and the ping, which was also due,
  // follows in the next move only 100 milliseconds later.
  EXPECT_THAT(move(2500), ElementsAre(LAG));
  EXPECT_THAT(move(100), ElementsAre(PING, TIME));
}

TEST_F(BattleNetworkManagerTest, EveryEleventhShotTellsWhereTheShooterStands) {
  std::vector<int> telling;
  // 23 shots cover two full rounds of eleven and one more, which shows that the count starts
  // afresh after each position sent.
  for (int shot = 1; shot <= 23; ++shot) {
    _bridge->SendShot(Shot({}, engine::Vec3::Forward(), WeaponType::HAND_GUN));
    if (!SentOf({static_cast<int>(TarskTransformKeys::PPosition)}).empty()) {
      telling.push_back(shot);
    }
  }
  EXPECT_THAT(telling, ElementsAre(11, 22));
}

TEST_F(BattleNetworkManagerTest, ARefusedSwitchThatThePlayerNoLongerWaitsForLeavesHisHandsAlone) {
  // The mode is put into play and the player brought to life first, so that the refusal stays the
  // only difference between the two answers.
  _battle->GameMode()->ProcessChangeGameState(GameStateType::Play, 0);
  _battle->BringToLife();
  const auto answer = [this](std::int16_t code) {
    _link->OnSwitchWeaponResponse(Vexil::Network::Nexar::Battle::Operations::SwitchWeaponResponse(
        {152, code, {}, Parameters{{2, std::uint8_t{1}}}}));
  };
  // Any code but 0 is a refusal. The same answer with code 0 switches to the slot found under key
  // 2.
  answer(1);
  EXPECT_THAT(Notes(), IsEmpty());
  answer(0);
  EXPECT_THAT(Notes(), ElementsAre("slot 1"));
}

}  // namespace
