/*
 * Makes a room out of a client's wishes and builds the tables that tell clients its rules.
 * RoomFrom reads the request, lets the catalogue's row of the mode decide the limits, applies the
 * debug settings and checks the outcome; it gives a complete room or throws. PropertiesOf
 * describes one such room, ServerConfiguration what is the same in all of them. Both take their
 * values from the same catalogue that the battles use.
 */
#include "server/battle/RoomSettings.h"

#include "data/config/GameModeType.h"
#include "matchmaking/GameParameter.h"
#include "server/battle/Places.h"
#include "server/battle/Scores.h"

namespace server {
namespace {

using Key = ParameterKey;
using Vexil::Network::Nexar::Operations::GameParameter;

constexpr int MOST_FIGHTERS = 16;
constexpr int HIGHEST_LEVEL = 100;

void CheckMap(const Catalogue& goods, const Room& room) {
  const Json& maps = goods.List("maps");
  const int bit = GameModeTypeUtils::ConvertToMask(static_cast<GameModeType>(room.Mode));
  const auto isIt = [&room, bit](const Json& map) {
    // A map without a mask has 0 here and so fits no mode.
    return map["n"] == room.Map && map["ena"] == true && (map.value("m", 0) & bit) != 0;
  };
  // Being listed for the mode isn't enough: the map also needs at least one place of the kind
  // "base".
  if (std::none_of(maps.begin(), maps.end(), isIt) || PlacesOf(goods, room.Map, "base").empty()) {
    throw NoEntry{ReturnCode::MapNotAllowed};
  }
}

Table Tunables(const Catalogue& goods) {
  // The catalogue's row comes first, and the rules below replace what it may hold under the same
  // keys.
  Table tunables = ToTable(RowOf(goods, "room"));
  for (const GameParameter respawn : {GameParameter::RESPAWN_NORMAL, GameParameter::RESPAWN_PREMIUM}) {
    tunables[respawn] = Short(goods.Rule("respawn"));
  }
  for (const GameParameter shield : {GameParameter::RESPAWN_SHIELD, GameParameter::RESPAWN_SHIELD_DEATHMATCH}) {
    tunables[shield] = Short(goods.Rule("spawn shield"));
  }
  return tunables;
}

// League 0 is the one that all others fall back to.
Table RewardsOfModes(const Catalogue& goods) {
  Table modes;
  for (const Json& mode : goods.List("modes")) {
    Table deeds;
    // Scores grants from this same function, so the clients are told the values that a battle
    // really uses, with the shares of the mode already worked in.
    for (const auto& [type, worth] : RewardsIn(goods, mode["mode"])) {
      deeds[type] = ToTable(worth);
    }
    modes[mode["mode"].get<std::uint8_t>()] = Table{{0, deeds}};
  }
  return modes;
}

Table ModeSettings(const Catalogue& goods) {
  // The two lists belong together by index: the kills at a position are those needed with the
  // weapon at the same position.
  std::vector<std::int16_t> weapons;
  std::vector<std::uint8_t> kills;
  for (const Json& step : goods.List("gun game")) {
    weapons.push_back(step["w"]);
    kills.push_back(step["k"]);
  }
  using Knives = Keys::KnivesDMModeConfig;
  using GunGame = Keys::GunGameModeConfig;
  using PickWeapon = Keys::PickWeaponModeConfig;
  // The knife mode refuses the grenades of the first slot and allows those of the second. For the
  // last mode the rounds are halved upwards, so 5 rounds make 3 for one team.
  return {{GameModeType::DEATHMATCH_KNIVES,
           Table{{Knives::AllowedToUseFirstSlotGrenades, Byte(0)}, {Knives::AllowedToUseSecondSlotGrenades, Byte(1)}}},
          {GameModeType::GUN_GAME, Table{{GunGame::WeaponsIDs, weapons}, {GunGame::KillsToChangeWeapon, kills}}},
          {GameModeType::PICK_WEAPON, Table{{PickWeapon::PlayRoundsForOneTeam, Byte((goods.Rule("rounds") + 1) / 2)}}}};
}

Table AutoShotDelays(const Catalogue& goods) {
  constexpr int FOR_OTHERS = 200;
  // The entry for NONE holds the common delay; the rows below add the types that have one of their
  // own.
  Table delays{{WeaponType::NONE, Short(FOR_OTHERS)}};
  for (const Json& row : goods.List("auto shot")) {
    delays[row["type"].get<std::uint8_t>()] = row["delay"].get<std::int16_t>();
  }
  return delays;
}

void ReadDebugSettings(const Parameters& properties, const Player& player, Room& room) {
  const auto isWish = [&properties](Key key) { return properties.Has(key); };
  // The mere presence of one of these keys is refused, even when its value would change nothing.
  if (!MayDebug(player) &&
      std::ranges::any_of(std::array{Key::DBG_TimeLimit, Key::DBG_HiddenRoom, Key::DBG_WorldType}, isWish)) {
    throw Denied("Not allowed");
  }
  properties.Read<std::int16_t>(Key::DBG_TimeLimit, room.TimeLimit);
  properties.Read(Key::DBG_HiddenRoom, room.IsHidden);
  properties.Read<std::uint8_t>(Key::DBG_WorldType, room.AiMode);
}

}  // namespace

bool MayDebug(const Player& player) {
  const Json& rights = player.Parts.at("rights");
  // A right that isn't listed counts as 0, and one of the two is enough.
  return rights.value("a", 0) + rights.value("t", 0) != 0;
}

Room RoomFrom(const Catalogue& goods, const Parameters& properties, const Player& player) {
  constexpr int BOTS_FOR_ONE = 1;
  constexpr int BOTS_FOR_SEVERAL = 2;
  constexpr int BOTS_OF_SERVER = 3;
  const int span = static_cast<int>(goods.Rule("level span"));
  const int level = player.Level();
  // The levels are cut at both ends: with a span of 5, level 3 makes a room for 1 to 8, and level
  // 98 one for 93 to 100.
  Room room{.Map = properties.Get<std::string>(Key::Map),
            .LevelMin = std::max(level - span, 1),
            .LevelMax = std::min(level + span, HIGHEST_LEVEL),
            .Mode = properties.Get<std::uint8_t>(Key::GameMode),
            .MaxUsers = properties.Get<std::int16_t>(Key::MaxUsers),
            .FriendlyFire = properties.Get<bool>(Key::FriendlyFire)};
  const Json* mode = goods.Find("modes", "mode", room.Mode);
  if (mode == nullptr) {
    throw NoEntry{ReturnCode::CannotCreateRoom};
  }
  room.TimeLimit = mode->at("minutes");
  // The limit of the mode wins over the wish. The wish is read in either case, so the request has
  // to carry it even where it isn't used.
  room.FragLimit = mode->value("limit", int{properties.Get<std::int16_t>(Key::FragLimit)});
  properties.Read<std::uint8_t>(Key::AIMode, room.AiMode);
  properties.Read(Key::Password, room.Password);
  // After the mode's minutes and the AI mode, since a debug setting takes their place, and before
  // the checks, which hold for it too.
  ReadDebugSettings(properties, player, room);
  if (room.AiMode == BOTS_OF_SERVER) {
    room.AiMode = BOTS_FOR_SEVERAL;  // here the clients play them all
  }
  // Adds to what the debug settings have said, so a room that was to be hidden stays so.
  room.IsHidden |= room.AiMode == BOTS_FOR_ONE;
  // By now AI mode 3 has become 2, so whatever is neither 0, 1 nor 2 is refused here.
  if (room.MaxUsers < 1 || room.MaxUsers > MOST_FIGHTERS || room.TimeLimit < 1 || room.FragLimit < 1 ||
      (room.AiMode != 0 && !room.HasBots())) {
    throw NoEntry{ReturnCode::CannotCreateRoom};
  }
  CheckMap(goods, room);
  return room;
}

Table PropertiesOf(const Catalogue& goods, int id, const Room& room) {
  return {{Key::GameId, id},
          {Key::Map, room.Map},
          {Key::GameMode, Byte(room.Mode)},
          {Key::TimeLimit, Short(room.TimeLimit)},
          {Key::FragLimit, Short(room.FragLimit)},
          {Key::FriendlyFire, room.FriendlyFire},
          {Key::LvlMin, Short(room.LevelMin)},
          {Key::LvlMax, Short(room.LevelMax)},
          {Key::MaxUsers, Short(room.MaxUsers)},
          {Key::AIMode, Byte(room.AiMode)},
          {GameParameter::GAME_PARAM, Tunables(goods)}};
}

Parameters ServerConfiguration(const Catalogue& goods) {
  return {{Key::Rewards, RewardsOfModes(goods)},
          {Key::GameModeConfigs, ModeSettings(goods)},
          {Key::AutoshotDelay, AutoShotDelays(goods)}};
}

}  // namespace server
