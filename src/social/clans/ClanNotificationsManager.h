#pragma once

#include <map>
#include <optional>
#include <utility>

#include "engine/core/Event.h"
#include "social/clans/Clan.h"

// Counts what has happened in the clan since the game began and the player hasn't seen, and tells when he has come into
// a clan or was thrown out.
class ClanNotificationsManager {
  using ClanPtr = ClansLogic::ClanPtr;
  using EventBase = Vexil::Network::Nexar::Clan::EventBase;

 public:
  enum class EventType {
    None,
    NewClanChatEvents,
    ClanChatEventsHaveBeenSeen,
    NewClanEntranceRequests,
    ClanEntranceRequestsHaveBeenSeen,
    LocalUserEntranceRequestAccepted,
    LocalUserHasBeenExcludedFromClan,
    LocalUserHasBeenJoinedOpenedClan
  };

  ClanNotificationsManager();

  // The three about the local user come with the clan, the others with none.
  engine::Event<EventType, const ClanPtr&> OnSomeChangesOccurred;

  int NewClanChatEventsCount() const { return _newEventsMsgsCount; }
  int NewClanEntranceRequestsCount() const { return _newRequestsCount; }
  // These two raise the event even when the number stays.
  void SetNewClanChatEventsCount(int count);
  void SetNewClanEntranceRequestsCount(int count);
  void OnClanChatEventsHaveBeenSeen();
  void OnClanEntranceRequestsHaveBeenSeen();
  void Clean();

  // ---- for the link, after the clan has taken the event
  bool IsEventSuitable(const EventBase& event) const { return event.Time > _initUnixTime; }
  // Whatever makes a line in the chat: a message, blueprints asked for or given, a member who came or left.
  void ProcessChatEvent(const EventBase& event);
  void ProcessMemberRemoved(const ClansLogic::ClanEvent::EvRemove& data, const ClanPtr& clan);
  // Counts only for those who may answer it.
  void ProcessInvitationAdded(const ClansLogic::ClanEvent::EvAddInvite& data);
  void OnLocalUserJoinRequestAccepted(const ClanPtr& clan) { Tell(EventType::LocalUserEntranceRequestAccepted, clan); }
  void OnLocalUserHasBeenExcluded(const ClanPtr& clan) { Tell(EventType::LocalUserHasBeenExcludedFromClan, clan); }
  void OnLocalUserHasBeenJoinedOpenedClan(const ClanPtr& clan) {
    Tell(EventType::LocalUserHasBeenJoinedOpenedClan, clan);
  }

  // The last of these three that no notice has told yet: only the menu has notices. Then it counts as told.
  struct OwnNews {
    EventType Type;
    ClanPtr Clan;
  };
  std::optional<OwnNews> TakeUntold() { return std::exchange(_untold, std::nullopt); }

 private:
  void Tell(EventType type, const ClanPtr& clan);

  std::optional<OwnNews> _untold;
  int _newRequestsCount = 0;
  int _newEventsMsgsCount = 0;
  std::int64_t _initUnixTime;
  // Times of the last line that was counted, and of the last that each account on this device has seen. After Clean the
  // server tells old lines again; a chat that was open then is closed, and so seen, only after it.
  std::int64_t _lastTold = 0;
  std::map<std::uint32_t, std::int64_t> _lastSeen;
  bool _isToldAgain = false;
};
