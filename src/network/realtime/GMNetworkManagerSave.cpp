/*
 * Adds a save's differences to the player's state on the client and, after a lost link, reads the
 * whole record anew. OnSave takes the saved table out of the payload, puts off a pending read if
 * the save tells something, and hands the table to ProcessSave, which passes each part to the
 * class that keeps it. Errors are looked for only after that, so a payload can both change the
 * player and report a failure. ReadPlayerSoon and OnSave share _reading, the routine that waits
 * and then loads. Differences aren't remembered, so the same save processed twice would count
 * twice.
 */
#include "data/catalogue/Supplies.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/web/Ajax.h"
#include "platform/analytics/Analytic.h"
#include "profile/GrenadeSlot.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/PlayerReload.h"
#include "progression/AchievementManager.h"
#include "progression/LeagueManager.h"
#include "progression/SavedNumber.h"
#include "progression/StatisticManager.h"

// What the game-logic server saved, applied to what the client knows of the player.

using engine::Log;
using engine::Parameters;
using engine::Table;
using engine::Value;
using Vexil::Network::Nexar::GM::GameLogicClientParameterCode;
using enum Vexil::Network::Nexar::GM::TarskUserSaveKeys;
using Vexil::Network::Nexar::GM::TarskUserSaveKeys;

namespace {

// Level 5 with a difference of 1 gives 6. The addition is done in 64 bits and cast to T
// afterwards; the braces stop the build for a T that doesn't wholly fit a signed 64-bit number.
template <class T>
T Sum(T present, const Value& difference) {
  return static_cast<T>(std::int64_t{present} + SavedNumber<T>(difference));
}

// Ties a key of the save to the function that adds its difference. The lambdas below capture
// nothing, so they convert to plain function pointers.
struct Counter {
  TarskUserSaveKeys Key;
  void (*Add)(const Value& difference);
};
// Both AddMainStats and TellsSomethingNew walk this table, so a new row is added to the player and
// also counts as news that puts off a pending read.
const Counter COUNTERS[] = {
    {MainStat_Lvl, [](const Value& by) { LocalUser::SetLevel(Sum(LocalUser::Level(), by)); }},
    {MainStat_Exp, [](const Value& by) { LocalUser::SetExp(Sum(LocalUser::Exp(), by)); }},
    {MainStat_Vcur, [](const Value& by) { LocalUser::SetVCur(Sum(LocalUser::VCur(), by)); }},
    {MainStat_Rcur, [](const Value& by) { LocalUser::SetRCur(Sum(LocalUser::RCur(), by)); }},
    {MainStat_PVPcur, [](const Value& by) { LocalUser::SetPVPCur(Sum(LocalUser::PVPCur(), by)); }},
    {MainStat_SCur, [](const Value& by) { LocalUser::SetSeasonPoints(Sum(LocalUser::SeasonPoints(), by)); }},
    {MainStat_Trop, [](const Value& by) { LocalUser::SetTrophies(Sum(LocalUser::Trophies(), by)); }},
};

// Goes by the table, not by what arrived: a key without a row in COUNTERS is passed over, and a
// row without a key leaves its number alone.
void AddMainStats(const Parameters& differences) {
  for (const Counter& counter : COUNTERS) {
    if (differences.Has(counter.Key)) {
      const Value& difference = differences.At(counter.Key);
      Log::Info(
          Format("uMainStat[TarskUserSaveKeys.{0}] = {1} type:{2}", counter.Key, difference, difference.TypeName()));
      counter.Add(difference);
    }
  }
}

// None also when the value has another type.
template <class T>
const T* FindAs(const Table& data, TarskUserSaveKeys key) {
  // Callers don't ask Has first, so a missing key has to end as null here too. The pointer leads
  // into the table and is for use only while that stands.
  const Value& value = data.At(key);
  return value.Is<T>() ? &value.Get<T>() : nullptr;
}

// Subtracts what was used: a count of 2 becomes a change of -2. An id that isn't owned is logged
// and skipped, and the rest are still taken.
template <class Item>
void TakeUsed(std::vector<std::shared_ptr<Item>>& owned, const Value& used, const char* kind) {
  using Counts = engine::Dictionary<std::int16_t, std::int16_t>;
  if (!used.Is<Counts>()) {
    return;
  }
  for (const auto& [id, count] : used.Get<Counts>()) {
    const auto item = std::ranges::find_if(owned, [id = id](const auto& one) { return one->ItemID() == id; });
    if (item == owned.end()) {
      Log::Error(Format("{0} with id: {1} not found", kind, id));
    } else {
      (*item)->ChangeCount(-count, true);
    }
  }
}

// A save that confirms a purchase doesn't: all of its differences are 0.
bool TellsSomethingNew(const Table& data) {
  // The lambda dereferences this pointer, which is fine only because the null check below comes
  // first. Totals, grenades and boosters count as news by their mere presence.
  const Parameters* differences = FindAs<Parameters>(data, MainStat);
  const auto counts = [differences](const Counter& counter) { return SavedNumber(*differences, counter.Key) != 0; };
  return (differences != nullptr && std::ranges::any_of(COUNTERS, counts)) || data.Has(StatPlayerTotal) ||
         data.Has(UsedGrenades) || data.Has(UsedBoosters);
}

}  // namespace

void GMNetworkManager::OnSave(const Table& payload) {
  const Table* saved = payload.Find<Table>(GameLogicClientParameterCode::SaveResult);
  if (saved != nullptr) {
    // Must come before the save is applied and only while a read is pending: it starts the wait
    // over, so that the record is read later than this save.
    if (_reading && TellsSomethingNew(*saved)) {
      ReadPlayerSoon();
    }
    ProcessSave(*saved);
  }
  // What went wrong beside it, and the words for it, each stand in either table.
  const auto read = [&](GameLogicClientParameterCode key, auto& value) {
    // The payload itself goes first; the saved table is asked only when the payload lacks the key.
    return payload.Read(key, value) || (saved != nullptr && saved->Read(key, value));
  };
  // The presence of the code decides, not its value. Without a message, the handler gets an empty
  // text.
  if (std::uint8_t error = 0; read(GameLogicClientParameterCode::ErrorType, error)) {
    std::string message;
    read(GameLogicClientParameterCode::ErrorMessage, message);
    return OnErrorEvent(static_cast<GameLogicErrorType>(error), message);
  }
  Log::Info(Format("[GMNetworkManager] COMBAT PLAYER SAVE COMPLETED: {0}!", payload));
}

void GMNetworkManager::ProcessSave(const Table& data) {
  for (const auto& [key, value] : data) {
    const std::string name =
        key.Is<std::uint8_t>() ? NameOf(static_cast<TarskUserSaveKeys>(key.Get<std::uint8_t>())) : key.ToText();
    Log::Info(Format("Have TarskUserSaveKeys.{0}:{1} type:{2}", name, value, value.TypeName()));
  }
  if (const Parameters* differences = FindAs<Parameters>(data, MainStat)) {
    AddMainStats(*differences);
  }
  if (const auto* weapons = FindAs<std::vector<Value>>(data, StatWeaponObjList)) {
    StatisticManager::Instance().UpdateWeaponLocal(*weapons);
  }
  if (const auto* totals = FindAs<Ratings::BattleCounts>(data, StatPlayerTotal)) {
    StatisticManager::Instance().UpdatePlayerLocal(*totals);
  }
  // The level posted is read after AddMainStats has run, so a level gained in this same save is in
  // it.
  if (const auto* today = FindAs<Parameters>(data, uDaily); today != nullptr && today->Has(uDaily_Kills)) {
    Vexil::Analytic::Analytic::PostScore(LocalUser::Level(), SavedNumber(*today, uDaily_Kills));
  }
  if (const auto* rating = FindAs<Parameters>(data, uStatRating)) {
    LeagueManager::Instance().AddLocalData(*rating);
  }
  const Table* progress = FindAs<Table>(data, Achievement);
  // Called for each save, with an empty table when it holds no achievements.
  AchievementManager::Instance().Update(progress == nullptr ? Table() : *progress);
  TakeUsed(::Inventory::Instance().Grenades(), data.At(UsedGrenades), "Grenade");
  // Has to follow TakeUsed, so that the slot is filled by the lowered counts.
  if (data.Has(UsedGrenades)) {
    LocalGrenadeSlot::EquipNotEmptyGrenades();
  }
  TakeUsed(::Inventory::Instance().Boosters(), data.At(UsedBoosters), "Booster");
  if (data.Has(Events)) {
    LocalUser::RequestRefreshLite();
  }
}

// ---- what a lost link may have taken along

void GMNetworkManager::ReadPlayerSoon() {
  // Stopping the earlier routine keeps a single read pending and begins its wait again: with a
  // save 3 seconds into the first wait, loading starts at 8 seconds instead of 5.
  StopRoutine(_reading);
  _reading = StartRoutine(ReadPlayer());
}

// Saves tell differences, so one that comes after a record that holds it already counts twice. The record is therefore
// read when those for the changes that have waited are there, and once more after each that comes close to it and tells
// something.
engine::Routine GMNetworkManager::ReadPlayer() {
  constexpr float LONGEST_WAY = 5;  // seconds, also for what has to be sent again
  co_await engine::Seconds(LONGEST_WAY);
  // When a reload is already due, no second one is asked for here; the routine just goes on to
  // wait for the web requests.
  if (!PlayerReload::IsDue()) {
    PlayerReload::Load([](const auto* record) {
      if (record != nullptr) {
        StatisticManager::Instance().Refresh();
      }
    });
  }
  co_await engine::Until(&Ajax::Complete);
  // Keeps the routine running after the load, so that a save arriving in this time still finds it
  // and causes another read.
  co_await engine::Seconds(LONGEST_WAY);
}
