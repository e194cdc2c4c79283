#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "data/ErrorInfo.h"
#include "data/catalogue/ItemTypes.h"
#include "data/catalogue/ShopCost.h"
#include "engine/core/Event.h"
#include "profile/KillStreakSlot.h"

class AjaxRequest;
class UserKit;
class Wear;
class Weapon;
namespace GameLogic::JSON {
struct JSON_LocalUserTotalInfo;
}

// The player's kits, and which of them is selected.
class UserKitsController : public engine::EventTarget {
 public:
  using KitRef = std::shared_ptr<UserKit>;
  static constexpr int DEFAULT_SLOTS_COUNT = 3;
  static constexpr int DEFAULT_KIT_SLOT_ID = 1;
  static constexpr int BOOSTER_DEFAULT_SLOT = 1;
  static constexpr DurationType DEFAULT_DT_FOR_GRENADE_PURCHASING = DurationType::DAY;
  static constexpr DurationType DEFAULT_DT_FOR_BOOSTER_PURCHASING = DurationType::DAY;

  engine::Event<> OnSelectedUserKitChangedEvent;

  UserKitsController() = default;
  // Throws InvalidOperation when the answer lacks a list of the kits, or a part of a bought kit.
  explicit UserKitsController(const GameLogic::JSON::JSON_LocalUserTotalInfo& json);

  // Puts into the bought kits what a newer record says, and adds those that were bought since.
  void Reload(const GameLogic::JSON::JSON_LocalUserTotalInfo& json);

  // With those that aren't bought.
  int KitsCount() const { return static_cast<int>(_kits.size()); }
  // By number, from 1. None, and logged, for one that doesn't exist.
  KitRef operator[](int slot) const;
  // By number.
  const std::vector<KitRef>& Kits() const { return _kits; }
  // Either is none while it isn't bought.
  KitRef DefaultKit() const;
  KitRef SelectedKit() const;

  // In place of the one with this number.
  void SetKit(int slot, const KitRef& kit);
  // The default one when there is none with this number.
  void SelectKit(int slot);
  // Asks the player and the server. The handler gets the new kit, which is selected by then, or none when it failed; it
  // isn't called when the player doesn't want or can't pay it.
  void BuyNewSlot(int slotID, std::function<void(const KitRef&)> onResponseHandler);
  // None, and reported, for a kit that isn't sold.
  static std::optional<ShopCost> GetUserKitShopCost(int slotID);

  // ---- an item was replaced by the next one of its chain: so it is in the kits. Without the previous one nothing
  // happens.
  void ProcessWeaponUpgradePurchasing(const std::shared_ptr<Weapon>& prevWpn, const std::shared_ptr<Weapon>& newWpn);
  void ProcessWearUpgradePurchasing(const std::shared_ptr<Wear>& prevWear, const std::shared_ptr<Wear>& newWear);
  void ProcessKillStreakUpgradePurchasing(const std::shared_ptr<KillStreak>& prevKS,
                                          const std::shared_ptr<KillStreak>& newKS, KillStreakSlot::Slot ksSlot);
  // The place of a killstreak of this chain in the first kit that has one, or None.
  KillStreakSlot::Slot GetKillStreakUpgradeEquippedSlot(int upgradeID) const;

  // Forgets the kits.
  void Dispose() { _kits.clear(); }
  std::string ToText() const;

 private:
  struct Order;
  void Send(const Order& order);
  void OnNewSlotBought(const std::string& text, AjaxRequest& request);
  void OnRefused(const AjaxRequest& request, ErrorInfo::CODE code);
  // Both throw what a handler of the changes throws. A new one gets what the last kit before it holds.
  KitRef AddBoughtKit(int slot);
  void FillBoughtKit(const UserKit& kit) const;
  template <class Do>
  void EachBoughtKit(Do apply) const;

  std::vector<KitRef> _kits;
  int _selectedSlot = DEFAULT_KIT_SLOT_ID;
};
