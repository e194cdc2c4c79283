#pragma once

#include <vector>

#include "engine/core/Object.h"

namespace engine {

struct FrameHook;

struct ConstraintSource {
  Ref<Object> Target;
  float Weight = 1;
  FIELDS(Target, Weight)
};

// Holds its object at the place of others, by their weights: after all steps of the frame, before it is drawn. Without
// a source that lives and weighs something the object stays where it is.
class PositionConstraint : public Component {
 public:
  // Off until somebody switches it on.
  bool IsActive() const { return _isActive; }
  void SetActive(bool active) { _isActive = active; }

  const std::vector<ConstraintSource>& Sources() const { return _sources; }
  void SetSources(std::vector<ConstraintSource> sources) { _sources = std::move(sources); }
  void AddSource(const Ref<Object>& target, float weight = 1) { _sources.push_back({target, weight}); }

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  virtual void Apply(const Vec3& position, const Quat& rotation);

 private:
  static const FrameHook AFTER_ALL_STEPS;
  static void ApplyAll();
  void Follow();

  bool _isActive = false;
  std::vector<ConstraintSource> _sources;

  COMPONENT(PositionConstraint, Component)
  FIELDS(_isActive, _sources)
};

// The same for place and rotation, as if the object hung below the others.
class ParentConstraint : public PositionConstraint {
 protected:
  void Apply(const Vec3& position, const Quat& rotation) override;

  COMPONENT(ParentConstraint, PositionConstraint)
};

}  // namespace engine
