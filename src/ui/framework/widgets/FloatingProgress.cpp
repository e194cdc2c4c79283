/*
 * Shows a progress on whichever widget its object has, set at once or gliding to a target. Init
 * must come first, as it picks the controller that the other methods use. Until then the getters
 * warn and return -1, and the setters leave the progress alone.
 */
#include "ui/framework/widgets/FloatingProgress.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "ui/framework/widgets/BaseProgressController.h"

REGISTER(FloatingProgress)

FloatingProgress::FloatingProgress() = default;
FloatingProgress::~FloatingProgress() = default;

void FloatingProgress::Init() {
  const engine::Ref<engine::Slider> slider = Get<engine::Slider>();
  const engine::Ref<engine::SpriteWidget> sprite = Get<engine::SpriteWidget>();
  // A slider wins over a sprite, and a sprite counts only when it is of the filled kind, since its
  // fill amount is what gets set.
  if (slider) {
    controller = std::make_unique<SliderProgressController>(slider);
  } else if (sprite && sprite->Kind() == engine::PictureKind::Filled) {
    controller = std::make_unique<SpriteProgressController>(sprite);
  } else {
    throw engine::InvalidOperation("there is nothing to progress here");
  }
  controller->SetProgress(0);
}

float FloatingProgress::ProgressValue() const {
  if (controller == nullptr) {
    engine::Log::Warning("warning!!! controller is null");
    return -1;
  }
  return controller->Progress();
}

void FloatingProgress::SetProgressValue(float progress) {
  if (controller != nullptr) {
    controller->SetProgress(progress);
  }
}

float FloatingProgress::FloatingProgressValue() const {
  if (controller == nullptr) {
    engine::Log::Warning("warning!!! there is nothing to float fill");
    return -1;
  }
  return controller->Progress();
}

void FloatingProgress::SetFloatingProgressValue(float target) {
  // A glide stopped here never reaches OnEndProgressFill.
  StopRoutine(_floatRoutine);
  if (controller != nullptr) {
    _floatRoutine = StartRoutine(Glide(target));
  }
}

engine::Routine FloatingProgress::Glide(float target) {
  constexpr float NEAR = 0.02f;
  const float start = controller->Progress();
  float factor = 0;
  // The target must be a value the widget can take, because the loop ends only when the progress
  // read back is within 0.02 of it. The rest isn't filled in.
  while (std::abs(controller->Progress() - target) > NEAR) {
    // The factor grows by 1 a second whatever the distance: from 0.2 to 0.7, half a second gives
    // 0.45. The cap at 1 keeps a long frame from overshooting.
    controller->SetProgress(engine::Lerp(start, target, std::min(factor, 1.0f)));
    factor += engine::Time::Frame();
    co_await engine::NextFrame();
  }
  OnEndProgressFill();
}
