#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/render/Material.h"

namespace MapEffects {

// Fades all renderers below its object.
class AlphaTween : public engine::Component {
 public:
  // Evenly in so many seconds with tweenOut; else faster at first, and slower towards the end.
  void Launch(float start, float end, float delay, bool tweenOut = false);
  bool Finished() const { return _finished; }
  void Destroy() { SetEnabled(false); }

 protected:
  void OnPhysicsStep() override;

 private:
  void Apply();

  float _start = 0;
  float _end = 0;
  float _delay = 0;
  float _progress = 1;
  bool _tweenOut = false;
  bool _finished = false;
  std::vector<engine::Ref<engine::Material>> _materials;

  COMPONENT(AlphaTween, engine::Component)
  FIELDS()
};

}  // namespace MapEffects
