/*
 * Holds a player's row of the league table, and keeps the local player's row going between two
 * answers of the server. The constructor reads the server's row and, for the local player, puts
 * the values of LocalUser over it. AddFromDictionary then adds what battles bring, and
 * CalculatePlace estimates a place from the trophies. CalculateRatingDelta compares with the place
 * that Save stored, so it has to run before Save overwrites that.
 */
#include "progression/UserRating.h"

#include "data/json/JSONHelper.h"
#include "data/json/Progression.h"
#include "engine/math/Scalars.h"
#include "engine/settings/Settings.h"
#include "engine/text/Format.h"
#include "network/realtime/GMCodes.h"
#include "network/web/Ajax.h"
#include "profile/LocalUser.h"
#include "progression/League.h"
#include "progression/SavedNumber.h"
#include "social/clans/Clan.h"

using engine::Log;
using engine::Settings;

// The ratio arrives in thousandths: a kd of 1500 becomes 1.5.
UserRating::UserRating(const GameLogic::JSON::JSON_UserRating& json)
    : _level(json.l),
      _trophies(json.tr),
      _kd(static_cast<float>(json.kd) / 1000),
      _userID(json.i),
      _name(Ajax::DecodeUtf(json.n)),
      _clanID(json.cid),
      _clanTag(Ajax::DecodeUtf(json.ct)) {
  if (_userID == LocalUser::UserID()) {
    TakeLocalUser();
  }
}

void UserRating::TakeLocalUser() {
  const std::shared_ptr<ClansLogic::ClanExtended>& clan = LocalUser::Clan();
  _level = LocalUser::Level();
  _trophies = LocalUser::Trophies();
  _name = LocalUser::Name();
  _clanID = clan == nullptr ? 0 : clan->ClanID();
  _clanTag = clan == nullptr ? std::string() : clan->Tag();
}

std::string UserRating::FilteredUserNameWithClanTag() const {
  return _clanID == 0 || _clanTag.empty() ? _name : Format("[{0}] {1}", _clanTag, _name);
}

void CurrentUserLeagueRating::AddFromDictionary(const engine::Parameters& counts) {
  using enum Vexil::Network::Nexar::GM::TarskUserSaveKeys;
  for (const auto key : {uStatRating_ExpBef, uStatRating_Lvl, uStatRating_Exp, uStatRating_Kill, uStatRating_Death,
                         MainStat_Trop, uStatRatinh_PTime}) {
    if (const engine::Value* value = counts.Look(key)) {
      Log::Info(Format("uStatRating[TarskUserSaveKeys.{0}] = {1} type:{2}", key, *value, value->TypeName()));
    }
  }
  _level += SavedNumber(counts, uStatRating_Lvl);
  _exp += static_cast<std::uint32_t>(SavedNumber(counts, uStatRating_Exp));
  _kills += SavedNumber(counts, uStatRating_Kill);
  _deaths += SavedNumber(counts, uStatRating_Death);
  // A battle can also cost trophies. With 10 of them, a change of -25 leaves 0.
  _trophies = std::max(_trophies + SavedNumber(counts, MainStat_Trop), 0);
  _playedTime += SavedNumber(counts, uStatRatinh_PTime);
  // No deaths count as one, which avoids a division by zero: 7 kills without a death give 7.
  _kd = static_cast<float>(_kills) / static_cast<float>(std::max(_deaths, 1));
}

// Takes the players as spread evenly over the league's trophies. In a league from 1000 to 1400
// with 200 players, 1300 trophies are 0.75 of the way, which gives ceil(0.25 * 200) = place 50.
// More trophies than the league's maximum would give a negative number, so the result stops at 0.
int CurrentUserLeagueRating::CalculatePlace() const {
  const std::shared_ptr<::League> league = League();
  if (league == nullptr) {
    return 0;
  }
  const int span = league->MaxTrophies() - league->MinTrophies();
  if (span <= 0) {
    return Place();  // without an end there is nothing to compare with
  }
  const float passed = static_cast<float>(Trophies() - league->MinTrophies()) / static_cast<float>(span);
  return std::max(engine::CeilToInt((1 - passed) * static_cast<float>(league->TotalUsersCount())), 0);
}

namespace {

constexpr const char* PREFS_KEY = "LocalUserLeagueData";

struct PrefsData {
  int league = 0;  // 0 = none
  int place = 0;
  FIELDS(league, place)
};

}  // namespace

void CurrentUserLeagueRating::CalculateRatingDelta() {
  _delta.reset();
  const std::string stored = Settings::GetText(PREFS_KEY);
  if (stored.empty()) {
    return;
  }
  const auto last = JSONHelper::ReadAnswer<PrefsData>(stored);
  const std::shared_ptr<::League> league = League();
  if (league == nullptr || league->Index() == last.league) {
    // A smaller place is better, so climbing gives a positive number: from 40 to 25 is 15.
    _delta = last.place - Place();
  }
}

void CurrentUserLeagueRating::Save() const {
  const std::shared_ptr<::League> league = League();
  Settings::SetText(PREFS_KEY, engine::Json::Write(PrefsData{league == nullptr ? 0 : league->Index(), Place()}));
}
