/*
 * Turns the web server's answer about the player into the static state of LocalUser. Init, Reload
 * and a lite refresh all go through ParseRefreshResponse, which hands each part of the answer to a
 * step of Loader; Init and Reload then add kits and profile, and Init alone the clan. Optional
 * parts that are absent mostly leave what was known before. The user's seasons are matched with
 * the season data of SeasonsManager, and the pairs that make a season pass are rebuilt whenever a
 * season list or a bought pass arrives.
 */
#include <algorithm>

#include "data/json/Clans.h"
#include "data/json/JSONHelper.h"
#include "data/json/Progression.h"
#include "engine/text/Format.h"
#include "engine/text/Texts.h"
#include "foundation/ExceptionAnalytic.h"
#include "foundation/UnixTime.h"
#include "network/web/Ajax.h"
#include "network/web/WebUrls.h"
#include "platform/ads/ADSSetting.h"
#include "platform/analytics/Analytic.h"
#include "profile/DurationManager.h"
#include "profile/LocalUser.h"
#include "profile/MedalSlot.h"
#include "profile/PlayerReload.h"
#include "profile/ProfileChoice.h"
#include "profile/UserKitsController.h"
#include "progression/DailyQuestsManager.h"
#include "progression/GameEventsManager.h"
#include "progression/GroupedSeasonPass.h"
#include "progression/SeasonsManager.h"
#include "progression/UserSeason.h"
#include "social/clans/Clan.h"

// What the web server tells of the player.

using engine::InvalidOperation;
using engine::Log;
using GameLogic::JSON::JSON_Clan;
using GameLogic::JSON::JSON_LocalUserTotalInfo;
using Seasons::GroupedSeasonPass;
using Seasons::SeasonData;
using Seasons::SeasonsManager;
using Seasons::UserSeason;
using Seasons::UserSeasonPass;

// Nested in LocalUser so that the steps can write its private fields directly and skip the
// setters' events where loading has to be silent.
struct LocalUser::Loader {
  using Total = JSON_LocalUserTotalInfo;

  // Reads info.exp without a check; ParseRefreshResponse has made sure that it is there.
  static void ParseBaseUserData(const Total::JSON_BaseInfo& info) {
    // A zero ID is only reported; loading goes on with it.
    if (info.u_id == 0) {
      ExceptionAnalytic::Instance().AddException("[LocalUser.ParseBaseUserData(...)] info.u_id is null!");
    }
    _userID = info.u_id;
    _name = Ajax::DecodeUtf(info.un);
    SetLevel(info.lvl);
    SetExp(info.exp->cur);
    _minExp = info.exp->min;
    _maxExp = info.exp->max;
    _vCur = info.vcur;
    _rCur = info.rcur;
    _pvpCur = info.pcur;
    SetTrophies(info.trop);
    _freeChangeName = info.fcn;
    // pE is the end of the premium time on the same clock as now, in seconds. With pE = 1000 and
    // now = 990 the rent runs for 11 seconds. An end that has passed leaves the premium data
    // untouched.
    if (const std::int64_t now = UnixTime::CurrentPHPTime(); info.pE > now) {
      _premiumData->UpdateRentDuration(Duration(static_cast<float>(info.pE - now + 1)));
      DurationManager::Instance().Add(_premiumData);
    }
    // Comes after _userID is set, since it takes no ID as an argument.
    Vexil::Analytic::Analytic::UpdateUserID();
  }

  static void ParseEvents(const std::vector<Total::JSON_Event>& events) {
    for (const Total::JSON_Event& event : events) {
      // Events of other types are passed over.
      if (static_cast<GameEventType>(event.et) == GameEventType::NewLevel) {
        GameEventsManager::Instance().AddToList(std::make_shared<GameNewLvlEvent>(event));
      }
    }
  }

  static void ParseQuests(const std::optional<GameLogic::JSON::JSON_Quests>& quests) {
    if (quests) {
      Quests::DailyQuestsManager::Instance().InitTodayQuests(*quests);
    } else {
      ExceptionAnalytic::Instance().AddException(
          "[LocalUserLoadManager.ParseQuests(JSON_LocalUserTotalInfo.JSON_Contracts)] dcont is null");
    }
  }

  static void ParseConfigData(const std::optional<Total::JSON_Config>& config) {
    if (!config) {
      ExceptionAnalytic::Instance().AddException(
          "[LocalUserLoadManager.ParseConfigData(JSON_LocalUserTotalInfo.JSON_Contracts)] conf is null");
      // The rights from an earlier answer stay in force.
      return;
    }
    // A config without mdr gives no rights at all, in contrast to a missing config.
    const Total::JSON_Config::JSON_Mdr rights = config->mdr.value_or(Total::JSON_Config::JSON_Mdr());
    const bool isAdmin = rights.a == 1;
    // The values stand in the order of Permission's fields. An admin gets every right: a = 1 with
    // k = 0 still sets Kick, while a = 0 with p = 1 sets Password alone.
    _permission = {isAdmin, isAdmin || rights.p == 1, isAdmin || rights.k == 1, isAdmin || rights.g == 1,
                   isAdmin || rights.t == 1};
  }

  // Both are new totals, not amounts to add, and no event is raised.
  static void ParseUserData(int seasonPoints, int bCur) {
    _seasonPoints = seasonPoints;
    _bCur = bCur;
    Log::Info(Format("_seasonPoints: {0} _bCur:{1}", _seasonPoints, _bCur));
  }

  // One that is known is brought up to date: windows and requests hold it.
  static bool AddSeason(const std::shared_ptr<UserSeason>& season) {
    // The season needs its data from SeasonsManager first. When that fails nothing is stored, and
    // an entry already known under this ID stays as it was.
    if (!season->InitSeasonData(SeasonsManager::Instance().Get(season->ID()))) {
      return false;
    }
    const auto known = std::ranges::find(_seasons, season->ID(), &UserSeason::ID);
    if (known == _seasons.end()) {
      _seasons.push_back(season);
    } else {
      (*known)->UpdateFrom(*season);
    }
    return true;
  }

  // Drops, updates and adds in one pass over the list. If passes 7 and 9 are known and the answer
  // has 9 and 12, then 7 goes, 9 is updated in its old object and 12 is appended. A season that
  // AddSeason refuses is skipped without stopping the rest.
  static void ParseUserSeasons(const std::vector<Total::JSON_UserSeason>& seasons) {
    // A pass ends with its season; the daily reward goes on.
    std::erase_if(_seasons, [&seasons](const std::shared_ptr<UserSeason>& known) {
      return known->ID() != SeasonsManager::DAILY_REWARD_SEASON_ID &&
             std::ranges::find(seasons, known->ID(), &Total::JSON_UserSeason::sid) == seasons.end();
    });
    for (const Total::JSON_UserSeason& season : seasons) {
      if (season.sid == SeasonsManager::DAILY_REWARD_SEASON_ID) {
        AddSeason(std::make_shared<Seasons::DailyBonusUserSeason>(season));
      } else {
        AddSeason(std::make_shared<UserSeasonPass>(season));
      }
    }
    // Has to come last, because the groups are built from the entries of _seasons.
    GroupSeasonsPassesByGroupID();
  }

  // Without pr the flag, card and medals stay as they are.
  static void ParseProfile(const Total& json) {
    if (json.pr) {
      Flag().Load(json.pr->fid);
      Card().Load(json.pr->cid);
      MedalSlot().Init(json.pr->mid1, json.pr->mid2);
    }
  }

  static void ParseClan(const std::optional<Total::JSON_ClanInfo>& info) {
    // A missing clan part and a clan ID of 0 both mean that the player has no clan.
    if (!info || info->cid == 0) {
      return RemoveClan(true);
    }
    // Only these five fields are known here. For the clan that the player is already in, SetClan
    // adds them to the fuller data instead of replacing it.
    JSON_Clan clan;
    clan.cid = info->cid;
    clan.n = info->n;
    clan.t = info->t;
    clan.tc = info->tc;
    clan.fid = info->fid;
    SetClan(std::make_shared<ClansLogic::ClanExtended>(clan), false);
  }
};

// A refused answer throws before anything is changed, so the message shows the user ID from before
// this answer. The kits are built after the base data: if their constructor throws, _kits keeps
// its old value, but balances, name and seasons are already the new ones.
void LocalUser::Init(std::string_view jsonDataStr) {
  const auto json = JSONHelper::ReadAnswer<JSON_LocalUserTotalInfo>(jsonDataStr);
  if (!json.result) {
    throw InvalidOperation(
        Format("[LocalUser.Init(...)] jsonData.result is false! UserID={0}, jsonData.page={1}, jsonData.code={2}",
               _userID, json.page, json.code));
  }
  ParseRefreshResponse(json);
  _kits = std::make_shared<UserKitsController>(json);
  Loader::ParseProfile(json);
  Loader::ParseClan(json.cl);
}

// Updates the kits in place, so pointers got from KitsCtrl() stay current; before the first Init
// there are none to update. The clan isn't touched. The events come last, when kits and profile
// are new too. Level and trophies are not among them, as their setters already ran while parsing.
void LocalUser::Reload(const JSON_LocalUserTotalInfo& json) {
  ParseRefreshResponse(json);
  if (_kits != nullptr) {
    _kits->Reload(json);
  }
  Loader::ParseProfile(json);
  // Loading is silent, but these are on the screen.
  for (const engine::Event<>* changed :
       {&OnVCurAmountChangedEvent, &OnRCurAmountChangedEvent, &OnPVPCurAmountChangedEvent, &OnBCurAmountChangedEvent,
        &OnSeasonPointsAmountChangedEvent, &OnExpChangedEvent, &OnNameChangedEvent,
        &Quests::DailyQuestsManager::Instance().OnTodayQuestDataUpdatedEvent}) {
    (*changed)();
  }
}

void LocalUser::ParseRefreshResponse(const JSON_LocalUserTotalInfo& json) {
  // Checked before the first write, so an incomplete answer leaves the player's state whole.
  if (!json.info || !json.info->exp) {
    throw InvalidOperation(Format("[LocalUser.ParseRefreshResponse(...)] info is incomplete! UserID={0}", _userID));
  }
  Loader::ParseBaseUserData(*json.info);
  if (json.evs) {
    Loader::ParseEvents(*json.evs);
  }
  // Quests and config are passed on even when absent, because their steps report that themselves.
  Loader::ParseQuests(json.dcon);
  Loader::ParseConfigData(json.conf);
  // Season points and blueprint currency can come in two places; d wins over info when both are
  // there.
  if (json.d) {
    Loader::ParseUserData(json.d->scur, json.d->bcur);
  } else {
    Loader::ParseUserData(json.info->scur, json.info->bcur);
  }
  if (json.ads) {
    Vexil::ADS::ADSSetting::UpdatePlayerSetting(*json.ads);
  }
  // No list at all keeps the known seasons, whereas an empty list removes all but the daily
  // reward.
  if (json.sea) {
    Loader::ParseUserSeasons(*json.sea);
    SeasonsManager::Instance().RenewWhenOver();
  }
}

// Works in two steps: the reward of the past day is dealt with first, and the user info is asked
// for only when that reports Settled. A refusal leads to PlayerReload instead.
void LocalUser::RequestRefreshLite() {
  using Quests::DailyQuestsManager;
  using enum DailyQuestsManager::PastDay;
  DailyQuestsManager::Instance().TakeRewardOfPastDay([](DailyQuestsManager::PastDay day) {
    if (day == Refused) {
      PlayerReload::Load();
    } else if (day == Settled) {
      Ajax::RequestAlone(WebUrls::USER_INFO_URL(), [](const std::string& text) {
        // A refused answer is dropped and the old state stays.
        if (const auto json = JSONHelper::ReadAnswer<JSON_LocalUserTotalInfo>(text); json.result) {
          ParseRefreshResponse(json);
        }
      });
    }  // else the menu asks for the new day's
  });
}

// ---- seasons

void LocalUser::UpdateSeasonsPointAfterSeasonActivation(const GameLogic::JSON::JSON_ActivateSeasonData& json) {
  // An answer without d sets both balances to 0.
  Loader::ParseUserData(json.d ? json.d->scur : 0, json.d ? json.d->bcur : 0);
}

// When the pass is already known, its data go into the existing entry and the given object isn't
// kept. A pass that can't be set up changes neither the list nor the groups.
void LocalUser::ProcessBoughtUserSeasonPass(const std::shared_ptr<UserSeasonPass>& pass) {
  if (!Loader::AddSeason(pass)) {
    Log::Error(
        Format("ERROR! [LocalUser.ProcessBoughtUserSeasonPass] Can`t init user season data! UserID={0}", _userID));
    return;
  }
  Log::Info(Format("[LocalUser.ProcessBoughtUserSeasonPass] {0}", *pass));
  GroupSeasonsPassesByGroupID();
}

// The first follows the order of SeasonsManager's list, not the time of purchase.
std::shared_ptr<GroupedSeasonPass> LocalUser::CurrentSeasonPass() {
  return _groupedSeasonPasses.empty() ? nullptr : _groupedSeasonPasses.front();
}

namespace {

using Group = std::vector<std::shared_ptr<SeasonData>>;

// In the order of their first seasons.
std::vector<Group> GroupsOfSeasons() {
  std::vector<Group> groups;
  for (const std::shared_ptr<SeasonData>& season : SeasonsManager::Instance().Seasons()) {
    // Group IDs below 1 mean no group. Disabled seasons are left out as well, so a pair with one
    // disabled season counts as a group of one and is reported later.
    if (season->GroupID() < 1 || !season->IsEnabled()) {
      continue;
    }
    // A group is created with its first season, so front() always exists. Seasons with the group
    // IDs 2, 0, 5, 2 give two groups: the first and fourth season, then the third.
    const auto known = std::ranges::find_if(
        groups, [&season](const Group& group) { return group.front()->GroupID() == season->GroupID(); });
    if (known == groups.end()) {
      groups.push_back({season});
    } else {
      known->push_back(season);
    }
  }
  return groups;
}

// For the log: seasons 12 and 13 give "12;13".
std::string IDsOf(const Group& group) {
  std::vector<std::string> ids;
  for (const std::shared_ptr<SeasonData>& season : group) {
    ids.push_back(std::to_string(season->ID()));
  }
  return engine::Join(ids, ";");
}

// Null both when the player has no such season and when the entry isn't a pass.
std::shared_ptr<UserSeasonPass> PassOf(const SeasonData& season) {
  const auto& seasons = LocalUser::Seasons();
  const auto found = std::ranges::find(seasons, season.ID(), &UserSeason::ID);
  return found == seasons.end() ? nullptr : std::dynamic_pointer_cast<UserSeasonPass>(*found);
}

}  // namespace

// Builds new objects each time, so a GroupedSeasonPass taken earlier is no longer the one in the
// list. Groups that don't have exactly two seasons are logged and left out; the others still go
// through.
void LocalUser::GroupSeasonsPassesByGroupID() {
  _groupedSeasonPasses.clear();
  for (const Group& group : GroupsOfSeasons()) {
    if (group.size() == 1) {
      Log::Error(
          Format("[LocalUser.GroupSeasonsPassesByGroupID] You can't group only one season! Two seasons must be in "
                 "group! SeasonsIDs={0}",
                 IDsOf(group)));
    } else if (group.size() > 2) {
      Log::Error(
          Format("[LocalUser.GroupSeasonsPassesByGroupID] You can't group more then two seasons! GroupID={0}, "
                 "SeasonsIDs={1}",
                 group.front()->GroupID(), IDsOf(group)));
    } else {
      const auto pass = std::make_shared<GroupedSeasonPass>(group[0], group[1]);
      // The player's passes, either of which may be null, are set only after the season data
      // proved valid, and in the same order as the seasons. A pair that fails either step isn't
      // listed.
      if (pass->ValidateSeasonsData() && pass->SetUserPasses(PassOf(*group[0]), PassOf(*group[1]))) {
        _groupedSeasonPasses.push_back(pass);
      }
    }
  }
}
