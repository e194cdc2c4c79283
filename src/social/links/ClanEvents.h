/*
 * Declares the records that ClanListener builds from the clan server's messages and hands to its
 * subscribers. Events share EventBase, which carries who acted and when; IClanMemberInfoContainer
 * adds a member's description for EvJoin and EvAcceptInvite. Answers to the client's own
 * operations are plain structs under Operations. A record is filled by its constructor from one
 * parameter dictionary.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/realtime/Values.h"

// What the clan server says. The constructors throw for a missing key and for a value of another type.
namespace Vexil::Network::Nexar::Clan {

struct EventBase {
  explicit EventBase(const engine::Parameters& data);
  virtual ~EventBase() = default;
  std::string ToText() const;

  int UserID = 0;         // who did it
  std::int64_t Time = 0;  // seconds on the clan server's clock

 protected:
  // Overrides end their text with a space; the empty default serves events such as EvUnjoin that
  // add no fields.
  virtual std::string FieldsText() const { return {}; }
};

namespace Event {

// An event that brings a new member.
struct IClanMemberInfoContainer : EventBase {
  std::string FieldsText() const override;

  int MemberID = 0;
  std::string Name;
  int Trophies = 0;
  int MemberLevel = 0;  // his rank
  int UserLevel = 0;

 protected:
  using EventBase::EventBase;
};

// Somebody has entered the clan's room: a member who comes online, or a new one.
struct EvJoin : IClanMemberInfoContainer {
  explicit EvJoin(const engine::Parameters& data);
  std::string FieldsText() const override;

  // Needed when the player has no clan yet: ClanNetworkManager then reads the clan by this id.
  int ClanID = 0;
};

// A member has gone offline.
struct EvUnjoin : EventBase {
  using EventBase::EventBase;
};

struct EvAddInvite : EventBase {
  explicit EvAddInvite(const engine::Parameters& data);
  std::string FieldsText() const override;

  int InvitedId = 0;
  int Trophy = 0;
  std::string Name;
  // Sixteen bits here, while EvJoin and EvAcceptInvite read the same key into an int. Check what
  // the server sends before changing the width, as a value of another type makes the constructor
  // throw.
  std::int16_t UserLvl = 0;
};

struct EvAcceptInvite : IClanMemberInfoContainer {
  explicit EvAcceptInvite(const engine::Parameters& data);
};

struct EvDeclineInvite : EventBase {
  explicit EvDeclineInvite(const engine::Parameters& data);
  std::string FieldsText() const override;

  int InviterId = 0;
  int InvitedId = 0;
};

// UserID is who removes and MemberID is who is removed. EvLeave needs no such pair, since who
// leaves is who acts.
struct EvRemove : EventBase {
  explicit EvRemove(const engine::Parameters& data);
  std::string FieldsText() const override;

  int MemberID = 0;
  std::string Name;
};

struct EvChangeMemberLevel : EventBase {
  explicit EvChangeMemberLevel(const engine::Parameters& data);
  std::string FieldsText() const override;

  int MemberId = 0;
  int MemberLevel = 0;
};

struct EvLeave : EventBase {
  explicit EvLeave(const engine::Parameters& data);
  std::string FieldsText() const override;

  std::string Name;
};

struct EvChangeNameTag : EventBase {
  explicit EvChangeNameTag(const engine::Parameters& data);
  std::string FieldsText() const override;

  std::string Name;
  std::string Tag;
};

struct EvChangeDescription : EventBase {
  explicit EvChangeDescription(const engine::Parameters& data);
  std::string FieldsText() const override;

  std::string Description;
};

struct EvBlueprintRequest : EventBase {
  explicit EvBlueprintRequest(const engine::Parameters& data);
  std::string FieldsText() const override;

  int RequestId = 0;
  int BlueprintId = 0;
  int MaxCount = 0;
};

struct EvDonateBlueprint : EventBase {
  explicit EvDonateBlueprint(const engine::Parameters& data);
  std::string FieldsText() const override;

  // Ties the gift to the EvBlueprintRequest that came with the same id.
  int RequestId = 0;
  int Count = 0;
};

struct EvChangeAccess : EventBase {
  explicit EvChangeAccess(const engine::Parameters& data);
  std::string FieldsText() const override;

  int AccessType = 0;
  int AccessLevel = 0;
  int AccessTrophy = 0;
};

// The state is that of UserID; ClanNetworkManager passes Time on with it to the member's
// UpdateState.
struct EvChangeState : EventBase {
  explicit EvChangeState(const engine::Parameters& data);
  std::string FieldsText() const override;

  int RoomId = 0;
  int ServerIpV4 = 0;
};

struct EvChatMessage : EventBase {
  explicit EvChatMessage(const engine::Parameters& data);
  std::string FieldsText() const override;

  std::string Message;
};

// The client has no use for it but the log.
struct EvSquad : EventBase {
  explicit EvSquad(const engine::Parameters& data);
  std::string FieldsText() const override;

  std::uint8_t SquadCode = 0;
  engine::Parameters Data;
};

}  // namespace Event

namespace Operations {

struct JoinResponse {
  explicit JoinResponse(const engine::Parameters& data);

  std::int64_t Time = 0;  // the server's clock
};

// The place of one member. It carries no time, so ClanNetworkManager stamps it with the current
// clan server time when applying it.
struct GetStatesItemResponse {
  explicit GetStatesItemResponse(const engine::Parameters& data);

  int RoomId = 0;
  int ServerIpv4 = 0;
  int MemberId = 0;
};

// Those who are online.
struct GetStatesResponse {
  explicit GetStatesResponse(const engine::Parameters& data);

  std::vector<GetStatesItemResponse> States;
};

struct LocalUserJoinRequestAcceptedResponse {
  explicit LocalUserJoinRequestAcceptedResponse(const engine::Parameters& data);

  int ClanID = 0;
};

}  // namespace Operations
}  // namespace Vexil::Network::Nexar::Clan

namespace ClansLogic {
namespace ClanEvent = Vexil::Network::Nexar::Clan::Event;
}
