#include "profile/PlayerView.h"

#include <algorithm>

#include "data/catalogue/Wear.h"
#include "profile/Inventory.h"

PlayerView::PlayerView(const IDs& wearIDs) {
  for (std::size_t i = 0; i < wearIDs.size(); ++i) {
    _wears[i].WearID = wearIDs[i];
  }
}

const PlayerView::SlotData* PlayerView::Find(JexWearType type) const {
  const auto* place = std::ranges::find(SLOTS, type);
  return place == SLOTS.end() ? nullptr : &_wears[static_cast<std::size_t>(place - SLOTS.begin())];
}

PlayerView::WearRef PlayerView::operator[](JexWearType type) const {
  const SlotData* slot = Find(type);
  return slot == nullptr ? nullptr : slot->Wear;
}

PlayerView::WearList PlayerView::Wears() const {
  WearList wears;
  for (const SlotData& slot : _wears) {
    wears.push_back(slot.Wear);
  }
  return wears;
}

bool PlayerView::IsDressed(const ::Wear& wear) const {
  const WearRef worn = (*this)[wear.WearType()];
  return worn != nullptr && worn->ItemID() == wear.ItemID();
}

bool PlayerView::SetWear(JexWearType type, const WearRef& wear, bool& haveBeenChanged) {
  const SlotData* slot = Find(type);
  if (slot == nullptr) {
    return false;
  }
  // A wear that was known by its id only is news.
  haveBeenChanged = wear == nullptr ? slot->Wear != nullptr : slot->Wear == nullptr || slot->WearID != wear->ItemID();
  _wears[static_cast<std::size_t>(slot - _wears.data())] = {wear == nullptr ? 0 : wear->ItemID(), wear};
  return true;
}

LocalPlayerView::LocalPlayerView(int userKitSlot, const IDs& wearIDs) : PlayerView(wearIDs), _userKitSlot(userKitSlot) {
  Inventory::OnLoad.Add(this, &LocalPlayerView::OnLoadUserInventory);
  if (Inventory::Instance().Initialized()) {
    OnLoadUserInventory();
  }
}

void LocalPlayerView::OnLoadUserInventory() {
  for (const WearRef& wear : Inventory::Instance().Wears()) {
    const SlotData* slot = Find(wear->WearType());
    if (slot != nullptr && slot->WearID != 0 && slot->WearID == wear->ItemID()) {
      bool haveBeenChanged = false;
      SetWear(wear->WearType(), wear, haveBeenChanged);
    }
  }
}
