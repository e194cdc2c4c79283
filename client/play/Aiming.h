#pragma once

#include <string_view>

#include "client/play/AutoPlayer.h"

namespace client {

// Turns the view in a battle towards an object, which is told by its name as Sight says. It corrects itself in each
// frame, so neither the sensitivity nor the length of a frame matters.
class Aiming {
 public:
  // Degrees to the right and up. Throws StepFailed without a battle or without the object.
  static engine::Vec2 TurnTo(std::string_view name);
  // Until it is in the sights; or, with something to wait for, until that is seen.
  static void WithMouse(AutoPlayer& player, std::string_view name, std::string_view untilSeen = {});
};

}  // namespace client
