/*
 * Shows the player's soldier in the menus, dressed and armed like the selected kit. The body is
 * fetched once and searched for its appearance, animator and hand; after that, events of the kits,
 * the view and the weapon slot keep it up to date. Clothes are applied from a copy of the kit's
 * view, so they can be changed here without touching the kit. The weapon in hand is tracked by two
 * fields that are set and cleared together when weapons are swapped. Dispose() takes the listeners
 * off, destroys the weapon and returns the body to the pool.
 */
#include "ui/shop/viewer3d/CharacterView3DContainer.h"

#include "battle/avatar/animation/ThirdLookPlayerAnimator.h"
#include "battle/avatar/appearance/PlayerAppearance.h"
#include "battle/avatar/players/CharacterManager.h"
#include "battle/presentation/loaders/PersonModelLoader.h"
#include "battle/presentation/third_look/ThirdLookWeaponViewController.h"
#include "battle/weapons/controllers/ThirdLookWeaponController.h"
#include "data/catalogue/Wear.h"
#include "data/config/Configuration.h"
#include "economy/ShopManager.h"
#include "engine/core/Log.h"
#include "foundation/ExceptionAnalytic.h"
#include "foundation/GameLayers.h"
#include "foundation/Listening.h"
#include "foundation/Lookup.h"
#include "foundation/PoolWrapper.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/UserKit.h"
#include "profile/UserKitsController.h"
#include "profile/WeaponPartSlot.h"
#include "ui/shop/viewer3d/MenuPoseManager.h"
#include "ui/shop/viewer3d/MenuWeaponParts.h"

namespace GameUI {

REGISTER(CharacterView3DContainer)

using engine::Log;

namespace {

constexpr int MAIN_SLOT = static_cast<int>(WeaponSlot::SlotType::Main);

// Null while there is no controller or no kit chosen, so callers have to test it.
std::shared_ptr<UserKit> SelectedKit() {
  return LocalUser::KitsCtrl() ? LocalUser::KitsCtrl()->SelectedKit() : nullptr;
}

std::shared_ptr<Wear> DefaultMask() {
  return FindBy(ShopManager::Instance().WearMasks(), Configuration::DefaultMaskSystemName(), &Wear::SystemName);
}

void ReportMissing(std::string_view method, std::string_view field) {
  ExceptionAnalytic::Instance().AddException("[CharacterView3DContainer.{0}()] {1} is null", method, field);
}

}  // namespace

void CharacterView3DContainer::InitContainer(const engine::Ref<engine::Camera>& camera) {
  View3DContainer::InitContainer(camera);
  // The home position, to which EnableCurrent() returns after StandAt() has moved the container.
  _place = Owner().LocalPosition();
}

View3DContainer::ObjectRef CharacterView3DContainer::InstantiateCharacter3DModel() {
  // Later calls return the same body until Dispose() clears the field. If none could be had, the
  // next call tries again.
  if (!_currentGOTransform) {
    _currentGOTransform = CharacterManager::GetRemotePlayer(GameLayers::WEAPON_CAMERA, nullptr);
    if (_currentGOTransform) {
      _currentGOTransform->SetTag("Respawn");
      // Needs the body in its field already, since FollowPivot() does nothing without it.
      ResetRotation();
      PrepareCharacterView();
    }
  }
  return _currentGOTransform;
}

void CharacterView3DContainer::PrepareCharacterView() {
  // A missing component is reported and the rest is still prepared; code that uses the field later
  // tests it where it can run without one.
  if ((_playerAppearance = _currentGOTransform->Get<PlayerAppearance>())) {
    _playerAppearance->InitSkins(false);
    _playerAppearance->InitAccessory();
    _playerAppearance->ChangeTeam(BattleTeam::Terror);
  } else {
    ReportMissing("PrepareCharacterView", "_playerAppearance");
  }
  if ((_thirdLookPlayerAnimator = _currentGOTransform->Get<ThirdLookPlayerAnimator>())) {
    _thirdLookPlayerAnimator->SetIsLockSpine(false);
    // Lets the left hand follow the pose that each weapon brings; Dispose() turns it off again.
    _thirdLookPlayerAnimator->LeftIK()->SetEnabled(true);
  } else {
    ReportMissing("PrepareCharacterView", "_thirdLookPlayerAnimator");
  }
  // Must be found before the kit is shown, because PrepareWeaponInHandsView() gives up without a
  // hand.
  _hand = _currentGOTransform->Get<ThirdLookWeaponController>()->RightWeaponContainer()->Child("Dummy_offset");

  if (SelectedKit()) {
    ShowSelectedKit();
    // Also raised when his kits were loaded anew, since the server hadn't taken a change.
    LocalUser::KitsCtrl()->OnSelectedUserKitChangedEvent.Add(this, &CharacterView3DContainer::ShowSelectedKit);
  } else {
    ExceptionAnalytic::Instance().AddException(
        "JXR-790 [CharacterView3DContainer.PrepareCharacterView()] LocalUser.KitsCtrl{0} is null. UserID={1}",
        LocalUser::KitsCtrl() ? ".SelectedKit" : "", LocalUser::UserID());
  }
}

void CharacterView3DContainer::ShowSelectedKit() {
  if (const std::shared_ptr<UserKit> kit = SelectedKit()) {
    SetPlayerView(kit->View());
    OnChangeWeaponMainSlot(kit->WeaponSlot());
  }
}

// Listeners go first, so that no event reaches a soldier who is half taken apart. Each is removed
// while the field it hangs on is still set.
void CharacterView3DContainer::Dispose() {
  ListenToParts(false);
  ListenToView(false);
  ListenToSlot(false);
  if (LocalUser::KitsCtrl()) {
    LocalUser::KitsCtrl()->OnSelectedUserKitChangedEvent.Remove(this, &CharacterView3DContainer::ShowSelectedKit);
  }
  // Cleared after ListenToSlot(), which needs the pointer to unsubscribe.
  _playerWeaponSlot = nullptr;
  if (_currentWeaponView) {
    Log::Info("On dispose: now menu weapon willl be destroyed! butt you can place it in pool");
    // The weapon hangs in the soldier's hand, so it has to go before the body is pooled, or the
    // next user would get it too.
    engine::DestroyNow(_currentWeaponView->Owner());
  }
  _currenWpn = nullptr;
  // Emptying the field here makes a second Dispose() stop at the check below, so the body is
  // pooled once.
  const ObjectRef soldier = std::exchange(_currentGOTransform, nullptr);
  if (!soldier) {
    return;
  }
  // His animator can only be reset while he is active.
  soldier->SetActive(true);
  if (const auto animator = std::exchange(_thirdLookPlayerAnimator, nullptr)) {
    animator->LeftIK()->SetEnabled(false);
    animator->MenuReset();
  }
  if (const auto appearance = std::exchange(_playerAppearance, nullptr)) {
    appearance->Revert();
    // Takes the shared view away from the body, which would otherwise carry this soldier's clothes
    // into its next use.
    appearance->SetPlayerView(nullptr);
  }
  _hand = nullptr;
  // Comes last, when the body has been reset and nothing here refers to it any more.
  PoolWrapper::Instance().AddObjectToPool(GroupKey::Characters, soldier);
}

void CharacterView3DContainer::OnDestroyed() {
  // What came from the pool outlives the scene.
  if (PoolWrapper::HasInstance()) {
    // Dispose() ends with a call to the pool, so it is skipped once the pool is gone.
    Dispose();
  }
}

// ---- on the stage

void CharacterView3DContainer::ResetRotation() {
  View3DContainer::ResetRotation();
  // The base turns the pivot back, and the body has to be moved after it by hand.
  FollowPivot();
}

void CharacterView3DContainer::OnFrame() {
  // The pose is copied each frame just while the rotator is on. Whatever moves the container at
  // other times must call FollowPivot() itself, as StandAt() and ResetRotation() do.
  if (_rotator->Enabled()) {
    FollowPivot();
  }
}

void CharacterView3DContainer::FollowPivot() {
  if (_currentGOTransform) {
    _currentGOTransform->SetPose(_container->Position(), _container->Rotation());
  }
}

void CharacterView3DContainer::StandAt(const engine::Vec3& place) {
  Owner().SetLocalPosition(place);
  FollowPivot();
}

void CharacterView3DContainer::EnableCurrent() {
  // Done before the base enables the view, so that he doesn't appear where StandAt() last left
  // him.
  StandAt(_place);
  View3DContainer::EnableCurrent();
  if (_thirdLookPlayerAnimator) {
    _thirdLookPlayerAnimator->MenuResurect();
  } else {
    ReportMissing("EnableCurrent", "_thirdLookPlayerAnimator");
  }
}

// ---- what he wears

BattleTeam CharacterView3DContainer::CurrentTeam() const {
  return PlayerAppearance::LastUsedTeam();
}

void CharacterView3DContainer::SetTeamSkin(BattleTeam team) {
  if (_playerAppearance) {
    _playerAppearance->ChangeTeam(team);
  }
}

void CharacterView3DContainer::SetPlayerView(const ::PlayerView& view) {
  // Has to come before the field is replaced, or the handlers would stay on the old view.
  ListenToView(false);
  // A copy, so that trying something on leaves the kit as it is. It is kept even without a body,
  // but then neither listened to nor applied.
  _playerView = std::make_shared<::PlayerView>(view);
  if (_playerAppearance) {
    _playerAppearance->SetPlayerView(_playerView);
    ListenToView(true);
    ApplyView();
  }
}

void CharacterView3DContainer::ResetViewToSelectedKit() {
  if (const std::shared_ptr<UserKit> kit = SelectedKit()) {
    SetPlayerView(kit->View());
  } else {
    Log::Error(
        Format("ERROR! [CharacterView3DContainer.ResetViewToSelectedKit] KitsCtrl or SelectedKit is null. UserID={0}",
               LocalUser::UserID()));
  }
}

void CharacterView3DContainer::ResetViewWearSlotToSelectedKit(JexWearType wt, bool force) {
  const std::shared_ptr<UserKit> kit = SelectedKit();
  if (!kit || !_playerView) {
    return;
  }
  const WearRef wear = kit->View()[wt];
  // With force the slot is written in one call, even with null; otherwise an empty slot of the kit
  // means undressing. What SetWear() reports in changed isn't used.
  if (bool changed = false; force) {
    _playerView->SetWear(wt, wear, changed);
  } else if (wear) {
    _playerView->Dress(wear);
  } else {
    _playerView->Undress(wt);
  }
}

// Adds and removes through the same three lines, so both always cover the same events.
void CharacterView3DContainer::ListenToView(bool listens) {
  if (_playerView) {
    SetListening(listens, _playerView->OnWearDressed, this, &CharacterView3DContainer::HandleOnDressUp);
    SetListening(listens, _playerView->OnWearsDressed, this, &CharacterView3DContainer::HandleOnDressUpWears);
    SetListening(listens, _playerView->OnWearUndressed, this, &CharacterView3DContainer::HandleOnUnDress);
  }
}

void CharacterView3DContainer::HandleOnDressUp(const WearRef& newWear, const WearRef&) {
  AddAccessory(*newWear);
}

void CharacterView3DContainer::HandleOnDressUpWears(const std::vector<WearRef>& newWears, const std::vector<WearRef>&) {
  for (const WearRef& wear : newWears) {
    AddAccessory(*wear);
  }
}

void CharacterView3DContainer::HandleOnUnDress(const WearRef& wear) {
  CleanAccessories(wear->WearType());
}

void CharacterView3DContainer::ApplyView() {
  for (const JexWearType type : WEAR_TYPES) {
    const WearRef worn = (*_playerView)[type];
    // An empty mask slot gets the default mask. Any other empty slot is cleaned, and so is the
    // mask if no default is found.
    if (const WearRef wear = !worn && type == JexWearType::Masks ? DefaultMask() : worn) {
      AddAccessory(*wear);
    } else {
      CleanAccessories(type);
    }
  }
}

// Skin types replace a part of the body for one team, while hats and masks are attached to it.
// Other types change nothing here.
void CharacterView3DContainer::AddAccessory(const Wear& wear) {
  const JexWearType type = wear.WearType();
  if (PlayerAppearance::IsJexWearTypeReservedForSkin(type)) {
    const BattleTeam team = PlayerAppearance::GetTeamByWear(type);
    SetProperSkinMaterial(team);
    _playerAppearance->AddSkinAsset({wear.SystemName(), PlayerAppearance::GetSkinByWear(type), SkinMaterial(team)});
  } else if ((type == JexWearType::Hats || type == JexWearType::Masks) &&
             _playerAppearance->GetAccessoryNameThatAlreadyApply(type) != wear.SystemName()) {
    // The old piece comes off first. One that is already on never gets here, so it isn't loaded
    // again.
    _playerAppearance->CleanAccessory(type);
    _playerAppearance->AddAccessory(wear.SystemName());
  }
}

void CharacterView3DContainer::CleanAccessories(JexWearType type) {
  if (PlayerAppearance::IsJexWearTypeReservedForSkin(type)) {
    _playerAppearance->ResetSkinToDefault(PlayerAppearance::GetSkinByWear(type));
    // The material depends on whether the team's suit is worn, so it is chosen anew after the skin
    // has been reset.
    SetProperSkinMaterial(PlayerAppearance::GetTeamByWear(type));
  } else {
    _playerAppearance->CleanAccessory(type);
    _playerAppearance->ApplyCurrentAccessories();
  }
}

CharacterView3DContainer::MaterialRef CharacterView3DContainer::SkinMaterial(BattleTeam team) const {
  // Reads the view and not the body, so the view must already hold the change when this is called.
  // A Swat soldier with a suit gets SwatFSSMenuCharacterMat, without one SwatMenuCharacterMat; any
  // other team gets one of the Terror pair.
  const bool hasSuit = _playerView->IsTypeDressed(PlayerAppearance::GetWearByTeam(team));
  if (team == BattleTeam::Swat) {
    return hasSuit ? SwatFSSMenuCharacterMat : SwatMenuCharacterMat;
  }
  return hasSuit ? TerrorSuitMenuCharacterMat : TerrorMenuCharacterMat;
}

void CharacterView3DContainer::SetProperSkinMaterial(BattleTeam team) {
  _playerAppearance->SetMenuMaterial(PlayerAppearance::GetTeamSkin(team), SkinMaterial(team));
}

// ---- what he holds

void CharacterView3DContainer::OnChangeWeaponMainSlot(LocalWeaponSlot& slot) {
  // Takes the handlers off the former kit's slot while the pointer still leads to it.
  ListenToSlot(false);
  // Not owned: the slot belongs to the kit and must live until another one replaces it or
  // Dispose() clears the pointer.
  _playerWeaponSlot = &slot;
  ListenToSlot(true);
  // Without a main weapon he keeps what he held before.
  if (const WeaponRef weapon = slot[MAIN_SLOT]) {
    PrepareWeaponInHandsView(weapon);
  } else {
    Log::Error("Unhandled situation: main weapon in slot is NULL");
  }
}

void CharacterView3DContainer::ListenToSlot(bool listens) {
  if (_playerWeaponSlot) {
    SetListening(listens, _playerWeaponSlot->OnSet, this, &CharacterView3DContainer::OnWeaponSet);
    SetListening(listens, _playerWeaponSlot->OnSlotFullySet, this, &CharacterView3DContainer::OnWeaponsSet);
  }
}

void CharacterView3DContainer::ListenToParts(bool listens) {
  // To stop listening, an inventory that was never created is left alone, as there is nothing to
  // remove.
  if (listens || Inventory::IsCreated()) {
    Inventory& inventory = Inventory::Instance();
    SetListening(listens, inventory.OnWeaponPartHasBeenSetEvent, this, &CharacterView3DContainer::OnPartSet);
    SetListening(listens, inventory.OnWeaponPartHasBeenUnsetEvent, this, &CharacterView3DContainer::OnPartChanged);
  }
}

void CharacterView3DContainer::OnWeaponSet(const WeaponRef& weapon, const WeaponRef&, bool) {
  // Weapons of all slots arrive here; PrepareWeaponInHandsView() drops those that aren't for the
  // main one.
  PrepareWeaponInHandsView(weapon);
}

void CharacterView3DContainer::OnWeaponsSet(const std::vector<WeaponRef>& weapons, bool) {
  for (const WeaponRef& weapon : weapons) {
    // Empty places are normal in a whole set, whereas PrepareWeaponInHandsView() would log each as
    // an error.
    if (weapon) {
      PrepareWeaponInHandsView(weapon);
    }
  }
}

void CharacterView3DContainer::OnPartSet(const Weapon& weapon, const PartRef&, const PartRef& part) {
  OnPartChanged(weapon, part);
}

void CharacterView3DContainer::OnPartChanged(const Weapon& weapon, const PartRef&) {
  // Compares addresses, so parts of a weapon that he isn't holding are ignored. All parts are
  // shown anew from the slot, whichever one changed.
  if (_currentWeaponView && &weapon == _currenWpn.get()) {
    ShowWeaponParts(*_currentWeaponView, weapon.PartSlot());
  }
}

void CharacterView3DContainer::PutWeaponAway() {
  if (const auto view = std::exchange(_currentWeaponView, nullptr)) {
    // Whoever takes it next gets it bare.
    ShowWeaponParts(*view, WeaponPartSlot());
    // The model name files the weapon in the pool, so _currenWpn may be cleared only after this.
    PoolWrapper::Instance().AddObjectToPool(GroupKey::ThirdLookWeapon, view->Owner(), _currenWpn->ModelName());
  }
  _currenWpn = nullptr;
}

// Swaps the weapon in his hand. The old one is put away before the new one loads, so if loading
// fails the hand stays empty and both fields stay null.
void CharacterView3DContainer::PrepareWeaponInHandsView(const WeaponRef& weapon) {
  if (!weapon) {
    Log::Error("selected weapon is null, method ill'be braked");
    return;
  }
  // He shows the main weapon alone, and none before his hand has been found.
  if (weapon->Slot() != MAIN_SLOT || !_hand) {
    return;
  }
  PutWeaponAway();
  const LoadedWeaponInfo loaded = PersonModelLoader::LoadWeapon(weapon->ModelName(), _hand, GameLayers::WEAPON_CAMERA);
  if (!loaded.WeaponObject) {
    Log::Error("cant init weapon view! reason weapon model is NULL");
    return;
  }
  if (!(_currentWeaponView = loaded.WeaponObject->Get<ThirdLookWeaponViewController>())) {
    Log::Error("Weapon " + weapon->SystemName() + " view is NULL");
    // The model is already in his hand, so without a view it must be removed, or nothing would
    // track it.
    engine::Destroy(loaded.WeaponObject);
    return;
  }
  // Set as soon as the view is known to exist, since PutWeaponAway() reads the model name from it
  // whenever there is a view.
  _currenWpn = weapon;
  loaded.WeaponObject->SetActive(true);
  // A model without a pose of its own keeps the orientation it was loaded with, and the left hand
  // keeps its last target.
  if (const MenuWeaponConfiguration* pose = poseManager->Configuration().GetConfiguration(weapon->ModelName())) {
    pose->ApplyWeaponOrientation(*loaded.WeaponObject);
    pose->ApplyLeftHandData(*_thirdLookPlayerAnimator->LeftIK());
  }
  // A weapon from the pool has been used before and has to be set up again; a new one hasn't.
  if (loaded.IsWeaponFromPool) {
    _currentWeaponView->ReinitView();
  }
  // The pool hands weapons out bare, so the parts of this one are put on each time.
  ShowWeaponParts(*_currentWeaponView, weapon->PartSlot());
  // A setting of Configuration and not of this soldier: the weapon shown last decides which idle
  // animations are allowed.
  Configuration::SetAllowedIdleAnimations(Configuration::GetAllowedMenuAnimationsByWeaponName(weapon->SystemName()));
  _currentWeaponView->UpdateRender(true);
}

}  // namespace GameUI
