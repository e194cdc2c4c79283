/*
 * Puts boosters into one of the player's kits and takes them out again. The base class finds the
 * place and changes it; only a real change reaches the sender and then the event. The address
 * reads the places when a request leaves, so it carries the set as it stands then.
 */
#include "profile/BoosterSlot.h"

#include "data/catalogue/Supplies.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/web/WebUrls.h"

using engine::Log;

LocalBoosterSlot::LocalBoosterSlot(int userKitSlot, const IDs& itemIDs)
    : BoosterSlot(itemIDs),
      _userKitSlot(userKitSlot),
      _sender(
          [this] {
            return WebUrls::USER_KIT_CHANGE_BOOSTER_URL() +
                   Format("&sid={0}&s1={1}&s2={2}", _userKitSlot, GetSlotID(1), GetSlotID(2));
          },
          &GMNetworkManager::SetBooster) {
  // Has to wait for the constructor's body: by then the sender exists and the virtual methods are
  // this class's own.
  FollowInventory();
}

void LocalBoosterSlot::Set(const ItemRef& booster) {
  if (booster == nullptr) {
    return Log::Error("[LocalBoosterSlot] Set booster is null");
  }
  ItemRef previous;
  bool haveBeenChanged = false;
  // Setting what leaves the kit as it was sends nothing and raises no event.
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
