#pragma once

#include "battle/units/killstreaks/WeaponKillstreaks.h"

class Spline;

namespace Battle::Killstreaks {

// Makes the killstreak that a table of the server describes.
class BattleKillstreaksFactory {
 public:
  // None, and logged, for an unknown type and for a table that can't be read.
  static KillstreakRef CreateKillStreak(const engine::Parameters& data, const engine::Ref<IBattlePlayer>& owner,
                                        const engine::Ref<Spline>& copterWaypoints, const WeaponServices& services);
};

}  // namespace Battle::Killstreaks
