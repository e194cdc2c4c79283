#pragma once

#include <vector>

#include "engine/core/Life.h"

namespace engine {
class Object;
}

namespace Battle {

// Something that can be aimed at.
class ITargetPointsContainer {
 public:
  virtual ~ITargetPointsContainer() = default;

  // Always in the same order, the body first.
  virtual const std::vector<engine::Ref<engine::Object>>& GetTargetPoints() const = 0;
};

}  // namespace Battle
