#pragma once

#include <vector>

#include "engine/render/Renderer.h"

namespace engine {

// The renderers of one level, shown while the object fills at least this part of the screen's height.
struct LodLevel {
  float ScreenHeight = 0;
  float FadeWidth = 0;
  std::vector<Ref<Renderer>> Renderers;
  FIELDS(ScreenHeight, FadeWidth, Renderers)
};

// Shows the level of detail that suits the main camera's distance, the finest one first. Disabled it hides nothing.
class LodGroup : public Component {
 public:
  const std::vector<LodLevel>& Levels() const { return _levels; }
  void SetLevels(std::vector<LodLevel> levels);
  int LevelCount() const { return static_cast<int>(_levels.size()); }
  // -1 lets the distance decide.
  void ForceLevel(int level);
  // The one that shows; -1 when it is too far away for any.
  int CurrentLevel() const { return _current; }
  void Choose();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Apply(int level);

  std::vector<LodLevel> _levels;
  int _forced = -1;
  int _current = 0;

  COMPONENT(LodGroup, Component)
  FIELDS(FIELD_AS(_levels, "Levels"))
};

}  // namespace engine
