#pragma once

#include <string>
#include <string_view>

#include "engine/assets/Asset.h"
#include "engine/core/OrderedMap.h"
#include "engine/math/Colour.h"
#include "engine/render/Texture.h"

namespace engine {

// How a surface looks: a shader by name, a colour, and further values by property. A file "*.material" holds its
// fields.
//
// Shaders: "Lit" (the default), "Lit/Rim" (a glowing rim: "_RimPower", "_RimShift"), "Lit/Grid" (a fine grid of one
// metre), "Unlit", "Unlit/Additive", "Unlit/Noise" ("_TimeValue", "_Factor1" to "_Factor3"). An unknown name draws as
// "Lit".
class Material : public DataAsset {
 public:
  static Ref<Material> Create(std::string shader = "Lit", std::string name = {});
  // A copy with values of its own that shows the same textures.
  Ref<Material> Copy() const;

  const std::string& Shader() const { return _shader; }
  void SetShader(std::string name) { _shader = std::move(name); }

  Colour MainColour() const { return _colour; }
  void SetColour(const Colour& colour) { _colour = colour; }

  // "_MainTex", "_AlphaTex", "_BumpTex". None when never set.
  Ref<Texture> GetTexture(std::string_view property) const;
  void SetTexture(std::string_view property, const Ref<Texture>& texture);
  Ref<Texture> MainTexture() const { return GetTexture("_MainTex"); }
  void SetMainTexture(const Ref<Texture>& texture) { SetTexture("_MainTex", texture); }

  // 0 when never set.
  float GetFloat(std::string_view property) const;
  void SetFloat(std::string_view property, float value);

  // Made by a renderer for itself, which also ends it.
  bool BelongsToRenderer() const { return _belongsToRenderer; }
  void SetBelongsToRenderer() { _belongsToRenderer = true; }

 private:
  std::string _shader = "Lit";
  Colour _colour = Colour::White();
  OrderedMap<std::string, Ref<Texture>> _textures;
  OrderedMap<std::string, float> _floats;
  bool _belongsToRenderer = false;

  COMPONENT(Material, DataAsset)
  FIELDS(FIELD_AS(_shader, "Shader"), FIELD_AS(_colour, "Colour"), FIELD_AS(_textures, "Textures"),
         FIELD_AS(_floats, "Floats"))
};

}  // namespace engine
