/*
 * Supplies the mesh to show, either a given one or one made from the basic shape, and adds it to
 * the draw list with its place, colour and material.
 */
#include "engine/render/MeshRenderer.h"

#include "engine/render/Device.h"

namespace engine {

REGISTER(MeshRenderer)

Ref<Mesh> MeshRenderer::SharedMesh() const {
  if (_mesh || _shape == engine::Shape::Mesh) {
    return _mesh;
  }
  // Looked up once and kept until SetShape clears it.
  if (!_ofShape) {
    _ofShape = Mesh::Of(_shape, _size);
  }
  return _ofShape;
}

void MeshRenderer::SetSharedMesh(const Ref<Mesh>& mesh) {
  _mesh = mesh;
  // Keeps the basic shape from coming back when the given mesh is null.
  _shape = engine::Shape::Mesh;
}

void MeshRenderer::SetShape(engine::Shape shape, const Vec3& size) {
  _shape = shape;
  _size = size;
  _mesh = nullptr;
  _ofShape = nullptr;
}

Box MeshRenderer::WorldBounds() const {
  const Ref<Mesh> mesh = SharedMesh();
  return mesh ? BoxInWorld(mesh->Bounds(), Owner().LocalToWorld()) : Box{Owner().Position(), {}};
}

void MeshRenderer::Draw(const Camera&, DrawList& list) {
  const Ref<Mesh> mesh = SharedMesh();
  // Scenery is drawn together with others, so an item here would draw it twice.
  if (!mesh || _isScenery) {
    return;
  }
  DrawItem& item = list.Items.emplace_back();
  item.Mesh = mesh->Data();
  item.Place = Owner().LocalToWorld();
  item.Tint = _colour;
  item.Paint = SharedMaterial().Get();
  item.CastsShadow = _castsShadow;
  item.Transparent = IsTransparent(item.Paint, _colour);
}

}  // namespace engine
