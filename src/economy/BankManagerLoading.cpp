/*
 * Turns the server's answer about the bank into lists of offers and hands them to the manager in
 * one call. Init collects everything in a local Offers, store products first, because set packs
 * are matched with the products that sell them. Renew gets the answer through the data cache and
 * runs the same Init on it. Set packs that are limited get their duration here: from their end
 * date, or, for those with a level trigger, from an end time kept in the settings for a level.
 */
#include "data/json/Bank.h"
#include "data/json/JSONHelper.h"
#include "economy/BankManager.h"
#include "engine/core/Error.h"
#include "engine/core/Log.h"
#include "engine/settings/Settings.h"
#include "engine/text/Format.h"
#include "foundation/TimeUtils.h"
#include "foundation/UnixTime.h"
#include "network/web/DataCacheManager.h"
#include "profile/DurationManager.h"
#include "profile/LocalUser.h"

// The offers as the server tells them, and how long those last that are limited.

using Bank::BankSetPack;
using engine::DateTime;
using engine::Log;
using GameLogic::JSON::JSON_BankIAP;
using GameLogic::JSON::JSON_BankItemPackageBase;
using GameLogic::JSON::JSON_BankItems;

// Those of each kind, in the server's order.
struct BankManager::Offers {
  List<BankRCurPack> RCurPacks;
  List<Bank::BankPremium> Premiums;
  List<Bank::BankVCurPack> VCurPacks;
  List<BankSetPack> SetPacks;
  List<BankBlueprint> Blueprints;
  List<BankPVPCurrencyPack> PVPCurrencyPacks;
  List<BankSCurrencyPack> SCurrencyPacks;
  List<BankSeasonPack> SeasonPacks;
  List<BankWeapon> Weapons;
  // They sell set packs.
  std::vector<Bank::StoreProduct> PackProducts;

  void ParseIAP(const JSON_BankIAP& json);
  void ParseSetPack(const JSON_BankItemPackageBase& json);
};

// The lists are filled apart from the manager and moved in at the end, so a refused answer, or an
// exception while parsing, leaves its present offers in place.
void BankManager::Init(const JSON_BankItems& json, std::vector<int> boughtSetPacksIDs) {
  if (!json.result) {
    throw engine::InvalidOperation("[BankManager] The server refused the offers of the bank");
  }
  Offers offers;
  // Has to run before the loop over bpack: ParseSetPack searches PackProducts, and a pack parsed
  // earlier would find no product there and keep its own order and discount.
  for (const JSON_BankIAP& product : json.iap) {
    offers.ParseIAP(product);
  }
  for (const auto& premium : json.prem) {
    offers.Premiums.push_back(std::make_shared<Bank::BankPremium>(premium));
  }
  for (const auto& pack : json.bmon) {
    offers.VCurPacks.push_back(std::make_shared<Bank::BankVCurPack>(pack));
  }
  for (const JSON_BankItemPackageBase& pack : json.bpack) {
    offers.ParseSetPack(pack);
  }
  Init(std::move(boughtSetPacksIDs), std::move(offers.RCurPacks), std::move(offers.Premiums),
       std::move(offers.VCurPacks), std::move(offers.SetPacks), std::move(offers.Blueprints),
       std::move(offers.PVPCurrencyPacks), std::move(offers.SCurrencyPacks), std::move(offers.SeasonPacks),
       std::move(offers.Weapons));
}

void BankManager::Renew(std::function<void()> onEnd) {
  DataCacheManager::Instance().Get(CacheType::Bank, [this, onEnd](const std::string& text) {
    const auto offers = JSONHelper::ReadAnswer<JSON_BankItems>(text);
    // Init throws on a refused answer, so the result is tested first. After a refusal the old
    // offers stay, and onEnd is called all the same.
    if (offers.result) {
      // The parameter is taken by value, so Init moves from a copy and the member keeps its IDs.
      Init(offers, _boughtSetPacksIDs);
    }
    onEnd();
    return offers.result;
  });
}

void BankManager::Offers::ParseIAP(const JSON_BankIAP& json) {
  // Takes the class to build from the list itself: for a list of shared pointers to BankWeapon,
  // Offer is BankWeapon, built straight from the record.
  const auto add = [&json](auto& list) {
    using Offer = typename std::remove_reference_t<decltype(list)>::value_type::element_type;
    list.push_back(std::make_shared<Offer>(json));
  };
  switch (static_cast<Bank::IAPItemType>(json.t)) {
    case Bank::IAPItemType::Blueprint:
      return add(Blueprints);
    case Bank::IAPItemType::Premium:
      // BankPremium has no constructor for this record, so a StoreProduct is made first.
      Premiums.push_back(std::make_shared<Bank::BankPremium>(Bank::StoreProduct(json)));
      return;
    case Bank::IAPItemType::RCur:
      return add(RCurPacks);
    case Bank::IAPItemType::PVPCur:
      return add(PVPCurrencyPacks);
    case Bank::IAPItemType::BankPackage:
      // Not an offer by itself: it waits here until ParseSetPack looks for the product with the ID
      // of its pack.
      PackProducts.emplace_back(json);
      return;
    case Bank::IAPItemType::SCur:
      return add(SCurrencyPacks);
    case Bank::IAPItemType::BankSeason:
      return add(SeasonPacks);
    case Bank::IAPItemType::Weapon:
      return add(Weapons);
    default:
      // An unknown type costs just this one product; the loop in Init goes on with the next.
      Log::Error(Format("ParseIAP currbItem is null. BItem:{0}, type {1}", json.sn, json.t));
  }
}

namespace {

// Until the stored end of a special offer. None when there is no such time.
std::optional<std::int64_t> SecondsToStoredEnd(const BankSetPack& pack, int level) {
  const std::string key = BankManager::GetSpecialOfferEndTimePrefsKey(pack, level);
  if (!engine::Settings::Has(key)) {
    return std::nullopt;
  }
  const std::string text = engine::Settings::GetText(key);
  DateTime end;
  if (text.empty() || !TimeUtils::CustomTryParseDateTime(text, end)) {
    Log::Error(
        Format("BankLoadManager [ParseSetPack(...)] PackID={0}. Can`t parse special offer time from prefs string. "
               "PrefsStr={1}",
               pack.ItemID(), text));
    return std::nullopt;
  }
  // Zero or negative once the end has passed, which the caller must tell apart from none.
  return (end - DateTime::Now()).WholeSeconds();
}

// What is left of an offer that began before the game was started anew. One that has not begun yet lasts its full time
// from when the player hears of it.
void RestoreSpecialOffer(BankSetPack& pack) {
  const auto* trigger = dynamic_cast<const Bank::BankSetPackLvlTrigger*>(pack.Trigger().get());
  if (trigger == nullptr) {
    return;
  }
  const std::vector<int> levels = trigger->Levels().value_or(std::vector{trigger->Level()});
  // While he is at one of the levels, just the end stored for that level counts. Otherwise the
  // latest end of all the levels does.
  const bool isDue = std::ranges::count(levels, LocalUser::Level()) > 0;
  std::optional<std::int64_t> left;  // none before it has begun
  for (const int level : levels) {
    if (!isDue || level == LocalUser::Level()) {
      // An empty optional is less than any number, so a level with no stored end can't displace
      // one that has it.
      left = std::max(left, SecondsToStoredEnd(pack, level));
    }
  }
  const std::int64_t seconds = left.value_or(pack.SpecialOfferSeconds());
  // One that is over keeps its time if a later level can begin it anew.
  if (seconds >= 1 || (left && trigger->Levels())) {
    // Without a duration IsTriggered is false, so an offer for a single level that has run out
    // stays off sale. With 600 seconds left it gets 601.
    pack.SetDuration(Duration(static_cast<float>(seconds + 1), true));
  }
  // For levels 5 and 10, a player at 7 and 600 seconds left from level 5, the trigger would say no
  // until level 10, so it is removed and the duration alone decides. An empty left compares as
  // false here, so an offer that has not begun keeps its trigger.
  if (!isDue && left >= 1) {
    pack.CleanTrigger();  // it goes on although he has left its level behind
  }
}

}  // namespace

void BankManager::Offers::ParseSetPack(const JSON_BankItemPackageBase& json) {
  const SetPackRef pack = BankSetPack::Create(json);
  if (pack->Type() == BankSetPack::PackType::Temporary) {
    const std::int64_t end = pack->EndDate().ToUtc().ToUnixSeconds();
    // A missing or unreadable end date has become the earliest date, which lies before 1970, so
    // such a pack is left out.
    if (end < 1) {
      return;
    }
    // Subtracted before the cast: a float holds whole numbers exactly up to 16777216, far less
    // than a present Unix time.
    pack->SetDuration(Duration(static_cast<float>(end + 1 - UnixTime::CurrentPHPTime())));
  } else if (pack->Type() == BankSetPack::PackType::Trigger) {
    pack->InitTriggerData(json.tr);
    RestoreSpecialOffer(*pack);
  }
  const auto product = std::ranges::find(PackProducts, pack->ItemID(), &Bank::StoreProduct::ID);
  // Without a match the pack keeps the order, discount and badge from its own record.
  if (product != PackProducts.end()) {
    pack->SetIAP(*product);
  }
  SetPacks.push_back(pack);
}
