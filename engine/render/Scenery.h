#pragma once

#include "engine/render/Device.h"
#include "engine/render/Renderer.h"

namespace engine {

// Draws the solid meshes below it in one go for each material. They must stay as they are when it starts: where they
// are, how they look, and shown. Their colliders and the decals on them aren't concerned.
class Scenery : public Renderer {
 public:
  Box WorldBounds() const override { return _bounds; }
  void Draw(const Camera& camera, DrawList& list) override;

 protected:
  void OnStarted() override;

 private:
  struct Group {
    Ref<engine::Material> Paint;
    bool CastsShadow;
    std::shared_ptr<MeshData> Mesh = std::make_shared<MeshData>();  // in the world's space
  };

  std::vector<Group> _groups;
  Box _bounds;

  COMPONENT(Scenery, Renderer)
  FIELDS()
};

}  // namespace engine
