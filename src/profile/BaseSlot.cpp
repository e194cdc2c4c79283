/*
 * Keeps which item lies in which numbered slot, as an id together with a reference to the item's
 * model. InitSlotsDict sets the ids first, and the models follow when the inventory is loaded,
 * matched by id. SuppliesSlot builds on this for items that name their own slot, so its callers
 * pass an item and no number.
 */
#include "profile/BaseSlot.h"

#include "data/catalogue/Cards.h"
#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "profile/Inventory.h"

namespace {
// The name of the item's class for log lines. A new item type needs its own specialisation, or the
// name is null.
template <class T>
const char* const CLASS_OF = nullptr;
template <>
const char* const CLASS_OF<Weapon> = "Weapon";
template <>
const char* const CLASS_OF<Grenade> = "Grenade";
template <>
const char* const CLASS_OF<Booster> = "Booster";
template <>
const char* const CLASS_OF<KillStreak> = "KillStreak";
template <>
const char* const CLASS_OF<Medal> = "Medal";
}  // namespace

// Slots count from 1 and the vector from 0: slot 1 is element 0. Slot 0 and numbers above
// SlotsCount() give null.
template <class T>
const typename BaseSlot<T>::SlotData* BaseSlot<T>::Find(int slot) const {
  return slot < 1 || slot > SlotsCount() ? nullptr : &_slotsData[static_cast<std::size_t>(slot - 1)];
}

// Differs from GetSlotItemModel just in logging a wrong slot number. An empty slot gives null
// without a log line.
template <class T>
typename BaseSlot<T>::ItemRef BaseSlot<T>::operator[](int slot) const {
  if (Find(slot) == nullptr) {
    engine::Log::Error(Format("[BaseSlot<{0}>.this_get] Have no slot '{1}'!", CLASS_OF<T>, slot));
  }
  return GetSlotItemModel(slot);
}

template <class T>
typename BaseSlot<T>::ItemRef BaseSlot<T>::GetSlotItemModel(int slot) const {
  const SlotData* data = Find(slot);
  return data == nullptr ? nullptr : data->ItemModel;
}

// 0 stands for a wrong slot number, an empty slot, a model not yet matched and an item that isn't
// bought. Only the last is logged.
template <class T>
int BaseSlot<T>::GetSlotID(int slot) const {
  const ItemRef item = GetSlotItemModel(slot);
  if (item == nullptr) {
    return 0;
  }
  if (!item->IsBuyed()) {
    engine::Log::Error(
        Format("[BaseSlot<{0}>.GetSlotID(slot={1})] Error! Item is not buyed, it must not be there! 0 will be returned "
               "instead of item ID! ItemID={2}, ItemType={3}",
               CLASS_OF<T>, slot, item->ItemID(), item->ItemType()));
    return 0;
  }
  return item->ItemID();
}

// The position in the list is the slot: 5, 0, 9 puts item 5 in slot 1, leaves slot 2 empty and
// puts item 9 in slot 3. The models stay null until the inventory is matched.
template <class T>
void BaseSlot<T>::InitSlotsDict(const std::vector<int>& itemIDs) {
  _slotsData.clear();
  for (const int id : itemIDs) {
    _slotsData.push_back({id, nullptr});
  }
}

template <class T>
void BaseSlot<T>::FollowInventory() {
  // Removing first keeps a single subscription when this is called again.
  Inventory::OnLoad.Remove(this, &BaseSlot::OnLoadUserInventory);
  Inventory::OnLoad.Add(this, &BaseSlot::OnLoadUserInventory);
  // The inventory may have been loaded before the subscription, so its items are matched at once.
  // The slots' ids have to be set by then.
  if (Inventory::Instance().Initialized()) {
    OnLoadUserInventory();
  }
}

template <class T>
void BaseSlot<T>::OnLoadUserInventory() {
  SyncWithInventory(Inventory::Instance().Items<T>());
}

template <class T>
void BaseSlot<T>::SyncWithInventory(const List& items) {
  for (const ItemRef& item : items) {
    for (SlotData& slot : _slotsData) {
      // Id 0 marks an empty slot and must not match. The search goes on after a hit, so an id held
      // by two slots gets its model in both. Slots without a match keep the model they had.
      if (slot.ItemID != 0 && slot.ItemID == item->ItemID()) {
        slot.ItemModel = item;
      }
    }
  }
}

// A null item empties the slot. The result tells whether the slot exists, and haveChanges whether
// its id changed: putting item 7 where 7 already lies returns true with haveChanges false, though
// the model is still replaced. For a wrong slot haveChanges isn't written.
template <class T>
bool BaseSlot<T>::Set(int slot, const ItemRef& item, bool& haveChanges) {
  if (Find(slot) == nullptr) {
    return false;
  }
  const int id = item == nullptr ? 0 : item->ItemID();
  SlotData& data = _slotsData[static_cast<std::size_t>(slot - 1)];
  haveChanges = data.ItemID != id;
  data = {id, item};
  return true;
}

template <class T>
std::string BaseSlot<T>::ToText() const {
  std::string text = Format("[{0}]", ClassName());
  for (int slot = 1; slot <= SlotsCount(); ++slot) {
    text += Format("\nSlot={0}, ItemID={1}, ItemModel={2}", slot, GetSlotID(slot), GetSlotItemModel(slot));
  }
  return text;
}

template <class T>
bool SuppliesSlot<T>::IsSet(const T& item) const {
  // Compares ids, so it works before the model is matched. The this-> is needed because the base
  // class depends on T.
  const auto* place = this->Find(static_cast<int>(item.Slot()));
  return place != nullptr && place->ItemID == item.ItemID();
}

template <class T>
bool SuppliesSlot<T>::IsSet(int slot) const {
  const ItemRef held = this->GetSlotItemModel(slot);
  return held != nullptr && IsSet(*held);
}

template <class T>
int SuppliesSlot<T>::GetSlotID(int slot) const {
  const ItemRef held = this->GetSlotItemModel(slot);
  // An item the inventory has gives its id without the base's check for being bought. The line
  // relies on HaveItemWithID being false for null, which is what an empty slot passes.
  return Inventory::Instance().HaveItemWithID(held) ? held->ItemID() : BaseSlot<T>::GetSlotID(slot);
}

template <class T>
bool SuppliesSlot<T>::SetSlot(const ItemRef& item, ItemRef& previous, bool& haveBeenChanged) {
  if (item == nullptr) {
    engine::Log::Error(Format("[{0}Slot.SetSlot(...)] {0} cannot be null.", CLASS_OF<T>));
    return false;
  }
  const int slot = static_cast<int>(item->Slot());
  // Has to be read before Set overwrites the slot. With a null item, neither previous nor
  // haveBeenChanged is written.
  previous = this->GetSlotItemModel(slot);
  return this->Set(slot, item, haveBeenChanged);
}

template <class T>
bool SuppliesSlot<T>::ResetSlot(const ItemRef& item, bool& haveBeenChanged) {
  if (item == nullptr) {
    engine::Log::Error(Format("[{0}Slot.ResetSlot(...)] {0} cannot be null.", CLASS_OF<T>));
    return false;
  }
  // The item serves just to name the slot, which is emptied whatever lies in it.
  return this->Set(static_cast<int>(item->Slot()), nullptr, haveBeenChanged);
}

// The template bodies are in this source file, so each item type used elsewhere has to be
// instantiated here, or linking fails.
template class BaseSlot<Weapon>;
template class BaseSlot<Grenade>;
template class BaseSlot<Booster>;
template class BaseSlot<KillStreak>;
template class BaseSlot<Medal>;
template class SuppliesSlot<Grenade>;
template class SuppliesSlot<Booster>;
