#pragma once

#include <memory>
#include <span>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/core/Life.h"

// The numbered places of a kit for one kind of equipment, from 1 on. A place knows the id of its item first; the item
// itself is found once the inventory has loaded.
template <class T>
class BaseSlot : public engine::EventTarget {
 public:
  using ItemRef = std::shared_ptr<T>;
  using List = std::vector<ItemRef>;

  BaseSlot(const BaseSlot&) = delete;
  BaseSlot& operator=(const BaseSlot&) = delete;

  int SlotsCount() const { return static_cast<int>(_slotsData.size()); }
  // None for an empty place. A place that doesn't exist is logged.
  ItemRef operator[](int slot) const;
  template <class Slot>
    requires std::is_enum_v<Slot>
  ItemRef operator[](Slot slot) const {
    return (*this)[static_cast<int>(slot)];
  }
  // The same without the log.
  ItemRef GetSlotItemModel(int slot) const;
  // What the servers are told: 0 for an empty place and for an item that the player doesn't own.
  virtual int GetSlotID(int slot) const;

  // As the server knows it; nothing is sent.
  void Load(std::span<const int> itemIDs) {
    InitSlotsDict({itemIDs.begin(), itemIDs.end()});
    FollowInventory();
  }
  virtual void Clean() { _slotsData.clear(); }
  virtual std::string ToText() const;

 protected:
  struct SlotData {
    int ItemID = 0;  // 0 = empty
    ItemRef ItemModel;
  };

  BaseSlot() = default;
  // In place of all that it had.
  void InitSlotsDict(const std::vector<int>& itemIDs);
  // Finds the items now if the inventory has loaded, and after each load. A constructor calls it last.
  void FollowInventory();
  virtual void SyncWithInventory(const List& items);

  // None empties the place. False, and haveChanges untouched, when there is no such place.
  bool Set(int slot, const ItemRef& item, bool& haveChanges);
  // Null when there is no such place.
  const SlotData* Find(int slot) const;

  virtual const char* ClassName() const = 0;

 private:
  void OnLoadUserInventory();

  std::vector<SlotData> _slotsData;
};

// For grenades and boosters: the catalogue says which place an item goes to.
template <class T>
class SuppliesSlot : public BaseSlot<T> {
 public:
  using typename BaseSlot<T>::ItemRef;

  // At its own place.
  bool IsSet(const T& item) const;
  bool IsSet(int slot) const;
  // What is used up keeps its place for when the player has more of it.
  int GetSlotID(int slot) const override;

 protected:
  // False for none and for an item without a place.
  bool SetSlot(const ItemRef& item, ItemRef& previous, bool& haveBeenChanged);
  bool ResetSlot(const ItemRef& item, bool& haveBeenChanged);
};
