#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Object.h"

namespace client {

// The screen as a person sees it. A thing on it is told by what it shows, by a term, or by its name:
//
//   Accept            the whole text, in any case; a star stands for any letters: *level 5*
//   Gui/btnOk         what shows this term
//   Head/Settings     an object's name, after those of any objects above it
class Sight {
 public:
  // All that fit, also hidden ones.
  static std::vector<engine::Ref<engine::Object>> Matches(std::string_view what);
  // The first that is shown; none when there is none.
  static engine::Ref<engine::Object> Find(std::string_view what);
  // Where a finger reaches it, in pixels. Buttons come before other things of the same name. "640,360" is that pixel,
  // from the bottom left.
  static std::optional<engine::Vec2> Locate(std::string_view what);
  // Why no finger reaches it.
  static std::string ObstacleOf(std::string_view what);
  // The middle of its widget; none when no camera shows it.
  static std::optional<engine::Vec2> PixelOf(const engine::Object& object);
  // The texts that are shown on and below it, with blanks between them.
  static std::string TextOf(const engine::Object& object);
  // A line for each thing that takes touches and each text beside these.
  static std::string Describe();
};

}  // namespace client
