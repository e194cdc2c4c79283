/*
 * Runs the local player's life, from Init through any number of spawns and deaths to AddToPool.
 * Init builds the controllers, Spawn puts him in place and arms him, CustomUpdate steps the
 * controllers, and Kill stops them. Since he is seen from within, a second, third-look body, the
 * death dummy, shows his death in his place. Spawning, dying and hiding each raise _handOver,
 * which outdates whatever was still waiting for his hands. Spawn and the motion methods rely on
 * the soldier controller, so they belong between Init and AddToPool.
 */
#include "battle/avatar/players/FirstLookBattlePlayer.h"

#include <algorithm>

#include "battle/avatar/animation/ThirdLookPlayerAnimator.h"
#include "battle/avatar/appearance/FirstLookPlayerAppearance.h"
#include "battle/avatar/appearance/PlayerAppearance.h"
#include "battle/avatar/control/SoldierController.h"
#include "battle/avatar/players/CharacterManager.h"
#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/core/BattleNetworkManager.h"
#include "battle/core/BattleServerTimeManager.h"
#include "battle/core/bomb/FirstLookBombController.h"
#include "battle/core/modes/BaseGameMode.h"
#include "battle/core/movement/NetworkPlayerInterpolator.h"
#include "battle/core/movement/NetworkTransform.h"
#include "battle/presentation/impacts/ImpactControllers.h"
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "battle/units/boosters/BoosterController.h"
#include "battle/units/grenades/FirstLookGrenadesBattleUnitController.h"
#include "battle/units/killstreaks/FirstLookBattleKillstreaksController.h"
#include "battle/weapons/ShotController.h"
#include "battle/weapons/aim/AssistTarget.h"
#include "battle/weapons/aim/ShotAssistSetting.h"
#include "battle/weapons/controllers/FirstLookWeaponController.h"
#include "data/config/Configuration.h"
#include "engine/core/Log.h"
#include "engine/render/Camera.h"
#include "foundation/GameLayers.h"

REGISTER(FirstLookBattlePlayer)

using engine::Vec3;
using Clock = BattleServerTimeManager;

// ---- entering a battle

void FirstLookBattlePlayer::CacheAssistTargetsAndTargetPoints() {
  // The order of the points is fixed as body, head, nuts. A type without a marker is logged and
  // left out, so the list can be shorter than three and an index doesn't tell the type.
  _targetPoints.clear();
  for (const BodyTargetType type : {BodyTargetType::Body, BodyTargetType::Head, BodyTargetType::Nuts}) {
    if (const engine::Ref<engine::Object> point = GetAssistTarget(type)) {
      _targetPoints.push_back(point);
    }
  }
}

engine::Ref<engine::Object> FirstLookBattlePlayer::GetAssistTarget(BodyTargetType bodyTargetType) {
  // The first call collects the markers of the whole body, and later calls only look them up. If
  // two markers share a type, the one found last wins.
  if (_assistTargetsCache.empty()) {
    for (const engine::Ref<AssistTarget>& marker : GetAllInDescendants<AssistTarget>(true)) {
      _assistTargetsCache[marker->BodyTargetType()] = marker->Owner();
    }
  }
  const auto found = _assistTargetsCache.find(bodyTargetType);
  if (found == _assistTargetsCache.end()) {
    engine::Log::Error("Assist Target Not Found: " + NameOf(bodyTargetType));
    return nullptr;
  }
  return found->second;
}

void FirstLookBattlePlayer::Init(std::uint8_t actorNr, const PlayerData& playerData, BaseGameMode& gameMode,
                                 const ShotAssistConfig& shotAssistConfig, const MotorSettingData& motorSettings,
                                 const std::optional<ShotForceSettings>& shotForce, MapWeaponController& mapWpnCtrl,
                                 BattleManager& battleMngr, BattleNetworkManager& battleNetMngr) {
  _battleMngr = &battleMngr;
  _battleNetMngr = &battleNetMngr;
  _mapWpnCtrl = &mapWpnCtrl;
  _relationships = &gameMode;
  InitIdentity(actorNr, playerData);
  // Must precede InitCanSpawnTime, which adds the wait for a respawn unless this flag is set.
  _isFirstSpawn = true;
  _lastHit = 0;
  InitCanSpawnTime();

  _grenadesCtrl = std::make_shared<FirstLookGrenadesBattleUnitController>();
  _killstreakCtrl =
      std::make_shared<Battle::Killstreaks::FirstLookBattleKillstreaksController>(battleMngr, gameMode, battleMngr);
  _shotController = std::make_shared<::ShotController>(battleMngr, battleNetMngr, *this, gameMode, mapWpnCtrl);
  _weaponCtrl = _firstLookWpnCtrl = Get<FirstLookWeaponController>();
  _firstLookWpnCtrl->SetShotController(_shotController.get());
  _weaponsProcessor = Borrow(_firstLookWpnCtrl.Get());
  const KitData kit = playerData.ActorInfo ? playerData.ActorInfo->CurrentKit : KitData();
  InitEquipment(kit);
  // The grenades and killstreaks controllers have to exist by now, because the appearance receives
  // them as skin managers.
  InitPlayerAppearance(kit);

  _impactController = std::make_shared<Battle::FirstlLookImpactController>(*this, IMPACT_CHECKOUT_TIME);
  _soldierController = std::make_shared<::SoldierController>(
      this, SoldierControlSettings(motorSettings, shotForce.value_or(ShotForceSettings())),
      ShotAssistSetting::FromDataContract(shotAssistConfig), battleMngr, battleNetMngr);
  // The sound source belongs to the soldier controller, so it can be fetched only once that is
  // built.
  _audio = _soldierController->AudioSource();
  InitDeathDummy(playerData, gameMode);
}

void FirstLookBattlePlayer::InitDeathDummy(const PlayerData& playerData, BaseGameMode& gameMode) {
  // The dummy gets no parent, so the dead body stays where he fell instead of following him.
  const engine::Ref<engine::Object> body = CharacterManager::GetRemotePlayer(GameLayers::IGNORE_PHYSICS, nullptr);
  _deathDummy = body ? body->Get<ThirdLookBattlePlayer>() : nullptr;
  if (_deathDummy) {
    body->SetPosition(Owner().Position());
    _deathDummy->Init(_actorID, playerData, *_mapWpnCtrl, *_battleMngr, *_battleNetMngr, gameMode);
  }
}

void FirstLookBattlePlayer::InitPlayerAppearance(const KitData& kit) {
  _appearance = Get<FirstLookPlayerAppearance>();
  // Each controller is passed on as a skin manager if it is one; otherwise the cast gives a null
  // pointer.
  _appearance->Init(kit.Wears, std::dynamic_pointer_cast<IFirstLookSkinManager>(_grenadesCtrl),
                    std::dynamic_pointer_cast<IFirstLookSkinManager>(_killstreakCtrl));
  // Init calls this before the dummy exists. With a later kit the dummy gets the same clothes and
  // stays hidden until he dies.
  if (_deathDummy) {
    _deathDummy->PlayerAppearance()->Init(kit.Wears);
    _deathDummy->PlayerAppearance()->Hide();
  }
}

// Swaps equipment, clothes and speeds together. It needs the soldier controller, so Init must have
// run.
void FirstLookBattlePlayer::InitUserKit(const KitData& kit) {
  InitEquipment(kit);
  InitPlayerAppearance(kit);
  _soldierController->SoldierControlSettings().UpdateSpeed(kit.Speed, kit.CrouchSpeed, kit.RunSpeed, kit.SprintSpeed);
}

// ---- life

void FirstLookBattlePlayer::Spawn(const SpawnData& spawnData, int defaultWpnIndex) {
  // Read before anything changes: if the data name no place, this throws and he stays dead as he
  // was.
  const NetworkTransform point = ReadSpawnPoint(spawnData);
  if (spawnData.UserKits) {
    InitUserKit(*spawnData.UserKits);
  }
  Owner().SetPosition(point.Position);
  Owner().SetLocalAngles(point.Rotation);
  // Without a team in the data he keeps the one he has.
  SetTeam(spawnData.Team.value_or(Team()));
  SetIsDead(false);
  _motionState.ResetState();
  // First: his hands hang below the camera, and show nothing while that is off.
  _soldierController->Spawn(point.Position, point.Rotation);
  // The soldier controller is already live here, so if arming fails it has to be stopped again
  // before the exception goes on to the caller.
  try {
    Arm();
  } catch (...) {
    _soldierController->Kill();
    throw;
  }
  StartLife(spawnData);

  // Depends on the team set above, which may have changed since his last life.
  const SkinType skin = PlayerAppearance::GetTeamSkin(static_cast<BattleTeam>(Team()));
  _appearance->SetActiveSkin(skin);
  _appearance->ApplySkinAsset(skin);

  // Callbacks left over from the last life no longer match the count. The weapons processor then
  // drops its unfinished work and gets his hands back.
  ++_handOver;
  _weaponsProcessor->Abort();
  _controllerProcessor = _weaponsProcessor;
  _shotController->Spawn();
  _battleMngr->SwitchWeapon(SlotToSpawnWith(defaultWpnIndex), 0, std::nullopt);

  // The body of his last death may still be on show. It is brought back to its living state and
  // hidden, ready for the next death.
  if (_deathDummy) {
    _deathDummy->PlayerAppearance()->Hide();
    _deathDummy->ThirdLookMainAnimator()->Resurect();
    _deathDummy->ThirdLookMainAnimator()->Hide();
  }
  _boosterCtrl->RestartBoosters();
  // Cleared last, so a first spawn that threw on the way still counts as not having happened.
  _isFirstSpawn = false;
}

// Impacts, grenades and boosters are stepped for a dead player too; only moving and shooting need
// him alive.
void FirstLookBattlePlayer::CustomUpdate() {
  if (_impactController) {
    _impactController->UpdateController();
  }
  if (_grenadesCtrl) {
    _grenadesCtrl->Update();
  }
  _boosterCtrl->CustomUpdate();
  if (!IsDead()) {
    _soldierController->UpdateController();
    _shotController->CustomUpdate();
  }
}

// He stops acting first, and then the dummy takes over at the place and angle where he stood.
void FirstLookBattlePlayer::Kill(bool endGame, const Vec3& shotImpulse, PlayerHitZone hitZone) {
  StopActing();
  ShowDeathBody(endGame, shotImpulse, hitZone);
}

// A death without a body: the dummy isn't shown. The sound is cut, and the killstreaks are told
// separately.
void FirstLookBattlePlayer::InstantKill() {
  _audio->Stop();
  StopActing();
  _killstreakCtrl->ProcessOwnerInstantDeath();
}

void FirstLookBattlePlayer::StopActing() {
  // Comes first, because from here on a question for his current weapon is answered with none, so
  // the steps below can't bring it back into play.
  SetIsDead(true);
  SetPlayerMotionState(MotionStateType::DEAD, true);
  _hasBomb = false;
  _weaponCtrl->Kill();
  _boosterCtrl->Kill();
  _impactController->DisableController();
  _shotController->Kill();
  _soldierController->Kill();
  if (_grenadesCtrl) {
    _grenadesCtrl->ResetGrenades();
    _grenadesCtrl->OnPlayerHasBeenKilled();
  }
  if (_bombCtrl) {
    _bombCtrl->Kill();
  }
  ++_handOver;
  // The wait for the next life counts from the moment of death.
  InitCanSpawnTime();
}

void FirstLookBattlePlayer::ShowDeathBody(bool endGame, const Vec3& shotImpulse, PlayerHitZone hitZone) {
  // Without a dummy only the picture is missing; StopActing has already completed the death.
  if (!_deathDummy) {
    engine::Log::Error("Death Dummy not inited. Not able to display death animation!");
    return;
  }
  _deathDummy->SpawnBody(Owner().Position(), Owner().Angles(), Team());
  // Motion kept from an earlier use must not pull the body away from where it was just put.
  if (_deathDummy->Interpolator()) {
    _deathDummy->Interpolator()->Reset();
  }
  _deathDummy->ThirdLookMainAnimator()->Show();
  _deathDummy->PlayerAppearance()->Show();
  _deathDummy->Kill(endGame, shotImpulse, hitZone);
}

void FirstLookBattlePlayer::Hide() {
  ++_handOver;
  EndLife();
  // The field is emptied before the cleaning, which is why CustomUpdate and StopActing test it
  // before use.
  if (const auto grenades = std::exchange(_grenadesCtrl, nullptr)) {
    grenades->CleanGrenades();
  }
  if (_bombCtrl) {
    _bombCtrl->Kill();
  }
  if (_deathDummy) {
    _deathDummy->Hide();
  }
  if (const engine::Ref<engine::Camera> camera = Camera()) {
    camera->Owner().SetActive(false);
  }
}

// Hide goes first, as it still needs the camera of the soldier controller and the dummy. Each
// exchange empties its field before the release, so a second call finds nothing to release twice.
void FirstLookBattlePlayer::AddToPool() {
  Hide();
  ReleaseEquipment();
  if (const auto shotController = std::exchange(_shotController, nullptr)) {
    shotController->Clean();
  }
  if (const auto soldier = std::exchange(_soldierController, nullptr)) {
    soldier->Release();
  }
  _controllerProcessor = nullptr;
  _bombModeProcessor = nullptr;
  if (const engine::Ref<ThirdLookBattlePlayer> dummy = std::exchange(_deathDummy, nullptr)) {
    dummy->AddToPool();
  }
  // The hit body hangs below his own object, so it has to leave before that object is handed on.
  CharacterManager::ReturnLocalPlayerAI(*this);
}

// ---- the wait for the next life

void FirstLookBattlePlayer::InitCanSpawnTime() {
  // Before the first spawn there is no wait. Later, with a death at 10000, a spawn delay of 3000
  // and 2000 for showing the killer, the time becomes 15000.
  _canSpawnTime = Clock::NetworkTime();
  if (!_isFirstSpawn) {
    _canSpawnTime += Clock::SpawnDelayMilliseconds() + Clock::KillerInfoDisplayingDurationMilliseconds;
  }
}

bool FirstLookBattlePlayer::CanSpawn() const {
  // Since is negative before the time and positive after it. With a time of 15000 he can't spawn
  // at 15000 exactly, but can at 15001.
  return IsDead() && Clock::Since(_canSpawnTime, Clock::NetworkTime()) > 0;
}

std::int64_t FirstLookBattlePlayer::TimeTillCanSpawn() const {
  // The sign is turned to get what is left: at 12000, with a time of 15000, Since gives -3000 and
  // the answer is 3000. Once the time has passed it stays 0.
  return std::max<std::int64_t>(-Clock::Since(_canSpawnTime, Clock::NetworkTime()), 0);
}

std::int64_t FirstLookBattlePlayer::TimeTillAutoSpawn() const {
  // Counts from the moment he may spawn, not from his death. With that at 15000 and an automatic
  // delay of 5000, 8000 are left at 12000, 3000 at 17000, and none from 20000 on.
  return std::max<std::int64_t>(Clock::AutoSpawnDelayMilliseconds - Clock::Since(_canSpawnTime, Clock::NetworkTime()),
                                0);
}

// ---- view, hits and motion

engine::Ref<engine::Camera> FirstLookBattlePlayer::Camera() const {
  return _soldierController ? _soldierController->MainCamera() : nullptr;
}

Vec3 FirstLookBattlePlayer::ViewDirection() const {
  // Without a camera, as before Init, the direction of his own object stands in.
  const engine::Ref<engine::Camera> camera = Camera();
  return (camera ? camera->Owner() : Owner()).Forward();
}

// Each hit restarts the stun, takes health and energy, and pushes him, with the shooter's position
// as the source of the push.
void FirstLookBattlePlayer::Hit(const Battle::IBattlePlayer& fromPlayer, const IShotTarget& shotTarget,
                                WeaponType weaponType) {
  _lastHit = Clock::ServerTimestamp();
  TakeDamage(shotTarget.HealthDamage, shotTarget.EnergyDamage);
  ShotForce(weaponType, fromPlayer.Owner().Position());
}

void FirstLookBattlePlayer::ShotForce(WeaponType weaponType, const Vec3& sourcePosition) {
  const ShotForceSettings& forces = _soldierController->SoldierControlSettings().ShotForceSettings();
  // The force depends on the weapon and on InAirLocal, the flag that SetInAirLocal keeps, not on
  // the AIR state sent to the server.
  _soldierController->ShotForce(sourcePosition, weaponType, forces.GetShotForce(weaponType, _motionState.InAirLocal));
}

bool FirstLookBattlePlayer::IsStunned() const {
  // With a stunning time of 300, a hit at 5000 still stuns at 5299 but no longer at 5300.
  return Clock::Since(_lastHit) < Configuration::StunningTime();
}

bool FirstLookBattlePlayer::SetPlayerMotionState(MotionStateType state, bool value, bool) {
  const bool changed = _motionState.SetState(state, value);
  // Only a real change is sent, so setting the same state again costs no message. The message
  // carries the whole state as one byte, not just the changed flag.
  if (changed && (state == MotionStateType::AIR || state == MotionStateType::CROUCH)) {
    _battleNetMngr->SendAnimationState(_motionState.ToByte());
  }
  const engine::Ref<BaseWeaponViewController> view = CurrentWeaponView();
  // Runs even when the flag didn't change. The speed follows what the soldier controller says
  // about running, and a view that isn't active is left alone.
  if (view && view->Owner().ActiveInHierarchy()) {
    view->SetSpeed(_soldierController->IsRunning() ? 1 : 0);
  }
  return changed;
}

bool FirstLookBattlePlayer::SetInAirLocal(bool inAirLocal) {
  // Stores the new value and compares it with the old one: going from false to true answers true,
  // and setting true again answers false. Nothing is sent.
  return std::exchange(_motionState.InAirLocal, inAirLocal) != inAirLocal;
}
