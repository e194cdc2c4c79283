#pragma once

#include "battle/avatar/animation/BasePlayerAnimator.h"
#include "battle/avatar/animation/PlayerSceleton.h"
#include "battle/avatar/animation/SpeedFilterSmooth.h"
#include "battle/avatar/players/PlayerMotionState.h"
#include "foundation/TransformVersion.h"

namespace engine {
class AudioSource;
}
class InverseKinematics;
class MenuIdleController;
class TriggerListener;

// Animates a player as others see him: his legs follow his real movement, his upper body his look, and he dies by a
// clip or as a rag-doll.
class ThirdLookPlayerAnimator : public BasePlayerAnimator {
 public:
  void Init(const engine::Ref<engine::Animator>& animator, const std::optional<MotorSettings>& motorSettings,
            const engine::Ref<engine::Collider>& characterCollider) override;

  // ---- alive
  // After each move of the model. The yaw is in degrees, the pitch as it travels over the network.
  void SetPlayerRotation(float orbitalRotation, float upSideDownRotation);
  void ProvideMotionState(const PlayerMotionState& state);
  // By the name of its model.
  void SetWeapon(const std::string& systemName);
  void ApplyGripSettings(const TransformVersion& leftIkTargetTransform, const engine::Vec3& leftIkElbowPosition,
                         const engine::Vec3& forearmRotation);
  void ResetCharacterSpeed();
  bool IsInMotion() const { return _speedFilter.Speed() > 0.05f; }
  // 0 = he looks straight up, 1 = straight down.
  float BendNormalizedAngle() const;
  engine::StateInfo UpLayerCurrentStateInfo() const;
  // Called by the clips of the legs.
  void FirstStepHandle(const std::string& walkType);
  void SecondStepHandle(const std::string& walkType);

  // ---- death and return
  void Kill(const engine::Vec3& shotImpulse, HumanBone bodyPart);
  void Resurect();
  // Hidden, nothing can hit him.
  void Hide();
  void Show() { ColliderState(true); }
  void MenuResurect();
  void MenuReset();
  void Rebind() { _animator->Rebind(); }

  // ---- switches
  void PhysicsState(bool state);
  void ColliderState(bool state);
  void AnimatorState(bool state) { _animator->SetEnabled(state); }
  // Whether a body that falls by a clip notices what it falls against.
  void PredictionState(bool state);
  bool IsPhysicsEnabled() const { return _isPhysicsEnabled; }
  bool IsLockSpine() const { return _isLockSpine; }
  void SetIsLockSpine(bool locked) { _isLockSpine = locked; }

  // Null when he has no such bone.
  const PlayerBone* GetBodyPart(HumanBone boneType) const { return (*_sceleton)[boneType]; }
  const PlayerBone* GetBodyPart(PlayerHitZone hitZone) const;
  const engine::Ref<InverseKinematics>& LeftIK() const { return _leftIK; }
  const engine::Ref<engine::AudioSource>& AudioSource() const { return _audioSource; }
  // The first of the behaviours that let him idle in the menu.
  engine::Ref<MenuIdleController> IdleController() const;

 protected:
  void OnCreated() override;
  void OnPhysicsStep() override;
  void OnFrame() override;
  void OnAfterFrame() override;

 private:
  bool IsAiming() const;
  void PlayDeathClip(const engine::Vec3& shotImpulse);
  // The whole body plays one clip, or legs, arms and bend each their own.
  void UseFullBodyLayer(bool fullBody);
  void StandUp();
  void ResetRigPosition();

  engine::Ref<PlayerSceleton> _sceleton;
  engine::Ref<engine::Object> _spineBone;
  engine::Ref<InverseKinematics> _leftIK;
  engine::Ref<engine::AudioSource> _audioSource;
  bool _isLockSpine = false;
  // 0 = the spine is turned wholly to the look, 1 = it stays as animated.
  float _lockSpineAmmount = 0;
  float _lockSpineCorrectionAngle = 0;
  // A rag-doll freezes after so many seconds' worth of physics steps, one counted for each frame.
  float _physicsActiveTime = 5;

  SpeedFilterSmooth _speedFilter;
  std::vector<engine::Ref<TriggerListener>> _collidePredictorListeners;
  engine::Quat _originSpineRotation;  // against the model
  float _orbitalLookRotation = 0;
  float _upSideLookRotation = 0.5f;
  std::string _weaponName;
  int _bendHash = 0;
  int _idleHash = 0;
  int _shotHash = 0;
  // Seconds since the bend began to follow the look, and since it began to return.
  float _aimAttachInterp = 0;
  float _aimDetachInterp = 0;
  bool _isPhysicsEnabled = false;
  float _physicsTimeActivity = 0;
  bool _isFirstStepNext = true;

  COMPONENT(ThirdLookPlayerAnimator, BasePlayerAnimator)
  FIELDS(FIELD_AS(_sceleton, "playerSceletonHierarchy"), _spineBone, FIELD_AS(_leftIK, "leftIK"), _audioSource,
         FIELD_AS(_lockSpineAmmount, "LockSpineAmmount"),
         FIELD_AS(_lockSpineCorrectionAngle, "LockSpineCorrectionAngle"),
         FIELD_AS(_physicsActiveTime, "PhysicsActiveTime"))
  METHODS(FirstStepHandle, SecondStepHandle)
};
