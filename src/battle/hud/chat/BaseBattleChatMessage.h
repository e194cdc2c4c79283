/*
 * Declares the row that shows one chat message in a single label, and the variant that
 * HUDChatPanel lists in its window. The message type is only forward-declared, which is enough for
 * a reference.
 */
#pragma once

#include "battle/hud/BattleTypes.h"
#include "engine/core/Object.h"
#include "engine/math/Colour.h"

namespace GameUI::Battle {

struct BattleChatMessage;

// One line of the chat: who says what to whom.
class BaseBattleChatMessage : public engine::Component {
 public:
  // Rewrites the whole label, so a row can be filled again with another message.
  virtual void Fill(const BattleChatMessage& m);

 private:
  engine::Ref<engine::Label> _label;
  engine::Colour _localUserSenderColor = engine::Colour::FromBytes(255, 220, 80);
  engine::Colour _teammateSenderColor = engine::Colour::FromBytes(76, 195, 255);
  engine::Colour _enemySenderColor = engine::Colour::FromBytes(255, 106, 89);
  engine::Colour _targetAllColor = engine::Colour::White();
  // Same bytes as for a teammate's name, but a separate field.
  engine::Colour _targetTeamColor = engine::Colour::FromBytes(76, 195, 255);

  COMPONENT(BaseBattleChatMessage, engine::Component)
  FIELDS(_label, _localUserSenderColor, _teammateSenderColor, _enemySenderColor, _targetAllColor, _targetTeamColor)
};

// The same in the chat's window.
class HUDChatMsgItemView : public BaseBattleChatMessage {
 public:
  bool IsVisible() const { return Owner().ActiveSelf(); }

  COMPONENT(HUDChatMsgItemView, BaseBattleChatMessage)
  FIELDS()
};

}  // namespace GameUI::Battle
