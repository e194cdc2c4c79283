/*
 * Each recordFrame call appends the target's present local position, rotation and scale, each only
 * if chosen at construction, so the lists of the tracked parts grow in step.
 */
#include "foundation/TransformTracker.h"

TransformTracker::TransformTracker(const engine::Ref<engine::Object>& target, bool trackPosition, bool trackRotation,
                                   bool trackScale)
    : _targetTransform(target), _recordPos(trackPosition), _recordRot(trackRotation), _recordScale(trackScale) {}

void TransformTracker::recordFrame() {
  if (_recordPos) {
    posDataList.push_back(_targetTransform->LocalPosition());
  }
  if (_recordRot) {
    rotDataList.push_back(_targetTransform->LocalRotation());
  }
  if (_recordScale) {
    scaleDataList.push_back(_targetTransform->LocalScale());
  }
}
