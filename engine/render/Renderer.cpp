/*
 * Keeps the list of enabled renderers and gives each its private materials on demand. _materials
 * is what shows, shared or private; _own remembers, index by index, the copies this renderer made,
 * so that it can tell them from shared ones and destroy just those.
 */
#include "engine/render/Renderer.h"

#include "engine/render/Live.h"

namespace engine {

REGISTER(Renderer)

const std::vector<Renderer*>& Renderer::All() {
  return LiveOf<Renderer>();
}

void Renderer::OnEnabled() {
  LiveOf<Renderer>().push_back(this);
}

void Renderer::OnDisabled() {
  std::erase(LiveOf<Renderer>(), this);
}

void Renderer::OnFieldsSet() {
  // A copy of another renderer has that one's materials; what was private there is so here too.
  for (std::size_t i = 0; i < _materials.size(); ++i) {
    // The entry is private to a renderer, but not to this one. Without a copy of its own, a change
    // made through one would show on both.
    if (_materials[i] && _materials[i]->BelongsToRenderer() && (i >= _own.size() || !(_materials[i] == _own[i]))) {
      _own.resize(std::max(_own.size(), i + 1));
      _own[i] = _materials[i] = _materials[i]->Copy();
      _own[i]->SetBelongsToRenderer();
    }
  }
}

void Renderer::OnDestroyed() {
  for (const Ref<engine::Material>& material : _own) {
    if (material) {
      Destroy(material);
    }
  }
  _own.clear();
}

void Renderer::SetSharedMaterial(const Ref<engine::Material>& material) {
  if (_materials.empty()) {
    _materials.emplace_back();
  }
  _materials.front() = material;
}

Ref<engine::Material> Renderer::Material(int index) {
  const auto place = static_cast<std::size_t>(index);
  // A renderer without a material has the default one.
  if (index < 0 || place >= std::max<std::size_t>(_materials.size(), 1)) {
    throw OutOfRange("The renderer has no such material");
  }
  _materials.resize(std::max(_materials.size(), place + 1));
  _own.resize(std::max(_own.size(), _materials.size()));
  Ref<engine::Material>& shown = _materials[place];
  // True at the first access and after another material was set since: the old copy goes and a new
  // one is made. Otherwise the same one comes back.
  if (!shown || !(shown == _own[place])) {
    if (_own[place]) {
      Destroy(_own[place]);
    }
    _own[place] = shown ? shown->Copy() : engine::Material::Create();
    _own[place]->SetBelongsToRenderer();
    shown = _own[place];
  }
  return shown;
}

std::vector<Ref<engine::Material>> Renderer::Materials() {
  for (int i = 0; i < static_cast<int>(_materials.size()); ++i) {
    Material(i);
  }
  return _materials;
}

}  // namespace engine
