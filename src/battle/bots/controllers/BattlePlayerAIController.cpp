/*
 * Joins a bot's decisions to its body: a state machine chosen by game mode gets layer handlers
 * that are given this controller, which passes acts on to the calculator, the shot and grenade
 * controllers and the network. Update evaluates the machine, so without that call it doesn't
 * advance. Spawn and Kill mark a life, and between them the controller listens for blindness. The
 * Can methods tell whether an act is possible now, and the Launch methods ask again before they
 * act.
 */
#include "battle/bots/controllers/BattlePlayerAIController.h"

#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/bots/BattleAI.h"
#include "battle/bots/BattleManagerAI.h"
#include "battle/bots/BattleNetworkManagerAI.h"
#include "battle/bots/state_machine/AIStateMachineController.h"
#include "battle/bots/state_machine/LayerHandlers.h"
#include "battle/core/BattleServerTimeManager.h"
#include "battle/core/movement/NetworkDev.h"
#include "battle/units/boosters/BoosterController.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "battle/weapons/controllers/ServerReload.h"
#include "data/config/Configuration.h"
#include "engine/core/Log.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/text/Format.h"
#include "foundation/Utils.h"
#include "matchmaking/RoomSettingsResponse.h"

namespace BattlePlayerAI {

using engine::Log;
using engine::Vec3;
using WeaponPtr = std::shared_ptr<BattleWeapon>;
using namespace Utility::BotStaticParams;

namespace {

// Asset stays null for a mode without an entry in MindOf, and InitStateMachine then leaves the bot
// without a machine.
struct Mind {
  std::shared_ptr<BaseMainLayerHandler> MainLayer;
  const char* Asset = nullptr;
};

// By the room's mode: the mode itself doesn't know its type before it has the first state, which comes with bots.
Mind MindOf(BattlePlayerAIController& bot) {
  switch (bot.BattleMngr().RoomSettings()->GameMode()) {
    case GameModeType::DEATHMATCH:
    case GameModeType::TEAM_DEATHMATCH:
    case GameModeType::DEATHMATCH_KNIVES:
    case GameModeType::GUN_GAME:
      return {std::make_shared<AIMainLayerHandler>(bot), "AIStateMachines/DefaultAI"};
    case GameModeType::CONTROL_POINTS:
      return {std::make_shared<AIControlPointMainLayerHandler>(bot), "AIStateMachines/ControlPointAI"};
    case GameModeType::BOMB:
      return {std::make_shared<AIBombModeMainLayerHandler>(bot), "AIStateMachines/BombModeAI"};
    default:
      return {};
  }
}

}  // namespace

// ---- life

BattlePlayerAIController::BattlePlayerAIController(int ownerID, const engine::Ref<ThirdLookBattlePlayer>& botPlayer,
                                                   BattlePlayerAI::BattleAI& battleAI, BattleManagerAI& battleMngr,
                                                   BattleNetworkManagerAI& battleNetMngr)
    : _ownerID(ownerID),
      _botPlayer(botPlayer),
      _battleAI(battleAI),
      _battleMngr(battleMngr),
      _battleNetMngr(battleNetMngr),
      _botCalculator(BattlePlayerAICalculator::Instantiate(botPlayer, battleAI, battleMngr)),
      _botShotController(botPlayer, _botCalculator, battleMngr, battleNetMngr),
      _botGrenadeController(botPlayer, battleMngr, battleNetMngr, _botShotController, _botCalculator->BotCamera()) {
  // Runs after the members are set: MindOf asks this controller for its battle manager, and the
  // handlers are made with a reference to it.
  InitStateMachine();
  botPlayer->SetColliderLayer(battleAI.RequestLayerID());
}

// The avatar goes back to its pool, and may be a person's next.
BattlePlayerAIController::~BattlePlayerAIController() {
  // The component stays on the avatar and its handlers were given this controller, so the machine
  // must be detached before the controller is gone.
  if (_stateMachineController) {
    _stateMachineController->SetStateMachine(nullptr);
  }
  if (_botCalculator) {
    engine::Destroy(_botCalculator->Owner());
  }
}

void BattlePlayerAIController::InitStateMachine() {
  const Mind mind = MindOf(*this);
  _stateMachine = mind.Asset != nullptr ? RuntimeAIController::LoadController(mind.Asset) : nullptr;
  if (!_stateMachine) {
    return;
  }
  _stateMachineController = _botPlayer->Get<AIStateMachineController>();
  if (!_stateMachineController) {
    _stateMachineController = _botPlayer->Owner().Add<AIStateMachineController>();
  }
  // Manual, so that the machine steps when Update calls Evaluate and not by itself.
  _stateMachineController->SetUpdateType(StateMachineUpdateType::Manual);
  _stateMachineController->SetStateMachine(_stateMachine);
  _stateMachine->SetLayerState(ADDITIONAL_LAYER, false);
  _stateMachine->Initialize();
  _stateMachine->AddLayerHandler(MAIN_LAYER, mind.MainLayer);
  _stateMachine->AddLayerHandler(ADDITIONAL_LAYER, std::make_shared<AIAdditionalLayerHandler>(*this));
}

bool BattlePlayerAIController::IsMyBot() const {
  return _battleMngr.IsLocalActor(_ownerID);
}

bool BattlePlayerAIController::IsDead() const {
  return _botPlayer->IsDead();
}

void BattlePlayerAIController::Update() {
  if (_stateMachineController) {
    _stateMachineController->Evaluate();
  }
}

void BattlePlayerAIController::Spawn(const Vec3& position, const Vec3& rotation) {
  _botCalculator->Spawn(position, rotation);
  _botPlayer->SetPlayerMotionStates(_botPlayer->MotionState().ToByte(), true);
  _botShotController.Spawn();
  ResetSpeed();  // a fight may come before its first walk
  // Removed before they are added, because Pass spawns a bot that is still alive, and without this
  // each effect would then be heard twice.
  StopHearingEffects();
  _botPlayer->OnEffectStart().Add(this, &BattlePlayerAIController::OnEffectStart);
  _botPlayer->OnEffectEnd().Add(this, &BattlePlayerAIController::OnEffectEnd);
  if (_stateMachine) {
    // Also when it hasn't asked for this life: another client has, or a new round.
    _stateMachine->ResetTrigger("Dead");
    _stateMachine->ForceState("Spawn");
    _stateMachine->SetLayerState(ADDITIONAL_LAYER, true);
  }
}

void BattlePlayerAIController::Kill(const BattlePlayerRef& killer) {
  _botCalculator->Kill();
  StopHearingEffects();
  if (_stateMachine) {
    _stateMachine->Reset();
    _stateMachine->SetLayerState(ADDITIONAL_LAYER, false);
    _stateMachine->SetTrigger("Dead");
  }
  // Keeps where the killer stood at this moment, as a goal for one use. After a death by its own
  // hand or without a killer, an earlier place that wasn't fetched stays.
  if (killer && killer != _botPlayer) {
    _destinationOverride = killer->Owner().Position();
  }
}

// Starts a living bot afresh where it stands; a dead one is left to its next Spawn. The crouch is
// ended first, as Spawn takes over the motion state that the avatar has.
void BattlePlayerAIController::Pass() {
  if (!IsDead()) {
    SetMotionState(MotionStateType::CROUCH, false);  // its owner may have left in the middle of its fight
    Spawn(_botPlayer->Owner().Position(), _botPlayer->Owner().LocalAngles());
    _botShotController.Reload();
  }
}

void BattlePlayerAIController::ResetAIController() {
  if (_stateMachine) {
    _stateMachine->Reset();
  }
  _botCalculator->ResetDestination();
}

// Can be fetched once: the exchange empties it, so a second call logs an error and returns the
// zero vector.
Vec3 BattlePlayerAIController::GetDestinationTriggerOverride() {
  if (!_destinationOverride) {
    Log::Error("Access to destination override is denied");
  }
  return std::exchange(_destinationOverride, std::nullopt).value_or(Vec3());
}

// ---- blindness

void BattlePlayerAIController::StopHearingEffects() {
  _botPlayer->OnEffectStart().Remove(this, &BattlePlayerAIController::OnEffectStart);
  _botPlayer->OnEffectEnd().Remove(this, &BattlePlayerAIController::OnEffectEnd);
}

// A value of 0 lets the bot see again. The targets are forgotten either way, and an attacker who
// hits it while it is blind is remembered but hidden by GetTargetUnit.
void BattlePlayerAIController::OnEffectStart(Battle::BaseCombatUnit&, ImpactType type, std::uint8_t value) {
  if (type == ImpactType::Blindness) {
    _botCalculator->SetAllowTargetUpdate(value == 0);
    _botCalculator->TotalyResetTargeting();
  }
}

void BattlePlayerAIController::OnEffectEnd(Battle::BaseCombatUnit&, ImpactType type) {
  if (type == ImpactType::Blindness) {
    _botCalculator->SetAllowTargetUpdate(true);
  }
}

// ---- reloading

WeaponPtr BattlePlayerAIController::FindWeapon(int weaponID) const {
  const std::vector<WeaponPtr> weapons = _botPlayer->WeaponController()->Weapons();
  const auto found = std::ranges::find(weapons, weaponID, &BattleWeapon::WeaponID);
  return found == weapons.end() ? nullptr : *found;
}

// The reload names its weapon by id, which need not be the one in hand, so Apply gets both;
// FindWeapon gives null for an unknown id. With empty hands the data is dropped after the error.
void BattlePlayerAIController::ProcessReloadingData(int weaponID, int timeWhenReloadingWillBeFinished,
                                                    std::int16_t loadedAmmo, std::int16_t reservedAmmo) {
  const WeaponPtr held = _botShotController.CurrentWeapon();
  if (!held) {
    return Log::Error(Format(
        "[BPAIC.ProcessReloadingData] Weapon controller or current weapon is null! WpnCtrl={0}, CurWpn={1}. IsDead={2}",
        _botPlayer->WeaponController(), held, IsDead()));
  }
  ServerReload{weaponID, timeWhenReloadingWillBeFinished, loadedAmmo, reservedAmmo}.Apply("BPAIC", held,
                                                                                          FindWeapon(weaponID));
}

// The counts reach the weapon through InterruptReloading, or directly if that returns false, so
// they aren't lost. An unknown id is ignored.
void BattlePlayerAIController::InterruptReloading(const WeaponAmmoData& interrupted) {
  if (const WeaponPtr weapon = FindWeapon(interrupted.WpnID);
      weapon && !weapon->InterruptReloading(interrupted.LoadedAmmo, interrupted.ReservedAmmo)) {
    weapon->UpdateAmmo(interrupted.LoadedAmmo, interrupted.ReservedAmmo);
  }
}

// ---- moving

void BattlePlayerAIController::UpdateMotionParameters(const BotMotionParameters& parameters) {
  _motionParameters = parameters;
  _botAccelerator.SetSpeed(parameters.BotSpeed, parameters.BotRunSpeed);
}

// The accelerator has to advance before its speed is read. At 5 with a weapon's factor of 0.9 the
// agent gets 4.5; with empty hands the factor is 1.
void BattlePlayerAIController::UpdateSpeed() {
  const WeaponPtr weapon = _botShotController.CurrentWeapon();
  _botAccelerator.Update();
  _botCalculator->NavMeshAgent()->SetSpeed((weapon ? weapon->SpeedValue() : 1) * _botAccelerator.GetSpeed());
}

// Takes the acceleration from the bot's own settings, which may have been degraded. The weapon's
// factor isn't applied until the next UpdateSpeed.
void BattlePlayerAIController::ResetSpeed() {
  _botAccelerator.Reset(_botCalculator->Behaviour().AISettings().RunAcceleration);
  _botCalculator->NavMeshAgent()->SetSpeed(_botAccelerator.GetSpeed());
}

// Others see it look level, wherever it aims.
Vec3 BattlePlayerAIController::GetOrientation() const {
  return {0.5f, _botCalculator->Owner().LocalAngles().y, 0};
}

void BattlePlayerAIController::SendState() {
  SendTransform();
  SetMotionState(MotionStateType::AIR, _botCalculator->IsInAir());
}

// Moves the avatar at each call, unless the configuration leaves that to the network, but limits
// the messages by NetworkDev::TPS; the first goes out at once. The factor is applied to x before
// both, so the avatar and the message get the same look: 0.5 with a factor of 100 gives 50.
void BattlePlayerAIController::SendTransform() {
  Vec3 look = GetOrientation();
  look.x *= static_cast<float>(Configuration::MoveRotationDataSendKoef());
  if (!Configuration::LocalBotTransformViaNet()) {
    _botPlayer->TransformPlayer(GetPosition(), look.y, look.x);
  }
  const std::int64_t now = BattleServerTimeManager::NetworkTime();
  if (_lastSendTime == 0 ||
      BattleServerTimeManager::HasPassed(NetworkDev::TPS, static_cast<int>(_lastSendTime), static_cast<int>(now))) {
    _battleNetMngr.SendMove(GetPosition(), Vexil::Utils::PackRotation(look), static_cast<int>(now),
                            _botPlayer->ActorID());
    _lastSendTime = now;
  }
}

// A state may be set repeatedly: a message goes out if the avatar reports true. It carries the
// whole state byte, not the one flag.
void BattlePlayerAIController::SetMotionState(MotionStateType state, bool value) {
  if (_botPlayer->SetPlayerMotionState(state, value)) {
    _battleNetMngr.SendAnimationState(_botPlayer->MotionState().ToByte(), _botPlayer->ActorID());
  }
}

// ---- what it may do now

bool BattlePlayerAIController::MayUse(AISkillLevel skill) const {
  // Common to boosters, killstreaks and grenades. Skill levels are ordered, so a higher one
  // includes those below. With a killstreak in hand none of the three may start.
  const WeaponPtr weapon = _botShotController.CurrentWeapon();
  return _battleAI.AISettings().Skill >= skill && weapon && !weapon->IsKillStreak();
}

// Refused while a recent attacker is remembered. The shot controller has to agree before
// CurrentBooster is read. ArmorMedkit is judged by health and armor together, so lost armor counts
// for it, while Medkit looks at health alone.
bool BattlePlayerAIController::CanLaunchBooster() const {
  if (!MayUse(AISkillLevel::Booster) || _botCalculator->HasAttackUnit() || !_botShotController.CanLaunchBooster()) {
    return false;
  }
  switch (const BoosterType type = _botPlayer->BoosterController()->CurrentBooster()->Type()) {
    case BoosterType::Medkit:
      return _botPlayer->NormalizedTotalHealth() < BoosterHealthLevelPerc;
    case BoosterType::ArmorMedkit:
      return _botPlayer->NormalizedTotalHealthAndArmor() < BoosterHealthLevelPerc;
    default:
      Log::Error(Format("[BattlePlayerAIController.CanLaunchBooster] Unknown booster type={0}", type));
      return false;
  }
}

bool BattlePlayerAIController::CanLaunchAnyKillstreak() const {
  return MayUse(AISkillLevel::KillStreak) && _botShotController.CanLaunchAnyKillstreak();
}

// The index is narrowed to one byte, so 256 would count as 0; callers must stay within 0 to 255.
bool BattlePlayerAIController::CanLaunchKillstreak(int index) const {
  return MayUse(AISkillLevel::KillStreak) && _botShotController.CanLaunchKilstreak(static_cast<std::uint8_t>(index));
}

void BattlePlayerAIController::LaunchKillstreak(int index) {
  if (CanLaunchKillstreak(index)) {
    _botShotController.LaunchKillstreak(static_cast<std::uint8_t>(index));
  }
}

bool BattlePlayerAIController::IsFreeToThrow() const {
  return MayUse(AISkillLevel::Grenade) && !_botGrenadeController.IsShotControllerBusy();
}

// The target is near, and so is whatever stands under the crosshair.
bool BattlePlayerAIController::HasGrenadeTarget() const {
  return _botCalculator->IsTargetInReach() &&
         engine::Physics::Raycast(_botCalculator->BotCamera()->ViewportRay(0.5f, 0.5f), MinGrenadeObstacleDistance,
                                  _battleMngr.GetLayerMask(_botPlayer));
}

bool BattlePlayerAIController::CanLaunchAnyGrenade() const {
  return IsFreeToThrow() && _botGrenadeController.CanLaunchAnyGrenade() && HasGrenadeTarget();
}

// Stricter than CanLaunchAnyGrenade: it also refuses while the bot reloads, so a yes there doesn't
// promise one for a slot here.
bool BattlePlayerAIController::CanLaunchGrenade(GrenadeSlotNumber slot) const {
  return IsFreeToThrow() && !_botShotController.IsReloading() && _botGrenadeController.CanLaunchGrenade(slot) &&
         HasGrenadeTarget();
}

void BattlePlayerAIController::LaunchGrenade(GrenadeSlotNumber slot) {
  if (CanLaunchGrenade(slot)) {
    _botGrenadeController.LaunchGrenade(slot);
  }
}

// One lost point of health is enough, but lost armor doesn't count. With a blade or empty hands it
// doesn't retreat, whatever its traits.
bool BattlePlayerAIController::CanRetreat() const {
  const WeaponPtr weapon = _botShotController.CurrentWeapon();
  return weapon && !weapon->IsColdWeapon() && _botCalculator->Behaviour().HasTrait(BattlePlayerAIActionType::Retreat) &&
         _botPlayer->Health() < _botPlayer->MaxHealth();
}

bool BattlePlayerAIController::CanBeCamper() const {
  return _botCalculator->Behaviour().HasTrait(BattlePlayerAIActionType::Camper);
}

// Compares the loaded rounds, not the reserve. With a magazine of 30 the limit is 9.9, so 9 rounds
// pass and 10 don't.
bool BattlePlayerAIController::CanPickUpWeapon(WeaponType droppedWeaponType) const {
  constexpr float NEARLY_EMPTY = 0.33f;
  const WeaponPtr weapon = _botShotController.CurrentWeapon();
  return _botShotController.Holds(droppedWeaponType) &&
         static_cast<float>(weapon->LoadedAmmo()) <= NEARLY_EMPTY * static_cast<float>(weapon->MaxLoadedAmmo());
}

}  // namespace BattlePlayerAI
