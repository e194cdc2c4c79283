/*
 * Holds what the grenade views in both looks share, while derived classes decide how a grenade is
 * shown, hidden and given hands. The base keeps one skin for the model and puts it on the parts
 * whenever it changes. OnCreated has to come before OnStarted, which loads textures onto the
 * material taken there; a reused model goes through ReinitView instead.
 */
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "battle/avatar/appearance/SkinType.h"
#include "battle/presentation/loaders/ModelSkin.h"
#include "foundation/IPoolObject.h"

namespace engine {
class AudioSource;
}

// Sits on the model of a grenade that a player holds.
class BaseGrenadeViewController : public engine::Component, public IPoolObject {
 public:
  using Callback = std::function<void()>;

  // Set before a throw; runs when the throw's animation ends.
  Callback OnWeaponHide;

  // Handed to the texture loading of the skin.
  virtual bool IsThirdLookController() const { return false; }
  // Where the grenade leaves from.
  const engine::Ref<engine::Object>& ShotTarget() const { return _shotTarget; }
  void SetShotTarget(const engine::Ref<engine::Object>& shotTarget) { _shotTarget = shotTarget; }
  const engine::Ref<engine::AudioSource>& GrenadeAudioSource() const { return _grenadeAudioSource; }

  // Nothing else sets the source, so it has to come before any sound is played through it.
  void InitAudioSource(const engine::Ref<engine::AudioSource>& audioSource) { _grenadeAudioSource = audioSource; }
  // For a model that is used again.
  void ReinitView();
  void ResetSkinToDefault() { _skin.Reset(); }
  // An empty texture leaves the present skin as it is; ResetSkinToDefault takes a skin off.
  void SetSkin(const engine::Ref<engine::Texture>& texture) { _skin.Paint(texture); }

  virtual void ShowGrenade(Callback onShown) = 0;
  virtual void HideGrenade(Callback onHidden) = 0;
  virtual void LaunchGrenade() {}

  // The hands of the two sides.
  virtual void InitSkin() {}
  virtual void EnableSkin(SkinType type) = 0;
  virtual void SetSkinDiffuseTexture(SkinType, const engine::Ref<engine::Texture>&) {}

  // Undoes the switching off in OnSendToPool.
  void OnPop() override { Owner().SetActive(true); }
  void OnSendToPool() override;
  void AddToPool() override {}

 protected:
  void OnCreated() override;
  void OnStarted() override;

 private:
  void ShowSkin() { _skin.ApplyTo(_baseParts); }

  engine::Ref<engine::Object> _shotTarget;
  Renderers _baseParts;
  TextureController _textureController;
  // Comes before _paintRequestPath: when both are set, OnStarted shows this one and does not load
  // the paint.
  std::optional<TextureController> _uniqSkinTextureController;
  std::string _paintRequestPath;
  ModelSkin _skin;
  engine::Ref<engine::AudioSource> _grenadeAudioSource;

  COMPONENT(BaseGrenadeViewController, engine::Component, IPoolObject)
  FIELDS(_shotTarget, FIELD_AS(_baseParts, "BaseParts"), _textureController,
         FIELD_AS(_uniqSkinTextureController, "uniqSkinTextureController"), _paintRequestPath)
};
