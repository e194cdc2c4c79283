#pragma once

#include <memory>

class BattleWeapon;

// What the server says of a reload that has begun.
struct ServerReload {
  int WeaponID = 0;
  int TimeWhenFinished = 0;
  int LoadedAmmo = 0;
  int ReservedAmmo = 0;

  // To the weapon in hand when that is meant, as it should be; else to the one that was found by the id, if any. Gives
  // the one that took it. The tag begins the lines of the log.
  std::shared_ptr<BattleWeapon> Apply(const char* tag, const std::shared_ptr<BattleWeapon>& held,
                                      const std::shared_ptr<BattleWeapon>& found) const;
};
