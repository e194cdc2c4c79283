#pragma once

#include <vector>

namespace engine {

// The enabled components of a class that the drawing walks every frame, in the order in which they were enabled.
template <class T>
std::vector<T*>& LiveOf() {
  static auto& list = *new std::vector<T*>();
  return list;
}

}  // namespace engine
