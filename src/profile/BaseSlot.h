#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Log.h"
#include "engine/text/Format.h"

// The numbered places of a kit for one kind of equipment, from 1 on. A place knows an id at first, and the player's
// item once the inventory is there.
template <class T>
class BaseSlot {
 public:
  using ItemRef = std::shared_ptr<T>;

  virtual ~BaseSlot() = default;

  int SlotsCount() const { return static_cast<int>(_places.size()); }
  // None for an empty place; a number without a place is logged as well.
  ItemRef operator[](int slot) const {
    if (!HasPlace(slot)) {
      engine::Log::Error(Format("[BaseSlot<{0}>.this_get] Have no slot '{1}'!", _itemClass, slot));
    }
    return GetSlotItemModel(slot);
  }
  ItemRef GetSlotItemModel(int slot) const { return HasPlace(slot) ? PlaceOf(slot).Item : nullptr; }

  // What the server is told: 0 unless the player owns the item.
  virtual int GetSlotID(int slot) const {
    const ItemRef item = GetSlotItemModel(slot);
    if (item == nullptr || item->IsBuyed()) {
      return item == nullptr ? 0 : item->ItemID();
    }
    engine::Log::Error(
        Format("[BaseSlot<{0}>.GetSlotID(slot={1})] Error! Item is not buyed, it must not be there! 0 will be returned "
               "instead of item ID! ItemID={2}, ItemType={3}",
               _itemClass, slot, item->ItemID(), item->ItemType()));
    return 0;
  }

  // Gives the places the player's items by their ids; a place whose item isn't there keeps what it had.
  virtual void SyncWithInventory(const std::vector<ItemRef>& items) {
    for (const ItemRef& item : items) {
      for (Place& place : _places) {
        if (place.ItemID != 0 && place.ItemID == item->ItemID()) {
          place.Item = item;
        }
      }
    }
  }
  // Afterwards there is no place at all.
  void Clean() { _places.clear(); }

  std::string ToText() const {
    std::string text = Format("[{0}Slot]", _itemClass);
    for (int slot = 1; slot <= SlotsCount(); ++slot) {
      text += Format("\nSlot={0}, ItemID={1}, ItemModel={2}", slot, GetSlotID(slot), GetSlotItemModel(slot));
    }
    return text;
  }

 protected:
  BaseSlot(const char* itemClass, const std::vector<int>& ids) : _itemClass(itemClass) {
    for (const int id : ids) {
      _places.push_back({id, nullptr});
    }
  }

  // False without such a place, and then haveChanges stays as it was. None empties the place.
  bool Set(int slot, const ItemRef& item, bool& haveChanges) {
    if (!HasPlace(slot)) {
      return false;
    }
    Place& place = PlaceOf(slot);
    const int id = item == nullptr ? 0 : item->ItemID();
    haveChanges = place.ItemID != id;
    place = {id, item};
    return true;
  }
  // Also before the inventory is there; 0 for an empty place or none.
  int StoredID(int slot) const { return HasPlace(slot) ? PlaceOf(slot).ItemID : 0; }

 private:
  struct Place {
    int ItemID;
    ItemRef Item;
  };
  bool HasPlace(int slot) const { return slot >= 1 && slot <= SlotsCount(); }
  Place& PlaceOf(int slot) { return _places[static_cast<std::size_t>(slot - 1)]; }
  const Place& PlaceOf(int slot) const { return _places[static_cast<std::size_t>(slot - 1)]; }

  const char* _itemClass;
  std::vector<Place> _places;
};
