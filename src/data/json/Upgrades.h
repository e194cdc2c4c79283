#pragma once

#include "data/json/Response.h"
#include "data/json/ShopCost.h"

namespace GameLogic::JSON {

// The chains along which weapons, wears and killstreaks are upgraded, level by level.
struct JSON_Upgrades {
  struct JSON_BaseUpgrade {
    int u_id = 0;  // chain
    int lvl = 0;   // rank in it
    int sid = 0;   // source item
    int rid = 0;   // reward item
    int nlvl = 0;  // player level needed
    bool ena = false;
    int bid = 0;  // blueprint that the level takes beside its price
    int bcn = 0;
    int tm = 0;  // minutes that it takes
    std::optional<JSON_ShopCost> sc;
    FIELDS(u_id, lvl, sid, rid, nlvl, ena, bid, bcn, tm, sc)
  };
  // CreateStub makes the level 0 of a chain, which leads to its first item.
  struct JSON_WeaponUpgrade : JSON_BaseUpgrade {
    int w_id = 0;   // source weapon
    int rw_id = 0;  // reward weapon
    FIELDS_WITH(JSON_BaseUpgrade, w_id, rw_id)
    static JSON_WeaponUpgrade CreateStub(int upgID, int nextShopItemID);
  };
  struct JSON_WearUpgrade : JSON_BaseUpgrade {
    int w_id = 0;
    int rw_id = 0;
    FIELDS_WITH(JSON_BaseUpgrade, w_id, rw_id)
    static JSON_WearUpgrade CreateStub(int upgID, int nextShopItemID);
  };
  struct JSON_KillStreakUpgrade : JSON_BaseUpgrade {
    FIELDS_WITH(JSON_BaseUpgrade)
    static JSON_KillStreakUpgrade CreateStub(int upgID, int nextShopItemID);
  };
  std::vector<JSON_WeaponUpgrade> weap;
  std::vector<JSON_WearUpgrade> wear;
  std::vector<JSON_KillStreakUpgrade> ks;
  FIELDS(weap, wear, ks)
};

struct JSON_ReduceUpgradeTime : JSON_Response {
  std::int64_t u_eD = 0;  // the new end
  FIELDS_WITH(JSON_Response, u_eD)
};

struct JSON_ForceFinishUpgrade : JSON_SendToGMRequest {
  int cst = 0;  // hard currency charged
  FIELDS_WITH(JSON_SendToGMRequest, cst)
};

}  // namespace GameLogic::JSON
