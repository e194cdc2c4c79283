#pragma once

#include "data/json/Chests.h"
#include "data/json/Upgrades.h"

namespace GameLogic::JSON {

struct JSON_AdditionalValues {
  struct JSON_Value {
    int t = 0;   // AdditionalValues::ValueType
    int it = 0;  // ImpactType
    int v = 0;   // amount
    int vt = 0;  // AdditionalValues::EstimateType
    FIELDS(t, it, v, vt)
  };
  std::vector<JSON_Value> items;
  FIELDS(items)
};

// What all catalogue items have.
struct JSON_BaseItem {
  std::string sn;
  std::string sname;  // wins over sn
  std::string val;    // a bare array of additional values, as text
  std::optional<JSON_ShopCost> sc;
  std::optional<JSON_ShopCost> psc;  // before
  std::int16_t d = 0;                // discount in percent
  bool p = false;                    // marked as a hit
  std::int16_t rar = 0;              // ItemRarityType
  std::int16_t ena = 0;              // ItemStateType
  std::uint32_t nlvl = 0;
  FIELDS(sn, sname, val, sc, psc, d, p, rar, ena, nlvl)
};

struct JSON_Weapon : JSON_BaseItem {
  int w_id = 0;
  std::int16_t wt = 0;  // WeaponType
  std::int16_t ws = 0;  // slot
  std::uint32_t ammo = 0;
  std::uint32_t ammo_tot = 0;
  float stRa = 0;  // fire rate
  float stDi = 0;  // range
  float stDa = 0;  // damage
  float stDe = 0;  // accuracy
  float stPo = 0;  // power
  float stRt = 0;  // reload speed
  float stSp = 0;  // movement speed
  std::int16_t ord = 0;
  std::int64_t eD = 0;
  int krit = 0;
  int bS1 = 0, bS2 = 0, bS3 = 0, bS4 = 0, bS5 = 0, bS6 = 0;  // parts that it comes with
  FIELDS_WITH(JSON_BaseItem, w_id, wt, ws, ammo, ammo_tot, stRa, stDi, stDa, stDe, stPo, stRt, stSp, ord, eD, krit, bS1,
              bS2, bS3, bS4, bS5, bS6)
};

struct JSON_WeaponPart : JSON_BaseItem {
  int id = 0;
  int wpt = 0;             // WeaponPart::Type
  float stRa = 0;          // fire rate, percent
  float stDi = 0;          // range
  float stDa = 0;          // damage, percent
  float stDe = 0;          // accuracy
  float stPo = 0;          // power
  float stOp = 0;          // zoom
  float stRt = 0;          // reload time, percent
  std::uint32_t stAm = 0;  // all ammunition, percent
  std::uint32_t stVi = 0;  // 1 = hidden from the radar
  int ord = 0;
  std::vector<std::string> wids;  // weapons that it fits
  float stDaM = 0;                // damage at a distance, percent
  float stDeR = 0;                // accuracy while moving, percent
  std::uint32_t stAmM = 0;        // more rounds
  float stPe = 0;                 // armour penetration
  float stDl = 0;                 // time to aim
  float stDaH = 0;                // head damage
  float stSp = 0;                 // movement speed
  FIELDS_WITH(JSON_BaseItem, id, wpt, stRa, stDi, stDa, stDe, stPo, stOp, stRt, stAm, stVi, ord, wids, stDaM, stDeR,
              stAmM, stPe, stDl, stDaH, stSp)
};

// The numbers in the last names are those of WeaponType.
struct JSON_Wear : JSON_BaseItem {
  int w_id = 0;
  std::int16_t wt = 0;  // JexWearType
  std::int16_t ord = 0;
  float stArm = 0;  // armour
  float stMSp = 0;  // movement speed
  float stPHe = 0;  // protection of the head
  float stAHe = 0;  // health
  float stAGr = 0;  // grenades
  float stPEx = 0;  // protection from explosions
  float stDHe = 0;  // head damage
  float stDGr = 0;  // grenade damage
  float stPen = 0;  // armour penetration
  float stPDa = 0;  // protection from damage
  float stD01 = 0, stD03 = 0, stD04 = 0, stD06 = 0, stD07 = 0, stD10 = 0, stD17 = 0;
  float stPD01 = 0, stPD03 = 0, stPD04 = 0, stPD06 = 0, stPD07 = 0, stPD10 = 0, stPD17 = 0;
  FIELDS_WITH(JSON_BaseItem, w_id, wt, ord, stArm, stMSp, stPHe, stAHe, stAGr, stPEx, stDHe, stDGr, stPen, stPDa, stD01,
              stD03, stD04, stD06, stD07, stD10, stD17, stPD01, stPD03, stPD04, stPD06, stPD07, stPD10, stPD17)
};

struct JSON_Grenade : JSON_BaseItem {
  int id = 0;
  int wt = 0;
  int ws = 0;  // GrenadeSlot::Slot
  std::uint32_t ammo = 0;
  std::int16_t stRa = 0;
  std::int16_t stDa = 0;
  std::int16_t stDi = 0;
  std::int16_t stDe = 0;
  int ord = 0;
  std::int64_t lt = 0;  // delay in milliseconds
  FIELDS_WITH(JSON_BaseItem, id, wt, ws, ammo, stRa, stDa, stDi, stDe, ord, lt)
};

struct JSON_Booster : JSON_BaseItem {
  int id = 0;
  int bt = 0;  // Booster::Type
  int bv = 0;
  int bti = 0;
  int bc = 0;  // cooldown in milliseconds
  int bs = 0;  // slot
  int ord = 0;
  FIELDS_WITH(JSON_BaseItem, id, bt, bv, bti, bc, bs, ord)
};

struct JSON_KillStreak : JSON_BaseItem {
  int i = 0;           // id
  std::int16_t t = 0;  // KillStreakType
  int c = 0;           // cost of one launch
  int cd = 0;          // cooldown
  int ord = 0;
  float stDi = 0;  // range
  float stDa = 0;  // damage
  float stSp = 0;  // mobility
  float stAm = 0;  // ammunition
  float stHe = 0;  // health
  float stAr = 0;  // armour
  float stSt = 0;  // strength
  float stDu = 0;  // seconds
  FIELDS_WITH(JSON_BaseItem, i, t, c, cd, ord, stDi, stDa, stSp, stAm, stHe, stAr, stSt, stDu)
};

struct JSON_Enhancer : JSON_BaseItem {
  int e_id = 0;
  int iC = 0;  // not 0 = for the clan
  int ord = 0;
  std::int64_t eD = 0;
  FIELDS_WITH(JSON_BaseItem, e_id, iC, ord, eD)
};

struct JSON_Blueprint {
  int i = 0;    // id
  int it = 0;   // JexItemType of what it makes
  int iid = 0;  // and which
  int cnt = 0;  // how many it takes
  int ord = 9999;
  int se = 0;  // experience for selling
  std::optional<JSON_ShopCost> sc;
  std::optional<JSON_ShopCost> csc;  // for making the item
  std::optional<JSON_ShopCost> ssc;  // paid for one that is sold
  FIELDS(i, it, iid, cnt, ord, se, sc, csc, ssc)
};

struct JSON_WeaponItems {
  std::vector<JSON_Weapon> items;
  FIELDS(items)
};
struct JSON_WeaponParts {
  std::vector<JSON_WeaponPart> weap;
  FIELDS(weap)
};
struct JSON_WearItems {
  std::vector<JSON_Wear> items;
  FIELDS(items)
};
struct JSON_EnhancerItems {
  std::vector<JSON_Enhancer> items;
  FIELDS(items)
};
struct JSON_BlueprintItems {
  std::vector<JSON_Blueprint> items;
  FIELDS(items)
};
struct JSON_Grenades {
  std::vector<JSON_Grenade> items;
  FIELDS(items)
};
struct JSON_BoosterItems {
  std::vector<JSON_Booster> items;
  FIELDS(items)
};

// Every item that the shop knows.
struct JSON_ShopItems : JSON_Response {
  std::optional<JSON_WeaponItems> weap;
  std::optional<JSON_WearItems> wear;
  std::optional<JSON_EnhancerItems> enh;
  std::optional<JSON_BlueprintItems> bp;
  std::optional<JSON_ChestItems> ch;
  std::optional<JSON_Grenades> gr;
  std::optional<JSON_BoosterItems> bo;
  std::optional<JSON_Upgrades> upg;
  std::optional<JSON_WeaponParts> part;
  std::optional<std::vector<JSON_KillStreak>> ks;
  FIELDS_WITH(JSON_Response, weap, wear, enh, bp, ch, gr, bo, upg, part, ks)
};

}  // namespace GameLogic::JSON
