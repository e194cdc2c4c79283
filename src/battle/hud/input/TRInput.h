/*
 * Holds the key of each action in a static field that can be changed, and its starting value in an
 * enumerator of the same name. Changing a field leaves the enumerator as it was, so the default
 * can still be read. There is one copy of each field, so a change holds for the whole program.
 */
#pragma once

#include <string>

#include "engine/input/Input.h"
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

  inline static engine::Key Forward = static_cast<engine::Key>(TRKeyCodeDefault::Forward);
  // The cast carries the number over without a check, so an enumerator has to hold a number that
  // means the right key in engine::Key.
  inline static engine::Key Backward = static_cast<engine::Key>(TRKeyCodeDefault::Backward);
  inline static engine::Key LeftStrafe = static_cast<engine::Key>(TRKeyCodeDefault::LeftStrafe);
  inline static engine::Key RightStrafe = static_cast<engine::Key>(TRKeyCodeDefault::RightStrafe);
  inline static engine::Key Jump = static_cast<engine::Key>(TRKeyCodeDefault::Jump);
  inline static engine::Key Crouch = static_cast<engine::Key>(TRKeyCodeDefault::Crouch);
  inline static engine::Key Weapon1 = static_cast<engine::Key>(TRKeyCodeDefault::Weapon1);
  // Weapon2 to Weapon7 have no numbers of their own in the enum and count on from Weapon1 = 49:
  // this is 50, and Weapon7 is 55. An enumerator put between them would shift the ones after it.
  inline static engine::Key Weapon2 = static_cast<engine::Key>(TRKeyCodeDefault::Weapon2);
  inline static engine::Key Weapon3 = static_cast<engine::Key>(TRKeyCodeDefault::Weapon3);
  inline static engine::Key Weapon4 = static_cast<engine::Key>(TRKeyCodeDefault::Weapon4);
  inline static engine::Key Weapon5 = static_cast<engine::Key>(TRKeyCodeDefault::Weapon5);
  inline static engine::Key Weapon6 = static_cast<engine::Key>(TRKeyCodeDefault::Weapon6);
  inline static engine::Key Weapon7 = static_cast<engine::Key>(TRKeyCodeDefault::Weapon7);
  // Has its own number in the enum, which ends the run of the weapons.
  inline static engine::Key EnterChat = static_cast<engine::Key>(TRKeyCodeDefault::EnterChat);
  inline static engine::Key CallTechnic = static_cast<engine::Key>(TRKeyCodeDefault::CallTechnic);
  inline static engine::Key Fire1 = static_cast<engine::Key>(TRKeyCodeDefault::Fire1);
  inline static engine::Key QuickChange = static_cast<engine::Key>(TRKeyCodeDefault::QuickChange);
  // The taunts are 101, 116 and 121, which is no run, so each is written out.
  inline static engine::Key Taunt1 = static_cast<engine::Key>(TRKeyCodeDefault::Taunt1);
  inline static engine::Key Taunt2 = static_cast<engine::Key>(TRKeyCodeDefault::Taunt2);
  inline static engine::Key Taunt3 = static_cast<engine::Key>(TRKeyCodeDefault::Taunt3);
  inline static engine::Key ScreenShot = static_cast<engine::Key>(TRKeyCodeDefault::ScreenShot);
  // Its 56 comes right after the 55 of Weapon7, so an eighth weapon that counted on would share
  // this key.
  inline static engine::Key Enhancer1 = static_cast<engine::Key>(TRKeyCodeDefault::Enhancer1);
  inline static engine::Key Enhancer2 = static_cast<engine::Key>(TRKeyCodeDefault::Enhancer2);
  inline static engine::Key Zoom = static_cast<engine::Key>(TRKeyCodeDefault::Zoom);
  inline static engine::Key Reload = static_cast<engine::Key>(TRKeyCodeDefault::Reload);
  // ToDisplayString takes an enumerator and not this field, so a change here doesn't alter the
  // text for TRKeyCodeDefault::RollIn.
  inline static engine::Key RollIn = static_cast<engine::Key>(TRKeyCodeDefault::RollIn);
  inline static engine::Key RollOut = static_cast<engine::Key>(TRKeyCodeDefault::RollOut);

  // How a list of the bindings names an action; a number without one shows itself.
  static std::string ToDisplayString(TRKeyCodeDefault key);
};
