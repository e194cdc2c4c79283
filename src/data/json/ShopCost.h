#pragma once

#include <cstdint>

#include "engine/reflect/Fields.h"

namespace GameLogic::JSON {

// A price: for 1, 7 and 30 days and for good (P), in soft currency (v), hard currency (r), keys (p), season points (s)
// and blueprint currency (b).
struct JSON_ShopCost {
  std::uint32_t sc_id = 0;
  std::uint32_t t1v = 0, t1r = 0, t1p = 0, t1s = 0, t1b = 0;
  std::uint32_t t7v = 0, t7r = 0, t7p = 0, t7s = 0, t7b = 0;
  std::uint32_t t30v = 0, t30r = 0, t30p = 0, t30s = 0, t30b = 0;
  std::uint32_t tPv = 0, tPr = 0, tPp = 0, tPs = 0, tPb = 0;
  FIELDS(sc_id, t1v, t1r, t1p, t1s, t1b, t7v, t7r, t7p, t7s, t7b, t30v, t30r, t30p, t30s, t30b, tPv, tPr, tPp, tPs, tPb)
};

}  // namespace GameLogic::JSON
