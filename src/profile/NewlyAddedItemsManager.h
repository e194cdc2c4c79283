#pragma once

#include <algorithm>
#include <map>
#include <memory>
#include <vector>

#include "data/catalogue/ItemTypes.h"
#include "data/catalogue/Weapon.h"

// The items that the player got and didn't look at yet; menus mark them and show how many there are. Forgotten at the
// end of the run.
class NewlyAddedItemsManager {
 public:
  using Items = std::vector<std::shared_ptr<JexItem>>;

  // None is ignored. An item that can't be used isn't marked either, and logged.
  static void OnNewItemAdded(const std::shared_ptr<JexItem>& item);
  static void OnNewItemInspected(std::shared_ptr<JexItem> item);
  static const Items& GetNewItemsOfType(JexItemType type) { return _items[type]; }
  static int GetNewItemsCount(JexItemType type) { return static_cast<int>(_items[type].size()); }
  static int GetNewItemsCount(const std::vector<JexItemType>& types);
  template <class T, class Test>
  static int GetCount(const std::vector<T>& list, Test isSuitable) {
    return static_cast<int>(std::ranges::count_if(list, isSuitable));
  }
  // The items keep their marks.
  static void Clean() { _items.clear(); }

  struct WeaponHelper {
    // By the place of a kit that they go to.
    static void GetNewWeaponsCountByItsSlots(int& main, int& sidearm, int& third);
    // New parts, once for each marked weapon that they fit.
    static void GetNewWeaponsPartsCountByItsSlots(int& main, int& sidearm);
    static int GetCountWeaponsAndWeaponParts(WeaponType type);
    // New parts that fit a weapon, of one type or of any.
    static std::vector<std::shared_ptr<WeaponPart>> GetNewWeaponPartsForWeapon(WeaponPart::Type type, int weaponID);
    static int GetNewWeaponPartsCountForWeapon(WeaponPart::Type type, int weaponID);
    static int GetNewWeaponPartsCountForWeapon(int weaponID);

    // New weapons of one place and marked ones that new parts fit, which may stand there twice.
    using ByType = std::map<::WeaponType, std::vector<std::shared_ptr<Weapon>>>;
    static ByType GetNewWeaponsAndWeaponPartsItems(int slot);
    static int GetCountOfNewlyAddedWeapons(const ByType& weapons, ::WeaponType type);
  };

 private:
  inline static std::map<JexItemType, Items> _items;
};
