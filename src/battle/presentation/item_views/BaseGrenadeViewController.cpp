/*
 * Ties the skin of a grenade to the life of its component: creation takes the plain material, the
 * start chooses a skin and loads the textures, and a return to the pool hides the model.
 */
#include "battle/presentation/item_views/BaseGrenadeViewController.h"

REGISTER(BaseGrenadeViewController)

void BaseGrenadeViewController::OnCreated() {
  _skin.OnChanged.Add(this, &BaseGrenadeViewController::ShowSkin);
  _skin.Init(_baseParts);
}

void BaseGrenadeViewController::OnStarted() {
  if (_uniqSkinTextureController) {
    _skin.ShowUnique(*_uniqSkinTextureController);
  } else if (!_paintRequestPath.empty()) {
    _skin.Paint(_paintRequestPath);
  }
  _skin.LoadTextures(_textureController, IsThirdLookController());
}

void BaseGrenadeViewController::ReinitView() {
  ResetSkinToDefault();
  OnStarted();
}

void BaseGrenadeViewController::OnSendToPool() {
  Owner().SetActive(false);
  // The last holder's callback must not run for the next one.
  OnWeaponHide = nullptr;
}
