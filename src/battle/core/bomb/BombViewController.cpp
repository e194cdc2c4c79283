/*
 * Drives the animator of the bomb in the hands and turns the ends of its states into callbacks.
 * Show, Plant and Hide activate the object and store a callback. The handlers that OnEnabled
 * subscribes to "Get", "Plant" and "Away" run it when their state ends.
 */
#include "battle/core/bomb/BombViewController.h"

#include "battle/presentation/animator_events/BaseStateHandler.h"
#include "engine/animation/Animator.h"

REGISTER(BombViewController)

namespace {

void CallOnce(IItemAnimator::Callback& callback) {
  // The slot is emptied before the call, so a second end event finds nothing to run, and a
  // callback that stores a new one in the same slot does not lose it.
  if (const IItemAnimator::Callback taken = std::exchange(callback, nullptr)) {
    taken();
  }
}

}  // namespace

void BombViewController::OnEnabled() {
  if (!_animator) {
    return;
  }
  _animator->SetLayerWeight(0, 1);
  for (const engine::Ref<BaseStateHandler>& state : _animator->Behaviours<BaseStateHandler>()) {
    if (state->StateName() == "Get") {
      state->Subscribe(this, &BombViewController::OnGetState);
    } else if (state->StateName() == "Plant") {
      state->Subscribe(this, &BombViewController::OnPlantState);
    } else if (state->StateName() == "Away") {
      state->Subscribe(this, &BombViewController::OnAwayState);
    }
  }
}

bool BombViewController::CanAnimate() const {
  return _animator && _animator->ActiveAndEnabled();
}

void BombViewController::SetActive(bool active) {
  Owner().SetActive(active);
}

void BombViewController::Show(Callback onShow) {
  SetActive(true);
  _onShow = std::move(onShow);
}

void BombViewController::Plant(Callback onPlant) {
  // Comes before CanAnimate, which needs an active animator.
  SetActive(true);
  _onPlant = std::move(onPlant);
  if (CanAnimate()) {
    _animator->SetBool("Plant", true);
  }
}

void BombViewController::Hide(Callback onHide) {
  SetActive(true);
  _onHide = std::move(onHide);
  if (CanAnimate()) {
    // Only sets a trigger: _onHide waits until "Away" reports its end. Without a usable animator
    // no such report would come, so the other branch makes it directly.
    Abort();
  } else {
    OnAwayState(StateEventType::End);
  }
}

void BombViewController::Abort() {
  if (CanAnimate()) {
    _animator->SetTrigger("Abort");
  }
}

void BombViewController::SetSpeed(float speed) {
  if (CanAnimate()) {
    _animator->SetFloat("Speed", speed);
  }
}

void BombViewController::OnGetState(StateEventType type) {
  if (type == StateEventType::End) {
    CallOnce(_onShow);
  }
}

void BombViewController::OnPlantState(StateEventType type) {
  if (type == StateEventType::End) {
    CallOnce(_onPlant);
  }
}

void BombViewController::OnAwayState(StateEventType type) {
  if (type == StateEventType::End) {
    // First, since the callback may begin the next plant.
    SetActive(false);
    CallOnce(_onHide);
  }
}
