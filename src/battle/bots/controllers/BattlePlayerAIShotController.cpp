/*
 * Works the weapons, zoom, boosters and killstreaks of one bot and sends what it does to the
 * server in the bot's name. A full Update steps the weapon in hand, whose changes of state come
 * back through OnWeaponChangeMode, then looks after ammunition, judges the target and fires or
 * stops. Launches, reloads, weapon changes and pick-ups ask IsBusy first, with a few exceptions
 * for forced changes and killstreak weapons. A launch is noted in _lastLaunch, which holds the bot
 * back for LaunchPeriod.
 */
#include "battle/bots/controllers/BattlePlayerAIShotController.h"

#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/bots/BattleKillstreaksManagerAI.h"
#include "battle/bots/BattleManagerAI.h"
#include "battle/bots/BattleNetworkManagerAI.h"
#include "battle/bots/controllers/BattlePlayerAICalculator.h"
#include "battle/core/BattleServerTimeManager.h"
#include "battle/units/boosters/BoosterController.h"
#include "battle/units/grenades/IBaseGrenadesController.h"
#include "battle/units/killstreaks/BattleKillstreaksController.h"
#include "battle/weapons/BattleGrenade.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "battle/weapons/drops/DroppedWeaponController.h"
#include "battle/weapons/kinds/ColdWeapon.h"
#include "battle/weapons/kinds/RocketLauncherWeapon.h"
#include "data/config/Configuration.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "engine/render/Camera.h"
#include "foundation/ExceptionAnalytic.h"

namespace BattlePlayerAI {

using engine::Log;
using engine::Time;
using WeaponPtr = BattlePlayerAIShotController::WeaponPtr;

namespace {

// Degrees from the crosshair within which it attacks.
constexpr float GUN_ANGLE = 5;
constexpr float KNIFE_ANGLE = 50;
constexpr float SECONDS_BETWEEN_PICKS = 5;

}  // namespace

// ShotDelay is in milliseconds and _hasTargetTimePeriod in seconds: 250 becomes 0.25. As
// _lastLaunch starts at the present time, a new bot is held back for one LaunchPeriod as if it had
// just launched something.
BattlePlayerAIShotController::BattlePlayerAIShotController(const engine::Ref<ThirdLookBattlePlayer>& player,
                                                           const engine::Ref<BattlePlayerAICalculator>& botCalculator,
                                                           BattleManagerAI& battleMngr,
                                                           BattleNetworkManagerAI& battleNetMngr)
    : _player(player),
      _botCalculator(botCalculator),
      _battleMngr(battleMngr),
      _battleNetMngr(battleNetMngr),
      _hasTargetTimePeriod(static_cast<float>(botCalculator->Behaviour().AISettings().ShotDelay) / 1000),
      _lastLaunch(Time::Now()) {}

// Forgets the target of the last life, so the delay before the first shot runs anew. _lastLaunch
// is left as it is.
void BattlePlayerAIShotController::Spawn() {
  _player->GrenadesCtrl()->ReloadGrenades();
  _lastHasTargetTime.reset();
  _hasTarget = _shot = _zoom = _isBusy = false;
}

// ---- what it is doing

WeaponPtr BattlePlayerAIShotController::CurrentWeapon() const {
  return _player->WeaponController()->CurrentWeapon();
}

// False with empty hands, as are IsReloading and IsChanging.
bool BattlePlayerAIShotController::Holds(WeaponType type) const {
  return CurrentWeapon() && CurrentWeapon()->Type() == type;
}

bool BattlePlayerAIShotController::IsReloading() const {
  return CurrentWeapon() && CurrentWeapon()->IsReloading();
}

bool BattlePlayerAIShotController::IsChanging() const {
  return CurrentWeapon() && CurrentWeapon()->IsChanging();
}

bool BattlePlayerAIShotController::IsGrenadeInAction() const {
  return std::ranges::any_of(*_player->GrenadesCtrl(), [](const auto& held) { return held.second->IsInAction(); });
}

// Gives the first reason that holds the bot back, or null when it is free. The order decides which
// text comes out, not whether there is one. Reloading isn't among the reasons, so it doesn't block
// by itself.
const char* BattlePlayerAIShotController::Obstacle() const {
  return IsGrenadeInAction()                        ? "b [GRENADE]"
         : IsChanging()                             ? "b [CHANGE WEAPON]"
         : Time::Now() < _lastLaunch + LaunchPeriod ? "b [BY LAUNCH(kilstreak, booster or knife)]"
         : _isBusy || ProcessBooster()              ? "b [INTERNAL]"
                                                    : nullptr;
}

void BattlePlayerAIShotController::NoteLaunch() {
  _lastLaunch = Time::Now();
  SetZoom(false);
}

// ---- a frame

void BattlePlayerAIShotController::Update(bool lightUpdate) {
  _isBusy = false;
  // A light update still steps a weapon that is being changed, so that the change goes on while
  // the bot runs. A booster in action keeps the weapon from being stepped in either kind of
  // update.
  if (!ProcessBooster() && (!lightUpdate || IsChanging())) {
    ProcessWeapon();
  } else if (lightUpdate) {
    _shot = false;  // who only runs doesn't strike, and needn't slow down for it
  }
}

void BattlePlayerAIShotController::ProcessWeapon() {
  const WeaponPtr weapon = CurrentWeapon();
  // What follows needs a weapon, StopFire included, so a missing one is recorded and the frame
  // ends here.
  if (!weapon) {
    return ExceptionAnalytic::Instance().AddException("QUIL-449 Player current weapon is null");
  }
  // Comes first, so that the steps below work with the state the weapon has just reached.
  weapon->UpdateWeapon(std::bind_front(&BattlePlayerAIShotController::OnWeaponChangeMode, this));
  // In every frame: the last round is counted only when the server confirms it, and then the bot may be busy.
  if (weapon->CurrentState() == WeaponState::ReadyToShooting) {
    CheckWeaponAmmo(*weapon);
  }
  UpdateTarget(*weapon);
  // Both fetch the weapon in hand anew, because CheckWeaponAmmo may have changed it in this frame.
  _shot ? Fire() : StopFire();
}

void BattlePlayerAIShotController::UpdateTarget(const BattleWeapon& weapon) {
  const float preferredAngle = weapon.Type() == WeaponType::ONE_HANDED_COLD_ARMS ? KNIFE_ANGLE : GUN_ANGLE;
  // The target must stay within the angle without a break, since losing it for one frame starts
  // the wait again. With a period of 0.25, a target first seen at 10 is shot at after 10.25. One
  // that is 40 degrees off will do for a knife, but not for a gun.
  if (!_botCalculator->VisibleTarget() || _botCalculator->TargetAngle() > preferredAngle) {
    _lastHasTargetTime.reset();
  } else if (!_lastHasTargetTime) {
    _lastHasTargetTime = Time::Now();
  }
  _shot = _hasTarget = _lastHasTargetTime && *_lastHasTargetTime + _hasTargetTimePeriod < Time::Now();
}

// Called from within UpdateWeapon. The first chain deals mostly with the state that was left and
// the second with the one that was entered, so one change can set off a step in both.
void BattlePlayerAIShotController::OnWeaponChangeMode(BattleWeapon& weapon, WeaponState previous, WeaponState next) {
  using enum WeaponState;
  const bool isSniperRifle = weapon.Type() == WeaponType::SNIPER_RIFLE;
  const bool isKnife = weapon.Type() == WeaponType::ONE_HANDED_COLD_ARMS;
  // The server hears of a reload once its starting phase is over, and again for each further part
  // of a partial one.
  if (previous == ReloadingStarting || next == WaitingForPartialReloadingContinuing) {
    Reload();
  } else if (previous == Bolt) {
    ProcessZoomTemporary(true);
  }

  // A sniper rifle waits out its delay before the shot. The shot then comes from the change of
  // state itself, without another look at _shot.
  if (next == TargetReady && previous == ReadyShotDelay && isSniperRifle) {
    Fire();
  } else if (next == Bolt) {
    // The aim pose is dropped while the bolt is worked after a shot, and taken up again above when
    // the Bolt state ends. The zoom kept in _zoom doesn't change meanwhile.
    if (previous == Shooting && isSniperRifle) {
      ProcessZoomTemporary(false);
    }
    weapon.Bolt();
  } else if (next == LaunchingKnife && previous == ReadyToShooting && isKnife) {
    // A knife attack is sent in two steps: the swing here, and the stab when the knife comes into
    // action.
    LaunchKnifeShot(weapon);
  } else if (next == KnifeIsInAction && previous == LaunchingKnife && isKnife) {
    FireKnife();
  }
}

// ---- firing

void BattlePlayerAIShotController::Fire() {
  if (const WeaponPtr weapon = CurrentWeapon(); !IsBusy() && weapon->CanFireBot()) {
    // The avatar shows shooting only if a shot really came; an attempt that gives none clears the
    // state.
    _player->SetPlayerMotionState(MotionStateType::SHOOTING, FireShot(*weapon));
  }
}

bool BattlePlayerAIShotController::FireShot(BattleWeapon& weapon) {
  const engine::Camera& camera = *_botCalculator->BotCamera();
  // A rocket goes out as a special shot with its rotation, direction and trajectory, and counts as
  // fired. Any other weapon may give no shot, and then nothing is sent.
  if (auto* launcher = dynamic_cast<RocketLauncherWeapon*>(&weapon)) {
    const RocketFlight flight = launcher->RocketShot(_player->MotionState(), camera);
    _battleNetMngr.SendSpecialShot(weapon.Type(), {}, flight.Rotation(), flight.ShotDir, flight.Trajectory(),
                                   _player->ActorID());
    return true;
  }
  // With the option on, the Spread of this bot's behaviour goes into the shot as a multiplier;
  // otherwise it plays no part here.
  const std::optional<Shot> shot =
      Configuration::BotUseSpreadModification()
          ? weapon.BotFire(_player->MotionState(), camera, *_player,
                           {.spreadIncreseMultiplier = _botCalculator->Behaviour().AISettings().Spread})
          : weapon.Fire(_player->MotionState(), camera, *_player);
  if (shot) {
    _battleNetMngr.SendShot(*shot, _player->ActorID());
  }
  return shot.has_value();
}

void BattlePlayerAIShotController::StopFire() {
  CurrentWeapon()->StopFire();
  // The weapon may still be in its Shooting state after StopFire. The avatar's state is cleared in
  // a later frame then, as this runs again while there is no target.
  if (CurrentWeapon()->CurrentState() != WeaponState::Shooting) {
    _player->SetPlayerMotionState(MotionStateType::SHOOTING, false);
  }
}

void BattlePlayerAIShotController::LaunchKnifeShot(BattleWeapon& weapon) {
  // The cast throws for anything but a ColdWeapon, so the caller must have checked the type, as
  // OnWeaponChangeMode does.
  if (const std::optional<Shot> swing =
          dynamic_cast<ColdWeapon&>(weapon).LaunchShot(_player->MotionState(), *_botCalculator->BotCamera())) {
    _battleNetMngr.SendShot(*swing, _player->ActorID());
    NoteLaunch();
  }
}

// Doesn't ask IsBusy: the swing has just begun a LaunchPeriod, during which Obstacle reports the
// bot as held back.
void BattlePlayerAIShotController::FireKnife() {
  const std::shared_ptr<ColdWeapon> knife = _player->WeaponController()->CurrentKnife();
  if (const std::optional<Shot> stab =
          knife ? knife->Fire(_player->MotionState(), *_botCalculator->BotCamera(), *_player) : std::nullopt) {
    _battleNetMngr.SendShot(*stab, _player->ActorID());
  }
}

// Counts a shot on the weapon of this type, which needn't be the one in hand. A killstreak's
// weapon is checked for ammunition at once, while others wait for ProcessWeapon. The weapon is
// returned even if nothing was counted, and null if the bot has none of the type.
WeaponPtr BattlePlayerAIShotController::OnShot(WeaponType weaponType) {
  const WeaponPtr weapon = _player->GetWeaponByType(weaponType);
  if (weapon && !weapon->IsColdWeapon() && !_player->IsDead()) {
    weapon->OnShot();
    if (weapon->IsKillStreak()) {
      CheckWeaponAmmo(*weapon);
    }
  }
  return weapon;
}

void BattlePlayerAIShotController::SetZoom(bool zoom) {
  const WeaponPtr weapon = CurrentWeapon();
  // Zooming in is refused while the weapon isn't ready, but zooming out isn't, so a reload, a
  // change or a launch can end the zoom in any state. With empty hands even _zoom stays as it was.
  if (weapon && !(zoom && weapon->IsNotReady())) {
    _zoom = zoom;
    ProcessZoomTemporary(zoom);
    weapon->SetZoom(zoom);
  }
}

void BattlePlayerAIShotController::ProcessZoomTemporary(bool aim) {
  _player->SetPlayerMotionState(MotionStateType::AIM, aim);
}

// ---- ammunition

void BattlePlayerAIShotController::CheckWeaponAmmo(BattleWeapon& weapon) {
  if (weapon.IsColdWeapon() || weapon.LoadedAmmo() > 0) {
    return;
  }
  // With 0 rounds loaded and 30 in reserve the weapon in hand is reloaded; with 0 and 0 the bot
  // looks for another one. An empty weapon that isn't in hand leads to a change even if it has a
  // reserve. A BOMB_LAUNCHER is not put away for being empty.
  if (&weapon == CurrentWeapon().get() && weapon.AmmoReserve() > 0) {
    TryToStartReloading(weapon);
  } else if (weapon.Type() != WeaponType::BOMB_LAUNCHER && _player->WeaponController()->HasWeaponWithAmmo(true)) {
    ProcessChangeToNextWeapon();
  }
}

// The request goes out when the weapon has begun.
void BattlePlayerAIShotController::TryToStartReloading(BattleWeapon& weapon) {
  // Only a killstreak's weapon may start to reload while the bot is busy. For others nothing is
  // lost by waiting, as ProcessWeapon asks again in each frame in which the weapon is ready.
  if (weapon.NeedAutoReload() && (weapon.IsKillStreak() || !IsBusy()) && weapon.CanReload()) {
    weapon.StartReloading();
  }
}

// Doesn't begin the reload, which StartReloading does; it ends the zoom, shows the reload on the
// avatar and tells the server.
void BattlePlayerAIShotController::Reload() {
  if (const WeaponPtr weapon = CurrentWeapon()) {
    SetZoom(false);
    _player->StartWeaponReloading();
    _battleNetMngr.SendReloadWeapon(weapon->WeaponID(), BattleServerTimeManager::ServerTimestamp(), _player->ActorID());
  }
}

// A gun before the knife.
void BattlePlayerAIShotController::ProcessChangeToNextWeapon() {
  if (IsBusy()) {
    return;
  }
  if (!CurrentWeapon()) {
    return Log::Error("JXR-438 SetNextWeapon CurrentWeapon is null. Player is alive");
  }
  const BaseWeaponController& weapons = *_player->WeaponController();
  // The first round leaves cold weapons out, so a knife is tried only after every gun has failed,
  // wherever it stands in the list. If ChangeWeapon refuses one weapon, the search goes on with
  // the next.
  for (const bool alsoCold : {false, true}) {
    for (const WeaponPtr& weapon : weapons.Weapons()) {
      if (weapons.CanSetWeapon(weapon->SlotIndex(), alsoCold) &&
          _battleMngr.GameMode()->CanChangeWeapon(_player, weapon) && ChangeWeapon(weapon->SlotIndex() + 1, false)) {
        return;
      }
    }
  }
}

// A forced change skips the tests for being busy and for whether the weapon can be set, but still
// needs a weapon in hand and an existing slot. True means that the request went out and the avatar
// has begun to change.
bool BattlePlayerAIShotController::ChangeWeapon(int slot, bool forceChange) {
  const WeaponPtr held = CurrentWeapon();
  if (slot < 0 || !held || (IsBusy() && !forceChange)) {
    return false;
  }
  const BaseWeaponController& weapons = *_player->WeaponController();
  // Slots are counted from 1 here and from 0 in the controller: slot 3 is index 2.
  const int index = slot - 1;
  if (!weapons.HasSlot(index)) {
    Log::Error(Format("Invalid change Weapon Request index:{0}. Weapon Count is: {1}", index, weapons.SlotsCount()));
    return false;
  }
  if (!forceChange && !weapons.CanSetWeapon(index, true)) {
    return false;
  }
  SetZoom(false);
  const int now = BattleServerTimeManager::ServerTimestamp();
  // The request goes before the change on the avatar, so if it can't be sent the bot keeps its
  // weapon, though its zoom has ended.
  if (!_battleNetMngr.SendSwitchWeapon(static_cast<std::uint8_t>(index), now, _player->ActorID())) {
    return false;
  }
  // The change takes the hiding time of the old weapon plus the showing time of the new one: begun
  // at 10000 with 300 and 500, it is finished at 10800.
  const int finish =
      engine::ToInt(static_cast<double>(now) + held->HidingDurationMSec() + weapons[index]->ShowingDurationMSec());
  _player->SwitchWeaponTo(static_cast<std::uint8_t>(index), finish);
  // Fetched again after the switch, because held still points to the weapon that was put away.
  CurrentWeapon()->SwitchToThis(finish);
  _shot = false;
  return true;
}

engine::Ref<DropWeaponBehaviour> BattlePlayerAIShotController::ScanForNearbyDroppedWeapon() const {
  // The pause between picks is kept here alone; PickDroppedWeapon doesn't look at it.
  if (Time::Now() < _whenPickWillBeAllowed || _player->IsDead()) {
    return nullptr;
  }
  return _battleMngr.DroppedWpnCtrl()->CheckIfPlayerHasNearbyDroppedWeapon(*_player);
}

bool BattlePlayerAIShotController::PickDroppedWeapon(const engine::Ref<DropWeaponBehaviour>& drop) {
  if (IsBusy() || !drop || !_battleNetMngr.SendPickDroppedWeapon(drop->DropData().DropID, _player->ActorID())) {
    return false;
  }
  // The pause starts only when the request has gone out, so a failed one can be repeated at once.
  // A pick at 100 allows the next scan at 105.
  _whenPickWillBeAllowed = Time::Now() + SECONDS_BETWEEN_PICKS;
  return true;
}

// ---- boosters

bool BattlePlayerAIShotController::ProcessBooster() const {
  const std::shared_ptr<BattleBooster>& booster = _player->BoosterController()->CurrentBooster();
  return booster && booster->IsInAction();
}

bool BattlePlayerAIShotController::CanLaunchBooster() const {
  const std::shared_ptr<BattleBooster>& booster = _player->BoosterController()->CurrentBooster();
  return _battleMngr.GameMode()->CanUseBoosters() && !IsBusy() && booster && booster->CanLaunch();
}

void BattlePlayerAIShotController::LaunchBooster() {
  // Asks again, so a caller needn't have checked, and nothing is sent or noted when the launch
  // isn't allowed.
  if (CanLaunchBooster()) {
    _battleNetMngr.SendActivateBooster(_player->BoosterController()->CurrentBooster()->ID(), _player->ActorID());
    NoteLaunch();
  }
}

// ---- killstreaks

bool BattlePlayerAIShotController::CanLaunchAnyKillstreak() const {
  return _battleMngr.GameMode()->CanUseKillstreaks() && !IsBusy() &&
         _player->BattleKillstreakCtrl()->CanLaunchAnyKillstreak();
}

bool BattlePlayerAIShotController::CanLaunchKilstreak(std::uint8_t ksSlot) const {
  const auto& killstreaks = _player->BattleKillstreakCtrl();
  // An empty slot gives false before CanLaunch is asked about it.
  return CanLaunchAnyKillstreak() && killstreaks->GetKillstreak(ksSlot) && killstreaks->CanLaunch(ksSlot);
}

void BattlePlayerAIShotController::LaunchKillstreak(std::uint8_t ksSlot) {
  // One that the team's limit holds back would else keep it from firing, again and again.
  if (CanLaunchKilstreak(ksSlot) && _battleMngr.KillstreakMngrAI().TryLaunchByBot(_player, ksSlot)) {
    NoteLaunch();
  }
}

void BattlePlayerAIShotController::LaunchKillstreak(KillStreakType ksType) {
  // A negative slot means there is no killstreak of this type. It must be caught before the cast,
  // which would turn -1 into 255.
  if (const int slot = _player->BattleKillstreakCtrl()->GetKillstreakSlot(ksType); slot >= 0) {
    LaunchKillstreak(static_cast<std::uint8_t>(slot));
  }
}

void BattlePlayerAIShotController::ProcessKillstreaks() {
  _player->BattleKillstreakCtrl()->Update();
  // Read after the update, so it shows the state just reached. It holds until the next Update of
  // this class clears it.
  _isBusy = _player->BattleKillstreakCtrl()->IsBusyByKillstreak();
}

}  // namespace BattlePlayerAI
