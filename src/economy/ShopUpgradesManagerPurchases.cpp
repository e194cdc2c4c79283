/*
 * Buys the levels of the chains and runs the waits that some killstreak levels take. A purchase
 * checks the level, asks the player, sends the request, and changes money, inventory and kits only
 * in the handler of a good answer, before it raises the event. A killstreak level with a wait is
 * paid for when the wait begins; the end of the wait, or gold, sends a second request, whose
 * answer exchanges the items. Running waits are kept in a list that Init empties, so Init must
 * come before a wait is cached.
 */
#include "data/catalogue/Blueprint.h"
#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "data/json/Inventory.h"
#include "economy/Purchase.h"
#include "economy/ShopManager.h"
#include "economy/ShopUpgradesManager.h"
#include "engine/text/Format.h"
#include "foundation/UnixTime.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/web/WebUrls.h"
#include "platform/analytics/Analytic.h"
#include "profile/DurationManager.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/UserKitsController.h"
#include "profile/WeaponPartSlot.h"
#include "ui/framework/popups/PopupManager.h"

// The purchase of levels, and the waits that some of them take.

using engine::Log;
using GameLogic::JSON::JSON_ForceFinishUpgrade;
using GameLogic::JSON::JSON_ReduceUpgradeTime;
using GameLogic::JSON::JSON_SendToGMRequest;
using Vexil::Analytic::Analytic;

namespace {

// The first item of a chain is the reward of a level, too, but that has no source and isn't sold.
bool CanBuy(const std::shared_ptr<BaseUpgrade>& level) {
  // The pointer checks must stay in front, and the money is looked at last, only for a level that
  // could otherwise be sold.
  return level != nullptr && level->SourceShopItem() != nullptr && level->RewardShopItem() != nullptr &&
         !level->IsLocked() && Purchase::CanPay(level->Cost());
}

std::string UrlOf(const std::string& address, const BaseUpgrade& level) {
  return Format("{0}&id={1}&lvl={2}", address, level.UpgradeID(), level.Rank());
}

// A level without a cost takes no money. The blueprint is used only for levels priced in
// blueprints and money, and is passed over when the shop doesn't find it.
void Pay(const BaseUpgrade& level) {
  if (level.Cost()) {
    LocalUser::SubShopCost(*level.Cost());
  }
  if (level.Currency() == BaseUpgrade::UpgradeCurrency::BlueprintsAndMoney) {
    if (const auto blueprint = ShopManager::Instance().GetBlueprintByID(level.BlueprintID())) {
      blueprint->CraftUpgrade(level);
    }
  }
}

template <class Level>
std::shared_ptr<Level> LevelBefore(const Level& level) {
  // The static cast relies on a chain holding levels of one kind only, which is how LoadChains
  // fills the tables.
  return std::static_pointer_cast<Level>(level.PrevLevel());
}

// What the player had is no longer his; what the level gives is.
template <class Item>
struct Exchange {
  // The constructor does the whole exchange, so creating the object is the step itself; afterwards
  // it only keeps both items for the kits and the event. It must run once for a purchase, and only
  // after the server has agreed. The reward has to be of the kind Item, while a missing old item
  // is passed over.
  explicit Exchange(const BaseUpgrade& level)
      : Old(std::dynamic_pointer_cast<Item>(level.SourceShopItem())),
        New(std::dynamic_pointer_cast<Item>(level.RewardShopItem())) {
    // Either may have been lent to him.
    Inventory::EndRent(Old);
    Inventory::EndRent(New);
    if (Old != nullptr) {
      Old->SetBuyed(false);
      Old->SetEnabled(false);
      // This compares pointers, so it removes the old item only if the inventory holds the same
      // object as the chain does.
      std::erase(Inventory::Instance().Items<Item>(), Old);
    }
    Inventory::Instance().AddItem(New, false);
  }
  std::shared_ptr<Item> Old;
  std::shared_ptr<Item> New;
};

// The kits may have it in different slots.
void ReplaceInKits(UserKitsController& kits, const std::shared_ptr<KillStreak>& old,
                   const std::shared_ptr<KillStreak>& better) {
  for (const auto slot : {KillStreakSlot::Slot::First, KillStreakSlot::Slot::Second, KillStreakSlot::Slot::Last}) {
    kits.ProcessKillStreakUpgradePurchasing(old, better, slot);
  }
}

}  // namespace

// ---- at once

bool ShopUpgradesManager::BuyWeaponUpgrade(Ref<WeaponUpgrade> upgrade) {
  if (!CanBuy(upgrade)) {
    return false;
  }
  // The lambda keeps its own copy of the pointer, since the parameter is only a reference and the
  // player answers later. The result true means that the question was put, not that the level was
  // bought.
  Purchase::Confirm(*upgrade, [this, upgrade = upgrade] { TryToSendWeaponUpgradeBuying(upgrade); });
  return true;
}

// Nothing is checked here, so the caller must pass a level that CanBuy would accept. Its source
// must be a weapon, because the part slot of that weapon is used without a check.
void ShopUpgradesManager::TryToSendWeaponUpgradeBuying(Ref<WeaponUpgrade> upgrade) {
  const auto weapon = std::dynamic_pointer_cast<Weapon>(upgrade->SourceShopItem());
  const AjaxRequestPtr purchase = Purchase::Buy(
      UrlOf(WebUrls::BUY_WEAPON_UPGRADE_URL(), *upgrade), &GMNetworkManager::BuyWeaponUpgrade,
      [this, upgrade = upgrade] {
        // The order matters: the parts are copied before the old slot is cleared, and the kits are
        // changed before the event, so that its listeners see the finished state.
        Pay(*upgrade);
        const Exchange<Weapon> weapons(*upgrade);
        if (weapons.Old != nullptr) {
          weapons.New->PartSlot().CopyValuesFromPrevUpgradeLevel(&weapons.Old->PartSlot());
          // They have moved: he may get the old one again.
          weapons.Old->PartSlot().Clear();
        }
        LocalUser::KitsCtrl()->ProcessWeaponUpgradePurchasing(weapons.Old, weapons.New);
        if (weapons.Old != nullptr) {  // it may have been lent to him, and an earlier one be his
          // Say the player owns the first weapon, has rented the second and buys the third. The
          // exchange above deals only with the second, and these two calls take the first one out
          // of use and out of the kits. They look for the last owned level, so they must follow
          // the exchange.
          DisablePassedItemsOfChain(*upgrade);
          ReplacePassedItemsInKits();
        }
        OnBuyWeaponUpgradeRequestDone(true, upgrade, LevelBefore(*upgrade));
        Analytic::BuyWeaponUpgrade(weapons.New->SystemName(), weapons.New->WeaponID());
      },
      [this, weapon] {
        // The slot must stop waiting for the refused request before its changes are sent.
        weapon->PartSlot().AwaitUpgrade(nullptr);
        weapon->PartSlot().SendChangesToAjax();
        OnBuyWeaponUpgradeRequestDone(false, nullptr, nullptr);
      });
  // This relies on the answer coming later than this line; otherwise the reset in the refusal
  // handler would be overwritten by a request that is already over.
  weapon->PartSlot().AwaitUpgrade(purchase);
}

bool ShopUpgradesManager::BuyWearUpgrade(Ref<WearUpgrade> upgrade) {
  if (!CanBuy(upgrade)) {
    return false;
  }
  Purchase::Confirm(*upgrade, [this, upgrade = upgrade] { TryToSendWearUpgradeBuying(upgrade); });
  return true;
}

void ShopUpgradesManager::TryToSendWearUpgradeBuying(Ref<WearUpgrade> upgrade) {
  Purchase::Buy(
      UrlOf(WebUrls::BUY_WEAR_UPGRADE_URL(), *upgrade), &GMNetworkManager::BuyWearUpgrade,
      [this, upgrade = upgrade] {
        Pay(*upgrade);
        const Exchange<Wear> wears(*upgrade);
        LocalUser::KitsCtrl()->ProcessWearUpgradePurchasing(wears.Old, wears.New);
        OnBuyWearUpgradeRequestDone(true, upgrade, LevelBefore(*upgrade));
        Analytic::BuyWearUpgrade(wears.New->SystemName(), wears.New->ItemID());
      },
      [this] { OnBuyWearUpgradeRequestDone(false, nullptr, nullptr); });
}

bool ShopUpgradesManager::BuyKillStreakUpgrade(Ref<KillStreakUpgrade> upgrade, KillStreakSlot::Slot slot) {
  // A locked level skips this branch and is turned down by CanBuy below, without an error in the
  // log. Levels without a wait may be bought while another one is waiting.
  if (upgrade != nullptr && !upgrade->IsLocked() && upgrade->IsDelayedUpgrade() && HasActiveDelayedUpgrade()) {
    Log::Error("[ShopUpgradesManager.BuyKillStreakUpgrade] Some delayed upgrade is already active!");
    return false;
  }
  if (!CanBuy(upgrade)) {
    return false;
  }
  Purchase::Confirm(*upgrade, [this, upgrade = upgrade, slot] { TryToSendKillstreakUpgradeBuying(upgrade, slot); });
  return true;
}

void ShopUpgradesManager::TryToSendKillstreakUpgradeBuying(Ref<KillStreakUpgrade> upgrade, KillStreakSlot::Slot slot) {
  const std::string url = UrlOf(WebUrls::BUY_KILLSTREAK_UPGRADE_URL(), *upgrade);
  const auto onRefused = [this, slot] { OnBuyKillStreakUpgradeRequestDone(false, nullptr, nullptr, slot, false); };
  // Without a wait, paying and exchanging the items happen in the same answer.
  if (!upgrade->IsDelayedUpgrade()) {
    Purchase::Buy(
        url, &GMNetworkManager::BuyKillstrikeUpgrade,
        [this, upgrade = upgrade, slot] {
          Pay(*upgrade);
          ApplyKillstreakUpgrade(upgrade, slot, false);
        },
        onRefused);
    return;
  }
  // The game-logic server hears of it when the wait is over.
  Purchase::Ask<JSON_SendToGMRequest>(
      url,
      [this, upgrade = upgrade, slot](const JSON_SendToGMRequest&) {
        // The price is taken now, at the start of the wait. The handlers that finish it later
        // don't call Pay again.
        Pay(*upgrade);
        // One second is added, so a delay of 60 seconds is counted as 61, and the request to
        // complete the level isn't sent before the full delay has passed. The duration must be set
        // before the level is cached, because the cache counts down what the level has.
        upgrade->SetDuration(Duration(static_cast<float>(upgrade->DelaySecNeededToUpgrade() + 1)));
        CacheActiveDelayedUpgrade(upgrade);
        OnBuyKillStreakUpgradeRequestDone(true, upgrade, nullptr, slot, false);
      },
      [onRefused](const std::string& refusal) {
        ShopManager::ShowRequestErrorPopup(refusal);
        onRefused();
      });
}

// The common last step for a purchase without a wait, a finished wait and one cut short for gold.
// It takes no money, so each caller must have settled that before.
void ShopUpgradesManager::ApplyKillstreakUpgrade(Ref<KillStreakUpgrade> upgrade, KillStreakSlot::Slot slot,
                                                 bool isForced) {
  const Exchange<KillStreak> killstreaks(*upgrade);
  ReplaceInKits(*LocalUser::KitsCtrl(), killstreaks.Old, killstreaks.New);
  OnBuyKillStreakUpgradeRequestDone(true, upgrade, LevelBefore(*upgrade), slot, isForced);
}

// ---- with a wait

void ShopUpgradesManager::Init() {
  _activeDelayedUpgrades.clear();
  auto& onEnd = DurationManager::Instance().OnEnd;
  // Removing before adding leaves one subscription however often Init is called. With two, the end
  // of one wait would send two requests.
  onEnd.Remove(this, &ShopUpgradesManager::DurationManager_OnEnd);
  onEnd.Add(this, &ShopUpgradesManager::DurationManager_OnEnd);
  Inventory::OnLoad.Remove(this, &ShopUpgradesManager::OnLoadUserInventory);
  Inventory::OnLoad.Add(this, &ShopUpgradesManager::OnLoadUserInventory);
}

bool ShopUpgradesManager::CacheActiveDelayedUpgrade(Ref<BaseUpgrade> upgrade) {
  Log::Info(Format("[CacheActiveDelayedUpgrade] upg={0}", upgrade));
  // The level joins the list only if the duration manager took it; otherwise it would block
  // further waits without ever ending.
  if (!DurationManager::Instance().Add(upgrade)) {
    return false;
  }
  _activeDelayedUpgrades.push_back(upgrade);
  return true;
}

bool ShopUpgradesManager::RemoveActiveDelayedUpgradeFromCache(Ref<BaseUpgrade> upgrade) {
  Log::Info(Format("[RemoveActiveDelayedUpgradeFromCache] upg={0}", upgrade));
  DurationManager::Instance().Remove(upgrade);
  // Compares the chain and not the pointer, so any level of the same chain is removed. The result
  // tells whether the list had one.
  return std::erase_if(_activeDelayedUpgrades, [&upgrade](Ref<BaseUpgrade> active) {
           return active->UpgradeID() == upgrade->UpgradeID();
         }) != 0;
}

void ShopUpgradesManager::DurationManager_OnEnd(const std::shared_ptr<IItemWithDuration>& item) {
  if (const auto killstreak = std::dynamic_pointer_cast<KillStreakUpgrade>(item)) {
    // The level leaves the list once the request is sent, without waiting for the answer. The
    // request's handlers hold their own pointer to it.
    ApproveKillstreakUpgradingFinishing(killstreak, {});
    RemoveActiveDelayedUpgradeFromCache(killstreak);
  } else if (const auto upgrade = std::dynamic_pointer_cast<BaseUpgrade>(item)) {
    Log::Error(Format("[ShopUpgradesManager.OnDelayedUpgradeIsReady] Is not implemented for type '{0}'", upgrade));
  }
}

void ShopUpgradesManager::HearAnswer(const AjaxRequestPtr& request, const Answer& handler) {
  // Only a weak pointer is kept, so IsShorterWaitAsked turns false by itself when the request is
  // gone.
  _waitRequest = request;
  if (handler) {
    const Ajax* owner = &Ajax::Instance();
    request->OnComplete.Add(owner, "handler", [handler](const std::string& text, AjaxRequest&) {
      // A request that completes may still carry a refusal, so the handler gets the result read
      // from the text and not simply true.
      handler(JSONHelper::ReadAnswer<GameLogic::JSON::JSON_Response>(text).result);
    });
    request->OnFail.Add(owner, "handler", [handler](const std::string&, AjaxRequest&) { handler(false); });
  }
}

bool ShopUpgradesManager::ApproveKillstreakUpgradingFinishing(Ref<KillStreakUpgrade> upgrade, Answer onResponseDone) {
  // Zero seconds left counts as finished; with any time left nothing is sent and the handler stays
  // silent.
  if (upgrade == nullptr || upgrade->UpgradeDelaySecLeft() > 0) {
    return false;
  }
  // The ID sent here is that of the source item, whereas a purchase sends the chain and the rank.
  HearAnswer(Purchase::Ask<JSON_SendToGMRequest>(
                 Format("{0}&id={1}", WebUrls::COMPLETE_UPGRADE_KILLSTRIKE(), upgrade->SourceShopItemID()),
                 [this, upgrade = upgrade](const JSON_SendToGMRequest& answer) {
                   // The game-logic server is told first, with the request that the web server's
                   // answer carries, and then the items are exchanged here.
                   ConnectionManager::GMNetworkManager().UpgradeItemComplete(answer.gmreq);
                   // The slot chosen at the purchase isn't stored during the wait, so it is looked
                   // up in the kits as they are now.
                   ApplyKillstreakUpgrade(
                       upgrade, LocalUser::KitsCtrl()->GetKillStreakUpgradeEquippedSlot(upgrade->UpgradeID()), false);
                 },
                 [this, upgrade = upgrade](const std::string& refusal) {
                   ShopManager::ShowRequestErrorPopup(refusal);
                   // Unlike a refused purchase, this names the level, and it gives no slot.
                   OnBuyKillStreakUpgradeRequestDone(false, upgrade, nullptr, KillStreakSlot::Slot::None, false);
                 }),
             onResponseDone);
  return true;
}

bool ShopUpgradesManager::ForceFinishKillstreakUpgrade(Ref<KillStreakUpgrade> upgrade, KillStreakSlot::Slot slot,
                                                       Answer onResponseDone) {
  if (upgrade == nullptr || upgrade->RewardShopItem() == nullptr || !upgrade->IsDelayedUpgrade() ||
      !Purchase::CanPay(upgrade->ForceFinishUpgradeCost())) {
    return false;
  }
  if (const auto popups = GameUI::PopupManager::Instance()) {
    const JexItem& reward = *upgrade->RewardShopItem();
    popups->ShowPurchaseConfirmationPopup(
        reward.Name(), upgrade->ForceFinishUpgradeCost(), reward.RarityType(), true,
        [this, upgrade = upgrade, slot, onResponseDone = std::move(onResponseDone)](bool isAgreed) {
          // The wait may have ended while he was asked.
          if (isAgreed && upgrade->IsInProgress()) {
            // The request is made only here, so IsShorterWaitAsked doesn't become true while the
            // popup is merely open.
            HearAnswer(SendForceFinish(upgrade, slot), onResponseDone);
          }
        });
  }
  return true;
}

AjaxRequestPtr ShopUpgradesManager::SendForceFinish(Ref<KillStreakUpgrade> upgrade, KillStreakSlot::Slot slot) {
  return Purchase::Ask<JSON_ForceFinishUpgrade>(
      Format("{0}&frc=1&id={1}", WebUrls::COMPLETE_UPGRADE_KILLSTRIKE(), upgrade->SourceShopItemID()),
      [this, upgrade = upgrade, slot](const JSON_ForceFinishUpgrade& answer) {
        const std::uint32_t expected = upgrade->ForceFinishUpgradeCost().SelectedRCost();
        // The clamp must come before the cast: an answer of -1 becomes 0, where a bare cast would
        // make it 4294967295.
        const auto gold = static_cast<std::uint32_t>(std::max(0, answer.cst));
        // A difference is only logged, and the server's number is the one taken. With 30 expected
        // and 25 answered, the player pays 25.
        if (gold != expected) {
          Log::Error(
              Format("Too big difference: cst={0}, ForceFinishUpgradeCost.SelectedRCost={1}", answer.cst, expected));
        }
        // The wait is ended before the items are exchanged, so that listeners of the purchase
        // event no longer find this level among the active ones.
        RemoveActiveDelayedUpgradeFromCache(upgrade);
        upgrade->SetDuration({});
        ConnectionManager::GMNetworkManager().UpgradeItemComplete(answer.gmreq);
        LocalUser::SubShopCost(0, gold);
        ApplyKillstreakUpgrade(upgrade, slot, true);
      },
      [this, upgrade = upgrade](const std::string& refusal) {
        ShopManager::ShowRequestErrorPopup(refusal);
        OnBuyKillStreakUpgradeRequestDone(false, upgrade, nullptr, KillStreakSlot::Slot::None, true);
      });
}

bool ShopUpgradesManager::ReduceUpgradeDelayByADS(Ref<BaseUpgrade> upgrade, Answer onResponseDone) {
  if (upgrade == nullptr || !upgrade->IsDelayedUpgrade()) {
    return false;
  }
  const std::shared_ptr<JexItem> source = upgrade->SourceShopItem();
  const AjaxRequestPtr request = Purchase::Ask<JSON_ReduceUpgradeTime>(
      Format("{0}&id={1}&it={2}", WebUrls::REDUCE_UPGRADE_DELAY_KILLSTRIKE(), upgrade->SourceShopItemID(),
             static_cast<int>(source == nullptr ? JexItemType::NONE : source->ItemType())),
      [this, upgrade = upgrade](const JSON_ReduceUpgradeTime& answer) {
        // The answer holds the moment when the wait ends, which becomes seconds from now plus the
        // same extra second as at the start: an end at 1000 and a present of 940 give 61. The
        // subtraction comes before the cast, since a float can't hold a present-day timestamp to
        // the second.
        upgrade->SetDuration(Duration(static_cast<float>(answer.u_eD + 1 - UnixTime::CurrentPHPTime())));
        OnUpgradeTimeReductionDone(true, upgrade);
      },
      [this, upgrade = upgrade](const std::string& refusal) {
        ShopManager::ShowRequestErrorPopup(refusal);
        OnUpgradeTimeReductionDone(false, upgrade);
      });
  // The handler is added after the request was made, next to the handlers passed to Ask, so both
  // the event and the caller's handler hear the answer.
  HearAnswer(request, onResponseDone);
  return true;
}

// ---- after a load

namespace {

// Calls with each item that a better one of its chain replaced, and that one.
template <class Item, class Table, class Do>
void EachReplacedItem(const Table& chains, Do apply) {
  // The last owned level is the same for the whole chain, so it is asked for once, from the front
  // level. If it has rank 2, the rewards of levels 0 and 1 are each paired with the reward of
  // level 2. A chain that is empty or has no owned level gives no calls.
  for (const auto& [id, chain] : chains) {
    const BaseUpgrade* last = chain.empty() ? nullptr : chain.front()->GetLastOwnedLevel();
    for (const auto& level : chain) {
      if (last != nullptr && level->Rank() < last->Rank()) {
        apply(std::dynamic_pointer_cast<Item>(level->RewardShopItem()),
              std::dynamic_pointer_cast<Item>(last->RewardShopItem()));
      }
    }
  }
}

}  // namespace

// The server may have upgraded what the answer didn't tell, since it got lost.
void ShopUpgradesManager::OnLoadUserInventory() {
  // The loop runs over a copy, because removing a level erases from the list itself and would
  // break the iteration.
  for (Ref<BaseUpgrade> upgrade : List<BaseUpgrade>(_activeDelayedUpgrades)) {
    if (upgrade->IsAnyUpLevelAlreadyBought()) {
      RemoveActiveDelayedUpgradeFromCache(upgrade);
      upgrade->SetDuration({});
    }
  }
}

void ShopUpgradesManager::ReplacePassedItemsInKits() const {
  // All three tables are walked, whichever kind was bought. Only the kits are changed here, not
  // the inventory, so the ownership must already be up to date.
  const std::shared_ptr<UserKitsController> kits = LocalUser::KitsCtrl();
  EachReplacedItem<Weapon>(_weaponUpgrades, [&kits](Ref<Weapon> old, Ref<Weapon> better) {
    kits->ProcessWeaponUpgradePurchasing(old, better);
  });
  EachReplacedItem<Wear>(_wearUpgrades,
                         [&kits](Ref<Wear> old, Ref<Wear> better) { kits->ProcessWearUpgradePurchasing(old, better); });
  EachReplacedItem<KillStreak>(
      _killStreakUpgrades, [&kits](Ref<KillStreak> old, Ref<KillStreak> better) { ReplaceInKits(*kits, old, better); });
}
