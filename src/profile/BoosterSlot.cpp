#include "profile/BoosterSlot.h"

#include "data/catalogue/Supplies.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/web/WebUrls.h"

using engine::Log;

bool BoosterSlot::IsSet(const Booster& booster) const {
  const SlotData* place = Find(booster.Slot());
  return place != nullptr && place->ItemID == booster.ItemID();
}
bool BoosterSlot::IsSet(int slot) const {
  const ItemRef held = GetSlotItemModel(slot);
  return held != nullptr && IsSet(*held);
}

bool BoosterSlot::SetSlot(const ItemRef& booster, ItemRef& previous, bool& haveBeenChanged) {
  if (booster == nullptr) {
    Log::Error("[BoosterSlot.SetSlot(...)] Booster cannot be null.");
    return false;
  }
  previous = GetSlotItemModel(booster->Slot());
  return Set(booster->Slot(), booster, haveBeenChanged);
}

bool BoosterSlot::ResetSlot(const ItemRef& booster, bool& haveBeenChanged) {
  if (booster == nullptr) {
    Log::Error("[BoosterSlot.ResetSlot(...)] Booster cannot be null.");
    return false;
  }
  return Set(booster->Slot(), nullptr, haveBeenChanged);
}

LocalBoosterSlot::LocalBoosterSlot(int userKitSlot, const IDs& itemIDs)
    : BoosterSlot(itemIDs),
      _userKitSlot(userKitSlot),
      _sender(
          [this] {
            return WebUrls::USER_KIT_CHANGE_BOOSTER_URL() +
                   Format("&sid={0}&s1={1}&s2={2}", _userKitSlot, GetSlotID(1), GetSlotID(2));
          },
          &GMNetworkManager::SetBooster) {
  FollowInventory();
}

void LocalBoosterSlot::Set(const ItemRef& booster) {
  if (booster == nullptr) {
    return Log::Error("[LocalBoosterSlot] Set booster is null");
  }
  ItemRef previous;
  bool haveBeenChanged = false;
  if (SetSlot(booster, previous, haveBeenChanged) && haveBeenChanged) {
    _sender.Send();
    OnSet(booster, previous, true);
  }
}

void LocalBoosterSlot::Unset(const ItemRef& booster) {
  if (booster == nullptr) {
    return Log::Error("[LocalBoosterSlot] Unset booster is null");
  }
  bool haveBeenChanged = false;
  if (ResetSlot(booster, haveBeenChanged) && haveBeenChanged) {
    _sender.Send();
    OnUnset(booster, true);
  }
}
