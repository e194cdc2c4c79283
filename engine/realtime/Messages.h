#pragma once

#include <optional>
#include <string>

#include "engine/realtime/Values.h"
#include "engine/reflect/Enum.h"

namespace engine {

enum class ConnectionProtocol { Udp = 0, Tcp = 1 };

NAMED_ENUM(PeerState, Disconnected = 0, Connecting = 1, Connected = 3, Disconnecting = 4, Initialising = 10)

// What happens to a connection. Every one that ends, and every attempt that fails, ends with exactly one Disconnect.
NAMED_ENUM(StatusCode, SecurityExceptionOnConnect = 1022, ExceptionOnConnect = 1023, Connect = 1024, Disconnect = 1025,
           Exception = 1026, SendError = 1030, TimeoutDisconnect = 1040, DisconnectByServer = 1041,
           DisconnectByServerUserLimit = 1042, DisconnectByServerLogic = 1043)

NAMED_ENUM(DebugLevel, Off = 0, Error = 1, Warning = 2, Info = 3, All = 5)

// What a client asks of a server.
struct OperationRequest {
  std::uint8_t OperationCode = 0;
  engine::Parameters Parameters;

  std::string ToText(std::initializer_list<int> moreSecretKeys = {}) const;
};

// The server's answer to an operation; it may also come unasked.
struct OperationResponse {
  std::uint8_t OperationCode = 0;
  std::int16_t ReturnCode = 0;
  std::optional<std::string> DebugMessage;
  std::optional<engine::Parameters> Parameters;

  // Null when there is no such parameter.
  const Value& operator[](ByteKey key) const;
  std::string ToText(std::initializer_list<int> moreSecretKeys = {}) const;
};

// Something that the server tells by itself.
struct EventData {
  std::uint8_t Code = 0;
  engine::Parameters Parameters;

  // Null when there is no such parameter.
  const Value& operator[](ByteKey key) const;
  std::string ToText(std::initializer_list<int> moreSecretKeys = {}) const;
};

}  // namespace engine
