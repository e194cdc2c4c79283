/*
 * Lets callers show, hide, fire, reload and aim a weapon without knowing which view carries it
 * out; the callbacks are passed in by the caller.
 */
#pragma once

#include <functional>

#include "engine/core/Life.h"

namespace engine {
class Animator;
}
struct AmmoData;

class IItemAnimator {
 public:
  using Callback = std::function<void()>;

  virtual ~IItemAnimator() = default;
  virtual engine::Ref<engine::Animator> Animator() const = 0;
};

class IWeaponAnimator : public IItemAnimator {
 public:
  virtual void OnUpdateAmmo(const AmmoData& ammo) = 0;
  virtual void ShowWeapon(Callback onShow) = 0;
  virtual void HideWeapon(Callback onHide) = 0;
  virtual void Shot() = 0;
  virtual void Reload_OLD(const AmmoData& ammo) = 0;
  virtual void Aim(bool state) = 0;
};
