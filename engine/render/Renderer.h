#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/math/Box.h"
#include "engine/render/Material.h"

namespace engine {

class Camera;
struct DrawList;

// Base of everything that shows in the 3D scene.
class Renderer : public Component {
 public:
  virtual Box WorldBounds() const = 0;

  // None draws with the default look.
  Ref<engine::Material> SharedMaterial() const { return _materials.empty() ? nullptr : _materials.front(); }
  void SetSharedMaterial(const Ref<engine::Material>& material);
  const std::vector<Ref<engine::Material>>& SharedMaterials() const { return _materials; }

  // This renderer's own copy, made at the first access; its instance id lasts. It ends with the renderer.
  Ref<engine::Material> Material() { return Material(0); }
  // Throws OutOfRange.
  Ref<engine::Material> Material(int index);
  std::vector<Ref<engine::Material>> Materials();
  void SetMaterial(const Ref<engine::Material>& material) { SetSharedMaterial(material); }

  // What the level-of-detail group above says. Apart from Enabled, which belongs to the game.
  void SetHiddenByLevel(bool hidden) { _hiddenByLevel = hidden; }
  bool IsHiddenByLevel() const { return _hiddenByLevel; }

  // Adds what one camera shall draw.
  virtual void Draw(const Camera& camera, DrawList& list) = 0;
  // All live ones.
  static const std::vector<Renderer*>& All();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;
  void OnFieldsSet() override;

  std::vector<Ref<engine::Material>> _materials;

 private:
  std::vector<Ref<engine::Material>> _own;  // by index; those that this renderer made
  bool _hiddenByLevel = false;

  COMPONENT(Renderer, Component)
  FIELDS(FIELD_AS(_materials, "Materials"))
};

}  // namespace engine
