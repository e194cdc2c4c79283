/*
 * Picks the killstreak class for the type named in the server's table and builds it, turning
 * failures into a log and null.
 */
#include "battle/units/killstreaks/BattleKillstreaksFactory.h"

#include "battle/units/killstreaks/TimedKillstreaks.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "network/realtime/battle/Keys.h"

namespace Battle::Killstreaks {

KillstreakRef BattleKillstreaksFactory::CreateKillStreak(const engine::Parameters& data,
                                                         const engine::Ref<IBattlePlayer>& owner,
                                                         const engine::Ref<Spline>& copterWaypoints,
                                                         const WeaponServices& services) {
  // The constructors run inside the try as well, so an engine::Error from one of them also ends as
  // a log and null, and the rest of the kit can still be built.
  try {
    const auto type = static_cast<KillStreakType>(data.Get<std::uint8_t>(KillstrikeDataKey::Type));
    switch (type) {
      case KillStreakType::Radar:
        return std::make_shared<BattleKillstreakRadar>(data, owner);
      case KillStreakType::AntiRadar:
        return std::make_shared<BattleKillstreakAntiRadar>(data, owner);
      case KillStreakType::Turret:
        return std::make_shared<BattleKillstreakTurret>(data, owner);
      case KillStreakType::RCBombCar:
        return std::make_shared<BattleKillstreakRadioCar>(data, owner);
      case KillStreakType::HelicopterTurret:
        // The paths may still be null at this point; the controller passes them on with
        // SetWaypoints when they come.
        return std::make_shared<BattleKillstreakHelicopter>(data, owner, copterWaypoints);
      case KillStreakType::RocketLauncher:
      case KillStreakType::Shield:
      case KillStreakType::Flamer:
        // These three kinds share one class and differ by what their table holds.
        return std::make_shared<BattleKillstreakWeaponBase>(data, owner, services);
      case KillStreakType::Juggernaut:
        return std::make_shared<BattleKillstreakJuggernaut>(data, owner, services);
      default:
        engine::Log::Error(Format("[BattleKillStreak.CreateKillStreak] Unknown killstreak type '{0}'!", type));
    }
  } catch (const engine::Error& error) {
    engine::Log::Error(Format("[BattleKillStreak.CreateKillStreak] Can't read the killstreak! {0}", error.what()));
  }
  // Reached from the default case and from the catch.
  return nullptr;
}

}  // namespace Battle::Killstreaks
