/*
 * Counts the clan's news that the player hasn't seen and tells the listeners of each change. Link
 * events raise the two counts, and opening the matching screen sets them back to 0. The time of
 * the last chat event seen is kept for each user, so events that are told again after Clean aren't
 * counted twice.
 */
#include "social/clans/ClanNotificationsManager.h"

#include <algorithm>

#include "boot/Auth.h"
#include "foundation/UnixTime.h"
#include "profile/LocalUser.h"
#include "social/clans/ClanUtils.h"

ClanNotificationsManager::ClanNotificationsManager() : _initUnixTime(UnixTime::CurrentClanServerTime()) {}

void ClanNotificationsManager::SetNewClanChatEventsCount(int count) {
  _newEventsMsgsCount = count;
  OnSomeChangesOccurred(EventType::NewClanChatEvents, nullptr);
}

void ClanNotificationsManager::SetNewClanEntranceRequestsCount(int count) {
  _newRequestsCount = count;
  OnSomeChangesOccurred(EventType::NewClanEntranceRequests, nullptr);
}

void ClanNotificationsManager::OnClanChatEventsHaveBeenSeen() {
  // Stored before the listeners are called, so that they find it up to date.
  _lastSeen[Auth::UserID()] = _lastTold;
  SetNewClanChatEventsCount(0);
  OnSomeChangesOccurred(EventType::ClanChatEventsHaveBeenSeen, nullptr);
}

void ClanNotificationsManager::OnClanEntranceRequestsHaveBeenSeen() {
  SetNewClanEntranceRequestsCount(0);
  OnSomeChangesOccurred(EventType::ClanEntranceRequestsHaveBeenSeen, nullptr);
}

void ClanNotificationsManager::Clean() {
  // The seen times stay: if 100 was the last, a repeated event of 100 is skipped and one of 101
  // counts.
  _isToldAgain = true;
  SetNewClanChatEventsCount(0);
  SetNewClanEntranceRequestsCount(0);
}

// ---- what the link tells

void ClanNotificationsManager::ProcessChatEvent(const EventBase& event) {
  const bool wasSeen = _isToldAgain && event.Time <= _lastSeen[Auth::UserID()];
  if (IsEventSuitable(event) && !wasSeen) {
    // The maximum, as an event may arrive after a later one.
    _lastTold = std::max(_lastTold, event.Time);
    SetNewClanChatEventsCount(_newEventsMsgsCount + 1);
  }
}

void ClanNotificationsManager::ProcessMemberRemoved(const ClansLogic::ClanEvent::EvRemove& data, const ClanPtr& clan) {
  ProcessChatEvent(data);
  if (IsEventSuitable(data) && data.MemberID == LocalUser::UserID()) {
    OnLocalUserHasBeenExcluded(clan);
  }
}

void ClanNotificationsManager::ProcessInvitationAdded(const ClansLogic::ClanEvent::EvAddInvite& data) {
  // Only those who may handle requests have them counted.
  if (IsEventSuitable(data) && ClansLogic::ClanUtils::CanMemberHandleRequests(LocalUser::ClanMember())) {
    SetNewClanEntranceRequestsCount(_newRequestsCount + 1);
  }
}

void ClanNotificationsManager::Tell(EventType type, const ClanPtr& clan) {
  // Kept before the listeners are called, so that _untold already holds this news when they run.
  _untold = OwnNews{type, clan};
  OnSomeChangesOccurred(type, clan);
}
