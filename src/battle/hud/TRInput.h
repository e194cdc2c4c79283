#pragma once

#include <string>

#include "engine/reflect/Enum.h"

// The keys of a desktop.
class TRInput {
 public:
  // What each action is bound to at first: the engine's key codes.
  NAMED_ENUM_IN_CLASS(TRKeyCodeDefault, Forward = 119, Backward = 115, LeftStrafe = 97, RightStrafe = 100, Jump = 32,
                      Crouch = 306, RollIn = 280, RollOut = 281, Weapon1 = 49, Weapon2, Weapon3, Weapon4, Weapon5,
                      Weapon6, Weapon7, EnterChat = 13, CallTechnic = 102, Enhancer1 = 56, Enhancer2 = 57, Fire1 = 323,
                      QuickChange = 113, ScreenShot = 112, Zoom = 324, Reload = 114, Taunt1 = 101, Taunt2 = 116,
                      Taunt3 = 121)

  // How a list of the bindings names an action; a number without one shows itself.
  static std::string ToDisplayString(TRKeyCodeDefault key);
};
