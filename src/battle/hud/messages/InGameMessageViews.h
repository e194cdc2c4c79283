#pragma once

#include <functional>
#include <memory>
#include <string>

#include "battle/hud/BattleTypes.h"
#include "engine/core/Object.h"
#include "engine/math/Colour.h"

class ScorePlayer;

namespace GameUI::Battle {
class BaseBattleChatMessage;
struct BattleChatMessage;
}  // namespace GameUI::Battle

namespace GameUI::Battle::HUD {

// A line of the feed. It hides itself after a while, and is then free for the next message.
class BaseInGameMessageView : public engine::Component {
 public:
  bool IsEmpty() const { return !Owner().ActiveSelf(); }
  // The handler hears when its time is over.
  void InitCallbacks(std::function<void()> handler) { _onItemHiddenByTimerHandler = std::move(handler); }
  void SetState(bool state) { Owner().SetActive(state); }
  void SetAsLast() { Owner().MoveToLast(); }
  virtual void Hide() { SetState(false); }

 protected:
  void OnEnabled() override { StartRoutine(WaitAndHide()); }

 private:
  engine::Routine WaitAndHide();

  float _duration = 3;

  std::function<void()> _onItemHiddenByTimerHandler;

  COMPONENT(BaseInGameMessageView, engine::Component)
  FIELDS(_duration)
};

// A player's name in the colour of what he is to the local player.
class InGameFragMessageViewNameLabel : public engine::Component {
 public:
  // Where all fight against all, the others have the fourth colour.
  struct Colors {
    engine::Colour Red;
    engine::Colour Blue;
    engine::Colour Self;
    engine::Colour DM;
  };

  void Fill(const std::string& text, bool isLocalPlayer, bool isDMMode, BattleTeam localPlayerTeam,
            BattleTeam teamColor, const Colors& colors);
  engine::Vec2 LocalSize() const;

 private:
  engine::Ref<engine::Label> _label;

  COMPONENT(InGameFragMessageViewNameLabel, engine::Component)
  FIELDS(_label)
};

// Who killed whom and with what, or who helped.
class InGameFragMessageView : public BaseInGameMessageView {
 public:
  static std::string GetSpriteName(const FragKill& frag);

  void Show(const std::shared_ptr<FragKill>& frag, bool isDMMode, BattleTeam localPlayerTeam,
            const InGameFragMessageViewNameLabel::Colors& colors);
  void Hide() override;
  // None while it is empty.
  const std::shared_ptr<FragKill>& Frag() const { return _frag; }

 private:
  void SetSprite();
  void LineUp(engine::Widget& middle);

  engine::Ref<InGameFragMessageViewNameLabel> _killerLabel;
  engine::Ref<InGameFragMessageViewNameLabel> _victimLabel;
  engine::Ref<engine::Label> _helpLabel;
  engine::Ref<engine::SpriteWidget> _sprite;
  float _offset = 20;
  engine::Ref<engine::Widget> _background;  // as long as the line; may be none

  std::shared_ptr<FragKill> _frag;

  COMPONENT(InGameFragMessageView, BaseInGameMessageView)
  FIELDS(_killerLabel, _victimLabel, _helpLabel, _sprite, _offset, _background)
};

// Who has joined or left.
class InGameSystemMessageView : public BaseInGameMessageView {
 public:
  void FillAsJoinMessage(const ScorePlayer& player, bool isDMMode, BattleTeam localPlayerTeam) {
    Fill("Battlescreens/uJoin", player, isDMMode, localPlayerTeam);
  }
  void FillAsLeaveMessage(const ScorePlayer& player, bool isDMMode, BattleTeam localPlayerTeam) {
    Fill("Battlescreens/uLeave", player, isDMMode, localPlayerTeam);
  }

 private:
  void Fill(const std::string& term, const ScorePlayer& player, bool isDMMode, BattleTeam localPlayerTeam);

  engine::Ref<engine::Label> _message;
  engine::Colour _teammateColor = engine::Colour::FromBytes(76, 195, 255);
  engine::Colour _enemyColor = engine::Colour::FromBytes(255, 106, 89);

  COMPONENT(InGameSystemMessageView, BaseInGameMessageView)
  FIELDS(_message, _teammateColor, _enemyColor)
};

class InGameChatMessageView : public BaseInGameMessageView {
 public:
  void FillAsChatMessage(const BattleChatMessage& m);

 private:
  engine::Ref<BaseBattleChatMessage> _baseChatMsg;

  COMPONENT(InGameChatMessageView, BaseInGameMessageView)
  FIELDS(_baseChatMsg)
};

}  // namespace GameUI::Battle::HUD
