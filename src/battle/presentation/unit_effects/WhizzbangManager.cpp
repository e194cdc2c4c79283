/*
 * Takes effects and projectile models by name from the pool of weapon effects, and gives them back
 * when they are done. The public launches choose a name, a direction and a cap, and all end in
 * Launch, whose completion callback passes the object to GiveBack. Grenade and rocket models have
 * no such callback: whoever got one must hand it to the matching Return method. The caps limit
 * idle copies, not those in play.
 */
#include "battle/presentation/unit_effects/WhizzbangManager.h"

#include "battle/presentation/unit_effects/FireGrenadeExplosionEffectView.h"
#include "battle/presentation/unit_effects/SmokeParticleEffect.h"
#include "battle/units/grenades/GrenadeBattleUnitViews.h"
#include "battle/units/kinds/RocketBattleUnit.h"
#include "engine/core/Log.h"
#include "foundation/ExceptionAnalytic.h"
#include "foundation/PoolWrapper.h"

using ObjectRef = engine::Ref<engine::Object>;
using EffectRef = engine::Ref<BaseBattleUnitParticleEffect>;

namespace {

// Ends the pool names of grenades and rockets: for "M18" the model is "M18_BATTLEUNIT" and its
// explosion "ExploM18_BATTLEUNIT".
const std::string UNIT = "_BATTLEUNIT";
// Must stay below UNIT: globals of one file are initialised from top to bottom, and this one reads
// it.
const std::string ROCKET = "rocket" + UNIT;

ObjectRef Take(const std::string& name) {
  return PoolWrapper::Instance().GetObjectInstance(GroupKey::WeaponEffects, name);
}

// Needs no manager: effects outlive their battle.
void GiveBack(const ObjectRef& object, const std::string& name, int cap) {
  if (!object) {
    return;
  }
  // With a cap of 4, an object that finds 3 idle copies joins them, and one that finds 4 is
  // destroyed. HasInstance comes first, so that Instance is not called once the pool is gone.
  if (PoolWrapper::HasInstance() && PoolWrapper::Instance().CountInPool(GroupKey::WeaponEffects, name) < cap) {
    object->SetActive(false);
    PoolWrapper::Instance().AddObjectToPool(GroupKey::WeaponEffects, object);
  } else {
    engine::DestroyNow(object);
  }
}

}  // namespace

// The shared path of all launches. It returns an empty reference if the name yields no object, or
// one without an effect component; operation serves only the log text.
EffectRef WhizzbangManager::Launch(std::string_view operation, const std::string& name, const Vec3& position,
                                   const Normal& direction, int cap) {
  const ObjectRef object = Take(name);
  const EffectRef effect = object ? object->Get<BaseBattleUnitParticleEffect>() : nullptr;
  if (!effect) {
    engine::Log::Error(Format("[WhizzbangManager.{0}] Can't find effect with name {1}", operation, name));
    return {};
  }
  object->SetPosition(position);
  // Without a direction, or with a zero one, which points nowhere, the object keeps the rotation
  // it came with.
  if (direction && *direction != Vec3::Zero()) {
    object->SetRotation(engine::Quat::LookAlong(*direction));
  }
  // The manager holds the game mode weakly, so this passes null once the mode is gone.
  effect->Init(_gameMode.lock());
  object->SetActive(true);
  // Copies name and cap and leaves out this, because the callback may run after the manager has
  // been destroyed.
  effect->Play([name, cap](BaseBattleUnitParticleEffect& over) { GiveBack(over.Owner(), name, cap); });
  return effect;
}

EffectRef WhizzbangManager::LaunchRadioCarHide(const Vec3& position) {
  return Launch("LaunchRadioCarHide", "RadioCarHideEffect", position, {}, _sizes.RadioCarHide);
}
EffectRef WhizzbangManager::LaunchRadioCarExplosion(const Vec3& position) {
  return Launch("LaunchRadioCarExplosion", "RadioCarBlow", position, {}, _sizes.RadioCarBlow);
}
EffectRef WhizzbangManager::LaunchTurretHide(const Vec3& position) {
  return Launch("LaunchTurretHide", "TurretHideEffect", position, {}, _sizes.TurretHide);
}
EffectRef WhizzbangManager::LaunchTurretExplosion(const Vec3& position) {
  return Launch("LaunchTurretExplosion", "TurretBlow", position, {}, _sizes.TurretBlow);
}
EffectRef WhizzbangManager::LaunchRocketExplosion(const Vec3& position, const Vec3& normal) {
  // The normal is reversed, unlike for grenades: on a floor with normal (0, 1, 0) the effect looks
  // along (0, -1, 0), into the surface.
  return Launch("LaunchRocketExplosion", "RocketExplo" + UNIT, position, -normal, _sizes.RocketExplo);
}
EffectRef WhizzbangManager::LaunchGrenadeExplosion(const Vec3& position, const Normal& normal,
                                                   const std::string& grndSystemName) {
  // The cap holds for each grenade name by itself, as each has its own name in the pool.
  return Launch("LaunchGrenadeExplosion", "Explo" + grndSystemName + UNIT, position, normal,
                _sizes.GrenadesExploForEach);
}
EffectRef WhizzbangManager::LaunchFlashbangExplosion(const Vec3& position, const Normal& normal) {
  return LaunchGrenadeExplosion(position, normal, "M84");
}
engine::Ref<SmokeParticleEffect> WhizzbangManager::LaunchSmokeExplosion(const Vec3& position, const Normal& normal) {
  return LaunchGrenadeExplosion(position, normal, "M18").As<SmokeParticleEffect>();
}
engine::Ref<ToxicSmokeParticleEffect> WhizzbangManager::LaunchToxicSmokeExplosion(const Vec3& position,
                                                                                  const Normal& normal) {
  return LaunchGrenadeExplosion(position, normal, "M18Toxic").As<ToxicSmokeParticleEffect>();
}
engine::Ref<FireGrenadeExplosionEffectView> WhizzbangManager::LaunchFireGrenadeExplosion(const Vec3& position,
                                                                                         const Normal&) {
  // With no direction given, Launch skips its rotation step, so a slope cannot tilt the flames.
  return LaunchGrenadeExplosion(position, {}, "M14").As<FireGrenadeExplosionEffectView>();
}

engine::Ref<GrenadeBattleUnitViewBase> WhizzbangManager::GetGrenadeBattleUnit(const std::string& grenadeSystemName) {
  if (grenadeSystemName.empty()) {
    engine::Log::Error("[WhizzbangManager.GetGrenadeBattleUnit] grenadeSystemName is null!");
  }
  const ObjectRef model = Take(grenadeSystemName + UNIT);
  if (!model) {
    ExceptionAnalytic::Instance().AddException(
        "[WhizzbangManager.GetGrenadeBattleUnit] Can't find grenade prefab with name {0}", grenadeSystemName + UNIT);
    return {};
  }
  // Unlike Launch, this neither places nor activates the model; that is left to the caller.
  return model->Get<GrenadeBattleUnitViewBase>();
}
// Needs the same grenadeSystemName the model was got with, since the idle copies are counted under
// that name.
void WhizzbangManager::ReturnGrenadeBattleUnit(const ObjectRef& model, const std::string& grenadeSystemName) {
  GiveBack(model, grenadeSystemName + UNIT, _sizes.GrenadesForEach);
}

engine::Ref<RocketBattleUnitView> WhizzbangManager::GetRocketBattleUnit() {
  const ObjectRef model = Take(ROCKET);
  // A missing rocket gives an empty reference, with no log entry made here.
  return model ? model->Get<RocketBattleUnitView>() : nullptr;
}
void WhizzbangManager::ReturnRocketBattleUnit(const ObjectRef& model) {
  GiveBack(model, ROCKET, _sizes.RocketTracer);
}
