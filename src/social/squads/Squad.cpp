/*
 * Keeps the state of one squad, that is its members, chat lines and room settings, and the rules
 * for changing it. A user is held once and so is a chat line; adding a second is answered with
 * false. The order for display is worked out on request from Member::CompareTo, while the stored
 * list keeps the order of joining. Whether a mode or map may be chosen is decided in two steps:
 * ownership and real change here, the player's level in IsOpenToLocalUser.
 */
#include "social/squads/Squad.h"

#include <algorithm>

#include "data/catalogue/Cards.h"
#include "data/catalogue/Map.h"
#include "data/config/AccessLimiter.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"
#include "foundation/Lookup.h"
#include "matchmaking/RoomConnectorsFactory.h"
#include "profile/LocalUser.h"
#include "social/ChatText.h"

using engine::Log;

// ---- a member

Squad::Member::Member(int userID, std::string name, std::string clanTag, int cardID, int logoID, std::int16_t level,
                      int team)
    : _userID(userID),
      _name(std::move(name)),
      _clanTag(std::move(clanTag)),
      _cardID(cardID),
      _logoID(logoID),
      _level(level),
      _team(team),
      _localTimeOfChanging(engine::Time::RealNow()) {}

// With tag "VX" and name "Ann" this gives "[VX] Ann", without a tag "Ann", and with neither, for
// user 7, "UserID=7".
std::string Squad::Member::FullName() const {
  if (!_clanTag.empty()) {
    return Format("[{0}] {1}", _clanTag, _name);
  }
  return _name.empty() ? Format("UserID={0}", _userID) : _name;
}

std::shared_ptr<Card> Squad::Member::Card() const {
  return CardList::Instance().GetCard(_cardID);
}

void Squad::Member::SetTeam(int team) {
  // The exchange stores the new team and compares the old one in one go. A repeated report of the
  // same team leaves the time alone, so the member keeps his place in the sorted list.
  if (std::exchange(_team, team) != team) {
    _localTimeOfChanging = engine::Time::RealNow();
  }
}

int Squad::Member::CompareTo(const Member& other) const {
  if (_userID == other._userID) {
    return 0;
  }
  // Equal ids have been dealt with, so at most one of the two is the local player, who goes first
  // whatever the times.
  if (const int self = LocalUser::UserID(); _userID == self || other._userID == self) {
    return _userID == self ? -1 : 1;
  }
  // Members created or moved at about the same moment are ordered by id, which gives them a fixed
  // order. Otherwise the earlier time wins: whoever changes team at 50 falls behind those from 10
  // and 20.
  if (engine::Approximately(_localTimeOfChanging, other._localTimeOfChanging)) {
    return _userID < other._userID ? -1 : 1;
  }
  return _localTimeOfChanging < other._localTimeOfChanging ? -1 : 1;
}

// ---- the small records

bool Squad::ChatMessage::CompareTo(const ChatMessage& other) const {
  // Compares senders by user id, as the same user may be represented by two objects. If one sender
  // is missing, the messages match only when the other is missing too.
  const bool isSameSender =
      Sender && other.Sender ? Sender->UserID() == other.Sender->UserID() : Sender == other.Sender;
  // True means equal here, unlike Member::CompareTo, where 0 does.
  return isSameSender && MessageTime == other.MessageTime && Text == other.Text;
}

std::string Squad::ReceivedInvitation::ToText() const {
  return Format("[ReceivedInviteToSquad] SquadID={0}, InviterID={1}", SquadID, InviterID);
}

std::string Squad::SentInvitation::ToText() const {
  return Format("[SentInvitation] SquadID={0}, InvitedUserID={1}", SquadID, InvitedUserID);
}

// ---- the squad

Squad::Squad(int squadID, int ownerID, LobbyType squadType, GameModeType gameMode, std::shared_ptr<Map> map)
    : _id(squadID),
      _ownerID(ownerID),
      _type(squadType),
      _roomSettings(RoomConnectorsFactory::CreateDefaultMyRoomSettings(RoomConnectionMode::Create, gameMode)) {
  UpdateMap(std::move(map));
}

bool Squad::IsInited() const {
  // A squad counts as ready for use only once the local player is among its members.
  return GetMember(LocalUser::UserID()) != nullptr;
}

bool Squad::IsLocalUserSquadOwner() const {
  return _ownerID == LocalUser::UserID();
}

std::string Squad::ToText() const {
  return Format(
      "[Squad] ID={0}, IsLocalUserSquadAdmin={1}, Type={2}, Members.Count={3}, ChatMessages.Count={4}, IsFull={5},\n"
      "RoomSettings={6}",
      _id, IsLocalUserSquadOwner(), _type, _members.size(), _chatMessages.size(), IsFull(), _roomSettings);
}

std::vector<Squad::MemberPtr> Squad::SortedMembers() const {
  // Copies the pointers, not the members, so sorting leaves _members as it was.
  std::vector<MemberPtr> sorted = _members;
  std::ranges::stable_sort(sorted, [](const MemberPtr& a, const MemberPtr& b) { return a->CompareTo(*b) < 0; });
  return sorted;
}

Squad::MemberPtr Squad::GetMember(int userID) const {
  // Null when nobody has this id; the methods below rely on that.
  return FindBy(_members, userID, &Member::UserID);
}

int Squad::CountInTeam(int team) const {
  return static_cast<int>(std::ranges::count(_members, team, &Member::Team));
}

int Squad::GetMaxSquadCapacity(LobbyType type, GameModeType mode) {
  switch (type) {
    case LobbyType::Private:
      return Configuration::PrivateSquadCapacity();
    case LobbyType::Open:
      // Only open squads depend on the mode; a private squad has one capacity for all modes.
      return GameModeTypeUtils::IsAllAgainstAllMode(mode) ? Configuration::OpenedSquadCapacityDM()
                                                          : Configuration::OpenedSquadCapacityTM();
    default:
      // NotInited ends up here as well. A capacity of 0 leaves no room for anybody.
      Log::Error(Format("[Squad.MaxCapacty_get] Unknown squad type: {0}", type));
      return 0;
  }
}

bool Squad::AddMember(const MemberPtr& member) {
  const bool isSelf = member->UserID() == LocalUser::UserID();
  // The local player is let in even when the squad is full, since without him IsInited would stay
  // false; the list can then be one longer than the capacity. A second entry for the same id is
  // refused, his own included.
  if ((IsFull() && !isSelf) || GetMember(member->UserID()) != nullptr) {
    return false;
  }
  _members.push_back(member);
  return true;
}

bool Squad::RemoveMember(int userID) {
  // For an unknown id GetMember gives null, which matches no entry, because AddMember dereferences
  // what it stores. The result is then false.
  return std::erase(_members, GetMember(userID)) > 0;
}

bool Squad::ChangeMemberTeam(int userID, int team) {
  const MemberPtr member = GetMember(userID);
  if (member != nullptr) {
    member->SetTeam(team);
  }
  // True means that the member was found, even if he was in that team already.
  return member != nullptr;
}

bool Squad::AddChatMessage(const ChatMessagePtr& message) {
  if (std::ranges::any_of(_chatMessages, [&](const ChatMessagePtr& kept) { return kept->CompareTo(*message); })) {
    return false;
  }
  // Keeps the lines sorted by time, which the search itself depends on. A line for 20 put into 10,
  // 20, 20, 30 lands behind the second 20, so lines of the same time stay in order of arrival.
  _chatMessages.insert(std::ranges::upper_bound(_chatMessages, message->MessageTime, {}, &ChatMessage::MessageTime),
                       message);
  // Runs after the insertion so that the new line counts towards the limit.
  KeepNewestLines(_chatMessages);
  return true;
}

// ---- settings

bool Squad::CanSetGameMode(GameModeType mode) const {
  // Ownership is tested first, so other members cause no error in the log by asking. The mode
  // already set gives false, as there is nothing to change.
  return IsLocalUserSquadOwner() && IsOpenToLocalUser(mode, "Squad.CanSetGameMode") && mode != _roomSettings.GameMode();
}

bool Squad::CanSetMap(const std::shared_ptr<Map>& map) const {
  // The null test has to come first because the map is dereferenced next. Maps are compared by
  // system name, so another object for the same map counts as no change; the settings must already
  // hold a map.
  return map != nullptr && IsLocalUserSquadOwner() && IsOpenToLocalUser(*map, "Squad.CanSetMap") &&
         map->SystemName() != _roomSettings.Map()->SystemName();
}

bool Squad::IsOpenToLocalUser(GameModeType mode, const char* caller) {
  // The call fills in the level needed, which the log line then reports.
  if (int needed = 0; !AccessLimiter::IsGameModeAccessible(mode, LocalUser::Level(), needed)) {
    Log::Error(Format("[{0}] Game mode '{1}' is not accessible by user level. GameModeLvl={2}, UserLvl={3}", caller,
                      mode, needed, LocalUser::Level()));
    return false;
  }
  // Reached only when the level suffices, so a mode barred on both counts is logged for the level.
  if (AccessLimiter::IsGameModeUnderDevelopment(mode)) {
    Log::Error(Format("[{0}] Game mode '{1}' is under development!", caller, mode));
    return false;
  }
  return true;
}

bool Squad::IsOpenToLocalUser(const Map& map, const char* caller) {
  // The admin permission goes into this check, whereas the one for modes is given only the level.
  if (!AccessLimiter::IsMapAccessible(map, LocalUser::Level(), LocalUser::Permission().Admin)) {
    Log::Error(Format("[{0}] Map '{1}' is not accessible by user level! MapLevel={2}, UserLvl={3}", caller,
                      map.SystemName(), map.NeedLvl(), LocalUser::Level()));
    return false;
  }
  return true;
}
