/*
 * Chooses the object that runs a room's mode and holds what the modes share. Mode itself serves as
 * the plain deathmatch, with its test for the end of the battle and its refusal of wishes. The
 * helpers below cut down a fighter's kit for the Restrict of several modes, and carry a mode's
 * updates to the clients.
 */
#include "server/battle/modes/Mode.h"

#include "data/config/GameModeType.h"
#include "server/battle/Match.h"
#include "server/battle/Scores.h"
#include "server/battle/modes/BombMode.h"
#include "server/battle/modes/ControlPointsMode.h"
#include "server/battle/modes/GunGameMode.h"
#include "server/battle/modes/PickWeaponMode.h"

namespace server {
namespace {

// A deathmatch with blades: it differs from the plain one only in the kit and in that no weapons
// are dropped.
class KnivesMode : public Mode {
 public:
  using Mode::Mode;

  bool DropsWeapons() const override { return false; }
  void Restrict(Fighter& fighter) const override {
    LeaveOnlyKnife(fighter.Carried);
    TakeHeavyThings(fighter.Carried);
    fighter.Carried.Booster.reset();
  }
};

}  // namespace

std::unique_ptr<Mode> Mode::Make(Match& match) {
  switch (static_cast<GameModeType>(match.Settings().Mode)) {
    case GameModeType::DEATHMATCH_KNIVES:
      return std::make_unique<KnivesMode>(match);
    case GameModeType::GUN_GAME:
      return std::make_unique<GunGameMode>(match);
    case GameModeType::CONTROL_POINTS:
      return std::make_unique<ControlPointsMode>(match);
    case GameModeType::BOMB:
      return std::make_unique<BombMode>(match);
    case GameModeType::PICK_WEAPON:
      return std::make_unique<PickWeaponMode>(match);
    // A mode without a class of its own is no error; it is played as a deathmatch.
    default:
      return std::make_unique<Mode>(match);
  }
}

bool Mode::IsForAll() const {
  return GameModeTypeUtils::IsAllAgainstAllMode(static_cast<GameModeType>(_match.Settings().Mode));
}

void Mode::OnWish(Fighter&, const Table&) {
  throw Denied("Not in this mode");
}

// Reaching the limit is enough: at 30, a fighter's 30th kill decides it when all are against all,
// and otherwise the 30th point of the better team.
bool Mode::IsDecided() const {
  const int limit = _match.Settings().FragLimit;
  if (IsForAll()) {
    return std::ranges::any_of(_match.Fighters(),
                               [limit](const auto& one) { return one.second.Score.Kills() >= limit; });
  }
  return std::max(_match.Scores().PointsOf(BattleTeam::Swat), _match.Scores().PointsOf(BattleTeam::Terror)) >= limit;
}

void Mode::LeaveOnlyKnife(Loadout& loadout) const {
  std::erase_if(loadout.Weapons, [](const auto& one) { return one.first != KNIFE_SLOT; });
  // Only the knife's slot can be left by now, so empty means that he brought no blade.
  if (loadout.Weapons.empty()) {
    const Json& plain = _match.Goods().Get("weapons", "wt", static_cast<int>(WeaponType::ONE_HANDED_COLD_ARMS));
    loadout.Weapons[KNIFE_SLOT] = Weapon::Make(_match.Goods(), plain);
  }
}

void Mode::TakeHeavyThings(Loadout& loadout) {
  constexpr int EXPLOSIVE_SLOT = 0;
  // Grenades in the other slots stay with him.
  loadout.Grenades.erase(EXPLOSIVE_SLOT);
  loadout.Killstreaks.clear();
}

void Mode::TellUpdate(const Table& update) const {
  _match.Tell(Event::UpdateGameMode, {{TarskEventKey::Data, update}});
}

}  // namespace server
