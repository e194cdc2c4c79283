#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "battle/presentation/loaders/TextureController.h"
#include "engine/assets/Assets.h"
#include "engine/render/Renderer.h"

using Renderers = std::vector<engine::Ref<engine::Renderer>>;

// The material of one model, and the skin over it. Its textures and the skin load in any order: the skin shows when
// both are there. Only the skin that was asked for last ever shows.
class ModelSkin : public engine::EventTarget {
  using MaterialRef = engine::Ref<engine::Material>;

 public:
  // The model has to take its materials anew.
  engine::Event<> OnChanged;

  // Starts from the material of the first renderer, once; false without one.
  bool Init(const Renderers& renderers);
  // The controller belongs to the same model.
  void LoadTextures(TextureController& textures, bool isThirdLook);

  void Paint(const std::string& texturePath);
  void Paint(const engine::Ref<engine::Texture>& texture);
  void ShowUnique(const std::string& materialPath);
  void ShowUnique(const TextureController& paths);
  // Without a skin, whatever still loads.
  void Reset();

  // None before Init.
  MaterialRef Material() const;
  // For the renderers that take paint.
  MaterialRef PaintedMaterial() const;
  // Missing renderers are skipped.
  void ApplyTo(const Renderers& renderers) const;

 private:
  void Forget();
  void OnTexturesReady(const MaterialRef& material);
  void LoadUniqueTextures();
  void OnUniqueReady(const MaterialRef& material);
  void Refresh();

  MaterialInstance _plain;
  MaterialRef _textured;  // none until the textures are there
  bool _isThirdLook = false;

  std::shared_ptr<engine::AssetRequest<engine::Texture>> _paintRequest;
  engine::Ref<engine::Texture> _paint;
  MaterialInstance _painted;
  std::shared_ptr<engine::AssetRequest<engine::Material>> _uniqueRequest;
  std::optional<TextureController> _uniqueTextures;
  MaterialRef _unique;
};
