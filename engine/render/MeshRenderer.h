#pragma once

#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

namespace engine {

// Shows a basic shape or a mesh at its object's place. In a template:
//   {"type": "MeshRenderer", "fields": {"Shape": "Box", "Size": [4, 1, 2], "Colour": "5599DD"}}
//   {"type": "MeshRenderer", "fields": {"Mesh": {"asset": "Meshes/Crate"}}}
class MeshRenderer : public Renderer {
 public:
  // Also what a mesh collider takes. For a basic shape it is made when first asked for.
  Ref<Mesh> SharedMesh() const;
  void SetSharedMesh(const Ref<Mesh>& mesh);
  void SetShape(engine::Shape shape, const Vec3& size);
  engine::Shape Shape() const { return _shape; }
  Vec3 Size() const { return _size; }
  // Multiplies the colours of mesh and material.
  engine::Colour Colour() const { return _colour; }
  void SetColour(const engine::Colour& colour) { _colour = colour; }

  Box WorldBounds() const override;
  void Draw(const Camera& camera, DrawList& list) override;

 private:
  friend class Scenery;

  engine::Shape _shape = engine::Shape::Box;
  Vec3 _size = Vec3::One();
  engine::Colour _colour = engine::Colour::White();
  Ref<Mesh> _mesh;  // stands before the shape
  mutable Ref<Mesh> _ofShape;
  bool _castsShadow = true;
  bool _isScenery = false;  // drawn together with others

  COMPONENT(MeshRenderer, Renderer)
  FIELDS(FIELD_AS(_shape, "Shape"), FIELD_AS(_size, "Size"), FIELD_AS(_colour, "Colour"), FIELD_AS(_mesh, "Mesh"),
         FIELD_AS(_castsShadow, "CastsShadow"))
};

}  // namespace engine
