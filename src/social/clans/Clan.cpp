/*
 * Holds the state of a clan and merges later answers of the web server into it. Members, blueprint
 * requests and entrance requests that stay are updated in place, so whoever holds a pointer to one
 * sees the new values. Each whole answer also stamps every part with the clan server's time, which
 * one correction may shift afterwards. AddMember and RemoveMember change the members singly and
 * keep the clan's counts in step.
 */
#include "social/clans/Clan.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/Lookup.h"
#include "foundation/UnixTime.h"

namespace ClansLogic {

namespace {

// Of two with the same user id the last one stays.
template <class Record, class Json>
void FillByUser(std::map<int, std::shared_ptr<Record>>& records, const std::vector<Json>& list, const char* key) {
  for (const Json& json : list) {
    // insert_or_assign gives false when the key was there already, and has replaced its record by
    // then.
    if (!records.insert_or_assign(json.uid, std::make_shared<Record>(json)).second) {
      engine::Log::Error(Format("[ClanExtended] User {0} stands twice in '{1}'", json.uid, key));
    }
  }
}

// Brings the kept map to the same users as the fresh one: who is missing there goes, who is new is
// taken over as the same shared object, and who is in both is updated through the given method.
template <class Record>
void Merge(std::map<int, std::shared_ptr<Record>>& kept, const std::map<int, std::shared_ptr<Record>>& fresh,
           void (Record::*update)(const Record&)) {
  std::erase_if(kept, [&](const auto& entry) { return !fresh.contains(entry.first); });
  for (const auto& [id, record] : fresh) {
    // emplace doesn't overwrite, so an existing object stays in its place and only gets the new
    // values.
    if (const auto [place, isNew] = kept.emplace(id, record); !isNew) {
      (*place->second.*update)(*record);
    }
  }
}

}  // namespace

std::string Clan::FormClanNameWithTag(const std::string& clanTag, const std::string& clanName) {
  return clanTag.empty() ? clanName : Format("[{0}] {1}", clanTag, clanName);
}

int Clan::CompareTo(const Clan& other) const {
  // Sorts the clan with more trophies first: 500 against 300 gives 0 - 1 = -1, and equal counts
  // give 0.
  return (_info.tr < other._info.tr) - (_info.tr > other._info.tr);
}

std::string Clan::ToText() const {
  return Format("[Clan] ID={0}, Name={1}, Tag={2}, TagColor={3}, FounderID={4}", ClanID(), Name(), Tag(), TagColor(),
                FounderID());
}

// ---- as the web server tells it

ClanExtended::ClanExtended(const GameLogic::JSON::JSON_ClanExtended& json)
    : Clan(json.i.value_or(GameLogic::JSON::JSON_Clan())) {
  FillByUser(_members, json.m, "m");
  FillByUser(_blueprintsRequests, json.br, "br");
  for (const GameLogic::JSON::JSON_ClanRequest& request : json.inv) {
    // Goes through PutRequest, so two records for the same invited user end as one request.
    PutRequest(std::make_shared<ClanRequest>(request.uid, request.iuid, request.d, request.n, request.tr, request.l));
  }
  if (json.ui) {
    _usedInvitations = json.ui->u;
    _maxInvitations = json.ui->m;
    // The answer names a moment, while a duration needs the seconds left. With t = 1000 and the
    // clock at 990 it runs for 11 seconds; the result is 0 or below when the moment is long enough
    // past.
    SetDuration(::Duration(static_cast<float>(json.ui->t + 1 - UnixTime::CurrentPHPTime())));
  }
  StampAll();
}

void ClanExtended::UpdateInfo(const ClanExtended& other) {
  if (other.ClanID() != ClanID() || &other == this) {
    return;
  }
  // The counts of members and trophies come whole with this, so the merge below must not add to
  // them as AddMember does.
  _info = other._info;
  Merge(_members, other._members, &ClanMember::UpdateMember);
  for (const auto& [id, member] : _members) {
    for (const auto& message : ValueOr(_chatMessages, id)) {
      message->SenderName = member->Name();  // he may have spoken before he was known
    }
  }
  Merge(_blueprintsRequests, other._blueprintsRequests, &ClanBlueprintRequest::ReplaceRequest);
  // Drops the requests that the answer no longer has. PutRequest then updates the others where
  // they stand and appends new ones, so the order of the old ones holds.
  std::erase_if(_requests, [&](const RequestPtr& kept) { return other.FindRequest(kept->InvitedUserID) == nullptr; });
  for (const RequestPtr& request : other._requests) {
    PutRequest(request);
  }
  _usedInvitations = other._usedInvitations;
  _maxInvitations = other._maxInvitations;
  // Also one that is over: DurationManager may still count the old one, and then tells its end.
  SetDuration(other.Duration() ? std::optional(::Duration(other.Duration()->TotalSecLeft() + 1)) : std::nullopt);
  StampAll();
}

void ClanExtended::StampAll() {
  const std::int64_t now = UnixTime::CurrentClanServerTime();
  // One value for all six parts, since a whole answer tells them together. Clearing the flag lets
  // the next time correction through.
  _stamps = {now, now, now, now, now, now};
  _haveClanServerTimeCorrectionApplied = false;
}

void ClanExtended::ApplyClanServerTimeCorrection(std::int64_t correction) {
  // exchange sets the flag and gives its old value. A correction of 5 moves a stamp from 100 to
  // 105, and a second call changes nothing until StampAll runs again.
  if (!std::exchange(_haveClanServerTimeCorrectionApplied, true)) {
    for (std::int64_t* stamp :
         {&_stamps.LastMembersListUpdatingByPHPTime, &_stamps.LastEntranceRequestsUpdatingByPHPTime,
          &_stamps.LastBlueprintsRequestsUpdatingByPHPTime, &_stamps.LastNameUpdatingTime,
          &_stamps.LastDescUpdatingTime, &_stamps.LastClanAccessRulesUpdatingTime}) {
      *stamp += correction;
    }
  }
}

std::string ClanExtended::ToText() const {
  return Format(
      "[ClanExtended] base={0}, Members.Count={1}, Requests.Count={2}, BlueprintsRequests={3}, UsedInvitations={4}, "
      "MaxInvitations={5}, Blueprint request time={6}, ChatMessages.Count={7}, InvitationAcceptedEvents.Count={8}, "
      "MemberLeftEvents.Count={9}, MemberRemovedEvents.Count={10}",
      Clan::ToText(), _members.size(), _requests.size(), _blueprintsRequests.size(), _usedInvitations, _maxInvitations,
      Duration() ? engine::TextOf(Duration()->TotalSecLeft()) : "null", _chatMessages.size(),
      _invitationAcceptedEvents.size(), _memberLeftEvents.size(), _memberRemovedEvents.size());
}

// ---- members

MemberPtr ClanExtended::GetMember(int memberID) const {
  return ValueOr(_members, memberID);
}

std::string ClanExtended::NameOfMember(int userID) const {
  const MemberPtr member = GetMember(userID);
  // Gives a text such as "UserID=7" for somebody who isn't in the members.
  return member != nullptr ? member->Name() : Format("UserID={0}", userID);
}

int ClanExtended::GetOnlineMembersCount() const {
  // Whoever is in a battle counts as online too.
  return static_cast<int>(std::ranges::count_if(
      _members, [](const auto& member) { return member.second->OnlineStatus() != UserOnlineStatus::Offline; }));
}

MemberPtr ClanExtended::AddMember(const ClanEvent::IClanMemberInfoContainer& data) {
  const auto member = std::make_shared<ClanMember>(data);
  // Somebody who is in already keeps his object, and the counts below stay untouched.
  if (!_members.emplace(member->UserID(), member).second) {
    return nullptr;
  }
  _info.tr += member->Trophies();
  ++_info.mcnt;
  return member;
}

MemberPtr ClanExtended::RemoveMember(int memberID) {
  // This copy of the pointer keeps the member alive after the erase, for his trophies and for the
  // caller.
  const MemberPtr member = GetMember(memberID);
  if (member != nullptr) {
    _members.erase(memberID);
    // Blueprint requests are keyed by the user who asks, so his goes with him.
    _blueprintsRequests.erase(memberID);
    _info.tr -= member->Trophies();
    --_info.mcnt;
  }
  return member;
}

// ---- requests

RequestPtr ClanExtended::FindRequest(int invitedUserID) const {
  return FindBy(_requests, invitedUserID, &ClanRequest::InvitedUserID);
}

// Gives the object that is in the list. For a known user that is the old one with the new values
// copied in, not the one passed; a new request is stored as the caller's own object.
RequestPtr ClanExtended::PutRequest(const RequestPtr& request) {
  const RequestPtr kept = FindRequest(request->InvitedUserID);
  if (kept == nullptr) {
    return _requests.emplace_back(request);
  }
  *kept = *request;
  return kept;
}

BlueprintRequestPtr ClanExtended::GetBlueprintRequest(int requestID) const {
  // The map is keyed by user, so a request's own ID needs a walk through all of them.
  const auto found = std::ranges::find(_blueprintsRequests, requestID,
                                       [](const auto& request) { return request.second->RequestID(); });
  return found == _blueprintsRequests.end() ? nullptr : found->second;
}

}  // namespace ClansLogic
