/*
 * Answers from the player's profile and the configuration whether a clan action is allowed, and
 * turns ranks, error codes and access types into values for the screens. Rights compare ranks by
 * their order in the enum, with a missing member counted as None. Entry checks run one after
 * another and return the first obstacle as a ClanRequestState. Nothing here changes the profile or
 * the clan.
 */
#include "social/clans/ClanUtils.h"

#include "data/config/Configuration.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/text/Regex.h"
#include "engine/text/Unicode.h"
#include "profile/LocalUser.h"
#include "social/clans/ClansAjaxManager.h"

namespace ClansLogic {

using engine::Log;
using Rank = MemberAccessLevel;
using Limits = ClansAjaxManager;
using enum ClanRequestState;

namespace {

// A missing member becomes None, so the comparisons below need no null check; they rely on None
// lying below User.
Rank RankOf(const MemberPtr& member) {
  return member != nullptr ? member->MemberAccessLevel() : Rank::None;
}

// Acts as RankOf, but logs a null under the caller's name, which it gets from __func__.
Rank RankOfGiven(const MemberPtr& member, const char* method) {
  if (member == nullptr) {
    Log::Error(Format("[ClanUtils.{0}(ClanMember)] Argument is null. m=", method));
  }
  return RankOf(member);
}

bool HasLength(const std::string& text, std::size_t least, std::size_t most) {
  // Both bounds are inclusive. size() would count bytes, and a Cyrillic letter takes two of them
  // in UTF-8.
  const std::size_t length = engine::Length16(text);
  return length >= least && length <= most;
}

}  // namespace

std::string ClanUtils::LocalUserTag() {
  return LocalUser::Clan() != nullptr ? LocalUser::Clan()->Tag() : "";
}

// ---- ranks and rights

Rank ClanUtils::GetNextAccessLevel(Rank rank) {
  // Relies on consecutive rank values with Owner the highest, so a step past Owner gives None and
  // not a value outside the enum.
  return rank < Rank::Owner ? static_cast<Rank>(static_cast<int>(rank) + 1) : Rank::None;
}

Rank ClanUtils::GetPrevAccessLevel(Rank rank) {
  return rank > Rank::User ? static_cast<Rank>(static_cast<int>(rank) - 1) : Rank::None;
}

bool ClanUtils::CanMemberHandleRequests(const MemberPtr& member) {
  return RankOf(member) > Rank::User;
}

bool ClanUtils::CanMemberChangeClanNameOrTag(const MemberPtr& member) {
  return RankOfGiven(member, __func__) > Rank::Moder;
}

bool ClanUtils::CanMemberChangeClanAccessRules(const MemberPtr& member) {
  return RankOfGiven(member, __func__) == Rank::Owner;
}

bool ClanUtils::CanLocalUserRemoveMember(const MemberPtr& memberToRemove) {
  const Rank own = RankOf(LocalUser::ClanMember());
  // The rank must be strictly higher than the target's, so nobody removes an equal or himself. A
  // Moder removes nobody, not even a User.
  return memberToRemove != nullptr && RankOf(memberToRemove) < own && own > Rank::Moder;
}

bool ClanUtils::CanLocalUserChangeMemberAccessLevel(const MemberPtr& memberToChange, Rank newAccessLvl) {
  const Rank own = RankOf(LocalUser::ClanMember());
  // The target may be an equal here, but the new rank must lie below the player's own, so even an
  // Owner can't make another Owner this way.
  return memberToChange != nullptr && own >= Rank::Admin && own >= RankOf(memberToChange) && newAccessLvl < own;
}

bool ClanUtils::CanLocalUserChangeClanAccessLevel() {
  return RankOf(LocalUser::ClanMember()) == Rank::Owner;
}

// ---- entering

ClanRequestState ClanUtils::CanLocalUserJoinAsFounder(const std::shared_ptr<Clan>& clan) {
  if (clan == nullptr) {
    return UnknownError;
  }
  if (clan->FounderID() != LocalUser::UserID()) {
    return UserIsNotFounder;
  }
  // Neither level, trophies nor a closed clan stops a founder, only a full one.
  return clan->IsFull() ? ClanIsFull : OK;
}

ClanRequestState ClanUtils::CanLocalUserEnterTheClan(const std::shared_ptr<Clan>& clan) {
  if (clan == nullptr) {
    return UnknownError;
  }
  if (LocalUser::Clan() != nullptr) {
    return UserIsInClanNow;
  }
  // A founder passes before access, room, level and trophies are looked at; the room for him is
  // checked in CanLocalUserJoinAsFounder.
  if (clan->FounderID() == LocalUser::UserID()) {
    return OK;
  }
  if (clan->ClanAccessType() == ClanAccessType::Disable) {
    return ClanIsClosed;
  }
  if (clan->IsFull()) {
    return ClanIsFull;
  }
  // The stricter minimum counts: with 5 for the game and 8 for the clan, level 7 is refused and
  // level 8 passes.
  if (LocalUser::Level() < std::max(Configuration::MinLevelToEnterClan(), clan->MinUserLevelToEnterClan())) {
    return NotEnoughUserLevel;
  }
  return LocalUser::Trophies() < clan->MinUserTropiesToEnterClan() ? NotEnoughUserTropies : OK;
}

ClanRequestState ClanUtils::CanLocalUserEnterTheClan(const std::shared_ptr<Clan>& clan, ClanAccessType accessType) {
  const ClanRequestState state = CanLocalUserEnterTheClan(clan);
  // OK also proves that clan isn't null, so the order of this condition matters.
  return state == OK && clan->ClanAccessType() != accessType ? WrongClanAccessType : state;
}

// ---- texts

ClanRequestState ClanUtils::IsValidName(const std::string& name) {
  if (!HasLength(name, Limits::MIN_CLAN_NAME_LENGTH, Limits::MAX_CLAN_NAME_LENGTH)) {
    return InvalidNameLength;
  }
  return GetNotValidCharacters(name).empty() ? OK : InvalidName;
}

ClanRequestState ClanUtils::IsValidTag(const std::string& tag) {
  if (!HasLength(tag, Limits::MIN_CLAN_TAG_LENGTH, Limits::MAX_CLAN_TAG_LENGTH)) {
    return InvalidTagLength;
  }
  // The shared pattern lets spaces through for names, so a tag needs its own check for them.
  return GetNotValidCharacters(tag).empty() && tag.find(' ') == std::string::npos ? OK : InvalidTag;
}

ClanRequestState ClanUtils::IsValidDesc(const std::string& desc) {
  return HasLength(desc, Limits::MIN_CLAN_DESC_LENGTH, Limits::MAX_CLAN_DESC_LENGTH) ? OK : InvalidDescLength;
}

std::vector<std::string> ClanUtils::GetNotValidCharacters(const std::string& name) {
  // The plus gathers neighbouring forbidden characters into one run: "ab$$c#" gives "$$" and "#".
  static const engine::Regex FORBIDDEN(R"([^a-zA-Zа-яА-Я0-9’\-_ ]+)");
  std::vector<std::string> runs;
  for (const engine::Regex::Match& match : FORBIDDEN.FindAll(name)) {
    runs.push_back(match.Text());
  }
  return runs;
}

// ---- for the screens

ClanRequestState ClanUtils::ConvertErrorCodeToClanRequestState(ErrorInfo::CODE code) {
  using enum ErrorInfo::CODE;
  // A code without a row is logged and becomes UnknownError. StateOf in ClansAjaxManager handles
  // the two codes for a changed way of entry before it calls this.
  static const std::map<ErrorInfo::CODE, ClanRequestState> STATES = {
      {NONE, ClanRequestState::OK},
      {CLAN_NAME, InvalidName},
      {CLAN_NAME_LENGTH, InvalidNameLength},
      {CLAN_NAME_ALREADY_EXIST, NameAlreadyExists},
      {CLAN_TAG, InvalidTag},
      {CLAN_TAG_LENGTH, InvalidTagLength},
      {CLAN_TAG_ALREADY_EXIST, TagAlredyExists},
      {CLAN_USER_LVL_IS_TOO_LOW, NotEnoughUserLevel},
      {CLAN_ALREADY_IN_CLAN, UserIsInClanNow},
      {CLAN_MEMBER_MAX_COUNT, ClanIsFull},
      {CLAN_ACCESS_DISABLE, ClanIsClosed},
      {CLAN_USER_TROPHY_LESS, NotEnoughUserTropies},
      {CLAN_ALREADY_CREATE_CLAN, UserHaveAlreadyCreatedOneClan}};
  if (!STATES.contains(code)) {
    Log::Error(Format("Could not parse error {0}", code));
    return UnknownError;
  }
  return STATES.at(code);
}

std::string ClanUtils::RequestStateToLocTerm(ClanRequestState state) {
  // The state's name becomes part of the term, so renaming a value loses its text.
  return Format("Clans/requestState_{0}", state);
}

std::string ClanUtils::AccessTypeToSpriteName(ClanAccessType type) {
  switch (type) {
    case ClanAccessType::Disable:
      return "ClanType3";
    case ClanAccessType::ByInvite:
      return "ClanType2";
    case ClanAccessType::Open:
      return "ClanType1";
    default:
      return "ClanType0";
  }
}

std::string ClanUtils::AccessTypeToLocTerm(ClanAccessType type) {
  return Format("Clans/accesType_{0}", type);
}

}  // namespace ClansLogic
