/*
 * Turns a player's movement and look into animator parameters, layer poses and a corrected spine,
 * and passes the body between animator and physics on death and return. SetPlayerRotation stores
 * the look and measures the speed; the physics step bends the upper body towards the look, and
 * OnAfterFrame turns the spine over the animated pose. Kill either plays a clip on a layer of its
 * own or lets a rag-doll fall, which OnFrame freezes after a while. Resurect, Hide and the menu
 * methods return through StandUp.
 */
#include "battle/avatar/animation/ThirdLookPlayerAnimator.h"

#include <algorithm>
#include <cmath>

#include "battle/avatar/animation/AnimationUtilities.h"
#include "battle/avatar/kinematics/InverseKinematics.h"
#include "data/config/Configuration.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "foundation/SoundManager.h"
#include "foundation/TriggerListener.h"

REGISTER(ThirdLookPlayerAnimator)

using engine::Quat;
using engine::Time;
using engine::Vec3;

namespace {

enum Layer { ARMS = 1, CLOCK = 2, BEND = 3, FULL_BODY = 4 };

constexpr float LEVEL_BEND = 0.5f;
constexpr Vec3 HIPS_AT_REST(0, 0.9829022f, -0.01264745f);
// Of a shot's impulse, a bone of the rag-doll gets this part.
constexpr float IMPULSE_DIVISOR = 20;
// Compared with the largest single axis, not with the length: (2000, 2000, 0) is about 2828 long
// but doesn't count as hard.
constexpr float HARD_IMPULSE = 2500;

std::string DeathClip(const Vec3& shotImpulse, const engine::Object& model) {
  const bool hard =
      std::max({std::abs(shotImpulse.x), std::abs(shotImpulse.y), std::abs(shotImpulse.z)}) > HARD_IMPULSE;
  // The side is where the shot pushes him. If the model isn't turned, an impulse of (0, 0, -3000)
  // gives toShooter (0, 0, 1): the shooter is in front, and the clip is death_hard_back. When x
  // and z are equally large, z decides.
  const Vec3 toShooter = -model.DirectionToLocal(shotImpulse.Normalised());
  const char* side = std::abs(toShooter.z) >= std::abs(toShooter.x) ? (toShooter.z > 0 ? "back" : "front")
                                                                    : (toShooter.x > 0 ? "left" : "right");
  return std::string(hard ? "death_hard_" : "death_") + side;
}

}  // namespace

void ThirdLookPlayerAnimator::OnCreated() {
  if (_spineBone) {
    // The spine's rotation with the model's own taken out, so that a look's yaw can be put in its
    // place later. It has to be read before an animation moves the spine.
    _originSpineRotation = Owner().Rotation().Inverse() * _spineBone->Rotation();
  }
  if (!_animator) {
    _animator = Get<engine::Animator>();
  }
  _collidePredictorListeners = GetAllInDescendants<TriggerListener>();
  _speedFilter.Start();
}

void ThirdLookPlayerAnimator::Init(const engine::Ref<engine::Animator>& animator,
                                   const std::optional<MotorSettings>& motorSettings,
                                   const engine::Ref<engine::Collider>& characterCollider) {
  BasePlayerAnimator::Init(animator, motorSettings, characterCollider);
  for (const auto& [type, bone] : _sceleton->Bones()) {
    if (bone.collider && characterCollider) {
      // Without this the limbs of a rag-doll would collide with the player's own character
      // collider.
      bone.collider->IgnoreCollision(characterCollider);
    }
  }
}

const PlayerBone* ThirdLookPlayerAnimator::GetBodyPart(PlayerHitZone hitZone) const {
  return GetBodyPart(PlayerSceleton::HitZoneToBoneType(hitZone));
}

engine::Ref<MenuIdleController> ThirdLookPlayerAnimator::IdleController() const {
  const std::vector<engine::Ref<MenuIdleController>> all = _animator->Behaviours<MenuIdleController>();
  return all.empty() ? nullptr : all.front();
}

// ---- alive

void ThirdLookPlayerAnimator::SetPlayerRotation(float orbitalRotation, float upSideDownRotation) {
  _orbitalLookRotation = orbitalRotation;
  _upSideLookRotation =
      engine::Div(upSideDownRotation, static_cast<float>(Configuration::MoveRotationDataSendKoef()), LEVEL_BEND);
  // Measures by the frames since the last call, so a second call in the same frame finds no time
  // passed and logs an error. IsInMotion below needs the new speed.
  _speedFilter.Update(Owner());
  // Who sets off is heard at once.
  _isFirstStepNext = _isFirstStepNext || !IsInMotion();
  if (IsAnimatorActive()) {
    _animator->SetFloat("Speed", _speedFilter.Speed());
    _animator->SetFloat("WalkRun", _speedFilter.WalkRunBlend());
  }
  Move(_speedFilter.MoveVectorThreasholded(), SpeedFilterSmooth::AnimationDumping);
}

void ThirdLookPlayerAnimator::ProvideMotionState(const PlayerMotionState& state) {
  if (!IsAnimatorActive()) {
    return;
  }
  _animator->SetBool("Crouch", state.Crouch);
  _animator->SetBool("IsGrounded", !state.InAir);
  if (state.InAir) {
    _animator->SetTrigger("Jump");
  }
}

void ThirdLookPlayerAnimator::SetWeapon(const std::string& systemName) {
  _weaponName = systemName;
  _bendHash = engine::Animator::Hash(systemName + ".Bend");
  _idleHash = engine::Animator::Hash(systemName + ".Idle");
  _shotHash = engine::Animator::Hash(systemName + ".Shot");
}

void ThirdLookPlayerAnimator::ApplyGripSettings(const TransformVersion& leftIkTargetTransform,
                                                const Vec3& leftIkElbowPosition, const Vec3& forearmRotation) {
  _leftIK->Target()->SetLocalPosition(leftIkTargetTransform.position);
  _leftIK->Target()->SetLocalRotation(leftIkTargetTransform.rotation);
  _leftIK->Elbow()->SetLocalPosition(leftIkElbowPosition);
  _leftIK->SetForearmOffsetRotation(forearmRotation);
}

void ThirdLookPlayerAnimator::ResetCharacterSpeed() {
  if (IsAnimatorActive()) {
    for (const char* parameter : {"Speed", "WalkRun", "DeltaZ", "DeltaX"}) {
      _animator->SetFloat(parameter, 0);
    }
  }
}

float ThirdLookPlayerAnimator::BendNormalizedAngle() const {
  const engine::StateInfo bend = _animator->Current(BEND);
  // The bend clip serves as a scale from up to down, so its normalized time is the angle; without
  // a clip he counts as looking level.
  return bend.Clips.empty() ? LEVEL_BEND : bend.Time;
}

engine::StateInfo ThirdLookPlayerAnimator::UpLayerCurrentStateInfo() const {
  return _animator->Current(ARMS);
}

bool ThirdLookPlayerAnimator::IsAiming() const {
  const engine::StateInfo arms = UpLayerCurrentStateInfo();
  return arms.NameHash == _idleHash || arms.NameHash == _shotHash || arms.Is("Idle") || arms.Is("Shot");
}

void ThirdLookPlayerAnimator::OnPhysicsStep() {
  if (_weaponName.empty() || !IsAnimatorActive()) {
    return;
  }
  const bool aims = IsAiming();
  // While one counter runs, the other is held at 0, so each change between aiming and not aiming
  // starts gently.
  _aimAttachInterp = aims ? _aimAttachInterp + Time::Frame() : 0;
  _aimDetachInterp = aims ? 0 : _aimDetachInterp + Time::Frame();
  // Each step starts from where the bend is now and goes a growing part of the way. From 0.5, with
  // a look of 0.9 and 0.1 seconds of aiming, it goes to 0.5 + 0.1 * 0.4 = 0.54.
  _animator->Play(_bendHash, BEND,
                  aims ? engine::Lerp(BendNormalizedAngle(), _upSideLookRotation, _aimAttachInterp)
                       : engine::Lerp(BendNormalizedAngle(), LEVEL_BEND, _aimDetachInterp));
}

void ThirdLookPlayerAnimator::OnFrame() {
  if (IsAnimatorActive()) {
    _animator->SetFloat("UpDownRotationDif", _orbitalLookRotation - Owner().Angles().y);
    _animator->SetFloat("normalizedTimeController", _animator->Current(CLOCK).Time);
  }
  if (_isPhysicsEnabled) {
    // With a limit of 5 and a physics step of 0.02, the rag-doll freezes after about 250 frames,
    // whatever the frame rate.
    _physicsTimeActivity += Time::PhysicsStep();
    if (_physicsTimeActivity >= _physicsActiveTime) {
      PhysicsState(false);
      _physicsTimeActivity = 0;
    }
  }
}

void ThirdLookPlayerAnimator::OnAfterFrame() {
  if (_isLockSpine && _spineBone) {
    // The look's yaw stands in for the model's, since he can look elsewhere than his legs point.
    // This has to come after the animator, which would otherwise overwrite the spine.
    const Quat towardsLook = Quat::AboutAxis(Vec3::Up(), _orbitalLookRotation) * _originSpineRotation;
    const Quat animated = Quat::AboutAxis(Vec3::Up(), _lockSpineCorrectionAngle) * _spineBone->Rotation();
    _spineBone->SetRotation(Lerp(towardsLook, animated, _lockSpineAmmount));
  }
}

void ThirdLookPlayerAnimator::FirstStepHandle(const std::string&) {
  // The two handlers pass one flag to and fro, so a foot that is reported twice in a row, as by
  // two blended clips, is heard once.
  if (std::exchange(_isFirstStepNext, false)) {
    SoundManager::Instance().PlayEventFromConfig(_audioSource, BattleSoundEventType::WalkRight);
  }
}

void ThirdLookPlayerAnimator::SecondStepHandle(const std::string&) {
  if (!std::exchange(_isFirstStepNext, true)) {
    SoundManager::Instance().PlayEventFromConfig(_audioSource, BattleSoundEventType::WalkLeft);
  }
}

// ---- death and return

void ThirdLookPlayerAnimator::Kill(const Vec3& shotImpulse, HumanBone bodyPart) {
  _isLockSpine = false;
  if (Configuration::UseAnimationOnDeath()) {
    PlayDeathClip(shotImpulse);
    PredictionState(true);
    return;
  }
  // The animator has to be off first, or it would go on writing the bones that the physics moves.
  // The bodies have to stop being kinematic before the impulse, or it would have no effect.
  AnimatorState(false);
  PredictionState(false);
  PhysicsState(true);
  if (const PlayerBone* bone = GetBodyPart(bodyPart)) {
    bone->attachedRigidbody->AddImpulse(shotImpulse / IMPULSE_DIVISOR);
  }
}

void ThirdLookPlayerAnimator::PlayDeathClip(const Vec3& shotImpulse) {
  if (IsAnimatorActive()) {
    _animator->SetFloat("Speed", 0);
    UseFullBodyLayer(true);
    _animator->Play(DeathClip(shotImpulse, Owner()), FULL_BODY);
    _animator->Step(Time::Frame());
    // Below the clip the legs go on, unseen; they would still be heard.
    _animator->SetFireEvents(false);
  }
}

void ThirdLookPlayerAnimator::UseFullBodyLayer(bool fullBody) {
  for (const Layer layer : {ARMS, CLOCK, BEND}) {
    _animator->SetLayerWeight(layer, fullBody ? 0 : 1);
  }
  _animator->SetLayerWeight(FULL_BODY, fullBody ? 1 : 0);
}

// Takes the body back from the physics and gives it to the animator.
void ThirdLookPlayerAnimator::StandUp() {
  PredictionState(false);
  PhysicsState(false);
  // Time left over from this fall would make the next rag-doll freeze too early.
  _physicsTimeActivity = 0;
  ResetRigPosition();
  AnimatorState(true);
}

void ThirdLookPlayerAnimator::ResetRigPosition() {
  _sceleton->RestorePose();
  if (_spineBone) {
    _spineBone->SetRotation(Owner().Rotation() * _originSpineRotation);
  }
  if (const PlayerBone* hips = GetBodyPart(HumanBone::Hips)) {
    // Replaces the position that RestorePose has just set, so it has to come after it.
    hips->boneTransform->SetLocalPosition(HIPS_AT_REST);
    hips->attachedRigidbody->SetMaxPushOutSpeed(Configuration::MaxDepenetrationVelocity());
  }
}

void ThirdLookPlayerAnimator::Resurect() {
  StandUp();
  _animator->SetFireEvents(true);
  _isLockSpine = true;
  _orbitalLookRotation = Owner().Angles().y;
  _upSideLookRotation = LEVEL_BEND;
  // Otherwise the way from the place of death to here would count as a very fast run.
  _speedFilter.Place(Owner().Position());
  ResetCharacterSpeed();
  ProvideMotionState({});
  if (IsAnimatorActive()) {
    UseFullBodyLayer(false);
    _animator->Step(Time::Frame());
  }
}

void ThirdLookPlayerAnimator::Hide() {
  if (_animator) {
    StandUp();
    _animator->SetFireEvents(false);
  }
  if (IsAnimatorActive()) {
    for (const Layer layer : {ARMS, CLOCK, BEND}) {
      _animator->SetLayerWeight(layer, 0);
    }
    _animator->SetFloat("Speed", 0);
  }
  // Resurect doesn't turn the colliders on again; Show does.
  ColliderState(false);
}

void ThirdLookPlayerAnimator::MenuResurect() {
  StandUp();
  if (IsAnimatorActive()) {
    UseFullBodyLayer(true);
    _animator->Step(Time::Frame());
    _animator->Play("MENU_CHARACTER_IDLE", FULL_BODY);
  }
}

void ThirdLookPlayerAnimator::MenuReset() {
  StandUp();
  _isLockSpine = true;
  if (IsAnimatorActive()) {
    UseFullBodyLayer(false);
    _animator->Play("EmptyState", FULL_BODY);
    _animator->Step(Time::Frame());
  }
}

// ---- switches

void ThirdLookPlayerAnimator::PhysicsState(bool state) {
  _isPhysicsEnabled = state;
  for (const auto& [type, bone] : _sceleton->Bones()) {
    bone.attachedRigidbody->SetIsKinematic(!state);
    bone.attachedRigidbody->WakeUp();
  }
}

void ThirdLookPlayerAnimator::ColliderState(bool state) {
  for (const auto& [type, bone] : _sceleton->Bones()) {
    if (bone.collider) {
      bone.collider->SetEnabled(state);
    }
  }
}

void ThirdLookPlayerAnimator::PredictionState(bool state) {
  for (const engine::Ref<TriggerListener>& listener : _collidePredictorListeners) {
    listener->SetEnabledListener(state);
  }
}
