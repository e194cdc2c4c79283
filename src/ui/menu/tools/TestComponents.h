#pragma once

// Small things to place in a scene while trying something out. The game itself uses none.

#include <vector>

#include "battle/units/combat/ITargetPointsContainer.h"
#include "engine/core/Component.h"
#include "engine/math/Colour.h"

// Something for the aim assistant to follow.
class TestTarget : public engine::Component, public Battle::ITargetPointsContainer {
 public:
  const std::vector<engine::Ref<engine::Object>>& GetTargetPoints() const override { return _targetPoints; }
  // From point to point, round after round.
  void InitTargetMove(std::vector<engine::Vec3> path);

 protected:
  void OnCreated() override { _targetPoints = {Owner()}; }

 private:
  engine::Routine Walk(std::vector<engine::Vec3> path);

  std::vector<engine::Ref<engine::Object>> _targetPoints;

  COMPONENT(TestTarget, engine::Component, Battle::ITargetPointsContainer)
  FIELDS()
};

// Logs how long each weapon takes to make.
class TestWeaponPrefabs : public engine::Component {
 protected:
  void OnStarted() override;

 private:
  std::vector<engine::Ref<engine::Object>> _weapons;

  COMPONENT(TestWeaponPrefabs, engine::Component)
  FIELDS(_weapons)
};

// Keeps what its object is drawn with where a debugger sees it.
class CheckShader : public engine::Component {
 protected:
  void OnPhysicsStep() override;

 private:
  engine::Ref<engine::Managed> _material;
  engine::Ref<engine::Managed> _texture;
  engine::Colour _colour;
  std::string _shader;

  COMPONENT(CheckShader, engine::Component)
  FIELDS()
};
