#pragma once

#include "engine/core/Object.h"

// Bits: they may be added up.
NAMED_ENUM(RotationGroupAxis, x = 1, y = 2, z = 4)

// A joint that follows the source of its group, but for the angles that are locked.
struct RotationChild {
  bool LockX = false;
  bool LockY = false;
  bool LockZ = false;
  float Weight = 0;
  engine::Ref<engine::Object> childTranform;
  engine::Quat initialRotation;
  FIELDS(LockX, LockY, LockZ, Weight, childTranform)
};

// Joints that turn as one source joint does: a finger that curls. The game itself doesn't use it: clips pose the hands.
class RotationGroup : public engine::Component {
 public:
  // The present pose is the one that all turns count from. Nothing follows before this, nor without children.
  void Activate();
  bool IsActive() const { return _isActive; }
  void UpdateGroup();

  const engine::Ref<engine::Object>& Source() const { return _source; }
  // 0 to 1: turns the source through its working range, about the axes in use.
  float SourceProgress() const { return _sourceProgress; }
  void SetSourceProgress(float progress);
  RotationGroupAxis ProgressUseAxis() const { return _progressUseAxis; }
  // From and to, in degrees.
  const engine::Vec2& GroupWorkingRange() const { return _groupWorkingRange; }

 protected:
  void OnAfterFrame() override { UpdateGroup(); }

 private:
  engine::Ref<engine::Object> _source;
  std::vector<RotationChild> _groupTransform;
  RotationGroupAxis _progressUseAxis = RotationGroupAxis::x;
  engine::Vec2 _groupWorkingRange;

  engine::Quat _sourceInitialRotation;
  float _sourceProgress = 0;
  bool _isActive = false;

  COMPONENT(RotationGroup, engine::Component)
  FIELDS(_source, _groupTransform, _progressUseAxis, _groupWorkingRange)
};

// The fingers of a hand; each may be none. The game itself doesn't use it.
class PalmController : public engine::Component {
 public:
  void UpdateAll();

 private:
  engine::Ref<RotationGroup> _thumb;
  engine::Ref<RotationGroup> _index;
  engine::Ref<RotationGroup> _middle;
  engine::Ref<RotationGroup> _ring;
  engine::Ref<RotationGroup> _little;

  COMPONENT(PalmController, engine::Component)
  FIELDS(FIELD_AS(_thumb, "thumbFinger"), FIELD_AS(_index, "indexFinger"), FIELD_AS(_middle, "middleFinger"),
         FIELD_AS(_ring, "ringFinger"), FIELD_AS(_little, "littleFinger"))
};
