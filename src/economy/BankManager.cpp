/*
 * Holds the bank's offers and decides which set packs are still for sale. Init swaps in new lists
 * and registers the packs without a trigger with DurationManager; those with one wait for
 * GetAndActivateSpecialOfferSetPack. Purchases and ended durations both lead to
 * UpdateUniquePacksList, which derives the unique packs from all packs and the bought ids, then
 * tells the listeners.
 */
#include "economy/BankManager.h"

#include <algorithm>

#include "engine/settings/Settings.h"
#include "engine/text/Format.h"
#include "foundation/TimeUtils.h"
#include "profile/DurationManager.h"
#include "profile/LocalUser.h"

namespace {

template <class T>
std::vector<std::shared_ptr<T>> Sorted(std::vector<std::shared_ptr<T>> offers) {
  // Stable, so offers with the same order number keep the sequence in which the server sent them.
  std::ranges::stable_sort(offers, {}, [](const std::shared_ptr<T>& offer) { return offer->Order(); });
  return offers;
}

}  // namespace

void BankManager::Init(std::vector<int> boughtSetPacksIDs, List<BankRCurPack> gemPacks,
                       List<Bank::BankPremium> premiums, List<Bank::BankVCurPack> moneyPacks,
                       List<Bank::BankSetPack> setPacks, List<BankBlueprint> blueprints,
                       List<BankPVPCurrencyPack> pvpCurrPacks, List<BankSCurrencyPack> sCurrPacks,
                       List<BankSeasonPack> bankSeasonPacks, List<BankWeapon> weapons) {
  auto& onEnd = DurationManager::Instance().OnEnd;
  // Removed first so that a repeated Init leaves one subscription and not several.
  onEnd.Remove(this, &BankManager::DurationManager_OnEnd);
  onEnd.Add(this, &BankManager::DurationManager_OnEnd);
  // Has to run while the old packs are still listed, as it takes them out of DurationManager one
  // by one.
  Clear();
  _boughtSetPacksIDs = std::move(boughtSetPacksIDs);
  _allSetPacks = Sorted(std::move(setPacks));
  for (const SetPackRef& pack : _allSetPacks) {
    // Special offers begin when the player hears of them.
    if (pack->Trigger() == nullptr) {
      DurationManager::Instance().Add(pack);
    }
  }
  // Needs both the bought ids and the sorted packs, which are therefore set above.
  UpdateUniquePacksList();
  _vCurPacks = std::move(moneyPacks);
  _rCurPacks = std::move(gemPacks);
  _premiums = Sorted(std::move(premiums));
  _blueprints = Sorted(std::move(blueprints));
  _pvpCurrencyPacks = Sorted(std::move(pvpCurrPacks));
  _sCurrencyPacks = Sorted(std::move(sCurrPacks));
  _bankSeasonPacks = Sorted(std::move(bankSeasonPacks));
  _weapons = Sorted(std::move(weapons));
}

void BankManager::Clear() {
  for (const SetPackRef& pack : _allSetPacks) {
    DurationManager::Instance().Remove(pack);
  }
  _allSetPacks.clear();
  _uniqueSetPacks.clear();
  _boughtSetPacksIDs.clear();
}

void BankManager::UnloadResource() {
  for (const SetPackRef& pack : _allSetPacks) {
    pack->UnloadIcons();
  }
  const auto unload = [](const auto& offers) {
    for (const auto& offer : offers) {
      offer->UnloadIcon();
    }
  };
  unload(_rCurPacks);
  unload(_vCurPacks);
  unload(_pvpCurrencyPacks);
  unload(_premiums);
}

// ---- set packs

void BankManager::UpdateUniquePacksList() {
  // Starts from the full list each time, so the packs keep their sorted order. The event is raised
  // even if the result is the same as before.
  _uniqueSetPacks = _allSetPacks;
  std::erase_if(_uniqueSetPacks, [this](const SetPackRef& pack) { return IsBought(*pack); });
  OnUniqueSetPacksListChangedEvent();
}

bool BankManager::IsBought(const Bank::BankSetPack& pack) const {
  return std::ranges::find(_boughtSetPacksIDs, pack.ItemID()) != _boughtSetPacksIDs.end();
}

// A second report of the same pack adds no duplicate id, but the bought event still goes out. By
// then the pack has left the unique list.
void BankManager::OnSetPackBuyed(const SetPackRef& pack) {
  if (!IsBought(*pack)) {
    _boughtSetPacksIDs.push_back(pack->ItemID());
    UpdateUniquePacksList();
  }
  OnBankSetPackHasBeenBoughtEvent(pack);
}

void BankManager::DurationManager_OnEnd(const std::shared_ptr<IItemWithDuration>& sender) {
  // Other kinds of items end here too and are ignored. An ended pack stays in the unique list,
  // since only bought ones are left out; listeners get the change event.
  if (std::dynamic_pointer_cast<Bank::BankSetPack>(sender) != nullptr) {
    UpdateUniquePacksList();
  }
}

// ---- special offers

std::string BankManager::GetSpecialOfferEndTimePrefsKey(const Bank::BankSetPack& pack, int triggeredLvl) {
  // User 5, pack 12 and level 8 give SpecialOfferEndTime_USER_ID=5_PACK_ID=12_TRIGGERED_LVL=8.
  return Format(SPECIAL_OFFER_END_TIME_PREFS, LocalUser::UserID(), pack.ItemID(), triggeredLvl);
}

// An offer that is still running is returned again on each call while its trigger holds. A
// finished one starts only if no end was saved for the current level, so a pack that ran at level
// 8 can run once more at level 9 if its trigger fires there.
BankManager::List<Bank::BankSetPack> BankManager::GetAndActivateSpecialOfferSetPack() {
  List<Bank::BankSetPack> due;
  for (const SetPackRef& pack : _uniqueSetPacks) {
    if (pack->Trigger() == nullptr || !pack->Trigger()->IsTriggered()) {
      continue;
    }
    const std::string key = GetSpecialOfferEndTimePrefsKey(*pack, LocalUser::Level());
    if (pack->Duration()->IsFinished()) {
      if (engine::Settings::Has(key)) {
        continue;  // it was on offer at this level
      }
      pack->SetDuration(Duration(static_cast<float>(pack->SpecialOfferSeconds() + 1), true));
    }
    // Comes after SetDuration, so that the pack is registered with its new time.
    DurationManager::Instance().Add(pack);
    if (!pack->Duration()->IsFinished()) {
      const auto end = engine::DateTime::Now() + engine::TimeSpan::FromSeconds(pack->AvailabilitySecLeft());
      // The saved key is what stops a second run at this level, even after a restart of the game.
      engine::Settings::SetText(key, TimeUtils::CustomDateTimeToString(end));
      due.push_back(pack);
    }
  }
  // Raised even when no offer is due.
  OnBankSetPackUpdateDuration();
  return due;
}
