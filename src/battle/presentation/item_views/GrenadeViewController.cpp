/*
 * Leads the local player's grenade through the animator states "Get", "Throw" and "Away", to which
 * it subscribes on enabling. The end of each runs the callback kept for it, and after "Throw" and
 * "Away" the object is switched off as well. Effects come separately, from events on single
 * animation frames.
 */
#include "battle/presentation/item_views/GrenadeViewController.h"

#include "battle/presentation/animator_events/StatePlayback.h"
#include "battle/presentation/first_look/FirstLookEffects.h"
#include "data/config/Configuration.h"
#include "engine/core/Log.h"

REGISTER(GrenadeViewController)

void GrenadeViewController::OnEnabled() {
  if (!_animator) {
    engine::Log::Error("VIEW error: animator is missing", this);
    return;
  }
  _animator->SetLayerWeight(0, 1);
  for (const engine::Ref<BaseStateHandler>& handler : _animator->Behaviours<BaseStateHandler>()) {
    if (handler->StateName() == "Get") {
      handler->Subscribe(this, &GrenadeViewController::OnGetWeaponStateEvent);
    } else if (handler->StateName() == "Throw") {
      handler->Subscribe(this, &GrenadeViewController::OnThrowStateEvent);
    } else if (handler->StateName() == "Away") {
      handler->Subscribe(this, &GrenadeViewController::OnWeaponAwayEvents);
    }
  }
}

void GrenadeViewController::SetSkinDiffuseTexture(SkinType type, const engine::Ref<engine::Texture>& texture) {
  _skins.SetDiffuseTexture(type, texture);
}

void GrenadeViewController::ShowGrenade(Callback onShown) {
  // Kept before the object is switched on, so that the end of "Get" finds the new callback.
  _onGrenadeShownHandler = std::move(onShown);
  Owner().SetActive(true);
}
void GrenadeViewController::LaunchGrenade() {
  // Sets just the speed. What follows the throw is in OnWeaponHide, which has to be set
  // beforehand.
  _animator->SetFloat("ThrowSpeed", Configuration::GrenadeThrowSpeed);
}
void GrenadeViewController::HideGrenade(Callback onHidden) {
  // The object has to be active for "Away" to play; the end of that state switches it off again.
  Owner().SetActive(true);
  _onGrenadeHiddenHandler = std::move(onHidden);
  if (_animator) {
    _animator->SetTrigger("ChangeWeapon");
  }
}

void GrenadeViewController::OnGetWeaponStateEvent(StateEventType type) {
  if (type == StateEventType::End) {
    RunCallback(_onGrenadeShownHandler);
  }
}
void GrenadeViewController::OnThrowStateEvent(StateEventType type) {
  // Without OnWeaponHide the grenade stays visible after the animation.
  if (type == StateEventType::End && OnWeaponHide) {
    RunCallback(OnWeaponHide);
    Owner().SetActive(false);
  }
}
void GrenadeViewController::OnWeaponAwayEvents(StateEventType type) {
  if (type == StateEventType::End) {
    Owner().SetActive(false);
    // The member is emptied before the callback runs, so a HideGrenade called from inside it keeps
    // its own callback.
    RunCallback(std::exchange(_onGrenadeHiddenHandler, nullptr));
  }
}

void GrenadeViewController::AnimationFrameEventHandler(const engine::Ref<AnimationEventData>& data) {
  if (!_handleEffects) {
    return;
  }
  if (!data) {
    engine::Log::Error("animation handle data is NULL");
    return;
  }
  // Made for each event, so it uses the shot target and the audio source of this moment.
  const FirstLookEffects effects{"Grenade", ShotTarget(), GrenadeAudioSource()};
  for (const AnimationEffectData& effect : data->effects) {
    effects.Play(effect);
  }
}

void GrenadeViewController::OnSendToPool() {
  BaseGrenadeViewController::OnSendToPool();
  _skins.Clear();
  // OnWeaponHide is already emptied by the base.
  _onGrenadeShownHandler = _onGrenadeHiddenHandler = nullptr;
}
