#pragma once

#include <functional>

#include "engine/core/Component.h"

namespace engine {
class Widget;
}

namespace GameUI {

// Covers the whole screen while windows and scenes change. A cover that nobody takes away goes by itself.
class GlobalUIFader : public engine::Component {
 public:
  // Made by the first call, and kept across scenes.
  static GlobalUIFader& Instance();
  // Through Instance(), to have it before the first fade.
  void Init() {}

  // Covers the screen; the handler runs once it is covered. An uncovering under way is finished first, at once. A
  // second Fade before that goes on from where the first one is, and the first handler never runs. Unfade does the
  // reverse.
  void Fade(std::function<void()> onDoneHandler = nullptr);
  void Unfade(std::function<void()> onDoneHandler = nullptr);
  // Stops everything; no handler runs.
  void SetForceValue(float value);
  void StopAutoUnfade();

  // 0 = clear, 1 = covered.
  float Value() const;
  void SetValue(float value);

 protected:
  void OnFrame() override;

 private:
  void Start(float target, std::function<void()> onDoneHandler);
  void Finish();
  void UnfadeByItself() { Unfade(); }

  engine::Ref<engine::Widget> _widgetToTween;
  float _delaySecToAutoUnfade = 7;
  // Of the value, in a second.
  float _inSpeed = 2.5f;
  float _outSpeed = 2.5f;

  float _value = 0;  // while there is no widget
  bool _isMoving = false;
  float _target = 0;
  std::function<void()> _onDone;

  COMPONENT(GlobalUIFader, engine::Component)
  FIELDS(_widgetToTween, _delaySecToAutoUnfade, _inSpeed, _outSpeed)
  METHODS(UnfadeByItself)
};

}  // namespace GameUI
