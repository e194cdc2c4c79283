#pragma once

#include <memory>
#include <vector>

#include "foundation/Singleton.h"

class Booster;
class Grenade;

// What the player owns: the catalogue's own items, never copies.
class Inventory : public Singleton<Inventory> {
 public:
  std::vector<std::shared_ptr<Grenade>>& Grenades() { return _grenades; }
  std::vector<std::shared_ptr<Booster>>& Boosters() { return _boosters; }

 private:
  std::vector<std::shared_ptr<Grenade>> _grenades;
  std::vector<std::shared_ptr<Booster>> _boosters;
};
