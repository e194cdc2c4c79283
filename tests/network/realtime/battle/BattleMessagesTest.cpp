/*
 * Feeds the battle listener with events and answers and compares what its subscribers hear and
 * what the log says. Two tables of samples, Events() and Answers(), give each message in full with
 * its expected text and its indispensable keys. One test sends them over a real link, while others
 * leave out or falsify one key after another and hand the result straight to the listener. The
 * remaining tests look at single records, refusals, lobby and room answers, and errors that follow
 * an answer.
 */
#include <limits>
#include <map>
#include <set>

#include "network/web/WebUrls.h"
#include "tests/network/realtime/battle/BattleLink.h"

namespace {

using engine::OperationResponse;
using engine::Parameters;
using engine::Table;
using engine::Value;
using engine::Vec3;
using testing::AnyOf;
using testing::ContainsRegex;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;
using namespace Vexil::Network::Nexar::Battle;

// One message in full, what it is told as, and the keys that it can't do without; "245.97" is one in a nested table.
struct Sample {
  // Doesn't identify a sample: several codes occur twice, with a flat and a nested form or with
  // other optional keys.
  int Code;
  Parameters Full;
  // Paths are joined with dots and relative to Full. Leaving out a key that is not listed must
  // still let the event through.
  std::set<std::string> Required;
  // The whole line that the fixture records. The tests of faults use just its first word, the name
  // of the event.
  std::string Told;
  // Keys whose value may be of a wrong type without an error. For all others a wrong type must be
  // refused, even if the text never shows the value.
  std::set<std::string> AnyType = {};
  // Where the absence of one key makes another one necessary.
  std::map<std::string, std::string> Instead = {};
};

// Shared by the samples of interrupted reloading, so a change here must be repeated in the text
// below.
const WeaponAmmoData AMMO{7, 30, 90};
const std::string AMMO_TEXT = "[WeaponAmmoData] WpnID=7, LoadedAmmo=30, ReservedAmmo=90";
// The lower nine bits hold the first angle and the bits above them the second. 90 << 9 | 45 is
// 46125; 46125 & 511 gives 45 again, and 46125 >> 9 gives 90.
constexpr int UP = 90 << 9 | 45;  // 45 and 90 degrees

// Keys and values have the exact types that the reader wants, such as a short under 239. Key 118
// leaves no trace in the expected text, but its contents are still checked for their types.
const Table PROFILE{{100_b, 80},
                    {99_b, 50},
                    {239_b, 1_s},
                    {8_b, 4},
                    {6_b, "TAG"},
                    {148_b, 11},
                    {147_b, 12},
                    {146_b, 13},
                    {145_b, 14},
                    {144_b, 15},
                    {127_b, 2},
                    {76_b, 9},
                    {95_b, 1.5f},
                    {3_b, 0.5f},
                    {2_b, 2.5f},
                    {7_b, 3.5f},
                    {1_b, 0.25f},
                    {94_b, DataContract::KitItems{{0, Table()}}},
                    {118_b, Table{{94_b, Table()}, {92_b, 0.5f}}}};
// The speeds under 95, 3, 2 and 7 are read twice, for the current kit and for the motor settings.
// A changed number must therefore be corrected in both places. KitItems has one entry, hence
// Weapons=1.
const std::string PROFILE_TEXT =
    "[PlayerInfoDataContract] Health=80, Energy=50, Team=1, ClanId=4, ClanTag=TAG, CardId=11, FlagId=12, Medal1=13, "
    "Medal2=14, LogoId=15, League=2, Level=9, CurrentKit=[CurrentKitDataContract] Grenades=null, Weapons=1, "
    "Boosters=null, UserKillstreaksData=null, Wears=null, Speed=1.5, CrouchSpeed=0.5, RunSpeed=2.5, SprintSpeed=3.5, "
    "UserKitsAll=null, Enhancers=null, MotorSettingDC=[MotorSettingDataContract] Speed=1.5, CrouchSpeed=0.5, "
    "RunSpeed=2.5, StrafeCoefficient=0.25, Jump=0, JumpSpread=0, Stunning=0, Acceleration=0, Decceration=0, "
    "AirAccelerationCoefficient=0, SprintSpeed=3.5";
// The number under 97 is stored as an int but told as a byte: 300 - 256 = 44.
const Table PLAYER{{96_b, PROFILE}, {241_b, 77}, {242_b, "Ann"}, {83_b, 2}, {101_b, 1}, {17_b, true}, {97_b, 300}};
const std::string PLAYER_TEXT = "[PlayerDataDataContract] ActorInfo=" + PROFILE_TEXT +
                                ", AuthID=77, UserName=Ann, League=2, RewardLeague=1, BotData=True, BotActorNr=44";
// Seven different values, so that two mixed up keys show in the text.
const Table AIM{{1_b, 1.0f}, {2_b, 2.0f}, {3_b, 3.0f}, {4_b, 4.0f}, {5_b, 5.0f}, {6_b, 6.0f}, {7_b, 7.0f}};

// Built at the first call, when the constants above are ready, and kept for the whole run. The
// order counts in two ways: messages sent over the link are compared in this order, and a search
// by code finds the first sample with it. A second form of a code therefore belongs behind the one
// that other tests look up.
const std::vector<Sample>& Events() {
  // Many values test a conversion. An actor number of 300 becomes 44, and a time of 2^32 + 5
  // becomes 5. In the packed rotation of a shot the top byte 9 is ignored, which leaves 255, 127
  // and 0 for the three axes. Where a message has two forms, the absence of one key leads to the
  // other form: a move without 12 wants 4 and 5, and a booster event without 245 reads 254 as a
  // byte and finds an int.
  static const std::vector<Sample> events{
      {23,
       {{1, 5_s}},
       {"1"},
       "OnIncreaseKillstreakScoresByTimeEvent [IncreaseKillstreakScoresByTimeEvent] ScoresToAdd=5"},
      {24,
       {{0, Parameters()}, {1, Parameters()}},
       {},
       "OnDroppedPickedWeaponsStateEvent DroppedWeaponsData.Count=0, PickedWeaponsData=0"},
      {25,
       {{0, 3_b}, {1, Parameters()}, {2, 5000}, {3, AMMO}, {4, 30_s}, {5, 90_s}},
       {"0", "1"},
       "OnPickWeaponEvent [PickWeaponEvent] ActorID=3, WpnData.Count=0, LoadedAmmo=30, ReservedAmmo=90, "
       "WhenPickingWillFinish=5000, InterruptedReloadingWpnData=" +
           AMMO_TEXT},
      {26,
       {{0, 3_b}, {1, Parameters()}},
       {"0", "1"},
       "OnDropWeaponEvent [DropWeaponEvent] ActorID=3, DropData.Count=0"},
      {27,
       {{0, 3_b}, {1, 4_b}, {2, Parameters()}},
       {"0", "1", "2"},
       "OnPickDroppedWeaponEvent [PickDroppedWeaponEvent] DropID=4, ActorID=3"},
      {28, {{0, 3_b}, {1, 9_b}}, {"0", "1"}, "OnPassBotEvent [PassBotEvent] PassedBotActorID=9, ActorID=3"},
      {29,
       {{0, 3_b}, {1, 1_b}},
       {"0", "1"},
       "OnGrenadeBattleUnitLaunchedEvent [LaunchGrenadeBattleUnitEvent] GrenadeSlotIndex=1, ActorNr=3"},
      {30, {{99, 2_b}, {98, Parameters()}}, {"99", "98"}, "OnDebugEvent"},
      {44, {}, {}, "OnChangeTeamEvent"},
      {45, {{245, Table()}, {254, 300}}, {"245"}, "OnLaunchKnifeEvent 44", {"245"}},
      {48, {{254, 3_b}}, {"254"}, "OnActivateBoosterEvent [ActivateBoosterEvent]: ActorNr:3"},
      {48,
       {{254, 3}, {245, Table{{11_b, 7}}}},
       {"254", "245"},
       "OnActivateBoosterEvent [ActivateBoosterEvent]: ActorNr:7",
       {},
       {{"245", "254"}}},
      {52,
       {{245, Table{{95_b, 1000_s}, {76_b, 3_b}, {20_b, "Harbour"}, {88_b, Table()}, {87_b, Table()}}}},
       {"245"},
       "OnGameStateEvent [GameStateEvent] base:[GameStateDataContract] StartTime:1000 GameState:3 GameMap:Harbour "
       "PlayerScores:0 TeamScores:0"},
      {56, {{245, Table()}}, {"245"}, "OnUpdateGameModeEvent {}"},
      {67,
       {{254, 300}, {245, PLAYER}},
       {"254", "245.96.95", "245.96.3", "245.96.2"},
       "OnPlayerDataReadyEvent ActorNr=44 " + PLAYER_TEXT},
      {71, {{254, 3}}, {"254"}, "OnResetPlayersScoresEvent [ResetPlayersScoresEvent: base:[EventBase: ActorNr=3]]"},
      {74,
       {{94, 3_b}, {52, 1_b}, {92, 5_s}, {93, 6_s}, {13, 7_b}},
       {"94", "52"},
       "OnImpactEvent [ImpactEvent]: TargetId:3 ImpactType:1 HealthDamage:5 EnergyDamage:6, ImpactValue:7"},
      {77,
       {{254, 3_b}, {1, 4_b}, {2, 1000}},
       {"254", "1", "2"},
       "OnAnimationStateEvent [AnimationStateEvent] ActorNr:3 State:4 TimeStamp:1000 "},
      {77,
       {{254, 3}, {245, Table{{97_b, 5}, {58_b, (std::int64_t{1} << 32) + 5}, {60_b, 4_b}}}},
       {"245", "245.58", "245.60"},
       "OnAnimationStateEvent [AnimationStateEvent] ActorNr:5 State:4 TimeStamp:5 ",
       {"254"},
       {{"245", "254"}}},
      {79, {{254, 3}}, {"254"}, "OnResetTeamsScoresEvent [ResetTeamsScoresEvent: base:[EventBase: ActorNr=3]]"},
      {80, {{245, Table()}}, {"245"}, "OnNotificationEvent {}"},
      {84,
       {{245, Table{{98_b, PLAYER},
                    {99_b, Table()},
                    {97_b, 3},
                    {95_b, 5000},
                    {88_b, Table{{88_b, Table()}, {87_b, Table()}}},
                    {57_b, Table()},
                    {11_b, Parameters()},
                    {22_b, Table()},
                    {25_b, AIM},
                    {15_b, Parameters()},
                    {13_b, std::vector<Parameters>(2)}}}},
       {"245.98", "245.98.96.95", "245.98.96.3", "245.98.96.2", "245.97", "245.88", "245.25", "245.25.1", "245.25.2",
        "245.25.3", "245.25.4", "245.25.5", "245.25.6", "245.25.7"},
       "OnGameStateRequestEvent [GameStateRequestEvent] base:[GameStateRequestDataContract] ActorData=" + PLAYER_TEXT +
           ", JoinRoomActors=0, ActorID=3, StartTime=5000, PlayerScores=[ScoreDataDataContract] PlayerScores=0, "
           "TeamScores=0, PlayerAnimationData=0, PlayersActivatedKillstreaksData=0, GameModeData=0, "
           "ShotAssistConfig=[ShotAssistConfigDataContract] MaxAngle=1, MinAngle=2, MinPower=3, MaxPower=4, "
           "MinDistance=5, LowAngle=6, ZoomPower=7, CopterData=0, BattleUnits=2"},
      {85,
       {{254, 300}, {100, 80}, {142, 100}, {99, 20}, {98, 50}},
       {},
       "OnUpdatedPlayerHealthEvent [UpdatePlayerHealthEvent] ActorNr=44, Health=80:100, Energy=20:50"},
      {85,
       {{254, 3}, {245, Table{{100_b, 80}, {99_b, 20}, {254_b, 7}}}},
       {},
       "OnUpdatedPlayerHealthEvent [UpdatePlayerHealthEvent] ActorNr=7, Health=80:, Energy=20:"},
      {90,
       {{245, Table{{88_b, Table()}, {87_b, Table()}}}},
       {},
       "OnUpdateScoreEvent [ScoreDataDataContract] PlayerScores=0, TeamScores=0"},
      {95,
       {{245, Table{{97_b, 3},
                    {47_b, 4},
                    {33_b, engine::Bytes{2, 7}},
                    {34_b, engine::Bytes{1}},
                    {35_b, engine::Bytes{3}},
                    {150_b, Vec3(1, 2, 3)},
                    {68_b, 32_b},
                    {92_b, 50},
                    {93_b, 10},
                    {102_b, 9_s},
                    {94_b, 5},
                    {103_b, 1},
                    {105_b, 4_b},
                    {104_b, 1234}}}},
       {"245.97"},
       "OnKillPlayerEvent",
       {},
       {{"245.97", "254"}}},
      {97,
       {{254, 3_b},
        {11, Vec3(1, 2, 3)},
        {12, 9 << 24 | 255 << 16 | 127 << 8},
        {14, Vec3(4, 5, 6)},
        {91, 4_b},
        {16, 1_b},
        {86, std::vector<ShotTarget>{{5, ShotTargetType::PLAYER, 32}}},
        {18, true}},
       {"254", "11", "12", "91"},
       "OnShotEvent [ShotEvent] ActorNr:3 Position:(1.00, 2.00, 3.00) Rotation:(0.00, 127.00, 255.00) "
       "Start:(4.00, 5.00, 6.00) WeaponType:4 Launch:1 Crit:True\nTargets:\n\t0=>[ShotTarget] TargetID:5 "
       "ItemTimeStamp:0 HealthDamage:0 EnergyDamage:0 HitZone:32=32 TargetType:PLAYER=1\n"},
      {99,
       {{254, 3_b}, {11, Vec3(1, 2, 3)}, {27, 1000}, {12, UP}, {81, 60_s}},
       {"254", "11", "27", "12"},
       "OnMoveEvent [MoveEvent]: ActorNr:3 Position:(1.00, 2.00, 3.00) Rotation:(45.00, 90.00, 0.00) Timestamp:1000 "
       "Ping:60",
       {},
       {{"12", "4"}}},
      {99,
       {{254, 3_b}, {11, Vec3(1, 2, 3)}, {27, 1000}, {4, -10.0f}, {5, 20.0f}},
       {"254", "11", "27", "4", "5"},
       "OnMoveEvent [MoveEvent]: ActorNr:3 Position:(1.00, 2.00, 3.00) Rotation:(-10.00, 20.00, 0.00) Timestamp:1000 "
       "Ping:"},
      {100,
       {{254, 3},
        {245,
         Table{{239_b, 1_s}, {100_b, 80}, {99_b, 50}, {237_b, Table()}, {125_b, Table()}, {254_b, 4}, {130_b, "no"}}}},
       {},
       "OnSpawnEvent"},
      {101,
       {{11, 3_b}, {1, 9_b}, {3, Vec3(1, 2, 3)}, {4, UP}, {14, 1000}},
       {"11", "1", "14"},
       "OnBattleUnitMovedEvent [BattleUnitMoveEvent]: ActorNr:3 UnitID:9 Position:(1.00, 2.00, 3.00) "
       "Rotation:(45.00, 90.00, 0.00) Timestamp:1000"},
      {103,
       {{1, 9_b},
        {9, Vec3(1, 2, 3)},
        {5, Vec3(4, 5, 6)},
        {15, Vec3(0, 1, 0)},
        {7, 102_b},
        {8, BattleUnitShotTarget(5, ShotTargetType::PLAYER, 16)},
        {11, 3_b}},
       {"1", "9", "5", "15", "7", "11"},
       "OnBattleUnitMadeShotEvent [BattleUnitShotEvent] UnitID=9, ShotOrigin=(1.00, 2.00, 3.00), "
       "HitPoint=(4.00, 5.00, 6.00), HitNormal=(0.00, 1.00, 0.00), WeaponType=TURRET_MACHINE_GUN, "
       "ShotTarget=[BattleUnitShotTarget] TargetID=5, TargetType=PLAYER, HitZone=16, HealthDamage=0, EnergyDamage=0, "
       "ActorNr=3"},
      {104,
       {{1, 9_b},
        {12, 3_b},
        {2, 4_b},
        {3, Vec3(1, 2, 3)},
        {4, UP},
        {18, 1_s},
        {19, 2_s},
        {16, 3_s},
        {17, 4_s},
        {10, Parameters()},
        {20, std::vector<DataContract::TrajectoryPointData>(1)},
        {25, std::vector<DataContract::TrajectoryTransformData>(2)},
        {21, Vec3(0, 1, 0)},
        {22, 1_b},
        {23, 12_s},
        {24, 3000},
        {26, 1.5f},
        {27, 2.5f}},
       {"1", "12", "2"},
       "OnBattleUnitAddedEvent [BattleUnitDataContract] UnitID=9, Type=Grenade, OwnerActorID=3"},
      {105,
       {{1, 9_b}, {2, 5_b}},
       {"1"},
       "OnBattleUnitDestroyedEvent [BattleUnitDestroyedEvent] UnitID=9, DestroyReason=Timeout"},
      {106,
       {{0, 3_b}, {1, 9_b}, {2, Vec3(1, 2, 3)}, {3, std::vector<BattleUnitShotTarget>(2)}, {4, 4000}},
       {"0", "1", "2"},
       "OnBattleUnitMadeBlowEvent [BattleUnitBlowEvent] UnitID=9, HitPoint=(1.00, 2.00, 3.00), ShotTarget.Length=2, "
       "ActorNr=3"},
      {107,
       {{14, 3_b}, {21, 6_b}},
       {"14", "21"},
       "OnFinishKillstreakEvent [FinishKillstreakEvent] ActorID=3, KillstreakType=HelicopterTurret"},
      {108,
       {{14, 3_b}, {7, 2_b}, {20, 9000}},
       {"14", "7"},
       "OnActivateKillstreakEvent [ActivateKillstreakEvent] ActorID=3, TimeOfFinishingMSec=9000, "
       "KillstreakSlotIndex=2"},
      {109,
       {{14, 3_b}, {7, 2_b}},
       {"14", "7"},
       "OnLaunchKillstreakEvent [LaunchKillstreakEvent] ActorID=3, KillstreakSlotIndex=2"},
      {110,
       {{1, 3_b}, {2, 1_b}, {3, 1000}, {4, AMMO}},
       {"1", "2"},
       "OnSwitchWeaponEvent [SwitchWeaponEvent] ActorID=3, WpnSlotIndexToSelect=1, WhenSwitchingWillFinish=1000, "
       "InterruptedReloadingWpnData=" +
           AMMO_TEXT},
      {111, {{0, 3_b}, {1, 8_b}}, {"0", "1"}, "OnSpecialShotEvent"},
      {112, {{1, 9_b}}, {"1"}, "OnBattleUnitRemovedEvent [BattleUnitRemovedEvent] UnitID=9"},
      {113, {{0, 3_b}, {1, 1234}}, {"0", "1"}, "OnReloadWeaponEvent [ReloadWeaponEvent] ActorID:3, WeaponID:1234."},
      {150, {{0, 1000}}, {"0"}, "OnTeamSwappingEvent"},
      {151,
       {{0, 1000}, {1, 255_b}},
       {"0", "1"},
       "OnEndRoundEvent [EndRoundEvent] RoundWinnerTeam=None, WhenStateWillFinish=1000"},
      {152, {{0, 1000}, {1, Parameters()}}, {"0"}, "OnRoundEvent", {"1"}},
      {153, {{0, 1000}, {1, Parameters()}}, {"0"}, "OnWarmupEvent", {"1"}},
      {154, {{0, 1000}}, {"0"}, "OnEquipmentChoosingEvent"},
      {155, {{254, 3}, {245, "hi {0}"}, {99, 1_b}, {253, 4_b}}, {"99", "253"}, "OnChatMessageEvent 3 hi {0} 1 4"},
      {250, {{236, 2_b}}, {"236"}, "OnChangedRoomStateEvent Play"},
      {254, {{254, 300}}, {}, "OnActorLeaveRoomEvent 44"},
  };
  return events;
}

// These codes form a set of their own: 152 is a switch of weapons here and a round among the
// events. The samples therefore go through another entry of the listener.
const std::vector<Sample>& Answers() {
  // Switching weapons has two forms for the ammunition of an interrupted reload, one record under
  // 9 or three numbers under 6, 7 and 8. Both must give the same text. Some values, such as 12
  // under key 1 of the thrown grenade, are not told but still have to be of the right type.
  static const std::vector<Sample> answers{
      {137,
       {{1, 12_s}, {2, 1_b}, {3, 5_s}, {0, 9_b}},
       {"1", "2"},
       "OnThrowGrenadeBattleUnitResponse [ThrowGrenadeBattleUnitResponse] GrenadeSlotIndex=1, GrenadeUsedCount=5, "
       "BotActorNr=9"},
      {138,
       {{1, 1_b}, {0, 9_b}},
       {"1"},
       "OnLaunchGrenadeBattleUnitResponse [LaunchGrenadeBattleUnitResponse] GrenadeSlotIndex=1, BotActorNr=9"},
      {145,
       {{6, 12_s}, {12, 5_s}, {11, 9_b}},
       {"6"},
       "OnActivateBoosterResponse [ActivateBoosterResponse] BoosterId:12, BoosterUsedCount:5, BotActorNr:9"},
      {152,
       {{2, 1_b}, {5, 1234}, {4, 1000}, {1, 9_b}, {9, AMMO}},
       {"2"},
       "OnSwitchWeaponResponse [SwitchWeaponResponse] WpnSlotIndexToSelect=1, WpnIDToRevert=1234, "
       "WhenSwitchingWillFinish=1000, BotActorID=9, InterruptedReloadingWpnData=" +
           AMMO_TEXT},
      {152,
       {{2, 1_b}, {6, 7}, {7, 30_s}, {8, 90_s}},
       {"2"},
       "OnSwitchWeaponResponse [SwitchWeaponResponse] WpnSlotIndexToSelect=1, WpnIDToRevert=, "
       "WhenSwitchingWillFinish=, BotActorID=, InterruptedReloadingWpnData=" +
           AMMO_TEXT},
      {154,
       {{1, 9_b}, {2, Vec3(1, 2, 3)}, {3, std::vector<BattleUnitShotTarget>(2)}, {4, 4000}, {0, 9_b}},
       {"1", "2"},
       "OnBattleUnitBlowResponse [BattleUnitBlowResponse] UnitID=9, HitPoint=(1.00, 2.00, 3.00), "
       "ShotTargets=[BattleUnitShotTarget] TargetID=0, TargetType=NONE, HitZone=0, HealthDamage=0, EnergyDamage=0;"
       "[BattleUnitShotTarget] TargetID=0, TargetType=NONE, HitZone=0, HealthDamage=0, EnergyDamage=0, "
       "TimeToNextBlowing=4000, BotActorNr=9"},
      {155,
       {{1, 1234}, {2, 1000}, {3, 30_s}, {4, 90_s}, {0, 9_b}},
       {"1"},
       "OnReloadWeaponResponse [ReloadWeaponResponse] WeaponID=1234, TimeWhenReloadingWillBeFinished=1000, "
       "LoadedAmmo=30, ReservedAmmo=90, BotActorID=9"},
      {156,
       {{0, 9_b}, {1, 4_b}, {2, Parameters()}, {3, 30_s}, {4, 90_s}},
       {"1"},
       "OnPickDroppedWeaponResponse [PickDroppedWeaponResponse] DropID=4, PickedWeaponData.Count=0, LoadedAmmo=30, "
       "ReservedAmmo=90, BotActorID=9"},
      {157,
       {{0, 9_b}, {1, Parameters()}},
       {"1"},
       "OnDropWeaponResponse [DropWeaponResponse] BotActorID=9, WeaponData.Count=0"},
      {225,
       {{21, 7_b}, {14, 9_b}},
       {"21"},
       "OnFinishKillstreakResponse [FinishKillstreakResponse] KillstreakType=Shield, BotActorID=9"},
      {226,
       {{7, 2_b}, {20, 9000}, {14, 9_b}, {2, engine::Bytes{110}}},
       {"7"},
       "OnActivateKillstreakResponse [ActivateKillstreakResponse] KillstreakSlotIndex=2, BotActorID=9, "
       "TimeOfFinishing=9000"},
      {227,
       {{7, 2_b}, {14, 9_b}},
       {"7"},
       "OnLaunchKillstreakResponse [LaunchKillstreakResponse] KillstreakSlotIndex=2, BotActorID=9"},
      {230, {{1, true}}, {}, "OnJoinLobbyEvent"},
  };
  return answers;
}

// Each change that leaves out one key, or gives it a value of a type that no key has; also in nested tables.
enum class Fault { Missing, WrongType };
// Receives the complete outer message with a single fault in it, the path of that fault and its
// kind.
template <class Dictionary>
using Use = std::function<void(const Dictionary&, const std::string& path, Fault)>;

// Goes through the dictionary key by key and into tables directly nested in it; lists of tables
// are not entered. For a message {245: {97: 3}} it makes four calls: "245" missing and with a
// wrong type, then "245.97" in the same two ways.
template <class Dictionary>
void ForEachFault(const Dictionary& full, const std::string& path, const Use<Dictionary>& use) {
  for (const auto& [key, value] : full) {
    const std::string here = path + Value(key).ToText();
    Dictionary changed = full;
    changed.Remove(key);
    use(changed, here, Fault::Missing);
    // Starts from the full copy again, so that the two faults don't add up.
    changed = full;
    changed[key] = std::vector<std::int16_t>{1};
    use(changed, here, Fault::WrongType);
    // Handles both kinds of nested dictionary with the same code. The inner level knows nothing of
    // the outer one, so its faulty copies are put back here.
    const auto nest = [&, &key = key]<class Inner>(const Inner& inner) {
      ForEachFault<Inner>(inner, here + ".", [&](const Inner& with, const std::string& place, Fault fault) {
        // The damaged inner table replaces the sound one in a fresh copy of the outer message.
        // Deeper levels repeat this on the way out, so the first caller gets a message of its own
        // type.
        Dictionary outer = full;
        outer[key] = with;
        use(outer, place, fault);
      });
    };
    // Values that are neither kind of dictionary end the recursion.
    if (value.template Is<Table>()) {
      nest(value.template Get<Table>());
    } else if (value.template Is<Parameters>()) {
      nest(value.template Get<Parameters>());
    }
  }
}

class BattleMessagesTest : public BattleLinkTest {
 protected:
  // Hands the message to the listener without a link, so an exception reaches the caller. Answers
  // get the return code 0, as a refusal would be read in another way.
  void Receive(const Sample& sample, const Parameters& parameters, bool isAnswer) {
    const auto code = static_cast<std::uint8_t>(sample.Code);
    if (isAnswer) {
      Listener.OnOperationResponse({code, 0, std::nullopt, parameters});
    } else {
      Listener.OnEvent({code, parameters});
    }
  }

  // A faulty message throws and names record and key; one that lacks what it can do without is told.
  void ExpectFaultsToBeNamed(const std::vector<Sample>& samples, bool isAnswer) {
    for (const Sample& sample : samples) {
      ForEachFault<Parameters>(sample.Full, "", [&](const Parameters& faulty, const std::string& path, Fault fault) {
        SCOPED_TRACE(sample.Told + "\n" + path + (fault == Fault::Missing ? " is missing" : " has another type"));
        // States what ought to happen before the message is read. A missing key is a fault only if
        // it is listed as required, whereas a wrong type is one unless it is listed as harmless.
        const bool isWrong = fault == Fault::Missing ? sample.Required.contains(path) : !sample.AnyType.contains(path);
        const auto instead = sample.Instead.find(path);
        const bool isOther = fault == Fault::Missing && instead != sample.Instead.end();
        // The key that the error must name. It is usually the last part of the path, "95" for
        // "245.96.95". Without a dot, rfind gives npos, and adding 1 wraps to 0, so the whole path
        // remains. Where another key becomes necessary, that one is named instead.
        const std::string key = isOther ? instead->second : path.substr(path.rfind('.') + 1);
        // Both records are emptied for each fault, so nothing from the previous one can satisfy
        // the checks.
        Heard.clear();
        TakeLog();
        // The reading comes first in the condition, so it takes place even when a fault is
        // expected. A message that is not faulty but throws lands in the other branch and fails
        // there.
        if (engine::Guarded([&] { Receive(sample, faulty, isAnswer); }) && !isWrong) {
          // The name is enough here, because a left out key also changes the text behind it.
          EXPECT_THAT(Heard, ElementsAre(StartsWith(sample.Told.substr(0, sample.Told.find(' ')))));
        } else {
          EXPECT_TRUE(isWrong);
          EXPECT_THAT(Heard, IsEmpty());
          // The blank after the number keeps key 1 from matching in an error about key 11. The
          // second alternative is for events that are given up with a logged error and no
          // exception, when their data are missing.
          EXPECT_THAT(TakeErrors(), ElementsAre(AnyOf(ContainsRegex("\\[[A-Z][A-Za-z]+\\] Key " + key + " "),
                                                      HasSubstr("does not contain key TarskEventKey.Data"))));
        }
      });
    }
  }
};

TEST_F(BattleMessagesTest, EveryMessageOfAServerIsTold) {
  Connect();
  std::vector<std::string> expected;
  // Events and answers go out over the same link, and the expected lines are gathered in the order
  // of sending.
  for (const Sample& event : Events()) {
    Guest->Raise({static_cast<std::uint8_t>(event.Code), event.Full});
    expected.push_back(event.Told);
  }
  for (const Sample& answer : Answers()) {
    Guest->Respond({static_cast<std::uint8_t>(answer.Code), 0, std::nullopt, answer.Full});
    expected.push_back(answer.Told);
  }
  // Waits for the number of lines and leaves the comparison to the next check, which shows where a
  // wrong line stands.
  ASSERT_TRUE(Await([&] { return Heard.size() >= expected.size(); }));
  EXPECT_EQ(Heard, expected);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(BattleMessagesTest, FaultyEventsNameRecordAndKey) {
  ExpectFaultsToBeNamed(Events(), false);
}
TEST_F(BattleMessagesTest, FaultyAnswersNameRecordAndKey) {
  ExpectFaultsToBeNamed(Answers(), true);
}

TEST_F(BattleMessagesTest, TheLinkOutlivesFaultyMessages) {
  Connect();
  TakeLog();
  // Has the actor but not the position, which is the first key that the reader misses.
  Guest->Raise({97, {{254, 3_b}}});
  // An answer without parameters is reported like one that lacks its first required key.
  Guest->Respond({155, 0, std::nullopt, std::nullopt});
  // A sound event as a marker. When it is heard, the two faulty messages before it have been dealt
  // with.
  Guest->Raise({44, {}});
  ASSERT_TRUE(Await([&] { return !Heard.empty(); }));
  EXPECT_THAT(Heard, ElementsAre("OnChangeTeamEvent"));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("[ShotEvent] Key 11 is missing"),
                                        HasSubstr("[ReloadWeaponResponse] Key 1 is missing")));
  EXPECT_TRUE(Listener.IsPeerConnected());
}

TEST_F(BattleMessagesTest, EventsWithoutTheirDataOrMeaning) {
  // The first two events can't do without their data and leave an error. Code 57 is unknown and is
  // logged too, while 72 and 179 pass without an event or an error.
  Listener.OnEvent({45, {{254, 3}}});
  Listener.OnEvent({56, {}});
  Listener.OnEvent({72, {}});
  Listener.OnEvent({57, {}});
  Listener.OnEvent({179, {{254, 3}, {29, 8}}});
  EXPECT_THAT(TakeHeard(), IsEmpty());
  EXPECT_THAT(
      TakeErrors(),
      ElementsAre("[BattleListener] nexarEvent.Parameters does not contain key TarskEventKey.Data for LaunchKnife",
                  "[BattleListener] nexarEvent.Parameters does not contain key TarskEventKey.Data for UpdateGameMode",
                  "[BattleListener.OnEvent] Unknown event from server 57"));

  // An empty table is enough here, and the missing actor becomes 0.
  Listener.OnEvent({45, {{245, Table()}}});
  // A null text is told as an empty one, which explains the two blanks in a row in the expected
  // line.
  Listener.OnEvent({155, {{99, 0_b}, {253, 0_b}, {245, nullptr}}});
  // These two are told even without parameters, so their subscribers must be prepared for empty
  // data.
  Listener.OnEvent({95, {}});
  Listener.OnEvent({84, {}});
  EXPECT_THAT(TakeHeard(), ElementsAre("OnLaunchKnifeEvent 0", "OnChatMessageEvent 0  0 0", "OnKillPlayerEvent",
                                       StartsWith("OnGameStateRequestEvent")));
}

TEST_F(BattleMessagesTest, MovesToNowhereAreDropped) {
  // Neither value compares like an ordinary number, and both are valid floats, so checking the
  // type alone would let them through.
  for (const float bad : {std::numeric_limits<float>::quiet_NaN(), std::numeric_limits<float>::infinity()}) {
    Listener.OnEvent({99, {{254, 3_b}, {11, Vec3(1, bad, 3)}, {27, 1000}, {12, UP}}});
    // The position is good in this one. The angles given as separate floats are looked at as well.
    Listener.OnEvent({99, {{254, 3_b}, {11, Vec3(1, 2, 3)}, {27, 1000}, {4, bad}, {5, 1.0f}}});
    Listener.OnEvent({101, {{11, 3_b}, {1, 9_b}, {3, Vec3(bad, 2, 3)}, {14, 1000}}});
  }
  EXPECT_THAT(Heard, IsEmpty());
  // A missing position is not a bad one: a unit may report without it, and the event is told.
  Listener.OnEvent({101, {{11, 3_b}, {1, 9_b}, {14, 1000}}});
  EXPECT_EQ(Heard.size(), 1u);
}

TEST_F(BattleMessagesTest, PlacedWeaponsMakeThePhasesOfTheirMode) {
  std::vector<std::string> placed;
  // The handler gets a reference to the base record, so the cast can find out which record the
  // listener made. With a copy of the base the placed weapons would be lost.
  Listener.OnWarmupEvent.Add(&Ear, "placed", [&](const Event::WarmupEvent& event) {
    const auto* picks = dynamic_cast<const Event::PickWeaponModeWarmupEvent*>(&event);
    placed.push_back(picks == nullptr ? "none" : picks->PlacedWeaponsData.ToText());
  });
  Listener.OnRoundEvent.Add(&Ear, "placed", [&](const Event::RoundEvent& event) {
    const auto* picks = dynamic_cast<const Event::PickWeaponModeRoundEvent*>(&event);
    placed.push_back(picks == nullptr ? "none" : picks->PlacedWeaponsData.ToText());
    EXPECT_EQ(event.WhenStateWillFinish, 1000);
  });
  // The listener tells 152 as a round and 153 as a warm-up. Without key 1 it makes the plain
  // record and with it the derived one, hence the alternating results.
  for (const std::uint8_t code : {152, 153}) {
    Listener.OnEvent({code, {{0, 1000}}});
    Listener.OnEvent({code, {{0, 1000}, {1, Parameters{{5, 6}}}}});
  }
  EXPECT_THAT(placed, ElementsAre("none", "{5: 6}", "none", "{5: 6}"));
}

// The records that have no text, or show only a part of themselves.
TEST(BattleRecordsTest, FieldsWithoutText) {
  // Takes the first sample with the code and dereferences it unchecked, so the code must be in the
  // list.
  const auto full = [](int code) { return std::ranges::find(Events(), code, &Sample::Code)->Full; };
  const Event::KillPlayerEvent kill(full(95));
  EXPECT_EQ(kill.ActorNr, 3);
  EXPECT_EQ(kill.AssistActorID, 4);
  EXPECT_EQ(kill.KillType, (engine::Bytes{2, 7}));
  EXPECT_EQ(kill.DeadType, engine::Bytes{1});
  EXPECT_EQ(kill.AssistType, engine::Bytes{3});
  EXPECT_EQ(kill.CharacterThrowingDir, Vec3(1, 2, 3));
  EXPECT_EQ(kill.HitZone, 32);
  EXPECT_EQ(kill.KillerHealth, 50);
  EXPECT_EQ(kill.KillerEnergy, 10);
  EXPECT_EQ(kill.PlayerLevel, 9);
  EXPECT_EQ(kill.TargetID, 5);
  EXPECT_EQ(kill.KillerType, KillerType::Weapon);
  EXPECT_EQ(kill.KillerDamageSourceInnerType, 4);
  EXPECT_EQ(kill.KillerDamageSourceDataBaseID, 1234);
  // The data table has no actor of its own, so the outer number is used and cut to a byte, 300 to
  // 44.
  EXPECT_EQ(Event::KillPlayerEvent({{254, 300}, {245, Table()}}).ActorNr, 44);

  const Event::Battle::SpawnEvent spawn(full(100));
  // Key 254 occurs at two levels with two meanings. The outer one is the actor, and the 4 within
  // the data becomes BotActorNr in the text below.
  EXPECT_EQ(spawn.ActorNr, 3);
  EXPECT_EQ(spawn.Data.value().ToText(),
            "[SpawnDataDataContract] Team=1, Health=80, Energy=50, Transform=0, UserKits=[CurrentKitDataContract] "
            "Grenades=null, Weapons=null, Boosters=null, UserKillstreaksData=null, Wears=null, Speed=, CrouchSpeed=, "
            "RunSpeed=, SprintSpeed=, BotActorNr=4, ErrorData=no");
  // An empty error text is kept apart from no error text at all.
  EXPECT_EQ(DataContract::SpawnDataDataContract(Table{{130_b, ""}}).ErrorData, "");
  EXPECT_EQ(DataContract::SpawnDataDataContract(Table()).ErrorData, std::nullopt);

  const Event::BattleUnitAddedEvent unit(full(104));
  EXPECT_EQ(unit.Position, Vec3(1, 2, 3));
  EXPECT_EQ(unit.Rotation, Vec3(45, 90, 0));
  // The keys 18, 19, 16 and 17 hold 1 to 4, so a swapped pair would show.
  EXPECT_EQ(std::tuple(unit.Health, unit.MaxHealth, unit.Armor, unit.MaxArmor), std::tuple(1, 2, 3, 4));
  EXPECT_EQ(unit.MoveTrajectoryPoints->size(), 1u);
  EXPECT_EQ(unit.MoveTrajectoryTransforms->size(), 2u);
  EXPECT_EQ(std::tuple(unit.GrenadeSlotIndex, unit.GrenadeID, unit.TimeToBlow), std::tuple(1, 12, 3000));
  EXPECT_EQ(std::tuple(unit.BlowNormal, unit.MoveSpeed, unit.BlowRadius), std::tuple(Vec3(0, 1, 0), 1.5f, 2.5f));
  // An empty list yields no value instead of an empty list, so callers must test for it before
  // they walk over the units.
  EXPECT_EQ(DataContract::BattleUnitDataContract::DeserializeBattleUnitsArray(std::vector<Parameters>()), std::nullopt);
  EXPECT_EQ(DataContract::BattleUnitDataContract::DeserializeBattleUnitsArray(std::vector{full(104)})->at(0).UnitID, 9);

  const Event::SpecialShotEvent shot(full(111));
  EXPECT_EQ(std::pair(shot.ActorID, shot.WpnType), std::pair(3_b, WeaponType::ROCKET_LAUNCHER));
  EXPECT_EQ(Event::DebugEvent(full(30)).Type, DebugOperationType::ChangeWeapon);
  EXPECT_EQ(Event::ShotEvent({{254, 3_b}, {11, Vec3()}, {12, 0}, {91, 4_b}}).Targets, std::nullopt);
  // Null under key 4 counts as no interrupted reload. Under key 3, the time, the same null is a
  // wrong type and throws.
  EXPECT_EQ(Event::SwitchWeaponEvent({{1, 3_b}, {2, 1_b}, {4, nullptr}}).InterruptedReloadingWpnData, std::nullopt);
  EXPECT_THROW(Event::SwitchWeaponEvent({{1, 3_b}, {2, 1_b}, {3, nullptr}}), engine::BadCast);
}

TEST(BattleRecordsTest, HitsPushByWeapon) {
  // Key 94 maps a weapon's number to its force, and 92 is a factor for the second argument: 3.0 *
  // 0.5 = 1.5. A weapon without an entry gets 0, with no error.
  const ShotForceSettings forces(Table{{94_b, Table{{4_b, 3.0f}}}, {92_b, 0.5f}});
  EXPECT_EQ(forces.GetShotForce(WeaponType::MACHINE_GUN, false), 3.0f);
  EXPECT_EQ(forces.GetShotForce(WeaponType::MACHINE_GUN, true), 1.5f);
  EXPECT_EQ(forces.GetShotForce(WeaponType::SHOT_GUN, true), 0.0f);
}

class BattleScoresTest : public test::EngineTest {};

TEST_F(BattleScoresTest, FinalResults) {
  using DataContract::PlayersScoresDataContract;
  Table results{{69_b, 3_s}, {68_b, 1_s}, {67_b, 250.0f}, {33_b, 2_s}, {102_b, 120.5f}, {115_b, 4.0f}, {32_b, 5}};
  // The user's number may be an int or a short, and both end up as the same type of key.
  const PlayersScoresDataContract scores(Table{{42, results}, {43_s, results}});
  const PlayerBattleResultsData& player = scores.Scores.at(42);
  EXPECT_EQ(player.ToText(),
            "[PlayerBattleResultsData]\nPoint=250,\nDeath=1,\nKill=3,\nKillAssist=2,\nExpirience=120.5,\nTrophies=4,\n"
            "Domination=5\nRewards=\n");
  EXPECT_EQ(player.Rewards, std::nullopt);
  EXPECT_EQ(scores.Scores.at(43).UserID, 43);
  EXPECT_TRUE(PlayersScoresDataContract(std::nullopt).Scores.empty());
  // In the table 42 as an int and 42 as a short are two keys, but both mean one user. The second
  // is refused instead of replacing the first.
  EXPECT_THROW(PlayersScoresDataContract(Table{{42, results}, {42_s, results}}), engine::InvalidOperation);
  EXPECT_THROW(PlayersScoresDataContract(Table{{42, 1}}), engine::BadCast);

  // One byte for each reward, in order and with repetitions: 2, 2, 7 becomes Kill, Kill,
  // KillRevenge. Before this line the key was absent, and Rewards had no value.
  results[66_b] = engine::Bytes{2, 2, 7};
  using enum GameLogic::Reward::RewardType;
  EXPECT_THAT(PlayerBattleResultsData(1, results).Rewards.value(), ElementsAre(Kill, Kill, KillRevenge));
  ForEachFault<Table>(results, "", [](const Table& faulty, const std::string& path, Fault fault) {
    // Key 66 is the only one that may be missing. With a wrong type it throws like the others.
    if (path != "66" || fault == Fault::WrongType) {
      EXPECT_THROW(PlayerBattleResultsData(1, faulty), engine::Error) << path;
    }
  });
}

TEST_F(BattleScoresTest, TeamsWithoutPointsAreLeftOut) {
  // Team 2 has a table but no points. It is left out with an error, not entered with 0, and team 1
  // is still read.
  const DataContract::TeamScoresDataContract scores(Table{{1_b, Table{{67_b, 500}}}, {2_b, Table()}});
  EXPECT_EQ(scores.Scores, (std::map<std::uint8_t, int>{{1, 500}}));
  EXPECT_THAT(TakeErrors(), ElementsAre("[TeamScoresDataContract.ctor] Can't find key ScorePoint(67) for team 2"));
}

TEST_F(BattleMessagesTest, RefusalsKeepWhatNamesTheOperation) {
  // A negative return code with a message makes a refusal out of whatever parameters are given.
  const auto refuse = [this](std::uint8_t code, const Parameters& parameters) {
    Listener.OnOperationResponse({code, -20, "why", parameters});
  };
  Listener.OnPickDroppedWeaponResponse.Add(
      &Ear, "refusal", [](const Operations::PickDroppedWeaponResponse& answer) { EXPECT_FALSE(answer.IsSuccessful); });
  // The recorded line shows neither the return code nor the message, so this handler checks that
  // subscribers can read them.
  Listener.OnLaunchKillstreakResponse.Add(&Ear, "refusal", [](const Operations::LaunchKillstreakResponse& answer) {
    EXPECT_EQ(std::tuple(answer.IsSuccessful, answer.ResponseReturnCode, answer.DebugMessage),
              std::tuple(false, -20, "why"));
  });
  // The text under key 2 would be a wrong type in a successful answer. A refused one doesn't read
  // it, and keeps only the drop and the bot.
  refuse(156, {{0, 9_b}, {1, 4_b}, {2, "unread"}});
  refuse(137, {{1, 12_s}, {2, 1_b}});
  // Without parameters the answer is still told, with the number 0 and the optional fields empty.
  refuse(145, {});
  refuse(227, {{7, 2_b}});
  // The slot is given as 1 but told as 0, since this refusal reads only the bot's number. The same
  // goes for the slot 2 in the refusal of code 226.
  refuse(152, {{1, 9_b}, {2, 1_b}});
  refuse(155, {{0, 9_b}});
  refuse(226, {{14, 9_b}, {7, 2_b}});
  EXPECT_THAT(Heard, ElementsAre("OnPickDroppedWeaponResponse [PickDroppedWeaponResponse] DropID=4, "
                                 "PickedWeaponData.Count=, LoadedAmmo=, ReservedAmmo=, BotActorID=9",
                                 "OnThrowGrenadeBattleUnitResponse [ThrowGrenadeBattleUnitResponse] "
                                 "GrenadeSlotIndex=1, GrenadeUsedCount=0, BotActorNr=",
                                 "OnActivateBoosterResponse [ActivateBoosterResponse] BoosterId:0, BoosterUsedCount:, "
                                 "BotActorNr:",
                                 "OnLaunchKillstreakResponse [LaunchKillstreakResponse] KillstreakSlotIndex=2, "
                                 "BotActorID=",
                                 "OnSwitchWeaponResponse [SwitchWeaponResponse] WpnSlotIndexToSelect=0, "
                                 "WpnIDToRevert=, WhenSwitchingWillFinish=, BotActorID=9, InterruptedReloadingWpnData=",
                                 "OnReloadWeaponResponse [ReloadWeaponResponse] WeaponID=0, "
                                 "TimeWhenReloadingWillBeFinished=, LoadedAmmo=, ReservedAmmo=, BotActorID=9",
                                 "OnActivateKillstreakResponse [ActivateKillstreakResponse] KillstreakSlotIndex=0, "
                                 "BotActorID=9, TimeOfFinishing="));
  // Seven refusals leave six errors, because that of LaunchKillstreakResponse is told to its
  // subscribers but not logged.
  EXPECT_THAT(TakeErrors(), ElementsAre("PickDroppedWeaponResponse invalid response returnCode:-20 msg:why",
                                        "ThrowGrenadeBattleUnitResponse invalid response returnCode:-20 msg:why",
                                        "ActivateBoosterResponse invalid response returnCode:-20 msg:why",
                                        "SwitchWeaponResponse invalid response returnCode:-20 msg:why",
                                        "ReloadWeaponResponse invalid response returnCode:-20 msg:why",
                                        "ActivateKillstreakResponse invalid response returnCode:-20 msg:why"));
}

TEST_F(BattleMessagesTest, LobbyRoomsAndSquads) {
  // Empties the record before the call and returns what this single answer brought about. If the
  // third argument is left out, the answer has no parameters, which differs from empty ones.
  const auto answer = [this](std::uint8_t code, std::int16_t returnCode, std::optional<Parameters> parameters = {}) {
    Heard.clear();
    Listener.OnOperationResponse({code, returnCode, "why", std::move(parameters)});
    return TakeHeard();
  };
  EXPECT_THAT(answer(230, 0), ElementsAre("OnJoinLobbyEvent"));
  EXPECT_TRUE(Listener.IsJoinedToLobby());
  // The refusal also takes back the state that the successful answer has set.
  EXPECT_THAT(answer(230, -11), ElementsAre("OnJoinLobbyFailedEvent MaxPlayers"));
  EXPECT_FALSE(Listener.IsJoinedToLobby());

  TakeLog();
  for (const std::uint8_t code : {228, 229}) {
    // Of the room's properties, the value under 12 must not appear in the text and is replaced by
    // stars.
    EXPECT_THAT(answer(code, 0, Parameters{{254, 3}, {236, 2_b}, {248, Table{{12_b, "secret"}, {9_b, "Harbour"}}}}),
                ElementsAre("OnJoinRoomEvent [JoinRoomResponse] ActorNr: 3, RoomState:Play, CurrentGameProperties: "
                            "{12: ***, 9: Harbour}"));
    EXPECT_THAT(answer(code, 0, Parameters{{254, 3}}), ElementsAre(HasSubstr("ActorNr: 3, RoomState:None")));
    // The actor's number has to be an int here. A byte makes the join fail with an event of its
    // own instead of an exception that leaves the listener.
    EXPECT_THAT(answer(code, 0, Parameters{{254, 3_b}}), ElementsAre("OnJoinRoomFailedEvent UnkownError "));
    EXPECT_THAT(answer(code, -18, Parameters()), ElementsAre("OnJoinRoomFailedEvent RoomNotFound why"));
  }
  EXPECT_THAT(TakeErrors(), IsEmpty());
  WebUrls::UseServer("http://127.0.0.1:9/");  // nobody
  // A failed join also leaves a line about the data meant for the web server. It tells empty
  // parameters, without game properties, from parameters that are null.
  answer(229, 1, Parameters());
  answer(229, -18);
  EXPECT_THAT(
      TakeErrors(),
      ElementsAre("[SendDataToServer] data=opResponse.Parameters not contains game properties Host= ReturnCode=1",
                  "[SendDataToServer] data=opResponse.Parameters is null Host="));

  for (const std::uint8_t code : {50, 51}) {
    EXPECT_THAT(answer(code, 0, Parameters{{29, 8}}),
                ElementsAre("OnMakeSquadEvent [SquadOperationResponse] BattleSquadID = 8 "));
    // A text in place of the number turns the success into a failure event, as with the rooms.
    EXPECT_THAT(answer(code, 0, Parameters{{29, "8"}}), ElementsAre("OnMakeSquadFailedEvent UnkownError"));
    EXPECT_THAT(answer(code, -21), ElementsAre("OnMakeSquadFailedEvent IncorrectLevel"));
  }
  EXPECT_THAT(answer(254, 0), ElementsAre("OnLeftRoomEvent Ok"));
  EXPECT_THAT(answer(99, 0, Parameters{{100, 1}}), ElementsAre("OnOperationResponseServerConfig {100: 1}"));
  EXPECT_THAT(answer(100, 0), ElementsAre("OnRefreshingUserKitsDoneEvent"));

  // An exception in a subscriber counts as a failed join. The fixture subscribed earlier and has
  // already recorded the success, so both events are heard.
  Listener.OnJoinRoomEvent.Add(&Ear, "fails", [](const auto&) { throw std::runtime_error("no such map"); });
  EXPECT_THAT(answer(229, 0, Parameters{{248, Table()}}),
              ElementsAre(StartsWith("OnJoinRoomEvent"), "OnJoinRoomFailedEvent UnkownError "));

  TakeLog();
  // The key under 240 must be masked in the log, and the null player leaves an empty line.
  const std::vector<Value> players{Parameters{{13, 5_s}, {240, "a secret"}}, nullptr};
  EXPECT_THAT(answer(49, 0, Parameters{{29, 8}, {245, Table{{252_b, players}}}}), IsEmpty());
  // An answer with a code that the listener doesn't handle is logged with its name and number, and
  // no event follows.
  EXPECT_THAT(answer(148, 0), IsEmpty());
  EXPECT_THAT(TakeErrors(),
              ElementsAre("Battle [JoinSquadResponse] SquadId = 8 Players = \n13[UserLevel]:5 240[AuthKey]:*** \n\n",
                          StartsWith("[BattleListener.OnOperationResponse(...)] Unknown OperationCode = Shot, "
                                     "returnCode=Ok! opResponse=OperationResponse 148")));
}

TEST_F(BattleMessagesTest, ErrorsOfTheGameLogicServerComeAfterTheAnswer) {
  // Return code -17 passes on an error of another server, whose kind is the short under key 14.
  // The answer's own event comes first, then the general one with the operation's name.
  Listener.OnOperationResponse({229, -17, "why", Parameters{{14, 5_s}}});
  EXPECT_THAT(TakeHeard(), ElementsAre("OnJoinRoomFailedEvent GameLogicError why",
                                       "OnGameLogicServerErrorEvent JoinRoom GameLogicError SaveNoConnectionToGL"));
  // The answer can't be read without its slot.
  Listener.OnOperationResponse({138, -17, "why", Parameters{{14, 5_s}}});
  EXPECT_THAT(TakeHeard(), ElementsAre("OnGameLogicServerErrorEvent LaunchGrenadeBattleUnit GameLogicError "
                                       "SaveNoConnectionToGL"));
  // Without parameters the kind is unknown and told as None. Empty parameters, as in the next
  // call, bring no second event.
  Listener.OnOperationResponse({254, -17, "why", std::nullopt});
  EXPECT_THAT(TakeHeard(),
              ElementsAre("OnLeftRoomEvent GameLogicError", "OnGameLogicServerErrorEvent Leave GameLogicError None"));
  Listener.OnOperationResponse({254, -17, "why", Parameters()});
  EXPECT_THAT(TakeHeard(), ElementsAre("OnLeftRoomEvent GameLogicError"));
  // An int under key 14 is refused, although 5 as a short is accepted above.
  EXPECT_THROW(Listener.OnOperationResponse({254, -17, "why", Parameters{{14, 5}}}), engine::BadCast);
}

}  // namespace
