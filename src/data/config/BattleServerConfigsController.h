#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <tuple>
#include <vector>

#include "data/catalogue/WeaponType.h"
#include "data/config/BattleRewardsConfig.h"
#include "data/config/GameModeType.h"
#include "engine/realtime/Values.h"

namespace GameLogic::Config {

// What a battle server sets for single game modes. None for a mode that it says nothing of.
class GameModeConfigs {
 public:
  struct KnivesDMModeConfig {
    bool AllowedToUseFirstSlotGrenades = true;
    bool AllowedToUseSecondSlotGrenades = true;
  };
  // Step by step: the weapon, and the kills that lead to the next one. The lengths may differ.
  struct GunGameModeConfig {
    std::optional<std::vector<std::int16_t>> WeaponsIDs;
    std::optional<std::vector<std::uint8_t>> KillsToChangeWeapon;
  };
  struct PickWeaponModeConfig {
    int PlayRoundsForOneTeam = 0;
    std::string ToText() const;
  };

  GameModeConfigs() = default;
  // Settings by mode. Throws BadCast for a value of the wrong type.
  explicit GameModeConfigs(const engine::Table& data);

  // Asked for by the class of the mode's settings; none when the server sent none.
  template <class Config>
  const std::optional<Config>& GetConfig() const {
    return std::get<const std::optional<Config>&>(std::tie(_knives, _gunGame, _pickWeapon));
  }
  bool HasConfig(GameModeType mode) const;

 private:
  std::optional<KnivesDMModeConfig> _knives;
  std::optional<GunGameModeConfig> _gunGame;
  std::optional<PickWeaponModeConfig> _pickWeapon;
};

class AutoshotDelay {
 public:
  AutoshotDelay() = default;
  // By weapon type; NONE is the default. Throws BadCast or Overflow for a delay that is no short number.
  explicit AutoshotDelay(const engine::Table& data);

  int GetDelay(WeaponType type) const;
  bool Exist(WeaponType type) const { return _delays.contains(type); }

 private:
  std::map<WeaponType, int> _delays;
  int _default = 0;
};

// The settings of the battle servers, each asked for once in a run, and those of the server that the player is
// connected to; empty ones before that.
class BattleServerConfigsController {
 public:
  // Takes the server's answer; what it leaves out stays as it was. Throws for a value of the wrong type, and then
  // keeps nothing of the answer, so that the server is asked again.
  static void AddConfig(const std::string& serverID, const engine::Parameters& serverConfigData, bool switchOnThis);
  // False when the server has to be asked.
  static bool Switch(const std::string& serverID);

  static const Config::GameModeConfigs& GameModeConfigs() { return Current().Modes; }
  static BattleRewardsConfig& RewardsConfig() { return Current().Rewards; }
  static const AutoshotDelay& AutoshotDelayConfig() { return Current().Delays; }

 private:
  struct Data {
    Config::GameModeConfigs Modes;
    BattleRewardsConfig Rewards;
    AutoshotDelay Delays;
  };
  static Data& Current();

  inline static std::map<std::string, std::shared_ptr<Data>> _data;
  inline static std::shared_ptr<Data> _current;
};

}  // namespace GameLogic::Config
