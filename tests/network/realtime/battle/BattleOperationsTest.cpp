/*
 * Drives the client's battle connection against a host run by the test. It checks what the Send
 * methods put on the wire, which requests survive a lossy network, how a login and a disconnection
 * go, and what is logged or told meanwhile. Listener is the side under test, and the requests that
 * reach the host are read from Guest. Delivery takes time, so a test sends, waits or steps the
 * clock, and only then looks at Guest, Heard or the log. Sends need a connection, so connecting
 * comes first.
 */
#include "battle/units/BattleUnitShotData.h"
#include "battle/weapons/BattleGrenadeUnitThrowingData.h"
#include "boot/Auth.h"
#include "data/config/Configuration.h"
#include "tests/engine/realtime/Harness.h"
#include "tests/network/realtime/battle/BattleLink.h"

namespace {

using engine::Parameters;
using engine::StatusCode;
using engine::Table;
using engine::Vec3;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using namespace Vexil::Network::Nexar::Battle;

// Two angles packed into one int: y is shifted up by 9 bits and x sits in the low 9, which have
// room for 0 to 511. Here that is 90 * 512 + 45 = 46125.
constexpr int UP = 90 << 9 | 45;  // 45 and 90 degrees
const Vec3 HERE(1, 2, 3);
// The fraction is there to be lost: packed, 45.7 becomes the 45 in UP. A battle unit's shot sends
// the vector whole instead, under key 5.
const Vec3 TURNED(45.7f, 90, 0);
const std::optional<Vec3> NOWHERE;

class BattleOperationsTest : public BattleLinkTest {};

TEST_F(BattleOperationsTest, ArriveAsLaidOut) {
  // The path runs straight along z, so the rotation expected under key 8 is 0.
  const std::vector<DataContract::TrajectoryPointData> path{{{}, 1000}, {{0, 0, 1}, 1100}};
  BattleGrenadeUnitThrowingData flight;
  flight.TimeToBlow = 3000;
  flight.SetMoveTrajectory(path);
  BattleGrenadeUnitThrowingDataWithRotation turningFlight;
  // This path runs along x, which makes the rotation 90 degrees about y, expected as 90 << 9.
  // Points with a third number travel under key 7 instead of 6. TimeToBlow is left alone and goes
  // out as 0.
  turningFlight.SetMoveTrajectory({{{}, 1, 1000}, {{1, 0, 0}, 2, 1100}});
  const BattleUnitShotTarget target(5, ShotTargetType::PLAYER, 16);
  // Key 240 is already taken here, to show that SendCreateRoom puts its own key argument in its
  // place and keeps the other entries.
  const Parameters room{{240, "old key"}, {9, "Harbour"}};

  struct Case {
    // Deferred, because the table is built before the connection exists.
    std::function<bool(BattleListener&)> Send;
    int Code;
    // Compared as a whole, so a missing or surplus key fails the case just as a wrong value does.
    Parameters Expected;
  };
// The lambdas capture by reference, so path, the flights, target and room must live until the loop
// below has called them.
#define SEND(...) [&](BattleListener& link) { return link.__VA_ARGS__; }
  // Optional arguments leave no key behind when they are absent: NOWHERE drops a position or
  // rotation, and a chat message with 0, 0 sends only its text. SendRequest differs and does send
  // its empty table. The trailing 9 is optional too, and its key depends on the operation: 3 for
  // an animation state, 1 for a weapon switch, 0 for a reload, 13 for a battle unit's move.
  // SendSquadJoin takes no such number as the 77 of SendJoinRoom and sends -1 under 230.
  const std::vector<Case> cases{
      {SEND(SendJoinLobby()), 230, {}},
      {SEND(OperationServerConfig()), 99, {}},
      {SEND(OperationRequest(OperationCode::RefreshUserKits)), 100, {}},
      {SEND(SendLeaveRoom()), 254, {}},
      {SEND(SendGameState()), 140, {}},
      {SEND(SendCreateRoom("key", "gm:1", room)), 228, {{240, "key"}, {9, "Harbour"}, {31, "gm:1"}}},
      {SEND(SendJoinRoom("key", 9, "gm:1", 77)), 229, {{240, "key"}, {13, 9_s}, {31, "gm:1"}, {230, 77}}},
      {SEND(SendMakeSquad("gm:1", 8, "sign", {{9, "Harbour"}})),
       50,
       {{9, "Harbour"}, {31, "gm:1"}, {30, "sign"}, {29, 8}}},
      {SEND(SendMakeCustomBattleSquad("gm:1", 8, "sign", {})), 51, {{31, "gm:1"}, {30, "sign"}, {29, 8}}},
      {SEND(SendSquadJoin("gm:1", 8, 9)), 49, {{31, "gm:1"}, {13, 9_s}, {230, -1}, {29, 8}}},
      {SEND(SendChatMessage("hi", 0, 0)), 247, {{245, "hi"}}},
      {SEND(SendChatMessage("hi", 1, 4)), 247, {{245, "hi"}, {253, 4_b}, {99, 1_b}}},
      {SEND(SendDebugOperation(DebugOperationType::ChangeWeapon, Parameters{{0, 1}})),
       2,
       {{99, 2_b}, {98, Parameters{{0, 1}}}}},
      {SEND(SendDebugOperation(DebugOperationType::None, {})), 2, {{99, 0_b}}},

      {SEND(SendMove({{11, HERE}}, true)), 149, {{11, HERE}}},
      {SEND(SendShot({{91, 4_b}})), 148, {{91, 4_b}}},
      {SEND(SendAnimationState(2, 1000)), 151, {{1, 2_b}, {2, 1000}}},
      {SEND(SendAnimationState(2, 1000, 9)), 151, {{1, 2_b}, {2, 1000}, {3, 9_b}}},
      {SEND(SendClientCheat(3)), 139, {{1, 3_b}}},
      {SEND(SendRequest(EventCode::LaunchKnife, {})), 253, {{245, Table()}, {244, 45_b}}},

      {SEND(SendSwitchWeapon(1, 1000)), 152, {{2, 1_b}, {3, 1000}}},
      {SEND(SendSwitchWeapon(1, 1000, 9)), 152, {{2, 1_b}, {3, 1000}, {1, 9_b}}},
      {SEND(SendReloadWeapon(1234, 1000, 9)), 155, {{1, 1234}, {2, 1000}, {0, 9_b}}},
      {SEND(SendSpecialShot(WeaponType::ROCKET_LAUNCHER, NOWHERE, NOWHERE, NOWHERE, {})), 153, {{1, 8_b}}},
      {SEND(SendSpecialShot(WeaponType::ROCKET_LAUNCHER, HERE, TURNED, Vec3::Up(), path, 9)),
       153,
       {{1, 8_b}, {2, HERE}, {3, UP}, {4, path}, {5, Vec3::Up()}, {0, 9_b}}},
      {SEND(SendDropWeapon(1, {HERE, TURNED}, 1000, 9)),
       157,
       {{0, 9_b}, {1, DataContract::DirectionData{HERE, TURNED}}, {2, 1_b}, {3, 1000}}},
      {SEND(SendPickDroppedWeapon(4, 9)), 156, {{0, 9_b}, {1, 4_b}}},
      {SEND(SendActivateBooster(12, 9)), 145, {{6, 12_s}, {11, 9_b}}},

      {SEND(SendLaunchKillstreak(2, 9)), 227, {{7, 2_b}, {14, 9_b}}},
      {SEND(SendActivateKillstreak(2, NOWHERE, NOWHERE)), 226, {{7, 2_b}}},
      {SEND(SendActivateKillstreak(2, HERE, TURNED, 9)), 226, {{7, 2_b}, {16, HERE}, {17, UP}, {14, 9_b}}},
      {SEND(SendFinishKillstreak(KillStreakType::Shield, 9)), 225, {{21, 7_b}, {14, 9_b}}},
      {SEND(SendLaunchGrenadeBattleUnit(1, 9)), 138, {{1, 1_b}, {0, 9_b}}},
      {SEND(SendThrowGrenadeBattleUnit(12, 1, flight)), 137, {{1, 12_s}, {2, 1_b}, {4, 3000}, {8, 0}, {6, path}}},
      {SEND(SendThrowGrenadeBattleUnit(12, 1, turningFlight, 9)),
       137,
       {{1, 12_s}, {2, 1_b}, {4, 0}, {8, 90 << 9}, {7, turningFlight.MoveTrajectory()}, {0, 9_b}}},
      {SEND(SendMoveBattleUnit(3, NOWHERE, NOWHERE, 1000)), 147, {{1, 3_b}, {14, 1000}}},
      {SEND(SendMoveBattleUnit(3, HERE, TURNED, 1000, 9)), 147, {{1, 3_b}, {14, 1000}, {3, HERE}, {4, UP}, {13, 9_b}}},
      {SEND(SendBattleUnitShot(3, {HERE, TURNED, Vec3::Up(), WeaponType::TURRET_MACHINE_GUN, target}, 9)),
       141,
       {{1, 3_b}, {9, HERE}, {5, TURNED}, {15, Vec3::Up()}, {7, 102_b}, {8, target}, {13, 9_b}}},
      {SEND(SendBattleUnitBlow(3, HERE, {})), 154, {{1, 3_b}, {5, HERE}}},
      {SEND(SendBattleUnitBlow(3, HERE, {target}, 9)), 154, {{1, 3_b}, {5, HERE}, {8, std::vector{target}}, {13, 9_b}}},
      {SEND(SendBattleUnitSelfDestroying(3, 9)), 146, {{1, 3_b}, {0, 9_b}}},
  };
#undef SEND

  // Without a connection a send returns false at once.
  EXPECT_FALSE(Listener.SendGameState()) << "not connected";
  Connect();
  // One by one: the unreliable ones may overtake others.
  for (const Case& operation : cases) {
    SCOPED_TRACE(testing::Message() << operation.Code << " " << operation.Expected.ToText());
    ASSERT_TRUE(operation.Send(Listener));
    // The true above doesn't mean arrival, so wait until the host has the request.
    ASSERT_TRUE(Await([&] { return !Guest->Requests.empty(); }));
    EXPECT_EQ(Guest->Requests.front().OperationCode, operation.Code);
    EXPECT_EQ(Guest->Requests.front().Parameters, operation.Expected);
    // Makes front() the next case's request in the next round.
    Guest->Requests.clear();
  }
}

TEST_F(BattleOperationsTest, OnlyMovesMayGetLost) {
  engine::BadNetwork network(Host.Port(), 1);
  // Moves the clock by hand, 5 ms a round, and gives the client, the network between and the host
  // one turn each. step(200) is thus 40 rounds.
  const auto step = [&](int milliseconds) {
    for (int passed = 0; passed < milliseconds; passed += 5) {
      engine::Time::Test::SetTicks(engine::Time::Ticks() + 5);
      Listener.Update();
      network.Pump();
      Host.Service();
    }
  };
  // Goes to the port of the lossy network, not to the host's own, or Loss would have no effect.
  ASSERT_TRUE(Listener.Connect("127.0.0.1:" + std::to_string(network.Port())));
  step(1000);
  ASSERT_TRUE(Listener.IsPeerConnected());

  // From here on nothing gets through. The sends return true all the same, so their result tells
  // nothing about arrival.
  network.Loss = 1;
  EXPECT_TRUE(Listener.SendMove({{11, HERE}}, false));
  EXPECT_TRUE(Listener.SendMoveBattleUnit(3, NOWHERE, NOWHERE, 1000));
  EXPECT_TRUE(Listener.SendShot({{91, 4_b}}));
  EXPECT_TRUE(Listener.SendSwitchWeapon(1, 1000));
  step(200);
  // With the loss over, the time that follows lets the client repeat what was not acknowledged.
  network.Loss = 0;
  step(2000);
  std::vector<int> arrived;
  for (const engine::OperationRequest& request : Guest->Requests) {
    arrived.push_back(request.OperationCode);
  }
  // The moves, 149 and 147, were not repeated. The shot and the weapon switch were, and they kept
  // the order in which they were sent.
  EXPECT_THAT(arrived, ElementsAre(148, 152));
}

TEST_F(BattleOperationsTest, ThrownGrenadesKnowTheirFlight) {
  BattleGrenadeUnitThrowingData flight;
  // Without points there is no direction, so the result is a zero vector and an error that names
  // the length.
  EXPECT_EQ(flight.CalculateRotation(), Vec3());
  EXPECT_THAT(TakeErrors(), ElementsAre("[BattleGrenadeUnitThrowingData.CalculateRotation] Bad trajectory! Length=0"));
  flight.SetMoveTrajectory({{{}, 1000}, {{1, 0, 1}, 1100}, {{1, 0, 0}, 1200}});
  // Only 200 ms lie between the first point and the last, yet the duration is 300: three points of
  // 100 ms each. The finish is 1000 + 300.
  EXPECT_EQ(flight.FlightDurationMSec(), 300);
  EXPECT_EQ(flight.FlightFinishingMSec(), 1300);
  // Measured from the first point to the last, which is along x, hence 90. The middle point would
  // have given 45.
  EXPECT_EQ(flight.CalculateRotation(), Vec3(0, 90, 0));
}

class BattleConnectionTest : public BattleLinkTest {};

TEST_F(BattleConnectionTest, LogsInOnce) {
  // Must come before connecting, as the login carries both: 77 under key 241 and the session under
  // 240.
  Auth::SetSession(77, "session");
  EXPECT_FALSE(Listener.Connect("no port"));
  EXPECT_THAT(TakeErrors(), testing::Contains("[BattleListener] Not connected. Should generated ServerConnectionError "
                                              "from peerStatus"));
  Connect();
  EXPECT_EQ(LastLogIn.Application, "BATTTLE");
  EXPECT_EQ(LastLogIn.Data.Get<Parameters>(),
            (Parameters{{241, 77}, {240, "session"}, {235, Configuration::ApplicationIntVersion()}}));

  // Throws away what was logged so far, so that the check for DISCONNECT! sees only later lines.
  TakeLog();
  // Refused because a connection exists. The error names both addresses and shows the peer still
  // Connected.
  EXPECT_FALSE(Listener.Connect("other:1"));
  EXPECT_THAT(TakeErrors(), ElementsAre("[BattleListener.Connect(string, string)] Already connected to server " +
                                        Address() + ". Trying to connect to server other:1. Peer.PeerState=Connected"));
  Listener.Disconnect();
  // Disconnecting takes a while, and until it is over even the same address is refused.
  // OnDisconnectedEvent marks the end, and after it a new connection succeeds.
  EXPECT_FALSE(Listener.Connect(Address())) << "disconnecting";
  ASSERT_TRUE(Await([this] { return !Heard.empty(); }));
  EXPECT_THAT(TakeHeard(), ElementsAre("OnDisconnectedEvent [BL.OnStatusChanged] Disconnect"));
  EXPECT_THAT(TakeLog(), testing::Contains("DISCONNECT! [BattleListener] Host=" + Address() +
                                           ", AppName=BATTTLE, Type=BattleListener"));
  Connect();  // again
}

TEST_F(BattleConnectionTest, TellsWhatEndsIt) {
  struct Case {
    StatusCode Code;
    std::string Told;
    std::string Logged;
  };
  // There are three outcomes: exceptions raise OnConnectionErrorEvent, disconnects raise
  // OnDisconnectedEvent, and a send error or an unknown number is logged without any event.
  const std::vector<Case> cases{
      {StatusCode::SecurityExceptionOnConnect, "OnConnectionErrorEvent", "Exception."},
      {StatusCode::ExceptionOnConnect, "OnConnectionErrorEvent", "Exception."},
      {StatusCode::Exception, "OnConnectionErrorEvent", "Exception."},
      {StatusCode::Disconnect, "OnDisconnectedEvent", "Disconnect..."},
      {StatusCode::TimeoutDisconnect, "OnDisconnectedEvent", "Disconnect..."},
      {StatusCode::DisconnectByServer, "OnDisconnectedEvent", "Disconnect..."},
      {StatusCode::DisconnectByServerUserLimit, "OnDisconnectedEvent", "Disconnect..."},
      {StatusCode::DisconnectByServerLogic, "OnDisconnectedEvent", "Disconnect..."},
      {StatusCode::SendError, "", "SendError."},
      {static_cast<StatusCode>(1027), "", "Unknown StatusCode."},
  };
  for (const Case& status : cases) {
    // Called directly, with no connection made, which is why the expected lines say
    // peer.state=Disconnected whatever the code.
    Listener.OnStatusChanged(status.Code);
    const std::string name = NameOf(status.Code);
    EXPECT_THAT(TakeErrors(), ElementsAre("[BattleListener.OnStatusChanged(StatusCode)] " + status.Logged +
                                          " peer.state=Disconnected, statusCode=" + name));
    if (status.Told.empty()) {
      EXPECT_THAT(TakeHeard(), IsEmpty());
    } else {
      EXPECT_THAT(TakeHeard(), ElementsAre(status.Told + " [BL.OnStatusChanged] " + name));
    }
  }
  // This event comes without the source and status name that the others carry.
  Listener.OnStatusChanged(StatusCode::Connect);
  EXPECT_THAT(TakeHeard(), ElementsAre("OnConnectedEvent"));
}

TEST_F(BattleConnectionTest, ShotsCanBeReadByPeople) {
  const std::vector<ShotTarget> targets(1);
  // These four keys become text without an error, and the position comes first although 91 is
  // listed before it.
  EXPECT_THAT(BattleListener::DebugShotDictionary({{91, 4_b}, {11, HERE}, {15, std::vector{HERE}}, {86, targets}}),
              testing::StartsWith("Position: "));
  EXPECT_THAT(TakeErrors(), IsEmpty());
  // Key 99 gets no line. The mismatch is logged as an error, but the text for 91 is still
  // returned.
  EXPECT_EQ(BattleListener::DebugShotDictionary({{91, 4_b}, {99, 1}}), "WeaponType: 4\n");
  EXPECT_THAT(TakeErrors(), ElementsAre("INCORRECT SIZE!!!!!!!"));
}

}  // namespace
