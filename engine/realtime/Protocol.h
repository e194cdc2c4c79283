#pragma once

#include "engine/realtime/Messages.h"
#include "engine/realtime/Wire.h"

namespace engine {

// The messages between a Peer and a ServerHost. The first byte says which it is.
enum class MessageKind : std::uint8_t {
  LogIn,       // version, application, data; always the client's first
  Welcome,     // the server's clock
  ServerTime,  // the server's clock, after it was set
  GoodBye,     // the reason; always the last
  Operation,
  Response,
  Event,
  Message,
};

constexpr std::uint8_t PROTOCOL_VERSION = 1;

struct LogInMessage {
  std::string Application;
  Value Data;
};

void Write(WireWriter& out, const LogInMessage& logIn);
void Write(WireWriter& out, const OperationRequest& request);
void Write(WireWriter& out, const OperationResponse& response);
void Write(WireWriter& out, const EventData& event);
void WriteNumber(WireWriter& out, MessageKind kind, std::int32_t number);
void WriteOperation(WireWriter& out, std::uint8_t code, const Parameters& parameters);
void WriteMessage(WireWriter& out, const Value& message);

// What follows the kind.
LogInMessage ReadLogIn(WireReader& in);
OperationRequest ReadOperation(WireReader& in);
OperationResponse ReadResponse(WireReader& in);
EventData ReadEvent(WireReader& in);

}  // namespace engine
