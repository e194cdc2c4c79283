#pragma once

#include <memory>
#include <vector>

#include "foundation/Singleton.h"

class Blueprint;
class JexItem;
class Weapon;
class WeaponPart;
class Wear;

// The catalogue. Its items live as long as the game; everybody holds these very objects.
class ShopManager : public Singleton<ShopManager> {
 public:
  ShopManager();
  ~ShopManager() override;

  std::vector<std::shared_ptr<Weapon>>& Weapons() { return _weapons; }
  std::vector<std::shared_ptr<WeaponPart>>& WeaponParts() { return _weaponParts; }
  std::vector<std::shared_ptr<Wear>>& Wears() { return _wears; }
  std::vector<std::shared_ptr<::Blueprint>>& Blueprint() { return _blueprints; }

  // None, with an error line, when there is no such blueprint.
  std::shared_ptr<::Blueprint> GetBlueprintByID(int bpID) const;
  // The weapon or wear that a blueprint makes; none when there is no such item.
  std::shared_ptr<JexItem> GetBlueprintItem(const ::Blueprint& blueprint) const;

  // The first with this id, or none.
  template <class T>
  static std::shared_ptr<T> Find(const std::vector<std::shared_ptr<T>>& list, int id) {
    for (const std::shared_ptr<T>& item : list) {
      if (item->ItemID() == id) {
        return item;
      }
    }
    return nullptr;
  }

 private:
  std::vector<std::shared_ptr<Weapon>> _weapons;
  std::vector<std::shared_ptr<WeaponPart>> _weaponParts;
  std::vector<std::shared_ptr<Wear>> _wears;
  std::vector<std::shared_ptr<::Blueprint>> _blueprints;
};
