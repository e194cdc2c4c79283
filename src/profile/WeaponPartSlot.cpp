/*
 * Holds one part per kind in a fixed array, and keeps the player's own array in step with the
 * server. Set and Unset of a single part change only the array; SendChangesToAjax hands the state
 * to the sender, whose address builder notes it in _sent. The answer then either turns _sent into
 * _confirmed or brings the parts back to _confirmed. So three states live side by side: shown,
 * asked for and confirmed. A record from the server replaces the confirmed one, and an upgraded
 * weapon takes its start from the one before.
 */
#include "profile/WeaponPartSlot.h"

#include "data/json/Inventory.h"
#include "economy/BaseUpgrade.h"
#include "economy/ShopManager.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/web/WebUrls.h"

// Place() indexes without a check, so its callers ask this first: a kind of value 0 would wrap
// around to a huge index.
bool WeaponPartSlot::HasPlace(WeaponPart::Type type) {
  return type >= WeaponPart::Type::OPTIC && type <= WeaponPart::Type::TRINKET;
}

WeaponPartSlot::PartRef WeaponPartSlot::operator[](WeaponPart::Type type) const {
  return HasPlace(type) ? _parts[static_cast<std::size_t>(type) - 1] : nullptr;
}

std::vector<WeaponPartSlot::PartRef> WeaponPartSlot::Parts() const {
  std::vector<PartRef> parts;
  for (const PartRef& part : _parts) {
    if (part != nullptr) {
      parts.push_back(part);
    }
  }
  return parts;
}

bool WeaponPartSlot::IsSet(const PartRef& part) const {
  if (part == nullptr) {
    engine::Log::Error("[WeaponPart.IsSet(...)] WeaponPart cannot be null.");
    return false;
  }
  const PartRef held = (*this)[part->PartType()];
  // Compared by id, so another object of the same part counts as set.
  return held != nullptr && held->ItemID() == part->ItemID();
}

WeaponPartSlot::IDs WeaponPartSlot::PartIDs() const {
  IDs ids{};
  // Index 0 stands for place 1, and an empty place gives 0: the same form that Parse takes, so a
  // state can be saved and put back.
  std::ranges::transform(_parts, ids.begin(), [](const PartRef& part) { return part == nullptr ? 0 : part->ItemID(); });
  return ids;
}

void WeaponPartSlot::Parse(const IDs& partIDs) {
  for (int slot = 1; slot <= SlotsCount; ++slot) {
    FindInShopAndSet(partIDs[static_cast<std::size_t>(slot - 1)], slot);
  }
}

void WeaponPartSlot::FindInShopAndSet(int partID, int slot) {
  // 0 means an empty place and isn't looked up; only an id that the shop doesn't have is reported.
  const PartRef part = partID == 0 ? nullptr : ShopManager::Find(ShopManager::Instance().WeaponParts(), partID);
  if (part == nullptr) {
    _parts.at(static_cast<std::size_t>(slot - 1)) = nullptr;
    if (partID != 0) {
      ExceptionAnalytic::Instance().AddException(
          "[WeaponPartSlot.FindInShopAndSet(partID={0}, slot={1})] Can`t find part in ShopManager", partID, slot);
    }
  } else if (HasPlace(part->PartType())) {
    Place(part->PartType()) = part;
  }
}

bool WeaponPartSlot::SetSlot(const PartRef& part, PartRef& previous, bool& haveChanges) {
  if (part == nullptr) {
    engine::Log::Error("[WeaponPart.ResetSlot(...)] WeaponPart cannot be null.");
    return false;
  }
  if (!HasPlace(part->PartType())) {
    return false;
  }
  // The new object is stored even when its id equals the old one; haveChanges tells only whether
  // the id differs.
  previous = std::exchange(Place(part->PartType()), part);
  haveChanges = previous == nullptr || previous->ItemID() != part->ItemID();
  return true;
}

bool WeaponPartSlot::ResetSlot(const PartRef& part, bool& haveChanges) {
  if (part == nullptr) {
    engine::Log::Error("[WeaponPart.ResetSlot(...)] WeaponPart cannot be null.");
    return false;
  }
  if (!HasPlace(part->PartType())) {
    return false;
  }
  // Empties the place of this kind, whichever part is in it. A caller that means one certain part
  // has to check IsSet first, as Unset does.
  haveChanges = std::exchange(Place(part->PartType()), nullptr) != nullptr;
  return true;
}

std::string WeaponPartSlot::ToText() const {
  std::string text = Format("[{0}]", ClassName());
  for (std::size_t i = 0; i < _parts.size(); ++i) {
    text += Format("\nSlot={0}, WeaponPartID={1}, WeaponPart={2}", static_cast<WeaponPart::Type>(i + 1),
                   _parts[i] == nullptr ? 0 : _parts[i]->ItemID(), _parts[i]);
  }
  return text;
}

// ---- the player's own

LocalWeaponPartSlot::LocalWeaponPartSlot(const ::Weapon& weapon)
    : _weapon(weapon),
      _sender(
          [this] {
            // Noted while the address is built, so that OnAnswer confirms what was asked for, not
            // what the player has changed since.
            _sent = PartIDs();
            std::string url = WebUrls::USER_KIT_CHANGE_WPN_PART_URL() + Format("&wid={0}", _weapon.WeaponID());
            for (std::size_t i = 0; i < _sent.size(); ++i) {
              url += Format("&s{0}={1}", i + 1, _sent[i]);
            }
            return url;
          },
          &GMNetworkManager::SetWeaponPart) {
  _sender.OnAnswer.Add(this, &LocalWeaponPartSlot::OnAnswer);
}

void LocalWeaponPartSlot::Parse(const GameLogic::JSON::JSON_InventoryWeapon& json) {
  // Read before the record overwrites the parts. With 5 confirmed at a place, 7 shown there and no
  // request running, the record is taken as confirmed and then 7 is put back.
  const IDs shown = PartIDs();
  // One that he has just got had no parts.
  const bool hasUnsent = _confirmed.value_or(IDs{}) != shown && !_sender.IsBusy();
  Parse(IDs{json.s1, json.s2, json.s3, json.s4, json.s5, json.s6, json.s7});
  // Taken from the places and not from the record: an id that the shop doesn't have was dropped,
  // and would otherwise look like an unsent change.
  _confirmed = PartIDs();
  if (hasUnsent) {
    Parse(shown);
  }
}

void LocalWeaponPartSlot::Clear() {
  Parse(IDs{});
  // With nothing confirmed, a refusal has no state to go back to and leaves the parts as they are.
  _confirmed.reset();
}

void LocalWeaponPartSlot::CopyValuesFromPrevUpgradeLevel(const LocalWeaponPartSlot* partsSlotToCopy) {
  if (partsSlotToCopy == nullptr) {
    return;
  }
  // While there is an upgrade, the given weapon must be the level before. For the last of a chain
  // only its UpgradeID() is checked, so the caller must pass the right weapon.
  const std::shared_ptr<BaseUpgrade>& upgrade = _weapon.Upgrade();
  // The last of a chain has no upgrade.
  if (upgrade != nullptr ? upgrade->IsPrevLevel(partsSlotToCopy->_weapon.Upgrade()) : _weapon.UpgradeID() > 0) {
    Parse(partsSlotToCopy->PartIDs());
    // A change that is still on its way may miss the weapon.
    _confirmed = partsSlotToCopy->_sender.IsBusy() ? std::nullopt : partsSlotToCopy->_confirmed;
    // An empty _confirmed equals no set of parts, so they are sent then even if nothing looks
    // changed, unless a purchase holds them back.
    SendChangesToAjax();
  }
}

bool LocalWeaponPartSlot::Set(const PartRef& part, bool useCallback) {
  const auto isThis = [this](const std::shared_ptr<::Weapon>& weapon) { return weapon.get() == &_weapon; };
  // None passes this check and is refused by SetSlot, which logs it. The allowed weapons are
  // compared by address, so they must be the same objects.
  if (part != nullptr && std::ranges::none_of(part->AllowedWeapons(), isThis)) {
    engine::Log::Error(Format("[LocalWeaponPartSlot.Set(...)] You can`t equip part={0} to weapon={1}", part, _weapon));
    return false;
  }
  PartRef previous;
  bool haveChanges = false;
  if (!SetSlot(part, previous, haveChanges) || !haveChanges) {
    return false;
  }
  if (useCallback) {
    OnSet(_weapon, part, previous);
  }
  return true;
}

void LocalWeaponPartSlot::Set(const std::vector<PartRef>& parts) {
  bool isAnyChanged = false;
  for (const PartRef& part : parts) {
    // This operator doesn't stop at the first change, so each part of the list gets set.
    isAnyChanged |= Set(part, false);
  }
  if (isAnyChanged) {
    SendChangesToAjax();
    OnSet(_weapon, nullptr, nullptr);
  }
}

void LocalWeaponPartSlot::Unset(const PartRef& part) {
  // Without this check ResetSlot would take off another part of the same kind.
  if (!IsSet(part)) {
    return engine::Log::Error(
        Format("[LocalWeaponPartSlot.Unset(...)] Part {0} isn`t equipped to weapon {1}", part, _weapon));
  }
  bool haveChanges = false;
  if (ResetSlot(part, haveChanges) && haveChanges) {
    OnUnset(_weapon, part);
  }
}

bool LocalWeaponPartSlot::SendChangesToAjax() {
  // While a request runs, even the confirmed state is sent again. If A is confirmed, B is on its
  // way and the player returns to A, skipping it would leave the server with B. The weak pointer
  // ends the wait for a purchase by itself once the request is gone.
  if (!_upgrade.expired() || (!_sender.IsBusy() && _confirmed == PartIDs())) {
    return false;
  }
  _sender.Send();
  return true;
}

void LocalWeaponPartSlot::OnAnswer(bool isAgreed) {
  if (isAgreed) {
    _confirmed = _sent;
  }
  // With a newer change waiting, going back now would wipe out the player's later choice;
  // OnResponse waits for the last answer too.
  if (_sender.HasMore()) {  // its answer decides
    return;
  }
  if (!isAgreed && _confirmed) {
    Parse(*_confirmed);
  }
  OnResponse();
}
