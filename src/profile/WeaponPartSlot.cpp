#include "profile/WeaponPartSlot.h"

#include "economy/ShopManager.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"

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
  return held != nullptr && held->ItemID() == part->ItemID();
}

void WeaponPartSlot::Parse(const std::array<int, SlotsCount>& partIDs) {
  for (int slot = 1; slot <= SlotsCount; ++slot) {
    FindInShopAndSet(partIDs[static_cast<std::size_t>(slot - 1)], slot);
  }
}

void WeaponPartSlot::FindInShopAndSet(int partID, int slot) {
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
