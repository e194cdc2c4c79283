#pragma once

#include <vector>

#include "engine/core/Component.h"

namespace GameUI {

// Turns a spinner, from one of its angles to the next or always by the same step.
class LoadingCircle : public engine::Component {
 public:
  void RotateByZAxis(float angel);

 protected:
  void OnEnabled() override;

 private:
  engine::Routine TurnBySteps();
  engine::Routine Turn();

  engine::Ref<engine::Object> _centerAnchorTr;
  std::vector<float> _angels;
  float _stepsDelayInSec = 0.25f;
  bool _transformBySteps = true;
  float _anglesStep = 0;
  float _startAngle = 0;
  int _index = 0;

  COMPONENT(LoadingCircle, engine::Component)
  FIELDS(_centerAnchorTr, _angels, _stepsDelayInSec, _transformBySteps, _anglesStep, _startAngle, _index)
};

}  // namespace GameUI
