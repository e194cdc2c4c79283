/*
 * Holds the sets from the server and ties them to the shop's items. Init reads them from JSON
 * text, and each LoadComplete of the shop makes every set held at that moment look up its items.
 * Init makes no such call itself, so sets read after a load wait for the next one.
 */
#include "economy/AssemblageManager.h"

#include "economy/ShopManager.h"
#include "economy/WeekItemsManager.h"
#include "engine/core/Error.h"
#include "engine/core/Log.h"
#include "engine/json/Node.h"

AssemblageManager::AssemblageManager() {
  ShopManager::Instance().LoadComplete.Add(this, &AssemblageManager::ShopManager_OnLoad);
}

void AssemblageManager::Init(std::string_view jsonData) {
  // Cleared before the text is parsed, so an unreadable or refused answer leaves no sets behind.
  _assemblages.clear();
  const engine::JsonNode json = engine::JsonNode::Parse(jsonData);
  if (!json["result"].IsBool() || !json["result"].ToBool()) {
    throw engine::InvalidOperation("[AssemblageManager] OnInit not init: " + std::string(jsonData));
  }
  if (json.Has("week")) {
    WeekItemsManager::Instance().Init(json["week"]);
  }
  for (const engine::JsonNode& set : json["assemblage"].Items()) {
    // Each set has a Guarded call of its own, and joins the list only once its constructor has
    // succeeded.
    engine::Guarded([&] { _assemblages.push_back(std::make_shared<Assemblage>(set)); });
  }
}

void AssemblageManager::ShopManager_OnLoad() {
  for (const std::shared_ptr<Assemblage>& set : _assemblages) {
    set->SyncWithShop();
  }
}

namespace {
// Serves both wears and weapons through the overloads of Contain. If two sets hold the item, the
// one that came first in the server's list is found.
template <class Item>
std::shared_ptr<Assemblage> FirstWith(const std::vector<std::shared_ptr<Assemblage>>& sets,
                                      const std::shared_ptr<Item>& item) {
  const auto found = std::ranges::find_if(sets, [&](const auto& set) { return set->Contain(item); });
  return found == sets.end() ? nullptr : *found;
}
}  // namespace

std::shared_ptr<Assemblage> AssemblageManager::GetAssemblage(const std::shared_ptr<Wear>& wear) const {
  return FirstWith(_assemblages, wear);
}
std::shared_ptr<Assemblage> AssemblageManager::GetAssemblage(const std::shared_ptr<Weapon>& weapon) const {
  return FirstWith(_assemblages, weapon);
}
