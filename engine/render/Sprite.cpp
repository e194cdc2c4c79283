/*
 * Makes sprites from textures and draws each as a quad of two triangles. SetSprite takes the
 * picture and the size from the sprite, and Draw and WorldBounds work from these. Draw writes the
 * corners in world space into one batch that is kept from frame to frame.
 */
#include "engine/render/Sprite.h"

#include "engine/render/Batch.h"
#include "engine/render/Device.h"

namespace engine {

REGISTER(Sprite)
REGISTER(SpriteRenderer)

Ref<Sprite> Sprite::Create(const Ref<Texture>& texture, float pixelsPerUnit, std::string name) {
  auto sprite = std::make_unique<Sprite>();
  sprite->_image = texture->Pixels();
  sprite->_pixelsPerUnit = pixelsPerUnit;
  sprite->SetName(std::move(name));
  return Keep(std::move(sprite));
}

Vec2 Sprite::Size() const {
  return Vec2(static_cast<float>(Width()), static_cast<float>(Height())) / _pixelsPerUnit;
}

void SpriteRenderer::SetSprite(const Ref<engine::Sprite>& sprite) {
  _sprite = sprite;
  _image = sprite ? sprite->Pixels() : nullptr;
  _size = sprite ? sprite->Size() : Vec2();
}

void SpriteRenderer::OnFieldsSet() {
  Renderer::OnFieldsSet();
  // The fields hold only the sprite and the colour, so the picture and the size are derived here.
  SetSprite(_sprite);
}

Box SpriteRenderer::WorldBounds() const {
  return BoxInWorld({{}, {_size.x / 2, _size.y / 2, 0}}, Owner().LocalToWorld());
}

void SpriteRenderer::Draw(const Camera&, DrawList& list) {
  if (_image == nullptr) {
    return;
  }
  if (_batch == nullptr) {
    _batch = std::make_shared<Batch>();
    _batch->TestDepth = true;
    _batch->Indices = {0, 1, 2, 0, 2, 3};
  }
  const Matrix& place = Owner().LocalToWorld();
  const std::uint32_t colour = _colour.Packed();
  _batch->Vertices.clear();
  for (const Vec2& uv : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)}) {
    // On a sprite of 2 by 1 metres, uv (0, 1) gives the corner (-1, 0.5).
    const Vec3 corner((uv.x - 0.5f) * _size.x, (uv.y - 0.5f) * _size.y, 0);
    _batch->Vertices.push_back({place.Point(corner), uv, colour});
  }
  _batch->Picture = _image;
  // The batch is the same object as in the last frame, so the revision has to tell that its
  // vertices are new.
  ++_batch->Revision;
  DrawItem& item = list.Items.emplace_back();
  item.Triangles = _batch;
  item.Paint = SharedMaterial().Get();
  item.Transparent = true;
}

}  // namespace engine
