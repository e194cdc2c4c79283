/*
 * Keeps one count per team and killstreak type. The player passed in serves only to find his team,
 * so teammates share a count. Inc creates entries that are missing, while reading and Dec never
 * add one.
 */
#include "battle/units/killstreaks/KillstreakLimiter.h"

#include "battle/avatar/players/IBattlePlayer.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"

namespace Battle::Killstreaks {

namespace {

std::uint8_t GetPlayerIDForLimit(const engine::Ref<IBattlePlayer>& player) {
  return static_cast<std::uint8_t>(player->Team());
}

}  // namespace

std::uint8_t KillstreakLimiter::GetActiveKillstreaksCount(const PlayerRef& player, KillStreakType type) const {
  const auto team = _limits.find(GetPlayerIDForLimit(player));
  return team != _limits.end() && team->second.contains(type) ? team->second.at(type) : 0;
}

void KillstreakLimiter::Inc(const PlayerRef& player, KillStreakType type) {
  // Indexing creates a missing team or type at 0, so the first call brings the count to 1.
  std::uint8_t& count = _limits[GetPlayerIDForLimit(player)][type];
  // Stops at 255, since one more would wrap to 0 and make the team look as if it ran none.
  if (count < UINT8_MAX) {
    ++count;
  }
}

void KillstreakLimiter::Dec(const PlayerRef& player, KillStreakType type) {
  const auto team = _limits.find(GetPlayerIDForLimit(player));
  // A team that was never counted is passed over silently; a missing type is logged.
  if (team == _limits.end()) {
    return;
  }
  const auto count = team->second.find(type);
  if (count == team->second.end()) {
    engine::Log::Error(Format("[KillstreamLimiter.Decrement] There is not key={0}!", type));
  } else if (count->second == 0) {
    engine::Log::Error(Format("[KillstreamLimiter.Decrement] Already zero! t={0}", type));
  } else {
    --count->second;
  }
}

std::string KillstreakLimiter::ToText() const {
  std::string text = "\n[KillstreakLimiter]\n{";
  for (const auto& [team, limit] : _limits) {
    text += Format("\n    {0} => ", team) + "\n    [Limit]\n    {";
    for (const auto& [type, count] : limit) {
      text += Format("\n        {0} => {1}", type, count);
    }
    text += "\n    }";
  }
  return text + "\n}";
}

}  // namespace Battle::Killstreaks
