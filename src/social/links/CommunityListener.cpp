/*
 * Turns status changes of the peer into the two connection events, and unpacks values whose type
 * in a message may vary.
 */
#include "social/links/CommunityListener.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"

namespace Vexil::Network::Nexar {

using engine::Log;
using engine::Parameters;

void CommunityListener::OnStatusChanged(engine::StatusCode statusCode) {
  using enum engine::StatusCode;
  switch (statusCode) {
    case Connect:
      return OnConnectedEvent();
    case Disconnect:
      return OnDisconnectedEvent(NameOf(statusCode));
    // Raises nothing by itself: OnDisconnectedEvent comes from Disconnect alone, so a timeout that
    // is followed by Disconnect counts as one loss.
    case TimeoutDisconnect:
      return;
    case DisconnectByServer:
    case DisconnectByServerUserLimit:
    case DisconnectByServerLogic:
      return Log::Error(Format("[{0}] StatusCode: {1}", ClassName(), statusCode));
    default:
      return Log::Error(Format("[{0}.OnStatusChanged(...)] Unprocessed status={1}", ClassName(), statusCode));
  }
}

void CommunityListener::ReportUnreadable(const engine::Error& error) const {
  Log::Error(Format("[{0}] A message can't be read. {1}", ClassName(), error.Message()));
}

std::optional<std::vector<Parameters>> DictionariesIn(const Parameters& data, engine::ByteKey key) {
  const engine::Value* array = data.Look(key);
  if (array == nullptr) {
    return std::nullopt;
  }
  // The array comes either typed as dictionaries or as loose values that each hold one; the loop
  // unwraps the second form. An empty array gives an empty vector, which differs from an absent
  // key.
  if (array->Is<std::vector<Parameters>>()) {
    return array->Get<std::vector<Parameters>>();
  }
  std::vector<Parameters> dictionaries;
  for (const engine::Value& element : array->Get<std::vector<engine::Value>>()) {
    dictionaries.push_back(element.Get<Parameters>());
  }
  return dictionaries;
}

std::string TextFormOf(const engine::Value& value) {
  return value.IsNull() ? std::string() : value.ToText();
}

}  // namespace Vexil::Network::Nexar
