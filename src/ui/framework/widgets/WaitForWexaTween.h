#pragma once

#include "engine/core/Routine.h"
#include "engine/ui/Tween.h"

// Plays a tween of an object anew, made when it has none, and holds a routine until it is over.
// The game itself doesn't use it.
template <class T>
class WaitForWexaTween : public engine::Wait, public engine::EventTarget {
 public:
  WaitForWexaTween(const engine::Ref<engine::Object>& tweenHolder, float tweenDuration)
      : _tween(engine::Tween::Begin<T>(tweenHolder, tweenDuration)) {
    _tween->OnFinished.AddOnce(this, [this] { OnTweenComplete(); });
  }
  WaitForWexaTween(const WaitForWexaTween&) = delete;
  WaitForWexaTween& operator=(const WaitForWexaTween&) = delete;

  // Its ends may still be changed.
  const engine::Ref<T>& Tween() const { return _tween; }
  bool KeepWaiting() override { return _keepWaiting; }
  void OnTweenComplete() { _keepWaiting = false; }

 private:
  bool _keepWaiting = true;
  engine::Ref<T> _tween;
};
