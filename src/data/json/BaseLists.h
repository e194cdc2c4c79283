#pragma once

#include "data/json/Catalogue.h"

namespace GameLogic::JSON {

struct JSON_AchievementBase {
  int id = 0;
  std::string i;  // code, a 64-bit number
  int v = 0;      // to reach
  int r = 0;      // reward
  int ul = 0;     // player level needed
  int rT = 0;     // Achievement::RewardType
  bool ena = false;
  std::string sname;
  FIELDS(id, i, v, r, ul, rT, ena, sname)
};
struct JSON_AbilityBase {
  std::uint32_t i = 0;  // id
  std::int16_t l = 0;   // level
  std::string v;        // what the level adds, as text
  std::int16_t ord = 0;
  std::int16_t nlvl = 0;
  std::int16_t ena = 0;  // 1 = enabled
  std::optional<JSON_ShopCost> sc;
  FIELDS(i, l, v, ord, nlvl, ena, sc)
};
struct JSON_QuestBase {
  std::int16_t i = 0;  // id
  std::string c;       // code, a 64-bit number
  std::int16_t v = 0;  // to reach
  int rT = 0;          // Quests::QuestRewardType
  int rV = 0;
  FIELDS(i, c, v, rT, rV)
};
struct JSON_MapBase {
  int i = 0;      // id
  std::string n;  // also the scene
  int m = 0;      // bits of GameModeType
  std::string p;  // player counts, as "4,6,8,10"
  int dp = 0;     // the one offered first
  bool ena = false;
  int nlvl = 0;
  FIELDS(i, n, m, p, dp, ena, nlvl)
};
struct JSON_Flag {
  int i = 0;  // id
  bool ena = false;
  int ord = 0;
  std::string c;  // language code
  FIELDS(i, ena, ord, c)
};
struct JSON_Card : JSON_BaseItem {
  int i = 0;  // id
  int ord = 0;
  FIELDS_WITH(JSON_BaseItem, i, ord)
};
struct JSON_Medal : JSON_BaseItem {
  int i = 0;  // id
  int ord = 0;
  FIELDS_WITH(JSON_BaseItem, i, ord)
};

struct JSON_NewLvlEventRewardsData {
  struct JSON_RewardData {
    int it = 0;  // GameEvents::NewLevelEventRewards::RewardItemType
    int v = 0;   // amount
    int id = 0;
    FIELDS(it, v, id)
  };
  std::vector<JSON_RewardData> items;
  FIELDS(items)
};
struct JSON_NewLvlReward {
  int l = 0;                                               // level
  std::string i;                                           // a bare array of rewards, as text
  std::optional<JSON_NewLvlEventRewardsData> rewardsData;  // read from it
  FIELDS(l, i, rewardsData)
};

struct JSON_SeasonItem {
  int i = 0;  // id
  int ind = 0;
  int indT = 0;
  int v = 0;   // the reward: an amount, or which item
  int vT = 0;  // Seasons::SeasonData::RewardItem::RewardItemType
  int cV = 0;  // season points needed
  int vC = 0;  // count
  int vO = 0;  // credits for who has the thing already
  FIELDS(i, ind, indT, v, vT, cV, vC, vO)
};
struct JSON_SeasonData {
  int i = 0;  // 1 = the daily bonus
  int gid = 0;
  std::string sD = "0000-00-00 00:00:00";
  std::string eD = "0000-00-00 00:00:00";
  bool ena = false;
  std::optional<JSON_ShopCost> sc;
  std::optional<std::vector<JSON_SeasonItem>> il;
  FIELDS(i, gid, sD, eD, ena, sc, il)
};

// One setting of Configuration.
struct JSON_FrontConfig {
  int i = 0;      // which
  std::string v;  // value
  FIELDS(i, v)
};

// The lowest and highest trophies of each league; v6 is the first one.
struct JSON_LeaguesSpan {
  std::vector<int> v1, v2, v3, v4, v5, v6;
  FIELDS(v1, v2, v3, v4, v5, v6)
};

// The lists that are no shop items.
struct JSON_ShopBase : JSON_Response {
  std::optional<std::vector<JSON_AchievementBase>> ach;
  std::optional<std::vector<JSON_AbilityBase>> abil;
  std::optional<std::vector<JSON_QuestBase>> dquest;
  std::optional<std::vector<JSON_MapBase>> maps;
  std::optional<std::vector<JSON_Flag>> fl;
  std::optional<std::vector<JSON_Card>> cd;
  std::optional<std::vector<JSON_Medal>> md;
  std::optional<std::vector<JSON_NewLvlReward>> nlvlr;
  std::optional<std::vector<JSON_SeasonData>> sea;
  std::optional<std::vector<JSON_FrontConfig>> cnf;
  std::optional<JSON_LeaguesSpan> ls;
  FIELDS_WITH(JSON_Response, ach, abil, dquest, maps, fl, cd, md, nlvlr, sea, cnf, ls)
};

struct JSON_BaseDataAchievement {
  int i = 0;       // id or code
  int v = 0;       // progress
  bool c = false;  // completed
  bool r = false;  // rewarded
  FIELDS(i, v, c, r)
};
struct JSON_BaseDataAbility {
  int i = 0;  // id
  int l = 0;  // level
  FIELDS(i, l)
};
// The player's part of these lists.
struct JSON_BaseData : JSON_Response {
  std::string bpa;  // bank packs bought, as "3,17"
  std::optional<std::vector<JSON_BaseDataAchievement>> uach;
  std::optional<std::vector<JSON_BaseDataAbility>> abi;
  FIELDS_WITH(JSON_Response, bpa, uach, abi)
};

}  // namespace GameLogic::JSON
