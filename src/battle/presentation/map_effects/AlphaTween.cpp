/*
 * Fades the alpha of the materials collected by Launch, a little in each physics step, and leaves
 * the other colour channels alone. Renderers added later join only at the next Launch.
 */
#include "battle/presentation/map_effects/AlphaTween.h"

#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "engine/render/Renderer.h"

namespace MapEffects {

REGISTER(AlphaTween)

void AlphaTween::Launch(float start, float end, float delay, bool tweenOut) {
  _start = start;
  _end = end;
  _delay = delay;
  _tweenOut = tweenOut;
  // With nothing to change or no time given, the fade is done at once, which also keeps a zero
  // _delay out of the division in OnPhysicsStep.
  _progress = start == end || delay <= 0 ? 1 : 0;
  _materials.clear();
  for (const engine::Ref<engine::Renderer>& renderer : GetAllInDescendants<engine::Renderer>()) {
    // One without a material gets its own.
    for (int i = 0; i < std::max<int>(renderer->SharedMaterials().size(), 1); ++i) {
      _materials.push_back(renderer->Material(i));
    }
  }
  Apply();
}

void AlphaTween::OnPhysicsStep() {
  if (_progress < 1) {
    // The pace falls from 1.5 along with the part that is left. Without the floor of 0.05, reached
    // when about 3% is left, progress would only creep towards 1; with it the fade takes about 2.9
    // times _delay.
    const float pace = _tweenOut ? 1 : std::max((1 - _progress) * 1.5f, 0.05f);
    _progress += pace * engine::Time::PhysicsStep() / _delay;
    Apply();
  }
}

void AlphaTween::Apply() {
  _finished = _progress >= 1;
  for (const engine::Ref<engine::Material>& material : _materials) {
    engine::Colour colour = material->MainColour();
    colour.a = engine::Lerp(_start, _end, _progress);
    material->SetColour(colour);
  }
}

}  // namespace MapEffects
