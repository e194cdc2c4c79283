/*
 * Passes chat between the battle connection and the HUD. Outgoing text is cleaned and addressed in
 * SendChatMessage; incoming text is filtered, cleaned, stored in a bounded history and then
 * announced by an event. Sending stores nothing, so the player's own line appears when the server
 * returns it.
 */
#include "battle/hud/chat/BattleChatManager.h"

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/core/IBattlePlayersList.h"
#include "foundation/Utils.h"
#include "matchmaking/BattleServerConnectionController.h"

namespace GameUI::Battle {

namespace {

// Strips before cutting, so tags don't use up the limit: 120 characters with 30 of markup leave
// 90, uncut.
std::string Plain(const std::string& text) {
  return Vexil::Utils::Truncate(Vexil::Utils::StripBBCode(text), BattleChatManager::MAX_MESSAGE_LENGTH);
}

std::uint8_t TeamOf(const BattlePlayerRef& player) {
  return player ? static_cast<std::uint8_t>(player->Team()) : 0;
}

}  // namespace

// Does nothing without a connection and doesn't try again, so the connection must exist first.
void BattleChatManager::Subscribe() {
  if (const auto connection = BattleServerConnectionController::Instance()) {
    connection->OnChatMessageEvent.Add(this, &BattleChatManager::OnChatMessage);
  }
}

void BattleChatManager::Unsubscribe() {
  if (const auto connection = BattleServerConnectionController::Instance()) {
    connection->OnChatMessageEvent.Remove(this, &BattleChatManager::OnChatMessage);
  }
}

bool BattleChatManager::SendChatMessage(const std::string& msgText) {
  const std::string text = Plain(msgText);
  const auto connection = BattleServerConnectionController::Instance();
  return !text.empty() && connection &&
         connection->SendChatMessage(text, TargetMode() == MsgTargetMode::Team ? TeamOf(_localPlayer) : 0);
}

void BattleChatManager::OnChatMessage(std::uint8_t senderActorID, const std::string& text, std::uint8_t targetTeam,
                                      std::uint8_t targetActorID) {
  // Where all fight all, they carry the same team's number.
  if (!_hasTeams) {
    targetTeam = 0;
  }
  const std::uint8_t ownActorID = _localPlayer->ActorID();
  const std::uint8_t ownTeam = TeamOf(_localPlayer);
  // What is dropped here never enters the history, so ending "do not disturb" later won't bring it
  // back.
  if ((_dontDisturbed && senderActorID != ownActorID) || (targetTeam != 0 && targetTeam != ownTeam) ||
      (targetActorID != 0 && targetActorID != ownActorID)) {
    return;
  }
  const BattlePlayerRef sender = _battlePlayersCtrl.GetPlayer(senderActorID);
  // A sender who isn't in the list still gets a line, with team 0.
  const BattleChatMessage message{senderActorID,
                                  sender ? sender->UserName() : "Error!",
                                  _hasTeams ? TeamOf(sender) : std::uint8_t{0},
                                  Plain(text),
                                  targetTeam,
                                  targetActorID,
                                  ownTeam,
                                  ownActorID};
  if (std::ssize(_history) == MAX_HISTORY_SIZE) {
    _history.pop_front();
  }
  // Stored before the event, because HUDChatPanel reads the history while handling it.
  _history.push_back(message);
  OnChatMessageReceivedEvent(message);
}

}  // namespace GameUI::Battle
