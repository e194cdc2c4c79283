#pragma once

#include <map>
#include <string>

#include "data/catalogue/ItemTypes.h"
#include "engine/core/Life.h"

namespace Battle {
class IBattlePlayer;
}

namespace Battle::Killstreaks {

// Counts how many killstreaks of each type each team runs. Where all fight all, they are one team.
class KillstreakLimiter {
  using PlayerRef = engine::Ref<IBattlePlayer>;

 public:
  std::uint8_t GetActiveKillstreaksCount(const PlayerRef& player, KillStreakType type) const;
  void Inc(const PlayerRef& player, KillStreakType type);
  // Never below 0.
  void Dec(const PlayerRef& player, KillStreakType type);
  std::string ToText() const;

 private:
  using Limit = std::map<KillStreakType, std::uint8_t>;

  std::map<std::uint8_t, Limit> _limits;
};

}  // namespace Battle::Killstreaks
