#include "profile/UserKit.h"

#include "engine/core/Error.h"

UserKit::Equipment::Equipment(int slot, const Items& items)
    : Weapons(slot, items.Weapons),
      View(slot, items.Wears),
      Grenades(slot, items.Grenades),
      Boosters(slot, items.Boosters),
      KillStreaks(slot, items.KillStreaks) {}

UserKit::UserKit(int slot, const Items& items) : _slot(slot), _equipment(std::make_unique<Equipment>(slot, items)) {}

UserKit::Equipment& UserKit::Get() const {
  if (_equipment == nullptr) {
    throw engine::NullReference("The kit isn't bought");
  }
  return *_equipment;
}
