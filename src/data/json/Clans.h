#pragma once

#include "data/json/Response.h"

namespace GameLogic::JSON {

struct JSON_Clan {
  int cid = 0;
  int l = 0;      // level
  int fid = 0;    // founder
  int a = 0;      // ClansLogic::ClanAccessType
  int alvl = 0;   // level needed to enter
  int atr = 0;    // trophies needed to enter
  int mcnt = 0;   // members
  int macnt = 0;  // at most
  int tr = 0;
  std::string n;   // name
  std::string t;   // tag
  std::string tc;  // and its colour
  std::string d;   // description
  std::string fn;  // founder's name
  FIELDS(cid, l, fid, a, alvl, atr, mcnt, macnt, tr, n, t, tc, d, fn)
};

// A clan action: the signed request goes on to the clan server.
struct JSON_ClanResponse : JSON_Response {
  std::string req;
  FIELDS_WITH(JSON_Response, req)
};
struct JSON_ClansList : JSON_ClanResponse {
  std::optional<std::vector<JSON_Clan>> d;  // the clans
  FIELDS_WITH(JSON_ClanResponse, d)
};
// The game itself doesn't use it.
struct JSON_ClansListByPage : JSON_ClansList {
  int pg = 0;
  int dtot = 0;
  FIELDS_WITH(JSON_ClansList, pg, dtot)
};
struct JSON_CreationClanResponse : JSON_ClanResponse {
  int id = 0;
  FIELDS_WITH(JSON_ClanResponse, id)
};
struct JSON_ClanBlueprintRequestResponse : JSON_ClanResponse {
  int id = 0;
  FIELDS_WITH(JSON_ClanResponse, id)
};

struct JSON_ClanMember {
  int uid = 0;
  int mlvl = 0;   // ClansLogic::MemberAccessLevel
  std::string n;  // name
  int utr = 0;
  int ul = 0;
  FIELDS(uid, mlvl, n, utr, ul)
};
struct JSON_ClanRequest {
  int uid = 0;
  int iuid = 0;        // who invited or handles it
  std::int64_t d = 0;  // when it was made
  std::string n;       // name
  int tr = 0;
  int l = 0;  // player level
  FIELDS(uid, iuid, d, n, tr, l)
};
struct JSON_BlueprintRequests {
  int i = 0;  // id
  int uid = 0;
  int bid = 0;
  int c = 0;           // collected
  int mc = 0;          // asked for
  std::int64_t d = 0;  // when it was made
  int uc = 0;          // given by the local player
  FIELDS(i, uid, bid, c, mc, d, uc)
};
struct JSON_UserInfo {
  int u = 0;           // invitations used
  int m = 0;           // allowed
  std::int64_t t = 0;  // when blueprints may be asked for again
  FIELDS(u, m, t)
};
struct JSON_ClanExtended {
  std::vector<JSON_ClanMember> m;  // members
  std::optional<JSON_Clan> i;      // the clan itself
  std::vector<JSON_ClanRequest> inv;
  std::vector<JSON_BlueprintRequests> br;
  std::optional<JSON_UserInfo> ui;
  FIELDS(m, i, inv, br, ui)
};

struct JSON_Friend {
  int i = 0;      // user id
  std::string n;  // name
  int l = 0;      // level
  int t = 0;      // trophies
  FIELDS(i, n, l, t)
};
struct JSON_FindUsers : JSON_Response {
  std::optional<std::vector<JSON_Friend>> names;
  FIELDS_WITH(JSON_Response, names)
};

namespace Squad {

// The signature that a squad's owner shows to the battle server.
struct JSON_SquadMake : JSON_Response {
  std::string req;
  FIELDS_WITH(JSON_Response, req)
};
// The game itself doesn't use it.
struct JSON_SquadMakeCustomBattle : JSON_Response {
  std::string req;
  FIELDS_WITH(JSON_Response, req)
};

}  // namespace Squad

}  // namespace GameLogic::JSON
