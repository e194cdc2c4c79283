#pragma once

#include "data/json/Quests.h"

namespace GameLogic::JSON {

// The logged-in player.
struct JSON_LocalUserTotalInfo : JSON_Response {
  // What everybody may see of a player.
  struct JSON_BaseCommonInfo {
    struct ExpInfo {
      int cur = 0;
      int min = 0;
      int max = 0;
      FIELDS(cur, min, max)
    };
    int u_id = 0;
    std::string un;
    std::int16_t lvl = 0;
    int trop = 0;
    std::optional<ExpInfo> exp;
    FIELDS(u_id, un, lvl, trop, exp)
  };
  struct JSON_BaseInfo : JSON_BaseCommonInfo {
    int vcur = 0;
    int rcur = 0;
    int pcur = 0;
    int scur = 0;
    int bcur = 0;
    std::int64_t pE = 0;  // end of the premium
    int fcn = 0;          // free changes of the name
    FIELDS_WITH(JSON_BaseCommonInfo, vcur, rcur, pcur, scur, bcur, pE, fcn)
  };
  struct JSON_UserData {
    int scur = 0;
    int bcur = 0;
    FIELDS(scur, bcur)
  };

  // Item ids by kit (sid) and slot.
  struct JSON_UserKits {
    struct JSON_Weapon {
      int sid = 0;
      int s1 = 0, s2 = 0, s3 = 0, s4 = 0, s5 = 0, s6 = 0, s7 = 0;
      FIELDS(sid, s1, s2, s3, s4, s5, s6, s7)
    };
    struct JSON_Wear {
      int sid = 0;
      int ha = 0, he = 0, ma = 0, gl = 0, sh = 0, pa = 0, bo = 0, ba = 0, ot = 0;
      FIELDS(sid, ha, he, ma, gl, sh, pa, bo, ba, ot)
    };
    struct JSON_Grenade {
      int sid = 0;
      int s1 = 0, s2 = 0, s3 = 0;
      FIELDS(sid, s1, s2, s3)
    };
    struct JSON_Booster {
      int sid = 0;
      int s1 = 0, s2 = 0;
      FIELDS(sid, s1, s2)
    };
    struct JSON_KillStreak {
      int sid = 0;
      int s1 = 0, s2 = 0, s3 = 0;
      FIELDS(sid, s1, s2, s3)
    };
    std::optional<std::vector<JSON_Weapon>> we;
    std::optional<std::vector<JSON_Wear>> wr;
    std::optional<std::vector<JSON_Grenade>> gr;
    std::optional<std::vector<JSON_Booster>> bo;
    std::optional<std::vector<JSON_KillStreak>> ks;
    FIELDS(we, wr, gr, bo, ks)
  };

  struct JSON_ClanInfo {
    int cid = 0;     // 0 = no clan
    std::string n;   // name
    std::string t;   // tag
    std::string tc;  // and its colour
    int fid = 0;
    FIELDS(cid, n, t, tc, fid)
  };
  struct JSON_Profile {
    int cid = 0;  // card
    int fid = 0;  // flag
    int mid1 = 0;
    int mid2 = 0;
    FIELDS(cid, fid, mid1, mid2)
  };
  // Something that the client must confirm.
  struct JSON_Event {
    int i = 0;  // id
    int uid = 0;
    int et = 0;     // GameEventType
    std::string d;  // a JSON text of its own
    FIELDS(i, uid, et, d)
  };
  struct JSON_GameEventNewLvlAdditionalData {
    int lvl = 0;
    FIELDS(lvl)
  };
  // Rights; granted when exactly 1.
  struct JSON_Config {
    struct JSON_Mdr {
      int a = 0;  // administrator, who has all others too
      int p = 0;  // password
      int k = 0;  // kick
      int g = 0;  // guest
      int t = 0;  // tester
      FIELDS(a, p, k, g, t)
    };
    std::optional<JSON_Mdr> mdr;
    FIELDS(mdr)
  };
  // How many adverts the player has seen in this period, by service and by placement (Vexil::ADS::ADSType).
  struct JSON_UserAds {
    std::int64_t t = 0;       // end of the period
    int u = 0, g = 0, h = 0;  // of Orvel, Google and Huawei
    int t1 = 0, t2 = 0, t3 = 0, t4 = 0, t5 = 0, t6 = 0, t7 = 0, t8 = 0, t9 = 0, t10 = 0;
    FIELDS(t, u, g, h, t1, t2, t3, t4, t5, t6, t7, t8, t9, t10)
  };
  struct JSON_UserSeason {
    int sid = 0;
    int st = 0;     // state of the step
    int s = 0;      // step
    std::string d;  // of the daily bonuses: from when the next one can be taken
    FIELDS(sid, st, s, d)
    std::string ToText() const;
  };

  std::optional<JSON_BaseInfo> info;
  std::optional<JSON_UserKits> ukit;
  std::optional<JSON_ClanInfo> cl;
  std::optional<JSON_LocalUserShop> sh;
  std::optional<JSON_UserData> d;  // replaces the two amounts of info
  std::optional<JSON_Profile> pr;
  std::optional<JSON_Quests> dcon;
  std::optional<std::vector<JSON_Event>> evs;
  std::optional<JSON_Config> conf;
  std::optional<JSON_UserAds> ads;
  std::optional<std::vector<JSON_UserSeason>> sea;
  FIELDS_WITH(JSON_Response, info, ukit, cl, sh, d, pr, dcon, evs, conf, ads, sea)
};

}  // namespace GameLogic::JSON
