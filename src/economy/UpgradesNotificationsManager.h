#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "data/catalogue/WeaponType.h"

class JexItem;
class KillStreak;
class Weapon;
class Wear;

// The player's items that can be upgraded since the last new level of the player. Menus mark them until they were
// looked at.
class UpgradesNotificationsManager {
  template <class T>
  using List = std::vector<std::shared_ptr<T>>;

 public:
  // Follows the player's level from now on.
  static void Init();
  static void Clean();

  static const List<Weapon>& GetWeaponUpgrade() { return _weapons; }
  static const List<Wear>& GetWearUpgrade() { return _wears; }
  static const List<KillStreak>& GetKillStreakUpgrades() { return _killstreaks; }
  static int GetCountWeaponUpgrade(WeaponType type);

  // This very item.
  static bool ExistWeaponUpgrade(const std::shared_ptr<JexItem>& item);
  static bool ExistWearUpgrade(const std::shared_ptr<JexItem>& item);
  static bool ExistKillstreakUpgrade(const std::shared_ptr<JexItem>& item);
  // The player has seen it.
  static void RemoveInspectedWpnUpgrade(const std::shared_ptr<JexItem>& item);
  static void RemoveInspectedWearUpgrade(const std::shared_ptr<JexItem>& item);
  static void RemoveInspectedKillstreakUpgrade(const std::shared_ptr<JexItem>& item);

 private:
  static void OnLevelChanged();

  inline static List<Weapon> _weapons;
  inline static List<Wear> _wears;
  inline static List<KillStreak> _killstreaks;
  inline static bool _isInited = false;
  inline static std::int16_t _level = 0;
};
