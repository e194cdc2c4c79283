/*
 * Moves one cover value between clear and covered, frame by frame, and calls a handler at the end
 * of a run. Fade and Unfade both go through Start, OnFrame advances the value, and Finish ends the
 * run. The value lives in the widget's alpha if there is a widget, else in a field.
 */
#include "ui/framework/popups/GlobalUIFader.h"

#include <mutex>

#include "engine/assets/Assets.h"
#include "engine/core/Time.h"
#include "engine/scenes/Scenes.h"
#include "engine/ui/Widget.h"
#include "foundation/ExceptionAnalytic.h"

namespace GameUI {

REGISTER(GlobalUIFader)

namespace {

constexpr const char* TEMPLATE = "Gui/Prefabs/Other/GlobalUIFader";
constexpr float COVERED = 1;
constexpr float CLEAR = 0;

std::recursive_mutex sync;
engine::Ref<GlobalUIFader> instance;

}  // namespace

GlobalUIFader& GlobalUIFader::Instance() {
  const std::scoped_lock lock(sync);
  if (!instance) {
    if (const engine::Ref<GlobalUIFader> source = engine::Assets::Load<GlobalUIFader>(TEMPLATE)) {
      instance = engine::Clone(source);
    } else {
      ExceptionAnalytic::Instance().AddException(
          "[FaderController.Instance_get] Can't find FaderController prefab at {0}, ActiveScene={1}", TEMPLATE,
          engine::Scenes::Active().Name());
      // This substitute has no widget, so its runs finish at once and their handlers still get
      // called.
      instance = engine::Object::Create("GlobalUIFader")->Add<GlobalUIFader>();
    }
    instance->Owner().KeepAcrossScenes();
  }
  return *instance;
}

void GlobalUIFader::Fade(std::function<void()> onDoneHandler) {
  Start(COVERED, std::move(onDoneHandler));
  // Comes after Start, because finishing an uncovering there cancels the timer. A repeated Fade
  // starts the delay anew.
  StopAutoUnfade();
  CallLater("UnfadeByItself", _delaySecToAutoUnfade);
}

void GlobalUIFader::Unfade(std::function<void()> onDoneHandler) {
  Start(CLEAR, std::move(onDoneHandler));
}

void GlobalUIFader::Start(float target, std::function<void()> onDoneHandler) {
  if (_isMoving && _target != target) {
    Finish();
  }
  _isMoving = true;
  _target = target;
  _onDone = std::move(onDoneHandler);
  // With nothing to animate, the handler runs before Fade or Unfade returns.
  if (!_widgetToTween || Value() == target) {
    Finish();
  }
}

void GlobalUIFader::OnFrame() {
  if (!_isMoving) {
    return;
  }
  if (Value() == _target) {
    Finish();
  } else {
    // At speed 2.5 and frames of 0.125 s, the value goes 0.3125, 0.625, 0.9375, 1; the fifth frame
    // finishes the run.
    SetValue(Value() + engine::Time::Frame() * (_target == COVERED ? _inSpeed : -_outSpeed));
  }
}

void GlobalUIFader::Finish() {
  SetValue(_target);
  _isMoving = false;
  if (_target == CLEAR) {
    StopAutoUnfade();
  }
  // It may start the next run.
  if (const std::function<void()> onDone = std::exchange(_onDone, nullptr)) {
    onDone();
  }
}

void GlobalUIFader::SetForceValue(float value) {
  StopAutoUnfade();
  _isMoving = false;
  _onDone = nullptr;
  SetValue(value);
}

void GlobalUIFader::StopAutoUnfade() {
  CancelCalls("UnfadeByItself");
}

float GlobalUIFader::Value() const {
  return _widgetToTween ? _widgetToTween->Alpha() : _value;
}

void GlobalUIFader::SetValue(float value) {
  // The clamp makes the value land exactly on its target, which the equality test in OnFrame
  // needs.
  _value = std::clamp(value, CLEAR, COVERED);
  if (_widgetToTween) {
    _widgetToTween->SetAlpha(_value);
  }
}

}  // namespace GameUI
