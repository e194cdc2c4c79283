/*
 * Keeps a list of renderers that can be read by index or changed as a group. Entries may be empty:
 * the setters skip those, but All and the index operator return them as they are, so an empty
 * result of the operator means either a bad index or an empty entry.
 */
#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "engine/render/Renderer.h"

// The renderers of a model, which take materials and textures together.
class RenderController : public engine::Component {
  using RendererRef = engine::Ref<engine::Renderer>;

 public:
  using Filter = std::function<bool(const engine::Renderer&)>;

  int Count() const { return static_cast<int>(_renderers.size()); }
  // None beyond the list.
  RendererRef operator[](int index) const;
  const std::vector<RendererRef>& All() const { return _renderers; }
  bool ExistReference(const RendererRef& renderer) const;

  void ApplyMaterial(const engine::Ref<engine::Material>& material);
  void ApplyMaterialNameFiltered(const engine::Ref<engine::Material>& material, const Filter& filter);
  void SetTexture(std::string_view channelName, const engine::Ref<engine::Texture>& texture,
                  const Filter& filter = nullptr);
  void FindRendersInChildren();

 private:
  std::vector<RendererRef> Matching(const Filter& filter) const;

  // FindRendersInChildren replaces the whole list.
  std::vector<RendererRef> _renderers;

  COMPONENT(RenderController, engine::Component)
  FIELDS(_renderers)
};
