/*
 * Writes a translated line for each player who joins or leaves into one bounded log, stamped with
 * the game's time.
 */
#include "battle/core/score/BattleChat.h"

#include "battle/core/score/ScorePlayer.h"
#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "ui/menu/LanguageManager.h"

void BattleChat::UserJoined(const std::shared_ptr<ScorePlayer>& player) {
  if (player == nullptr) {
    return;
  }
  // The last argument is the team number kept with the message: 1 for Swat, 2 for Terror and 0 for
  // no team.
  if (player->Team() == BattleTeam::Swat) {
    Instance().Add(*player, "Player {0} has joined the Red Squad", MessageType::JOINED, 1);
  } else if (player->Team() == BattleTeam::Terror) {
    Instance().Add(*player, "Player {0} has joined the Blue Squad", MessageType::JOINED, 2);
  } else {
    Instance().Add(*player, "Player {0} has joined the battle", MessageType::JOINED, 0);
  }
}

void BattleChat::UserLeave(const std::shared_ptr<ScorePlayer>& player) {
  if (player != nullptr) {
    Instance().Add(*player, "Player {0} has fled out the battle", MessageType::LEAVE, 0);
  }
}

void BattleChat::Add(const ScorePlayer& player, const char* text, MessageType type, std::int16_t team) {
  // Room is made before the push, so the 33rd line drops the first.
  if (_messages.size() == MAX_MESSAGES) {
    _messages.pop_front();
  }
  const std::string name = player.UserName();
  // The text is translated first and the name filled in after, so the translation has to keep the
  // {0}.
  _messages.push_back({name, Format(LanguageManager::GetText(text), name), type, engine::Time::Now(), team});
}
