#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "data/catalogue/Icon.h"
#include "data/config/GameModeType.h"
#include "engine/math/Vectors.h"
#include "engine/reflect/Fields.h"
#include "foundation/Singleton.h"

namespace GameLogic::JSON {
struct JSON_MapBase;
}

// A place for battles. Its scene bears the system name.
class Map {
 public:
  static constexpr const char* MAP_ICONS_PATH = "Gui/Icons/Maps/";

  // The last of its player counts is offered first, unless another one is given.
  Map(std::string systemName, std::string name, int modesMask, int defaultPlayerIndex = 3);
  explicit Map(const GameLogic::JSON::JSON_MapBase& json);
  // Stands for any map.
  static std::shared_ptr<Map> GetDefaultMap();
  bool IsDefault() const { return _systemName == "Default"; }

  int MapID() const { return _id; }
  const std::string& SystemName() const { return _systemName; }
  std::string NameLocTerm() const { return "Maps/" + _name; }
  // Bits of GameModeType.
  int ModesMask() const { return _modesMask; }
  bool HaveMode(GameModeType mode) const;
  // How many players a room may have; the index is that of the number offered first.
  const std::vector<std::string>& AvailPlayers() const { return _availPlayers; }
  int DefaultPlayerIndex() const { return _defaultPlayerIndex; }
  // None for an index outside the list, and for an entry that is no number.
  std::optional<std::int16_t> PlayerCount(int index) const;
  bool IsEnabled() const { return _isEnabled; }
  int NeedLvl() const { return _needLvl; }
  bool IsLocked() const;
  // None when there is no picture.
  engine::Ref<engine::Texture> Ico() const { return _ico.Get(); }
  void UnloadIcon() { _ico.Unload(); }

  bool operator==(const Map& other) const { return _name == other._name; }
  // For sorting: the default map first, then what the player may enter, by level.
  bool operator<(const Map& other) const;
  std::string ToText() const;

 private:
  int _id = 0;
  std::string _systemName;
  std::string _name;
  int _modesMask = 0;
  std::vector<std::string> _availPlayers{"4", "6", "8", "10"};
  int _defaultPlayerIndex = 0;
  bool _isEnabled = false;
  int _needLvl = 0;
  Icon _ico;
};

class MapList : public Singleton<MapList> {
 public:
  using List = std::vector<std::shared_ptr<Map>>;
  static constexpr const char* PLAYED_MAPS_PREFS_KEY = "PlayedMaps";

  // Throws InvalidOperation for an empty list.
  void InitBaseList(const std::vector<GameLogic::JSON::JSON_MapBase>& json);
  static const List& Maps() { return Instance()._maps; }
  static bool IsMapIndexValid(int index) { return index >= 0 && index < static_cast<int>(Maps().size()); }
  // Of the default map a new one each time; none for an unknown name.
  static std::shared_ptr<Map> GetMap(const std::string& systemName);
  // Its term; empty for an unknown scene.
  static std::string GetMapName(const std::string& sceneName);

  // Only enabled maps.
  static List GetAllowedMaps(GameModeType mode);
  static bool HaveAnySuitableMap(GameModeType mode) { return !GetAllowedMaps(mode).empty(); }
  // Those of them that the player may enter.
  static List GetOpenMaps(GameModeType mode);
  // One of these; each comes once before any comes again. None when there is none.
  static std::shared_ptr<Map> GetRandomAllowedMap(GameModeType mode);
  // When all were played, the next round begins.
  static List GetUnplayedMaps(const List& allMaps);
  static void SetPlayedMap(const std::string& mapSystemName);

  void UnloadResource();

 private:
  List _maps;
};

namespace GameLogic::JSON::Radar {

// Where the radar's picture of a map lies in the world: two markers at opposite corners.
struct JSON_RadarItem {
  // Position, angles in degrees and scale of the left bottom one, then of the right top one.
  engine::Vec3 rmlbP, rmlbR, rmlbS;
  engine::Vec3 rmrtP, rmrtR, rmrtS;
  int sc = 1024;  // width and height of the picture
  FIELDS(rmlbP, rmlbR, rmlbS, rmrtP, rmrtR, rmrtS, sc)

  // None when there is no file for the map, or it can't be read.
  static std::optional<JSON_RadarItem> ReadFromFile(const std::string& mapName);
};

}  // namespace GameLogic::JSON::Radar
