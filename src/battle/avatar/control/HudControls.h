#pragma once

#include "engine/math/Vectors.h"

class TouchInstance;

// What the local player's body reads of the battle's interface. Without one, nothing is pressed and nothing blocks.
class HudControls {
 public:
  static bool IsControlBlocked();
  static bool IsMovementBlocked();
  static bool IsJumpPressed();
  static bool IsCrouchPressed();
  static void ReleaseCrouch();

  // Pixels. The radius is never 0.
  static engine::Vec2 StickCentre();
  static float StickRadius();
  // Whether this finger moves the stick: half the screen's width and height around it belong to it, which is the lower
  // left quarter until the player puts the stick elsewhere. Only the buttons there keep their fingers.
  static bool IsForStick(const TouchInstance& finger);
  // A finger turns the view on the half of the screen where the stick isn't, also from a button.
  static bool IsForLook(const TouchInstance& finger);
  // 1 is the rim.
  static void SetStickMarker(const engine::Vec2& position);
};
