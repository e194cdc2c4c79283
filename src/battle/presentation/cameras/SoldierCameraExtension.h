/*
 * Holds four flags that tell a caller which actions of the local player are blocked. They are
 * registered as fields and there are no setters, so their values come from the object's data.
 */
#pragma once

#include "engine/core/Component.h"

// What keeps the local player from acting.
class SoldierCameraExtension : public engine::Component {
 public:
  bool BlockRotation() const { return _blockRotation; }
  bool BlockMovement() const { return _blockMovement; }
  bool BlockStunning() const { return _blockStunning; }
  bool BlockShooting() const { return _blockShooting; }

 private:
  bool _blockRotation = false;
  bool _blockMovement = false;
  bool _blockStunning = false;
  bool _blockShooting = false;

  COMPONENT(SoldierCameraExtension, engine::Component)
  FIELDS(_blockRotation, _blockMovement, _blockStunning, _blockShooting)
};
