/*
 * Buys single items and does what a granted item needs before the player can use it. Weapons,
 * wear, parts and kill streaks go from OfferItem through an ownership check to BuyItem. Enhancers
 * are bought for a duration with a request of their own, and grenades and boosters in packs
 * through Supplies, without a confirmation. The later methods mark items as owned, set their rent
 * and mount included parts; set packs, seasons and crafting build on them too.
 */
#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "data/config/StaticAndConstItems.h"
#include "economy/BoostersHelper.h"
#include "economy/Purchase.h"
#include "economy/ShopManager.h"
#include "engine/core/Error.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/web/WebUrls.h"
#include "platform/analytics/Analytic.h"
#include "profile/DurationManager.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/WeaponPartSlot.h"
#include "ui/framework/popups/GameErrorPopup.h"
#include "ui/framework/popups/PopupManager.h"

// Purchases of single items, and what is done with an item that the player got.

using engine::Log;
using GameLogic::JSON::JSON_SendToGMRequest;
using Vexil::Analytic::Analytic;

namespace {

std::string WithID(const std::string& url, int id) {
  return Format("{0}&id={1}", url, id);
}

bool IsOwned(const std::shared_ptr<JexItem>& item) {
  return Inventory::Instance().HaveItemWithID(item);
}

// Goes on when the player can pay for it, and agrees.
void OfferItem(const JexItem& item, Purchase::Then then) {
  if (Purchase::CanPay(item.ShopCost())) {
    Purchase::Confirm(item, std::move(then));
  }
}

// For good. The event tells the outcome before the item is equipped.
template <class Item>
void BuyItem(const std::shared_ptr<Item>& item, const std::string& url,
             bool (GMNetworkManager::*tellGM)(const std::string&),
             engine::Event<const std::shared_ptr<Item>&, bool>& done, Purchase::Then equip) {
  // The handlers hold done by reference, so the event must still exist when the answer comes;
  // those passed in are members of the ShopManager singleton.
  Purchase::Buy(
      url, tellGM,
      [item, &done, equip = std::move(equip)] {
        LocalUser::SubShopCost(*item->ShopCost());
        // Comes before the event, so that listeners who are told true find the item marked as
        // owned.
        ShopManager::PrepareItemForUsing(item);
        done(item, true);
        equip();
      },
      [item, &done] { done(item, false); });
}

// What differs between grenades and boosters.
template <class Item>
struct Supplies {
  std::string Url;
  bool (GMNetworkManager::*TellGM)(const std::string&);
  // Gets the total that the player has after the purchase, not the number just bought.
  void (*Report)(int id, int count);
  engine::Event<const std::shared_ptr<Item>&, bool>& Done;

  bool Buy(const std::shared_ptr<Item>& item, DurationType pack) const {
    // An item without a price is treated as costing 0.
    const ShopCost cost = item->ShopCost().value_or(ShopCost(0));
    const std::uint32_t credits = ShopCostHelper::GetShopPriceByDurationType(cost, pack, true);
    const std::uint32_t gold = ShopCostHelper::GetShopPriceByDurationType(cost, pack, false);
    if (!Purchase::CanPay(ShopCost(credits, gold))) {
      return false;
    }
    // The handlers copy this object, because BuyGrenade and BuyBooster create it as a temporary
    // that doesn't last until the answer. Done stays a reference in the copy and still leads to
    // the manager's event.
    Purchase::Buy(
        Format("{0}&id={1}&d={2}", Url, item->ItemID(), static_cast<int>(pack)), TellGM,
        [kind = *this, item, pack, credits, gold, equip = Purchase::Equip(item)] {
          item->ChangeCount(BoostersHelper::GetBoosterOfferCount(pack), true);
          // Credits go first, and gold is taken only when there is no price in credits. Prices of
          // 300 and 5 take 300 credits and no gold; 0 and 5 take 5 gold.
          LocalUser::SubShopCost(credits, credits == 0 ? gold : 0);
          kind.Report(item->ItemID(), item->Count());
          kind.Done(item, true);
          equip();
        },
        [kind = *this, item] { kind.Done(item, false); });
    // Tells that the purchase was started. How it ended comes with the event.
    return true;
  }
};

// 0 seconds: for good.
void PrepareForTime(const std::shared_ptr<JexRentableItem>& item, int seconds) {
  // PrepareItemForUsing would end the rent, so a limited time goes its own way below: the rent is
  // extended, and DurationManager gets the item.
  if (seconds == 0) {
    ShopManager::PrepareItemForUsing(item);
    return;
  }
  item->SetEnabled();
  item->SetBuyed(true);
  item->ExtendRentDuration(seconds);
  DurationManager::Instance().Add(item);
}

}  // namespace

void ShopManager::BuyWeapon(Ref<Weapon> weapon) {
  OfferItem(*weapon, [this, weapon = weapon] {
    // Tested after the confirmation, so a weapon that arrived while the window was open isn't paid
    // again.
    if (IsOwned(weapon)) {
      return;
    }
    BuyItem(weapon, WithID(WebUrls::BUY_WEAPON_URL(), weapon->WeaponID()), &GMNetworkManager::BuyWeapon,
            OnBuyWeaponRequestDone, [weapon, equip = Purchase::Equip(weapon)] {
              equip();
              ApplyIncludedWeaponParts(weapon, true);
              Analytic::BuyWeapon(weapon->SystemName(), weapon->WeaponID());
            });
  });
}

void ShopManager::BuyWear(Ref<Wear> wear) {
  OfferItem(*wear, [this, wear = wear] {
    if (IsOwned(wear)) {
      return Log::Info("[ShopManager] isHaveWear");
    }
    BuyItem(wear, WithID(WebUrls::BUY_WEAR_URL(), wear->ItemID()), &GMNetworkManager::BuyWear, OnBuyWearRequestDone,
            [wear, equip = Purchase::Equip(wear)] {
              equip();
              Analytic::BuyWear(wear->SystemName(), wear->ItemID());
            });
  });
}

void ShopManager::BuyWeaponPart(Ref<WeaponPart> part, Ref<Weapon> weapon) {
  OfferItem(*part, [this, part = part, weapon = weapon] {
    // Parts are tested by their own flag, where weapons, wear and kill streaks ask the Inventory.
    if (part->IsBuyed()) {
      return Log::Info(Format("[ShopManager] WeaponPart={0} already exists in inventory.", *part));
    }
    BuyItem(part, WithID(WebUrls::BUY_WEAPON_PART(), part->PartID()), &GMNetworkManager::BuyWeaponPart,
            OnBuyWeaponPartRequestDone, [part, fit = Purchase::Fit(part, weapon)] {
              fit();
              Analytic::BuyWeaponPart(part->SystemName(), part->ItemID());
            });
  });
}

// The slot is fixed when the purchase starts and travels in the equip step, which BuyItem runs
// after the event.
void ShopManager::BuyKillStreak(Ref<KillStreak> killstreak, KillStreakSlot::Slot slot) {
  OfferItem(*killstreak, [this, killstreak = killstreak, slot] {
    if (IsOwned(killstreak)) {
      return;
    }
    BuyItem(killstreak, WithID(WebUrls::BUY_KILLSTREAK_URL(), killstreak->ItemID()), &GMNetworkManager::BuyKillstrike,
            OnBuyKillStreakRequestDone, Purchase::Equip(killstreak, slot));
  });
}

// There is no ownership check: buying an enhancer again for a limited time extends its rent. It
// isn't equipped here.
void ShopManager::BuyEnhancer(Ref<Enhancer> enhancer) {
  OfferItem(*enhancer, [this, enhancer = enhancer] {
    // The player may select another duration before the answer comes.
    const ShopCost cost = *enhancer->ShopCost();
    Purchase::Ask<JSON_SendToGMRequest>(
        Format("{0}&id={1}&dur={2}", WebUrls::BUY_ENHANCER_URL(), enhancer->ItemID(),
               static_cast<int>(cost.SelectedDuration())),
        [this, enhancer, cost](const JSON_SendToGMRequest&) {
          LocalUser::SubShopCost(cost.SelectedVCost(), cost.SelectedRCost());
          // The time comes from the local table and not from the answer. PERMANENT gives 0, with
          // which PrepareForTime makes the enhancer the player's for good.
          PrepareForTime(enhancer, GetDurationInSecs(cost.SelectedDuration()));
          OnBuyEnhancerRequestDone(enhancer, true);
          Analytic::BuyEnhancer(enhancer->ItemID(), cost.SelectedDuration());
        },
        [this, enhancer](const std::string& refusal) {
          ShowRequestErrorPopup(refusal);
          OnBuyEnhancerRequestDone(enhancer, false);
        });
  });
}

bool ShopManager::BuyGrenade(Ref<Grenade> grenade, DurationType pack) {
  return Supplies<Grenade>{WebUrls::BUY_GRENADE_URL(), &GMNetworkManager::BuyGrenade, &Analytic::BuyGrenades,
                           OnBuyGrenadeRequestDone}
      .Buy(grenade, pack);
}

bool ShopManager::BuyBooster(Ref<Booster> booster, DurationType pack) {
  return Supplies<Booster>{WebUrls::BUY_BOOSTER_URL(), &GMNetworkManager::BuyBooster, &Analytic::BuyBoosters,
                           OnBuyBoosterRequestDone}
      .Buy(booster, pack);
}

// ---- what the player got

bool ShopManager::PrepareItemForUsing(Ref<JexItem> item) {
  // Null is accepted and reads as not owned before.
  if (item == nullptr) {
    return false;
  }
  item->SetEnabled();
  Inventory::EndRent(item);
  // Read before SetBuyed, after which it would be true in any case. GiveReward uses the result to
  // tell new items from known ones.
  const bool wasBuyed = item->IsBuyed();
  item->SetBuyed(true);
  return wasBuyed;
}

void ShopManager::PrepareItemWithDurationForUsing(Ref<JexRentableItem> item, int durationSec) {
  if (item == nullptr) {
    return;
  }
  // An item without a price counts as permanent, so 0 seconds then make it the player's for good.
  // With WEEK selected, 0 seconds become 7 * DAY, while 3600 is taken as it stands.
  const DurationType selected = item->ShopCost() ? item->ShopCost()->SelectedDuration() : DurationType::PERMANENT;
  PrepareForTime(item, durationSec != 0 ? durationSec : GetDurationInSecs(selected));
}

// The 0 for PERMANENT is what PrepareForTime reads as for good. DAY has no case of its own and
// shares the default with unlisted durations.
int ShopManager::GetDurationInSecs(DurationType duration) {
  constexpr int DAY = StaticAndConstItems::DayPlusMinuteDuration;
  switch (duration) {
    case DurationType::WEEK:
      return 7 * DAY;
    case DurationType::MONTH:
      return 30 * DAY;
    case DurationType::PERMANENT:
      return 0;
    default:
      return DAY;
  }
}

void ShopManager::ApplyIncludedWeaponParts(Ref<Weapon> weapon, bool equip) {
  // A list of its own, so that erase_if below takes nothing out of the weapon's slot.
  List<WeaponPart> parts = weapon->IncludedPartsSlot().Parts();
  for (Ref<WeaponPart> part : parts) {
    // The parts become the player's whether or not they are mounted; equip decides about the
    // mounting alone.
    PrepareItemForUsing(part);
    Inventory::Instance().AddItem(part, false);
  }
  if (equip) {
    std::erase_if(parts, std::mem_fn(&WeaponPart::IsUsedByLocalUser));  // he may have had it, on another weapon
    Inventory::Instance().SetWeaponParts(weapon, parts);
  }
}

void ShopManager::CheckDefaultWeaponParts(Ref<Weapon> weapon, bool equip) {
  // The result of all_of is true for an empty list, so a weapon without included parts sends no
  // request. When the parts are already owned the call ends here too, and mounts nothing even if
  // equip is set.
  if (weapon == nullptr || !weapon->IsBuyed() ||
      std::ranges::all_of(weapon->IncludedPartsSlot().Parts(), &WeaponPart::IsBuyed)) {
    return;
  }
  // The parts are granted when the server agreed. A refusal is logged, without a popup or an
  // event.
  Purchase::Ask<JSON_SendToGMRequest>(
      WithID(WebUrls::CHECK_DEFAULT_WEAPON_PART(), weapon->WeaponID()),
      [weapon = weapon, equip](const JSON_SendToGMRequest& answer) {
        ConnectionManager::GMNetworkManager().BuyWeaponPart(answer.gmreq);
        ApplyIncludedWeaponParts(weapon, equip);
      },
      [](const std::string& refusal) {
        Log::Error("[ShopManager.OnCheckDefaultWeaponPart(...)] ERROR. Response: " + refusal);
      });
}

void ShopManager::ShowRequestErrorPopup(const std::string& jsonText) {
  // Log and analytics get the masked text, while the parsing below needs the full one.
  const std::string masked = Log::Mask(jsonText);
  std::optional<JSON_SendToGMRequest> answer;
  try {
    // Text that can't be parsed leaves the answer empty; that is reported, and the call ends
    // without a popup.
    answer = engine::Json::Read<JSON_SendToGMRequest>(jsonText);
  } catch (const engine::ParseError& error) {
    ExceptionAnalytic::Instance().AddException("[ShopManager.ShowRequestErrorPopup] json={0}, e.m={1}", masked,
                                               error.Message());
  }
  // Code 0 means that there is no refusal to show.
  if (!answer || answer->code == 0) {
    return;
  }
  Log::Warning("[ShopManager] Refused: " + masked);
  // There may be no PopupManager at this moment; then the log line is what remains of the refusal.
  if (const auto popups = GameUI::PopupManager::Instance()) {
    popups->ShowRefusal(answer->GetErrorInfo());
  }
}
