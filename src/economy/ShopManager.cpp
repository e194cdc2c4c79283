#include "economy/ShopManager.h"

#include "data/catalogue/Blueprint.h"
#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "economy/Chests.h"
#include "economy/ShopChestsManager.h"
#include "economy/ShopUpgradesManager.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"

ShopManager::ShopManager()
    : _upgradesManager(std::make_unique<ShopUpgradesManager>()),
      _chestsManager(std::make_unique<ShopChestsManager>()) {}
ShopManager::~ShopManager() = default;

std::shared_ptr<Blueprint> ShopManager::GetBlueprintByID(int bpID) const {
  const auto found = _blueprints.find(bpID);
  if (found == _blueprints.end()) {
    engine::Log::Error(Format("[ShopManager.GetBlueprintByID(...)] Cannot found blueprint bpID={0}", bpID));
    return nullptr;
  }
  return found->second;
}

std::shared_ptr<JexItem> ShopManager::GetBlueprintItem(const ::Blueprint& blueprint) const {
  std::shared_ptr<JexItem> item;
  if (blueprint.ContainedItemType() == JexItemType::WEAPON) {
    item = Find(_weapons, blueprint.ContainedItemID());
  } else if (blueprint.ContainedItemType() == JexItemType::WEAR) {
    item = Find(_wears, blueprint.ContainedItemID());
  }
  if (item == nullptr) {
    engine::Log::Error(Format("[ShopManager.GetBlueprint(Blueprint bp={0})] Cannot found item ItemType={1}", blueprint,
                              blueprint.ContainedItemType()));
  }
  return item;
}

bool ShopManager::PrepareItemForUsing(Ref<JexItem> item) {
  if (item == nullptr) {
    return false;
  }
  item->SetEnabled();
  const bool wasBuyed = item->IsBuyed();
  item->SetBuyed(true);
  return wasBuyed;
}
