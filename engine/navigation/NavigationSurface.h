#pragma once

#include <memory>
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Layers.h"
#include "engine/navigation/Agent.h"
#include "engine/navigation/Ground.h"

namespace engine {

// Makes the colliders of its scene walkable for agents. The mesh is baked when the scene is built and lies beside it as
// "Scenes/<name>.navigation". Without that file, or when the scene has changed since, it is baked at its first use.
class NavigationSurface : public Component {
 public:
  ~NavigationSurface() override;

  // None when there is nothing to walk on.
  std::shared_ptr<Ground> Mesh();
  // Bakes it anew from what stands there now.
  void Rebuild();
  // Which layers are ground and walls.
  void SetLayers(LayerMask layers) { _layers = layers; }
  // What belongs into the file beside the scene.
  std::string Bake() const;
  // Whether that file was baked from the scene as it is now.
  static bool IsCurrent(const std::string& scene);

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  std::string SceneName() const;
  std::string BakeMesh() const;

  std::shared_ptr<Ground> _ground;
  bool _made = false;

  LayerMask _layers = 1;
  float _agentRadius = 0.4f;
  float _agentHeight = 1.8f;
  float _climb = 0.3f;
  float _slope = 45;
  float _cellSize = 0.15f;

  COMPONENT(NavigationSurface, Component)
  FIELDS(FIELD_AS(_layers, "Layers"), FIELD_AS(_agentRadius, "AgentRadius"), FIELD_AS(_agentHeight, "AgentHeight"),
         FIELD_AS(_climb, "Climb"), FIELD_AS(_slope, "Slope"), FIELD_AS(_cellSize, "CellSize"))
};

// Leads agents from its object to the end over a place without mesh: a jump up, a drop, a gap.
class NavigationLink : public Component {
 public:
  void Set(const Ref<Object>& end, LinkType type, bool bothWays);
  Ref<Object> End() const { return _end; }
  LinkType Type() const { return _type; }
  bool BothWays() const { return _bothWays; }

 private:
  Ref<Object> _end;
  LinkType _type = LinkType::Manual;
  bool _bothWays = false;

  COMPONENT(NavigationLink, Component)
  FIELDS(FIELD_AS(_end, "End"), FIELD_AS(_type, "Type"), FIELD_AS(_bothWays, "BothWays"))
};

}  // namespace engine
