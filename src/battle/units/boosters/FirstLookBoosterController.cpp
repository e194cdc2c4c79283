/*
 * Shows the boosters in the local player's hands and tells whoever launched one when the hands are
 * free. The skins are stored here and put on each view as it is loaded, and on the loaded ones
 * when a skin changes. One stored completion links Launch, Process and the end of the animation.
 */
#include "battle/units/boosters/FirstLookBoosterController.h"

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/presentation/item_views/BoosterViewControllers.h"
#include "battle/presentation/loaders/PersonModelLoader.h"
#include "foundation/GameLayers.h"

REGISTER(FirstLookBoosterController)

bool FirstLookBoosterController::CanLaunchBooster() const {
  // The base check goes first: a current booster exists only between Init and Clean, which is also
  // the time when _player is set.
  return BoosterController::CanLaunchBooster() && _player->Health() < _player->MaxHealth();
}

engine::Ref<BaseItemViewController> FirstLookBoosterController::LoadView(const BattleBooster& booster) {
  const engine::Ref<engine::Object> model =
      PersonModelLoader::LoadBoosterFirstLook(booster.ModelName(), _handsContainer, GameLayers::WEAPON_CAMERA);
  const auto view = model ? model->GetInDescendants<BoosterViewController>(true) : nullptr;
  if (!view) {
    DiscardModel(model, booster);
    return nullptr;
  }
  view->InitSkin();
  Dress(*view);
  return view;
}

void FirstLookBoosterController::InitBooster(BattleBooster& booster) {
  BoosterController::InitBooster(booster);
  // A spawn thus starts without a cooldown. SelectBooster doesn't come through here.
  booster.Restart();
}

void FirstLookBoosterController::Kill() {
  // Dropped without a call, so an animation that ends later finds nothing to complete.
  _onComplete = nullptr;
  BoosterController::Kill();
}

// ---- the arms' skins

void FirstLookBoosterController::Dress(BaseItemViewController& view) const {
  if (_currentSkinType) {
    view.EnableSkin(*_currentSkinType);
  }
  for (const auto& [type, asset] : _customSkins) {
    if (asset) {
      view.SetSkinDiffuseTexture(type, asset->DiffuseTexture());
    }
  }
}

void FirstLookBoosterController::DressAll() const {
  for (const BoosterRef& booster : _boosters) {
    if (booster->BoosterView()) {
      Dress(*booster->BoosterView());
    }
  }
}

// Forgets the textures of the earlier skin, so SetSkinAsset has to come after this call; a texture
// set before it is lost for views loaded later.
void FirstLookBoosterController::SetActiveSkin(SkinType skinType) {
  _currentSkinType = skinType;
  // If his present kit has a skin, it follows.
  _customSkins.clear();
  DressAll();
}

void FirstLookBoosterController::SetSkinAsset(SkinType skinType, const engine::Ref<FirstLookSkinAsset>& skinAsset) {
  // An empty asset may be stored; Dress skips it and leaves the texture as it is.
  _customSkins[skinType] = skinAsset;
  DressAll();
}

// ---- while it has the hands

void FirstLookBoosterController::Launch(std::int64_t /*launchTime*/, std::int64_t /*processTime*/,
                                        std::function<void()> onComplete) {
  // Stored before the launch, so that an animation that ends at once still finds it.
  _onComplete = std::move(onComplete);
  LaunchBoosterAnimation([self = engine::Ref(this)] { self->Complete(); });
}

bool FirstLookBoosterController::Process(std::int64_t /*timeNow*/) {
  if (CurrentBooster() && CurrentBooster()->IsInAction()) {
    return true;
  }
  Complete();
  return false;
}

void FirstLookBoosterController::Complete() {
  // The field is emptied before the call. A second Complete then does nothing, and a completion
  // that launches again doesn't have its new callback wiped.
  if (const std::function<void()> onComplete = std::exchange(_onComplete, nullptr)) {
    onComplete();
  }
}

void FirstLookBoosterController::OnChangeProcessor(std::function<void()> complete) {
  // The completion of the interrupted launch is dropped; only the one passed in here runs.
  _onComplete = nullptr;
  if (CurrentBooster() && CurrentBooster()->BoosterView()) {
    CurrentBooster()->BoosterView()->Hide();
  }
  if (complete) {
    complete();
  }
}
