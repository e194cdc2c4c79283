/*
 * Keeps the animator's EmptyReiciver flag in step with the action: a shot raises it and the start
 * of the bolt lowers it. Automatic rifles don't raise it.
 */
#include "battle/presentation/first_look/SniperRifleViewController.h"

#include "engine/animation/Animator.h"

REGISTER(SniperRifleViewController)

void SniperRifleViewController::InitEvents(const std::string& stateName, BaseStateHandler& handler) {
  WeaponViewController::InitEvents(stateName, handler);
  // Part of the name is enough, so HipShot and AimShot would both match.
  if (stateName.find("Shot") != std::string::npos) {
    handler.Subscribe(this, &SniperRifleViewController::OnShotAnimationEvents);
  }
}

void SniperRifleViewController::Shot() {
  WeaponViewController::Shot();
  EmptyReceiver();
}
void SniperRifleViewController::OnShotAnimationEvents(StateEventType type) {
  // A shot that fades into the bolt ends when that has begun already.
  if (type == StateEventType::End && !_animator->Current(0).Is("Bolt") && !_animator->Next(0).Is("Bolt")) {
    // Raised once more for shots that end without a bolt; after a bolt has begun, this would undo
    // its clearing.
    EmptyReceiver();
  }
}
void SniperRifleViewController::EmptyReceiver() {
  if (!_isAutomatic) {
    _animator->SetBool("EmptyReiciver", true);
  }
}

void SniperRifleViewController::OnBoltStateEvents(StateEventType type) {
  if (type == StateEventType::Start) {
    // Lowered before the base class raises OnBolt, so its subscribers find the flag already down.
    _animator->SetBool("EmptyReiciver", false);
  }
  WeaponViewController::OnBoltStateEvents(type);
}
