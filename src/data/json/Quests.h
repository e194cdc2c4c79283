#pragma once

#include "data/json/Response.h"

namespace GameLogic::JSON {

// The three daily quests.
struct JSON_Quests {
  int c1 = 0, c2 = 0, c3 = 0;     // templates
  int cs1 = 0, cs2 = 0, cs3 = 0;  // progress
  std::uint32_t nT = 0;           // when a new one comes
  std::uint32_t eT = 0;           // when all are renewed
  FIELDS(c1, c2, c3, cs1, cs2, cs3, nT, eT)
  std::string ToText() const;
};

struct JSON_CompleteQuestResponse : JSON_Response {
  std::uint32_t nT = 0;
  int rT = 0;  // Quests::QuestRewardType
  int rV = 0;
  FIELDS_WITH(JSON_Response, nT, rT, rV)
  std::string ToText() const;
};

struct JSON_ChangeQuestResponse : JSON_Response {
  int id = 0;
  FIELDS_WITH(JSON_Response, id)
  std::string ToText() const;
};

}  // namespace GameLogic::JSON
