/*
 * Lists model files in groups of the pool, loads those groups and leaves idle copies of each model
 * behind. A controller first adds its files, then calls Load, which subscribes to each group and
 * starts it. Each loaded asset goes through Fill, and each finished group through OnGroupLoaded,
 * until the list of awaited groups is empty and the callback runs. The groups belong to the shared
 * pool, so two controllers may listen to the same one.
 */
#include "battle/core/preloading/PreloadingControllers.h"

#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "economy/ShopManager.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "profile/LocalUser.h"
#include "profile/UserKit.h"
#include "profile/UserKitsController.h"

namespace {

constexpr const char* SUBSCRIPTION = "preloading";
const std::string FIRST_LOOK_WEAPONS = "Weapons/FirstLookPrefabs/";

// Init runs before every lookup, so callers need not prepare the pool themselves.
ResourceGroup& Group(GroupKey key) {
  PoolWrapper::Instance().Init();
  return *PoolWrapper::Instance()[key];
}

// Slots count from 1 up to and including SlotsCount, and empty ones are skipped. The name is a
// pointer to the member that gives the model's name.
template <class Slots, class Name>
void AddModels(const Slots& slots, GroupKey group, const std::string& folder, Name name) {
  for (int slot = 1; slot <= slots.SlotsCount(); ++slot) {
    if (const auto item = slots.GetSlotItemModel(slot)) {
      Group(group).AddFile(folder + std::invoke(name, *item));
    }
  }
}

}  // namespace

// Needs at least one stock, because the callback comes only from OnGroupLoaded.
void IPreloadingController::Load(std::vector<Stock> stocks, std::function<void()> onLoadAll) {
  // The qualified call avoids the override of the gun game, which would also clean the first-look
  // weapons out of the pool.
  IPreloadingController::CleanUp();
  _onLoadAll = std::move(onLoadAll);
  // All are waited for before the first one starts, which may end at once.
  for (const Stock& stock : stocks) {
    _loading.push_back(stock.Group);
  }
  // Walks the parameter and not _loading, which shrinks inside this loop when a group ends at
  // once.
  for (const Stock& stock : stocks) {
    ResourceGroup& group = Group(stock.Group);
    // The stock is captured by value, as the vector is gone when Load returns and assets may
    // arrive later.
    group.OnLoad.Add(this, SUBSCRIPTION,
                     [stock](const engine::Ref<engine::Object>& asset) { Fill(stock, asset->Name()); });
    group.OnLoadAll.Add(this, SUBSCRIPTION, [this, key = stock.Group] { OnGroupLoaded(key); });
    group.InitializeContent();
  }
}

// Takes all copies before it gives the first one back; otherwise the pool could hand out the same
// copy again, and fewer would end up idle. After a failure the copies taken so far are still
// returned.
void IPreloadingController::Fill(const Stock& stock, const std::string& name) {
  PoolWrapper& pool = PoolWrapper::Instance();
  std::vector<engine::Ref<engine::Object>> copies;
  while (std::ssize(copies) < stock.Copies) {
    const engine::Ref<engine::Object> copy = pool.GetObjectInstance(stock.Group, name);
    if (!copy) {
      engine::Log::Error(Format("{0} Cannot get GetObjectInstance asset.name:{1}", stock.Failure, name));
      break;
    }
    copies.push_back(copy);
  }
  for (const engine::Ref<engine::Object>& copy : copies) {
    copy->SetActive(false);
    pool.AddObjectToPool(stock.Group, copy, name);
  }
}

void IPreloadingController::OnGroupLoaded(GroupKey group) {
  StopListening(group);
  // A group that is no longer awaited changes nothing, so the end is reported once.
  if (std::erase(_loading, group) > 0 && _loading.empty()) {
    _isLoaded = true;
    // The callback is moved out before it runs, so it may start another load without its new
    // callback being lost.
    if (const std::function<void()> onLoadAll = std::exchange(_onLoadAll, nullptr)) {
      onLoadAll();
    }
  }
}

// Leaves the pool alone when there is none, so that cleaning up late does not bring one to life.
void IPreloadingController::StopListening(GroupKey group) {
  if (PoolWrapper::HasInstance()) {
    Group(group).OnLoad.Remove(this, SUBSCRIPTION);
    Group(group).OnLoadAll.Remove(this, SUBSCRIPTION);
  }
}

void IPreloadingController::CleanUp() {
  _onLoadAll = nullptr;
  for (const GroupKey group : std::exchange(_loading, {})) {
    StopListening(group);
  }
}

// ---- the player's kits

void LocalPlayerPreloadingController::PrepareDataToLoad() {
  for (const std::shared_ptr<UserKit>& kit : LocalUser::KitsCtrl()->Kits()) {
    if (!kit->IsEmpty()) {
      AddModels(kit->WeaponSlot(), GroupKey::FirstLookWeapon, FIRST_LOOK_WEAPONS, &Weapon::ModelName);
      AddModels(kit->GrenadeSlot(), GroupKey::FirstLookGrenade, "Grenades/FirstLookPrefabs/", &Grenade::ModelName);
      AddModels(kit->BoosterSlot(), GroupKey::FirstLookBooster, "Boosters/FirstLookPrefabs/", &Booster::ModelName);
    }
  }
}

// The files have to be in their groups before Load starts them.
void LocalPlayerPreloadingController::DoLoad(std::function<void()> onLoadAll) {
  PrepareDataToLoad();
  Load({{GroupKey::FirstLookWeapon, 1, "[LocalPlayerPreloadingController] OnLoadFirstWeapon"},
        {GroupKey::FirstLookGrenade, 1, "[LocalPlayerPreloadingController] OnLoadFirstGrenade"},
        {GroupKey::FirstLookBooster, 1, "[LocalPlayerPreloadingController] OnLoadFirstBooster"}},
       std::move(onLoadAll));
}

// ---- the gun game

void GunGamePreloadingController::Init(const std::vector<std::int16_t>& gunGameWpnsIDs, int maxPlayers) {
  // Has to run before DoLoad, which loads what is listed here. An id that the shop doesn't know is
  // logged and skipped, and the others still load.
  for (const std::int16_t id : gunGameWpnsIDs) {
    if (const std::shared_ptr<Weapon> weapon = ShopManager::Find(ShopManager::Instance().Weapons(), id)) {
      Group(GroupKey::FirstLookWeapon).AddFile(FIRST_LOOK_WEAPONS + weapon->ModelName());
      Group(GroupKey::ThirdLookWeapon).AddFile("Weapons/Prefabs/" + weapon->ModelName());
    } else {
      engine::Log::Error(Format("Can't find weapon with id {0} in shop!", id));
    }
  }
  // One copy for each other player: with 8 players, 7 of every third-look model. With 1 player it
  // is 0, and Fill makes none.
  _thirdPlayerCount = maxPlayers - 1;
}

void GunGamePreloadingController::DoLoad(std::function<void()> onLoadAll) {
  Load({{GroupKey::FirstLookWeapon, 1, "[GunGamePreloadingController]"},
        {GroupKey::ThirdLookWeapon, _thirdPlayerCount, "[GunGamePreloadingController]"}},
       std::move(onLoadAll));
}

// The pool is cleaned first, then the subscriptions and the callback are dropped as for any
// controller.
void GunGamePreloadingController::CleanUp() {
  if (PoolWrapper::HasInstance()) {
    PoolWrapper::Instance().CleanByGroup(GroupKey::FirstLookWeapon);
  }
  IPreloadingController::CleanUp();
}
