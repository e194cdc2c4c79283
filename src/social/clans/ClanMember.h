#pragma once

#include <memory>

#include "data/json/Clans.h"
#include "social/Player.h"
#include "social/links/ClanEvents.h"

namespace ClansLogic {

NAMED_ENUM(MemberAccessLevel, None, Visitor, User, Moder, Admin, Owner)

// Times are seconds on the clan server's clock; an event that is older than what he knows changes nothing.
class ClanMember : public Player {
 public:
  ClanMember(int userID, ClansLogic::MemberAccessLevel rank, std::string name, int trophies, int level);
  explicit ClanMember(const GameLogic::JSON::JSON_ClanMember& json);
  explicit ClanMember(const ClanEvent::IClanMemberInfoContainer& data);

  ClansLogic::MemberAccessLevel MemberAccessLevel() const { return _rank; }
  UserOnlineStatus OnlineStatus() const override;
  // Of his battle; 0 without one.
  int RoomID() const { return _roomID; }
  int ServerIPV4() const { return _serverIPV4; }
  // Above 0 when he has the higher rank, or the same and more trophies.
  int CompareTo(const ClanMember& other) const;
  std::string ToText() const override;

  bool ChangeMemberAccess(const ClanEvent::EvChangeMemberLevel& data);
  // All but where he is.
  void UpdateMember(const ClanMember& other);
  // Only for a time that is later than the last one.
  bool UpdateState(int userID, bool online, int roomID, int serverIPV4, std::int64_t eventTime);
  // Offline, until the server tells anything.
  void ForgetState();

 private:
  ClansLogic::MemberAccessLevel _rank;
  std::int64_t _rankTime = 0;  // of the last event that told it
  bool _online = false;
  int _roomID = 0;
  int _serverIPV4 = 0;
  std::int64_t _stateTime = 0;
};

using MemberPtr = std::shared_ptr<ClanMember>;

}  // namespace ClansLogic
