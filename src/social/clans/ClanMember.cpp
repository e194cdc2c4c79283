/*
 * Holds a member's rank and whereabouts, each with a time of its own, so that late events can't
 * undo newer ones. The constructors for JSON and for events both lead to the first one. Whole
 * updates come through UpdateMember, single events through ChangeMemberAccess and UpdateState.
 */
#include "social/clans/ClanMember.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"

namespace ClansLogic {

using Rank = MemberAccessLevel;

// Player takes level before trophies, the reverse of the order here. Both are int, so the compiler
// won't notice a swap.
ClanMember::ClanMember(int userID, Rank rank, std::string name, int trophies, int level)
    : Player(userID, std::move(name), level, trophies), _rank(rank) {}

ClanMember::ClanMember(const GameLogic::JSON::JSON_ClanMember& json)
    : ClanMember(json.uid, static_cast<Rank>(json.mlvl), json.n, json.utr, json.ul) {}

ClanMember::ClanMember(const ClanEvent::IClanMemberInfoContainer& data)
    : ClanMember(data.MemberID, static_cast<Rank>(data.MemberLevel), data.Name, data.Trophies, data.UserLevel) {}

UserOnlineStatus ClanMember::OnlineStatus() const {
  if (!_online) {
    return UserOnlineStatus::Offline;
  }
  // A battle needs both ids: room 12 with server 0 is just Online.
  return _roomID != 0 && _serverIPV4 != 0 ? UserOnlineStatus::InBattle : UserOnlineStatus::Online;
}

int ClanMember::CompareTo(const ClanMember& other) const {
  // Pairs compare by rank first, so an Admin with 100 trophies stands above a Moder with 900.
  const auto order = std::pair(_rank, _trophies) <=> std::pair(other._rank, other._trophies);
  return (order > 0) - (order < 0);
}

std::string ClanMember::ToText() const {
  return Format(
      "[ClanMember] UserID={0}, MemberAccess={1}, Name={2}, Trophies={3}, Level={4}, RoomID={5}, ServerIPV4={6}",
      _userID, _rank, _name, _trophies, _level, _roomID, _serverIPV4);
}

bool ClanMember::ChangeMemberAccess(const ClanEvent::EvChangeMemberLevel& data) {
  if (data.MemberId != _userID) {
    return false;
  }
  if (data.Time < _rankTime) {
    engine::Log::Error(
        Format("[ClanMember.ChangeMemberAccess(...)] Changing member access has been ignored because of time. Last "
               "updating time={0}, data={1}",
               _rankTime, data));
    return false;
  }
  _rank = static_cast<Rank>(data.MemberLevel);
  _rankTime = data.Time;
  return true;
}

void ClanMember::UpdateMember(const ClanMember& other) {
  if (other._userID == _userID) {
    Player::operator=(other);
    // _rankTime isn't copied, so rank events older than the last one applied are still refused.
    _rank = other._rank;
  }
}

bool ClanMember::UpdateState(int userID, bool online, int roomID, int serverIPV4, std::int64_t eventTime) {
  // Stricter than for the rank: a second state with the same time is dropped.
  if (userID != _userID || eventTime <= _stateTime) {
    return false;
  }
  _online = online;
  _roomID = roomID;
  _serverIPV4 = serverIPV4;
  _stateTime = eventTime;
  return true;
}

void ClanMember::ForgetState() {
  _online = false;
  _roomID = _serverIPV4 = 0;
  // From 0, the next state with a positive time is accepted, even one older than what was
  // forgotten.
  _stateTime = 0;
}

}  // namespace ClansLogic
