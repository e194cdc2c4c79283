#include "social/Clan.h"

namespace ClansLogic {

std::shared_ptr<ClanMember> ClanExtended::GetMember(int userID) const {
  const auto found = _members.find(userID);
  return found == _members.end() ? nullptr : found->second;
}

void ClanExtended::UpdateInfo(const ClanExtended& other) {
  if (other.ClanID() == ClanID()) {
    _info = other._info;
    _members = other._members;
  }
}

}  // namespace ClansLogic
