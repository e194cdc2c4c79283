#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "economy/BaseUpgrade.h"
#include "engine/core/Event.h"
#include "profile/KillStreakSlot.h"

class AjaxRequest;

// The chains along which the player's weapons, wears and killstreaks become better ones, and the purchase of their
// levels. The shop holds it. Killstreaks may take their time: one at once.
class ShopUpgradesManager : public engine::EventTarget {
  template <class T>
  using Ref = const std::shared_ptr<T>&;
  template <class T>
  using List = std::vector<std::shared_ptr<T>>;

 public:
  // By chain, its levels by rank, from the level 0 on that leads to the first item.
  template <class T>
  using Table = std::map<int, List<T>>;
  using Answer = std::function<void(bool)>;

  // ---- a purchase was answered: whether it succeeded, the level bought and the one before. Those are none after a
  // refusal; the one before also when there is none.
  engine::Event<bool, Ref<WeaponUpgrade>, Ref<WeaponUpgrade>> OnBuyWeaponUpgradeRequestDone;
  engine::Event<bool, Ref<WearUpgrade>, Ref<WearUpgrade>> OnBuyWearUpgradeRequestDone;
  // With the place of the kit, and whether the wait was cut short for gold. Also when a wait begins: then without the
  // level before.
  engine::Event<bool, Ref<KillStreakUpgrade>, Ref<KillStreakUpgrade>, KillStreakSlot::Slot, bool>
      OnBuyKillStreakUpgradeRequestDone;
  engine::Event<bool, Ref<BaseUpgrade>> OnUpgradeTimeReductionDone;

  // ---- the shop calls these around its own loading
  void Clean();
  void LoadWeaponsUpgrades(const std::vector<GameLogic::JSON::JSON_Upgrades::JSON_WeaponUpgrade>& upgrades,
                           const List<Weapon>& shopWeapons);
  void LoadWearsUpgrades(const std::vector<GameLogic::JSON::JSON_Upgrades::JSON_WearUpgrade>& upgrades,
                         const List<Wear>& shopWears);
  void LoadKillStreakUpgrades(const std::vector<GameLogic::JSON::JSON_Upgrades::JSON_KillStreakUpgrade>& upgrades,
                              const List<KillStreak>& shopKillstreaks);
  // Upgrades that take their time are counted from now on.
  void Init();

  // ---- the chains
  const Table<WeaponUpgrade>& WeaponUpgrades() const { return _weaponUpgrades; }
  const Table<WearUpgrade>& WearUpgrades() const { return _wearUpgrades; }
  const Table<KillStreakUpgrade>& KillStreakUpgrades() const { return _killStreakUpgrades; }
  // These give none for a chain or level that doesn't exist.
  template <class T>
  static std::shared_ptr<T> GetUpgrade(const Table<T>& table, int upgradeID, int rank) {
    if (const auto chain = table.find(upgradeID); chain != table.end()) {
      for (Ref<T> level : chain->second) {
        if (level->Rank() == rank) {
          return level;
        }
      }
    }
    return nullptr;
  }
  template <class T>
  static std::shared_ptr<T> GetLastUpgradeLevel(const Table<T>& table, int upgradeID) {
    const auto chain = table.find(upgradeID);
    return chain == table.end() || chain->second.empty() ? nullptr : chain->second.back();
  }
  // By the kind of the item: weapons, wears and killstreaks have chains.
  std::shared_ptr<BaseUpgrade> GetUpgrade(JexItemType type, int upgradeID, int rank) const;
  std::shared_ptr<BaseUpgrade> GetLastUpgradeLevel(JexItemType type, int upgradeID) const;
  // The place of an item in its chain, from 1; -1 for one without a chain.
  int GetUpgradeRank(const IUpgradableJexItem& item) const;
  // The player has a better item of its chain, and not only for a time.
  static bool IsOutgrown(const JexItem& item);
  // What the player has made of it; the item itself unless it is outgrown.
  static std::shared_ptr<JexItem> PresentOf(const std::shared_ptr<JexItem>& item);
  // The same for the item or a better one.
  static bool IsOwnedForGood(const JexItem& item);
  // Who owns an item owns none of those before it.
  template <class T>
  static void DisablePassedUpgradeItems(const List<T>& upgradesList) {
    if (!upgradesList.empty()) {
      DisablePassedItemsOfChain(*upgradesList.front());
    }
  }
  // For kits that have found their items.
  void ReplacePassedItemsInKits() const;

  // ---- purchases. False when nothing was begun: the level is none or locked, or money is short.
  bool BuyWeaponUpgrade(Ref<WeaponUpgrade> upgrade);
  bool BuyWearUpgrade(Ref<WearUpgrade> upgrade);
  // The slot is that which the killstreak was chosen in, or None. False also while another one takes its time.
  bool BuyKillStreakUpgrade(Ref<KillStreakUpgrade> upgrade, KillStreakSlot::Slot slot);
  // Without the confirmation.
  void TryToSendWeaponUpgradeBuying(Ref<WeaponUpgrade> upgrade);
  void TryToSendWearUpgradeBuying(Ref<WearUpgrade> upgrade);
  void TryToSendKillstreakUpgradeBuying(Ref<KillStreakUpgrade> upgrade, KillStreakSlot::Slot slot);

  // ---- upgrades that take time. The handlers may be empty; each hears one answer when the call gave true.
  bool HasActiveDelayedUpgrade() const { return !_activeDelayedUpgrades.empty(); }
  std::shared_ptr<BaseUpgrade> CurrentActiveDelayedUpgrade() const {
    return _activeDelayedUpgrades.empty() ? nullptr : _activeDelayedUpgrades.back();
  }
  // Counts down the wait that the level has. False when there is nothing to count.
  bool CacheActiveDelayedUpgrade(Ref<BaseUpgrade> upgrade);
  bool RemoveActiveDelayedUpgradeFromCache(Ref<BaseUpgrade> upgrade);
  // After the wait: the player gets the new killstreak.
  bool ApproveKillstreakUpgradingFinishing(Ref<KillStreakUpgrade> upgrade, Answer onResponseDone);
  // Now, for gold, once the player agreed: the handler hears nothing of a refusal by the player.
  bool ForceFinishKillstreakUpgrade(Ref<KillStreakUpgrade> upgrade, KillStreakSlot::Slot slot, Answer onResponseDone);
  // After an advert.
  bool ReduceUpgradeDelayByADS(Ref<BaseUpgrade> upgrade, Answer onResponseDone);
  // One of these three isn't answered yet: another advert would be watched for nothing.
  bool IsShorterWaitAsked() const { return !_waitRequest.expired(); }

  // An item that a set pack contains is the player's. False when the player has a better one of its chain. That one, or
  // the item itself, is added to the list when it is a weapon.
  bool ApplyUpgradableItemFromSetPack(Ref<JexItem> item, List<Weapon>* weapons = nullptr);

 private:
  static void DisablePassedItemsOfChain(const BaseUpgrade& anyLevel);
  // The player has the better killstreak now.
  void ApplyKillstreakUpgrade(Ref<KillStreakUpgrade> upgrade, KillStreakSlot::Slot slot, bool isForced);
  std::shared_ptr<AjaxRequest> SendForceFinish(Ref<KillStreakUpgrade> upgrade, KillStreakSlot::Slot slot);
  // Once, also for a request that somebody else began.
  void HearAnswer(const std::shared_ptr<AjaxRequest>& request, const Answer& handler);
  void DurationManager_OnEnd(const std::shared_ptr<IItemWithDuration>& item);
  void OnLoadUserInventory();

  Table<WeaponUpgrade> _weaponUpgrades;
  Table<WearUpgrade> _wearUpgrades;
  Table<KillStreakUpgrade> _killStreakUpgrades;
  List<BaseUpgrade> _activeDelayedUpgrades;
  std::weak_ptr<AjaxRequest> _waitRequest;  // that shortens or ends it
};
