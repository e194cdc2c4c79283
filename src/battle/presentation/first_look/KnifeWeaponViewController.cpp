/*
 * Strikes by playing animator states directly rather than through the Shot trigger. QuickShot
 * stores a callback, which the end of the QuickHit state runs once after hiding the model.
 */
#include "battle/presentation/first_look/KnifeWeaponViewController.h"

#include "battle/presentation/animator_events/StatePlayback.h"
#include "data/config/Configuration.h"
#include "engine/core/Random.h"

REGISTER(KnifeWeaponViewController)

void KnifeWeaponViewController::Shot() {
  _animator->SetFloat("ShotSpeed", Configuration::KnifeSpeed());
  // The upper bound is left out, so this plays Hit1 or Hit2.
  _animator->Play("Hit" + std::to_string(engine::Random::Range(1, 3)), 0);
}

void KnifeWeaponViewController::QuickShot(Callback onComplete) {
  _onQuick = std::move(onComplete);
  _animator->Play("QuickHit" + std::to_string(engine::Random::Range(1, 3)), 0);
}

void KnifeWeaponViewController::InitEvents(const std::string& stateName, BaseStateHandler& handler) {
  WeaponViewController::InitEvents(stateName, handler);
  if (stateName == "QuickHit") {
    handler.Subscribe(this, &KnifeWeaponViewController::OnQuickShot);
  }
}

void KnifeWeaponViewController::OnQuickShot(StateEventType type) {
  if (type == StateEventType::End && _onQuick) {
    // Hidden first: the callback may take this very knife out again.
    OnWeaponAwayEvents(type);
    // The field is emptied before the callback runs, so a quick strike started inside it can store
    // its own.
    RunCallback(std::exchange(_onQuick, nullptr));
  }
}

void KnifeWeaponViewController::OnSendToPool() {
  WeaponViewController::OnSendToPool();
  // A strike cut off by pooling must not report to its last user.
  _onQuick = nullptr;
}
