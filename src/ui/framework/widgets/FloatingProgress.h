#pragma once

#include <memory>

#include "engine/core/Component.h"

class BaseProgressController;

// Shows a progress on the slider or filled sprite of its object, at once or gliding within a second.
class FloatingProgress : public engine::Component {
 public:
  // At the end of a glide.
  engine::Event<> OnEndProgressFill;

  FloatingProgress();
  ~FloatingProgress() override;
  void Init();
  // -1 without anything that could show it.
  float ProgressValue() const;
  void SetProgressValue(float progress);
  float FloatingProgressValue() const;
  void SetFloatingProgressValue(float target);

 protected:
  void OnCreated() override { Init(); }

 private:
  engine::Routine Glide(float target);

  engine::RoutineHandle _floatRoutine;
  std::unique_ptr<BaseProgressController> controller;

  COMPONENT(FloatingProgress, engine::Component)
  FIELDS()
};
