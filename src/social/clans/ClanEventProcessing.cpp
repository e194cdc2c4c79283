/*
 * Applies the events of the clan's link to the state that ClanExtended holds, and hands back what
 * changed, or null where nothing did. The same state is also read as a whole from PHP, so the
 * handlers for blueprints, entrance requests and members compare an event's time with the stamp of
 * that reading and leave older ones out. Name, description and access rules have stamps that the
 * events themselves move. Arrivals and departures also leave a record for the chat, which is
 * written before the time check and so survives it.
 */
#include <algorithm>

#include "data/catalogue/Blueprint.h"
#include "data/config/Configuration.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "profile/Inventory.h"
#include "social/ChatText.h"
#include "social/clans/Clan.h"

namespace ClansLogic {

using namespace ClanEvent;
using engine::Log;

namespace {

// None when the same is there already.
template <class Record>
std::shared_ptr<Record> AddOnce(ClanExtended::List<Record>& list, Record record) {
  // A repeated event ends here, and the null tells the callers below to leave the members alone as
  // well.
  if (std::ranges::any_of(list, [&](const auto& kept) { return kept->CompareTo(record); })) {
    return nullptr;
  }
  // The oldest record makes room first, so the list stays at MOST_CHAT_LINES after the insertion.
  if (list.size() == MOST_CHAT_LINES) {
    list.erase(list.begin());
  }
  return list.emplace_back(std::make_shared<Record>(std::move(record)));
}

ClanInvitationAcceptedEvent ArrivalIn(const IClanMemberInfoContainer& data) {
  return {data.MemberID, data.Name, data.Trophies, data.Time};
}

// False for a time before the stamp.
bool Advance(std::int64_t& stamp, std::int64_t time) {
  // With the stamp at 100, a time of 90 leaves it there and gives false, 100 gives true, and 120
  // moves it to 120 and gives true. An event from the same second is therefore still applied.
  stamp = std::max(stamp, time);
  return stamp == time;
}

}  // namespace

std::shared_ptr<ClanChatMessage> ClanExtended::ProcessChatMessage(const EvChatMessage& data) {
  // Messages are listed by author, so the limit in AddOnce counts for each member separately. The
  // author's name is looked up now and kept with the message.
  return AddOnce(_chatMessages[data.UserID], {data.UserID, NameOfMember(data.UserID), data.Message, data.Time});
}

// ---- blueprints

BlueprintRequestPtr ClanExtended::AddBlueprintRequest(const EvBlueprintRequest& data) {
  if (data.Time < _stamps.LastBlueprintsRequestsUpdatingByPHPTime) {
    return nullptr;
  }
  // The map is keyed by member, so each has one request at most. A new key yields an empty
  // pointer, which is filled right below.
  BlueprintRequestPtr& request = _blueprintsRequests[data.UserID];
  if (request == nullptr) {
    request = std::make_shared<ClanBlueprintRequest>(data);
  } else {
    // The existing object is refilled instead of exchanged, so pointers to it that were given out
    // earlier stay current.
    request->ReplaceRequest(ClanBlueprintRequest(data));
  }
  if (request->IsLocalUserRequest()) {
    // One second is added to the configured gap: 60 becomes 61.
    SetDuration(::Duration(static_cast<float>(Configuration::MinSecBetweenBlueprintsRequestsInClan() + 1)));
  }
  return request;
}

BlueprintRequestPtr ClanExtended::ProcessBlueprintDonation(const ClanBlueprintDonation& donation) {
  if (donation.EventData.Time < _stamps.LastBlueprintsRequestsUpdatingByPHPTime) {
    return nullptr;
  }
  // A copy of the pointer, not a reference: it keeps the request alive after the erase below, for
  // the stock changes and the return.
  const BlueprintRequestPtr request = GetBlueprintRequest(donation.RequestID);
  if (request == nullptr) {
    ExceptionAnalytic::Instance().AddException(
        "[ClanExtended.ProcessBlueprintDonation(...)] Cant find request! donation={0}", donation);
  }
  // A gift that the request refuses must stop here, or it would change the stock and the inventory
  // below without being counted.
  if (request == nullptr || !request->ProcessDonation(donation)) {
    return nullptr;
  }
  // With 3 of 5 received, a gift of 2 makes it 5 of 5 and takes the request off the map; a gift of
  // 1 leaves it there with 4.
  if (request->IsRequestDone()) {
    _blueprintsRequests.erase(request->UserID());
  }
  // The player's stock falls when the gift is his own, and his inventory grows when the request
  // is. The catalogue entry may be missing, so only the first of these needs the null check.
  if (const std::shared_ptr<Blueprint>& given = request->BlueprintModel();
      given != nullptr && donation.IsDonatorALocalUser()) {
    given->SetCurrentCount(given->CurrentCount() - donation.DonatedBPCount);
  }
  if (request->IsLocalUserRequest()) {
    Inventory::Instance().AddBlueprint(request->BlueprintID(), donation.DonatedBPCount);
  }
  return request;
}

// ---- entrance requests

bool ClanExtended::IsTooOldForRequests(const Vexil::Network::Nexar::Clan::EventBase& event, const char* method,
                                       const char* eventName) const {
  if (event.Time < _stamps.LastEntranceRequestsUpdatingByPHPTime) {
    Log::Error(
        Format("[ClanExtended.{0}] {1} event has been ignored because of time. data={2}, "
               "LastEntranceRequestsUpdatingByPHPTime={3}",
               method, eventName, event, _stamps.LastEntranceRequestsUpdatingByPHPTime));
    return true;
  }
  return false;
}

RequestPtr ClanExtended::ProcessEntranceRequest(const EvAddInvite& data) {
  if (IsTooOldForRequests(data, __func__, "EvAddInvite")) {
    return nullptr;
  }
  return PutRequest(
      std::make_shared<ClanRequest>(data.InvitedId, data.UserID, data.Time, data.Name, data.Trophy, data.UserLvl));
}

auto ClanExtended::ProcessEntraceRequestAccepted(const EvAcceptInvite& data)
    -> MemberChange<ClanInvitationAcceptedEvent> {
  // The record comes first, so the chat shows the arrival even when the lists from PHP are newer
  // than the event. A duplicate skips the time check and its log line.
  const auto record = AddOnce(_invitationAcceptedEvents, ArrivalIn(data));
  if (record == nullptr || IsTooOldForRequests(data, __func__, "EvAcceptInvite")) {
    return {.Record = record};
  }
  // A member is only added here when his request is still known; otherwise the caller gets the
  // record alone.
  const RequestPtr request = FindRequest(data.MemberID);
  if (request == nullptr) {
    Log::Error(
        Format("[ClanExtended.ProcessEntraceRequestAccepted] Cant find request. UserID={0}, MemberID={1}, Name={2}, "
               "Trophies={3}, Time={4}",
               data.UserID, data.MemberID, data.Name, data.Trophies, data.Time));
    return {.Record = record};
  }
  std::erase(_requests, request);
  AddMember(data);
  return {GetMember(data.MemberID), record, request};
}

RequestPtr ClanExtended::ProcessEntranceRequestRejected(const EvDeclineInvite& data) {
  if (IsTooOldForRequests(data, __func__, "EvDeclineInvite")) {
    return nullptr;
  }
  const RequestPtr request = FindRequest(data.InvitedId);
  // Both ids must match: a refusal that names another inviter is logged and leaves the request
  // where it is.
  if (request == nullptr || request->InviterID != data.InviterId) {
    Log::Error(
        Format("[ClanExtended.ProcessEntranceRequestRejected] Cant find request. UserID={0}, InvitedId={1}, "
               "InviterId={2}, Time={3}",
               data.UserID, data.InvitedId, data.InviterId, data.Time));
    return nullptr;
  }
  std::erase(_requests, request);
  return request;
}

// ---- name, description and rules

bool ClanExtended::ProcessNameAndTagChanging(const EvChangeNameTag& data) {
  if (!Advance(_stamps.LastNameUpdatingTime, data.Time)) {
    return false;
  }
  _info.n = data.Name;
  _info.t = data.Tag;
  return true;
}

bool ClanExtended::ProcessDescriptionChanging(const EvChangeDescription& data) {
  if (!Advance(_stamps.LastDescUpdatingTime, data.Time)) {
    return false;
  }
  _info.d = data.Description;
  return true;
}

bool ClanExtended::ProcessClanAccessRulesChanging(const EvChangeAccess& data) {
  if (!Advance(_stamps.LastClanAccessRulesUpdatingTime, data.Time)) {
    return false;
  }
  _info.a = data.AccessType;
  _info.alvl = data.AccessLevel;
  _info.atr = data.AccessTrophy;
  return true;
}

// ---- members

MemberPtr ClanExtended::ProcessMemberAccessLevelChanging(const EvChangeMemberLevel& data) {
  // Two clocks guard the rank: the stamp of the whole list here, and the member's own time of his
  // last change in ChangeMemberAccess.
  const bool isNews = data.Time >= _stamps.LastMembersListUpdatingByPHPTime;
  const MemberPtr member = isNews ? GetMember(data.MemberId) : nullptr;
  return member != nullptr && member->ChangeMemberAccess(data) ? member : nullptr;
}

auto ClanExtended::ProcessMemberLeaving(const EvLeave& data) -> MemberChange<ClanMemberLeftEvent> {
  const auto record = AddOnce(_memberLeftEvents, {data.UserID, data.Name, data.Time});
  // An event older than the list from PHP still gets its chat record, but removes nobody: he may
  // have come back since.
  const bool isNews = record != nullptr && data.Time >= _stamps.LastMembersListUpdatingByPHPTime;
  return {.Member = isNews ? RemoveMember(data.UserID) : nullptr, .Record = record};
}

auto ClanExtended::ProcessMemberRemoval(const EvRemove& data) -> MemberChange<ClanMemberRemovedEvent> {
  // MemberID is the one who goes, UserID the one who removed him. The remover's name is taken from
  // the members now, as the event carries only the other one.
  const auto record =
      AddOnce(_memberRemovedEvents, {data.MemberID, data.Name, data.UserID, NameOfMember(data.UserID), data.Time});
  const bool isNews = record != nullptr && data.Time >= _stamps.LastMembersListUpdatingByPHPTime;
  return {.Member = isNews ? RemoveMember(data.MemberID) : nullptr, .Record = record};
}

// Members join the room too, whenever they come online.
auto ClanExtended::ProcessJoiningToClan(const EvJoin& data) -> MemberChange<ClanInvitationAcceptedEvent> {
  // Someone already listed is merely coming online, so he gets neither a record nor a second
  // entry.
  const auto record = _members.contains(data.UserID) ? nullptr : AddOnce(_invitationAcceptedEvents, ArrivalIn(data));
  // A join without a name adds no member, though its record stays.
  const bool isNews = record != nullptr && data.Time >= _stamps.LastMembersListUpdatingByPHPTime && !data.Name.empty();
  return {.Member = isNews ? AddMember(data) : nullptr, .Record = record};
}

}  // namespace ClansLogic
