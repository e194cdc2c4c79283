/*
 * Gives tests a battle on a local server that they lead step by step. A Guest is a player on the
 * client's own BattleListener who files records by their type until a test takes them; BattleTest
 * owns the server, the guests and the battle clock. A step such as Spawn, Move or Shoot sends its
 * operation and then calls Settle, so the outcome lies in the guests' lists when it returns. Time
 * moves only in Pass. Gather and Meet chain the steps in the order that a battle needs: create or
 * join, load, spawn, move.
 */
#pragma once

#include <any>
#include <deque>
#include <thread>
#include <typeindex>

#include "data/config/GameModeType.h"
#include "network/realtime/battle/BattleListener.h"
#include "network/realtime/battle/CombatEvents.h"
#include "network/realtime/battle/Keys.h"
#include "network/realtime/battle/Responses.h"
#include "network/realtime/battle/ShotTarget.h"
#include "network/realtime/battle/StateEvents.h"
#include "server/LocalServer.h"
#include "tests/support/Support.h"

namespace test::battle {

using namespace Vexil::Network::Nexar::Battle;
using namespace Vexil::Network::Nexar::Battle::Event;
using namespace Vexil::Network::Nexar::Battle::Operations;
using engine::Parameters;
using engine::Table;
using engine::Vec3;
using GameLogic::Reward::RewardType;
using SpawnEvent = Vexil::Network::Nexar::Battle::Event::Battle::SpawnEvent;

template <class T>
std::uint8_t Byte(T value) {
  return static_cast<std::uint8_t>(value);
}

// What the client's link tells without a record of its own.
struct Left {
  // This and the next three need types of their own because Guest files records by type: as bare
  // numbers, those who left and those who launched a knife would share one list.
  int Actor;
};
struct Said {
  std::string Text;
};
struct ModeUpdate {
  Table Data;
};
struct KnifeLaunched {
  int Actor;
};

// A player on the client's own link, with all records that it has told and that no test has taken yet.
class Guest {
 public:
  // The handlers capture this, so a guest must not be moved or copied afterwards.
  Guest(server::LocalServer& server, const std::string& device) {
    const auto held = server.Hold();
    server::Player& player = *server.TheWorld().Register(device).Player;
    Id = player.Id;
    LogIn = Parameters{{241, Id}, {240, server.TheWorld().OpenSession(player)}, {235, 102}};
    BattleListener& l = Link;
    Keep(l.OnJoinRoomEvent, l.OnMakeSquadEvent, l.OnThrowGrenadeBattleUnitResponse, l.OnLaunchGrenadeBattleUnitResponse,
         l.OnActivateBoosterResponse, l.OnSwitchWeaponResponse, l.OnBattleUnitBlowResponse, l.OnReloadWeaponResponse,
         l.OnPickDroppedWeaponResponse, l.OnDropWeaponResponse, l.OnFinishKillstreakResponse,
         l.OnActivateKillstreakResponse, l.OnLaunchKillstreakResponse, l.OnGameStateEvent, l.OnGameStateRequestEvent,
         l.OnUpdateScoreEvent, l.OnResetPlayersScoresEvent, l.OnEquipmentChoosingEvent, l.OnEndRoundEvent,
         l.OnTeamSwappingEvent, l.OnDebugEvent, l.OnPlayerDataReadyEvent, l.OnSpawnEvent, l.OnMoveEvent,
         l.OnAnimationStateEvent, l.OnUpdatedPlayerHealthEvent, l.OnKillPlayerEvent, l.OnPassBotEvent, l.OnShotEvent,
         l.OnSpecialShotEvent, l.OnImpactEvent, l.OnSwitchWeaponEvent, l.OnReloadWeaponEvent, l.OnDropWeaponEvent,
         l.OnPickDroppedWeaponEvent, l.OnPickWeaponEvent, l.OnDroppedPickedWeaponsStateEvent, l.OnActivateBoosterEvent,
         l.OnLaunchKillstreakEvent, l.OnActivateKillstreakEvent, l.OnFinishKillstreakEvent,
         l.OnIncreaseKillstreakScoresByTimeEvent, l.OnGrenadeBattleUnitLaunchedEvent, l.OnBattleUnitAddedEvent,
         l.OnBattleUnitMovedEvent, l.OnBattleUnitMadeShotEvent, l.OnBattleUnitMadeBlowEvent,
         l.OnBattleUnitDestroyedEvent, l.OnBattleUnitRemovedEvent);
    // The event hands over the base type. The cast lets the whole record be stored instead of a
    // slice of it, and throws bad_cast if the mode isn't one with picked weapons.
    l.OnWarmupEvent.Add(&_ear, "",
                        [this](const WarmupEvent& e) { Put(dynamic_cast<const PickWeaponModeWarmupEvent&>(e)); });
    l.OnRoundEvent.Add(&_ear, "",
                       [this](const RoundEvent& e) { Put(dynamic_cast<const PickWeaponModeRoundEvent&>(e)); });
    l.OnJoinRoomFailedEvent.Add(&_ear, "", [this](ReturnCode code, const std::string&) { Put(code); });
    // Shares the list of ReturnCode with the failure to join, so a test must know which request it
    // made.
    l.OnMakeSquadFailedEvent.Add(&_ear, "", [this](ReturnCode code) { Put(code); });
    l.OnChangedRoomStateEvent.Add(&_ear, "", [this](RoomState state) { Put(state); });
    l.OnActorLeaveRoomEvent.Add(&_ear, "", [this](std::uint8_t actor) { Put(Left{actor}); });
    l.OnLaunchKnifeEvent.Add(&_ear, "", [this](std::uint8_t actor) { Put(KnifeLaunched{actor}); });
    l.OnUpdateGameModeEvent.Add(&_ear, "", [this](const Table& data) { Put(ModeUpdate{data}); });
    l.OnChatMessageEvent.Add(
        &_ear, "", [this](std::uint8_t, const std::string& text, std::uint8_t, std::uint8_t) { Put(Said{text}); });
    // Only counted, as Settle needs nothing but the sign that the server has come to its request.
    l.OnRefreshingUserKitsDoneEvent.Add(&_ear, "", [this] { ++Echoes; });
  }

  template <class Record>
  std::vector<Record> Take() {
    return std::exchange(Heard<Record>(), {});
  }
  // Throws when none has come.
  template <class Record>
  Record TakeLast() {
    // Older records of the kind are dropped along with the one returned.
    const std::vector<Record> all = Take<Record>();
    return all.empty() ? throw std::runtime_error(std::string("no ") + typeid(Record).name()) : all.back();
  }
  template <class Record>
  bool Has() {
    return !Heard<Record>().empty();
  }
  void Forget() { _heard.clear(); }

  int Id = 0;
  int Actor = 0;
  int Echoes = 0;
  Parameters LogIn;
  BattleListener Link{engine::ConnectionProtocol::Udp};

 private:
  template <class Record>
  std::vector<Record>& Heard() {
    // The first use of a type puts an empty list there, so asking for a kind that hasn't come is
    // no error. Key and list type both follow from Record, so the cast always fits.
    return std::any_cast<std::vector<Record>&>(_heard.try_emplace(typeid(Record), std::vector<Record>()).first->second);
  }
  template <class Record>
  void Put(const Record& record) {
    Heard<Record>().push_back(record);
  }
  // Adds one handler for each event given. The record types are deduced, so an event with a record
  // of its own needs only its name in the constructor's list.
  template <class... Record>
  void Keep(engine::Event<const Record&>&... event) {
    (event.Add(&_ear, "", [this](const Record& record) { Put(record); }), ...);
  }

  engine::EventTarget _ear;
  std::map<std::type_index, std::any> _heard;
};

// Battles whose clock stands still until a test lets time pass. Each step returns when all guests have heard its
// outcome.
class BattleTest : public test::EngineTest {
 protected:
  struct Wish {
    GameModeType Mode = GameModeType::TEAM_DEATHMATCH;
    std::int16_t Limit = 2000;
    std::int16_t Places = 10;
    std::uint8_t Bots = 0;
    const char* Map = "Port";

    Parameters Properties() const {
      return {{4, Limit}, {5, false}, {8, Byte(Mode)}, {9, Map}, {10, Places}, {2, Bots}};
    }
  };

  // Ann and Bob are already connected here, since members are initialised before this body runs.
  // The clock is replaced before any test can create a room.
  BattleTest() {
    const auto held = Server.Hold();
    Server.TheWorld().BattleClock = [this] { return _clock; };
  }

  template <class Test>
  bool Await(Test test) {
    // Waits for 15 seconds or more. All guests are updated, not just the one in question, because
    // Settle needs an echo from each.
    for (int i = 0; i < 30'000 && !test(); ++i) {
      for (Guest& guest : _guests) {
        guest.Link.Update();
      }
      std::this_thread::sleep_for(std::chrono::microseconds(500));
    }
    return test();
  }
  // The first echo follows all that a guest has sent, the second all that the others' operations have caused.
  void Settle() {
    for (int round = 0; round < 2; ++round) {
      for (Guest& guest : _guests) {
        // A guest who isn't connected, or whose request can't be sent, would wait for an echo in
        // vain, so he counts as done.
        guest.Echoes =
            guest.Link.IsPeerConnected() && guest.Link.OperationRequest(OperationCode::RefreshUserKits) ? 0 : 1;
      }
      ASSERT_TRUE(Await([this] { return std::ranges::all_of(_guests, &Guest::Echoes); }));
    }
  }
  void Pass(int milliseconds) {
    // What was sent earlier has to be handled at the old time, and the second Settle brings the
    // guests what the rooms did at the new one. The clock is moved under Hold because the server
    // reads it too. However long the span is, the rooms are updated once.
    Settle();
    {
      const auto held = Server.Hold();
      _clock += milliseconds;
      Server.TheRooms().Update();
    }
    Settle();
  }
  // Keeps 31 bits, so the result isn't negative: the clock starts at 0x7FFFF000, and 4096 ms later
  // this gives 0 and not 0x80000000.
  int Now() const { return static_cast<int>(_clock & 0x7FFFFFFF); }

  Guest& Connect(const std::string& name) {
    // A deque leaves its elements in place when one is added at the end, so the references to
    // earlier guests stay good.
    Guest& guest = _guests.emplace_back(Server, name);
    guest.Link.Connect(Server.Address("battle"), "BATTTLE", guest.LogIn);
    EXPECT_TRUE(Await([&] { return guest.Link.IsPeerConnected(); }));
    return guest;
  }
  // Throws when the guest was refused, since no JoinRoomResponse came then. RoomId is that of the
  // room entered last, and Join asks for this one.
  JoinRoomResponse Entered(Guest& guest) {
    Settle();
    const auto answer = guest.TakeLast<JoinRoomResponse>();
    guest.Actor = answer.ActorNr;
    RoomId = answer.CurrentGameProperties->Get<int>(ParameterKey::GameId);
    return answer;
  }
  JoinRoomResponse Create(Guest& guest, const Wish& wish) {
    guest.Link.SendCreateRoom("", "", wish.Properties());
    return Entered(guest);
  }
  JoinRoomResponse Join(Guest& guest) {
    guest.Link.SendJoinRoom("", 1, "", RoomId);
    return Entered(guest);
  }
  GameStateRequestEvent Load(Guest& guest) {
    guest.Link.SendGameState();
    Settle();
    return guest.TakeLast<GameStateRequestEvent>();
  }
  // A refused spawn returns data too, with ErrorData set, so the caller has to look at it. Key 254
  // is sent only when a bot is given.
  DataContract::SpawnDataDataContract Spawn(Guest& guest, BattleListener::Bot bot = {}) {
    Parameters wish{{99, Byte(1)}, {98, Byte(1)}};
    wish.SetIfGiven(254, bot);
    guest.Link.OperationRequest(OperationCode::Spawn, wish);
    Settle();
    return *guest.TakeLast<SpawnEvent>().Data;
  }
  void Move(Guest& guest, const Vec3& place) {
    guest.Link.SendMove({{11, place}, {12, 0}, {27, Now()}}, true);
    Settle();
  }
  // Ann is Swat and Bob Terror; both are in a battle that has begun.
  void Gather(const Wish& wish) {
    Create(Ann, wish);
    Join(Bob);
    Load(Ann);
    Load(Bob);
  }
  // And alive, five metres apart.
  void Meet(const Wish& wish) {
    Gather(wish);
    Revive(Ann, {0, 0, -25});
    Revive(Bob, {5, 0, -25});
    // Drops what was heard on the way here, so a test finds only the records that it causes
    // itself.
    Ann.Forget();
    Bob.Forget();
  }
  void Revive(Guest& guest, const Vec3& place) {
    EXPECT_FALSE(Spawn(guest).ErrorData);
    // The spawn request names no position, so the guest moves to the wanted one afterwards.
    Move(guest, place);
  }
  void Shoot(Guest& shooter, const ShotTarget& hit, WeaponType type = WeaponType::MACHINE_GUN, int times = 1) {
    // All shots of one call carry the same time, as the clock stands still. A shot gun sends eight
    // hits with each shot, other weapons one.
    for (int i = 0; i < times; ++i) {
      shooter.Link.SendShot({{11, Vec3(1, 2, 3)},
                             {27, Now()},
                             {12, 0x7F7FFE},
                             {91, Byte(type)},
                             {86, std::vector(type == WeaponType::SHOT_GUN ? 8 : 1, hit)}});
    }
    Settle();
  }
  static ShotTarget At(const Guest& target, PlayerHitZone zone = PlayerHitZone::BASE) {
    return {target.Actor, ShotTargetType::PLAYER, Byte(zone)};
  }
  KillPlayerEvent Kill(Guest& killer, const Guest& victim, WeaponType type = WeaponType::MACHINE_GUN,
                       PlayerHitZone zone = PlayerHitZone::BASE) {
    // A kill left over from before would end the loop without a shot. If twenty shots don't kill,
    // TakeLast throws.
    killer.Take<KillPlayerEvent>();
    for (int i = 0; i < 20 && !killer.Has<KillPlayerEvent>(); ++i) {
      Shoot(killer, At(victim, zone), type);
    }
    return killer.TakeLast<KillPlayerEvent>();
  }
  server::Json Account(const Guest& guest, const std::string& part) {
    const auto held = Server.Hold();
    // Returned by value, so the caller has a copy that doesn't change when the server goes on.
    return (*Server.TheWorld().Find(guest.Id))[part];
  }

 private:
  // Declared before Server, whose clock function reads it, so that it is still there while the
  // server shuts down.
  std::uint32_t _clock = 0x7FFFF000;  // soon its 31 bits begin anew

 protected:
  // Without the change, a shield after spawning couldn't run out between Meet and the first shot,
  // as no time passes by itself.
  server::LocalServer Server{{.Changes = {"battle rules/spawn shield=0", "battle rules/critical hit=1"}}};

 private:
  // Stands after Server and before Ann and Bob: guests need the server to connect and go before it
  // does, and the two references need the deque.
  std::deque<Guest> _guests;

 protected:
  Guest& Ann = Connect("Ann");
  Guest& Bob = Connect("Bob");
  int RoomId = 0;
};

inline std::vector<RewardType> RewardsOf(const std::optional<engine::Bytes>& codes) {
  std::vector<RewardType> rewards;
  // When there are no codes, value throws, so a test that expects rewards fails rather than sees
  // an empty list.
  for (const std::uint8_t code : codes.value()) {
    rewards.push_back(static_cast<RewardType>(code));
  }
  return rewards;
}

}  // namespace test::battle
