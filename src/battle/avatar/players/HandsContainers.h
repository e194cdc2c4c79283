#pragma once

#include "engine/core/Object.h"

// Where the local player holds things that are no weapons.
class FirstLookBattlePlayerHandsContainer : public engine::Component {
 public:
  const engine::Ref<engine::Object>& HandsContainer() const { return _handsContainer; }

 private:
  engine::Ref<engine::Object> _handsContainer;

  COMPONENT(FirstLookBattlePlayerHandsContainer, engine::Component)
  FIELDS(_handsContainer)
};

// Where a remote player holds things that are no weapons.
class ThirdLookBattlePlayerHandsContainer : public engine::Component {
 public:
  const engine::Ref<engine::Object>& RightHandContainer() const { return _rightHandContainer; }
  const engine::Ref<engine::Object>& LeftHandContainer() const { return _leftHandContainer; }

 private:
  engine::Ref<engine::Object> _rightHandContainer;
  engine::Ref<engine::Object> _leftHandContainer;

  COMPONENT(ThirdLookBattlePlayerHandsContainer, engine::Component)
  FIELDS(_rightHandContainer, _leftHandContainer)
};

// Marks the object of a player. The game itself doesn't use it.
class PlayerController : public engine::Component {
  COMPONENT(PlayerController, engine::Component)
  FIELDS()
};
