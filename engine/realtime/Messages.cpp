/*
 * Turns the log-in, operations, responses and events into bytes for the wire and back, and the
 * last three into text. Each writer puts the kind of the message in front through Begin; the
 * readers start after that byte, which their caller must have taken already to choose among them.
 * Fields carry no names on the wire, so a reader takes them in just the order of its writer, and a
 * change to one needs the same change to the other.
 */
#include "engine/realtime/Messages.h"

#include <fmt/format.h>

#include "engine/core/Error.h"
#include "engine/realtime/Protocol.h"

namespace engine {
namespace {

// The operators below return it by reference, so it has to outlive every call; a local Value would
// dangle.
const Value NONE;

void Begin(WireWriter& out, MessageKind kind) {
  out.Write(static_cast<std::uint8_t>(kind));
}

}  // namespace

std::string OperationRequest::ToText(std::initializer_list<int> moreSecretKeys) const {
  return fmt::format("OperationRequest {}: {}", OperationCode, Parameters.ToText(moreSecretKeys));
}

// Has is asked first, so a missing key or a response without parameters gives NONE and never
// reaches At.
const Value& OperationResponse::operator[](ByteKey key) const {
  return Parameters && Parameters->Has(key) ? Parameters->At(key) : NONE;
}

std::string OperationResponse::ToText(std::initializer_list<int> moreSecretKeys) const {
  return fmt::format("OperationResponse {}: ReturnCode={}, DebugMessage={}, Parameters={}", OperationCode, ReturnCode,
                     DebugMessage.value_or("null"), Parameters ? Parameters->ToText(moreSecretKeys) : "null");
}

const Value& EventData::operator[](ByteKey key) const {
  return Parameters.Has(key) ? Parameters.At(key) : NONE;
}

std::string EventData::ToText(std::initializer_list<int> moreSecretKeys) const {
  return fmt::format("Event {}: {}", Code, Parameters.ToText(moreSecretKeys));
}

void Write(WireWriter& out, const LogInMessage& logIn) {
  Begin(out, MessageKind::LogIn);
  out.Write(PROTOCOL_VERSION);
  Encode(out, Value(logIn.Application));
  Encode(out, logIn.Data);
}

void Write(WireWriter& out, const OperationRequest& request) {
  WriteOperation(out, request.OperationCode, request.Parameters);
}

void WriteOperation(WireWriter& out, std::uint8_t code, const Parameters& parameters) {
  Begin(out, MessageKind::Operation);
  out.Write(code);
  Encode(out, parameters);
}

// The optional parts still leave a mark: a missing DebugMessage goes out as a null Value, missing
// Parameters as a false flag with nothing behind it. ReadResponse relies on both.
void Write(WireWriter& out, const OperationResponse& response) {
  Begin(out, MessageKind::Response);
  out.Write(response.OperationCode, response.ReturnCode);
  Encode(out, response.DebugMessage ? Value(*response.DebugMessage) : Value());
  out.Write(response.Parameters.has_value());
  if (response.Parameters) {
    Encode(out, *response.Parameters);
  }
}

void Write(WireWriter& out, const EventData& event) {
  Begin(out, MessageKind::Event);
  out.Write(event.Code);
  Encode(out, event.Parameters);
}

// Serves the kinds whose whole content is one number: a GoodBye for StatusCode::Disconnect is kind
// 3, then 1025.
void WriteNumber(WireWriter& out, MessageKind kind, std::int32_t number) {
  Begin(out, kind);
  out.Write(number);
}

void WriteMessage(WireWriter& out, const Value& message) {
  Begin(out, MessageKind::Message);
  Encode(out, message);
}

// The version is checked before anything else is decoded, since what follows may be laid out
// differently in another one.
LogInMessage ReadLogIn(WireReader& in) {
  if (in.Read<std::uint8_t>() != PROTOCOL_VERSION) {
    throw ParseError("The client speaks another version of the protocol");
  }
  const Value application = Decode(in);
  return {application.Get<std::string>(), Decode(in)};
}

OperationRequest ReadOperation(WireReader& in) {
  const std::uint8_t code = in.Read<std::uint8_t>();
  return {code, DecodeParameters(in)};
}

OperationResponse ReadResponse(WireReader& in) {
  OperationResponse response;
  in.Read(response.OperationCode, response.ReturnCode);
  const Value debugMessage = Decode(in);
  // Null means that no message was given; an empty text is still a message.
  if (!debugMessage.IsNull()) {
    response.DebugMessage = debugMessage.Get<std::string>();
  }
  if (in.Read<bool>()) {
    response.Parameters = DecodeParameters(in);
  }
  return response;
}

EventData ReadEvent(WireReader& in) {
  const std::uint8_t code = in.Read<std::uint8_t>();
  return {code, DecodeParameters(in)};
}

}  // namespace engine
