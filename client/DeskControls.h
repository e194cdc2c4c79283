#pragma once

#include <string>

namespace client {

// Stands in for the touch screen in a battle: keys and mouse buttons are fingers on the HUD's own controls, so a key
// does nothing while its control is hidden, disabled or covered. Only the trigger also works while automatic fire hides
// its buttons. The pointer is caught while the player has control; looking and walking read the mouse and the keys
// themselves. It works in every frame, without being started.
class DeskControls {
 public:
  // Before the options are used: who has a mouse fires by hand, and aims while he holds its button, until he chooses
  // otherwise.
  static void SetDefaultOptions();
  // A line for each key.
  static std::string Help();
};

}  // namespace client
