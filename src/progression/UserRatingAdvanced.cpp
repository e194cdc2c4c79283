/*
 * Builds a player's full statistics from the web server's answer, and lets the local player's
 * battles go on counting in them. Update starts from an empty record, then fills in who the player
 * is, his clan, his weapons and his totals. One table ties the short keys to the totals;
 * ReadStatistics and AddPlayerStat both walk through it, so an answer and a battle use the same
 * keys. The weapons are sorted by kills again after each reading or adding.
 */
#include "progression/UserRatingAdvanced.h"

#include <algorithm>

#include "data/catalogue/Cards.h"
#include "data/catalogue/Weapon.h"
#include "data/json/JSONHelper.h"
#include "data/json/Progression.h"
#include "economy/ShopManager.h"
#include "engine/localisation/Localisation.h"
#include "engine/text/Texts.h"
#include "foundation/Utils.h"
#include "network/web/Ajax.h"
#include "profile/LocalUser.h"
#include "profile/MedalSlot.h"
#include "progression/SavedNumber.h"
#include "social/clans/Clan.h"

namespace Ratings {

using engine::JsonNode;
using GameLogic::JSON::JSON_UserRatingAdvanced;

namespace {

// What a battle does to a total.
enum class Battle { Adds, Raises, LeavesIt };

// The pointer to a member lets one loop reach each total by its key, so a new total needs only a
// row in the table. What matters for battles alone: ReadStatistics takes over the server's number
// in every case.
struct Counter {
  std::string Key;  // on the web server and in saves
  std::int64_t BattleStatistics::* Total;
  Battle What = Battle::Adds;
};
// Rows marked Raises keep the larger number: a battle's 5 leaves a total of 8 alone, and a 9
// replaces it. Rows marked LeavesIt change only with the server's next answer.
const Counter COUNTERS[] = {
    {"k", &BattleStatistics::Kill},
    {"ka", &BattleStatistics::KillAssist, Battle::LeavesIt},
    {"d", &BattleStatistics::Death},
    {"s", &BattleStatistics::Suicide},
    {"hs", &BattleStatistics::HeadShot},
    {"ns", &BattleStatistics::NutsShot},
    {"dhs", &BattleStatistics::DeathHeadShot},
    {"dns", &BattleStatistics::DeathNutsShot},
    {"dom", &BattleStatistics::Domination},
    {"re", &BattleStatistics::Revenge},
    {"sh", &BattleStatistics::Shot},
    {"hi", &BattleStatistics::Hit},
    {"w", &BattleStatistics::Win},
    {"l", &BattleStatistics::Lose},
    {"pt", &BattleStatistics::PlayedTime},
    {"mdo", &BattleStatistics::MaxDomination, Battle::Raises},
    {"mre", &BattleStatistics::MaxRevenge, Battle::Raises},
    {"mki", &BattleStatistics::MaxKillsInOneBattle, Battle::LeavesIt},
    {"mpo", &BattleStatistics::BestScore, Battle::LeavesIt},
};

// Gives 0 without shots instead of dividing by zero; 30 hits in 120 shots give 25. The division is
// done in double, as a float can't hold large counts exactly.
float Percent(std::int64_t hits, std::int64_t shots) {
  return shots == 0 ? 0 : static_cast<float>(static_cast<double>(hits) / static_cast<double>(shots) * 100);
}

UserRatingWeapon MakeWeapon(int id) {
  UserRatingWeapon weapon;
  weapon.WeaponID = id;
  // The pointer is null when the shop's list doesn't have the weapon.
  weapon.Weapon = ShopManager::Find(ShopManager::Instance().Weapons(), id);
  return weapon;
}

}  // namespace

// ---- answers of the web server

void UserRatingAdvanced::Update(const JSON_UserRatingAdvanced& json, bool isLocalUser) {
  // Who it is stays known.
  UserRatingAdvanced empty;
  // Copies only the Player part into the fresh record. Whatever else the answer doesn't bring,
  // such as the weapons, is therefore back at its start and not left over from the last answer.
  static_cast<Player&>(empty) = *this;
  empty._trophies = 0;
  *this = std::move(empty);
  // The local player's own data comes from LocalUser. For others the answer's info is used, and
  // only if it holds exp too; otherwise the Player part stays as it was, but for the trophies.
  if (isLocalUser) {
    TakeLocalUser();
  } else if (json.info && json.info->exp) {
    _userID = json.info->u_id;
    _name = Ajax::DecodeUtf(json.info->un);
    _level = json.info->lvl;
    _trophies = json.info->trop;
    _exp = json.info->exp->cur;
    _minExp = json.info->exp->min;
    _maxExp = json.info->exp->max;
    if (json.pr) {
      _flagID = json.pr->fid;
      _cardID = json.pr->cid;
      _medalID1 = json.pr->mid1;
      _medalID2 = json.pr->mid2;
    }
  }
  if (json.cl) {
    _clanID = json.cl->cid;
    _clanName = Ajax::DecodeUtf(json.cl->n);
    _clanTag = Ajax::DecodeUtf(json.cl->t);
    _clanTagColor = json.cl->tc;
    _clanFounderID = json.cl->fid;
  }
  if (json.sA) {
    ReadWeapons(json.sA->wd);
    ReadStatistics(json.sA->ud);
  }
}

void UserRatingAdvanced::TakeLocalUser() {
  _userID = LocalUser::UserID();
  _name = LocalUser::Name();
  _level = LocalUser::Level();
  _trophies = LocalUser::Trophies();
  _exp = LocalUser::Exp();
  _minExp = LocalUser::MinExp();
  _maxExp = LocalUser::MaxExp();
  _flagID = LocalUser::FlagID();
  _cardID = LocalUser::CardID();
  const auto medal = [](MedalSlotNumber slot) {
    const std::shared_ptr<Medal> shown = LocalUser::MedalSlot()[slot];
    // An empty slot gives the id 0.
    return shown == nullptr ? 0 : shown->ItemID();
  };
  _medalID1 = medal(MedalSlotNumber::First);
  _medalID2 = medal(MedalSlotNumber::Second);
}

void UserRatingAdvanced::ReadWeapons(const std::string& json) {
  if (json.empty()) {
    return;
  }
  using Weapons = JSON_UserRatingAdvanced::Stats::WeaponsData;
  // The weapons come as a JSON text inside the answer. It is an array, which is wrapped so that it
  // can be read as an object with items.
  for (const Weapons::Weapon& record : JSONHelper::ReadAnswer<Weapons>(Vexil::Utils::WrapJsonArray(json)).items) {
    UserRatingWeapon weapon = MakeWeapon(record.wid);
    // Weapons that the shop's list doesn't have are left out.
    if (weapon.Weapon != nullptr) {
      weapon.Kill = record.k;
      weapon.Headshot = record.hs;
      weapon.NutsShot = record.ns;
      weapon.Shot = record.sh;
      weapon.Hit = record.hi;
      weapon.Accuracy = Percent(weapon.Hit, weapon.Shot);
      _weaponStat.push_back(std::move(weapon));
    }
  }
  SortWeapons();
  // Relies on the sorting just before: the first weapon is the one with the most kills. Battles
  // added later may change the order, but the favourite stays until the next answer.
  _favoriteWeaponID = _weaponStat.empty() ? std::nullopt : std::optional(_weaponStat.front().WeaponID);
}

// The pointer leads into the vector of weapons, so it must not be kept beyond the next Update or
// AddWeaponStat. Without a favourite, the empty optional equals no id and the result is null.
const UserRatingWeapon* UserRatingAdvanced::FavoriteWeapon() const {
  const auto found = std::ranges::find(_weaponStat, _favoriteWeaponID, &UserRatingWeapon::WeaponID);
  return found != _weaponStat.end() ? &*found : nullptr;
}

void UserRatingAdvanced::ReadStatistics(const std::string& json) {
  if (json.empty()) {
    return;
  }
  try {
    const JsonNode totals = JsonNode::Parse(json);
    for (const Counter& counter : COUNTERS) {
      const JsonNode total = totals[counter.Key];
      // A total that is missing or isn't a number becomes 0, and doesn't stop the others from
      // being read.
      this->*counter.Total = total.IsNumber() ? total.ToInt64() : 0;
    }
  } catch (const engine::Error& error) {
    engine::Log::Warning("The statistics of a player can't be read: " + error.Message());
  }
  Accuracy = Percent(Hit, Shot);
  // No deaths count as one: 12 kills without a death give 12.
  KD = static_cast<float>(Kill) / static_cast<float>(std::max<std::int64_t>(Death, 1));
}

// ---- battles

void UserRatingAdvanced::AddPlayerStat(const BattleCounts& data) {
  for (const Counter& counter : COUNTERS) {
    std::int64_t& total = this->*counter.Total;
    // A key that the battle didn't send gives 0, which changes neither a sum nor a maximum that is
    // already above it.
    const std::int64_t count = SavedNumber(data, counter.Key);
    if (counter.What == Battle::Adds) {
      total += count;
    } else if (counter.What == Battle::Raises) {
      total = std::max(total, count);
    }
  }
  // Trophies can be lost, but don't fall below 0.
  _trophies = std::max(_trophies + SavedNumber(data, "trop"), 0);
}

void UserRatingAdvanced::AddWeaponStat(const std::vector<engine::Value>& data) {
  for (const engine::Value& each : data) {
    // Skips an entry that isn't a dictionary or doesn't name its weapon; the others still count.
    if (!each.Is<BattleCounts>() || !each.Get<BattleCounts>().Has("wid")) {
      continue;
    }
    const BattleCounts& counts = each.Get<BattleCounts>();
    const int id = SavedNumber(counts, "wid");
    auto weapon = std::ranges::find(_weaponStat, id, &UserRatingWeapon::WeaponID);
    const bool isNew = weapon == _weaponStat.end();
    if (isNew) {
      // Inserting may move the vector's contents, so the old iterator is replaced by the one that
      // insert returns. It points to the new weapon at the end.
      weapon = _weaponStat.insert(weapon, MakeWeapon(id));
    }
    weapon->Kill += SavedNumber(counts, "k");
    weapon->Headshot += SavedNumber(counts, "hs");
    weapon->NutsShot += SavedNumber(counts, "ns");
    weapon->Shot += SavedNumber(counts, "sh");
    weapon->Hit += SavedNumber(counts, "hi");
    if (isNew) {
      weapon->Accuracy = Percent(weapon->Hit, weapon->Shot);
    }
  }
  // Sorted once after the loop, when all kills are added.
  SortWeapons();
}

void UserRatingAdvanced::SortWeapons() {
  // The most kills come first, and weapons with equal kills keep their order.
  std::ranges::stable_sort(_weaponStat, std::greater(), &UserRatingWeapon::Kill);
}

// ---- texts

std::string UserRatingAdvanced::ClanNameWithTag() const {
  return ClansLogic::Clan::FormClanNameWithTag(_clanTag, _clanName);
}

std::string UserRatingAdvanced::PlayedTimeString() const {
  // The time is in minutes. Up to 60 it is shown as minutes alone, so 60 stays 60 minutes; 125
  // becomes 2 hours and 5 minutes.
  const bool hasHours = PlayedTime > 60;
  const std::string text = engine::Localisation::Translate(hasHours ? "Gui/txtTimeHM" : "Gui/txtTimeM");
  return engine::ReplaceAll(engine::ReplaceAll(text, "{hours}", std::to_string(PlayedTime / 60)), "{minutes}",
                            std::to_string(hasHours ? PlayedTime % 60 : PlayedTime));
}

}  // namespace Ratings
