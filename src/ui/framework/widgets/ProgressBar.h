#pragma once

#include "engine/core/Component.h"

// A bar in the world, such as the health over a player: its fill is moved and scaled between two marks.
// The game itself doesn't use it: BaseBattlePlayerInfoProgressBar does the job.
class ProgressBar : public engine::Component {
 public:
  // 0 to 1.
  void SetValue(float f);
  void Enable() { Switch(true); }
  // Hidden, and values are ignored.
  void Disable() { Switch(false); }

 private:
  void Switch(bool enabled);

  engine::Ref<engine::Object> lifeMeterFill;
  engine::Ref<engine::Object> leftTransform;   // where an empty bar ends
  engine::Ref<engine::Object> rightTransform;  // where a full one does
  int axis = 0;                                // along x, y or z
  bool isEnabled = true;

  COMPONENT(ProgressBar, engine::Component)
  FIELDS(lifeMeterFill, leftTransform, rightTransform, axis)
};
