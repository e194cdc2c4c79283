/*
 * Keeps the rewards that a battle server pays and picks the set for the current battle. The
 * constructor reads the sprites from an asset, Initialize fills the tables by mode and league, and
 * SwitchLeague copies one of them into _current, which is all that GetReward looks at. So the
 * calls have to come in that order, and new tables have no effect on GetReward until the league is
 * switched again.
 */
#include "data/config/BattleRewardsConfig.h"

#include <algorithm>
#include <vector>

#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/json/Json.h"
#include "engine/text/Format.h"
#include "foundation/Lookup.h"

namespace GameLogic::Reward {

namespace {

// In the order of the server's keys, which begin at 1.
constexpr float RewardData::* VALUES[] = {&RewardData::Exp,     &RewardData::Point,      &RewardData::TeamPoint,
                                          &RewardData::Trophie, &RewardData::VCur,       &RewardData::RCur,
                                          &RewardData::PVPCur,  &RewardData::Killstreak, &RewardData::SCur};

// One entry of the asset: the sprite that stands for a reward type.
struct JSON_RewardItem {
  std::string Sprite;
  RewardType rType{};
  FIELDS(Sprite, rType)
};
struct JSON_Rewards {
  std::string Atlass;
  std::vector<JSON_RewardItem> d;
  FIELDS(Atlass, d)
};

}  // namespace

// Walks through VALUES while counting the key up from 1, so Exp is read from key 1, VCur from 5
// and SCur from 9. Reordering VALUES or inserting into its middle would shift the later fields to
// wrong keys.
RewardData RewardData::Read(const engine::Table* record) {
  RewardData data;
  std::uint8_t key = 1;
  for (float RewardData::* value : VALUES) {
    if (record != nullptr) {
      record->Read(key, data.*value);
    }
    ++key;
  }
  return data;
}

// Enable rests on this, so a new field has to be added here as well as to VALUES.
float RewardData::GetMaxValue() const {
  return std::max({Exp, Point, TeamPoint, Trophie, VCur, RCur, PVPCur, Killstreak, SCur});
}

std::string RewardData::ToText() const {
  return Format(
      "[RewardData] Exp={0}, Point={1}, TeamPoint={2}, Trophie={3}, VCur={4}, RCur={5}, PVPCur={6}, Killstreak={7}, "
      "SCur={8}",
      Exp, Point, TeamPoint, Trophie, VCur, RCur, PVPCur, Killstreak, SCur);
}

std::string RewardHelper::GetNameLocalizationTerm(RewardType type) {
  return Format("Battlescreens/TarskRewardType.{0}", type);
}
std::string RewardHelper::GetDescLocalizationTerm(RewardType type) {
  return Format("Battlescreens/TarskRewardType.{0}_desc", type);
}

}  // namespace GameLogic::Reward

namespace GameLogic::Config {

BattleRewardsConfig::BattleRewardsConfig() {
  constexpr const char* FILE = "Config/rewards";
  const auto file = engine::Assets::Load<engine::TextAsset>(FILE);
  if (!file) {
    engine::Log::Error(Format("[BattleRewardsConfig] There is no file {0}", FILE));
    // Without the file the atlas name and the sprites stay empty, but the rewards still work.
    return;
  }
  try {
    if (const auto rewards = engine::Json::Read<Reward::JSON_Rewards>(file->Text())) {
      _atlas = rewards->Atlass;
      for (const Reward::JSON_RewardItem& item : rewards->d) {
        _sprites[item.rType] = item.Sprite;
      }
    }
  } catch (const engine::ParseError& error) {
    // A malformed file is logged and not passed on, so that the asset is unloaded below in this
    // case too.
    engine::Log::Error(Format("[BattleRewardsConfig] {0}: {1}", FILE, error.Message()));
  }
  engine::Assets::Unload(file);
}

// The table is nested: mode, then league, then reward type, then the record.
void BattleRewardsConfig::Initialize(const engine::Table& data) {
  for (const auto& [mode, leagues] : data) {
    std::map<int, Rewards>& ofMode = _byLeague[static_cast<GameModeType>(mode.Get<std::uint8_t>())];
    // Drops leagues and rewards from an earlier table of this mode. Modes that the new data
    // doesn't mention keep theirs.
    ofMode.clear();
    for (const auto& [league, records] : leagues.Get<engine::Table>()) {
      Rewards& rewards = ofMode[league.Get<int>()];
      for (const auto& [type, record] : records.Get<engine::Table>()) {
        rewards[static_cast<RewardType>(type.Get<std::uint8_t>())] =
            RewardData::Read(record.Is<engine::Table>() ? &record.Get<engine::Table>() : nullptr);
      }
    }
  }
}

void BattleRewardsConfig::SwitchLeague(GameModeType mode, int userLeague) {
  const auto ofMode = _byLeague.find(mode);
  if (ofMode == _byLeague.end()) {
    // An empty set differs from none: GetReward then reports a missing type instead of a missing
    // configuration. The tutorial is expected to have no rewards, so nothing is logged for it.
    _current.emplace();
    if (mode != GameModeType::TUTORIAL) {
      engine::Log::Error(
          Format("[BattleRewardsConfig.SwitchLeague] Can't find league {0} for game mode {1}! Empty rewards list will "
                 "be used!",
                 userLeague, mode));
    }
    return;
  }
  const std::map<int, Rewards>& leagues = ofMode->second;
  // With tables for leagues 0 and 3, a player of league 3 gets table 3 and one of league 5 gets
  // table 0.
  const auto league = leagues.contains(userLeague) ? leagues.find(userLeague) : leagues.find(0);
  if (league == leagues.end()) {
    _current.reset();
    engine::Log::Error(
        Format("[BattleRewardsConfig.SwitchLeague] Can't find default league for {0}! It will cause unpredictable "
               "behaviour!",
               mode));
    return;
  }
  // This is a copy, so a later Initialize can't change the rewards of a running battle.
  _current = league->second;
}

const Reward::RewardData* BattleRewardsConfig::GetReward(RewardType type) const {
  if (!_current) {
    engine::Log::Error(Format("[RewardManager.GetReward] _currentConfig is null. rd={0}", type));
    return nullptr;
  }
  const auto found = _current->find(type);
  if (found == _current->end()) {
    engine::Log::Error(Format("[RewardManager.GetReward] RewardType:{0} not exist!", type));
    return nullptr;
  }
  // Points into _current, so the pointer must not be kept beyond the next SwitchLeague.
  return &found->second;
}

std::string BattleRewardsConfig::GetSpriteName(RewardType type) const {
  return ValueOr(_sprites, type);
}

}  // namespace GameLogic::Config
