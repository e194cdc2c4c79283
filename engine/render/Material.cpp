/*
 * Creates and copies materials and looks up their textures and numbers by property name.
 */
#include "engine/render/Material.h"

namespace engine {

REGISTER(Material)

Ref<Material> Material::Create(std::string shader, std::string name) {
  auto material = std::make_unique<Material>();
  material->_shader = std::move(shader);
  material->SetName(std::move(name));
  return Keep(std::move(material));
}

// The mark of belonging to a renderer isn't copied, so the copy starts without it.
Ref<Material> Material::Copy() const {
  const Ref<Material> copy = Create(_shader, Name());
  copy->_colour = _colour;
  copy->_textures = _textures;
  copy->_floats = _floats;
  return copy;
}

// Uses find rather than the index operator, so that asking for an unset property adds no entry.
// GetFloat does the same.
Ref<Texture> Material::GetTexture(std::string_view property) const {
  const auto found = _textures.find(std::string(property));
  return found == _textures.end() ? nullptr : found->second;
}

void Material::SetTexture(std::string_view property, const Ref<Texture>& texture) {
  _textures[std::string(property)] = texture;
}

float Material::GetFloat(std::string_view property) const {
  const auto found = _floats.find(std::string(property));
  return found == _floats.end() ? 0 : found->second;
}

void Material::SetFloat(std::string_view property, float value) {
  _floats[std::string(property)] = value;
}

}  // namespace engine
