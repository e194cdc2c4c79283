#pragma once

#include <vector>

#include "engine/physics/Collider.h"

// Keeps the projected decal on its object off everything but one receiver. The game itself doesn't use it.
class CandidateFilter : public engine::Component {
 protected:
  // Before the decal starts, and projects.
  void OnCreated() override;

 private:
  void OnCandidates(std::vector<engine::Ref<engine::Collider>>& candidates);

  engine::Ref<engine::Object> _exclusiveReceiver;

  COMPONENT(CandidateFilter, engine::Component)
  FIELDS(FIELD_AS(_exclusiveReceiver, "ExclusiveReceiver"))
};
