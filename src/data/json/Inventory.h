#pragma once

#include "data/json/Response.h"

namespace GameLogic::JSON {

struct JSON_InventoryBlueprint {
  int id = 0;
  int cnt = 0;
  FIELDS(id, cnt)
};
struct JSON_InventoryItemWithDuration {
  int id = 0;
  std::int64_t eD = 0;  // end of the rent; 0 = owned for good
  FIELDS(id, eD)
};
struct JSON_InventoryEnhancer : JSON_InventoryItemWithDuration {
  FIELDS_WITH(JSON_InventoryItemWithDuration)
};
struct JSON_InventoryWeapon : JSON_InventoryItemWithDuration {
  int u_id = 0;                                                // not 0 = owned for good
  int s1 = 0, s2 = 0, s3 = 0, s4 = 0, s5 = 0, s6 = 0, s7 = 0;  // weapon parts by slot
  FIELDS_WITH(JSON_InventoryItemWithDuration, u_id, s1, s2, s3, s4, s5, s6, s7)
};
struct JSON_InventoryChest {
  int id = 0;
  std::uint32_t opTime = 0;  // end of the unlock
  std::uint32_t cT = 0;      // Chests::ChestType
  std::uint32_t cnt = 0;
  FIELDS(id, opTime, cT, cnt)
};
struct JSON_InventoryWear {
  int id = 0;
  int u_id = 0;
  FIELDS(id, u_id)
};
struct JSON_InventoryGrenade {
  std::int16_t id = 0;
  std::int16_t cnt = 0;
  FIELDS(id, cnt)
};
struct JSON_InventoryWeaponPart {
  int id = 0;
  FIELDS(id)
};
struct JSON_InventoryBooster {
  std::int16_t id = 0;
  std::int16_t cnt = 0;
  FIELDS(id, cnt)
};
struct JSON_InventoryKillStreak {
  int id = 0;
  int u_id = 0;           // not 0 = an upgrade of it is running
  std::int64_t u_eD = 0;  // until then
  FIELDS(id, u_id, u_eD)
};
struct JSON_InventoryVisitCards {
  int id = 0;
  FIELDS(id)
};
struct JSON_InventoryMedals {
  int id = 0;
  FIELDS(id)
};

struct JSON_InventoryData {
  std::vector<JSON_InventoryBlueprint> bp;
  std::vector<JSON_InventoryEnhancer> en;
  std::vector<JSON_InventoryChest> ch;
  std::vector<JSON_InventoryWear> wr;
  std::vector<JSON_InventoryWeapon> we;
  std::vector<JSON_InventoryGrenade> gr;
  std::vector<JSON_InventoryWeaponPart> wep;
  std::vector<JSON_InventoryBooster> bo;
  std::vector<JSON_InventoryKillStreak> ks;
  std::vector<JSON_InventoryVisitCards> cd;
  std::vector<JSON_InventoryMedals> md;
  std::string items;
  FIELDS(bp, en, ch, wr, we, gr, wep, bo, ks, cd, md, items)
};

// Everything that the player owns.
struct JSON_Inventory : JSON_Response {
  std::optional<JSON_InventoryData> data;
  std::uint32_t st = 0;  // the web server's clock; 0 = not told
  FIELDS_WITH(JSON_Response, data, st)
};

struct JSON_UserMedals : JSON_Response {
  std::optional<std::vector<int>> d;  // achievements
  FIELDS_WITH(JSON_Response, d)
};

// The game itself doesn't use it.
struct JSON_WeaponSlot {
  int id1 = 0, id2 = 0, id3 = 0, id4 = 0, id5 = 0, id6 = 0, id7 = 0;
  FIELDS(id1, id2, id3, id4, id5, id6, id7)
};
// The game itself doesn't use it.
struct JSON_WearSlot {
  int hat = 0, head = 0, mask = 0, gloves = 0, shirt = 0, pants = 0, boots = 0, backpack = 0, other = 0;
  FIELDS(hat, head, mask, gloves, shirt, pants, boots, backpack, other)
};

}  // namespace GameLogic::JSON
