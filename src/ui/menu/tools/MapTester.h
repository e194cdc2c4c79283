#pragma once

#include <string>
#include <vector>

#include "engine/core/Component.h"

class BaseEnterTrigger;

// Placed in a map by who works on it: marks places with cubes, and checks the zones of the bases.
// The game itself doesn't use it.
class MapTester : public engine::Component {
 public:
  // Red from a count of 100, blue below 50, else green.
  void RegisterPosition(const std::string& name, const engine::Vec3& position, int count);
  // Finds the zones, and marks two corners of each.
  void InitColliders();
  // An error line for each that couldn't catch a player.
  void CheckColliders();
  // Shows only this one; from 1.
  void SelectCollider(int index);

 protected:
  void OnStarted() override;

 private:
  std::vector<engine::Vec3> _markers;

  engine::Ref<engine::Object> _group;
  std::vector<engine::Ref<BaseEnterTrigger>> _triggers;

  COMPONENT(MapTester, engine::Component)
  FIELDS(_markers)
  METHODS(InitColliders, CheckColliders, SelectCollider)
};
