#pragma once

#include <memory>
#include <string>
#include <vector>

class Booster;
class Grenade;
class KillStreak;
class UserKitsController;
class Weapon;
class Wear;

// Items that no kit could take yet: the next load puts them into the first kit that lacks weapons.
struct DefaultUserKitReserveInitializer {
  std::vector<std::shared_ptr<Weapon>> Weapons;
  std::vector<std::shared_ptr<Wear>> Wears;
  std::shared_ptr<::Grenade> Grenade;
  std::shared_ptr<::Booster> Booster;
  std::shared_ptr<KillStreak> Killstreak_1;
  std::shared_ptr<KillStreak> Killstreak_2;

  std::string ToText() const;

  // The one that waits, or none. It outlives a restart of the game.
  inline static std::unique_ptr<DefaultUserKitReserveInitializer> Backup;
  // In place of an earlier one.
  static void Keep(DefaultUserKitReserveInitializer reserve);
  // Once the kits have found their items. Keeps the reserve when no kit needs it.
  static void Apply(UserKitsController& kits);
};
