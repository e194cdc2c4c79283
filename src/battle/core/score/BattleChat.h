#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string>

#include "foundation/Singleton.h"

class ScorePlayer;

// A log of who has joined and left the battles of this run.
class BattleChat : public Singleton<BattleChat> {
 public:
  enum class MessageType : std::uint8_t { JOINED = 255, LEAVE = 254 };
  struct ChatMessage {
    std::string user;
    std::string message;
    MessageType type;
    float time;         // seconds of the game's time
    std::int16_t team;  // 0 for none
  };
  // Every respawn adds a line, so the oldest ones go.
  static constexpr std::size_t MAX_MESSAGES = 32;

  // Both ignore none.
  static void UserJoined(const std::shared_ptr<ScorePlayer>& player);
  static void UserLeave(const std::shared_ptr<ScorePlayer>& player);

  const std::deque<ChatMessage>& Messages() const { return _messages; }

 private:
  void Add(const ScorePlayer& player, const char* text, MessageType type, std::int16_t team);

  std::deque<ChatMessage> _messages;
};
