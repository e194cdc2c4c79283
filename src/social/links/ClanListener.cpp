/*
 * Sends the player's operations to the clan server and turns what comes back into typed events.
 * Answers enter through OnOperationResponse and other messages through OnEvent. Both switch on the
 * same OperationCode values, so one code can mean two things: Join as an answer sets the clock, as
 * an event it tells that somebody has entered. Raise does the shared work of building a record and
 * telling it. Codes without a case are logged with their data and otherwise ignored.
 */
#include "social/links/ClanListener.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/UnixTime.h"
#include "profile/LocalUser.h"
#include "social/clans/Clan.h"

namespace Vexil::Network::Nexar {

using Clan::OperationCode;
using engine::Log;
using engine::Parameters;
using Key = Clan::ParameterCode;
using enum Clan::OperationCode;

bool ClanListener::OperationRequest(OperationCode operation, int clanID, const std::string& sig) {
  return Peer().Send(operation, {{Key::ClanId, clanID}, {Key::Signature, sig}});
}

bool ClanListener::OperationChatMessage(const std::string& message) {
  return Peer().Send(ChatMsg, {{Key::Message, message}});
}

bool ClanListener::OperationChangeState(int roomID, int ipv4) {
  return Peer().Send(ChangeState, {{Key::RoomId, roomID}, {Key::ServerIpV4, ipv4}});
}

bool ClanListener::OperationGetStates() {
  return Peer().Send(GetStates);
}

// ---- what comes in

template <class Record>
void ClanListener::Raise(const engine::Event<const Record&>& event, const Parameters& data) const {
  // Without handlers the data isn't parsed at all, so errors in it don't show. An empty result
  // from Read raises nothing.
  if (const std::optional<Record> record = event.HasHandlers() ? Read<Record>(data) : std::nullopt) {
    event(*record);
  }
}

void ClanListener::OnOperationResponse(const engine::OperationResponse& response) {
  // A response without parameters is handled as one with an empty dictionary; for GetStates that
  // gives a list with no states.
  const Parameters data = response.Parameters.value_or(Parameters());
  switch (const auto operation = static_cast<OperationCode>(response.OperationCode)) {
    case Join:
      // A refused join leaves the clock as it was. The two cases below don't look at the return
      // code.
      return response.ReturnCode == 0 ? SetClock(data) : void();
    case AcceptInvite:
      return Raise(OnLocalUserJoinRequestAcceptedEvent, data);
    case GetStates:
      return Raise(OnGetStates, data);
    default:
      return Log::Error(Format("[ClanListener.OnOperationResponse(...)] Unprocessed operation={0}. fullData={1}",
                               operation, FullText(response)));
  }
}

void ClanListener::SetClock(const Parameters& data) const {
  const auto answer = Read<Clan::Operations::JoinResponse>(data);
  if (!answer) {
    return;
  }
  // Taken before the clock is set, since the correction is the jump between the two readings: 1000
  // before and 1007 after gives 7. The clock is set even when there is no clan to correct.
  const std::int64_t before = UnixTime::CurrentClanServerTime();
  UnixTime::SetTimeDifferenceWithClanServer(answer->Time);
  if (LocalUser::Clan() == nullptr) {
    return Log::Error(
        "[ClanListener.OnOperationResponse(...)] Can`t apply time correction because LocalUser.Clan is null! "
        "OperationCode.Join");
  }
  LocalUser::Clan()->ApplyClanServerTimeCorrection(UnixTime::CurrentClanServerTime() - before);
}

void ClanListener::OnEvent(const engine::EventData& event) {
  const Parameters& data = event.Parameters;
  switch (const auto change = static_cast<OperationCode>(event.Code)) {
    case Join:
      return Raise(OnJoin, data);
    case AddInvite:
      return Raise(OnAddInvite, data);
    case AcceptInvite:
      return Raise(OnAcceptInvite, data);
    case DeclineInvite:
      return Raise(OnDeclineInvite, data);
    case Remove:
      return Raise(OnRemove, data);
    case ChangeMemberLevel:
      return Raise(OnChangeMemberLevel, data);
    case Leave:
      return Raise(OnLeave, data);
    case ChangeNameTag:
      return Raise(OnChangeNameTag, data);
    case ChangeDescription:
      return Raise(OnChangeDescription, data);
    case BlueprintRequest:
      return Raise(OnBlueprintRequest, data);
    case BlueprintDonate:
      return Raise(OnDonateBlueprint, data);
    case ChangeAccess:
      return Raise(OnChangeAccess, data);
    case ChangeState:
      return Raise(OnChangeState, data);
    case ChatMsg:
      return Raise(OnChatMessage, data);
    case UnJoin:
      return Raise(OnUnjoin, data);
    case Squad:
      // This class has no event to raise for the code, so the record goes straight to the log as
      // text.
      if (const auto record = Read<Clan::Event::EvSquad>(data)) {
        Log::Error(record->ToText());
      }
      return;
    default:
      return Log::Error(
          Format("[ClanListener.OnEvent(...)] Unprocessed event={0}, fullData={1}", change, FullText(event)));
  }
}

}  // namespace Vexil::Network::Nexar
