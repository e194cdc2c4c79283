/*
 * Defines a record type for each kind of event, all on top of EventBase, which carries the user,
 * the time and the text form. SocialListener finds the record to build from the type of the event
 * it raises, so a kind has a type of its own even when it adds no field. Records with fields bring
 * a constructor that reads them and a FieldsText that describes them.
 */
#pragma once

#include <optional>
#include <string>

#include "engine/realtime/Values.h"
#include "social/Player.h"

// What the social server tells by itself. The constructors throw for a missing key and for a value of another type.
namespace Vexil::Network::Nexar::Social {

struct EventBase {
  explicit EventBase(const engine::Parameters& data);
  virtual ~EventBase() = default;
  // Of a chat message it tells only the length: logs go into reports.
  std::string ToText() const;

  int UserID = 0;  // who did it, or to whom it was done
  std::int64_t Time = 0;

 protected:
  // Empty for records that add nothing to the base; ToText then goes straight from the name to the
  // base part.
  virtual std::string FieldsText() const { return {}; }
};

namespace Event {

struct BattleSquadReadyEvent : EventBase {
  explicit BattleSquadReadyEvent(const engine::Parameters& data);
  std::string FieldsText() const override;

  int SquadId = 0;
  int BattleSquadId = 0;
  std::string BattleServerInfoJson;
};

struct JoinSquadEvent : EventBase {
  explicit JoinSquadEvent(const engine::Parameters& data);
  std::string FieldsText() const override;

  int SquadId = 0;
  int CardId = 0;
  int LogoId = 0;
  // SocialListener sends the level as 16 bits too. The width matters, since a value of another
  // type makes the constructor throw.
  std::int16_t UserLevel = 0;
  std::string Name;
  std::string ClanTag;
  int TeamId = 0;
};

struct LeaveSquadEvent : EventBase {
  explicit LeaveSquadEvent(const engine::Parameters& data);
  std::string FieldsText() const override;

  int SquadId = 0;
};

struct Invite2SquadEvent : EventBase {
  explicit Invite2SquadEvent(const engine::Parameters& data);
  std::string FieldsText() const override;

  int SquadId = 0;
  int InviterId = 0;
  std::string Name;  // of the inviter, as is the tag
  std::string Tag;
};

struct KickSquadEvent : EventBase {
  explicit KickSquadEvent(const engine::Parameters& data);
  std::string FieldsText() const override;

  int SquadId = 0;
  int FromUserId = 0;  // who removed UserID
};

struct ChangeTeamSquadEvent : EventBase {
  explicit ChangeTeamSquadEvent(const engine::Parameters& data);
  std::string FieldsText() const override;

  int TeamId = 0;
};

struct ChatSquadEvent : EventBase {
  explicit ChatSquadEvent(const engine::Parameters& data);
  std::string FieldsText() const override;

  int SquadId = 0;
  std::string Message;
};

struct ChangeOptionSquadEvent : EventBase {
  explicit ChangeOptionSquadEvent(const engine::Parameters& data);
  std::string FieldsText() const override;

  int LobbyType = 0;
  int Mode = 0;
  std::string Map;
};

struct AddFriendEvent : EventBase {
  explicit AddFriendEvent(const engine::Parameters& data);
  std::string FieldsText() const override;

  // Kept as raw parameters, to be interpreted by whoever handles the event; none when the message
  // brings no friend.
  std::optional<engine::Parameters> Friend;
};

// Inherits the base constructor, since UserID and Time are all it holds. The three records that
// follow do the same.
struct AcceptFriendEvent : EventBase {
  using EventBase::EventBase;
};

struct DeclineFriendEvent : EventBase {
  using EventBase::EventBase;
};

struct RemoveFriendEvent : EventBase {
  using EventBase::EventBase;
};

struct RemoveInboxEvent : EventBase {
  using EventBase::EventBase;
};

struct PrivateChatMsgEvent : EventBase {
  explicit PrivateChatMsgEvent(const engine::Parameters& data);
  std::string FieldsText() const override;

  std::string Message;
};

struct ChangePlayerStateEvent : EventBase {
  explicit ChangePlayerStateEvent(const engine::Parameters& data);
  std::string FieldsText() const override;

  UserOnlineStatus State = UserOnlineStatus::Offline;
};

}  // namespace Event
}  // namespace Vexil::Network::Nexar::Social
