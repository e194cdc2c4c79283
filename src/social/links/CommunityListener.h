#pragma once

#include <optional>
#include <vector>

#include "network/realtime/Listener.h"

namespace Vexil::Network::Nexar {

// What the ends of the social and the clan link share.
class CommunityListener : public Listener {
 public:
  CommunityListener() : Listener(engine::ConnectionProtocol::Udp) {}

  // Each connection that ends or fails raises OnDisconnectedEvent once.
  void OnStatusChanged(engine::StatusCode statusCode) override;

 protected:
  // None, with an error line, when the message can't be read.
  template <class Record>
  std::optional<Record> Read(const engine::Parameters& data) const {
    try {
      return Record(data);
    } catch (const engine::Error& error) {
      ReportUnreadable(error);
      return std::nullopt;
    }
  }
  // For the log: without signatures and what players wrote.
  template <class Message>
  static std::string FullText(const Message& message) {
    constexpr int SIGNATURE = 2;
    constexpr int CHAT_TEXT = 100;
    return message.ToText({SIGNATURE, CHAT_TEXT});
  }

 private:
  void ReportUnreadable(const engine::Error& error) const;
};

// None when the key is absent. Throws when it holds anything but an array of dictionaries.
std::optional<std::vector<engine::Parameters>> DictionariesIn(const engine::Parameters& data, engine::ByteKey key);
// Of a value of any type; empty for null.
std::string TextFormOf(const engine::Value& value);

}  // namespace Vexil::Network::Nexar
