/*
 * Runs the grenades whose first blow leaves a lasting effect. The base class hides the model at
 * that blow, starts the effect through the virtual LaunchEffect and holds it by a weak reference,
 * so that the end of the unit can stop whatever still plays. The kinds supply the effect, the view
 * class and the targets. Fire and poison also wrap the base's ending with their sounds, and there
 * the order of the calls matters.
 */
#include "battle/units/grenades/LingeringGrenades.h"

#include "battle/presentation/effects/BattleEffectManager.h"
#include "battle/presentation/unit_effects/FireGrenadeExplosionEffectView.h"
#include "battle/presentation/unit_effects/SmokeParticleEffect.h"
#include "battle/presentation/unit_effects/WhizzbangManager.h"
#include "battle/units/grenades/GrenadeBattleUnitViews.h"
#include "engine/text/Format.h"

namespace {

WhizzbangManager& Effects() {
  return BattleEffectManager::Instance().WhizzbangManager();
}

}  // namespace

void LingeringGrenadeBattleUnit::OnPrepared() {
  if (IsTimeToBlow()) {
    // The blow point isn't known here, so the end of the flight stands in for it. This also uses
    // up the first blow, and the next one from the server starts no second effect.
    ShowBlow(_moveTrajectory.back().Position);
  }
}

void LingeringGrenadeBattleUnit::ShowBlow(const engine::Vec3& blowPos) {
  // The flag falls before the launch, so a launch that yields no effect is not tried again at
  // later blows.
  if (std::exchange(_isFirstBlow, false)) {
    // Hidden, the model moves no more: all later blows are where the effect is.
    View()->Owner().SetActive(false);
    View()->MovePosition(blowPos);
    SetEffect(LaunchEffect(blowPos));
  }
}

void LingeringGrenadeBattleUnit::SetEffect(const Effect& effect) {
  if (effect) {
    _effect = effect->Playing();
  }
}

void LingeringGrenadeBattleUnit::DestroyUnit(DestroyReason reason) {
  GrenadeBattleUnit::DestroyUnit(reason);
  // The lock gives none if no effect was started or it is already gone; then there is nothing to
  // stop.
  if (const auto effect = _effect.lock()) {
    effect->StopParticlesSmoothly();
  }
}

void LingeringGrenadeBattleUnit::RemoveUnit() {
  GrenadeBattleUnit::RemoveUnit();
  if (const auto effect = _effect.lock()) {
    effect->StopParticlesForcely();
  }
}

std::string LingeringGrenadeBattleUnit::ToText() const {
  return Format("{0}, isFirstBlow={1}", GrenadeBattleUnit::ToText(), _isFirstBlow);
}

// ---- fire

const engine::ClassInfo& FireGrenadeBattleUnit::ViewClass() const {
  return FireGrenadeBattleUnitView::StaticClass();
}

LingeringGrenadeBattleUnit::Effect FireGrenadeBattleUnit::LaunchEffect(const engine::Vec3& position) const {
  const engine::Ref<FireGrenadeExplosionEffectView> fire = Effects().LaunchFireGrenadeExplosion(position, _blowNormal);
  if (fire) {
    fire->PlayActionAudio();
  }
  return fire;
}

std::vector<BattleUnitShotTarget> FireGrenadeBattleUnit::CalculateTargets(const engine::Vec3& blowPoint) const {
  return TargetsAround(blowPoint).AddPlayers(BlowTargets::Edge::Out).AddUnitsThatBurn().List();
}

void FireGrenadeBattleUnit::DestroyUnit(DestroyReason reason) {
  const bool isSuppressed = reason == DestroyReason::SuppressedByOtherUnit;
  // The reference is expired before the first blow, but also once the effect object is gone. The
  // new effect has to be set before the base call below, which is what makes it die out.
  if (_effect.expired() && isSuppressed) {
    // Put out before it burned, it still hisses.
    SetEffect(Effects().LaunchFireGrenadeExplosion(CurrentPosition(), _blowNormal));
  }
  LingeringGrenadeBattleUnit::DestroyUnit(reason);
  // Locked only now, so that it also finds an effect started just above. A grenade that ends unlit
  // for another reason finds none and stays silent.
  const auto fire = std::dynamic_pointer_cast<FireGrenadeExplosionEffectView>(_effect.lock());
  if (fire && isSuppressed) {
    fire->PlaySuppressingAudio();
  } else if (fire) {
    fire->PlayFinishingAudio();
  }
}

std::shared_ptr<BattleUnitBase> FireGrenadeBattleUnit::TurnIntoControllable(
    const BattleUnitsCreationData& creationData) {
  // The controllable form is copied from this unit, so it takes over _effect and _isFirstBlow: a
  // fire that already burns is not lit a second time.
  return ControllableFormOf(*this, creationData);
}

// ---- smoke

const engine::ClassInfo& SmokeGrenadeBattleUnit::ViewClass() const {
  return SmokeGrenadeBattleUnitView::StaticClass();
}

LingeringGrenadeBattleUnit::Effect SmokeGrenadeBattleUnit::LaunchEffect(const engine::Vec3& position) const {
  return Effects().LaunchSmokeExplosion(position, _blowNormal);
}

std::vector<BattleUnitShotTarget> SmokeGrenadeBattleUnit::CalculateTargets(const engine::Vec3& blowPoint) const {
  // Adds no players: a smoke blow only reaches fire grenades.
  return TargetsAround(blowPoint).AddFireGrenades().List();
}

std::shared_ptr<BattleUnitBase> SmokeGrenadeBattleUnit::TurnIntoControllable(
    const BattleUnitsCreationData& creationData) {
  return ControllableFormOf(*this, creationData);
}

// ---- poison

const engine::ClassInfo& ToxicGrenadeBattleUnit::ViewClass() const {
  return ToxicGrenadeBattleUnitView::StaticClass();
}

LingeringGrenadeBattleUnit::Effect ToxicGrenadeBattleUnit::LaunchEffect(const engine::Vec3& position) const {
  const engine::Ref<ToxicSmokeParticleEffect> cloud = Effects().LaunchToxicSmokeExplosion(position, _blowNormal);
  if (cloud) {
    cloud->PlayActionAudioSource();
  }
  return cloud;
}

std::vector<BattleUnitShotTarget> ToxicGrenadeBattleUnit::CalculateTargets(const engine::Vec3& blowPoint) const {
  // Reaches players as a fire does and fire grenades as smoke does, but not the other units that
  // burn.
  return TargetsAround(blowPoint).AddPlayers(BlowTargets::Edge::Out).AddFireGrenades().List();
}

void ToxicGrenadeBattleUnit::StopHissing() const {
  if (const auto cloud = std::dynamic_pointer_cast<ToxicSmokeParticleEffect>(_effect.lock())) {
    cloud->StopActionAudioSource();
  }
}

void ToxicGrenadeBattleUnit::DestroyUnit(DestroyReason reason) {
  // The sound is stopped through the effect, so this comes before the base call begins to end that
  // effect.
  StopHissing();
  LingeringGrenadeBattleUnit::DestroyUnit(reason);
}

void ToxicGrenadeBattleUnit::RemoveUnit() {
  StopHissing();
  LingeringGrenadeBattleUnit::RemoveUnit();
}

std::shared_ptr<BattleUnitBase> ToxicGrenadeBattleUnit::TurnIntoControllable(
    const BattleUnitsCreationData& creationData) {
  return ControllableFormOf(*this, creationData);
}
