/*
 * Describes the room a player asks for and turns it into the properties that are sent. It is
 * filled either from his own settings or from a room the server has listed. Serialize needs a map,
 * so when a room is created SetRandomMapIfNeed has to run before it.
 */
#include "matchmaking/RoomSettingsRequest.h"

#include "data/catalogue/Map.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "matchmaking/GameParameter.h"
#include "matchmaking/rooms/ResponseRoom.h"
#include "profile/LocalUser.h"

RoomSettingsRequest::RoomSettingsRequest(const MyRoomSettings& settings)
    : AIMode(settings.AIMode()),
      GameMode(settings.GameMode()),
      FragLimit(settings.FragLimit()),
      FriendlyFire(settings.FriendlyFire()),
      RoomConnectionMode(settings.RoomConnectionMode()),
      MaxPlayers(settings.MaxPlayers()),
      Map(settings.Map()),
      DBG_WorldType(settings.DBG_WorldType()),
      DBG_HiddenRoom(settings.DBG_HiddenRoom()),
      DBG_TimeLimit(settings.DBG_TimeLimit()) {}

// The member RoomConnectionMode hides the enum of the same name, hence the leading colons.
RoomSettingsRequest::RoomSettingsRequest(const ResponseRoom& room)
    : AIMode(room.AIMode()),
      GameMode(room.GameMode()),
      FragLimit(room.FragLimit()),
      FriendlyFire(room.FriendlyFire()),
      RoomConnectionMode(::RoomConnectionMode::Join),
      MaxPlayers(room.UserMax()) {
  const auto found = std::ranges::find(MapList::Maps(), room.MapSystemName(), &::Map::SystemName);
  // A name that isn't in the catalogue leaves the map null. JoinRoom can live with that, since it
  // sends only the room's ID, but Serialize would throw.
  Map = found != MapList::Maps().end() ? *found : nullptr;
}

engine::Parameters RoomSettingsRequest::Serialize() const {
  using Vexil::Network::Nexar::Battle::ParameterKey;
  using enum Vexil::Network::Nexar::Operations::GameParameter;
  // Logged before the map is tested, so a request that then throws has still left its contents in
  // the log.
  engine::Log::Info(Format("Room sent\n{0}", *this));
  if (Map == nullptr) {
    throw engine::NullReference("A room can't be made without a map");
  }
  engine::Parameters properties;
  // An empty optional compares as less than any number, so both a missing limit and zero are left
  // out, while 1 is sent.
  if (DBG_TimeLimit >= 1) {
    properties[ParameterKey::DBG_TimeLimit] = *DBG_TimeLimit;
  }
  properties.SetIfGiven(ParameterKey::DBG_HiddenRoom, DBG_HiddenRoom);
  properties.SetIfGiven(ParameterKey::DBG_WorldType, DBG_WorldType);
  properties[FRAG_LIMIT] = FragLimit;
  properties[FRIENDLY_FIRE] = FriendlyFire;
  // Read at the moment of sending; the request itself holds no level.
  properties[USER_LEVEL] = LocalUser::Level();
  properties[GAME_MODE] = static_cast<std::uint8_t>(GameMode);
  properties[MAP] = Map->SystemName();
  properties[MAX_USERS] = MaxPlayers;
  properties[AI_MODE] = static_cast<std::uint8_t>(AIMode);
  // The request has no room ID to give, so zero goes out under this key.
  properties[ROOM_ID] = 0;
  return properties;
}

std::string RoomSettingsRequest::ToText() const {
  return Format(
      "[RoomSettingsRequest]\n  AIMode={0},\n  GameMode={1},\n  FragLimit={2},\n  FriendlyFire={3},\n  "
      "RoomConnectionMode={4},\n  MaxPlayers={5},\n  DBG_WorldType={6},\n  DBG_HiddenRoom={7},\n  "
      "DBG_TimeLimit={8},\n  Map={9}",
      AIMode, GameMode, FragLimit, FriendlyFire, RoomConnectionMode, MaxPlayers, DBG_WorldType, DBG_HiddenRoom,
      DBG_TimeLimit, Map);
}
