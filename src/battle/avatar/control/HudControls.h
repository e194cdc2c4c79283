#pragma once

#include "engine/math/Vectors.h"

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
  // Whether a finger that went down here moves the stick: half the screen's width and height around it belong to it,
  // which is the lower left quarter until the player puts the stick elsewhere.
  static bool IsForStick(const engine::Vec2& pixel);
  // A finger turns the view on the half of the screen where the stick isn't.
  static bool IsForLook(const engine::Vec2& pixel);
  // 1 is the rim.
  static void SetStickMarker(const engine::Vec2& position);
};
