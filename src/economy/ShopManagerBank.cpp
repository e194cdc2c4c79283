/*
 * Sells the bank's set packs, premium time and currency packs for the game's own currencies, and
 * hands over what set packs and season steps contain. A purchase runs through CanPay, Confirm and
 * Ask, and the balance changes in the answer handler. BuyPack ends in ApplyBankSetPack, which runs
 * the contents through one Unpacking: Give hands them out one by one, and FitParts then mounts the
 * collected parts on the collected weapons. ApplyUserSeasonReward starts no purchase, as its
 * rewards are granted already, but raises the same item events.
 */
#include "data/catalogue/Blueprint.h"
#include "data/catalogue/Cards.h"
#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "data/config/StaticAndConstItems.h"
#include "data/json/Bank.h"
#include "economy/BankManager.h"
#include "economy/Chests.h"
#include "economy/Purchase.h"
#include "economy/ShopManager.h"
#include "economy/ShopUpgradesManager.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/web/WebUrls.h"
#include "platform/analytics/Analytic.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/NewlyAddedItemsManager.h"
#include "progression/SeasonsManager.h"
#include "progression/UserSeason.h"
#include "ui/progression/RewardPopup.h"
#include "ui/shop/bank/BankSetPopups.h"

// Offers of the bank that are paid with the game's currencies, and what set packs and seasons give.

using Bank::BankSetPack;
using engine::Log;
using GameLogic::JSON::JSON_BankSetPack;
using GameLogic::JSON::JSON_PurchasePremiumResult;
using GameLogic::JSON::JSON_Response;
using Seasons::SeasonData;
using Vexil::Analytic::Analytic;

// Success isn't reported here: ApplyBankSetPack raises OnBuyPackRequestDone with true, while this
// method raises it with false for a refusal or for a pack that is already bought. When CanPay
// fails, no event comes.
void ShopManager::BuyPack(Ref<BankSetPack> pack) {
  if (!Purchase::CanPay(pack->ShopCost())) {
    return;
  }
  Purchase::Confirm(pack->BankPackNameTerm(), pack->ShopCost(), [this, pack = pack] {
    // Asked after the confirmation, so that a pack that was bought while the window was open isn't
    // paid a second time.
    if (IsPackBuyied(*pack)) {
      OnBuyPackRequestDone(pack, false);
      Log::Error(Format("[ShopManager] isHavePack. Pack={0}", *pack));
      return;
    }
    Purchase::Ask<JSON_BankSetPack>(
        Format("{0}&id={1}", WebUrls::BUY_BANK_PACKAGE_URL(), pack->ItemID()),
        [this, pack](const JSON_BankSetPack& answer) {
          // The request that the web server signed goes on to the game-logic server first; the
          // local balance and items follow.
          ConnectionManager::GMNetworkManager().BuyBankPackage(answer.gmreq);
          // The data and the money in it may both be absent. A default-made JSON_Mon then takes
          // their place, so the sums below need no checks of their own.
          const auto money = answer.d && answer.d->mon ? *answer.d->mon : GameLogic::JSON::JSON_Mon();
          LocalUser::SetVCur(LocalUser::VCur() + money.vcur);
          LocalUser::SetRCur(LocalUser::RCur() + money.rcur);
          LocalUser::SetPVPCur(LocalUser::PVPCur() + money.pcur);
          pack->NoteReceived(money);
          LocalUser::SubShopCost(*pack->ShopCost());
          ApplyBankSetPack(pack);
          GameUI::Popups::BankSetPurchasedPopup::ShowInMenu(pack);
          Analytic::BuyBankPackage(pack->ItemID());
        },
        [this, pack](const std::string& refusal) {
          ShowRequestErrorPopup(refusal);
          OnBuyPackRequestDone(pack, false);
        });
  });
}

// The number of the selected duration goes to the server, and the dur of its answer tells how much
// time is added. There is no check for an earlier purchase, because buying again extends the time.
void ShopManager::BuyPremium(Ref<Bank::BankPremium> premium) {
  if (!Purchase::CanPay(premium->Cost())) {
    return;
  }
  Purchase::Confirm(premium->BankPackNameTerm(), premium->Cost(), [this, premium = premium] {
    // The player may select another duration before the answer comes.
    const ShopCost cost = premium->Cost();
    Purchase::Ask<JSON_PurchasePremiumResult>(
        Format("{0}&id={1}&dur={2}", WebUrls::BUY_BANK_PREMIUM_URL(), premium->ItemID(),
               static_cast<int>(cost.SelectedDuration())),
        [this, premium, cost](const JSON_PurchasePremiumResult& answer) {
          LocalUser::SubShopCost(cost.SelectedVCost(), cost.SelectedRCost());
          LocalUser::ExtendPremium(answer.dur);
          OnBuyPremiumRequestDone(premium, true);
          Analytic::BuyPremium(premium->ItemID(), cost.SelectedDuration());
        },
        [this, premium](const std::string& refusal) {
          ShowRequestErrorPopup(refusal);
          OnBuyPremiumRequestDone(premium, false);
        });
  });
}

// SubShopCost takes the price and GaveShopCost credits the reward. A refusal shows its popup but
// raises no event, so listeners hear of successes alone.
void ShopManager::BuyShopMoneyItem(Ref<Bank::BankVCurPack> pack) {
  if (!Purchase::CanPay(pack->ShopCost())) {
    return;
  }
  Purchase::Confirm(pack->BankPackNameTerm(), pack->ShopCost(), [this, pack = pack] {
    Purchase::Ask<JSON_Response>(
        Format("{0}&id={1}", WebUrls::BUY_BANK_MONEY_URL(), pack->ItemID()),
        [this, pack](const JSON_Response&) {
          LocalUser::SubShopCost(pack->ShopCost());
          LocalUser::GaveShopCost(pack->RewardCost());
          OnBuyMoneyItemRequestDone(pack->RewardCost(), true);
          // The popup gets the VCur part of the reward, read at the permanent price. Other
          // currencies in the reward are credited above but aren't part of this number.
          GameUI::Popups::RewardPopup::ShowInMenu(
              static_cast<int>(pack->RewardCost().Cost(DurationType::PERMANENT, ShopCost::Currency::VCur)),
              ShopCost::Currency::VCur);
          Analytic::BuyBankMoney(std::to_string(pack->ItemID()));
        },
        ShowRequestErrorPopup);
  });
}

bool ShopManager::IsPackBuyied(const BankSetPack& pack) const {
  return std::ranges::count(BankManager::Instance().BoughtSetPacksIDs(), pack.ItemID()) != 0;
}

// ---- what set packs contain

namespace {

// Content that can't be handed over is reported and not thrown, so the rest of the pack still
// reaches the player.
void Report(const std::string& text) {
  ExceptionAnalytic::Instance().AddException(text);
}

// Gives the player one item after the other. Parts wait for the weapons of the pack that they fit.
class Unpacking {
 public:
  // Keeps a reference, so the pack must outlive this object; ApplyBankSetPack holds both for the
  // length of its call.
  explicit Unpacking(const BankSetPack& pack) : _pack(pack) {}

  void Give(const BankSetPack::BankSetItem& content);
  void FitParts();

 private:
  template <class T>
  using Ref = const std::shared_ptr<T>&;

  // False when the player has a better one.
  bool GiveUpgradable(Ref<JexItem> item) {
    // Null counts as not given. The call also receives _weapons, the list that FitParts goes
    // through later; nothing else in this class fills it.
    return item != nullptr && _shop.UpgradesManager().ApplyUpgradableItemFromSetPack(item, &_weapons);
  }
  // Grenades and boosters are looked up in the catalogue by content.ID, not taken from
  // content.Item. An unknown id is passed over without a report or an event.
  template <class Item>
  void GiveSupplies(const ShopManager::List<Item>& list, const BankSetPack::BankSetItem& content,
                    engine::Event<Ref<Item>, bool>& done) {
    if (const std::shared_ptr<Item> item = ShopManager::Find(list, content.ID)) {
      ShopManager::PrepareItemForUsing(item);
      item->ChangeCount(content.Count, true);
      item->EquipToLocalUser();
      done(item, true);
    }
  }

  const BankSetPack& _pack;
  ShopManager& _shop = ShopManager::Instance();
  ShopManager::List<Weapon> _weapons;
  // Parts of the pack that have no weapon yet. FitParts takes them out as weapons claim them, and
  // what remains is listed as new.
  ShopManager::List<WeaponPart> _parts;
};

// Weapons, wear and kill streaks raise their event when GiveUpgradable took them; if it didn't,
// nothing is equipped and nobody is told. Blueprints, cards and currencies raise no event here.
void Unpacking::Give(const BankSetPack::BankSetItem& content) {
  using enum BankSetPack::BankPackageItemType;
  Ref<JexItem> item = content.Item;
  switch (content.BankItemType) {
    case WEAPON:
      if (GiveUpgradable(item)) {
        item->EquipToLocalUser();
        _shop.OnBuyWeaponRequestDone(std::dynamic_pointer_cast<Weapon>(item), true);
      }
      break;
    case WEAR:
      if (GiveUpgradable(item)) {
        item->EquipToLocalUser();
        _shop.OnBuyWearRequestDone(std::dynamic_pointer_cast<Wear>(item), true);
      }
      break;
    case ENHANCER:
      if (item != nullptr) {
        ShopManager::PrepareItemForUsing(item);
        item->EquipToLocalUser();
        _shop.OnBuyEnhancerRequestDone(std::dynamic_pointer_cast<Enhancer>(item), true);
      }
      break;
    case GRENADE:
      GiveSupplies(_shop.Grenades(), content, _shop.OnBuyGrenadeRequestDone);
      break;
    case BOOSTER:
      GiveSupplies(_shop.Boosters(), content, _shop.OnBuyBoosterRequestDone);
      break;
    case WEAPON_PART:
      // The cast gives none both for a missing item and for one of another class, so the report
      // below covers the two cases.
      if (const auto part = std::dynamic_pointer_cast<WeaponPart>(item)) {
        ShopManager::PrepareItemForUsing(part);
        // Mounting waits for FitParts, since the weapon may come later in the pack. Listeners
        // therefore hear of the part before it sits on a weapon.
        _parts.push_back(part);
        _shop.OnBuyWeaponPartRequestDone(part, true);
      } else {
        Report(Format("[ShopManager.ApplyBankSetPack(...)] Error! jexItem is not a WeaponPart. pack={0}, jexItem={1}",
                      _pack, content.ID));
      }
      break;
    case KILLSTREAK:
      if (const auto killstreak = std::dynamic_pointer_cast<KillStreak>(item)) {
        if (GiveUpgradable(killstreak)) {
          // A kill streak isn't equipped here, unlike weapons and wear; it is listed as new
          // instead.
          NewlyAddedItemsManager::OnNewItemAdded(killstreak);
          _shop.OnBuyKillStreakRequestDone(killstreak, true);
        }
      } else {
        Report(Format("[ShopManager.ApplyBankSetPack(...)] Error! jexItem is not a KillStreak. pack={0}, jexItem={1}",
                      _pack, content.ID));
      }
      break;
    case BLUEPRINT:
      Inventory::Instance().AddBlueprint(content.ID, content.Count);
      break;
    case CARD:
      if (item != nullptr) {
        Inventory::Instance().AddCard(content.ID, true);
        LocalUser::SetCardId(content.ID);
      } else {
        Report(Format("[ShopManager.ApplyBankSetPack(...)] Cant find card with id={0}. pack={1}", content.ID,
                      _pack.ItemID()));
      }
      break;
    case VCUR:
      LocalUser::SetVCur(LocalUser::VCur() + content.Count);
      break;
    case RCUR:
      LocalUser::SetRCur(LocalUser::RCur() + content.Count);
      break;
    case PCUR:
      LocalUser::SetPVPCur(LocalUser::PVPCur() + content.Count);
      break;
    default:
      Report(Format("[ShopManager.ApplyBankSetPack(...)] Unknown item type={0}. pack={1}", content.BankItemType,
                    _pack.ItemID()));
  }
}

// Shares the parts out among the weapons of the pack. A part that fits several goes to the first
// of them in _weapons, because claiming erases it from _parts: with weapons A and B and one part
// for both, A gets it and B ends with an empty list.
void Unpacking::FitParts() {
  std::erase_if(_parts, std::mem_fn(&WeaponPart::IsUsedByLocalUser));  // he had it already, on another weapon
  for (Ref<Weapon> weapon : _weapons) {
    ShopManager::List<WeaponPart> parts;
    // Goes backwards so that erasing skips no part. Of three parts, erasing the second returns the
    // place of the third, and the next step moves on to the first. Erasing the first returns the
    // new begin and ends the loop. The parts are thus collected in reverse order.
    for (auto part = _parts.end(); part != _parts.begin();) {
      --part;
      if (ShopManager::Find((*part)->AllowedWeapons(), weapon->ItemID()) != nullptr) {
        parts.push_back(*part);
        part = _parts.erase(part);
      }
    }
    // The included parts are mounted only when the pack brought none for this weapon. Otherwise
    // the answer to this request would call SetWeaponParts again and put them in place of the
    // pack's.
    _shop.CheckDefaultWeaponParts(weapon, parts.empty());
    Inventory::Instance().SetWeaponParts(weapon, parts);
  }
  // What is left fits no weapon of the pack. Parts that were already in use went out at the top,
  // and so aren't listed as new.
  for (Ref<WeaponPart> part : _parts) {
    NewlyAddedItemsManager::OnNewItemAdded(part);
  }
}

}  // namespace

// Doesn't touch the price; BuyPack has taken it by then. FitParts must follow the loop, as it
// needs the complete lists of weapons and parts. The pack's own event comes last, after the items
// are handed over and BankManager was told.
void ShopManager::ApplyBankSetPack(Ref<BankSetPack> pack) {
  Unpacking unpacking(*pack);
  for (const BankSetPack::BankSetItem& content : pack->Items()) {
    unpacking.Give(content);
  }
  unpacking.FitParts();
  BankManager::Instance().OnSetPackBuyed(pack);
  OnBuyPackRequestDone(pack, true);
}

// ---- what seasons give

namespace {

void LogMissing(const char* kind, int id) {
  Log::Error(Format("ERROR! [ShopManager.ApplyUserSeasonReward] Can`t find {0} {1}", kind, id));
}

template <class Item>
void GiveReward(const ShopManager::List<Item>& list, const SeasonData::RewardItem& reward, const char* kind,
                engine::Event<const std::shared_ptr<Item>&, bool>& done) {
  const std::shared_ptr<Item> item = ShopManager::Find(list, reward.RewardValue);
  if (item == nullptr) {
    LogMissing(kind, reward.RewardValue);
    return;
  }
  // An outgrown item is passed over: it stays as it is, and listeners aren't told.
  if (ShopUpgradesManager::IsOutgrown(*item)) {
    return;
  }
  // PrepareItemForUsing returns whether the player owned the item before, so a repeated reward
  // isn't listed as new again.
  if (!ShopManager::PrepareItemForUsing(item)) {
    NewlyAddedItemsManager::OnNewItemAdded(item);
  }
  if constexpr (std::is_same_v<Item, Booster>) {
    // Without a positive count the stock stays as it is, though the booster is still marked as
    // owned and the event still comes.
    if (reward.Count > 0) {
      item->ChangeCount(reward.Count, true);
    }
  }
  done(item, true);
  if constexpr (std::is_same_v<Item, Weapon>) {
    // CheckDefaultWeaponParts turns away a weapon that isn't owned, so this has to come after
    // PrepareItemForUsing.
    ShopManager::Instance().CheckDefaultWeaponParts(item, true);
  }
}

}  // namespace

// RewardValue changes its meaning with the type: an amount for currencies, hours for premium, a
// chest type for chests, and an id for the others.
void ShopManager::ApplyUserSeasonReward(const Seasons::UserSeason& season) {
  using enum SeasonData::RewardItem::RewardItemType;
  // Steps count from 1, so step 3 reads RewardItems()[2]. For step 0 the unsigned subtraction
  // wraps to the largest size_t, and the bounds check below ends the call.
  const std::size_t step = static_cast<std::size_t>(season.StepNum()) - 1;
  if (season.Data() == nullptr || step >= season.Data()->RewardItems().size()) {
    return;
  }
  const SeasonData::RewardItem& reward = season.Data()->RewardItems()[step];
  const int value = reward.RewardValue;
  switch (reward.RewardType) {
    case VCUR:
      LocalUser::SetVCur(LocalUser::VCur() + value);
      break;
    case RCUR:
      LocalUser::SetRCur(LocalUser::RCur() + value);
      break;
    case PCUR:
      LocalUser::SetPVPCur(LocalUser::PVPCur() + value);
      break;
    case WEAPON_PART:
      GiveReward(_weaponParts, reward, "weapon part with id", OnBuyWeaponPartRequestDone);
      break;
    case BOOSTER:
      GiveReward(_boosters, reward, "booster with id", OnBuyBoosterRequestDone);
      break;
    case WEAPON:
      GiveReward(_weapons, reward, "weapon with id", OnBuyWeaponRequestDone);
      break;
    case WEAR:
      GiveReward(_wears, reward, "wear with id", OnBuyWearRequestDone);
      break;
    case KILLSTRIKE:
      GiveReward(_killstreaks, reward, "killstreak with id", OnBuyKillStreakRequestDone);
      break;
    case CARD:
      // Checked first because AddCard and SetCardId take the bare id; an unknown one is logged and
      // reaches neither.
      if (CardList::Instance().GetCard(value) == nullptr) {
        LogMissing("card with id", value);
        break;
      }
      Inventory::Instance().AddCard(value, true);
      LocalUser::SetCardId(value);
      break;
    case MEDAL:
      if (MedalsList::Instance().GetMedal(value, MedalSlotNumber::None) == nullptr) {
        LogMissing("medal with id", value);
        break;
      }
      Inventory::Instance().AddMedal(value, true);
      break;
    case CHEST:
      // Compares with the types of the chests, not with their item ids. One chest is added,
      // whatever reward.Count says.
      if (std::ranges::none_of(_chests,
                               [value](Ref<ShopChest> chest) { return static_cast<int>(chest->Type()) == value; })) {
        LogMissing("chest with type", value);
        break;
      }
      Inventory::Instance().AddChest({.cT = static_cast<std::uint32_t>(value), .cnt = 1});
      break;
    case PREMIUM:
      // ExtendPremium takes seconds: a value of 24 becomes 24 times SecondsInHour.
      LocalUser::ExtendPremium(value * StaticAndConstItems::SecondsInHour);
      break;
    default:
      Log::Error(Format("ERROR! [ShopManager.ApplyUserSeasonReward] Unknown reward type {0}. RewardValue={1}",
                        reward.RewardType, value));
  }
}
