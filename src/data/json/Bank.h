#pragma once

#include "data/json/Response.h"
#include "data/json/ShopCost.h"

namespace GameLogic::JSON {

struct JSON_BankItemPackageItems {
  struct JSON_Item {
    int it = 0;  // BankPackageItemType
    int id = 0;
    int v = 0;  // count or amount
    int eD = 0;
    FIELDS(it, id, v, eD)
  };
  std::vector<JSON_Item> items;
  FIELDS(items)
};

// A set of items.
struct JSON_BankItemPackageBase {
  std::int16_t i = 0;   // id
  std::int16_t t = 0;   // Bank::BankSetPack::PackType
  std::int16_t l = 0;   // offered from this level
  std::int16_t lM = 0;  // to this one
  std::string sD;       // dates
  std::string eD;
  std::string il;      // a bare array of items, as text
  std::int16_t d = 0;  // discount in percent
  std::int16_t ord = 0;
  std::string sn;
  int p = 0;       // PopularityType
  std::string tr;  // JSON text: the levels that trigger it
  std::optional<JSON_ShopCost> sc;
  std::optional<JSON_ShopCost> psc;
  int sT = 0;  // Bank::BankSetPack::ShowType
  FIELDS(i, t, l, lM, sD, eD, il, d, ord, sn, p, tr, sc, psc, sT)
};

// A pack of money.
struct JSON_BankVCurPackageBase {
  std::int16_t i = 0;                 // id
  std::int16_t l = 0;                 // the last player level that it is open for
  std::int16_t d = 0;                 // discount in percent
  int p = 0;                          // PopularityType
  std::optional<JSON_ShopCost> sc;    // costs
  std::optional<JSON_ShopCost> rsc;   // gives
  std::optional<JSON_ShopCost> psc;   // cost before
  std::optional<JSON_ShopCost> prsc;  // gave before
  FIELDS(i, l, d, p, sc, rsc, psc, prsc)
};

struct JSON_BankPremium {
  int i = 0;       // id
  bool e = false;  // enabled
  int o = 0;       // order
  int d = 0;       // discount in percent
  int p = 0;       // PopularityType
  std::optional<JSON_ShopCost> sc;
  std::optional<JSON_ShopCost> psc;
  FIELDS(i, e, o, d, p, sc, psc)
};

// Something that is paid in the platform's store.
struct JSON_BankIAP {
  // What it gives, as JSON text in the record.
  struct JSON_Data {
    int id = 0;  // blueprint, set pack, season or weapon
    int v = 0;   // amount of a currency
    int pv = 0;  // amount before
    FIELDS(id, v, pv)
  };
  std::string sn;      // the store's name of it
  int t = 0;           // Bank::IAPItemType, in the low 8 bits
  std::int16_t o = 0;  // order
  int d = 0;           // discount in percent
  int rD = 0;
  int p = 0;  // PopularityType
  bool ena = false;
  std::string da;
  FIELDS(sn, t, o, d, rD, p, ena, da)
};

struct JSON_BankItems : JSON_Response {
  std::vector<JSON_BankIAP> iap;
  std::vector<JSON_BankItemPackageBase> bpack;
  std::vector<JSON_BankVCurPackageBase> bmon;
  std::vector<JSON_BankPremium> prem;
  FIELDS_WITH(JSON_Response, iap, bpack, bmon, prem)
};

struct JSON_BankSetPack : JSON_SendToGMRequest {
  std::optional<JSON_DataResponse> d;  // money that it gives
  FIELDS_WITH(JSON_SendToGMRequest, d)
};
struct JSON_PurchasePremiumResult : JSON_GMRequestResponse {
  int dur = 0;  // seconds
  FIELDS_WITH(JSON_GMRequestResponse, dur)
};

}  // namespace GameLogic::JSON
