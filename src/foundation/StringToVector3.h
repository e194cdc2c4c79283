#pragma once

#include <string_view>

#include "engine/core/Component.h"

// Reads vectors from their text form. The game itself doesn't use it.
class StringToVector3 : public engine::Component {
 public:
  // From "(1, 2.5, -3)"; throws ParseError for less than three numbers.
  static engine::Vec3 GetVector3(std::string_view text);

  COMPONENT(StringToVector3, engine::Component)
  FIELDS()
};
