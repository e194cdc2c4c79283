#pragma once

#include <string>
#include <vector>

#include "engine/core/Life.h"
#include "engine/math/Colour.h"

namespace engine {
class Widget;
}

namespace GameUI::Additional {

// What both tweeners below share. They ease out: each step leads from the present look towards the target. Their owner
// calls Update in each frame.
class GroupWidgetTweener {
 public:
  using Widgets = std::vector<engine::Ref<engine::Widget>>;

  bool ProcessTween() const { return _processTween; }
  void SetProcessTween(bool process) { _processTween = process; }
  // Of the progress, in a second; the target is reached at 1.
  float LerpSpeed() const { return _lerpSpeed; }
  void SetLerpSpeed(float speed) { _lerpSpeed = speed; }
  // Seconds; counts from the next reset.
  float Delay() const { return _delay; }
  void SetDelay(float seconds) { _delay = seconds; }

 protected:
  GroupWidgetTweener(Widgets widgets, float delay, float lerpSpeed)
      : _widgets(std::move(widgets)), _lerpSpeed(lerpSpeed), _delay(delay), _delayLeft(delay) {}
  void Restart(float progress);
  // Whether it is to move in this frame.
  bool Counts();

  Widgets _widgets;
  float _progress = 0;

 private:
  bool _processTween = false;
  float _lerpSpeed;
  float _delay;
  float _delayLeft;
};

class GroupWidgetAlphaTweener : public GroupWidgetTweener {
 public:
  GroupWidgetAlphaTweener(Widgets widgets, float startAlpha, float targetAlpha, float delay, float lerpSpeed)
      : GroupWidgetTweener(std::move(widgets), delay, lerpSpeed), _startAlpha(startAlpha), _targetAlpha(targetAlpha) {}

  float Progress() const { return _progress; }
  // Moves each alpha by this part of its way to the target.
  void SetProgress(float progress);

  void ResetToStart();
  void Update();

  // ---- nothing in the game calls these
  float StartAlpha() const { return _startAlpha; }
  void SetStartAlpha(float alpha) { _startAlpha = alpha; }
  float TargetAlpha() const { return _targetAlpha; }
  void SetTargetAlpha(float alpha) { _targetAlpha = alpha; }
  void ResetToEnd();

 private:
  void SetAlphas(float alpha);

  float _startAlpha;
  float _targetAlpha;
};

// Each widget keeps its alpha.
class GroupWidgetColorTweener : public GroupWidgetTweener {
 public:
  GroupWidgetColorTweener(Widgets widgets, const engine::Colour& startColor, const engine::Colour& targetColor,
                          float delay, float lerpSpeed)
      : GroupWidgetTweener(std::move(widgets), delay, lerpSpeed), _startColor(startColor), _targetColor(targetColor) {}

  // The widgets take the start colour only when resetColor is set.
  void ResetToStart(bool resetColor);
  // The progress grows with each widget: a group of three is three times as quick as one.
  void Update();
  std::string ToText() const;

  // ---- nothing in the game calls these
  const engine::Colour& StartColor() const { return _startColor; }
  void SetStartColor(const engine::Colour& colour) { _startColor = colour; }
  const engine::Colour& TargetColor() const { return _targetColor; }
  void SetTargetColor(const engine::Colour& colour) { _targetColor = colour; }

 private:
  engine::Colour _startColor;
  engine::Colour _targetColor;
};

}  // namespace GameUI::Additional
