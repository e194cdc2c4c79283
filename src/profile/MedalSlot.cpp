/*
 * Holds the two medals of a profile and, for the local player, sends changes to the servers.
 * Reading by place falls back to a default medal, while the IDs that go out are 0 for an empty
 * place.
 */
#include "profile/MedalSlot.h"

#include "data/catalogue/Cards.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/web/WebUrls.h"

void MedalSlot::Init(int mID1, int mID2) {
  InitSlotsDict({mID1, mID2});
  FollowInventory();
}

MedalSlot::ItemRef MedalSlot::operator[](Slot slot) const {
  const ItemRef medal = BaseSlot::operator[](static_cast<int>(slot));
  return medal != nullptr ? medal
                          : MedalsList::Instance().GetDefaultMedal(slot == Slot::First ? Slot::First : Slot::Second);
}

bool MedalSlot::IsSetToAnySlot(const Medal& medal) const {
  const auto holds = [this, &medal](Slot slot) {
    // Goes through operator[], so defaults count too.
    const ItemRef held = (*this)[slot];
    return held != nullptr && held->ItemID() == medal.ItemID();
  };
  return holds(Slot::First) || holds(Slot::Second);
}

int MedalSlot::GetSlotID(int slot) const {
  // Takes the slot's own content without the default, so an empty place gives 0.
  const ItemRef medal = GetSlotItemModel(slot);
  if (medal == nullptr) {
    return 0;
  }
  if (!medal->IsBuyed() && !MedalsList::IsDefault(medal)) {
    engine::Log::Error(
        Format("[MedalSlot.GetSlotID(slot={0})] Error! Item is not buyed, it must not be there! 0 will be returned "
               "instead of item ID! ItemID={1}, ItemType={2}",
               slot, medal->ItemID(), medal->ItemType()));
    return 0;
  }
  return medal->ItemID();
}

// The URL is put together when the sender calls the lambda, from the slots as they are then. It
// captures this, so the object must stay where it is.
LocalMedalSlot::LocalMedalSlot()
    : _sender(
          [this] {
            return WebUrls::USER_CHANGE_MEDALS_URL() + Format("&mid1={0}&mid2={1}", GetSlotID(1), GetSlotID(2));
          },
          &GMNetworkManager::SetMedals) {}

bool LocalMedalSlot::SetMedals(const ItemRef& m1, const ItemRef& m2) {
  const auto chosen = [](const ItemRef& medal) {
    return medal != nullptr && medal->IsBuyed() && !MedalsList::IsDefault(medal) ? medal : nullptr;
  };
  bool isFirstChanged = false;
  bool isSecondChanged = false;
  // Both places are set before the single Send, so one message carries the final pair.
  Set(1, chosen(m1), isFirstChanged);
  Set(2, chosen(m2), isSecondChanged);
  if (!isFirstChanged && !isSecondChanged) {
    return false;
  }
  _sender.Send();
  return true;
}
