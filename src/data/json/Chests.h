#pragma once

#include "data/json/Response.h"
#include "data/json/ShopCost.h"

namespace GameLogic::JSON {

struct JSON_ChestItems {
  struct JSON_Chest {
    int i = 0;       // id
    int t = 0;       // Chests::ChestType
    int oM = 0;      // minutes until it opens
    int ena = 0;     // 1 = enabled
    int d = 0;       // discount in percent
    bool p = false;  // marked as a hit
    std::optional<JSON_ShopCost> sc;
    std::optional<JSON_ShopCost> psc;
    int iS = 0;  // 1 = sold in the shop
    FIELDS(i, t, oM, ena, d, p, sc, psc, iS)
  };
  std::vector<JSON_Chest> items;
  FIELDS(items)
};

// What a chest dropped.
struct JSON_ChestResult : JSON_GMRequestResponse {
  struct JSON_Item {
    int t = 0;  // Chests::ChestResult::DropType
    int i = 0;  // which item
    int v = 0;  // count or amount
    int num = 0;
    FIELDS(t, i, v, num)
  };
  std::vector<JSON_Item> items;
  std::string gmreq;
  FIELDS_WITH(JSON_GMRequestResponse, items, gmreq)
};
struct JSON_ChestBoughtResult : JSON_ChestResult {
  std::optional<JSON_LocalUserShop> sh;
  FIELDS_WITH(JSON_ChestResult, sh)
};
struct JSON_ChestVideoOpeningResult : JSON_ChestResult {
  std::uint32_t opTime = 0;  // when the next one can be opened
  FIELDS_WITH(JSON_ChestResult, opTime)
};
struct JSON_ChestUnlockResult : JSON_Response {
  std::uint32_t opTime = 0;
  FIELDS_WITH(JSON_Response, opTime)
};
struct JSON_ChestForceUnlockResult : JSON_Response {
  std::uint32_t c = 0;  // hard currency charged; the server spells the key with a Cyrillic letter
  FIELDS_WITH(JSON_Response, FIELD_AS(c, "с"))
};

// The drops that a chest's information shows, from a localisation term.
struct JSON_ChestPossibleDrop {
  struct DropItem {
    int t = 0;      // FakeChestDrop
    int i = 0;      // which item
    int r = 0;      // ItemRarityType
    std::string c;  // count, as it is shown
    FIELDS(t, i, r, c)
  };
  std::vector<DropItem> items;
  FIELDS(items)
};

}  // namespace GameLogic::JSON
