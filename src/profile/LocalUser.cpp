/*
 * Keeps the player's account data: name, progress, balances, premium, clan and profile choices.
 * Setters store the new value before they raise the event, so handlers read the current state.
 * Costs are worked out in full before the balance setters run, which also log changes and, for
 * VCur, feed the analytics. Premium and clan are handed to the DurationManager, which follows
 * their ends. Clean puts the account back to an empty state and passes this on to medals, kits and
 * inventory.
 */
#include "profile/LocalUser.h"

#include <algorithm>

#include "data/catalogue/ShopCost.h"
#include "engine/core/Error.h"
#include "engine/core/Log.h"
#include "engine/math/Scalars.h"
#include "engine/settings/Settings.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "foundation/UnixTime.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/web/WebUrls.h"
#include "platform/analytics/Analytic.h"
#include "profile/DurationManager.h"
#include "profile/Inventory.h"
#include "profile/MedalSlot.h"
#include "profile/ProfileChoice.h"
#include "profile/UserKitsController.h"
#include "progression/GroupedSeasonPass.h"
#include "progression/UserSeason.h"
#include "social/clans/Clan.h"
#include "social/clans/ClansAjaxManager.h"

using engine::Settings;

std::string Permission::ToText() const {
  return Format("[Permission: Admin={0}, Password={1}, Kick={2}, Guest={3} Tester={4}]", Admin, Password, Kick, Guest,
                Tester);
}

void LocalUser::SetName(const std::string& name) {
  _name = name;
  // Each new name uses up one free change while there are some; the counter stops at 0.
  if (_freeChangeName > 0) {
    --_freeChangeName;
  }
  OnNameChangedEvent();
}
void LocalUser::SetLevel(std::int16_t level) {
  _level = level;
  OnLevelChangedEvent();
}
void LocalUser::SetExp(int exp) {
  _exp = exp;
  OnExpChangedEvent();
}
void LocalUser::SetTrophies(int trophies) {
  // Negative amounts count as 0: with 3 trophies, -5 stores 0 and raises the event; with 0
  // trophies nothing happens.
  if (const int valid = std::max(trophies, 0); valid != _trophies) {
    _trophies = valid;
    OnTrophiesChangedEvent();
  }
}

namespace {

void SetBalance(const char* name, int& balance, int amount, const engine::Event<>& onChanged) {
  // Logged before the assignment, which overwrites the old amount. The event below is raised even
  // when the amount stays the same.
  if (balance != amount) {
    engine::Log::Info(Format("[LocalUser.{0}_set] {1}:{2}", name, balance, amount));
  }
  balance = amount;
  onChanged();
}

}  // namespace

void LocalUser::SetVCur(int amount) {
  // Taken before SetBalance overwrites the old amount: going from 800 to 500 reports -300.
  const std::int64_t difference = std::int64_t{amount} - _vCur;
  SetBalance("VCur", _vCur, amount, OnVCurAmountChangedEvent);
  Vexil::Analytic::Analytic::ChangeVCur(static_cast<int>(difference));
}
void LocalUser::SetRCur(int amount) {
  SetBalance("RCur", _rCur, amount, OnRCurAmountChangedEvent);
}
void LocalUser::SetPVPCur(int amount) {
  SetBalance("PVPCur", _pvpCur, amount, OnPVPCurAmountChangedEvent);
}
void LocalUser::SetBCur(int amount) {
  SetBalance("Bcur", _bCur, amount, OnBCurAmountChangedEvent);
}
void LocalUser::SetSeasonPoints(int amount) {
  SetBalance("SeasonPoints", _seasonPoints, amount, OnSeasonPointsAmountChangedEvent);
}

namespace {

// What is left of a balance, or what it grows to. Throw Overflow.
int Less(int balance, std::uint32_t amount) {
  // The amount must fit an int, and so must the result, which is computed in 64 bits. 100 less 250
  // gives -150: there is no stop at 0. An amount of 3000000000 throws.
  return engine::Checked<int>(std::int64_t{balance} - engine::Checked<int>(amount));
}
int More(int balance, std::uint32_t amount) {
  return engine::Checked<int>(std::int64_t{balance} + engine::Checked<int>(amount));
}
std::uint32_t Permanent(const ShopCost& cost, ShopCost::Currency currency) {
  // Prices for a limited time play no part in these sums.
  return cost.Cost(DurationType::PERMANENT, currency);
}

}  // namespace

// All sums come first: an amount that is too big changes nothing.
void LocalUser::SubShopCost(const ShopCost& cost) {
  const int vCur = Less(_vCur, Permanent(cost, ShopCost::Currency::VCur));
  const int rCur = Less(_rCur, Permanent(cost, ShopCost::Currency::RCur));
  const int bCur = Less(_bCur, Permanent(cost, ShopCost::Currency::BCur));
  SetVCur(vCur);
  SetRCur(rCur);
  SetBCur(bCur);
}
void LocalUser::SubShopCost(std::uint32_t money, std::uint32_t gem) {
  const int vCur = Less(_vCur, money);
  const int rCur = Less(_rCur, gem);
  SetVCur(vCur);
  SetRCur(rCur);
}
void LocalUser::SubShopCost(std::uint32_t money, std::uint32_t gem, std::uint32_t keys) {
  // Worked out before the other overload sets anything, so that keys that are too many throw while
  // money and gems are still untouched.
  const int pvpCur = Less(_pvpCur, keys);
  SubShopCost(money, gem);
  SetPVPCur(pvpCur);
}
void LocalUser::GaveShopCost(const ShopCost& cost) {
  const int vCur = More(_vCur, Permanent(cost, ShopCost::Currency::VCur));
  const int rCur = More(_rCur, Permanent(cost, ShopCost::Currency::RCur));
  SetVCur(vCur);
  SetRCur(rCur);
}

void LocalUser::ExtendPremium(int durationSec) {
  // Extended first, so that the timer is given data with the new end.
  _premiumData->ExtendPremiumRent(durationSec);
  DurationManager::Instance().Add(_premiumData);
}

std::shared_ptr<UserKit> LocalUser::SelectedKit() {
  return _kits == nullptr ? nullptr : _kits->SelectedKit();
}

LocalMedalSlot& LocalUser::MedalSlot() {
  // Made at the first call and kept until the program ends; Clean empties this same object instead
  // of replacing it.
  static LocalMedalSlot medals;
  return medals;
}

ProfileChoice& LocalUser::Card() {
  static ProfileChoice card(&WebUrls::USER_CHANGE_CARD_URL, "cid", &GMNetworkManager::SetCardRequest);
  return card;
}
ProfileChoice& LocalUser::Flag() {
  static ProfileChoice flag(&WebUrls::USER_CHANGE_FLAG_URL, "fid", &GMNetworkManager::SetFlagRequest);
  return flag;
}
int LocalUser::CardID() {
  return Card().ID();
}
int LocalUser::FlagID() {
  return Flag().ID();
}
void LocalUser::SetCardId(int card_id) {
  Card().Set(card_id);
}
void LocalUser::SetFlagId(int flag_id) {
  Flag().Set(flag_id);
}

std::shared_ptr<ClansLogic::ClanMember> LocalUser::ClanMember() {
  return _clan == nullptr ? nullptr : _clan->GetMember(_userID);
}

void LocalUser::SetClan(const std::shared_ptr<ClansLogic::ClanExtended>& clan, bool sendToGM) {
  if (clan == nullptr) {
    engine::Log::Error("[LocalUser.SetClan(...)] Argument is null");
    return;
  }
  // The same clan is updated in place, so pointers held elsewhere stay good. Neither the game
  // server nor the event hears of it.
  if (_clan != nullptr && _clan->ClanID() == clan->ClanID()) {
    _clan->UpdateInfo(*clan);
    DurationManager::Instance().Add(_clan);
    return;
  }
  _clan = clan;
  DurationManager::Instance().Add(clan);
  if (sendToGM) {
    ClansAjaxManager::Instance().SendSetClanToGM(clan, nullptr);
  }
  OnClanHasBeenSetEvent();
}

void LocalUser::RemoveClan(bool sendToGM) {
  if (_clan == nullptr) {
    return;
  }
  // Must come before the pointer is cleared, as the timer needs the object.
  DurationManager::Instance().Remove(_clan);
  _clan = nullptr;
  _lastClanChangingTime = UnixTime::CurrentClanServerTime();
  if (sendToGM) {
    ClansAjaxManager::Instance().SendSetClanToGM(nullptr, nullptr);
  }
  // Raised last: handlers already find no clan and the new time of change.
  OnClanHasBeenRemovedEvent();
}

namespace {
std::string CreatedClanKey(int userID) {
  // The user's id in the key keeps several accounts on one device apart.
  return Format("HAVE_USER_CREATED_CLAN_KEY_{0}", userID);
}
}  // namespace

bool LocalUser::HaveUserCreatedClan() {
  return Settings::GetInt(CreatedClanKey(_userID)) == 1;
}
void LocalUser::SetHaveUserCreatedClan(bool value) {
  Settings::SetInt(CreatedClanKey(_userID), value ? 1 : 0);
}

void LocalUser::Clean() {
  // Kept because _userID becomes -1 below, while the stored key to delete carries the old id.
  const int cleanedUser = _userID;
  try {
    _permission = {};
    _premiumData = std::make_shared<LocalUserPremiumData>();
    // Written directly, not through the setters, so signing out raises no balance or level events
    // and reports no spending.
    _maxExp = _minExp = _trophies = _exp = _vCur = 0;
    _level = 0;
    _name.clear();
    _userID = -1;
    Card().Load(0);
    Flag().Load(0);
    _bCur = _seasonPoints = 0;
    MedalSlot().Clean();
    // Without telling the game server. It notes the current time as the last clan change, so the
    // reset to 0 has to follow it.
    RemoveClan(false);
    _lastClanChangingTime = 0;
    _seasons.clear();
    _groupedSeasonPasses.clear();
    if (_kits != nullptr) {
      _kits->Dispose();
    }
    // Asking Instance() straight away could create an inventory just to empty it.
    if (Inventory::IsCreated()) {
      Inventory::Instance().Clean();
    }
    Settings::Delete(CreatedClanKey(cleanedUser));
  } catch (const engine::Error& error) {
    // An error skips the steps that were left and is reported here instead of reaching the caller.
    ExceptionAnalytic::Instance().AddException("[LU.C] {0}, {1}", error.TypeName(), error.StackTrace());
  }
}
