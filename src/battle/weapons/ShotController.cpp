/*
 * Drives the local player's weapon and knife frame by frame. CustomUpdate moves the knife on,
 * finds out whether his hands are taken, settles pending ammo checks and only then updates the
 * weapon in hand and fires. The weapons keep their own states and report changes to the OnState
 * methods, where reloads are sent, the bolt is worked and delayed shots go off. A confirmed shot
 * comes back through OnShot, which may ask for the check that leads to a reload or another weapon.
 * The constructor subscribes to the player's switching events, so Clean has to run before the
 * controller is given up.
 */
#include "battle/weapons/ShotController.h"

#include "battle/avatar/control/SoldierController.h"
#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/avatar/players/IControllerProcessor.h"
#include "battle/core/BattleManager.h"
#include "battle/core/BattleNetworkManager.h"
#include "battle/core/BattleServerTimeManager.h"
#include "battle/hud/BattleUIManager.h"
#include "battle/hud/markers/HUDCrossHairs.h"
#include "battle/presentation/effects/BattleEffectManager.h"
#include "battle/units/boosters/BoosterController.h"
#include "battle/units/grenades/IBaseGrenadesController.h"
#include "battle/units/killstreaks/BattleKillstreaksController.h"
#include "battle/units/placement/MapWeaponController.h"
#include "battle/weapons/calculators/WeaponSpreadCalculator.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "battle/weapons/kinds/ColdWeapon.h"
#include "battle/weapons/kinds/RocketLauncherWeapon.h"
#include "data/OptionsManager.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "engine/text/Format.h"

using engine::Log;
using engine::Time;
using GameUI::Battle::BattleUIManager;

namespace {

constexpr float CROSSHAIR_UNITS_PER_DEGREE = 50;
constexpr float ShotShakeAIMMultiplier = 0.5f;
constexpr float CameraEffectAIMMultiplier = 0.05f;
constexpr float CameraSniperOpticEffectAIMMultiplier = 0.02f;

// None while there is no HUD.
engine::Ref<GameUI::Battle::HUD::HUDCrossHairs> Crosshairs() {
  const auto ui = BattleUIManager::Instance();
  return ui && ui->HUD() ? ui->HUD()->Crosshairs() : nullptr;
}

bool IsControlBlocked() {
  const auto ui = BattleUIManager::Instance();
  return ui && ui->IsControlBlocked();
}

}  // namespace

ShotController::ShotController(BattleManager& battleMngr, BattleNetworkManager& battleNetMngr,
                               FirstLookBattlePlayer& localPlayer, BaseGameMode& gameMode,
                               MapWeaponController& mapWpnCtrl)
    : _battleMngr(battleMngr),
      _battleNetMngr(battleNetMngr),
      _localPlayer(localPlayer),
      _gameMode(gameMode),
      _mapWpnCtrl(mapWpnCtrl) {
  _localPlayer.OnWeaponSwitchingHasBeenStartedEvent.Add(this, &ShotController::OnWeaponSwitchingHasBeenStarted);
  _localPlayer.OnWeaponSwitchingHasBeenFinishedEvent.Add(this, &ShotController::OnWeaponSwitchingHasBeenFinished);
}

// ---- the player's life

void ShotController::Spawn() {
  // Checks left over from the last life would otherwise reload or change the weapon that he spawns
  // with.
  _isBusy = false;
  _needsAmmoCheck = _needsLoadCheck = false;
}

void ShotController::Kill() {
  ResetWeapon();
  // The knife has states of its own beside the weapon in hand, so resetting the current weapon
  // doesn't cover it.
  if (const std::shared_ptr<ColdWeapon> knife = Knife()) {
    knife->ResetWeapon();
  }
  _hasTarget = false;
  LetGo();
  if (_mapWpnCtrl.IsPlaceInProgress()) {
    Log::Error("Error Place Turret Not Finished");
    _mapWpnCtrl.EndPlaceTurret(false);
  }
}

void ShotController::Clean() {
  _localPlayer.OnWeaponSwitchingHasBeenStartedEvent.Remove(this, &ShotController::OnWeaponSwitchingHasBeenStarted);
  _localPlayer.OnWeaponSwitchingHasBeenFinishedEvent.Remove(this, &ShotController::OnWeaponSwitchingHasBeenFinished);
}

void ShotController::ResetWeapon() {
  if (const WeaponPtr weapon = CurrentWeapon()) {
    weapon->ResetWeapon();
  }
}

void ShotController::CustomUpdate() {
  // Past this point Weapons() can be used without a check. While he is blocked, the states of
  // weapon and knife aren't updated either.
  if (_isBlocked || IsControlBlocked() || !_localPlayer.WeaponController() || !Weapons().HasWeapon()) {
    return;
  }
  ProcessKnife();  // also at the bomb, or the stab would come after that
  IControllerProcessor* hands = _localPlayer.ControllerProcessor();
  // Process stands first because || stops at the first true: behind the others it would miss
  // frames. Changing and launching are left out on purpose of this flag, though IsBusy counts
  // them: a weapon that is being drawn must still be updated below, or it would never leave
  // SwitchingToThis.
  _isBusy = (hands != nullptr && hands->Process(IControllerProcessor::Now())) || IsStabbing() || IsBusyByKillstreak() ||
            !_localPlayer.HoldsWeapon();
  const WeaponPtr weapon = CurrentWeapon();
  if (!weapon) {
    return;
  }
  if (weapon->CurrentState() == WeaponState::ReadyShotDelay && (_isBusy || IsBoosterOrGrenadeBusy())) {
    weapon->ResetWeapon();  // else the shot would go off when his hands are free again
  }
  if (_isBusy) {
    return;
  }
  // While the bolt is worked the flag stays set and the chain goes on to the update, which lets
  // the bolt finish. A check that does run takes the whole frame: the weapon is neither updated
  // nor fired in it.
  if (_needsAmmoCheck && CanHandleWeapon() && !weapon->IsBolt()) {
    _needsAmmoCheck = false;
    ReloadOrChangeWhenEmpty(*weapon);
  } else if (_needsLoadCheck && CanHandleWeapon() && !weapon->IsNotReady()) {
    _needsLoadCheck = false;
    if (!weapon->HasAmmo()) {
      ReloadOrChangeWhenEmpty(*weapon);  // he has picked it up so
    } else if (weapon->LoadedAmmo() == 0 && weapon->NeedAutoReload()) {
      TryToStartReloading();
    }
  } else if (!Weapons().HasSlot(weapon->SlotIndex())) {
    // He has dropped it.
    ChangeToFirstUsableWeapon();
  } else {
    UpdateCurrentWeapon(*weapon);
    ProcessWeaponShot(*weapon);
  }
}

// ---- what he has

BaseWeaponController& ShotController::Weapons() const {
  // Dereferences without a check, so the caller must know that there is a WeaponController.
  // CurrentWeapon and Knife test for it themselves.
  return *_localPlayer.WeaponController();
}

ShotController::WeaponPtr ShotController::CurrentWeapon() const {
  return _localPlayer.WeaponController() ? Weapons().CurrentWeapon() : nullptr;
}

std::shared_ptr<ColdWeapon> ShotController::Knife() const {
  return _localPlayer.WeaponController() ? Weapons().CurrentKnife() : nullptr;
}

bool ShotController::IsChanging() const {
  const WeaponPtr weapon = CurrentWeapon();
  return weapon && weapon->IsChanging();
}

// What he has asked for keeps his hands until it is answered, however slow the link is.
bool ShotController::IsLaunch() const {
  // A launch at 10.0 holds his hands until 11.0, and longer while an answer is due. The start
  // value of -1 leaves them free from time 0.
  return _lastLaunch + LaunchPeriod > Time::Now() || _battleNetMngr.AwaitsAnswer();
}

bool ShotController::IsBusyByKillstreak() const {
  const auto& killstreaks = _localPlayer.BattleKillstreakCtrl();
  return killstreaks && killstreaks->IsBusyByKillstreak();
}

bool ShotController::IsBoosterOrGrenadeBusy() const {
  const auto& grenades = _localPlayer.GrenadesCtrl();
  const auto boosters = _localPlayer.BoosterController();
  return (grenades && grenades->IsAnyGrenadeInAction()) ||
         (boosters && boosters->CurrentBooster() && boosters->CurrentBooster()->IsInAction());
}

bool ShotController::IsStabbing() const {
  const std::shared_ptr<ColdWeapon> knife = Knife();
  return knife && knife->IsInAction();
}

// A killstreak keeps him busy all the time that he holds its weapon.
bool ShotController::CanHandleWeapon() const {
  const WeaponPtr weapon = CurrentWeapon();
  // Without a weapon only a booster or grenade makes this false, so callers still have to test the
  // weapon for null. With a killstreak's weapon in hand, IsBusy doesn't count at all.
  return !(IsBusy() && weapon && !weapon->IsKillStreak()) && !IsBoosterOrGrenadeBusy();
}

// ---- firing

void ShotController::UpdateCurrentWeapon(BattleWeapon& weapon) {
  weapon.UpdateWeapon(std::bind_front(&ShotController::OnWeaponChangeMode, this));
  _hasTarget = weapon.CalculateTarget(*_localPlayer.Camera(), _localPlayer);
  // While the sight comes up, the next step lets go of the trigger again.
  _firesByItself = _hasTarget && !weapon.IsAutoshotForbidden() && OptionsManager::EnableAutoshot();
  if (const auto crosshairs = Crosshairs()) {
    const PlayerMotionState motion = _localPlayer.MotionState();
    const WeaponSpreadPreset preset = weapon.WeaponSpread().GetSpreadPreset(motion.Crouch, _zoom);
    // A calculated spread of 2 makes a rectangle of 100 units.
    crosshairs->SetRectSize(WeaponSpreadCalculator::CalculateSpread(weapon.ShotCount(), preset, motion) *
                            CROSSHAIR_UNITS_PER_DEGREE);
    crosshairs->SetHasShootTarget(_hasTarget);
  }
}

void ShotController::ProcessWeaponShot(BattleWeapon& weapon) {
  if (_localPlayer.SoldierController()->IsZoomingIn()) {
    // Clears the button as well as automatic fire. The latter is worked out anew in the next
    // update, but a held button counts again only after another SetIsShooting.
    ReleaseTrigger();
  }
  if (!IsShooting()) {
    StopFire(weapon);
  } else if (weapon.LoadedAmmo() == 0 && weapon.CanReload()) {
    // The reload after the last shot was refused, or came while the bolt was worked.
    StopFire(weapon);
    TryToStartReloading();
  } else {
    Fire(weapon);
  }
}

void ShotController::StopFire(BattleWeapon& weapon) {
  weapon.StopFire();
  // The weapon may stay in Shooting for a while after the trigger is let go. The motion then keeps
  // its flag until a later frame finds the state changed.
  if (weapon.CurrentState() != WeaponState::Shooting) {
    _localPlayer.SetPlayerMotionState(MotionStateType::SHOOTING, false);
  }
}

void ShotController::Fire(BattleWeapon& weapon) {
  // Asked here and not in ProcessWeaponShot, because the end of ReadyShotDelay comes straight to
  // this method too.
  if (IsBoosterOrGrenadeBusy() || !weapon.CanFire()) {
    return;
  }
  // A rocket has no Shot to give: its flight goes out in a message of its own, past SendAndShow.
  // Kick and motion state below are common to both ways.
  if (auto* launcher = dynamic_cast<RocketLauncherWeapon*>(&weapon)) {
    const RocketFlight flight = launcher->RocketShot(_localPlayer.MotionState(), *_localPlayer.Camera());
    _battleNetMngr.SendSpecialShot(weapon.Type(), std::nullopt, flight.Rotation(), flight.ShotDir, flight.Trajectory());
  } else if (!SendAndShow(weapon.Fire(_localPlayer.MotionState(), *_localPlayer.Camera(), _localPlayer), weapon)) {
    return;
  }
  _localPlayer.SoldierController()->Shot(weapon.WeaponView(), weapon.Type());
  if (const auto crosshairs = Crosshairs()) {
    crosshairs->AddShotKickStep();
  }
  _localPlayer.SetPlayerMotionState(MotionStateType::SHOOTING, true);
}

bool ShotController::SendAndShow(const std::optional<Shot>& shot, BattleWeapon& weapon) {
  // Sent before it is shown: a shot that couldn't go out has no effect on the screen, and Fire
  // then leaves out the kick too.
  if (!shot || !_battleNetMngr.SendShot(*shot)) {
    return false;
  }
  BattleEffectManager::Instance().ShotEffect(*shot, _localPlayer, weapon.shared_from_this());
  return true;
}

ShotController::WeaponPtr ShotController::OnShot(WeaponType type) {
  const WeaponPtr weapon = _localPlayer.GetWeaponByType(type);
  // Nothing is counted for blades or for a dead player. The weapon is still returned and may be
  // null here without a message in the log.
  if (WeaponTypeHelper::IsCloseCombatWeapon(type) || _localPlayer.IsDead()) {
    return weapon;
  }
  if (!weapon) {
    Log::Error(
        Format("[ShotContoller.OnShot] shootWeapon is null! weaponType={0}, UserID={1}.", type, _localPlayer.UserID()));
    return nullptr;
  }
  weapon->OnShot();
  _needsAmmoCheck |= weapon->LoadedAmmo() == 0;  // the check takes a frame, which a loaded weapon fires in
  return weapon;
}

void ShotController::OnWeaponChangeMode(BattleWeapon& weapon, WeaponState previous, WeaponState next) {
  // Entering comes before leaving. From Reloading to WaitingForPartialReloadingContinuing, the
  // next reload is sent first, and then the finished one is reported and the load check set.
  OnStateEntered(weapon, previous, next);
  OnStateLeft(weapon, previous, next);
}

void ShotController::OnStateEntered(BattleWeapon& weapon, WeaponState previous, WeaponState next) {
  if (next == WeaponState::WaitingForPartialReloadingContinuing) {
    Reload(weapon);
  } else if (next == WeaponState::Bolt) {
    if (previous == WeaponState::Shooting && weapon.Type() == WeaponType::SNIPER_RIFLE) {
      // Forced, so the sight goes down whatever the option says, while _zoom stays true. Leaving
      // Bolt raises it again from that flag.
      ProcessZoomTemporary(false, true);
    }
    weapon.Bolt([self = engine::Ref(this)] {
      // The bolt may end after this controller is gone, so the callback holds a Ref and tests it
      // instead of using a plain pointer.
      if (self) {
        self->OnBoltComplete();
      }
    });
  } else if (next == WeaponState::KnifeIsInAction) {
    ProcessZoomTemporary(false, false);
  }
}

void ShotController::OnStateLeft(BattleWeapon& weapon, WeaponState previous, WeaponState next) {
  switch (previous) {
    case WeaponState::SwitchingToThis:
      return OnWeaponHasBeenFullySwitched(weapon);
    case WeaponState::ReloadingStarting:
      return Reload(weapon);
    case WeaponState::Reloading:
    case WeaponState::WaitingForPartialReloadingContinuing:
      // A switch may have taken its rounds back.
      _needsLoadCheck = true;
      return _localPlayer.OnWeaponReloadingHasFinishedCallback(weapon.shared_from_this());
    case WeaponState::Bolt:
      return ProcessZoomTemporary(true, true);
    case WeaponState::ReadyShotDelay:
      return Fire(weapon);
    default:
      // A knife held as the current weapon is updated twice in a frame, by ProcessKnife and as the
      // weapon in hand. Either update may meet the change of state, so both lead to the same
      // handler.
      if (weapon.Type() == WeaponType::ONE_HANDED_COLD_ARMS) {
        OnKnifeChangeMode(weapon, previous, next);
      }
  }
}

// ---- the knife

void ShotController::ProcessKnife() {
  if (const std::shared_ptr<ColdWeapon> knife = Knife()) {
    knife->UpdateWeapon(std::bind_front(&ShotController::OnKnifeChangeMode, this));
  }
}

void ShotController::OnKnifeChangeMode(BattleWeapon& weapon, WeaponState previous, WeaponState next) {
  // A reference cast throws std::bad_cast for any other class, so callers pass nothing but the
  // knife.
  auto& knife = dynamic_cast<ColdWeapon&>(weapon);
  if (previous == WeaponState::ReadyToShooting && next == WeaponState::LaunchingKnife) {
    LaunchKnifeShot(knife);
  } else if (next == WeaponState::KnifeIsInAction) {
    FireKnife(knife);
  } else if (previous == WeaponState::SwitchingToThis && CurrentWeapon().get() == &knife) {
    OnWeaponHasBeenFullySwitched(knife);
  }
}

void ShotController::LaunchQuickKnife() {
  const WeaponPtr weapon = CurrentWeapon();
  if (!AreHandsFree() || !weapon) {
    return;
  }
  ProcessZoom(false);
  // This only asks. The answer arrives in OnLaunchKnife, the knife goes to LaunchingKnife, and
  // LaunchKnifeShot sends the throw itself. With the knife already in hand nothing is sent, though
  // the sight has gone down.
  if (weapon->Type() != WeaponType::ONE_HANDED_COLD_ARMS && Knife() && _battleNetMngr.SendLaunchKnife()) {
    _lastLaunch = Time::Now();
  }
}

void ShotController::OnLaunchKnife() {
  if (const std::shared_ptr<ColdWeapon> knife = Knife()) {
    knife->Launch();
  }
}

void ShotController::LaunchKnifeShot(ColdWeapon& knife) {
  ProcessZoom(false);
  if (SendAndShow(knife.LaunchShot(_localPlayer.MotionState(), *_localPlayer.Camera()), knife)) {
    // Stamped again at the throw, so the hands stay taken for a full second from here and not from
    // the request.
    _lastLaunch = Time::Now();
  }
}

void ShotController::FireKnife(ColdWeapon& knife) {
  if (const auto shot = knife.Fire(_localPlayer.MotionState(), *_localPlayer.Camera(), _localPlayer)) {
    // A stab is only sent: unlike a throw it doesn't go through SendAndShow, so no shot effect is
    // started here.
    _battleNetMngr.SendShot(*shot);
  }
}

// ---- the sight

void ShotController::SetZoom(bool zoom) {
  if (ProcessZoom(zoom)) {
    OnZoomValueChangedEvent();
  }
}

bool ShotController::ProcessZoom(bool zoom) {
  const WeaponPtr weapon = CurrentWeapon();
  // Lowering needs only hands that may handle the weapon. Raising is also refused for blades and
  // for a weapon that isn't ready.
  if (!CanHandleWeapon() || (zoom && weapon && (weapon->IsCloseCombatWeapon() || weapon->IsNotReady()))) {
    return false;
  }
  ApplyZoom(zoom);
  return true;
}

void ShotController::ApplyZoom(bool zoom) {
  _zoom = zoom;
  _localPlayer.SoldierController()->SetAimInput(zoom);
  if (const WeaponPtr weapon = CurrentWeapon()) {
    weapon->SetZoom(zoom);
  }
}

// The sight goes down for a moment, and he still counts as aiming.
void ShotController::ProcessZoomTemporary(bool aim, bool force) {
  const bool returnsZoom = OptionsManager::ReturnZoomAfterReloading();
  // With the option off, an unforced call to lower ends the aiming for good, and an unforced call
  // to raise does nothing.
  if (!force && !returnsZoom) {
    if (!aim) {
      ProcessZoom(false);
    }
    return;
  }
  // The exchange uses up what Reload remembered, so the sight comes back once and not after every
  // later bolt.
  if (aim && returnsZoom && std::exchange(_wasZoomedBeforeReload, false)) {
    _zoom = true;
  }
  if (_zoom) {
    _localPlayer.SoldierController()->SetAimInput(aim);
  }
}

// However busy he is: neither the next weapon nor the next life begins with the sight up.
void ShotController::LetGo() {
  ReleaseTrigger();
  // Otherwise the next bolt could raise the sight on a weapon that he never aimed with.
  _wasZoomedBeforeReload = false;
  ApplyZoom(false);
  OnZoomValueChangedEvent();
}

float ShotController::GetCameraEffectMultipler() const {
  if (!_zoom) {
    return 1;
  }
  const WeaponPtr weapon = CurrentWeapon();
  // Aiming leaves a twentieth of the effect, and a fiftieth with optics on a sniper rifle, the one
  // type for which optics count here.
  const bool hasScope =
      weapon && weapon->Type() == WeaponType::SNIPER_RIFLE && weapon->WeaponParts().ContainsWeaponOptics();
  return hasScope ? CameraSniperOpticEffectAIMMultiplier : CameraEffectAIMMultiplier;
}

float ShotController::GetShotShakeEffectMultipler() const {
  return _zoom ? ShotShakeAIMMultiplier : 1;
}

// ---- switches, as the player tells of them

void ShotController::OnWeaponSwitchingHasBeenStarted(const WeaponPtr& weapon, int endTime) {
  weapon->SwitchToThis(endTime);
  OnOtherWeaponInHand(weapon);
}

void ShotController::OnOtherWeaponInHand(const WeaponPtr& weapon) {
  if (const auto crosshairs = Crosshairs()) {
    crosshairs->SetType(weapon->Type());
  }
  _localPlayer.SoldierController()->SetWeapon(weapon);
  LetGo();
}

void ShotController::OnWeaponSwitchingHasBeenFinished(const WeaponPtr&) {
  // A button pressed during the switch is dropped, so the new weapon doesn't fire the moment it is
  // up.
  ReleaseTrigger();
}
