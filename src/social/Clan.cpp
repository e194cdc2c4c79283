/*
 * Builds the player's clan from a JSON answer and looks up or counts its members, which are kept
 * in a map by user ID.
 */
#include "social/Clan.h"

#include <algorithm>

#include "engine/text/Format.h"

namespace ClansLogic {

std::string Clan::FormClanNameWithTag(const std::string& clanTag, const std::string& clanName) {
  return clanTag.empty() ? clanName : Format("[{0}] {1}", clanTag, clanName);
}

ClanExtended::ClanExtended(const GameLogic::JSON::JSON_ClanExtended& json)
    : Clan(json.i.value_or(GameLogic::JSON::JSON_Clan())) {
  for (const GameLogic::JSON::JSON_ClanMember& member : json.m) {
    // Of two records with the same user ID the later one stays.
    _members[member.uid] = std::make_shared<ClanMember>(member);
  }
}

int ClanExtended::GetOnlineMembersCount() const {
  return static_cast<int>(
      std::count_if(_members.begin(), _members.end(), [](const auto& member) { return member.second->IsOnline(); }));
}

std::shared_ptr<ClanMember> ClanExtended::GetMember(int userID) const {
  const auto found = _members.find(userID);
  return found == _members.end() ? nullptr : found->second;
}

void ClanExtended::UpdateInfo(const ClanExtended& other) {
  if (other.ClanID() == ClanID()) {
    // Replaces the map whole: members handed out earlier are no longer the clan's own objects.
    _info = other._info;
    _members = other._members;
  }
}

}  // namespace ClansLogic
