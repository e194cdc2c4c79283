/*
 * Runs the local player's grenades: loads their models and returns them to the pool, dresses them
 * in skins, and takes each throw from the key press to the server. LaunchGrenade prepares the
 * grenade and asks for the launch, the response starts it, and Update lets it call ThrowGrenade
 * when it is due. Update also resets a grenade whose request is no longer awaited, so a refusal
 * can't block the hands.
 */
#include "battle/units/grenades/FirstLookGrenadesBattleUnitController.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/BattleNetworkManager.h"
#include "battle/presentation/item_views/BaseGrenadeViewController.h"
#include "battle/presentation/loaders/PersonModelLoader.h"
#include "battle/units/killstreaks/BattleKillstreaksController.h"
#include "battle/weapons/BattleGrenade.h"
#include "battle/weapons/ShotController.h"
#include "engine/core/Log.h"
#include "engine/render/Camera.h"
#include "foundation/GameLayers.h"
#include "foundation/PoolWrapper.h"
#include "foundation/Utils.h"

using engine::Log;

// Null when there is no owner or he is not the first-look player. IsShotControllerBusy turns that
// into a refusal; ThrowGrenade relies on having him.
engine::Ref<FirstLookBattlePlayer> FirstLookGrenadesBattleUnitController::LocalPlayer() const {
  return _owner.As<FirstLookBattlePlayer>();
}

// ---- models

void FirstLookGrenadesBattleUnitController::InitGrenadesViews(const engine::Ref<engine::Object>& grenadeTarget,
                                                              const engine::Ref<engine::Object>& grenadeContainer,
                                                              int /*weaponLayer*/,
                                                              const engine::Ref<engine::AudioSource>& audio) {
  for (const auto& [slot, grenade] : _grenadesSlots) {
    // A grenade that kept its model gets no second one, but it is reloaded and given the audio
    // source like the rest.
    if (!grenade->GrenadeView()) {
      LoadView(*grenade, grenadeTarget, grenadeContainer);
    }
    grenade->ReloadGrenade();
    // Asked again because LoadView may have failed and left the grenade without a view.
    if (grenade->GrenadeView()) {
      grenade->GrenadeView()->InitAudioSource(audio);
    }
  }
}

// A grenade without a model can't be thrown, but the player spawns all the same.
void FirstLookGrenadesBattleUnitController::LoadView(BattleGrenade& grenade,
                                                     const engine::Ref<engine::Object>& grenadeTarget,
                                                     const engine::Ref<engine::Object>& grenadeContainer) const {
  engine::Ref<engine::Object> model;
  try {
    model = PersonModelLoader::LoadGrenadeFirstLook(grenade.ModelName(), grenadeContainer, GameLayers::WEAPON_CAMERA)
                .GrenadeObject;
  } catch (const engine::Error&) {
    Log::Error(
        Format("[{0}.InitGrenadesViews] ERROR! Can't find grenade model for {1}", ClassName(), grenade.SystemName()));
    return;
  }
  const auto view = model->GetInDescendants<BaseGrenadeViewController>(true);
  if (!view) {
    Log::Error(Format("[BaseGrenadesController.InitGrenadesViews] Grenade={0} VIEW IS NULL!\nPath={1}",
                      grenade.SystemName(), Vexil::Utils::GetFullPath(model)));
    // CleanGrenades reaches models only through their views, so a model without one would never be
    // given back.
    engine::Destroy(model);
    return;
  }
  view->SetShotTarget(grenadeTarget);
  view->InitSkin();
  // From here on the grenade counts as having a model: it can be launched, and InitGrenadesViews
  // won't load another.
  grenade.SetWeaponView(view);
  model->SetActive(false);
}

void FirstLookGrenadesBattleUnitController::CleanGrenades() {
  for (const auto& [slot, grenade] : _grenadesSlots) {
    // Grenades without a view are skipped, so a second call in a row does nothing.
    if (const engine::Ref<BaseGrenadeViewController> view = grenade->GrenadeView()) {
      view->AddToPool();
      // Filed under the model name, the same name that LoadView asks the loader for.
      PoolWrapper::Instance().AddObjectToPool(GroupKey::FirstLookGrenade, view->Owner(), grenade->ModelName());
      // Without this the grenade would go on using a pooled model, and InitGrenadesViews would not
      // load a new one.
      grenade->SetWeaponView(nullptr);
    }
  }
}

void FirstLookGrenadesBattleUnitController::SetActiveSkin(SkinType skinType) {
  for (const auto& [slot, grenade] : _grenadesSlots) {
    if (grenade->GrenadeView()) {
      grenade->GrenadeView()->EnableSkin(skinType);
    }
  }
}

void FirstLookGrenadesBattleUnitController::SetSkinAsset(SkinType skinType,
                                                         const engine::Ref<FirstLookSkinAsset>& skinAsset) {
  for (const auto& [slot, grenade] : _grenadesSlots) {
    // A null asset leaves the present texture in place.
    if (grenade->GrenadeView() && skinAsset) {
      grenade->GrenadeView()->SetSkinDiffuseTexture(skinType, skinAsset->DiffuseTexture());
    }
  }
}

// ---- the throw

bool FirstLookGrenadesBattleUnitController::IsShotControllerBusy() const {
  const engine::Ref<FirstLookBattlePlayer> player = LocalPlayer();
  // The weapon of a killstreak counts as busy hands too. So does a missing player, which lets
  // LaunchGrenade use LocalPlayer() right after this test.
  return !player || player->ShotController()->IsBusy() ||
         (player->BattleKillstreakCtrl() && player->BattleKillstreakCtrl()->IsLastLaunchedAWeapon());
}

bool FirstLookGrenadesBattleUnitController::LaunchGrenade(Slot slot) {
  if (IsShotControllerBusy() || !LocalPlayer()->ShotController()->AreHandsFree()) {
    return false;
  }
  const GrenadeRef grenade = (*this)[slot];
  if (!grenade) {
    Log::Error(Format("[{0}.LaunchGrenade] There is no grenade in slot '{1}'!", ClassName(), slot));
    return false;
  }
  // No error is logged here, as these are ordinary refusals: no model, not ready, none left, or a
  // dead owner.
  if (!grenade->GrenadeView() || !grenade->CanLaunch() || grenade->LoadedGrenadesCount() < 1 || _owner->IsDead()) {
    return false;
  }
  // First: from then on the grenade has his hands.
  LocalPlayer()->ShotController()->SetZoom(false);
  // Prepared before the request goes out, so a failed send has to undo it with a reset. The bot's
  // controller sends first and needs none.
  grenade->PrepareToLaunch();
  if (!_battleNetMngr->SendLaunchGrenadeBattleUnit(grenade->SlotIndex())) {
    grenade->ResetGrenade();
    return false;
  }
  return true;
}

void FirstLookGrenadesBattleUnitController::OnLaunchGrenadeResponseReceived(const GrenadeRef& grenade) {
  // The answer may come after the player has died; the grenade is then not launched.
  if (grenade && !_owner->IsDead()) {
    grenade->Launch();
  }
}

void FirstLookGrenadesBattleUnitController::Update() {
  for (const auto& [slot, grenade] : _grenadesSlots) {
    // Comes before the state is read, because the callback may throw the grenade and so change the
    // state that the check below looks at.
    grenade->Update([this](BattleGrenade& launched) { ThrowGrenade(launched); });
    // A launch or throw that stays without an answer is refused.
    const BattleGrenade::State state = grenade->CurrentState();
    // Launching is left out: its request has been answered and only the throw is still to come.
    // For example, a launch is sent and refused; the grenade is still WaitingForLaunching, nothing
    // is awaited any more, and the reset frees the slot.
    const bool waits = state == BattleGrenade::State::WaitingForLaunching || state == BattleGrenade::State::Throwing;
    if (waits && !_battleNetMngr->AwaitsAnswer()) {
      grenade->ResetGrenade();
    }
  }
}

void FirstLookGrenadesBattleUnitController::ThrowGrenade(BattleGrenade& grenade) {
  const engine::Ref<FirstLookBattlePlayer> player = LocalPlayer();
  const auto data = grenade.ThrowAsBattleUnit(player->MotionState(), *player->Camera(), *player);
  // After a successful send the grenade is not reset here; Update does that if the throw is no
  // longer awaited while it is still Throwing.
  if (!data || !_battleNetMngr->SendThrowGrenadeBattleUnit(grenade.GrenadeID(), grenade.SlotIndex(), *data)) {
    grenade.ResetGrenade();
  }
}

void FirstLookGrenadesBattleUnitController::OnPlayerHasBeenKilled() {
  for (const auto& [slot, grenade] : _grenadesSlots) {
    // A launch without an answer is called off. Any other grenade in action leaves his hand where
    // he died, and ThrowGrenade resets it only if that fails.
    if (grenade->CurrentState() == BattleGrenade::State::WaitingForLaunching) {
      grenade->ResetGrenade();
    } else if (grenade->IsInAction()) {
      ThrowGrenade(*grenade);
    }
  }
}

void FirstLookGrenadesBattleUnitController::ResetGrenades() {
  for (const auto& [slot, grenade] : _grenadesSlots) {
    grenade->ResetGrenade();
  }
}
