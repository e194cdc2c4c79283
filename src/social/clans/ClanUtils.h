#pragma once

#include <string>
#include <vector>

#include "data/ErrorInfo.h"
#include "social/clans/Clan.h"

namespace ClansLogic {

// The outcome of every check and action. The names end the terms that explain them.
NAMED_ENUM(ClanRequestState, OK, NotEnoughMoney, NotEnoughUserLevel, NotEnoughUserTropies, InvalidName,
           InvalidNameLength, NameAlreadyExists, InvalidTag, InvalidTagLength, TagAlredyExists, InvalidDesc,
           InvalidDescLength, WrongClanAccessType, ClanIsClosed, ClanIsFull, UserIsNotFounder,
           UserHaveAlreadyCreatedOneClan, UserIsInClanNow, UnknownError)

// The rules of clans, as the client checks them before it asks the server.
class ClanUtils {
 public:
  // Of the player's clan; empty without one.
  static std::string LocalUserTag();

  // ---- ranks; None when there is no such step
  static MemberAccessLevel GetNextAccessLevel(MemberAccessLevel rank);
  static MemberAccessLevel GetPrevAccessLevel(MemberAccessLevel rank);

  // ---- rights; who is no member has none
  static bool CanMemberHandleRequests(const MemberPtr& member);
  static bool CanMemberChangeClanNameOrTag(const MemberPtr& member);
  static bool CanMemberChangeClanAccessRules(const MemberPtr& member);
  static bool CanLocalUserRemoveMember(const MemberPtr& memberToRemove);
  static bool CanLocalUserChangeMemberAccessLevel(const MemberPtr& memberToChange, MemberAccessLevel newAccessLvl);
  static bool CanLocalUserChangeClanAccessLevel();

  // ---- entering
  static ClanRequestState CanLocalUserJoinAsFounder(const std::shared_ptr<Clan>& clan);
  static ClanRequestState CanLocalUserEnterTheClan(const std::shared_ptr<Clan>& clan);
  // And in this way.
  static ClanRequestState CanLocalUserEnterTheClan(const std::shared_ptr<Clan>& clan, ClanAccessType accessType);

  // ---- texts
  static ClanRequestState IsValidName(const std::string& name);
  static ClanRequestState IsValidTag(const std::string& tag);
  static ClanRequestState IsValidDesc(const std::string& desc);
  // The runs of characters that no name may hold.
  static std::vector<std::string> GetNotValidCharacters(const std::string& name);

  static ClanRequestState ConvertErrorCodeToClanRequestState(ErrorInfo::CODE code);
  static std::string RequestStateToLocTerm(ClanRequestState state);
  static std::string AccessTypeToSpriteName(ClanAccessType type);
  static std::string AccessTypeToLocTerm(ClanAccessType type);
};

}  // namespace ClansLogic
