#pragma once

#include "data/json/Response.h"

namespace GameLogic::JSON {

// One realtime server. Also travels between players as a short text, when a squad goes into a battle.
struct JSON_SrvItem {
  int i = 0;       // id
  int t = 0;       // ServerNetworkType
  std::string h;   // host, IPv4
  std::string h6;  // and IPv6
  int tcp = 0;
  int udp = 0;
  FIELDS(i, t, h, h6, tcp, udp)
};

// The log-in.
struct JSON_Auth : JSON_Response {
  std::uint32_t user_id = 0;
  std::string key;  // of the session
  std::string v;    // the client's version that the server asks for
  int error = 0;
  std::optional<std::string> reguid;
  std::optional<std::string> regtoken;
  bool ig = false;  // a guest
  std::uint32_t st = 0;
  bool ipv6 = false;
  std::vector<JSON_SrvItem> srvs;
  FIELDS_WITH(JSON_Response, user_id, key, v, error, reguid, regtoken, ig, st, ipv6, srvs)
};

// The registration of the player whom a platform account belongs to.
struct JSON_ConnectioRegData {
  std::string reguid;
  std::string regtoken;
  FIELDS(reguid, regtoken)
  std::string ToText() const;
};

struct JSON_Uinfo {
  std::uint32_t u_id = 0;
  std::string un;
  int lvl = 0;
  int vcur = 0;
  int rcur = 0;
  bool isP = false;
  int pE = 0;
  std::int16_t dN = 0;
  int dT = 0;
  FIELDS(u_id, un, lvl, vcur, rcur, isP, pE, dN, dT)
  std::string ToText() const;
};

struct JSON_ConnectSocial : JSON_Response {
  std::optional<JSON_ConnectioRegData> reg;
  std::optional<JSON_Uinfo> uinfo;
  FIELDS_WITH(JSON_Response, reg, uinfo)
  std::string ToText() const;
};

}  // namespace GameLogic::JSON
