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
  // 1 is the rim.
  static void SetStickMarker(const engine::Vec2& position);
};
