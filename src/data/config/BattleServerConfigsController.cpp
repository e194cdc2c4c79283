/*
 * Turns the answers of battle servers into settings and keeps them by server id. AddConfig parses
 * an answer into a new Data object and stores it only when all of it was read; Switch makes a
 * stored one current, and the static getters read from that. _data and _current share ownership of
 * the same object, so a league chosen through RewardsConfig stays with its server when the player
 * switches away and back.
 */
#include "data/config/BattleServerConfigsController.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/Lookup.h"
#include "network/realtime/battle/Codes.h"
#include "network/realtime/battle/Keys.h"

namespace GameLogic::Config {

using Vexil::Network::Nexar::Battle::ParameterKey;
namespace Keys = Vexil::Network::Nexar::Battle::Keys;

namespace {

// Just the value 1 permits. When the key isn't found, the grenades are allowed and an error is
// logged.
bool ReadPermission(const engine::Table& data, Keys::KnivesDMModeConfig key, const char* name) {
  if (const std::uint8_t* allowed = data.Find<std::uint8_t>(key)) {
    return *allowed == 1;
  }
  engine::Log::Error(Format("[KnivesDMModeConfig.ctor] Can't parse {0}! True is default!", name));
  return true;
}

// A missing list gives nullopt, which callers can tell from a list that was sent empty.
template <class T>
std::optional<std::vector<T>> ReadSteps(const engine::Table& data, Keys::GunGameModeConfig key, const char* name) {
  if (const std::vector<T>* steps = data.Find<std::vector<T>>(key)) {
    return *steps;
  }
  engine::Log::Error(Format("[GunGameModeConfig.ctor] Can't parse {0}!", name));
  return std::nullopt;
}

}  // namespace

std::string GameModeConfigs::PickWeaponModeConfig::ToText() const {
  return Format("[PickWeaponModeConfig] PlayRoundsForOneTeam={0}", PlayRoundsForOneTeam);
}

GameModeConfigs::GameModeConfigs(const engine::Table& data) {
  using Knives = Keys::KnivesDMModeConfig;
  using GunGame = Keys::GunGameModeConfig;
  for (const auto& [key, value] : data) {
    const GameModeType mode = static_cast<GameModeType>(key.Get<std::uint8_t>());
    if (value.IsNull()) {
      continue;  // a mode without settings
    }
    // The cast to a table waits until a known mode asks for it, so an unknown mode is merely
    // logged, whatever its value holds.
    const auto settings = [&value]() -> const engine::Table& { return value.Get<engine::Table>(); };
    switch (mode) {
      case GameModeType::DEATHMATCH_KNIVES:
        _knives = {
            ReadPermission(settings(), Knives::AllowedToUseFirstSlotGrenades, "AllowedToUseFirstSlotGrenades"),
            ReadPermission(settings(), Knives::AllowedToUseSecondSlotGrenades, "AllowedToUseSecondSlotGrenades")};
        break;
      case GameModeType::GUN_GAME:
        _gunGame = {ReadSteps<std::int16_t>(settings(), GunGame::WeaponsIDs, "WeaponsIDs"),
                    ReadSteps<std::uint8_t>(settings(), GunGame::KillsToChangeWeapon, "KillsToChangeWeapon")};
        break;
      case GameModeType::PICK_WEAPON:
        _pickWeapon = {settings().Get<std::uint8_t>(Keys::PickWeaponModeConfig::PlayRoundsForOneTeam)};
        break;
      default:
        engine::Log::Info(Format("[GameModeConfigsController.ParseGameModeData] Unknown game mode '{0}'!", mode));
    }
  }
}

// Modes without a settings class of their own give false, even if the server sent something for
// them.
bool GameModeConfigs::HasConfig(GameModeType mode) const {
  switch (mode) {
    case GameModeType::DEATHMATCH_KNIVES:
      return _knives.has_value();
    case GameModeType::GUN_GAME:
      return _gunGame.has_value();
    case GameModeType::PICK_WEAPON:
      return _pickWeapon.has_value();
    default:
      return false;
  }
}

// The entry for NONE becomes the fallback. With 200 for NONE and 350 for one other type, GetDelay
// gives 350 for that type and 200 for the rest. Without a NONE entry the fallback is 0.
AutoshotDelay::AutoshotDelay(const engine::Table& data) {
  for (const auto& [key, value] : data) {
    const WeaponType type = static_cast<WeaponType>(key.Get<std::uint8_t>());
    (type == WeaponType::NONE ? _default : _delays[type]) = value.Convert<std::int16_t>();
  }
}

int AutoshotDelay::GetDelay(WeaponType type) const {
  return ValueOr(_delays, type, _default);
}

void BattleServerConfigsController::AddConfig(const std::string& serverID, const engine::Parameters& serverConfigData,
                                              bool switchOnThis) {
  const auto known = _data.find(serverID);
  // Works on a copy, so parts missing from the answer keep their old values, and an exception
  // further down leaves both _data and _current untouched.
  const auto updated = known == _data.end() ? std::make_shared<Data>() : std::make_shared<Data>(*known->second);
  const auto part = [&](ParameterKey key) -> const engine::Table* {
    if (!serverConfigData.Has(key)) {
      engine::Log::Error(
          Format("[BattleServerConfigsController.AddConfig] There is no {0} for server '{1}'!", key, serverID));
      return nullptr;
    }
    return &serverConfigData.Get<engine::Table>(key);
  };
  if (const engine::Table* modes = part(ParameterKey::GameModeConfigs)) {
    // Replaces the part as a whole: a mode that the new table leaves out loses its earlier
    // settings.
    updated->Modes = Config::GameModeConfigs(*modes);
  }
  if (const engine::Table* rewards = part(ParameterKey::Rewards)) {
    // Starts from a new object, which has no league chosen yet. SwitchLeague has to be called
    // again before GetReward can find anything.
    updated->Rewards = BattleRewardsConfig();
    updated->Rewards.Initialize(*rewards);
  }
  if (const engine::Table* delays = part(ParameterKey::AutoshotDelay)) {
    updated->Delays = AutoshotDelay(*delays);
  }

  // Must run before the map entry is overwritten, as known->second is the old object only until
  // then. Otherwise the player's current server would go on using the old settings. References
  // taken from the getters earlier don't survive this replacement.
  if (known != _data.end() && _current == known->second) {
    _current = updated;
  }
  _data[serverID] = updated;
  if (switchOnThis) {
    Switch(serverID);
  }
}

// An unknown id leaves the current settings as they are.
bool BattleServerConfigsController::Switch(const std::string& serverID) {
  const auto found = _data.find(serverID);
  if (found == _data.end()) {
    return false;
  }
  _current = found->second;
  return true;
}

// Creates empty settings on first use, so the getters work before a server is chosen. They aren't
// put into _data, and the next successful Switch replaces them.
BattleServerConfigsController::Data& BattleServerConfigsController::Current() {
  if (_current == nullptr) {
    _current = std::make_shared<Data>();
  }
  return *_current;
}

}  // namespace GameLogic::Config
