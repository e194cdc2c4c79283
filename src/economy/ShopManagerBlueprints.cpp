/*
 * Turns blueprints into their item, sells them, and buys them in packs. Crafting goes through
 * Purchase::Buy, which is given the method that tells the game-logic server, while selling and
 * buying packs use Purchase::Ask. Counts and balances change in the success handlers, before the
 * events are raised.
 */
#include "data/catalogue/Blueprint.h"
#include "data/catalogue/Weapon.h"
#include "economy/Purchase.h"
#include "economy/ShopManager.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/web/WebUrls.h"
#include "platform/analytics/Analytic.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"

// Blueprints are crafted into their item, sold, and bought in packs.

using GameLogic::JSON::JSON_GMRequestResponse;
using GameLogic::JSON::JSON_Response;
using Vexil::Analytic::Analytic;

// The equip step is prepared while the request is set up and runs on the answer, once
// PrepareItemForUsing has made the item the player's. The failure handler is empty, so listeners
// hear of successes alone.
void ShopManager::CraftBlueprint(Ref<::Blueprint> blueprint) {
  if (!blueprint->CanBeCrafted()) {
    return;
  }
  Purchase::Buy(
      Format("{0}&id={1}", WebUrls::CRAFT_BLUEPRINT_URL(), blueprint->ID()), &GMNetworkManager::BuyCraftBlueprint,
      [this, blueprint = blueprint, equip = Purchase::Equip(blueprint->ContainedItem())] {
        Ref<JexItem> item = blueprint->ContainedItem();
        PrepareItemForUsing(item);
        equip();
        // The cast gives none for wear, which has no included parts to mount.
        if (const auto weapon = std::dynamic_pointer_cast<Weapon>(item)) {
          ApplyIncludedWeaponParts(weapon, true);
        }
        LocalUser::SubShopCost(blueprint->CraftCost().SelectedVCost(), blueprint->CraftCost().SelectedRCost());
        blueprint->Craft();
        OnBlueprintCraftRequestDone(blueprint);
        Analytic::CraftBlueprint(blueprint->ID(), blueprint->ContainedItemType(), blueprint->ContainedItemID(),
                                 item->SystemName());
      },
      [] {});
}

void ShopManager::SellBlueprints(Ref<::Blueprint> blueprint, int count, BlueprintsSoldEvent onSoldHandler) {
  // Copied into both answer handlers, so the blueprint and the caller's handler are still there
  // when the answer comes, whichever it is.
  const auto tell = [blueprint = blueprint, count, onSoldHandler = std::move(onSoldHandler)](bool isSold) {
    if (onSoldHandler) {
      onSoldHandler(blueprint, count, isSold);
    }
  };
  Purchase::Ask<JSON_GMRequestResponse>(
      Format("{0}&id={1}&cnt={2}", WebUrls::SELL_BLUEPRINTS_URL(), blueprint->ID(), count),
      [this, blueprint = blueprint, count, tell](const JSON_GMRequestResponse&) {
        blueprint->SetCurrentCount(blueprint->CurrentCount() - count);
        // The price of one times the number sold: 3 blueprints at 20 VCur bring 60.
        const auto price = [&](ShopCost::Currency currency) {
          return count * static_cast<int>(blueprint->SellCost().SelectedCost(currency));
        };
        LocalUser::SetVCur(LocalUser::VCur() + price(ShopCost::Currency::VCur));
        LocalUser::SetRCur(LocalUser::RCur() + price(ShopCost::Currency::RCur));
        LocalUser::SetBCur(LocalUser::BCur() + price(ShopCost::Currency::BCur));
        LocalUser::SetExp(LocalUser::Exp() + count * blueprint->SellExp());
        // With none left the blueprint leaves the player's list. The captured pointer keeps it
        // valid for the two calls below.
        if (blueprint->CurrentCount() == 0) {
          std::erase(Inventory::Instance().Blueprint(), blueprint);
        }
        tell(true);
        OnSellBlueprintsRequestDone(blueprint, count, true);
      },
      [tell](const std::string& refusal) {
        ShowRequestErrorPopup(refusal);
        tell(false);
      });
}

void ShopManager::BuyBlueprints(Ref<::Blueprint> blueprint, DurationType pack) {
  // The flag picks the currency: true for credits, false for gold. Both are read once, so the
  // check and the later charge use the same amounts.
  const std::uint32_t credits = ShopCostHelper::GetShopPriceByDurationType(blueprint->BuyCost(), pack, true);
  const std::uint32_t gold = ShopCostHelper::GetShopPriceByDurationType(blueprint->BuyCost(), pack, false);
  if (!Purchase::CanPay(ShopCost(credits, gold))) {
    return;
  }
  Purchase::Ask<JSON_Response>(
      Format("{0}&id={1}&d={2}", WebUrls::BUY_BLUEPRINTS_URL(), blueprint->ID(), static_cast<int>(pack)),
      [this, blueprint = blueprint, pack, credits, gold](const JSON_Response&) {
        LocalUser::SubShopCost(credits, gold);
        Inventory::Instance().AddBlueprint(blueprint->ID(), GetBlueprintsCountByDurationType(pack));
        OnBlueprintsPurchaseRequestDone(blueprint, true);
      },
      [this, blueprint = blueprint](const std::string& refusal) {
        // This refusal goes to analytics and shows no popup; listeners still get their event with
        // false.
        ExceptionAnalytic::Instance().AddException("[ShopManager.OnBuyBlueprints(...)] Failed! json={0}",
                                                   JSONHelper::ReadAnswer<JSON_Response>(refusal));
        OnBlueprintsPurchaseRequestDone(blueprint, false);
      });
}

// The duration is a code for the pack's size, not a time. BuyBlueprints sends the code and takes
// the count from here, not from the answer, so these numbers must agree with what the server
// books: WEEK adds 50.
int ShopManager::GetBlueprintsCountByDurationType(DurationType pack) {
  switch (pack) {
    case DurationType::DAY:
      return 10;
    case DurationType::WEEK:
      return 50;
    case DurationType::MONTH:
      return 100;
    default:
      engine::Log::Error(
          Format("[ShopManager.GetBlueprintsCountByDurationType(dt={0})] Unknown duration type. The smallest will be "
                 "returned.",
                 pack));
      return 10;
  }
}
