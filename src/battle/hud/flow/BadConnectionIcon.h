#pragma once

#include "battle/hud/BattleTypes.h"
#include "engine/core/Component.h"

namespace GameUI {

// Warns of a slow link to the battle server. It runs by itself wherever a screen holds it.
class BadConnectionIcon : public engine::Component {
 public:
  // In milliseconds.
  void ShowPing(int ping);

 protected:
  void OnEnabled() override;

 private:
  engine::Routine Process();

  engine::Ref<engine::SpriteWidget> _sprite;
  engine::Ref<engine::AlphaTween> _tweenAlpha;
  engine::Ref<engine::ScaleTween> _tweenScale;
  bool _isShown = false;

  COMPONENT(BadConnectionIcon, engine::Component)
  FIELDS(_sprite, _tweenAlpha, _tweenScale)
};

}  // namespace GameUI
