/*
 * Reads the recommended items from the server's JSON into a map keyed by item type, then raises
 * OnLoad for those who show them.
 */
#include "economy/WeekItemsManager.h"

#include "data/catalogue/Weapon.h"
#include "engine/core/Log.h"
#include "engine/json/Node.h"
#include "engine/text/Format.h"

// Only the description may be absent; it is then empty.
WeekItem::WeekItem(const engine::JsonNode& json)
    : _id(json["id"].ToInt()),
      _type(static_cast<JexItemType>(json["it"].ToInt())),
      _itemID(json["ii"].ToInt()),
      _description(json.Has("d") ? json["d"].ToText() : std::string()) {}

std::string WeekItem::ToText() const {
  return Format("[WeekItem: ID={0}, Type={1}, itemID={2}, Description={3}]", _id, _type, _itemID, _description);
}

void WeekItemsManager::Init(const engine::JsonNode& json) {
  // The server sends the list as it is, or as a text.
  const engine::JsonNode list = json.IsText() ? engine::JsonNode::Parse(json.ToText()) : json;
  // The map isn't cleared first, so a type that is absent from a new list keeps its earlier item.
  for (const engine::JsonNode& item : list.Items()) {
    engine::Guarded([&] {
      const auto weekItem = std::make_shared<WeekItem>(item);
      // Written only once the item is fully built, so an entry that fails to read can't replace a
      // good one.
      _weekItems[weekItem->Type()] = weekItem;
      engine::Log::Info(weekItem->ToText());
    });
  }
  OnLoad(*this);
}

std::shared_ptr<WeekItem> WeekItemsManager::GetWeekItem(const Weapon& weapon) const {
  const auto found = _weekItems.find(JexItemType::WEAPON);
  return found != _weekItems.end() && found->second->ItemID() == weapon.WeaponID() ? found->second : nullptr;
}
