/*
 * Keeps the player's copy of the clan in step with the clan server and tells the game what has
 * changed. Server events arrive through ClanListener, are applied to the clan object and are then
 * raised again as this class's own events. Whole readings of the clan come from ClansAjaxManager
 * and replace that object, for example after a lost connection. _hasMissedEvents, _isReading,
 * _hasHeardChange and _giftsInDoubtUntil decide when a reading is needed and whether its answer
 * may still be used.
 */
#include "social/links/ClanNetworkManager.h"

#include "data/config/Configuration.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "foundation/Listening.h"
#include "foundation/UnixTime.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/GMNetworkManager.h"
#include "profile/DurationManager.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/PlayerReload.h"
#include "social/ChatText.h"
#include "social/clans/ClansAjaxManager.h"
#include "social/links/ClanListener.h"
#include "ui/framework/popups/PopupManager.h"

REGISTER(ClanNetworkManager)

using namespace ClansLogic::ClanEvent;
using ClansLogic::ClanExtended;
using ClansLogic::MemberPtr;
using engine::Log;
using Vexil::Network::Nexar::ClanListener;

ClanNetworkManager::ClanNetworkManager() : CommunityLink(Vexil::Network::Config::ServerNetworkType::Clan) {}

auto ClanNetworkManager::MakeListener() const -> std::unique_ptr<Listener> {
  return std::make_unique<ClanListener>();
}

// The cast is unchecked and holds because MakeListener creates a ClanListener; the two have to
// change together.
ClanListener& ClanNetworkManager::Link() const {
  return static_cast<ClanListener&>(BaseListener());
}

const ClansLogic::ClanPtr& ClanNetworkManager::Clan() {
  return LocalUser::Clan();
}

void ClanNetworkManager::Dispose() {
  _hasMissedEvents = false;
  // While this is true Refresh returns at once, so leaving it set would block further readings.
  _isReading = false;
  _unheardLine.clear();
  _notifications.Clean();
  _notifications.TakeUntold();
  CommunityLink::Dispose();
}

// ---- into the clan's room

bool ClanNetworkManager::Connect() {
  return LocalUser::Level() >= Configuration::MinLevelToEnterClan() && CommunityLink::Connect();
}

void ClanNetworkManager::OnLost() {
  _hasMissedEvents = true;
  OnDisconnectedFromServerEvent();
}

void ClanNetworkManager::OnConnected() {
  OnConnectedServerEvent();
  // The exchange stands first, so the flag is cleared even when there is no clan. With the flag
  // unset nothing was missed, and the room is entered without a reading.
  if (std::exchange(_hasMissedEvents, false) && Clan() != nullptr) {
    ClansAjaxManager::Instance().GetClanInfo(Clan()->ClanID(), std::bind_front(&ClanNetworkManager::CatchUp, this));
  } else {
    EnterRoom();
  }
}

// The server keeps no events for those who are away.
void ClanNetworkManager::CatchUp(const ClanPtr& fresh) {
  // This copy keeps the old clan alive while SetClan or the removal below takes it from the
  // player.
  const ClanPtr clan = Clan();
  if (clan == nullptr) {
    return;
  }
  // Done ahead of the other checks, because states from before the break are out of date whichever
  // way this goes on. EnterRoom asks for them anew.
  for (const auto& [id, member] : clan->Members()) {
    member->ForgetState();
  }
  if (fresh == nullptr) {
    // The web server is away, and lets nobody into a room. It is asked until it is back.
    return PlayerReload::Load([](const auto* record) { ClansAjaxManager::Follow(record, [] {}); });
  }
  // The player has changed clans while the answer was on its way, so the answer is dropped and the
  // room of his present clan is entered.
  if (fresh->ClanID() != clan->ClanID()) {
    return EnterRoom();
  }
  // A reading without the player means that he is no longer a member. It is handled like a
  // removal, and no room is entered.
  if (const MemberPtr self = LocalUser::ClanMember(); self != nullptr && fresh->GetMember(self->UserID()) == nullptr) {
    _notifications.OnLocalUserHasBeenExcluded(clan);
    return OnMemberExcluded(self);
  }
  // The second argument is false where the same clan is reread and true where the player comes
  // into one. EnterRoom has to follow, because it joins with the clan that is set now.
  LocalUser::SetClan(fresh, false);
  EnterRoom();
  OnClanRefreshedEvent();
}

void ClanNetworkManager::EnterRoom() {
  ClansAjaxManager::Instance().JoinRoom(Clan(), [this](bool hasEntered) {
    if (hasEntered) {
      SendMemberChangedState();
      SendGetMembersStates();
    }
  });
}

// A change that is told while the answer is on its way may be missing in it: then the clan is read once more.
void ClanNetworkManager::Refresh() {
  // The null check comes first: without a clan, _isReading would be set with no answer to clear
  // it. One reading runs at a time, and calls made meanwhile do nothing.
  if (Clan() == nullptr || std::exchange(_isReading, true)) {
    return;
  }
  _hasHeardChange = false;
  ClansAjaxManager::Instance().GetClanInfo(Clan()->ClanID(), [this](const ClanPtr& fresh) {
    // Cleared before the nested Refresh, which would otherwise return at once. If a leave is heard
    // between request and answer, this answer is dropped and the clan is read again, until an
    // answer comes with no change heard meanwhile.
    _isReading = false;
    if (_hasHeardChange) {
      return Refresh();
    }
    // Who is out of it hears so by an event.
    if (fresh != nullptr && Clan() != nullptr && Clan()->ClanID() == fresh->ClanID() &&
        fresh->GetMember(LocalUser::UserID()) != nullptr) {
      DoubtGifts();
      LocalUser::SetClan(fresh, false);
      SendGetMembersStates();  // for those who are new to him
      OnClanRefreshedEvent();
    }
  });
}

void ClanNetworkManager::LoadStock() {
  DoubtGifts();
  PlayerReload::LoadBlueprints();
}

// They are counted by their events, and one that is told soon after a reading may be in it already.
void ClanNetworkManager::DoubtGifts() {
  constexpr float SOON = 10;
  // With RealNow at 100, gifts told before 110 are in doubt; one at exactly 110 is not, as the
  // comparison is strict.
  _giftsInDoubtUntil = engine::Time::RealNow() + SOON;
}

void ClanNetworkManager::OnLocalUserAccepted(int clanID) {
  // Who accepts somebody else gets this answer too.
  if (clanID == 0 || (Clan() != nullptr && Clan()->ClanID() == clanID)) {
    return;
  }
  _notifications.Clean();
  // The clan becomes the player's after two answers: the reading, then the entry to its room. A
  // failed reading is handed to EnterLater; a refused entry leaves the player's clan unset here.
  ClansAjaxManager::Instance().GetClanInfo(clanID, [this, clanID](const ClanPtr& clan) {
    if (clan == nullptr) {
      return ClansAjaxManager::EnterLater(clanID);
    }
    ClansAjaxManager::Instance().JoinRoom(clan, [this, clan](bool hasEntered) {
      if (hasEntered) {
        LocalUser::SetClan(clan, true);
        _notifications.OnLocalUserJoinRequestAccepted(Clan());
        SendMemberChangedState();
      }
    });
  });
}

// ---- what comes in

void ClanNetworkManager::Listen(bool listens) {
  SetListening(listens, Link().OnJoin, this, &ClanNetworkManager::OnJoin);
  SetListening(listens, Link().OnGetStates, this, &ClanNetworkManager::OnStates);
  SetListening(listens, Inventory::OnLoad, this, &ClanNetworkManager::DoubtGifts);
  Hear(listens, Link().OnLocalUserJoinRequestAcceptedEvent,
       [this](const auto& answer) { OnLocalUserAccepted(answer.ClanID); });
  ListenToChanges(listens);
}

void ClanNetworkManager::ListenToChanges(bool listens) {
  ClanListener& link = Link();
  // The handlers outlive this call, so apply is captured by value and the references to link and
  // to these helpers stay out of what is stored.
  const auto hear = [&](auto& source, auto apply) {
    Hear(listens, source, [apply](const auto& data) {
      if (const ClanPtr clan = Clan()) {  // held, since the event may take it from the player
        apply(*clan, data);
      } else {
        Log::Error(Format("[ClanNetworkManager] Local user clan is null. data={0}", data));
      }
    });
  };
  // For what a reading of the clan tells too.
  const auto on = [&](auto& source, auto apply) {
    hear(source, [this, apply](ClanExtended& clan, const auto& data) {
      // Set before apply, since apply may call Refresh, which clears the flag for its new reading.
      // Set afterwards, it would void that reading too. Chat, state changes and EvUnjoin go
      // through hear and void none.
      _hasHeardChange = true;
      apply(clan, data);
    });
  };

  hear(link.OnChatMessage, [this](ClanExtended& clan, const EvChatMessage& data) {
    if (const auto message = clan.ProcessChatMessage(data)) {
      if (data.UserID == LocalUser::UserID()) {
        _unheardLine.clear();
      }
      _notifications.ProcessChatEvent(data);
      OnMessageReceivedEvent(message);
    }
  });
  on(link.OnBlueprintRequest, [this](ClanExtended& clan, const EvBlueprintRequest& data) {
    if (const auto request = clan.AddBlueprintRequest(data)) {
      DurationManager::Instance().Add(Clan());
      _notifications.ProcessChatEvent(data);
      OnBlueprintRequestedEvent(request);
    }
  });
  on(link.OnDonateBlueprint, [this](ClanExtended& clan, const EvDonateBlueprint& data) {
    const ClansLogic::ClanBlueprintDonation donation(data);
    const auto request = clan.ProcessBlueprintDonation(donation);
    if (engine::Time::RealNow() < _giftsInDoubtUntil) {
      Refresh();
      // A request that this gift has filled is left out by a reading that came before the event: it may be his.
      if (request == nullptr || request->IsLocalUserRequest() || donation.IsDonatorALocalUser()) {
        // A gift between two other members skips this when its request is found. LoadStock also
        // restarts the doubt: called at 105, it lasts until 115.
        LoadStock();
      }
    }
    if (request != nullptr) {
      _notifications.ProcessChatEvent(data);
      OnBlueprintDonatedEvent(donation, request);
    }
  });

  on(link.OnAddInvite, [this](ClanExtended& clan, const EvAddInvite& data) {
    if (const auto request = clan.ProcessEntranceRequest(data)) {
      _notifications.ProcessInvitationAdded(data);
      OnInviteAddedEvent(request);
    }
  });
  on(link.OnAcceptInvite, [this](ClanExtended& clan, const EvAcceptInvite& data) {
    const auto change = clan.ProcessEntraceRequestAccepted(data);
    if (change.Member != nullptr) {
      _notifications.ProcessChatEvent(data);
      OnInviteAcceptedEvent(change.Request, change.Member);
    }
    if (change.Record != nullptr) {
      OnAddedInviteAcceptedEvent(change.Record);
    }
  });
  on(link.OnDeclineInvite, [this](ClanExtended& clan, const EvDeclineInvite& data) {
    if (const auto request = clan.ProcessEntranceRequestRejected(data)) {
      OnInviteRejectedEvent(request);
    }
  });

  on(link.OnChangeNameTag, [this](ClanExtended& clan, const EvChangeNameTag& data) {
    if (clan.ProcessNameAndTagChanging(data)) {
      OnNameAndTagChangedEvent();
    }
  });
  on(link.OnChangeDescription, [this](ClanExtended& clan, const EvChangeDescription& data) {
    if (clan.ProcessDescriptionChanging(data)) {
      OnDescChangedEvent();
    }
  });
  on(link.OnChangeAccess, [this](ClanExtended& clan, const EvChangeAccess& data) {
    if (clan.ProcessClanAccessRulesChanging(data)) {
      OnClanAccessRulesChangedEvent();
    }
  });

  on(link.OnChangeMemberLevel, [this](ClanExtended& clan, const EvChangeMemberLevel& data) {
    if (const MemberPtr member = clan.ProcessMemberAccessLevelChanging(data)) {
      OnMemberAccessLevelChangedEvent(member);
    }
  });
  on(link.OnLeave, [this](ClanExtended& clan, const EvLeave& data) {
    const auto change = clan.ProcessMemberLeaving(data);
    if (change.Member != nullptr) {
      _notifications.ProcessChatEvent(data);
      OnMemberGone(change.Member, OnClanMemberLeftEvent);
    }
    if (change.Record != nullptr) {
      OnAddedClanMemberLeftEvent(change.Record);
    }
  });
  on(link.OnRemove, [this](ClanExtended& clan, const EvRemove& data) {
    const auto change = clan.ProcessMemberRemoval(data);
    if (change.Member != nullptr) {
      // Told before OnMemberExcluded, which takes the clan from the player if he is the one
      // removed; Clan() would be null by then.
      _notifications.ProcessMemberRemoved(data, Clan());
      OnMemberExcluded(change.Member);
    }
    if (change.Record != nullptr) {
      OnAddedClanMemberRemovedEvent(change.Record);
    }
  });
  hear(link.OnChangeState, [this](ClanExtended& clan, const EvChangeState& data) {
    const MemberPtr member = clan.GetMember(data.UserID);
    if (member == nullptr) {
      Log::Error(Format("[ClanNetworkManager] Cant find member with id {0} in clan {1}", data.UserID, clan));
    } else if (member->UpdateState(data.UserID, true, data.RoomId, data.ServerIpV4, data.Time)) {
      OnMemberStateChangedEvent(member);
    }
  });
  hear(link.OnUnjoin, [this](ClanExtended& clan, const EvUnjoin& data) {
    const MemberPtr member = clan.GetMember(data.UserID);
    // The zeros stand for no room and no server, as the member is offline.
    if (member != nullptr && member->UpdateState(data.UserID, false, 0, 0, data.Time)) {
      OnMemberStateChangedEvent(member);
    }
  });
}

void ClanNetworkManager::OnMemberGone(const MemberPtr& member, const Told<ClansLogic::ClanMember>& event) {
  if (member->UserID() == LocalUser::UserID()) {
    // The player's clan is removed before the event is raised, so its handlers find him without
    // one. The caller chooses the event: left or removed.
    LocalUser::RemoveClan(true);
    _unheardLine.clear();
    _notifications.Clean();
  }
  event(member);
}

void ClanNetworkManager::OnMemberExcluded(const MemberPtr& member) {
  // Copied beforehand, because the popup needs the clan that OnMemberGone may take away.
  const ClanPtr clan = Clan();
  OnMemberGone(member, OnClanMemberRemovedEvent);
  if (member->UserID() == LocalUser::UserID()) {
    GameUI::PopupManager::Instance()->ShowExcludedFromClanWarningPopup(clan.get());
  }
}

void ClanNetworkManager::OnJoin(const EvJoin& data) {
  // Not wrapped in hear, as the player's own join may come while he has no clan. The clan is then
  // read first, and data is captured by copy to last until the answer. Somebody else's join is
  // ignored in that state.
  if (Clan() != nullptr) {
    ApplyJoining(data);
  } else if (data.UserID == LocalUser::UserID()) {
    ClansAjaxManager::Instance().GetClanInfo(data.ClanID, [this, data](const ClanPtr& clan) {
      if (clan != nullptr) {
        LocalUser::SetClan(clan, true);
        ApplyJoining(data);
      }
    });
  }
}

void ClanNetworkManager::ApplyJoining(const EvJoin& data) {
  const auto change = Clan()->ProcessJoiningToClan(data);
  const bool isPlayer = data.UserID == LocalUser::UserID();
  // A join that yields no new Member voids no reading, unless it is the player's. For him the flag
  // matters when a reading is already running: Refresh below then does nothing, and the flag makes
  // that reading repeat.
  _hasHeardChange |= isPlayer || change.Member != nullptr;
  if (isPlayer) {
    SendMemberChangedState();
    // Until now he wasn't heard, and what has happened since he read the clan was told to the others only.
    _isLineOnItsWay = false;
    Refresh();
    LoadStock();
  }
  if (change.Member != nullptr) {
    _notifications.ProcessChatEvent(data);
    OnNewMemberJoinedEvent(change.Member);
  }
  if (change.Record != nullptr) {
    OnAddedNewMemberJoinedEvent(change.Record);
  }
}

void ClanNetworkManager::OnStates(const Vexil::Network::Nexar::Clan::Operations::GetStatesResponse& data) {
  if (Clan() == nullptr) {
    return;
  }
  // Members missing from the list keep the state they had, and ids not found in the clan are
  // skipped. One event is raised for the whole list instead of one for each member.
  for (const auto& state : data.States) {
    if (const MemberPtr member = Clan()->GetMember(state.MemberId)) {
      member->UpdateState(state.MemberId, true, state.RoomId, state.ServerIpv4, UnixTime::CurrentClanServerTime());
    }
  }
  OnMembersStatesUpdatedEvent();
}

// ---- what goes out

bool ClanNetworkManager::SendChatMessage(const std::string& message) {
  const std::optional<std::string> text =
      ChatTextToSend(message, MAX_CHAT_MESSAGE_LENGTH, "ClanNetworkManager.SendChatMessage");
  // The text is kept even when sending fails, until the player's own line comes back or he leaves
  // the clan. A message that yields no text empties it, and nothing is sent.
  _unheardLine = text.value_or("");
  _isLineOnItsWay = text && Link().OperationChatMessage(*text);
  return _isLineOnItsWay;
}

bool ClanNetworkManager::SendMemberChangedState(int roomID, int serverIPV4) {
  return Link().OperationChangeState(roomID, serverIPV4);
}

void ClanNetworkManager::SendMemberChangedState() {
  const BattlePlace place = CurrentBattlePlace();
  SendMemberChangedState(place.RoomID, place.ServerIPV4);
}

bool ClanNetworkManager::SendGetMembersStates() {
  return Link().OperationGetStates();
}

void ClanNetworkManager::SendRequest(Vexil::Network::Nexar::Clan::OperationCode requestCode, int clanID,
                                     const std::string& req) {
  Link().OperationRequest(requestCode, clanID, req);
}

void ClanNetworkManager::SendSetClan(const std::string& sig) {
  // Goes over the connection of GMNetworkManager and not over the clan link that SendRequest uses.
  ConnectionManager::GMNetworkManager().SetClanRequest(sig);
}
