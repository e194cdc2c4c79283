/*
 * Keeps the list of battle maps, picks those a player may enter, and reads where the radar's
 * picture of a map lies. InitBaseList must fill the list before the static queries can find more
 * than the default map. A random choice narrows the list in steps: enabled maps with the mode,
 * then those open to the player, then those not played yet. The names of chosen maps are kept in
 * the settings, in one record for all modes.
 */
#include "data/catalogue/Map.h"

#include <algorithm>

#include "data/config/AccessLimiter.h"
#include "data/config/StaticAndConstItems.h"
#include "data/json/BaseLists.h"
#include "engine/assets/Assets.h"
#include "engine/core/Random.h"
#include "engine/json/Json.h"
#include "engine/settings/Settings.h"
#include "engine/text/Format.h"
#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "foundation/ExceptionAnalytic.h"
#include "foundation/Lookup.h"
#include "foundation/Utils.h"
#include "profile/LocalUser.h"

using engine::Settings;

// The icon's path is built from the member, since the parameter has been moved from by then;
// _systemName has to stay declared before _ico.
Map::Map(std::string systemName, std::string name, int modesMask, int defaultPlayerIndex)
    : _systemName(std::move(systemName)),
      _name(std::move(name)),
      _modesMask(modesMask),
      _defaultPlayerIndex(defaultPlayerIndex),
      _ico(MAP_ICONS_PATH + _systemName) {}

Map::Map(const GameLogic::JSON::JSON_MapBase& json)
    : _id(json.i),
      _systemName(json.n),
      _name(Format("map_{0}_name", json.n)),
      _modesMask(json.m),
      _availPlayers(engine::Split(json.p, ",")),
      _defaultPlayerIndex(json.dp),
      _isEnabled(json.ena),
      _needLvl(json.nlvl),
      _ico(MAP_ICONS_PATH + _systemName) {}

std::shared_ptr<Map> Map::GetDefaultMap() {
  // This map isn't part of the list, isn't enabled and has no mode bits. Its default index of 3
  // picks 10 from the preset counts 4, 6, 8 and 10.
  return std::make_shared<Map>("Default", "map_Default_name", 0);
}

std::optional<std::int16_t> Map::PlayerCount(int index) const {
  return index >= 0 && index < std::ssize(_availPlayers) ? engine::Parse<std::int16_t>(_availPlayers[index])
                                                         : std::nullopt;
}

bool Map::HaveMode(GameModeType mode) const {
  const int bits = GameModeTypeUtils::ConvertToMask(mode);
  // All bits of the mode are needed: a mask of 6 has a mode of 4, but not one of 5.
  return (_modesMask & bits) == bits;
}

bool Map::IsLocked() const {
  return LocalUser::Level() < _needLvl;
}

bool Map::operator<(const Map& other) const {
  const auto rank = [](const Map& map) {
    // For a player of level 10, the default map ranks (0, 0), a map for level 5 ranks (1, 5) and
    // one for level 20 ranks (2, 20). Maps for the same level tie, though operator== tells them
    // apart by name.
    return map.IsDefault() ? std::tuple(0, 0) : std::tuple(map.IsLocked() ? 2 : 1, map._needLvl);
  };
  return rank(*this) < rank(other);
}

std::string Map::ToText() const {
  return Format(
      "[Map]\n  MapID={0}, SystemName={1}, Modes={2}, \n  AvailPlayers={3}, DefaultPlayerIndex={4}, \n  IsDefault={5}, "
      "Enabled={6}, NeedLvl={7}",
      _id, _systemName, _modesMask, Vexil::Utils::ArrayToString(_availPlayers), _defaultPlayerIndex, IsDefault(),
      _isEnabled, _needLvl);
}

void MapList::InitBaseList(const std::vector<GameLogic::JSON::JSON_MapBase>& json) {
  // Checked before the list is cleared, so an empty answer leaves the earlier maps in place.
  if (json.empty()) {
    throw engine::InvalidOperation("[MapList] InitBaseList json is null or empty");
  }
  _maps.clear();
  for (const GameLogic::JSON::JSON_MapBase& record : json) {
    _maps.push_back(std::make_shared<Map>(record));
  }
}

std::shared_ptr<Map> MapList::GetMap(const std::string& systemName) {
  if (systemName == "Default") {
    return Map::GetDefaultMap();
  }
  return FindBy(Maps(), systemName, &Map::SystemName);
}
std::string MapList::GetMapName(const std::string& sceneName) {
  const std::shared_ptr<Map> map = GetMap(sceneName);
  return map == nullptr ? std::string() : map->NameLocTerm();
}

MapList::List MapList::GetAllowedMaps(GameModeType mode) {
  // A copy of the pointers, so that erasing doesn't touch the shared list.
  List maps = Maps();
  std::erase_if(maps, [mode](const auto& map) { return !map->IsEnabled() || !map->HaveMode(mode); });
  return maps;
}

MapList::List MapList::GetOpenMaps(GameModeType mode) {
  const int level = LocalUser::Level();
  if (!AccessLimiter::IsGameModeAccessible(mode, level)) {
    return {};
  }
  List maps = GetAllowedMaps(mode);
  std::erase_if(maps, [level](const auto& map) {
    return map->IsDefault() || !AccessLimiter::IsMapAccessible(*map, level, LocalUser::Permission().Admin);
  });
  return maps;
}

std::shared_ptr<Map> MapList::GetRandomAllowedMap(GameModeType mode) {
  const List candidates = GetOpenMaps(mode);
  const List unplayed = GetUnplayedMaps(candidates);
  // Nothing unplayed can mean no record yet or a finished round; both open all candidates. With
  // maps A and B and only A recorded, B is taken; the next call starts a new round, in which B may
  // come again at once.
  const List& choice = unplayed.empty() ? candidates : unplayed;
  if (choice.empty()) {
    return nullptr;
  }
  const int index = engine::Random::Range(0, static_cast<int>(choice.size()));
  const std::shared_ptr<Map>& map = choice[static_cast<std::size_t>(index)];
  SetPlayedMap(map->SystemName());
  return map;
}

MapList::List MapList::GetUnplayedMaps(const List& allMaps) {
  if (!Settings::Has(PLAYED_MAPS_PREFS_KEY)) {
    return {};
  }
  const std::vector<std::string> played = engine::Split(Settings::GetText(PLAYED_MAPS_PREFS_KEY), ";");
  List maps = allMaps;
  std::erase_if(maps,
                [&played](const auto& map) { return std::ranges::find(played, map->SystemName()) != played.end(); });
  if (maps.empty()) {
    Settings::SetText(PLAYED_MAPS_PREFS_KEY, "");
  }
  return maps;
}
void MapList::SetPlayedMap(const std::string& mapSystemName) {
  Settings::SetText(PLAYED_MAPS_PREFS_KEY, Settings::GetText(PLAYED_MAPS_PREFS_KEY) + mapSystemName + ";");
}

void MapList::UnloadResource() {
  std::ranges::for_each(_maps, &Map::UnloadIcon);
}

namespace GameLogic::JSON::Radar {

std::optional<JSON_RadarItem> JSON_RadarItem::ReadFromFile(const std::string& mapName) {
  if (mapName.empty()) {
    return std::nullopt;
  }
  const auto file =
      engine::Assets::Load<engine::TextAsset>(Format("{0}/{1}", StaticAndConstItems::RadarConfigPath, mapName));
  if (!file) {
    return std::nullopt;
  }
  const std::string text = file->Text();
  // The text was copied above, so the asset can be released before parsing, which may throw.
  engine::Assets::Unload(file);
  try {
    return engine::Json::Read<JSON_RadarItem>(text);
  } catch (const engine::Error& error) {
    ExceptionAnalytic::Instance().AddException(error);
    return std::nullopt;
  }
}

}  // namespace GameLogic::JSON::Radar
