#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "data/Duration.h"
#include "data/json/Clans.h"
#include "engine/reflect/Enum.h"
#include "social/clans/ClanBlueprintRequest.h"
#include "social/clans/ClanMember.h"
#include "social/clans/ClanRecords.h"

namespace ClansLogic {

// Who may enter. Any is the search's filter.
NAMED_ENUM(ClanAccessType, Any = -1, Disable, ByInvite, Open)

// What everybody may know of a clan.
class Clan {
 public:
  explicit Clan(const GameLogic::JSON::JSON_Clan& json) : _info(json) {}
  virtual ~Clan() = default;

  int ClanID() const { return _info.cid; }
  int FounderID() const { return _info.fid; }
  const std::string& FounderName() const { return _info.fn; }
  int ClanLevel() const { return _info.l; }
  const std::string& Name() const { return _info.n; }
  const std::string& Desc() const { return _info.d; }
  const std::string& Tag() const { return _info.t; }
  const std::string& TagColor() const { return _info.tc; }
  int ClanTropiesCount() const { return _info.tr; }
  ClansLogic::ClanAccessType ClanAccessType() const { return static_cast<ClansLogic::ClanAccessType>(_info.a); }
  int MinUserLevelToEnterClan() const { return _info.alvl; }
  int MinUserTropiesToEnterClan() const { return _info.atr; }
  int MembersCount() const { return _info.mcnt; }
  int MaxMembersCount() const { return _info.macnt; }
  bool IsFull() const { return MembersCount() == MaxMembersCount(); }

  std::string ClanNameWithTag() const { return FormClanNameWithTag(Tag(), Name()); }
  // "[TAG] Name"; the name alone without a tag.
  static std::string FormClanNameWithTag(const std::string& clanTag, const std::string& clanName);
  // Below 0 when it has more trophies than the other.
  int CompareTo(const Clan& other) const;
  virtual std::string ToText() const;
  // Takes over what everybody may know, from a later answer.
  void UpdateSummary(const Clan& later) { _info = later._info; }

 protected:
  GameLogic::JSON::JSON_Clan _info;
};

// A clan with all that is in it. The web server tells it whole, and the clan server each change after that; an event
// that is older than the answer which last told its part is refused, since the answer holds it already.
//
// Its duration is the wait until the player may ask for blueprints again.
class ClanExtended : public Clan, public IItemWithDuration {
 public:
  template <class Record>
  using List = std::vector<std::shared_ptr<Record>>;

  // Somebody's coming or going. The history gets its record once, also when the event is too old to change the members.
  template <class History>
  struct MemberChange {
    MemberPtr Member{};  // none when the event was refused
    std::shared_ptr<History> Record{};
    RequestPtr Request{};  // that was accepted
  };

  // Empty, until the clan's own answer tells more.
  using Clan::Clan;
  explicit ClanExtended(const GameLogic::JSON::JSON_ClanExtended& json);

  // By user id.
  const std::map<int, MemberPtr>& Members() const { return _members; }
  // None when the user isn't in it.
  MemberPtr GetMember(int memberID) const;
  int GetOnlineMembersCount() const;
  // Of those who want to enter, in the order of asking.
  const List<ClanRequest>& Requests() const { return _requests; }
  int UsedInvitations() const { return _usedInvitations; }
  int MaxInvitations() const { return _maxInvitations; }

  // By the user id of who asks.
  const std::map<int, BlueprintRequestPtr>& BlueprintsRequests() const { return _blueprintsRequests; }
  // By its own id; none when there is none.
  BlueprintRequestPtr GetBlueprintRequest(int requestID) const;
  bool CanMakeBlueprintsRequest() const { return !IsRunning(); }
  int HashForDurationManager() const override { return ClanID(); }

  // ---- the last that has happened while the player was there, in the order of arrival
  // By sender.
  const std::map<int, List<ClanChatMessage>>& ChatMessages() const { return _chatMessages; }
  const List<ClanInvitationAcceptedEvent>& InvitationAcceptedEvents() const { return _invitationAcceptedEvents; }
  const List<ClanMemberLeftEvent>& MemberLeftEvents() const { return _memberLeftEvents; }
  const List<ClanMemberRemovedEvent>& MemberRemovedEvents() const { return _memberRemovedEvents; }

  std::string ToText() const override;

  // Takes over what a later answer tells of the same clan. Members and requests that stay remain the same objects.
  void UpdateInfo(const ClanExtended& other);
  // Shifts the time of the last answer by so many seconds; only the first call after it does.
  void ApplyClanServerTimeCorrection(std::int64_t correction);

  // ---- the clan server's events. Each gives what it has changed; none, or false, when it was refused.
  std::shared_ptr<ClanChatMessage> ProcessChatMessage(const ClanEvent::EvChatMessage& data);
  // The player's own one starts his wait, which DurationManager has to count.
  BlueprintRequestPtr AddBlueprintRequest(const ClanEvent::EvBlueprintRequest& data);
  // Also counts the player's own blueprints.
  BlueprintRequestPtr ProcessBlueprintDonation(const ClanBlueprintDonation& donation);
  RequestPtr ProcessEntranceRequest(const ClanEvent::EvAddInvite& data);
  MemberChange<ClanInvitationAcceptedEvent> ProcessEntraceRequestAccepted(const ClanEvent::EvAcceptInvite& data);
  RequestPtr ProcessEntranceRequestRejected(const ClanEvent::EvDeclineInvite& data);
  bool ProcessNameAndTagChanging(const ClanEvent::EvChangeNameTag& data);
  bool ProcessDescriptionChanging(const ClanEvent::EvChangeDescription& data);
  bool ProcessClanAccessRulesChanging(const ClanEvent::EvChangeAccess& data);
  MemberPtr ProcessMemberAccessLevelChanging(const ClanEvent::EvChangeMemberLevel& data);
  MemberChange<ClanMemberLeftEvent> ProcessMemberLeaving(const ClanEvent::EvLeave& data);
  MemberChange<ClanMemberRemovedEvent> ProcessMemberRemoval(const ClanEvent::EvRemove& data);
  MemberChange<ClanInvitationAcceptedEvent> ProcessJoiningToClan(const ClanEvent::EvJoin& data);

  // These keep the counts of members and trophies. None when he is in it already, or isn't.
  MemberPtr AddMember(const ClanEvent::IClanMemberInfoContainer& data);
  MemberPtr RemoveMember(int memberID);

 private:
  // When each part was last told, by the clan server's clock.
  struct Stamps {
    std::int64_t LastMembersListUpdatingByPHPTime = 0;
    std::int64_t LastEntranceRequestsUpdatingByPHPTime = 0;
    std::int64_t LastBlueprintsRequestsUpdatingByPHPTime = 0;
    std::int64_t LastNameUpdatingTime = 0;
    std::int64_t LastDescUpdatingTime = 0;
    std::int64_t LastClanAccessRulesUpdatingTime = 0;
  };

  void StampAll();
  RequestPtr FindRequest(int invitedUserID) const;
  // Updates the one of the same user, or adds it.
  RequestPtr PutRequest(const RequestPtr& request);
  bool IsTooOldForRequests(const Vexil::Network::Nexar::Clan::EventBase& event, const char* method,
                           const char* eventName) const;
  std::string NameOfMember(int userID) const;

  std::map<int, MemberPtr> _members;
  List<ClanRequest> _requests;
  std::map<int, BlueprintRequestPtr> _blueprintsRequests;
  std::map<int, List<ClanChatMessage>> _chatMessages;
  List<ClanInvitationAcceptedEvent> _invitationAcceptedEvents;
  List<ClanMemberLeftEvent> _memberLeftEvents;
  List<ClanMemberRemovedEvent> _memberRemovedEvents;
  int _usedInvitations = 0;
  int _maxInvitations = 0;
  Stamps _stamps;
  bool _haveClanServerTimeCorrectionApplied = false;
};

using ClanPtr = std::shared_ptr<ClanExtended>;

}  // namespace ClansLogic
