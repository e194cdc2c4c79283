/*
 * Fills a clan from its JSON summary, finds and counts members, and copies over a newer state of
 * the same clan.
 */
#include "social/ClanExtended.h"

#include <algorithm>

#include "data/json/Clans.h"

namespace ClansLogic {

// Values are matched by position, so their order must follow Clan's.
ClanExtended::ClanExtended(const GameLogic::JSON::JSON_Clan& json)
    : Clan{json.cid,  json.fid, json.fn,   json.l,     static_cast<ClansLogic::ClanAccessType>(json.a),
           json.alvl, json.atr, json.mcnt, json.macnt, json.tr,
           json.n,    json.d,   json.t,    json.tc} {}

std::shared_ptr<ClanMember> ClanExtended::GetMember(int userID) const {
  const auto found = Members.find(userID);
  return found == Members.end() ? nullptr : found->second;
}

int ClanExtended::GetOnlineMembersCount() const {
  return static_cast<int>(std::ranges::count_if(Members, [](const auto& member) { return member.second->IsOnline; }));
}

void ClanExtended::UpdateInfo(const ClanExtended& other) {
  if (other.ClanID == ClanID) {
    // Assigns the Clan part only; the running duration of this item stays.
    Clan::operator=(other);
    Members = other.Members;
  }
}

}  // namespace ClansLogic
