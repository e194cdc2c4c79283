/*
 * Runs the body of a player whose moves arrive over the network, through repeated lives and reuse
 * by a pool. Init builds the controllers and leaves the body hidden; Spawn then places, arms and
 * shows it, and CustomUpdate drives it from frame to frame. Kill and InstantKill both go through
 * StopActing and differ in what becomes of the body. OnSendToPool hides it and drops what belonged
 * to this player, so that the next one starts without it.
 */
#include "battle/avatar/players/ThirdLookBattlePlayer.h"

#include <cmath>

#include "battle/avatar/animation/ThirdLookPlayerAnimator.h"
#include "battle/avatar/appearance/PlayerAppearance.h"
#include "battle/core/BattleManager.h"
#include "battle/core/IPlayersRelationshipsController.h"
#include "battle/core/movement/NetworkPlayerInterpolator.h"
#include "battle/core/movement/NetworkTransform.h"
#include "battle/hud/infopanels/ThirdLookCombatUnitInfoPanel.h"
#include "battle/presentation/impacts/ImpactControllers.h"
#include "battle/presentation/third_look/ThirdLookWeaponAnimator.h"
#include "battle/presentation/weapon_views/WeaponSettings.h"
#include "battle/units/boosters/BoosterController.h"
#include "battle/units/combat/PlayerBodyParts.h"
#include "battle/units/grenades/ThirdLookGrenadesBattleUnitController.h"
#include "battle/units/killstreaks/ThirdLookBattleKillstreaksController.h"
#include "battle/weapons/aim/VisibilityInfo.h"
#include "battle/weapons/controllers/ThirdLookWeaponController.h"
#include "data/config/Configuration.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "foundation/GameLayers.h"
#include "foundation/PoolWrapper.h"

REGISTER(ThirdLookBattlePlayer)

using engine::Vec3;

// ---- entering a battle

void ThirdLookBattlePlayer::Init(std::uint8_t actorNr, const PlayerData& playerData, MapWeaponController& mapWpnCtrl,
                                 BattleManager& battleMngr, BattleNetworkManager& battleNetMngr,
                                 Battle::IPlayersRelationshipsController& playersRelationshipsCtrl) {
  _battleMngr = &battleMngr;
  _battleNetMngr = &battleNetMngr;
  _mapWpnCtrl = &mapWpnCtrl;
  _relationships = &playersRelationshipsCtrl;
  InitIdentity(actorNr, playerData);
  _ping = 0;

  _grenadesCtrl = std::make_shared<ThirdLookGrenadesBattleUnitController>();
  _killstreakCtrl = std::make_shared<Battle::Killstreaks::ThirdLookBattleKillstreaksController>(
      battleMngr, playersRelationshipsCtrl, battleMngr);
  _weaponCtrl = Get<ThirdLookWeaponController>();
  _appearance = Get<::PlayerAppearance>();
  // Needs _appearance from the line above. Without ActorInfo he gets a default-made kit, which
  // Spawn replaces if its data brings one.
  InitUserKit(playerData.ActorInfo ? playerData.ActorInfo->CurrentKit : KitData());
  InitAnimation();
  _impactController = std::make_shared<Battle::ThirdlLookImpactController>(*this, Owner(), IMPACT_CHECKOUT_TIME, true);
}

void ThirdLookBattlePlayer::InitUserKit(const KitData& kit) {
  InitEquipment(kit);
  _appearance->Init(kit.Wears);
}

void ThirdLookBattlePlayer::InitAnimation() {
  _weaponAnimator = Get<ThirdLookWeaponAnimator>();
  ListenToArms();
  _bodyAnimator = Get<ThirdLookPlayerAnimator>();
  // The body shares the animator of the weapon animator, which must therefore be fetched first.
  _bodyAnimator->Init(_weaponAnimator->Animator(), std::nullopt, _characterCollider);
  // Until he spawns nobody sees him, so nobody may hit him either.
  _bodyAnimator->Hide();
}

void ThirdLookBattlePlayer::ListenToArms() {
  // Assigned, not added, so ListenToArms can run again after each Initialize of the weapon
  // animator without doubling the calls.
  _weaponAnimator->OnWeaponHide = OptionalAction([this] { HideWeapon(); });
  _weaponAnimator->OnWeaponRaiseUp = OptionalAction([this] { ShowWeapon(); });
}

// ---- life

void ThirdLookBattlePlayer::Spawn(const SpawnData& spawnData, int defaultWpnIndex) {
  const NetworkTransform point = ReadSpawnPoint(spawnData);
  if (spawnData.UserKits) {
    InitUserKit(*spawnData.UserKits);
  }
  // Must precede Arm and SetupCollider: it sets the team and clears the dead flag that
  // SetupCollider reads. Without a team in the data he keeps his present one.
  SpawnBody(point.Position, point.Rotation, spawnData.Team.value_or(Team()));
  try {
    Arm();
  } catch (...) {
    // SpawnBody has already brought the body back, so a failure to arm him would leave it standing
    // there. It is hidden again and the same exception goes on to the caller.
    _appearance->Hide();
    _bodyAnimator->Hide();
    throw;
  }
  StartLife(spawnData);
  SetupCollider(_relationships->IsEnemyForLocalPlayer(this));
  // SetupCollider switches the collider's object, while Hide disables the collider itself, so both
  // have to be put right.
  _characterCollider->SetEnabled(true);
  // OnSendToPool stopped the receiving, so a reused body has to start it again.
  _interpolator->StartReceiving();
  _interpolator->Reset();
  TakeUpSpawnWeapon(defaultWpnIndex);
  // Shown only now, when he stands at his spawn point with his weapon taken up.
  _bodyAnimator->Show();
  _boosterCtrl->RestartBoosters();
  _isGetHitBefore = false;
}

void ThirdLookBattlePlayer::TakeUpSpawnWeapon(int defaultWpnIndex) {
  _weaponCtrl->SetCurrentWeaponIndex(SlotToSpawnWith(defaultWpnIndex));
  _weaponAnimator->Initialize(_weaponCtrl);
  ListenToArms();
  RaiseCurrentWeapon();

  // Models that an earlier life left showing.
  const auto models = _weaponCtrl->RightWeaponContainer()->GetAllInDescendants<WeaponSettings>();
  // Starts at 1 to leave the first model showing: of three, the second and third are switched off,
  // and with one or none the loop doesn't run.
  for (std::size_t i = 1; i < models.size(); ++i) {
    models[i]->Owner().SetActive(false);
  }
}

void ThirdLookBattlePlayer::SpawnBody(const Vec3& position, const Vec3& rotation, std::int16_t team) {
  // A turn left from the last life would go on pulling the body towards its old angle after the
  // new one is set.
  StopRoutine(_legsEqualizerRoutine);
  Owner().SetPosition(position);
  Owner().SetLocalAngles(rotation);
  SetTeam(team);
  SetIsDead(false);
  _motionState.ResetState();
  VisibilityInfo().ResetVisibility();
  _appearance->Resurrect(static_cast<BattleTeam>(team));
  _bodyAnimator->Resurect();
}

void ThirdLookBattlePlayer::CustomUpdate() {
  _interpolator->CustomUpdate();
  _boosterCtrl->CustomUpdate();
  if (_impactController) {
    _impactController->UpdateController();
  }
}

void ThirdLookBattlePlayer::StopActing() {
  // Comes before SetupCollider, which switches the collider's object off for the dead.
  SetIsDead(true);
  SetPlayerMotionState(MotionStateType::DEAD, true);
  StopRoutine(_legsEqualizerRoutine);
  _hasBomb = false;
  HideWeapon();
  _weaponCtrl->Kill();
  _boosterCtrl->Kill();
  SetupCollider(_relationships->IsEnemyForLocalPlayer(this));
  _impactController->DisableController();
  _weaponAnimator->ResetStateMachine();
}

void ThirdLookBattlePlayer::Kill(bool endGame, const Vec3& shotImpulse, PlayerHitZone hitZone) {
  StopActing();
  _killstreakCtrl->ProcessOwnerDeath();
  if (_appearance) {
    _appearance->Kill(hitZone, shotImpulse);
  } else {
    engine::Log::Error("Player appearance controller is NULL");
  }
  if (_grenadesCtrl) {
    _grenadesCtrl->OnPlayerHasBeenKilled();
  }
  // The hit zone is turned into a bone, so that the animator knows which part the shot struck.
  _bodyAnimator->Kill(shotImpulse, PlayerSceleton::HitZoneToBoneType(hitZone));
  if (endGame) {
    SetIsDominator(false);
  }
}

void ThirdLookBattlePlayer::InstantKill() {
  // Unlike Kill, this ends with the body hidden, so there is no fall and no shot impulse to pass
  // on.
  _audio->Stop();
  StopActing();
  _killstreakCtrl->ProcessOwnerInstantDeath();
  _appearance->Hide();
  _bodyAnimator->Hide();
}

// Also for a body that never was in a battle: the pool makes some ahead, and the menu borrows one.
void ThirdLookBattlePlayer::Hide() {
  StopRoutine(_legsEqualizerRoutine);
  EndLife();
  if (const auto panel = InfoPanel()) {
    panel->Hide();
  }
  if (_appearance) {
    _appearance->Hide();
  }
  if (_bodyAnimator) {
    _bodyAnimator->Hide();
  }
  if (_weaponAnimator) {
    _weaponAnimator->Hide();
  }
  if (_characterCollider) {
    _characterCollider->SetEnabled(false);
  }
}

// ---- the pool

void ThirdLookBattlePlayer::OnPop() {
  if (_bodyAnimator) {
    _bodyAnimator->Show();
  }
}

void ThirdLookBattlePlayer::OnSendToPool() {
  Hide();
  ReleaseEquipment();
  if (_interpolator) {
    _interpolator->StopReceiving();
  }
  _bombView = nullptr;
  // Listeners and layer belong to the player who leaves; kept, they would carry over to the next
  // user of this body.
  OnPlayerWeaponSwitchTo.Clear();
  SetColliderLayer(DefaultThirdLookColliderLayer);
  Owner().SetActive(false);
}

void ThirdLookBattlePlayer::AddToPool() {
  PoolWrapper::Instance().AddObjectToPool(GroupKey::Characters, Owner());
}

// ---- hits

void ThirdLookBattlePlayer::Hit(const IShotTarget& shotTarget) {
  TakeDamage(shotTarget.HealthDamage, shotTarget.EnergyDamage);
  // Set after the damage, so that whatever TakeDamage sets off can still tell a first hit from
  // later ones.
  _isGetHitBefore = true;
}

float ThirdLookBattlePlayer::NormalizedTotalHealth() const {
  return engine::Div(static_cast<float>(*Health()), static_cast<float>(*MaxHealth()));
}

float ThirdLookBattlePlayer::NormalizedTotalHealthAndArmor() const {
  // Sums first, then divides: 60 of 100 health with 0 of 50 armour gives 60 / 150 = 0.4, not the
  // mean of the two shares, 0.3.
  return engine::Div(static_cast<float>(*Health() + *Armor()), static_cast<float>(*MaxHealth() + *MaxArmor()));
}

void ThirdLookBattlePlayer::SetupCollider(bool isEnemyForLocalPlayer) {
  // With both switches off the collider stays as it is.
  if (!_characterCollider || (!Configuration::EnableEnemyCollider() && !Configuration::EnableTeammateCollider())) {
    return;
  }
  // With both switches on, that of the enemies decides.
  const bool isInTheWay = isEnemyForLocalPlayer == Configuration::EnableEnemyCollider();
  _characterCollider->Owner().SetLayer(GameLayers::IGNORE_RAYCAST);
  _characterCollider->Owner().SetActive(isInTheWay && !IsDead());
}

void ThirdLookBattlePlayer::SetColliderLayer(int layerID) {
  _layerID = layerID;
  for (const auto& part : GetAllInDescendants<WeaponCalculation::ThirdLookPlayerBodyPart>(true)) {
    part->Owner().SetLayer(layerID);
  }
}

// ---- motion

bool ThirdLookBattlePlayer::SetPlayerMotionState(MotionStateType state, bool value, bool forceSet) {
  const bool changed = _motionState.SetState(state, value);
  // forceSet sends the whole state to the animator even without a change, but the result still
  // tells only whether the flag changed.
  if ((changed || forceSet) && _bodyAnimator) {
    _bodyAnimator->ProvideMotionState(_motionState);
  }
  return changed;
}

void ThirdLookBattlePlayer::SetPlayerMotionStates(std::uint8_t stateByte, bool forceSet) {
  // Only the flags that ToByte packs are read; others, such as AIM, keep their values. Byte 5 sets
  // AIR and CROUCH and clears WALK.
  for (const MotionStateType state : {MotionStateType::AIR, MotionStateType::CROUCH, MotionStateType::WALK}) {
    SetPlayerMotionState(state, PlayerMotionState::ReadState(state, stateByte), forceSet);
  }
}

void ThirdLookBattlePlayer::TransformPlayer(const Vec3& position) {
  Owner().SetPosition(position);
}

void ThirdLookBattlePlayer::TransformPlayer(const Vec3& position, float orbitalRotationAngle,
                                            float upsideDownRotationAngle) {
  // Degrees between look and legs from which the legs follow.
  constexpr float WHILE_STANDING = 20;
  constexpr float WHILE_MOVING = 0.02f;

  // The last moves of his life arrive after his death, and would drag the rag-doll along.
  if (_bodyAnimator->IsPhysicsEnabled()) {
    return;
  }
  TransformPlayer(position);
  // The look turns at once, whereas the legs, which follow the object's own angle, may lag behind.
  _bodyAnimator->SetPlayerRotation(orbitalRotationAngle, upsideDownRotationAngle);
  if (!_legsSmooth) {
    Owner().SetAngles({0, orbitalRotationAngle, 0});
    return;
  }
  const float difference = std::abs(Owner().Angles().y - orbitalRotationAngle);
  // Standing, a look 15 degrees off leaves the legs alone and one 25 degrees off turns them; in
  // motion almost any difference does. Each new turn replaces the running one and starts from the
  // angle reached so far.
  if (difference > (_bodyAnimator->IsInMotion() ? WHILE_MOVING : WHILE_STANDING)) {
    StopRoutine(_legsEqualizerRoutine);
    _legsEqualizerRoutine = StartRoutine(TurnLegs(orbitalRotationAngle));
  }
}

engine::Routine ThirdLookBattlePlayer::TurnLegs(float targetYaw) {
  // A rate of progress, not of full circles: the factor goes from 0 to 1 in about 1/7 of a second,
  // however large the angle.
  constexpr float TURNS_PER_SECOND = 7;
  constexpr float CLOSE_ENOUGH = 0.2f;

  // Each call takes a step at once: the next frame may start it anew before it goes on.
  const float origin = Owner().Angles().y;
  float factor = 0;
  while (factor < 1 && std::abs(engine::AngleDifference(Owner().Angles().y, targetYaw)) > CLOSE_ENOUGH) {
    factor += engine::Time::Frame() * TURNS_PER_SECOND;
    // Blends from the fixed origin, not from the current angle, so the steps are even: from 0
    // towards 70 degrees, a frame of 0.02 s gives factor 0.14 and 9.8 degrees, the next 0.28 and
    // 19.6.
    Owner().SetAngles({0, engine::LerpAngle(origin, targetYaw, factor), 0});
    co_await engine::NextFrame();
  }
}
