/*
 * Keeps one wear for each type in a fixed row of places and tells listeners and, for the player's
 * own kit, the servers about changes. Each place holds an id and the wear itself; the id may come
 * first, from the user record, and the wear follows once the inventory is loaded. Dressing and
 * undressing go through SetWear, which reports whether anything changed, and only then call
 * OnChanged and raise an event. LocalPlayerView overrides OnChanged to send the whole set, while
 * loading bypasses it, so that what came from the server isn't sent back.
 */
#include "profile/PlayerView.h"

#include <algorithm>

#include "data/catalogue/Assemblage.h"
#include "data/catalogue/Wear.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/web/WebUrls.h"
#include "profile/Inventory.h"

PlayerView::PlayerView(const IDs& wearIDs) {
  for (std::size_t i = 0; i < wearIDs.size(); ++i) {
    _wears[i].WearID = wearIDs[i];
  }
}

// A type's position in SLOTS is also its index in _wears: Masks is third in SLOTS, so its data is
// _wears[2]. Reordering SLOTS changes the meaning of each IDs array as well.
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
  // Find gives a const pointer into _wears, from which the index for writing is derived below.
  // Until that write it still shows the old content, so the comparison has to come first.
  const SlotData* slot = Find(type);
  if (slot == nullptr) {
    return false;
  }
  // A wear that was known by its id only is news.
  haveBeenChanged = wear == nullptr ? slot->Wear != nullptr : slot->Wear == nullptr || slot->WearID != wear->ItemID();
  _wears[static_cast<std::size_t>(slot - _wears.data())] = {wear == nullptr ? 0 : wear->ItemID(), wear};
  return true;
}

// Leaves the wear object in the place as it is. Load therefore calls Reset first, or an old wear
// would stand beside a new id.
bool PlayerView::SetWearID(JexWearType type, int id) {
  const SlotData* slot = Find(type);
  if (slot == nullptr) {
    return false;
  }
  _wears[static_cast<std::size_t>(slot - _wears.data())].WearID = id;
  return true;
}

bool PlayerView::IsTypeDressed(JexWearType type) const {
  const WearRef worn = (*this)[type];
  return worn != nullptr && worn->ItemID() != 0;
}

int PlayerView::GetWearID(JexWearType type) const {
  // Reads the wear and not the stored id, so a place whose wear hasn't been found in the inventory
  // yet also counts as 0.
  const WearRef worn = (*this)[type];
  if (worn == nullptr) {
    return 0;
  }
  if (!worn->IsBuyed()) {
    engine::Log::Error(
        Format("[PlayerView.GetWearID(...)] Error! Wear is not buyed, it must not be there! 0 will be returned instead "
               "of wear ID! JexWearType={0}, WearID={1}",
               type, worn->ItemID()));
    return 0;
  }
  return worn->ItemID();
}

void PlayerView::Dress(const WearRef& newWear) {
  if (newWear == nullptr) {
    return;
  }
  // Must be read before SetWear overwrites the place, because the event hands over the previous
  // wear too.
  const WearRef oldWear = (*this)[newWear->WearType()];
  bool haveBeenChanged = false;
  if (SetWear(newWear->WearType(), newWear, haveBeenChanged) && haveBeenChanged) {
    OnChanged();
    OnWearDressed(newWear, oldWear);
  }
}

// Changes several places with a single OnChanged and a single event. The entries must not be null.
// If two have the same type the later one stays on, and the earlier one turns up among the old
// wears. Empty places add nothing to the old wears, so the two lists needn't match by index.
void PlayerView::Dress(const WearList& newWears) {
  WearList oldWears;
  bool isAnyChanged = false;
  for (const WearRef& wear : newWears) {
    if (const WearRef old = (*this)[wear->WearType()]) {
      oldWears.push_back(old);
    }
    bool haveBeenChanged = false;
    SetWear(wear->WearType(), wear, haveBeenChanged);
    isAnyChanged |= haveBeenChanged;
  }
  if (isAnyChanged) {
    OnChanged();
    OnWearsDressed(newWears, oldWears);
  }
}

void PlayerView::Undress(const WearRef& wear) {
  if (wear == nullptr || !IsDressed(*wear)) {
    return;
  }
  // Keeps the wear that was on alive for the event after its place is emptied. It may be another
  // object than the argument, as IsDressed compares ids.
  const WearRef worn = (*this)[wear->WearType()];
  bool haveBeenChanged = false;
  SetWear(wear->WearType(), nullptr, haveBeenChanged);
  OnChanged();
  OnWearUndressed(worn);
}

// Returns whether any place changed, so that the two callers raise their event only for a real
// change. OnChanged is called once, after the last place is set.
bool PlayerView::SetWearsOf(const Assemblage& assemblage, bool isOn) {
  bool isAnyChanged = false;
  for (const WearRef& wear : assemblage.Wears()) {
    bool haveBeenChanged = false;
    SetWear(wear->WearType(), isOn ? wear : nullptr, haveBeenChanged);
    isAnyChanged |= haveBeenChanged;
  }
  if (isAnyChanged) {
    OnChanged();
  }
  return isAnyChanged;
}

void PlayerView::DressAssemblage(const std::shared_ptr<Assemblage>& assemblage) {
  if (SetWearsOf(*assemblage, true)) {
    OnAssemblageDressed(assemblage);
  }
}

void PlayerView::UndressAssemblage(const std::shared_ptr<Assemblage>& assemblage) {
  if (SetWearsOf(*assemblage, false)) {
    OnAssemblageUndressed(assemblage);
  }
}

void PlayerView::Reset() {
  _wears.fill({});
}

std::string PlayerView::ToText() const {
  std::string text = "[PlayerView]";
  for (const JexWearType type : SLOTS) {
    if (const WearRef worn = (*this)[type]) {
      text += Format("\n{0}, ID={1}", type, worn->ItemID());
    }
  }
  return text;
}

LocalPlayerView::LocalPlayerView(int userKitSlot, const IDs& wearIDs)
    : PlayerView(wearIDs),
      _userKitSlot(userKitSlot),
      _sender(
          [this] {
            // The order of the web server.
            static constexpr std::pair<const char*, JexWearType> KEYS[] = {
                {"ha", JexWearType::Hats},      {"ma", JexWearType::Masks},  {"gl", JexWearType::Gloves},
                {"sh", JexWearType::Shirts},    {"pa", JexWearType::Pants},  {"bo", JexWearType::Boots},
                {"ba", JexWearType::Backpacks}, {"ot", JexWearType::Others}, {"he", JexWearType::Heads}};
            std::string url = WebUrls::USER_KIT_CHANGE_WEAR_URL() + Format("&sid={0}", _userKitSlot);
            // All nine keys are sent each time, with 0 for a place without a wear. Kit 2 with only
            // hat 15 gives "&sid=2&ha=15&ma=0" and so on up to "&he=0".
            for (const auto& [key, type] : KEYS) {
              url += Format("&{0}={1}", key, GetWearID(type));
            }
            return url;
          },
          &GMNetworkManager::SetWear) {
  // A kit may be created before or after the inventory is loaded. The subscription covers the
  // first case and later loads, the check below the second.
  Inventory::OnLoad.Add(this, &LocalPlayerView::OnLoadUserInventory);
  if (Inventory::Instance().Initialized()) {
    OnLoadUserInventory();
  }
}

void LocalPlayerView::Load(const IDs& wearIDs) {
  Reset();
  for (std::size_t i = 0; i < wearIDs.size(); ++i) {
    SetWearID(SLOTS[i], wearIDs[i]);
  }
  OnLoadUserInventory();
}

// Turns known ids into wears. The change flag is dropped on purpose: nothing new was chosen, so
// there is no event and nothing is sent. A place without a match keeps its id and can be filled by
// a later load.
void LocalPlayerView::OnLoadUserInventory() {
  for (const WearRef& wear : Inventory::Instance().Wears()) {
    const SlotData* slot = Find(wear->WearType());
    if (slot != nullptr && slot->WearID != 0 && slot->WearID == wear->ItemID()) {
      bool haveBeenChanged = false;
      SetWear(wear->WearType(), wear, haveBeenChanged);
    }
  }
}
