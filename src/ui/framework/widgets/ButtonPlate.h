#pragma once

#include <string>

namespace engine {
class Button;
}

namespace GameUI {

// Another plate, with letters that stand out from it: dark ones on a bright plate.
void SetPlate(engine::Button& button, const std::string& spriteName);

}  // namespace GameUI
