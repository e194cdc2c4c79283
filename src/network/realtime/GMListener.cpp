/*
 * Turns what the peer reports about the game-logic link into typed events, and sends signed
 * operations the other way. An incoming event is first unpacked into a GameLogicEvent, then
 * handled by its code as an error or a save. Status changes are reduced to connected, connection
 * error and disconnected, with _cause carrying the reason from an earlier status to the closing
 * Disconnect.
 */
#include "network/realtime/GMListener.h"

#include "boot/Auth.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"

namespace Vexil::Network::Nexar {

using engine::Log;
using engine::StatusCode;
using enum GM::GameLogicClientParameterCode;

GameLogicEvent::GameLogicEvent(const engine::EventData& event) : PlayerAuthID(event.Parameters.Get<int>(AuthID)) {
  // The full name is needed because the member Data hides the enumerator brought in by using enum.
  event.Parameters.Read(GM::GameLogicClientParameterCode::Data, Data);
}

bool GMListener::OperationRequest(GM::OperationCode code, const std::string& signature) {
  return OpCustom(static_cast<std::uint8_t>(code), {{Signature, signature}});
}

void GMListener::OnOperationResponse(const engine::OperationResponse& response) {
  const auto code = static_cast<GM::OperationCode>(response.OperationCode);
  if (response.ReturnCode == 0 && code == GM::OperationCode::BuyBooster) {
    OnBuyBoosterDoneEvent();
  } else if (response.ReturnCode == 0 && code == GM::OperationCode::BuyGrenade) {
    OnBuyGrenadeDoneEvent();
  } else {
    Log::Info(Format("[GMListener] OnOperationResponse OperationCode={0}  ReturnCode={1}", code, response.ReturnCode));
  }
}

void GMListener::OnStatusChanged(StatusCode statusCode) {
  switch (statusCode) {
    case StatusCode::Connect:
      return OnConnectedEvent();
    // Every connection ends with exactly one of these, after the cause if there is one.
    case StatusCode::Disconnect:
      // TimeoutDisconnect followed by Disconnect hands over the name TimeoutDisconnect. The
      // exchange resets _cause, so the next plain Disconnect isn't blamed on that timeout.
      return OnDisconnectedEvent(NameOf(std::exchange(_cause, StatusCode::Disconnect)));
    case StatusCode::Exception:
      _cause = statusCode;
      return OnConnectionErrorEvent(NameOf(statusCode));
    case StatusCode::SecurityExceptionOnConnect:
    case StatusCode::ExceptionOnConnect:
    case StatusCode::TimeoutDisconnect:
    case StatusCode::DisconnectByServer:
    case StatusCode::DisconnectByServerUserLimit:
    case StatusCode::DisconnectByServerLogic:
      // Only remembered, not announced, so that one loss doesn't run the disconnect handlers
      // twice.
      _cause = statusCode;
      return;
    default:
      return;
  }
}

void GMListener::OnEvent(const engine::EventData& event) {
  const GameLogicEvent record(event);
  switch (static_cast<GM::EventCode>(event.Code)) {
    case GM::EventCode::Error: {
      // Throws when the event came without Data, so handlers don't see an error that has no type.
      const auto type = static_cast<GM::GameLogicErrorType>(record.Data.value().Get<std::uint8_t>(ErrorType));
      std::string message;
      record.Data->Read(ErrorMessage, message);
      if (OnError.HasHandlers()) {
        OnError(type, message);
      } else {
        Log::Error(Format("[GMListener] OnEvent=OnError errorType:{0} msg:{1}", type, message));
      }
      return;
    }
    case GM::EventCode::Save:
      if (static_cast<std::uint32_t>(record.PlayerAuthID) != Auth::UserID()) {
        return Log::Error(Format("[GMListener] A save of user {0} is ignored", record.PlayerAuthID));
      }
      return OnSave(record.Data.value());
    default:
      Log::Error(Format("[GMListener] OnEvent {0}", event));
  }
}

}  // namespace Vexil::Network::Nexar
