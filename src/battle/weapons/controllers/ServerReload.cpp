/*
 * Hands the server's reload data to the weapon with the matching id. The held weapon is tried
 * first and must not be null; the found one is used only when the ids differ, and may be null,
 * which gives null back.
 */
#include "battle/weapons/controllers/ServerReload.h"

#include "battle/weapons/BattleWeapon.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"

using engine::Log;

std::shared_ptr<BattleWeapon> ServerReload::Apply(const char* tag, const std::shared_ptr<BattleWeapon>& held,
                                                  const std::shared_ptr<BattleWeapon>& found) const {
  if (held->WeaponID() == WeaponID) {
    held->ProcessReloadingData(TimeWhenFinished, LoadedAmmo, ReservedAmmo);
    return held;
  }
  // With id 7 from the server and 3 in hand, the mismatch is logged and weapon 7 reloads out of
  // sight.
  Log::Error(
      Format("[{0}.ProcessReloadingData] Current weapon and weapon to reload from server does not match, will tried "
             "to find wpn from server and reload it in foreground! Data from server = (weaponID={1}, loadedAmmo={2}, "
             "reservedAmmo={3}).",
             tag, WeaponID, LoadedAmmo, ReservedAmmo));
  if (!found) {
    Log::Error(
        Format("[{0}.InterruptReProcessReloadingDataloading] Can't find weapon with id {1}. loadedAmmo={2}, "
               "reservedAmmo={3}",
               tag, WeaponID, LoadedAmmo, ReservedAmmo));
    return nullptr;
  }
  // Comes before the log line below, so that its counts are those after the data was taken.
  found->ProcessReloadingData(TimeWhenFinished, LoadedAmmo, ReservedAmmo);
  const auto describe = [](const BattleWeapon& weapon) {
    return Format("{0}:{1} (LA={2} AR={3})", weapon.WeaponID(), weapon.Type(), weapon.LoadedAmmo(),
                  weapon.AmmoReserve());
  };
  Log::Error(Format("[{0}.ProcessReloadingData] Weapon {1} has been reloaded while current weapon is {2}.", tag,
                    describe(*found), describe(*held)));
  return found;
}
