#pragma once

#include <string>

#include "engine/reflect/Enum.h"

namespace ClansLogic {

// Who may enter. Any is the search's filter.
NAMED_ENUM(ClanAccessType, Any = -1, Disable, ByInvite, Open)
NAMED_ENUM(MemberAccessLevel, None, Visitor, User, Moder, Admin, Owner)

// What everybody can see of a clan.
struct Clan {
  int ClanID = 0;
  int FounderID = 0;
  std::string FounderName;
  int ClanLevel = 0;
  ClansLogic::ClanAccessType ClanAccessType = ClansLogic::ClanAccessType::Disable;
  int MinUserLevelToEnterClan = 0;
  int MinUserTropiesToEnterClan = 0;
  int MembersCount = 0;
  int MaxMembersCount = 0;
  int ClanTropiesCount = 0;
  std::string Name;
  std::string Desc;
  std::string Tag;
  std::string TagColor;
};

}  // namespace ClansLogic
