/*
 * Swaps the weapon on the menu's stage with a routine that runs over several frames. InitDataModel
 * notes the weapon that is wanted; Instantiate3DModel loads it and starts Change, which sends the
 * old one out, waits and brings the new one in. _newWpn and _shownWpnModel are replaced together,
 * while _newWpnModel may already name a weapon that isn't loaded yet. A change is interrupted
 * through StopChange, which also removes the weapon that was leaving.
 */
#include "ui/shop/viewer3d/WeaponView3DContainer.h"

#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "battle/presentation/weapon_views/WeaponSettings.h"
#include "battle/weapons/WeaponTypeHelper.h"
#include "economy/ShopManager.h"
#include "economy/ShopUpgradesManager.h"
#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "foundation/ExceptionAnalytic.h"
#include "foundation/Utils.h"
#include "profile/WeaponPartSlot.h"
#include "ui/shop/viewer3d/MenuWeaponParts.h"

namespace GameUI {

REGISTER(WeaponView3DContainer)

using engine::Log;
using engine::Vec3;
using Vexil::Utils;

namespace {

bool IsForCloseCombat(const Weapon& weapon) {
  return WeaponTypeHelper::IsCloseCombatWeapon(weapon.WeaponType());
}

// Its own when the player has it, else those of the best weapon of its chain that is his; without any, those that it
// comes with.
const WeaponPartSlot& GetSuitableWeaponPartSlot(const Weapon& weapon) {
  const ShopUpgradesManager& upgrades = ShopManager::Instance().UpgradesManager();
  const std::shared_ptr<BaseUpgrade> chain =
      weapon.Upgrade() ? weapon.Upgrade()
                       : ShopUpgradesManager::GetLastUpgradeLevel(upgrades.WeaponUpgrades(), weapon.UpgradeID());
  // Stays null for a weapon that is bought, that has no chain or whose chain has no owned level,
  // and then the weapon itself supplies the parts. A player who owns level 2 and looks at level 4
  // sees it with the parts of level 2.
  const BaseUpgrade* owned = chain && !weapon.IsBuyed() ? chain->GetLastOwnedLevel() : nullptr;
  const Weapon* best = owned ? dynamic_cast<const Weapon*>(owned->RewardShopItem().get()) : &weapon;
  if (best == nullptr) {
    Log::Error(
        Format("[WeaponView3DContainer.GetSuitableWeaponPartSlot(...)] lastBuyedUpgWpn is null. wpn={0}", weapon));
    return weapon.IncludedPartsSlot();
  }
  return best->IsBuyed() ? best->PartSlot() : best->IncludedPartsSlot();
}

void Report(std::string_view lack, const Weapon& weapon) {
  ExceptionAnalytic::Instance().AddException(
      "[WeaponView3DContainer.Instantiate3DModel(...)] Weapon have no {0}. newWpnModel={1}", lack, weapon);
}

}  // namespace

void WeaponView3DContainer::InitDataModel(const std::shared_ptr<JexItem>& item) {
  View3DContainer::InitDataModel(item);
  // The cast gives null for an item that isn't a weapon, and Instantiate3DModel then logs it and
  // returns nothing.
  _newWpnModel = std::dynamic_pointer_cast<Weapon>(item);
}

View3DContainer::ObjectRef WeaponView3DContainer::Instantiate3DModel(const std::string&, const std::string&) {
  if (!_newWpnModel) {
    Log::Error("[WeaponView3DContainer.Instantiate3DModel(JexItem)] _newWpnModel is null");
    return {};
  }
  // Asking again for the weapon on the stage restarts nothing. During a change its model is left
  // as it is, since PrepareNewWeaponToShow activates it when its turn comes.
  if (_newWpn.WeaponObject && _shownWpnModel->SystemName() == _newWpnModel->SystemName()) {
    if (!IsWeaponChangingActive()) {
      _newWpn.WeaponObject->SetActive(true);
    }
    return _newWpn.WeaponObject;
  }
  const LoadedWeaponInfo loaded = InstantiateWeapon(*_newWpnModel);
  if (!loaded.WeaponObject) {
    Report("model", *_newWpnModel);
    return {};
  }
  loaded.WeaponObject->SetActive(false);
  // Has to come before the exchange, while _prevWpn still names the weapon of the change before.
  // If A is leaving for B when C is asked for, A is destroyed here and B becomes the one to leave.
  StopChange();
  _prevWpn = std::exchange(_newWpn, loaded).WeaponObject;
  _shownWpnModel = _newWpnModel;
  _change = StartRoutine(Change());
  return loaded.WeaponObject;
}

LoadedWeaponInfo WeaponView3DContainer::InstantiateWeapon(const Weapon& weapon) const {
  const int layer = _positioningContainer->Layer();
  if (IsForCloseCombat(weapon)) {
    const auto source =
        engine::Assets::Load<engine::Object>(WEAPON_WITH_CUSTOM_MENU_PREFAB_RES_PATH + weapon.ModelName());
    return {PersonModelLoader::Prepare(source, _positioningContainer, layer, true), false};
  }
  const LoadedWeaponInfo loaded = PersonModelLoader::LoadWeapon(weapon.ModelName(), _positioningContainer, layer);
  if (loaded.WeaponView) {
    loaded.WeaponView->ShowWeapon(nullptr);
  }
  return loaded;
}

void WeaponView3DContainer::EnableCurrent() {
  View3DContainer::EnableCurrent();
  // An inactive model is still waiting for its entrance and gets its parts in
  // PrepareNewWeaponToShow.
  if (_newWpn.WeaponObject && _newWpn.WeaponObject->ActiveSelf()) {
    UpdateWeaponParts();
  }
}

void WeaponView3DContainer::DisableCurrent() {
  // The routine is stopped first, or it would go on moving the model. The new weapon is then put
  // in place directly, because it may still be inactive or halfway in.
  if (IsWeaponChangingActive()) {
    StopChange();
    PrepareNewWeaponToShow();
  }
  View3DContainer::DisableCurrent();
}

// ---- the change

void WeaponView3DContainer::StopChange() {
  // Stopping _change alone would not be enough, as SlideOut runs as a routine of its own.
  StopAllRoutines();
  if (_prevWpn) {
    engine::Destroy(_prevWpn);
  }
}

engine::Routine WeaponView3DContainer::Change() {
  const float distance = Distance(_camera->Owner().Position(), _positioningContainer->Position());
  // Half the width of the view at the weapon's distance, with the middle taken as x = 0. For an
  // edge of 3 and the default offsets, the old weapon leaves to -1 - 3 = -4 and the new one starts
  // at 3 + 1 = 4.
  const float edge = Utils::ScreenSizeInWorld(_camera, distance).x / 2;
  _stage = _prevWpn ? Stage::Hiding : Stage::Pause;
  if (_prevWpn && !_prevWpn->ActiveSelf()) {
    // Nobody sees it leave.
    engine::Destroy(_prevWpn);
  }
  if (_prevWpn) {
    const Vec3 place = _prevWpn->Position();
    // Taken out of _positioningContainer, which is reset and centred for the new weapon. SlideOut
    // isn't awaited, so the old one may still be moving by then.
    _prevWpn->SetParent(_container);
    co_await ReturnToStartAngle();
    StartRoutine(SlideOut({_hide3DModelOffset - edge, place.y, place.z}));
  }
  co_await engine::Seconds(_waitSecBeforeShowNewWpn);

  _stage = Stage::Showing;
  if (PrepareNewWeaponToShow()) {
    // The weapon already stands where it belongs, so this spot is kept as the goal before the
    // model is moved to the right edge.
    const Vec3 place = _newWpn.WeaponObject->Position();
    _newWpn.WeaponObject->SetPosition({edge + _spawn3DModelOffset, place.y, place.z});
    co_await MoveTo(_newWpn.WeaponObject, place, _show3DModelSpeed, _showCurve);
  }
}

engine::Routine WeaponView3DContainer::ReturnToStartAngle() {
  // In each frame, since a finger may set another angle; and nothing turns without the rotator.
  do {
    _rotator->SetTarget(_containerStartLocalRotation.y);
    // At least one frame passes before the angle is checked. For directions of length 1, a product
    // of 0.9 means that about 26 degrees are left, so the slide begins before the turn is quite
    // complete.
    co_await engine::NextFrame();
  } while (_rotator->Enabled() && Dot(_containerStartForwardDirInWorld, _container->Forward()) < 0.9f);
}

engine::Routine WeaponView3DContainer::SlideOut(Vec3 target) {
  co_await MoveTo(_prevWpn, target, _hide3DModelSpeed, _hideCurve);
  if (_prevWpn) {
    engine::Destroy(_prevWpn);
  }
}

bool WeaponView3DContainer::PrepareNewWeaponToShow() {
  const ObjectRef weapon = _newWpn.WeaponObject;
  const bool isFramed = IsForCloseCombat(*_shownWpnModel);
  const auto settings = weapon->Get<WeaponSettings>();
  // A weapon for close combat is shown as a whole, others by the dummy of their settings. Past the
  // check below, settings can't be null unless isFramed is true, and the later lines rely on that.
  // A failure returns before the weapon is activated.
  const ObjectRef model = isFramed ? weapon : settings ? settings->DummyGO() : nullptr;
  if (!model) {
    Report("Dummy object", *_shownWpnModel);
    return false;
  }
  weapon->SetActive(true);
  _currentGOTransform = model;
  model->SetLocalPosition({});
  model->SetLocalRotation({});
  model->SetLocalScale(Vec3::One() * (isFramed ? 1 : settings->ShopScaleFactor()));
  model->SetName(_shownWpnModel->SystemName());
  ResetRotation();
  _positioningContainer->SetLocalPosition({});
  // The flag is cleared at its first use, so a loaded weapon is reinitialised here once at most,
  // even if it is prepared again.
  if (std::exchange(_newWpn.IsWeaponFromPool, false) && _newWpn.WeaponView) {
    _newWpn.WeaponView->ReinitView();
  }
  UpdateWeaponParts();
  // Comes after the parts, so that those now under the model get the stage's layer too.
  Utils::SetLayerRecursively(model, _positioningContainer->Layer());
  if (isFramed) {
    return true;
  }
  if (const engine::Ref<engine::Collider> box = settings->Collider()) {
    // The box is enabled just for measuring. Its bounds are read again for the centring, because
    // the rotation before it can change them.
    box->SetEnabled(true);
    model->SetLocalAngles(settings->DummyLocalRotation());
    RotateContainerConsiderBounds(box->WorldBounds());
    CenterContainerModelConsiderBounds(box->WorldBounds());
    box->SetEnabled(false);
  } else {
    Report("BoxCollider", *_shownWpnModel);
  }
  return true;
}

void WeaponView3DContainer::UpdateWeaponParts() {
  if (const auto view = _newWpn.WeaponObject->GetInDescendants<BaseWeaponViewController>(true)) {
    ShowWeaponParts(*view, GetSuitableWeaponPartSlot(*_shownWpnModel));
  } else {
    Log::Error(
        Format("[WeaponView3DContainer.InstantiateWeapon(...)] dummyObj has no BaseWeaponViewController. wpn={0}",
               *_shownWpnModel));
  }
}

}  // namespace GameUI
