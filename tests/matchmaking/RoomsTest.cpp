/*
 * Checks how the client judges, sorts and requests rooms, without a battle or a server: the tests
 * build the data a server would send and hand it to the classes that read it. Listed makes a
 * room's data, Room and Server wrap it, and Properties makes the table that answers a joining
 * player. The fixture sets the player's level and the list of maps, on which the verdicts depend.
 * Lists, maps and configuration are reached through singletons and static calls, so some tests set
 * a value first to see whether it survives.
 */
#include "battle/core/movement/NetworkDev.h"
#include "data/json/BaseLists.h"
#include "matchmaking/GameParameter.h"
#include "matchmaking/RoomSettingsRequest.h"
#include "matchmaking/RoomSettingsResponse.h"
#include "matchmaking/connectors/RoomConnector.h"
#include "matchmaking/rooms/RoomListManager.h"
#include "profile/LocalUser.h"
#include "tests/support/Support.h"

namespace {

using testing::ElementsAre;
using Vexil::Network::Config::ServerConfig;
using Vexil::Network::Config::ServerNetworkType;
using Key = Vexil::Network::Nexar::Operations::GameParameter;
using Verdict = RoomListManager::RoomAccessibilityType;
using enum GameModeType;

// What a server says of a room.
struct Listed {
  // The defaults describe a room that the fixture's player may join, so a test names only what
  // differs. The order of the fields matters as well: Listed{3, 4} is three players of at most
  // four.
  int Online = 1;
  int Max = 16;
  GameModeType Mode = TEAM_DEATHMATCH;
  std::string Map = "Port";
  int LevelMin = 1;
  int LevelMax = 99;
  int StartTime = 0;  // with one, its battle runs

  // The reader goes by position, so the order is fixed. The last value depends on StartTime: 1
  // without one, 2 with one.
  ResponseRoom::Data Data() const {
    return {Map,   LevelMin, LevelMax,  static_cast<int>(Mode), 5, 30, Online, Max,
            false, false,    StartTime, StartTime == 0 ? 1 : 2};
  }
};

class RoomsTest : public test::EngineTest {
 protected:
  RoomsTest() {
    // Level 50 lies below the 70 of "Late", and the limits in the tests are set just around it.
    // "Closed" is there to be refused as disabled.
    LocalUser::SetLevel(50);
    MapList::Instance().InitBaseList({{1, "Port", 255, "8,16", 1, true, 1},
                                      {2, "Closed", 255, "8", 0, false, 1},
                                      {3, "Late", 2, "4,12", 1, true, 70}});
  }

  static ResponseRoom::ServerPtr Server(int id, int ping = 0) {
    auto server = std::make_shared<ServerConfig>(id, "127.0.0.1", "", 1, 1, ServerNetworkType::Battle, "EU");
    server->UpdateNexarPing(ping);
    return server;
  }
  static ResponseRoom Room(const Listed& listed, int serverTime = 0) {
    return {Server(1), 7, listed.Data(), serverTime};
  }
  static std::vector<int> IDs(const ResponseRooms& rooms) {
    std::vector<int> ids;
    std::ranges::transform(rooms, std::back_inserter(ids), &RoomInfo::RoomID);
    return ids;
  }
  // The types count as much as the values: the mode is a byte and the limits are 16 bits wide. A
  // mode of another type is refused, as the last test shows.
  static engine::Table Properties(GameModeType mode) {
    const std::int16_t some = 5;
    return {{Key::GAME_MODE, static_cast<std::uint8_t>(mode)},
            {Key::TIME_LIMIT, some},
            {Key::FRAG_LIMIT, some},
            {Key::FRIENDLY_FIRE, false},
            {Key::LVL_MIN, some},
            {Key::LVL_MAX, some},
            {Key::MAP, "Port"},
            {Key::MAX_USERS, some},
            {Key::ROOM_ID, 9}};
  }
};

TEST_F(RoomsTest, TheFirstTestThatARoomFailsIsItsVerdict) {
  struct Case {
    Listed Room;
    Verdict Expected;
    GameModeType Mode = NONE;
    std::string Map = "Default";
  };
  // NONE with "Default" asks for any room, and an empty map name does the same. GUN_GAME is the
  // exception: it is offered only to those who ask for that mode. The room with 16 players and a
  // minimum level of 60 fails twice and is reported as full, so that test comes before the level.
  // Level limits include their ends: 50 to 50 admits a player of level 50.
  for (const Case& c : std::vector<Case>{{{}, Verdict::Accessible},
                                         {{}, Verdict::Accessible, TEAM_DEATHMATCH, ""},
                                         {{.StartTime = 1}, Verdict::InaccessibleByJoiningTime},
                                         {{}, Verdict::MapIsNotMatched, NONE, "Closed"},
                                         {{}, Verdict::GameModeIsNotMatched, BOMB},
                                         {{.Mode = GUN_GAME}, Verdict::GameModeIsNotMatched},
                                         {{.Mode = GUN_GAME}, Verdict::Accessible, GUN_GAME},
                                         {{.Online = 16, .LevelMin = 60}, Verdict::RoomIsFull},
                                         {{.LevelMin = 50, .LevelMax = 50}, Verdict::Accessible},
                                         {{.LevelMin = 51}, Verdict::InaccessibleByRoomLevel},
                                         {{.Map = "Closed"}, Verdict::MapIsDisabled},
                                         {{.Map = "Late"}, Verdict::InaccessibleByMapLevel},
                                         {{.Map = "Unheard"}, Verdict::MapIsNotFound}}) {
    EXPECT_EQ(RoomListManager::IsRoomAccessible(Room(c.Room), c.Mode, c.Map), c.Expected) << Room(c.Room).ToText();
  }
}

TEST_F(RoomsTest, AChosenRoomIsRefusedForItsMapBeforeAnythingElse) {
  using enum ClientJoiningErrorType;
  // The order differs from that of the list above: here the level comes before the number of
  // players, so a full room with a maximum level of 49 is refused for the level. The map precedes
  // both.
  for (const auto& [room, refusal] : std::vector<std::pair<Listed, ClientJoiningErrorType>>{
           {{}, OK},
           {{.Online = 16}, RoomIsFull},
           {{.Online = 16, .LevelMax = 49}, UserLvlIsTooHighForRoom},
           {{.Map = "Late", .LevelMin = 60}, UserLvlIsTooLowForMap},
           {{.Online = 16, .Map = "Unheard"}, CurrentJoiningRoomIsNull}}) {
    EXPECT_EQ(RoomConnectionTactics::RoomConnector::RefusalOf(Room(room)), refusal);
  }
}

TEST_F(RoomsTest, ARunningBattleCanBeJoinedOnlyDuringItsFirstSeconds) {
  // Times are in milliseconds, so this battle has run for 50.5 seconds. After 9.9 more it is 60.4
  // seconds old and still open; 0.2 later, at 60.6, it is closed. A BOMB battle is already closed
  // at 50.5.
  ResponseRoom room = Room({.StartTime = 100'000}, 150'500);
  EXPECT_FALSE(Room({.Mode = BOMB, .StartTime = 100'000}, 150'500).IsRoomAvailToJoinByTime());
  RunSeconds(9.9f);
  room.UpdateRoomData(Listed{.Online = 3, .StartTime = 100'000}.Data(), 0);  // without a time the deadline stays
  EXPECT_TRUE(room.IsRoomAvailToJoinByTime());
  RunSeconds(0.2f);
  EXPECT_FALSE(room.IsRoomAvailToJoinByTime());
  // Data with fewer fields than expected throws.
  EXPECT_THROW(room.UpdateRoomData({"Port", 1, 2}, 0), engine::Error);

  // The server's clock has wrapped since the battle began.
  constexpr int HIGHEST = 0x7FFFFFFF;
  // 30 seconds up to the highest value and 20 after it make 50, which is still in time; with 40
  // after it they make 70, which is too late. A plain subtraction would give a huge negative age.
  EXPECT_TRUE(Room({.StartTime = HIGHEST - 30'000}, 20'000).IsRoomAvailToJoinByTime());
  EXPECT_FALSE(Room({.StartTime = HIGHEST - 30'000}, 40'000).IsRoomAvailToJoinByTime());
}

TEST_F(RoomsTest, TheFullestRoomOfTheNearestServerComesFirst) {
  RoomListManager& list = RoomListManager::Instance();
  const auto far = Server(1, 80);
  const auto near = Server(2, 40);
  // Full, so this server stays in the offer with no room to show. The next one has a free room,
  // but with its ping of 1000 it isn't offered at all.
  list.UpdateRoomInfo(far, {{1, Listed{16}.Data()}}, 0);
  list.UpdateRoomInfo(Server(3, 1000), {{1, Listed{}.Data()}}, 0);
  list.Add(near, list.ParseRooms(near, {{1, Listed{8}.Data()}, {2, Listed{15}.Data()}, {3, Listed{3, 4}.Data()}}, 0));
  // Add leaves a known room as it is. Had it taken the 16 players, room 1 would be full and
  // missing from the offer below.
  list.Add(near, list.ParseRooms(near, {{1, Listed{16}.Data()}}, 0));  // known already

  RoomListManager::RoomTable offer = list.GetAvailToJoinRooms(NONE, "Default");
  ASSERT_EQ(offer.size(), 2u);
  // Fullness is a share of the places: 15 of 16, then 3 of 4, then 8 of 16. By bare numbers room 3
  // would come last.
  EXPECT_THAT(IDs(offer[0].Rooms), ElementsAre(2, 3, 1));
  EXPECT_TRUE(offer[1].Rooms.empty());

  // No data means that the room is gone, and an unknown number such as 99 is ignored. Unlike Add,
  // this changes a known room: 14 of 16 now puts room 1 before room 3.
  list.UpdateRoomInfo(near, {{2, std::nullopt}, {1, Listed{14}.Data()}, {99, std::nullopt}}, 0);
  EXPECT_THAT(IDs(list.GetAvailToJoinRooms(NONE, "Default")[0].Rooms), ElementsAre(1, 3));
  // Rooms that aren't offered count too: one on the far server, one on server 3 and two on the
  // near one. A server that the list doesn't know gives -1, not 0.
  EXPECT_EQ(list.GetTotalRoomsCount(), 4);
  EXPECT_EQ(list.GetRoomsCountForServer(Server(4)), -1);
}

TEST_F(RoomsTest, OneThatOnlyNewerClientsCanReadHidesNoOther) {
  RoomListManager& list = RoomListManager::Instance();
  const auto server = Server(1);
  ResponseRoom::Data newer = Listed{}.Data();
  // Too large for 16 bits, so this room can't be read. It must be dropped alone, without an
  // exception that would take room 2 with it.
  newer[5] = 100'000;
  list.Add(server, list.ParseRooms(server, {{1, newer}, {2, Listed{}.Data()}, {3, std::nullopt}}, 0));
  EXPECT_THAT(IDs(list.GetAvailToJoinRooms(NONE, "Default").at(0).Rooms), ElementsAre(2));
}

TEST_F(RoomsTest, SettingsFollowTheirModeAndMapOntoTheWire) {
  MyRoomSettings settings(RoomConnectionMode::Create);
  EXPECT_EQ(std::pair(settings.MaxPlayers(), settings.FragLimit()), (std::pair<short, short>(10, 2000)));
  settings.SetMap(MapList::GetMap("Late"));
  // The mode wins over the map: the settings fall back to the default map, and the frag limit goes
  // from 2000 to the 25 of the new mode.
  settings.SetGameMode(DEATHMATCH);  // which that map doesn't offer
  settings.SetSelectPlayerIndex(4);
  EXPECT_TRUE(settings.Map()->IsDefault());
  EXPECT_EQ(std::pair(settings.MaxPlayers(), settings.FragLimit()), (std::pair<short, short>(10, 25)));

  // Builds the request anew from the current settings at each call. The order of the keys is
  // compared too, not just their presence.
  const auto keys = [&] {
    std::vector<int> sent;
    for (const auto& [key, value] : RoomSettingsRequest(settings).Serialize()) {
      sent.push_back(key);
    }
    return sent;
  };
  settings.SetDBG_TimeLimit(0);
  EXPECT_THAT(keys(), ElementsAre(4, 5, 13, 8, 9, 10, 2, 230));
  // Once a time limit is chosen and the hidden flag is set, keys 14 and 15 appear at the front,
  // and the rest keep their order.
  settings.SetTimeLimitIndex(1);
  settings.SetDBG_HiddenRoom(false);
  EXPECT_THAT(keys(), ElementsAre(14, 15, 4, 5, 13, 8, 9, 10, 2, 230));
}

TEST_F(RoomsTest, AJoinedRoomSetsItsTunables) {
  const engine::Table tunables{
      {Key::REMOTE_ANIMATION_SEND, true},     {Key::REMOTE_ANIMATION_RECEIVE, true},
      {Key::TRANSFORM_PER_SECOND, 40},        {Key::DESTROY_GEOMETRY, false},
      {Key::RESPAWN_SHIELD, std::int16_t{7}}, {Key::RESPAWN_SHIELD_DEATHMATCH, std::int16_t{3}}};
  // Neither of these two is among the tunables, and they fare differently: jumping falls back to
  // false, while the drop radius keeps its 9. Both are set beforehand to make that visible.
  Configuration::SetIsJumpingAllowed(true);
  Configuration::SetDropRadius(9);
  // The same tunables go in twice; the mode decides which of the two shields becomes the respawn
  // delay.
  for (const auto& [mode, shield] : {std::pair(DEATHMATCH, 3), {TEAM_DEATHMATCH, 7}}) {
    engine::Table properties = Properties(mode);
    properties[Key::GAME_PARAM] = tunables;
    EXPECT_EQ(RoomSettingsResponse(properties).Map()->SystemName(), "Port");
    EXPECT_EQ(Configuration::RespawnDelay(), shield);
  }
  EXPECT_FALSE(Configuration::IsJumpingAllowed());
  EXPECT_EQ(Configuration::DropRadius(), 9);
  EXPECT_EQ(NetworkDev::TPS, 40);

  // Without tunables the send rate doesn't keep the 40 of the room before but returns to 100.
  engine::Table properties = Properties(BOMB);
  EXPECT_EQ(RoomSettingsResponse(properties).AIMode(), BattleAIMode::None);
  EXPECT_EQ(NetworkDev::TPS, 100);
  properties[Key::GAME_MODE] = 32;  // no byte
  EXPECT_THROW(RoomSettingsResponse{properties}, engine::Error);
}

}  // namespace
