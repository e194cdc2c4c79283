/*
 * Loads the local player's weapon views below his right hand, pools them, and plays the hide and
 * draw that a change of slot needs. The slot changes at once and the view follows: the old one
 * hides, and its callback, OnPutAway, either serves those who wait for empty hands or draws
 * whatever weapon is current by then. OnChangeProcessor fills that waiting list, Abort clears it,
 * and a hard switch looks at it before touching the views. The server's answers on reloading are
 * matched by weapon id, since the weapon meant may no longer be the current one.
 */
#include "battle/weapons/controllers/FirstLookWeaponController.h"

#include "battle/presentation/first_look/WeaponViewController.h"
#include "battle/presentation/loaders/PersonModelLoader.h"
#include "battle/weapons/ShotController.h"
#include "battle/weapons/controllers/ServerReload.h"
#include "battle/weapons/kinds/ColdWeapon.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/ui/DebugGui.h"
#include "foundation/GameLayers.h"
#include "foundation/PoolWrapper.h"
#include "network/realtime/battle/WireTypes.h"

using engine::Log;
using engine::Ref;
using WeaponPtr = BaseWeaponController::WeaponPtr;

REGISTER(FirstLookWeaponController)

namespace {

Ref<BaseWeaponViewController> ViewOf(const WeaponPtr& weapon) {
  return weapon ? weapon->WeaponView() : nullptr;
}

float Seconds(int milliseconds) {
  return static_cast<float>(milliseconds) * 0.001f;
}

}  // namespace

// ---- models

int FirstLookWeaponController::GetWeaponLayer() const {
  return GameLayers::WEAPON_CAMERA;
}

Ref<engine::Object> FirstLookWeaponController::LoadWeapon(const std::string& modelName) {
  return PersonModelLoader::LoadWeaponFirstLook(modelName, _rightWeaponContainer, GetWeaponLayer()).WeaponObject;
}

// The copy keeps the weapon alive even if the caller's reference names a pointer that the base
// call replaces. The skin comes after that call, and the view must then be a WeaponViewController.
int FirstLookWeaponController::InitWeapon(int slot, const WeaponPtr& weapon, bool cleanDroppedWeapons) {
  const WeaponPtr kept = weapon;
  BaseWeaponController::InitWeapon(slot, kept, cleanDroppedWeapons);
  kept->WeaponView().Cast<WeaponViewController>()->InitSkin();
  return slot;
}

void FirstLookWeaponController::InitEffects(const Ref<engine::AudioSource>& audioSource) {
  for (const Ref<BaseWeaponViewController>& view : Views()) {
    view->InitAudioSource(audioSource);
  }
}

// A view goes to the pool only if no spare of its model lies there; otherwise its object is
// destroyed. Without a pool the object is left alone and the weapon merely forgets its view.
void FirstLookWeaponController::CleanWeapon(BattleWeapon& weapon) {
  const Ref<BaseWeaponViewController> view = weapon.WeaponView();
  if (view && PoolWrapper::HasInstance()) {
    PoolWrapper& pool = PoolWrapper::Instance();
    if (pool.CountInPool(GroupKey::FirstLookWeapon, weapon.ModelName()) == 0) {
      view->AddToPool();
      pool.AddObjectToPool(GroupKey::FirstLookWeapon, view->Owner(), weapon.ModelName());
    } else {
      engine::Destroy(view->Owner());
    }
  }
  weapon.SetWeaponView(nullptr);
}

std::vector<Ref<BaseWeaponViewController>> FirstLookWeaponController::Views() const {
  std::vector<Ref<BaseWeaponViewController>> views;
  for (const WeaponPtr& weapon : Weapons()) {
    if (weapon->WeaponView()) {
      views.push_back(weapon->WeaponView());
    }
  }
  return views;
}

// Asks the objects below the hand, not the slots, so during a switch the answer can differ from
// the current weapon's view.
Ref<BaseWeaponViewController> FirstLookWeaponController::ViewInHand() const {
  return _rightWeaponContainer->GetInDescendants<BaseWeaponViewController>();
}

void FirstLookWeaponController::SetActiveSkin(SkinType skinType) {
  for (const Ref<BaseWeaponViewController>& view : Views()) {
    view->EnableSkin(skinType);
  }
}

void FirstLookWeaponController::SetSkinAsset(SkinType skinType, const Ref<FirstLookSkinAsset>& asset) {
  for (const Ref<BaseWeaponViewController>& view : Views()) {
    view->SetSkinDiffuseTexture(skinType, asset->DiffuseTexture());
  }
}

// Abort goes first, so that nobody on the waiting list is called after the death. The knife is
// named by itself because it can be in view while a gun is the current weapon.
void FirstLookWeaponController::Kill() {
  Abort();
  for (const WeaponPtr& weapon : {PreviousWeapon(), CurrentWeapon(), WeaponPtr(CurrentKnife())}) {
    if (const auto view = ViewOf(weapon)) {
      view->Owner().SetActive(false);
    }
  }
  BaseWeaponController::Kill();
}

// ---- switching

void FirstLookWeaponController::RestoreWeapon(const WeaponPtr& weapon, bool cleanDroppedWeapons) {
  BaseWeaponController::RestoreWeapon(weapon, cleanDroppedWeapons);
  _shotController->ChangeToFirstUsableWeapon();
}

void FirstLookWeaponController::SetCurrentWeaponIndex(int slot) {
  if (!HasSlot(slot)) {
    Log::Error(Format("[FirstLookWeaponController.CurrentWeaponIndex_set] There is no slot '{0}'! Slots={1}", slot,
                      SlotsText()));
    return;
  }
  const WeaponPtr& current = CurrentWeapon();
  if (current && current == (*this)[slot] && current->IsChanging()) {
    return;  // he is drawing it: what a mode hands out comes with a switch of its own
  }
  BaseWeaponController::SetCurrentWeaponIndex(slot);
  // Without a previous view the new weapon is drawn at once. A visible one hides first, and
  // OnPutAway draws the new one. One that is not visible starts no animation here.
  const auto previous = ViewOf(PreviousWeapon());
  if (!previous) {
    OnSetProcessor();
  } else if (previous->VisualState()) {
    previous->HideWeapon([self = Ref(this)] { self->OnPutAway(); }, Seconds(PreviousWeapon()->HidingDurationMSec()));
  }
}

// Who waits for that has his hands now; else he draws the weapon that he holds by now.
void FirstLookWeaponController::OnPutAway() {
  if (!_waiting.empty()) {
    // The list is emptied before the calls, so one that asks again for empty hands joins a fresh
    // list instead of changing the one being walked.
    for (const std::function<void()>& goOn : std::exchange(_waiting, {})) {
      goOn();
    }
  } else if (const auto view = ViewOf(CurrentWeapon())) {
    // The current weapon is read only now: if he goes from slot 1 to 2 and on to 3 before the
    // first hide ends, 3 is drawn.
    view->ShowWeapon(nullptr, Seconds(CurrentWeapon()->ShowingDurationMSec()));
  }
}

void FirstLookWeaponController::HardSwitchWeapon(int slot) {
  const WeaponPtr target = (*this)[slot];
  const WeaponPtr current = CurrentWeapon();
  if (!ViewOf(target) || !current) {
    return;
  }
  // If 1 is still being put away for 2 when the server names 3, the view shown is that of 1,
  // neither current nor target. So only the slot changes, and the pending callback draws 3.
  if (const auto shown = ViewInHand(); IsLettingGo() || (shown != ViewOf(current) && shown != ViewOf(target))) {
    BaseWeaponController::SetCurrentWeaponIndex(slot);  // he holds something else, and draws it after that
    return;
  }
  const auto report = [&](const char* step) {
    Log::Error(Format("[FLWC.HardSwitchWeapon {0}] wpnSlotIndex={1}, wpnToReset={2}, CurrentWeapon={3}", step, slot,
                      target->SystemName(), current->SystemName()));
  };
  if (current != target) {
    report("Hide current weapon immediately");
    if (const auto view = ViewOf(current)) {
      view->HideWeaponImmidiate();
    }
  }
  if (target->WeaponView()->VisualState()) {
    report("Reset wpn to reset view VISIBLE");
    target->WeaponView().Cast<WeaponViewController>()->ResetView();
  } else {
    report("Show wpn to reset view immediately INVISIBLE");
    target->WeaponView()->ShowWeaponImmidiate();
  }
  // The base setter, because this class's own would start a hide and draw on top of what was just
  // done without animation.
  BaseWeaponController::SetCurrentWeaponIndex(slot);
}

void FirstLookWeaponController::OnSetProcessor() {
  if (const auto view = ViewOf(CurrentWeapon())) {
    view->ShowWeapon(nullptr);
  }
}

// The caller joins the list before either branch, because OnPutAway serves only those listed. With
// a view in hand the call comes when its hide ends; with none it comes before this method returns.
void FirstLookWeaponController::OnChangeProcessor(std::function<void()> complete) {
  _waiting.push_back(std::move(complete));
  if (const auto view = ViewInHand()) {
    view->HideWeapon([self = Ref(this)] { self->OnPutAway(); });
  } else {
    OnPutAway();
  }
}

// ---- the server's answers

WeaponPtr FirstLookWeaponController::ProcessReloadingData(int weaponID, int timeWhenReloadingWillBeFinished,
                                                          int loadedAmmo, int reservedAmmo) {
  const WeaponPtr current = CurrentWeapon();
  if (!current) {
    Log::Error("[FLWC.ProcessReloadingData] Current weapon is null!");
    return nullptr;
  }
  return ServerReload{weaponID, timeWhenReloadingWillBeFinished, loadedAmmo, reservedAmmo}.Apply("FLWC", current,
                                                                                                 FindWeapon(weaponID));
}

WeaponPtr FirstLookWeaponController::InterruptReloading(const std::optional<WeaponAmmoData>& ammo) {
  const WeaponPtr current = CurrentWeapon();
  if (!current || !ammo) {
    return nullptr;
  }
  if (current->WeaponID() == ammo->WpnID) {
    current->UpdateAmmo(ammo->LoadedAmmo, ammo->ReservedAmmo);
    if (const auto view = ViewOf(current)) {
      view->InterruptReloading();
    }
    return current;
  }
  const WeaponPtr& previous = PreviousWeapon();
  // The last weapon is tried before the lookup by id, as a switch may have overtaken the answer.
  const WeaponPtr weapon = previous && previous->WeaponID() == ammo->WpnID ? previous : FindWeapon(ammo->WpnID);
  if (!weapon) {
    Log::Error(Format("[FLWC.InterruptReloading] Can't find weapon to interrupt reloading {0}", *ammo));
    return nullptr;
  }
  // If the weapon already counts 30 rounds as loaded and the server says 5, a false here leads to
  // the plain update, which sets it back to 5.
  if (!weapon->InterruptReloading(ammo->LoadedAmmo, ammo->ReservedAmmo)) {
    // He has taken it for done. With more rounds than the server counts it would fire blanks.
    weapon->UpdateAmmo(ammo->LoadedAmmo, ammo->ReservedAmmo);
  }
  return weapon;
}

void FirstLookWeaponController::DrawDebugGUI() {
  engine::DebugGui::Label("Weapon controller info");
  for (const WeaponPtr& weapon : Weapons()) {
    if (const auto view = ViewOf(weapon)) {
      engine::DebugGui::Label(Format("Weapon {0} visual state[{1}], EventSystem state[{2}]", weapon->SystemName(),
                                     view->VisualState(), view->EventSystemState()));
    }
  }
}
