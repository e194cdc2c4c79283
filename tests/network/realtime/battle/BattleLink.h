/*
 * Lets the tests of the battle messages talk to a BattleListener, either over a real UDP link or
 * by handing it messages directly. The fixture subscribes to the listener's events and writes each
 * one down as a line of text. For the link it owns a host whose session keeps the client's
 * requests and can send events and answers. Both ends live in one thread, so nothing moves unless
 * Await runs them. Connect empties the record before a test begins.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/realtime/ServerHost.h"
#include "engine/text/Format.h"
#include "network/realtime/battle/BattleListener.h"
#include "network/realtime/battle/CombatEvents.h"
#include "network/realtime/battle/Responses.h"
#include "network/realtime/battle/StateEvents.h"
#include "tests/support/Support.h"

// Numbers of an exact type.
constexpr std::uint8_t operator""_b(unsigned long long value) {
  return static_cast<std::uint8_t>(value);
}
constexpr std::int16_t operator""_s(unsigned long long value) {
  return static_cast<std::int16_t>(value);
}

namespace engine {
// The test library finds this through the namespace of its argument, so it has to stand in engine.
// It makes failed comparisons readable.
inline void PrintTo(const Parameters& parameters, std::ostream* out) {
  *out << parameters.ToText();
}
}  // namespace engine

// Keeps what one client asks.
class BattleSession : public engine::Session {
 public:
  void OnOperation(const engine::OperationRequest& request) override { Requests.push_back(request); }

  std::vector<engine::OperationRequest> Requests;
};

// A listener that hears all its events, and a server in the same thread.
class BattleLinkTest : public test::EngineTest {
 protected:
  BattleLinkTest() {
// Passes the event together with its own name as text, so the two can't drift apart. An event that
// is not listed here goes unrecorded.
#define HEAR(Name) Hear(Listener.Name, #Name)
    HEAR(OnConnectedEvent), HEAR(OnConnectionErrorEvent), HEAR(OnDisconnectedEvent);
    HEAR(OnJoinLobbyEvent), HEAR(OnJoinLobbyFailedEvent), HEAR(OnJoinRoomEvent), HEAR(OnJoinRoomFailedEvent);
    HEAR(OnLeftRoomEvent), HEAR(OnMakeSquadEvent), HEAR(OnMakeSquadFailedEvent);
    HEAR(OnOperationResponseServerConfig), HEAR(OnRefreshingUserKitsDoneEvent), HEAR(OnGameLogicServerErrorEvent);
    HEAR(OnChangedRoomStateEvent), HEAR(OnActorLeaveRoomEvent), HEAR(OnChatMessageEvent);
    HEAR(OnThrowGrenadeBattleUnitResponse), HEAR(OnLaunchGrenadeBattleUnitResponse), HEAR(OnActivateBoosterResponse);
    HEAR(OnSwitchWeaponResponse), HEAR(OnBattleUnitBlowResponse), HEAR(OnReloadWeaponResponse);
    HEAR(OnPickDroppedWeaponResponse), HEAR(OnDropWeaponResponse), HEAR(OnFinishKillstreakResponse);
    HEAR(OnActivateKillstreakResponse), HEAR(OnLaunchKillstreakResponse);
    HEAR(OnGameStateEvent), HEAR(OnGameStateRequestEvent), HEAR(OnUpdateGameModeEvent), HEAR(OnNotificationEvent);
    HEAR(OnUpdateScoreEvent), HEAR(OnResetPlayersScoresEvent), HEAR(OnResetTeamsScoresEvent);
    HEAR(OnEquipmentChoosingEvent), HEAR(OnWarmupEvent), HEAR(OnRoundEvent), HEAR(OnEndRoundEvent);
    HEAR(OnTeamSwappingEvent), HEAR(OnDebugEvent);
    HEAR(OnPlayerDataReadyEvent), HEAR(OnSpawnEvent), HEAR(OnMoveEvent), HEAR(OnAnimationStateEvent);
    HEAR(OnUpdatedPlayerHealthEvent), HEAR(OnKillPlayerEvent), HEAR(OnPassBotEvent), HEAR(OnChangeTeamEvent);
    HEAR(OnShotEvent), HEAR(OnSpecialShotEvent), HEAR(OnLaunchKnifeEvent), HEAR(OnImpactEvent);
    HEAR(OnSwitchWeaponEvent), HEAR(OnReloadWeaponEvent), HEAR(OnDropWeaponEvent), HEAR(OnPickDroppedWeaponEvent);
    HEAR(OnPickWeaponEvent), HEAR(OnDroppedPickedWeaponsStateEvent);
    HEAR(OnActivateBoosterEvent), HEAR(OnLaunchKillstreakEvent), HEAR(OnActivateKillstreakEvent);
    HEAR(OnFinishKillstreakEvent), HEAR(OnIncreaseKillstreakScoresByTimeEvent), HEAR(OnGrenadeBattleUnitLaunchedEvent);
    HEAR(OnBattleUnitAddedEvent), HEAR(OnBattleUnitMovedEvent), HEAR(OnBattleUnitMadeShotEvent);
    HEAR(OnBattleUnitMadeBlowEvent), HEAR(OnBattleUnitDestroyedEvent), HEAR(OnBattleUnitRemovedEvent);
#undef HEAR
  }

  std::string Address() const { return "127.0.0.1:" + std::to_string(Host.Port()); }
  // Takes turns between client and host for at most 5000 rounds. Leaving out either side would
  // stall the other, as no thread runs in the background.
  template <class Test>
  bool Await(Test test) {
    for (int i = 0; i < 5000 && !test(); ++i) {
      Listener.Update();
      Host.Service(1);
    }
    return test();
  }
  // Waits for both ends: the client must count as connected, and the host must have created the
  // session that tests use as Guest. The events of the connection itself are then forgotten.
  void Connect() {
    ASSERT_TRUE(Listener.Connect(Address()));
    ASSERT_TRUE(Await([this] { return Listener.IsPeerConnected() && Guest != nullptr; }));
    Heard.clear();
  }
  // What was heard since the last call: the event's name, and its arguments as texts.
  std::vector<std::string> TakeHeard() { return std::exchange(Heard, {}); }

  engine::LogIn LastLogIn;
  std::shared_ptr<BattleSession> Guest;
  // The callback stores the session in the fixture and returns the same pointer to the host, so
  // both share it. The members it writes are declared before the host and thus exist when it can
  // first be called.
  engine::ServerHost Host{engine::ConnectionProtocol::Udp, [this](const engine::LogIn& logIn) {
                            LastLogIn = logIn;
                            return Guest = std::make_shared<BattleSession>();
                          }};
  BattleListener Listener{engine::ConnectionProtocol::Udp};
  std::vector<std::string> Heard;
  // Owner of the subscriptions. Tests add further handlers under it with names of their own.
  engine::EventTarget Ear;

 private:
  // Class types without a ToText give an empty text, so such an event is recorded by its bare
  // name. Other values are put after a blank, which separates the arguments in the line.
  template <class T>
  static std::string Describe(const T& value) {
    if constexpr (std::is_class_v<T> && !std::is_same_v<T, std::string> && !requires { value.ToText(); }) {
      return "";
    } else {
      return " " + engine::TextOf(value);
    }
  }
  // The fold starts with the name and appends the arguments from left to right. A number 3 and a
  // text "hi" give "Name 3 hi", and an event without arguments gives just its name.
  template <class... Args>
  void Hear(engine::Event<Args...>& event, const std::string& name) {
    event.Add(&Ear, name, [this, name](Args... args) { Heard.push_back((name + ... + Describe(args))); });
  }
};
