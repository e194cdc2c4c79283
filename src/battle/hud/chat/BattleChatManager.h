#pragma once

#include <deque>
#include <string>

#include "battle/hud/BattleTypes.h"
#include "engine/core/Event.h"

namespace GameUI::Battle {

// A message, and who the local player was when it came.
struct BattleChatMessage {
  std::uint8_t SenderActorID = 0;
  std::string SenderNickName;
  std::uint8_t SenderTeam = 0;
  std::string Text;
  std::uint8_t TargetTeam = 0;     // 0 = everybody
  std::uint8_t TargetActorID = 0;  // 0 = nobody in particular
  std::uint8_t LocalPlayerTeam = 0;
  std::uint8_t LocalPlayerActorID = 0;
};

// The chat of one battle. The player's own messages come back from the server like all others.
class BattleChatManager : public engine::EventTarget {
 public:
  enum class MsgTargetMode : std::uint8_t { All, Team };

  static constexpr int MAX_HISTORY_SIZE = 15;
  static constexpr int MAX_MESSAGE_LENGTH = 100;

  // Both are kept from battle to battle.
  static MsgTargetMode SelectedBattleMsgTargetMode() { return _targetMode; }
  static void SetSelectedBattleMsgTargetMode(MsgTargetMode mode) { _targetMode = mode; }
  static bool DontDisturbed() { return _dontDisturbed; }
  static void SetDontDisturbed(bool dontDisturb) { _dontDisturbed = dontDisturb; }

  engine::Event<const BattleChatMessage&> OnChatMessageReceivedEvent;

  // The list lives until Unsubscribe.
  BattleChatManager(IBattlePlayersList& battlePlayersCtrl, const BattlePlayerRef& localPlayer, bool hasTeams)
      : _battlePlayersCtrl(battlePlayersCtrl), _localPlayer(localPlayer), _hasTeams(hasTeams) {}

  bool HasTeams() const { return _hasTeams; }
  // What was chosen, but everybody where there are no teams.
  MsgTargetMode TargetMode() const { return _hasTeams ? _targetMode : MsgTargetMode::All; }

  void Subscribe();
  void Unsubscribe();
  // Without what stands in square brackets. False when nothing is left, or there is no connection.
  bool SendChatMessage(const std::string& msgText);
  // Oldest first.
  const std::deque<BattleChatMessage>& History() const { return _history; }

 private:
  void OnChatMessage(std::uint8_t senderActorID, const std::string& text, std::uint8_t targetTeam,
                     std::uint8_t targetActorID);

  inline static MsgTargetMode _targetMode = MsgTargetMode::Team;
  inline static bool _dontDisturbed = false;

  IBattlePlayersList& _battlePlayersCtrl;
  BattlePlayerRef _localPlayer;
  bool _hasTeams;
  std::deque<BattleChatMessage> _history;
};

}  // namespace GameUI::Battle
