#pragma once

#include <optional>
#include <vector>

#include "ui/shop/items/Characteristics.h"

namespace GameUI {

// A line for each characteristic that an item has. Its first line is the pattern of the others.
class CharacteristicList : public engine::Component {
 public:
  struct Line {
    const char* Term;
    float Value;
    // None for a line that says all by its caption.
    std::optional<Additional::TextFormat> Format = Additional::TextFormat::Number;
  };

  // Without those whose value is 0. Signed values are what the item adds to another. Whether any is left.
  bool Fill(std::vector<Line> lines, bool areSigned);

  COMPONENT(CharacteristicList, engine::Component)
  FIELDS()
};

}  // namespace GameUI
