/*
 * Hands one material or texture to the renderers in _renderers. The setters get their targets from
 * Matching, which drops empty entries and applies the filter, so they need no checks of their own.
 * The list has to be filled before a setter is called, from the stored field or by
 * FindRendersInChildren.
 */
#include "battle/presentation/loaders/RenderController.h"

#include <algorithm>

#include "engine/core/Log.h"

REGISTER(RenderController)

RenderController::RendererRef RenderController::operator[](int index) const {
  return index >= 0 && index < Count() ? _renderers[index] : nullptr;
}
bool RenderController::ExistReference(const RendererRef& renderer) const {
  return std::ranges::count(_renderers, renderer) > 0;
}
void RenderController::FindRendersInChildren() {
  _renderers = GetAllInDescendants<engine::Renderer>(true);
}

void RenderController::ApplyMaterial(const engine::Ref<engine::Material>& material) {
  // A null filter becomes an empty std::function, which Matching takes as no restriction.
  ApplyMaterialNameFiltered(material, nullptr);
}
void RenderController::ApplyMaterialNameFiltered(const engine::Ref<engine::Material>& material, const Filter& filter) {
  for (const RendererRef& renderer : Matching(filter)) {
    renderer->SetSharedMaterial(material);
  }
}
void RenderController::SetTexture(std::string_view channelName, const engine::Ref<engine::Texture>& texture,
                                  const Filter& filter) {
  // The texture goes into the material that the renderer holds now, so a material applied later
  // replaces both.
  for (const RendererRef& renderer : Matching(filter)) {
    renderer->Material()->SetTexture(channelName, texture);
  }
}

std::vector<RenderController::RendererRef> RenderController::Matching(const Filter& filter) const {
  // An empty list is logged but doesn't stop the caller, whose loop then has nothing to do.
  if (_renderers.empty()) {
    engine::Log::Error("obj " + Name() + " renderers not initialized");
  }
  std::vector<RendererRef> matching;
  for (const RendererRef& renderer : _renderers) {
    if (!renderer) {
      engine::Log::Error("model render array element is null Model - " + Name());
    } else if (!filter || filter(*renderer)) {
      matching.push_back(renderer);
    }
  }
  return matching;
}
