/*
 * Works out which material a model wears from parts that arrive at different times: the plain
 * copy, the loaded textures, and a paint or a unique material. Each arrival is stored and ends in
 * Refresh, which rebuilds the painted copy and raises OnChanged. The owner then calls ApplyTo. A
 * new request first forgets the one before it.
 */
#include "battle/presentation/loaders/ModelSkin.h"

bool ModelSkin::Init(const Renderers& renderers) {
  if (renderers.empty() || !renderers.front()) {
    return false;
  }
  // A second Init keeps the first copy, since by then the renderers may wear a skin.
  if (!_plain.Get()) {
    _plain.CopyFrom(renderers.front()->SharedMaterial());
    _plain.Get()->SetName("baseMatInstance");
  }
  return true;
}

void ModelSkin::LoadTextures(TextureController& textures, bool isThirdLook) {
  _isThirdLook = isThirdLook;
  // A model that is used again keeps the textures that it has, and shows them meanwhile.
  if (!_textured) {
    textures.Init(_plain.Get());
  }
  textures.OnMaterialReady.Set(this, &ModelSkin::OnTexturesReady);
  textures.SetupAndLoadMaterial(isThirdLook);
}

void ModelSkin::OnTexturesReady(const MaterialRef& material) {
  _textured = material;
  _textured->SetName("baseMatInstance");
  // A unique skin asked for before the textures has waited for them, because it is built on their
  // material. One that is already there is not loaded again.
  if (_uniqueTextures && !_unique) {
    LoadUniqueTextures();
  }
  Refresh();
}

void ModelSkin::Paint(const std::string& texturePath) {
  Reset();
  _paintRequest = engine::Assets::LoadAsync<engine::Texture>(texturePath);
  // The handler reads _paintRequest, so Forget clears it on the old request when it empties that
  // member.
  _paintRequest->OnDone.Add(this, "skin", [this] {
    _paint = _paintRequest->Asset();
    Refresh();
  });
}
void ModelSkin::Paint(const engine::Ref<engine::Texture>& texture) {
  if (texture) {
    // Forget and not Reset: the Refresh below is enough, and the model does not change to its
    // default look in between.
    Forget();
    _paint = texture;
    Refresh();
  }
}

void ModelSkin::ShowUnique(const std::string& materialPath) {
  Reset();
  _uniqueRequest = engine::Assets::LoadAsync<engine::Material>(materialPath);
  _uniqueRequest->OnDone.Add(this, "skin", [this] { OnUniqueReady(_uniqueRequest->Asset()); });
}
void ModelSkin::ShowUnique(const TextureController& paths) {
  Reset();
  // A copy of its own, so its handler and its material do not touch the caller's controller.
  _uniqueTextures.emplace(paths);
  if (_textured) {
    LoadUniqueTextures();
  }
}
void ModelSkin::LoadUniqueTextures() {
  _uniqueTextures->Init(_textured);
  _uniqueTextures->OnMaterialReady.Set(this, &ModelSkin::OnUniqueReady);
  _uniqueTextures->SetupAndLoadMaterial(_isThirdLook);
}
void ModelSkin::OnUniqueReady(const MaterialRef& material) {
  _unique = material;
  if (_unique) {
    _unique->SetName("UniqMatInstance");
  }
  Refresh();
}

void ModelSkin::Reset() {
  Forget();
  Refresh();
}
void ModelSkin::Forget() {
  if (_paintRequest) {
    // The load may still finish, but nobody listens to it any more.
    std::exchange(_paintRequest, nullptr)->OnDone.Clear();
  }
  if (_uniqueRequest) {
    std::exchange(_uniqueRequest, nullptr)->OnDone.Clear();
  }
  _uniqueTextures.reset();
  _paint = nullptr;
  _unique = nullptr;
}

void ModelSkin::Refresh() {
  // Needs both, whichever came first. The copy is made anew each time, so it follows textures that
  // were loaded again.
  if (_textured && _paint) {
    _painted.CopyFrom(_textured);
    _painted.Get()->SetName("paintMatInstance");
    _painted.Get()->SetColour(engine::Colour::White());
    _painted.Get()->SetMainTexture(_paint);
  } else {
    _painted.Release();
  }
  // Before Init there is no material to show, so nobody is told.
  if (Material()) {
    OnChanged();
  }
}

ModelSkin::MaterialRef ModelSkin::Material() const {
  // A unique material that arrives before the textures waits: until they are there the plain one
  // is shown.
  return !_textured ? _plain.Get() : _unique ? _unique : _textured;
}
ModelSkin::MaterialRef ModelSkin::PaintedMaterial() const {
  return _painted.Get() ? _painted.Get() : Material();
}

void ModelSkin::ApplyTo(const Renderers& renderers) const {
  for (const engine::Ref<engine::Renderer>& renderer : renderers) {
    if (renderer) {
      renderer->SetSharedMaterial(PaintedMaterial());
    }
  }
}
