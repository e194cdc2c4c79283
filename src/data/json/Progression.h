#pragma once

#include <string_view>

#include "data/json/UserInfo.h"

namespace GameLogic::JSON {

struct JSON_AchievementReward : JSON_SendToGMRequest {
  std::optional<JSON_LocalUserShop> sh;
  FIELDS_WITH(JSON_SendToGMRequest, sh)
};

struct JSON_ActivateSeasonData : JSON_SendToGMRequest {
  std::optional<JSON_LocalUserTotalInfo::JSON_BaseInfo> d;  // the balances afterwards
  FIELDS_WITH(JSON_SendToGMRequest, d)
};

struct JSON_GameEvent {
  int i = 0;   // id
  int et = 0;  // GameEventType
  int uid = 0;
  FIELDS(i, et, uid)
  std::string ToText() const;
};
struct JSON_GameDailyBonusEvent : JSON_GameEvent {
  struct EventData {
    int vcur = 0;
    int rcur = 0;
    int d = 0;  // means nothing to the client
    FIELDS(vcur, rcur, d)
    std::string ToText() const;
  };
  std::optional<EventData> d;  // the bonus
  FIELDS_WITH(JSON_GameEvent, d)
  std::string ToText() const;
};
struct JSON_GameNewLvlEvent : JSON_GameEvent {
  struct EventData {
    int lvl = 0;
    FIELDS(lvl)
    std::string ToText() const;
  };
  std::optional<EventData> d;  // the level reached
  FIELDS_WITH(JSON_GameEvent, d)

  JSON_GameNewLvlEvent() = default;
  // From an event's own text, whose numbers may be texts, and whose data is one.
  explicit JSON_GameNewLvlEvent(std::string_view json);
  std::string ToText() const;
};
// The game itself doesn't use it.
struct JSON_GameEventsList {
  std::vector<JSON_GameEvent> evs;
  FIELDS(evs)
};
// The game itself doesn't use it.
struct JSON_GameDailyBonusesList {
  std::optional<std::vector<JSON_GameDailyBonusEvent>> dR;
  FIELDS(dR)
  std::string ToText() const;
};

struct JSON_UserRating {
  int i = 0;      // user id
  std::string n;  // name
  int l = 0;      // level
  int kd = 0;     // kills to deaths, times 1000
  int tr = 0;
  int cid = 0;
  std::string ct;
  FIELDS(i, n, l, kd, tr, cid, ct)
};
// l6 and c6 belong to the first league, l1 and c1 to the sixth.
struct JSON_Leagues : JSON_Response {
  std::vector<JSON_UserRating> l1, l2, l3, l4, l5, l6;
  int c1 = 0, c2 = 0, c3 = 0, c4 = 0, c5 = 0, c6 = 0;  // all players of the league
  std::optional<JSON_UserRating> u;                    // the local player
  FIELDS_WITH(JSON_Response, l1, l2, l3, l4, l5, l6, c1, c2, c3, c4, c5, c6, u)
};

struct JSON_DailyBestUser {
  int i = 0;  // user id
  std::string un;
  std::string ctag;
  int e = 0;  // experience
  int k = 0;  // kills
  int d = 0;  // dominations
  int h = 0;  // head shots
  int a = 0;  // assists
  int cid = 0;
  FIELDS(i, un, ctag, e, k, d, h, a, cid)
};
struct JSON_DailyBestUsers : JSON_Response {
  std::optional<std::vector<JSON_DailyBestUser>> yb;
  FIELDS_WITH(JSON_Response, yb)
};

// A player's statistics.
struct JSON_UserRatingAdvanced : JSON_Response {
  struct Stats {
    struct WeaponsData {
      struct Weapon {
        int wid = 0;
        int wt = 0;
        std::string sn;
        int k = 0;   // kills
        int hs = 0;  // head shots
        int ns = 0;  // groin shots
        int sh = 0;  // shots
        int hi = 0;  // hits
        FIELDS(wid, wt, sn, k, hs, ns, sh, hi)
      };
      std::vector<Weapon> items;
      FIELDS(items)
    };
    std::string wd;  // a bare array of weapons, as text
    std::string ud;  // what Ratings::BattleStatistics counts, as text
    FIELDS(wd, ud)
  };
  struct Clan {
    int cid = 0;
    std::string n;   // name
    std::string t;   // tag
    std::string tc;  // and its colour
    int fid = 0;
    FIELDS(cid, n, t, tc, fid)
  };
  std::optional<JSON_LocalUserTotalInfo::JSON_BaseCommonInfo> info;
  std::optional<JSON_LocalUserTotalInfo::JSON_Profile> pr;
  std::optional<Stats> sA;
  std::optional<Clan> cl;
  FIELDS_WITH(JSON_Response, info, pr, sA, cl)
};

}  // namespace GameLogic::JSON
