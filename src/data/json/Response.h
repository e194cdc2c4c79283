#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "data/ErrorInfo.h"
#include "engine/reflect/Fields.h"

// The answers of the web server, as engine::Json reads them: a member's name is its key. A text that is missing reads
// as empty; a list or record is optional where its reader tells missing from empty. Times are seconds of the web
// server's clock.
namespace GameLogic::JSON {

// What every answer has.
struct JSON_Response {
  bool result = false;
  std::string page;  // for log lines
  int code = 0;
  FIELDS(result, page, code)

  ErrorInfo::CODE GetErrorInfo() const { return static_cast<ErrorInfo::CODE>(code); }
  std::string ToText() const;
};

// A change of the player's data: the signed request goes on to the game-logic server as it is.
struct JSON_SendToGMRequest : JSON_Response {
  std::string gmreq;
  FIELDS_WITH(JSON_Response, gmreq)
};

struct JSON_GMRequestResponse : JSON_Response {
  std::string req;
  FIELDS_WITH(JSON_Response, req)
  std::string ToText() const;
};

// Money to add to the balances.
struct JSON_Mon {
  int vcur = 0;
  int rcur = 0;
  int pcur = 0;
  FIELDS(vcur, rcur, pcur)
};
struct JSON_DataResponse {
  std::optional<JSON_Mon> mon;
  FIELDS(mon)
};

struct JSON_LocalUserShop {
  std::vector<int> ch;
  FIELDS(ch)
};

}  // namespace GameLogic::JSON
