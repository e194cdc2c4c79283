/*
 * Starts a routine for each texture path in use, puts the textures that arrive into the
 * controller's own material, and raises OnMaterialReady when none is outstanding. InitPathes and
 * Init come before SetupAndLoadMaterial, which without a material returns and raises nothing.
 * _loadingCounter tells when a load is complete, and _currentLoad tells its results from those of
 * an earlier one.
 */
#include "battle/presentation/loaders/TextureController.h"

#include "battle/presentation/loaders/TextureLoadManager.h"
#include "engine/assets/Assets.h"
#include "engine/core/Log.h"

void TextureController::InitPathes(std::string diffuse, std::string specular, std::string normal) {
  _diffuseTexturePath = std::move(diffuse);
  _specularTexturePath = std::move(specular);
  _bumpTexturePath = std::move(normal);
}

void TextureController::Init(const engine::Ref<engine::Material>& material) {
  if (material) {
    _activeMaterial.CopyFrom(material);
  }
}

void TextureController::SetupAndLoadMaterial(bool isThirdLook) {
  _isDiffuseOnly = TextureLoadManager::GetTextureLoadMode(isThirdLook);
  if (!_activeMaterial.Get()) {
    return;
  }
  _isDone = false;
  _loadingCounter = 0;
  // Results of earlier routines no longer match this number, so they can't lower the counter that
  // was just reset. If load 1 still waits for two textures when load 2 starts with three, only
  // those three count down to Finish.
  ++_currentLoad;
  const auto queue = [&](Channel channel, const std::string& path) {
    if (!path.empty()) {
      ++_loadingCounter;
      TextureLoadManager& manager = TextureLoadManager::Instance();
      manager.StartRoutine(Load(this, _currentLoad, channel, path, manager.GetTextureQueueDelay(isThirdLook)));
    }
  };
  queue(Channel::Diffuse, _diffuseTexturePath);
  if (!_isDiffuseOnly) {
    queue(Channel::Specular, _specularTexturePath);
    queue(Channel::Bump, _bumpTexturePath);
  }
  if (_loadingCounter == 0) {
    Finish();
  }
}

// The manager runs this routine, so it can go on after the controller is gone. It is therefore
// static, checks the controller after the waits, and holds its own copy of the path.
engine::Routine TextureController::Load(engine::Ref<TextureController> controller, int load, Channel channel,
                                        std::string path, float delay) {
  if (delay > 0) {
    co_await engine::Seconds(delay);
  }
  const auto request = engine::Assets::LoadAsync<engine::Texture>(path);
  co_await request;
  if (controller && controller->_currentLoad == load) {
    controller->OnTextureLoaded(channel, request->Asset());
  }
}

void TextureController::OnTextureLoaded(Channel channel, const engine::Ref<engine::Texture>& texture) {
  engine::Material& material = *_activeMaterial.Get();
  // A missing specular texture is accepted in silence, while a missing diffuse or bump texture is
  // logged.
  if (texture) {
    material.SetTexture(channel == Channel::Diffuse    ? "_MainTex"
                        : channel == Channel::Specular ? "_AlphaTex"
                                                       : "_BumpTex",
                        texture);
  } else if (channel != Channel::Specular) {
    engine::Log::Error(channel == Channel::Diffuse ? "[OnAsyncDiffuseLoaded] Async operation texture is null"
                                                   : "[OnAsyncBumpedLoaded] Async operation texture is null");
  }
  if (channel == Channel::Diffuse) {
    material.SetFloat("_DiffuseOnly", _isDiffuseOnly ? 1 : 0);
  }
  // Missing textures count too, or the load would never finish.
  if (--_loadingCounter == 0) {
    Finish();
  }
}

void TextureController::Finish() {
  _isDone = true;
  OnMaterialReady(_activeMaterial.Get());
}
