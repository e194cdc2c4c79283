/*
 * Shows an item until its animation ends, then reports and hides it. OnEnabled subscribes to the
 * animator states with the name that the derived class gives, Launch shows the object and keeps
 * the callback, and the End event runs it. Finish takes the same way without waiting for the
 * animator. The skin works beside this and calls ShowSkin whenever the material changes.
 */
#include "battle/presentation/item_views/BaseItemViewController.h"

#include "battle/presentation/animator_events/StatePlayback.h"
#include "engine/core/Log.h"
#include "foundation/ExceptionAnalytic.h"

REGISTER(BaseItemViewController)

void BaseItemViewController::OnCreated() {
  _skin.OnChanged.Add(this, &BaseItemViewController::ShowSkin);
  if (!_skin.Init(_baseParts)) {
    engine::Log::Info("<color=#C575FF>Error init base mat because base part array is empty</color>", this);
  }
}
void BaseItemViewController::OnStarted() {
  _skin.LoadTextures(_textureController, IsThirdLook());
}
void BaseItemViewController::InitBaseParts() {
  _baseParts = GetAllInDescendants<engine::Renderer>(true);
}
void BaseItemViewController::ShowSkin() {
  // Missing renderers are just reported here, with the item's name; ApplyTo passes over them and
  // the others still get their material.
  for (const engine::Ref<engine::Renderer>& renderer : _baseParts) {
    if (!renderer) {
      ExceptionAnalytic::Instance().AddException("JXR-800 item {0} base parts contain missing renderers", Name());
    }
  }
  _skin.ApplyTo(_baseParts);
}
void BaseItemViewController::SetSkinDiffuseTexture(SkinType type, const engine::Ref<engine::Texture>& texture) {
  _skins.SetDiffuseTexture(type, texture);
}

bool BaseItemViewController::EventSystemState() const {
  return _animator && _animator->LayerWeight(0) > 0;
}
void BaseItemViewController::SetEventSystemState(bool state) {
  if (state && _animator) {
    _animator->SetLayerWeight(0, 1);
  }
}

void BaseItemViewController::OnEnabled() {
  if (!_animator) {
    return;
  }
  SetEventSystemState(true);
  for (const engine::Ref<BaseStateHandler>& handler : _animator->Behaviours<BaseStateHandler>()) {
    if (handler->StateName() == StateHandleName()) {
      handler->Subscribe(this, &BaseItemViewController::OnStateEvent);
    }
  }
}

void BaseItemViewController::Launch(Callback onComplete) {
  Show();
  _onComplete = std::move(onComplete);
}
void BaseItemViewController::OnStateEvent(StateEventType type) {
  // Without a callback the End does nothing, so an item that was shown but not launched stays
  // visible. The callback runs while the item can still be seen.
  if (type == StateEventType::End && _onComplete) {
    RunCallback(_onComplete);
    Hide();
  }
}
