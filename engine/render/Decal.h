#pragma once

#include <memory>
#include <vector>

#include "engine/math/Colour.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"

namespace engine {

class Collider;
struct Batch;

// A mark that is projected along its object's forward axis onto the surfaces inside of a box.
class Decal : public Renderer {
 public:
  // The colliders that could take it, before it is projected. Handlers take out those that shall stay clean.
  Event<std::vector<Ref<Collider>>&> OnCandidates;

  // Width, height and depth of the box.
  Vec3 Size() const { return _size; }
  void SetSize(const Vec3& size);
  void SetTexture(const Ref<Texture>& texture);
  void SetColour(const Colour& colour) { _colour = colour; }
  // Projects anew at the end of the frame, after the surfaces below it have changed.
  void Refresh() { _projected = false; }

  Box WorldBounds() const override;
  void Draw(const Camera& camera, DrawList& list) override;

 protected:
  void OnEnabled() override;
  void OnPoseChanged() override { Refresh(); }
  // Late in the frame, so that whoever filters its candidates has started.
  void OnAfterFrame() override;

 private:
  void Project();

  Vec3 _size{1, 1, 1};
  Ref<Texture> _texture;
  Colour _colour = Colour::White();
  bool _projected = false;
  std::shared_ptr<Batch> _batch;

  COMPONENT(Decal, Renderer)
  FIELDS(FIELD_AS(_size, "Size"), FIELD_AS(_texture, "Texture"), FIELD_AS(_colour, "Colour"))
};

}  // namespace engine
