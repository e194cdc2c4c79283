/*
 * Manages the player's kits, which are numbered from 1 and stand in _kits at their number less
 * one. They are built from the user's record and later refilled in place by Reload. A purchase
 * runs from the price through the confirmation to Send; its answer then leads to AddBoughtKit, or
 * to OnRefused, which may look up what the player really has. A new kit is filled from an earlier
 * one and selected. When an item is upgraded, the bought kits that hold the old one get the new
 * one.
 */
#include "profile/UserKitsController.h"

#include <algorithm>

#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "data/config/Configuration.h"
#include "data/json/JSONHelper.h"
#include "data/json/UserInfo.h"
#include "economy/Purchase.h"
#include "engine/core/Error.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/web/Ajax.h"
#include "network/web/WebUrls.h"
#include "profile/LocalUser.h"
#include "profile/PlayerReload.h"
#include "profile/UserKit.h"
#include "ui/framework/popups/PopupManager.h"

using engine::Log;
using GameLogic::JSON::JSON_LocalUserTotalInfo;
using UserKits = JSON_LocalUserTotalInfo::JSON_UserKits;

namespace {

// The kits that the player bought. Each list names them all, but one alone would do.
template <class Record>
void CollectSlotIDs(const std::optional<std::vector<Record>>& list, const char* key, std::vector<int>& slotIDs) {
  // A missing list is an error, while an empty one just adds no kits.
  if (!list) {
    throw engine::InvalidOperation(
        Format("[LocalUser.CollectBoughtKitsSlotIDs(...)] kits.{0} is null! UserID={1}", key, LocalUser::UserID()));
  }
  for (const Record& record : *list) {
    // The same number comes up in several lists, so it is added once: lists with 1, 2 and 1, 2
    // give 1, 2.
    if (std::ranges::find(slotIDs, record.sid) == slotIDs.end()) {
      slotIDs.push_back(record.sid);
    }
  }
}

std::vector<int> CollectBoughtKitsSlotIDs(const UserKits& kits) {
  std::vector<int> slotIDs;
  CollectSlotIDs(kits.we, "we", slotIDs);
  CollectSlotIDs(kits.wr, "wr", slotIDs);
  CollectSlotIDs(kits.gr, "gr", slotIDs);
  CollectSlotIDs(kits.bo, "bo", slotIDs);
  CollectSlotIDs(kits.ks, "ks", slotIDs);
  return slotIDs;
}

// The list must be there, as it is read without a check. Both users of ItemsOf call
// CollectBoughtKitsSlotIDs first, which throws if one is missing. The reference points into the
// record and is valid only as long as that is.
template <class Record>
const Record& RecordOf(int slot, const std::optional<std::vector<Record>>& list) {
  const auto found = std::ranges::find(*list, slot, &Record::sid);
  if (found == list->end()) {
    // Reached when one list names the kit and another doesn't, since a number from any single list
    // counts as bought.
    throw engine::InvalidOperation(Format("A part of the bought kit {0} is missing", slot));
  }
  return *found;
}

UserKit::Items ItemsOf(int slot, const UserKits& kits) {
  const UserKits::JSON_Weapon& we = RecordOf(slot, kits.we);
  const UserKits::JSON_Wear& wr = RecordOf(slot, kits.wr);
  const UserKits::JSON_Grenade& gr = RecordOf(slot, kits.gr);
  const UserKits::JSON_Booster& bo = RecordOf(slot, kits.bo);
  const UserKits::JSON_KillStreak& ks = RecordOf(slot, kits.ks);
  // Filled by position, so the order matters: the wears must follow PlayerView::SLOTS, with heads
  // second. Two ids swapped here would still compile and land under the wrong types.
  return {{we.s1, we.s2, we.s3, we.s4, we.s5, we.s6, we.s7},
          {wr.ha, wr.he, wr.ma, wr.gl, wr.sh, wr.pa, wr.bo, wr.ba, wr.ot},
          {gr.s1, gr.s2, gr.s3},
          {bo.s1, bo.s2},
          {ks.s1, ks.s2, ks.s3}};
}

}  // namespace

UserKitsController::UserKitsController(const JSON_LocalUserTotalInfo& json) {
  if (!json.ukit) {
    throw engine::InvalidOperation(
        Format("[LocalUser.Init(...)] jsonData.ukit is null! UserID={0}", LocalUser::UserID()));
  }
  const std::vector<int> bought = CollectBoughtKitsSlotIDs(*json.ukit);
  int count = DEFAULT_SLOTS_COUNT;
  if (LocalUser::Permission().Admin) {
    // An admin may own more kits than usual, and the row grows to hold that many. For other
    // players, kits numbered above the default count are left out.
    count = std::max(count, static_cast<int>(bought.size()));
  }
  // Unbought numbers get an empty kit instead of a gap, which keeps index and number in step.
  for (int slot = 1; slot <= count; ++slot) {
    const bool isBought = std::ranges::find(bought, slot) != bought.end();
    _kits.push_back(isBought ? std::make_shared<UserKit>(slot, ItemsOf(slot, *json.ukit))
                             : std::make_shared<UserKit>(slot));
  }
}

void UserKitsController::Reload(const JSON_LocalUserTotalInfo& json) {
  // Without kit data the present kits stay as they are.
  if (!json.ukit) {
    return;
  }
  for (const int slot : CollectBoughtKitsSlotIDs(*json.ukit)) {
    // Checked here because the subscript logs an error and gives null for an unknown number. Load
    // also turns an unbought kit into a bought one, which is how a purchase with a lost answer can
    // show up.
    if (slot >= 1 && slot <= KitsCount()) {
      (*this)[slot]->Load(ItemsOf(slot, *json.ukit));
    }
  }
}

UserKitsController::KitRef UserKitsController::operator[](int slot) const {
  if (slot < 1 || slot > KitsCount()) {
    Log::Error(Format("[UserKitsController.this_get] Unknown kit slot={0}. UserID={1}", slot, LocalUser::UserID()));
    return nullptr;
  }
  return _kits[static_cast<std::size_t>(slot - 1)];
}

namespace {
// Makes one case of two: an unknown number and a kit that isn't bought both become null, so
// callers need a single test before they use the equipment.
UserKitsController::KitRef Bought(const UserKitsController::KitRef& kit) {
  return kit == nullptr || kit->IsEmpty() ? nullptr : kit;
}
}  // namespace

UserKitsController::KitRef UserKitsController::DefaultKit() const {
  return Bought((*this)[DEFAULT_KIT_SLOT_ID]);
}
UserKitsController::KitRef UserKitsController::SelectedKit() const {
  return Bought((*this)[_selectedSlot]);
}

void UserKitsController::SetKit(int slot, const KitRef& kit) {
  // Fills the numbers in between with unbought kits. With 4 kits, slot 6 adds 5 and 6, and then 6
  // is replaced. A slot below 1 makes at() throw.
  for (int number = KitsCount() + 1; number <= slot; ++number) {
    _kits.push_back(std::make_shared<UserKit>(number));
  }
  _kits.at(static_cast<std::size_t>(slot - 1)) = kit;
}

void UserKitsController::SelectKit(int slot) {
  if (slot < 1 || slot > KitsCount()) {
    ExceptionAnalytic::Instance().AddException("[UserKitsController.SelectKit(...)] Unknown kit slot={0}. UserID={1}",
                                               slot, LocalUser::UserID());
    // An unknown number is reported and replaced by the default kit, so _selectedSlot stays within
    // the row. The event is raised even if the selection is the same as before.
    slot = DEFAULT_KIT_SLOT_ID;
  }
  _selectedSlot = slot;
  OnSelectedUserKitChangedEvent();
}

std::string UserKitsController::ToText() const {
  std::string text = Format("[UserKitsController] Kits count={0}", KitsCount());
  for (const KitRef& kit : _kits) {
    text += Format("\nKit slot={0}, Kit data={1}", kit->Slot(), kit);
  }
  return text;
}

// ---- one more kit

struct UserKitsController::Order {
  // Travels with the request as its tag, so that whichever answer comes finds the kit's number,
  // the agreed price and the handler.
  int Slot;
  ShopCost Price;
  std::function<void(const KitRef&)> Handler;

  void Answer(const KitRef& kit) const {
    if (Handler) {
      Handler(kit);
    }
  }
  void Fail(ErrorInfo::CODE code) const {
    // The popups may not be there; the handler hears of the failure with a null kit in either
    // case.
    if (const engine::Ref<GameUI::PopupManager> popups = GameUI::PopupManager::Instance()) {
      popups->ShowRefusal(code);
    }
    Answer(nullptr);
  }
};

std::optional<ShopCost> UserKitsController::GetUserKitShopCost(int slotID) {
  switch (slotID) {
    case 2:
      return Configuration::SecondUserKitSlotPrice();
    case 3:
      return Configuration::ThirdUserKitSlotPrice();
    case 4:
      return Configuration::FourthUserKitSlotPrice();
    default:
      // Only kits 2 to 4 have a price. Any other number, the first kit included, is reported and
      // can't be bought.
      ExceptionAnalytic::Instance().AddException(
          "[UserKitsController.BuyNewSlot(...)] You can`t buy this slot. Slot={0}", slotID);
      return std::nullopt;
  }
}

void UserKitsController::BuyNewSlot(int slotID, std::function<void(const KitRef&)> onResponseHandler) {
  const std::optional<ShopCost> price = GetUserKitShopCost(slotID);
  // Ends without calling the handler, as no order has been made yet.
  if (!price || !Purchase::CanPay(price)) {
    return;
  }
  Purchase::Confirm(
      "UserKits/txtPurchaseConfirmationPopupName", price,
      [self = engine::Ref<UserKitsController>(this), order = Order{slotID, *price, std::move(onResponseHandler)}] {
        // It may have become his while he was asked once more.
        if (self && Bought((*self)[order.Slot]) == nullptr) {
          self->Send(order);
        }
      });
}

void UserKitsController::Send(const Order& order) {
  const AjaxRequestPtr request =
      Ajax::GetRequest(Format("{0}&sid={1}", WebUrls::USER_KIT_BUY_NEW_SLOT_URL(), order.Slot), order);
  request->OnComplete.Add(this, &UserKitsController::OnNewSlotBought);
  // No answer at all is treated like a refusal, since the server may have carried out the purchase
  // even so.
  request->OnFail.Add(this, "fail", [this](const std::string&, AjaxRequest& failed) {
    OnRefused(failed, ErrorInfo::CODE::SERVER_NOT_RESPOND);
  });
  Ajax::Request(request);
}

// When an answer got lost the player may have the kit, which is loaded then.
void UserKitsController::OnRefused(const AjaxRequest& request, ErrorInfo::CODE code) {
  // The order is copied out of the request, as loading takes further requests and this one may be
  // gone by then. After a first attempt IfRepeated passes none at once, and the refusal is shown
  // with its own code.
  PlayerReload::IfRepeated(request, [self = engine::Ref<UserKitsController>(this), order = request.Tag<Order>(),
                                     code](const JSON_LocalUserTotalInfo* record) {
    // Even a successful load proves nothing by itself: only if the kit is now bought did the lost
    // attempt go through.
    if (!self || record == nullptr || Bought((*self)[order.Slot]) == nullptr) {
      return order.Fail(code);
    }
    order.Answer(self->AddBoughtKit(order.Slot));  // the server may have filled it otherwise
  });
}

void UserKitsController::OnNewSlotBought(const std::string& text, AjaxRequest& request) {
  const Order& order = request.Tag<Order>();
  const auto answer = JSONHelper::ReadAnswer<GameLogic::JSON::JSON_SendToGMRequest>(text);
  if (!answer.result) {
    return OnRefused(request, answer.GetErrorInfo());
  }
  // Declared outside the try block, so that the handler is called after an exception too, then
  // with null. Steps that were done before the exception remain, such as the subtracted price.
  KitRef kit;
  try {
    ConnectionManager::GMNetworkManager().BuyUserKit(answer.gmreq);
    LocalUser::SubShopCost(order.Price);
    kit = AddBoughtKit(order.Slot);
  } catch (const engine::Error& error) {
    ExceptionAnalytic::Instance().AddException(
        "[UserKitsController.OnNewSlotBought] Answer={0}, Msg={1}, StackTrace={2}", Log::Mask(text), error.Message(),
        error.StackTrace());
  }
  order.Answer(kit);
}

namespace {

// What the player has in a kit goes into a new one.
void CopyKit(const UserKit& from, const UserKit& to) {
  // Drops the empty places, so the new kit is given only items that are really there.
  const auto existing = [](auto... items) {
    std::vector<std::common_type_t<decltype(items)...>> list{items...};
    std::erase(list, nullptr);
    return list;
  };
  const LocalWeaponSlot& weapons = from.WeaponSlot();
  to.WeaponSlot().Set(existing(weapons[1], weapons[2], weapons[3]));
  to.WeaponSlot().CopyPrevWpnIDs(weapons);
  const std::shared_ptr<Grenade> explosive = from.GrenadeSlot()[GrenadeSlot::Slot::Explosive];
  const std::shared_ptr<Grenade> tactical = from.GrenadeSlot()[GrenadeSlot::Slot::Tactical];
  if (explosive != nullptr) {
    // The flag is true only for the last grenade that is set: with both it is false and then true,
    // with the explosive alone it is true.
    to.GrenadeSlot().Set(explosive, tactical == nullptr);
  }
  if (tactical != nullptr) {
    to.GrenadeSlot().Set(tactical, true);
  }
  if (const std::shared_ptr<Booster> booster = from.BoosterSlot()[BoosterSlot::Slot::First]) {
    to.BoosterSlot().Set(booster);
  }
  const std::shared_ptr<KillStreak> first = from.KillStreakSlot()[KillStreakSlot::Slot::First];
  const std::shared_ptr<KillStreak> second = from.KillStreakSlot()[KillStreakSlot::Slot::Second];
  // Two killstreaks are set in one call, a single one keeps the place it had in the old kit.
  if (first != nullptr && second != nullptr) {
    to.KillStreakSlot().Set(first, KillStreakSlot::Slot::First, second, KillStreakSlot::Slot::Second);
  } else if (first != nullptr) {
    to.KillStreakSlot().Set(first, KillStreakSlot::Slot::First);
  } else if (second != nullptr) {
    to.KillStreakSlot().Set(second, KillStreakSlot::Slot::Second);
  }
  PlayerView::WearList wears = from.View().Wears();
  // Wears gives null for an empty place, and Dress reads the type of each entry without a check.
  std::erase(wears, nullptr);
  // Dress goes the same way as a choice by the player, so the copied wears are also sent to the
  // servers for the new kit.
  to.View().Dress(wears);
}

}  // namespace

void UserKitsController::FillBoughtKit(const UserKit& kit) const {
  // Looks for the nearest bought kit with a lower number: kit 4 copies 3, or 2 if 3 isn't bought.
  // The start is limited to the present count, as asking for an unknown number logs an error. If
  // none is found the kit stays without items.
  for (int other = std::min(kit.Slot() - 1, KitsCount()); other >= 1; --other) {
    if (const KitRef from = Bought((*this)[other])) {
      return CopyKit(*from, kit);
    }
  }
}

UserKitsController::KitRef UserKitsController::AddBoughtKit(int slot) {
  // Made with items that are all 0, so it counts as bought though it holds nothing yet.
  const auto kit = std::make_shared<UserKit>(slot, UserKit::Items());
  FillBoughtKit(*kit);
  // Must come before SelectKit, which falls back to the default kit for a number it doesn't know
  // and whose listeners look up the selected kit.
  SetKit(slot, kit);
  SelectKit(slot);
  return kit;
}

// ---- upgrades

template <class Do>
void UserKitsController::EachBoughtKit(Do apply) const {
  for (const KitRef& kit : _kits) {
    // Unbought kits have to be skipped, because their accessors throw.
    if (Bought(kit) != nullptr) {
      apply(*kit);
    }
  }
}

void UserKitsController::ProcessWeaponUpgradePurchasing(const std::shared_ptr<Weapon>& prevWpn,
                                                        const std::shared_ptr<Weapon>& newWpn) {
  EachBoughtKit([&](const UserKit& kit) {
    // Kits without the old weapon stay untouched, and with no old weapon nothing is replaced at
    // all.
    if (prevWpn != nullptr && kit.WeaponSlot().IsSet(*prevWpn)) {
      kit.WeaponSlot().Set(newWpn, true);
    }
  });
}

void UserKitsController::ProcessWearUpgradePurchasing(const std::shared_ptr<Wear>& prevWear,
                                                      const std::shared_ptr<Wear>& newWear) {
  EachBoughtKit([&](const UserKit& kit) {
    if (prevWear != nullptr && kit.View().IsDressed(*prevWear)) {
      // Dress overwrites the place of the new wear's type, so an old wear of the same type needn't
      // be taken off first.
      kit.View().Dress(newWear);
    }
  });
}

void UserKitsController::ProcessKillStreakUpgradePurchasing(const std::shared_ptr<KillStreak>& prevKS,
                                                            const std::shared_ptr<KillStreak>& newKS,
                                                            KillStreakSlot::Slot ksSlot) {
  EachBoughtKit([&](const UserKit& kit) {
    // Only the given place is compared and replaced; the same killstreak in another place stays.
    if (prevKS != nullptr && kit.KillStreakSlot().IsSet(*prevKS, ksSlot)) {
      kit.KillStreakSlot().Set(newKS, ksSlot);
    }
  });
}

// Searches the bought kits by number and then by place, and the first match decides. It isn't
// limited to the selected kit, and the answer doesn't say which kit it was.
KillStreakSlot::Slot UserKitsController::GetKillStreakUpgradeEquippedSlot(int upgradeID) const {
  for (const KitRef& kit : _kits) {
    // The test for a bought kit stands before the count in the condition, since asking an unbought
    // one for its killstreaks would throw.
    for (int slot = 1; Bought(kit) != nullptr && slot <= kit->KillStreakSlot().SlotsCount(); ++slot) {
      const std::shared_ptr<KillStreak> killstreak = kit->KillStreakSlot().GetSlotItemModel(slot);
      if (killstreak != nullptr && killstreak->UpgradeID() == upgradeID) {
        // Places are counted from 1 and cast directly, so the values of the Slot enum have to
        // match these numbers.
        return static_cast<KillStreakSlot::Slot>(slot);
      }
    }
  }
  return KillStreakSlot::Slot::None;
}
