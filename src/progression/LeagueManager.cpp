#include "progression/LeagueManager.h"

#include <algorithm>
#include <array>

#include "data/json/BaseLists.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"

void LeagueManager::Init(const GameLogic::JSON::JSON_LeaguesSpan& spans) {
  _leagues.clear();
  for (const std::vector<int>* range : {&spans.v6, &spans.v5, &spans.v4, &spans.v3, &spans.v2, &spans.v1}) {
    _leagues.push_back(std::make_shared<League>(GetLeagueCount() + 1, *range));
  }
}

std::shared_ptr<League> LeagueManager::CalculateLeague(int trophies) const {
  // From the top: where ranges overlap, the higher league counts.
  const auto found = std::find_if(_leagues.rbegin(), _leagues.rend(), [trophies](const auto& league) {
    return trophies >= league->MinTrophies() && (trophies < league->MaxTrophies() || league->MaxTrophies() == 0);
  });
  return found == _leagues.rend() ? nullptr : *found;
}

engine::Colour LeagueManager::GetLeagueColor(const std::shared_ptr<League>& league) {
  static constexpr std::array COLOURS = {
      engine::Colour::FromBytes(0xFF, 0xFF, 0xFF), engine::Colour::FromBytes(0xD4, 0x8A, 0x57),
      engine::Colour::FromBytes(0xA6, 0xD6, 0xE8), engine::Colour::FromBytes(0xFF, 0xBE, 0x4C),
      engine::Colour::FromBytes(0x9E, 0xAE, 0xFF), engine::Colour::FromBytes(0xFF, 0x77, 0x1D)};
  if (league == nullptr) {
    return engine::Colour::White();
  }
  if (league->Index() < 1 || league->Index() > static_cast<int>(COLOURS.size())) {
    engine::Log::Info(Format("Have no color for league with index {0}", league->Index()));
    return engine::Colour::White();
  }
  return COLOURS[static_cast<std::size_t>(league->Index() - 1)];
}
