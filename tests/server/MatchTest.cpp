/*
 * Plays whole battles on a local server through the client's own battle link and checks what the
 * players hear. Ann and Bob, the fixture's two guests, each hold a BattleListener whose events
 * fill one slot per kind of record, and Next takes a record out of its slot. Await updates both
 * listeners while it waits, so a test sends something and then waits for the record that must
 * follow. The order is to connect, create or join a room, ask for its state and spawn; Meet does
 * all of this at once. Where a test looks into the server's rooms or players, it does so under
 * Hold.
 */
#include "server/Match.h"

#include <thread>

#include "battle/units/ShotTarget.h"
#include "boot/Auth.h"
#include "data/config/GameModeType.h"
#include "network/realtime/GMListener.h"
#include "network/realtime/battle/BattleListener.h"
#include "network/realtime/battle/CombatEvents.h"
#include "network/realtime/battle/Keys.h"
#include "network/realtime/battle/Responses.h"
#include "network/realtime/battle/StateEvents.h"
#include "server/LocalServer.h"
#include "tests/support/Support.h"

namespace {

using namespace Vexil::Network::Nexar::Battle;
using engine::Parameters;
using engine::Table;
using engine::Vec3;

constexpr int BADGER = 41;  // the machine gun that everybody begins with

// The client's own link, with the last record of each kind that it told.
class Guest {
 public:
  // Registers the device at the server directly, so LogIn carries an id and a session that the
  // server knows. The handlers refer to the slots of this very object, so a guest must stay where
  // it was made.
  explicit Guest(server::LocalServer& server, const std::string& device) {
    const auto held = server.Hold();
    server::Player& player = *server.TheWorld().Register(device).Player;
    Id = player.Id;
    LogIn = Parameters{{241, Id}, {240, server.TheWorld().OpenSession(player)}, {235, 102}};
    Keep(Listener.OnJoinRoomEvent, Room);
    Keep(Listener.OnGameStateRequestEvent, State);
    Keep(Listener.OnPlayerDataReadyEvent, Newcomer);
    Keep(Listener.OnSpawnEvent, Spawned);
    Keep(Listener.OnMoveEvent, Moved);
    Keep(Listener.OnAnimationStateEvent, Animated);
    Keep(Listener.OnShotEvent, Shot);
    Keep(Listener.OnUpdatedPlayerHealthEvent, Health);
    Keep(Listener.OnKillPlayerEvent, Killed);
    Keep(Listener.OnUpdateScoreEvent, Score);
    Keep(Listener.OnGameStateEvent, Change);
    Keep(Listener.OnSwitchWeaponResponse, Switch);
    Keep(Listener.OnSwitchWeaponEvent, OthersSwitch);
    Keep(Listener.OnReloadWeaponResponse, Reload);
    Listener.OnJoinRoomFailedEvent.Add(&_ear, "", [this](ReturnCode code, const std::string&) { Refusal = code; });
    Listener.OnActorLeaveRoomEvent.Add(&_ear, "", [this](std::uint8_t actor) { Left = actor; });
    Listener.OnChatMessageEvent.Add(
        &_ear, "", [this](std::uint8_t, const std::string& text, std::uint8_t, std::uint8_t) { Heard = text; });
  }

  int Id = 0;
  Parameters LogIn;
  BattleListener Listener{engine::ConnectionProtocol::Udp};
  std::optional<Operations::JoinRoomResponse> Room;
  std::optional<ReturnCode> Refusal;
  std::optional<Event::GameStateRequestEvent> State;
  std::optional<Event::PlayerDataReadyEvent> Newcomer;
  std::optional<Event::Battle::SpawnEvent> Spawned;
  std::optional<Event::MoveEvent> Moved;
  std::optional<Event::AnimationStateEvent> Animated;
  std::optional<Event::ShotEvent> Shot;
  std::optional<Event::UpdatePlayerHealthEvent> Health;
  std::optional<Event::KillPlayerEvent> Killed;
  std::optional<Event::UpdateScoreEvent> Score;
  std::optional<Event::GameStateEvent> Change;
  std::optional<Operations::SwitchWeaponResponse> Switch;
  std::optional<Event::SwitchWeaponEvent> OthersSwitch;
  std::optional<Operations::ReloadWeaponResponse> Reload;
  std::optional<std::uint8_t> Left;
  std::optional<std::string> Heard;

 private:
  // A new record replaces the one in the slot, so when two of a kind come before a test looks,
  // only the later is left.
  template <class Record>
  void Keep(engine::Event<const Record&>& event, std::optional<Record>& place) {
    event.Add(&_ear, "", [&place](const Record& record) { place.emplace(record); });
  }
  engine::EventTarget _ear;
};

class MatchTest : public test::EngineTest {
 protected:
  // Gives up after 5000 rounds, which is five seconds or more as each sleeps for at least a
  // millisecond. The test is called once more at the end, so it must bear repeated calls.
  template <class Test>
  bool Await(Test test) {
    for (int i = 0; i < 5000 && !test(); ++i) {
      Ann.Listener.Update();
      Bob.Listener.Update();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return test();
  }
  // The next record of a kind.
  template <class Record>
  Record Next(std::optional<Record>& place) {
    // A record that already lies in the slot is returned at once. Whoever waits for the outcome of
    // a new step must therefore have taken the earlier record of that kind.
    if (!Await([&] { return place.has_value(); })) {
      throw std::runtime_error("nothing came");
    }
    return *std::exchange(place, std::nullopt);
  }
  void Connect(Guest& guest) {
    guest.Listener.Connect(_server.Address("battle"), "BATTTLE", guest.LogIn);
    ASSERT_TRUE(Await([&] { return guest.Listener.IsPeerConnected(); }));
  }
  // The integer types belong to the request: key 4 is read back as a 16-bit number. Key 230 is 0
  // here; the answer carries the room's number under the same key, and that is what others join
  // by.
  static Parameters Properties(GameModeType mode, std::int16_t fragLimit, const char* map = "Port") {
    return {{4, fragLimit},
            {5, false},
            {13, std::int16_t{1}},
            {8, static_cast<std::uint8_t>(mode)},
            {9, map},
            {10, std::int16_t{2}},
            {2, std::uint8_t{0}},
            {230, 0}};
  }
  void Spawn(Guest& guest) {
    guest.Listener.OperationRequest(OperationCode::Spawn, {{99, std::uint8_t{1}}, {98, std::uint8_t{1}}});
  }
  // Both are in a battle, alive.
  void Meet(GameModeType mode, std::int16_t fragLimit) {
    // Ann creates and Bob joins, so their actor numbers are 1 and 2, on which KillBob and the
    // tests rely.
    Connect(Ann);
    Connect(Bob);
    Ann.Listener.SendCreateRoom("", "", Properties(mode, fragLimit));
    const auto room = Next(Ann.Room);
    Ann.Listener.SendGameState();
    Next(Ann.State);
    Bob.Listener.SendJoinRoom("", 1, "", room.CurrentGameProperties->Get<int>(std::uint8_t{230}));
    Next(Bob.Room);
    Bob.Listener.SendGameState();
    Next(Bob.State);
    // Both hear of each spawn, so both slots are emptied after each one. Otherwise the second
    // round could take the record of the first, and a test would later find a stale one.
    for (Guest* guest : {&Ann, &Bob}) {
      Spawn(*guest);
      Next(Ann.Spawned);
      Next(Bob.Spawned);
    }
  }
  // The target is an actor number, not an account id.
  void Shoot(Guest& shooter, int target, PlayerHitZone zone) {
    const ShotTarget hit(target, ShotTargetType::PLAYER, static_cast<std::uint8_t>(zone));
    shooter.Listener.SendShot({{11, Vec3(1, 2, 3)},
                               {27, shooter.Listener.GetServerTimestamp()},
                               {12, 0x7F7FFE},
                               {91, std::uint8_t{4}},
                               {86, std::vector<ShotTarget>{hit}}});
  }
  // Bob must be actor 2 and alive. Both of Ann's slots are emptied in each round, so every shot
  // waits for its own outcome. When no more records come, Next throws and so ends the loop.
  void KillBob() {
    while (true) {
      Shoot(Ann, 2, PlayerHitZone::HEAD);
      Next(Ann.Shot);
      if (Next(Ann.Health).Health == 0) {
        return;
      }
    }
  }

  // Declared before the guests, because their constructors use it and they must be gone before it
  // is.
  server::LocalServer _server;
  Guest Ann{_server, "Ann"};
  Guest Bob{_server, "Bob"};
};

// Follows one room through its life: Ann alone in it, Bob joining while the battle runs, then both
// leaving.
TEST_F(MatchTest, WhoComesLaterFindsTheBattleAsItIs) {
  Connect(Ann);
  Connect(Bob);
  Ann.Listener.SendCreateRoom("", "", Properties(GameModeType::TEAM_DEATHMATCH, 25));
  const auto room = Next(Ann.Room);
  EXPECT_EQ(room.ActorNr, 1);
  EXPECT_EQ(room.RoomState, RoomState::Play);
  // Refers to what room holds, so room has to live until the id is read from here further down.
  const Table& properties = *room.CurrentGameProperties;
  EXPECT_EQ(properties.Get<std::int16_t>(std::uint8_t{4}), 25);
  EXPECT_EQ(properties.Get<std::string>(std::uint8_t{9}), "Port");

  Ann.Listener.SendGameState();
  const auto alone = Next(Ann.State);
  EXPECT_EQ(alone.ActorID, 1);
  EXPECT_EQ(alone.ActorData.AuthID, Ann.Id);
  EXPECT_EQ(alone.ActorData.ActorInfo->MotorSettingDC.Speed, 4.1f);
  EXPECT_EQ(alone.ActorData.ActorInfo->CurrentKit.Weapons->At(0).Get<int>(TarskWeaponKeys::WeaponID), BADGER);
  EXPECT_EQ(alone.ActorData.ActorInfo->ShotForce->GetShotForce(WeaponType::SHOT_GUN, false), 3);
  EXPECT_EQ(alone.JoinRoomActors->Count(), 0);
  EXPECT_EQ(alone.GameModeData->Get<std::uint8_t>(TarskParameterKeys::GameMode), 2);
  Spawn(Ann);
  const auto born = Next(Ann.Spawned);
  EXPECT_EQ(born.ActorNr, 1);
  EXPECT_FALSE(born.Data->ErrorData);
  EXPECT_EQ(born.Data->Health, 100);
  // Somebody alive can't spawn again. The answer is a spawn record all the same, but with
  // ErrorData set.
  Spawn(Ann);
  EXPECT_TRUE(Next(Ann.Spawned).Data->ErrorData) << "once is enough";

  const int id = properties.Get<int>(std::uint8_t{230});
  Bob.Listener.SendJoinRoom("", 1, "", id);
  EXPECT_EQ(Next(Bob.Room).ActorNr, 2);
  const auto newcomer = Next(Ann.Newcomer);
  EXPECT_EQ(newcomer.ActorNr, 2);
  EXPECT_EQ(newcomer.AuthID, Bob.Id);
  EXPECT_NE(newcomer.ActorInfo->Team, alone.ActorData.ActorInfo->Team);

  Bob.Listener.SendGameState();
  const auto state = Next(Bob.State);
  EXPECT_EQ(state.ActorID, 2);
  // Actors are listed by actor number and without the one who asks: Ann's list was empty while she
  // was alone, and Bob's holds her under 1.
  const DataContract::PlayerDataDataContract other(state.JoinRoomActors->Get<Table>(1));
  EXPECT_EQ(other.AuthID, Ann.Id);
  const Table& scores = *state.PlayerScores.PlayerScores;
  // Bob hasn't spawned yet, so his entry lacks IsAlive. Ann's has it and carries her spawn data
  // besides, which is why the same table can be read as a SpawnDataDataContract.
  EXPECT_FALSE(scores.Get<Table>(2).Has(TarskGameKeys::IsAlive));
  ASSERT_TRUE(scores.Get<Table>(1).Has(TarskGameKeys::IsAlive));
  const DataContract::SpawnDataDataContract alive(scores.Get<Table>(1));
  EXPECT_EQ(alive.Health, 100);
  // Ann hasn't moved since she spawned, so Bob must get the transform that she was born with.
  EXPECT_EQ(*alive.Transform, *born.Data->Transform);

  Bob.Listener.Disconnect();
  EXPECT_EQ(Next(Ann.Left), 2);
  Ann.Listener.SendLeaveRoom();
  // The room goes when its last player leaves, but some time after the request, hence the wait.
  // Hold is taken anew in each round and let go before the sleep, so the server can work in
  // between.
  EXPECT_TRUE(Await([&] {
    const auto held = _server.Hold();
    return _server.TheRooms().All().empty();
  }));
}

// A refusal leaves the link usable: Ann is refused three times on one connection and then still
// gets into a room.
TEST_F(MatchTest, RoomsRefuseWhatTheyCantPlay) {
  Connect(Ann);
  Connect(Bob);
  Ann.Listener.SendCreateRoom("", "", Properties(GameModeType::BOMB, 25));
  EXPECT_EQ(Next(Ann.Refusal), ReturnCode::CannotCreateRoom);
  Ann.Listener.SendCreateRoom("", "", Properties(GameModeType::DEATHMATCH, 25, "Moon"));
  EXPECT_EQ(Next(Ann.Refusal), ReturnCode::MapNotAllowed);
  Ann.Listener.SendJoinRoom("", 1, "", 77);
  EXPECT_EQ(Next(Ann.Refusal), ReturnCode::RoomNotFound);
  int id = 0;
  {
    // The refused requests must have left no room behind. The room for one player is added
    // directly, since Properties asks for two places. The block ends the Hold before Ann's request
    // needs the server.
    const auto held = _server.Hold();
    EXPECT_TRUE(_server.TheRooms().All().empty());
    id = _server.TheRooms().Add({.Map = "Port", .MaxUsers = 1});
  }
  Ann.Listener.SendJoinRoom("", 1, "", id);
  Next(Ann.Room);
  Bob.Listener.SendJoinRoom("", 1, "", id);
  EXPECT_EQ(Next(Bob.Refusal), ReturnCode::MaxPlayers);
}

TEST_F(MatchTest, PlayersSeeWhatTheOthersDo) {
  Meet(GameModeType::DEATHMATCH, 25);
  const int now = Ann.Listener.GetServerTimestamp();
  // The rotation is packed into one number: 90 << 9 is 46080, which Bob's record unpacks to 90
  // about the second axis and 0 about the others.
  Ann.Listener.SendMove({{11, Vec3(1, 0, 5)}, {12, 90 << 9}, {27, now}, {81, std::int16_t{40}}}, true);
  const auto move = Next(Bob.Moved);
  EXPECT_EQ(move.ActorNr, 1);
  EXPECT_EQ(move.Position, Vec3(1, 0, 5));
  EXPECT_EQ(move.Rotation, Vec3(0, 90, 0));
  EXPECT_EQ(move.Timestamp, now);
  EXPECT_EQ(move.Ping, 40);
  Ann.Listener.SendAnimationState(3, now);
  EXPECT_EQ(Next(Bob.Animated).State, 3);
  Ann.Listener.SendChatMessage("Hello", 0, 0);
  EXPECT_EQ(Next(Bob.Heard), "Hello");

  // The one who switches gets a response that says when it will be done; the others get an event
  // that names the slot.
  Ann.Listener.SendSwitchWeapon(1, now);
  EXPECT_GE(*Next(Ann.Switch).WhenSwitchingWillFinish, now);
  EXPECT_EQ(Next(Bob.OthersSwitch).WpnSlotIndexToSelect, 1);

  // No actor has the number 0, so nobody is hurt, but a round is gone and the reload has something
  // to fill up. Waiting for the shot's echo makes sure that the server has handled it before the
  // reload is asked for.
  Shoot(Ann, 0, PlayerHitZone::BASE);
  Next(Ann.Shot);
  Ann.Listener.SendReloadWeapon(BADGER, now);
  const auto reload = Next(Ann.Reload);
  EXPECT_EQ(reload.LoadedAmmo, 30);
  EXPECT_EQ(reload.ReservedAmmo, 89);
}

TEST_F(MatchTest, ShotsHurtAndTheLimitEndsTheBattle) {
  // Ann is on the game-logic server too.
  Auth::SetSession(Ann.Id, "");
  Vexil::Network::Nexar::GMListener gameLogic(engine::ConnectionProtocol::Udp);
  std::optional<Table> saved;
  // The payload is copied, because the test reads it long after the event is over.
  gameLogic.OnSave.Add(&gameLogic, "", [&](const Table& payload) { saved = payload; });
  gameLogic.Connect(_server.Address("gm"), "GM", Ann.LogIn);
  // Await updates only the two guests, so this third link has to be serviced by the condition
  // itself.
  const auto isThere = [&] {
    gameLogic.Service();
    return gameLogic.IsPeerConnected();
  };
  ASSERT_TRUE(Await(isThere));

  Meet(GameModeType::TEAM_DEATHMATCH, 2);
  Shoot(Ann, 2, PlayerHitZone::BASE);
  const auto shot = Next(Bob.Shot);
  EXPECT_EQ(shot.ActorNr, 1);
  ASSERT_EQ(shot.Targets->size(), 1);
  const ShotTarget& hit = shot.Targets->front();
  EXPECT_EQ(hit.TargetID, 2);
  // The damage is split between health and energy. Both parts together make 24, but only the
  // health part is taken from the 100 below.
  EXPECT_EQ(hit.HealthDamage + hit.EnergyDamage, 24) << "what the gun does";
  const auto health = Next(Bob.Health);
  EXPECT_EQ(health.ActorNr, 2);
  EXPECT_EQ(health.Health, 100 - hit.HealthDamage);
  // Ann hears the same two records. If they weren't taken here, KillBob would mistake them for the
  // outcome of its own first shot.
  Next(Ann.Shot);
  Next(Ann.Health);

  KillBob();
  const auto kill = Next(Bob.Killed);
  EXPECT_EQ(kill.ActorNr, 1);
  EXPECT_EQ(kill.TargetID, 2);
  EXPECT_EQ(kill.KillerDamageSourceDataBaseID, BADGER);
  const auto score = Next(Bob.Score);
  EXPECT_EQ(score.PlayerScores->Get<Table>(1).Get<int>(TarskGameKeys::ScoreKill), 1);
  EXPECT_EQ(score.TeamScores->Get<Table>(std::uint8_t{1}).Get<int>(TarskGameKeys::ScorePoint), 1);

  // Bob has to be alive again for the second kill, which brings Ann's team to the limit of 2.
  Spawn(Bob);
  Next(Ann.Spawned);
  KillBob();
  const auto end = Next(Bob.Change);
  EXPECT_EQ(end.GameState, 2);
  // The final results go by account id, unlike the running scores above, which go by actor number.
  const DataContract::PlayersScoresDataContract results(end.PlayerScores);
  EXPECT_EQ(results.Scores.at(Ann.Id).Kill, 2);
  EXPECT_EQ(results.Scores.at(Bob.Id).Death, 2);
  EXPECT_EQ(DataContract::TeamScoresDataContract(end.TeamScores).Scores.at(1), 2);

  ASSERT_TRUE(Await([&] {
    gameLogic.Service();
    return saved.has_value();
  }));
  // That is 80 + 120 = 200. The news on the game-logic link and the stored account must agree on
  // it; the account is new, so all its experience comes from this battle.
  constexpr int EXPERIENCE = 2 * 40 + 120;
  const Table& news = saved->Get<Table>(std::uint8_t{52});
  EXPECT_EQ(news.Get<Parameters>(std::uint8_t{1}).Get<int>(3), EXPERIENCE);
  const auto held = _server.Hold();
  EXPECT_EQ((*_server.TheWorld().Find(Ann.Id))["experience"], EXPERIENCE);
  // The end of the battle removes the room although nobody has left it.
  EXPECT_TRUE(_server.TheRooms().All().empty());
}

TEST_F(MatchTest, TimeEndsTheBattleToo) {
  Meet(GameModeType::DEATHMATCH, 25);
  int start = 0;
  {
    const auto held = _server.Hold();
    start = _server.TheRooms().All().begin()->second.StartTime;
  }
  constexpr int LIMIT = 5 * 60'000;
  // The limit is 300,000 ms. At 298,000 ms after the start the battle must still go on, and at
  // exactly 300,000 it must end.
  _server.SetBattleTime(start + LIMIT - 2'000);
  // Ann hears her own line, which shows that the server has gone on working since the clock was
  // set. Only after that does a missing Change mean anything.
  Ann.Listener.SendChatMessage("Still there?", 0, 0);
  Next(Ann.Heard);
  EXPECT_FALSE(Ann.Change);
  _server.SetBattleTime(start + LIMIT);
  EXPECT_EQ(Next(Ann.Change).GameState, 2);
}

}  // namespace
