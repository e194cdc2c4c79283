/*
 * Feeds a texture's noise shader: the time and three factors at each enable, then only the time,
 * from a routine that repeats every few frames. A factor changed later reaches the shader at the
 * next enable.
 */
#include "ui/framework/widgets/CustomNoizeShaderScript.h"

#include <algorithm>

#include "engine/core/Time.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Pictures.h"

REGISTER(CustomNoizeShaderScript)

void CustomNoizeShaderScript::OnEnabled() {
  SetFloatToTexMaterial("_TimeValue", engine::Time::Now());
  SetFloatToTexMaterial("_Factor1", _factor_1);
  SetFloatToTexMaterial("_Factor2", _factor_2);
  SetFloatToTexMaterial("_Factor3", _factor_3);
  StartRoutine(UpdateTime());
}

engine::Routine CustomNoizeShaderScript::UpdateTime() {
  while (true) {
    // At least one frame passes between updates, even if the field holds 0 or less.
    co_await engine::Frames(std::max(_updateEveryFrameCount, 1));
    SetFloatToTexMaterial("_TimeValue", engine::Time::Now());
  }
}

void CustomNoizeShaderScript::SetFloatToTexMaterial(const std::string& paramName, float value) {
  if (engine::DrawCall* drawCall = _tex->DrawCall()) {
    drawCall->OwnMaterial()->SetFloat(paramName, value);
  }
}
