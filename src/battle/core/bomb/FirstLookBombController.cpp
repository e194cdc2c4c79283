/*
 * Loads the bomb for the local player's hands and passes visibility and skins on to its view.
 * InitView has to succeed first, since the other calls do nothing while there is no view.
 */
#include "battle/core/bomb/FirstLookBombController.h"

#include "battle/core/bomb/BombViewController.h"
#include "battle/presentation/loaders/PersonModelLoader.h"
#include "engine/core/Log.h"
#include "foundation/GameLayers.h"

REGISTER(FirstLookBombController)

void FirstLookBombController::InitView() {
  // A repeated call keeps the loaded view and only finds its skins again and hides it; after a
  // failed load it tries once more.
  if (!_bombView) {
    LoadView();
  }
  if (_bombView) {
    _bombView->InitSkin();
    _bombView->SetActive(false);
  }
}

void FirstLookBombController::LoadView() {
  const engine::Ref<engine::Object> model =
      PersonModelLoader::LoadBombFirstLook("Bomb", handsContainer, GameLayers::WEAPON_CAMERA);
  if (!model) {
    engine::Log::Error("The bomb's first-look model was not found in the resource folder");
    return;
  }
  _bombView = model->Get<BombViewController>();
  if (!_bombView) {
    engine::Log::Error("The bomb's first-look model was found, but its view component is missing");
    // Without the view component nothing here could hide the model, so it must not stay in the
    // hands.
    engine::Destroy(model);
  }
}

void FirstLookBombController::Kill() {
  if (_bombView) {
    _bombView->SetActive(false);
  }
}

void FirstLookBombController::SetActiveSkin(SkinType skinType) {
  if (_bombView) {
    _bombView->EnableSkin(skinType);
  }
}

void FirstLookBombController::SetSkinAsset(SkinType skinType, const engine::Ref<FirstLookSkinAsset>& skinAsset) {
  if (_bombView && skinAsset) {
    _bombView->SetSkinDiffuseTexture(skinType, skinAsset->DiffuseTexture());
  }
}
