/*
 * Turns the impacts on a unit into something the player hears or sees: a ringing that fades in and
 * out for the local player, pooled effect objects and shaking bones for a character. Both
 * controllers do it by putting an effect object under its impact type in the base's _effects and
 * then calling OnActivateEffect. After that the effect reacts to its own OnActivate and OnDisable.
 * Bones are apart from this: they are collected once in the constructor, and Hit shakes them
 * directly.
 */
#include "battle/presentation/impacts/ImpactControllers.h"

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/presentation/effects/BattleEffectManager.h"
#include "battle/presentation/impacts/BoneShaker.h"
#include "battle/units/combat/BaseCombatUnit.h"
#include "data/OptionsManager.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "foundation/Lookup.h"
#include "foundation/SoundManager.h"
#include "foundation/Utils.h"

using ObjectRef = engine::Ref<engine::Object>;

namespace Battle {

namespace {

// The ringing in the ears. Between two flashes it plays on without a sound.
class FlashbangImpactEffect : public BaseImpactEffect {
 public:
  // The volume starts at 0, so the source cannot be heard before a fade has raised it.
  explicit FlashbangImpactEffect(const ObjectRef& ears)
      : _audioSource(BattleEffectManager::Instance()
                         .WeaponEffectsPool()
                         .GetAttached("ShellschokAudio", ears)
                         ->Get<engine::AudioSource>()) {
    _audioSource->SetVolume(0);
    _audioSource->SetBypassesEffects(true);
  }

  void OnActivate() override {
    BaseImpactEffect::OnActivate();
    // OnDisable lowers the volume but does not stop the source. A later flash may find it still
    // running, and then the clip must not start over.
    if (_audioSource && !_audioSource->IsPlaying()) {
      _audioSource->Play();
    }
    StartFade(0, 1);
  }
  void OnDisable() override {
    BaseImpactEffect::OnDisable();
    StartFade(1, 0);
  }

 private:
  static constexpr float FADE_SECONDS = 1.5f;

  // On the sound service, so that it goes on when the player dies.
  void StartFade(float from, float to) {
    // The running fade goes first: two of them would write different volumes to the same source in
    // each frame.
    SoundManager::Instance().StopRoutine(_fade);
    _fade = SoundManager::Instance().StartRoutine(Fade(_audioSource, from, to));
  }
  // Static, with its own reference to the source: the routine can outlive this effect and so must
  // not touch its members. It ends by itself once the source is gone.
  static engine::Routine Fade(engine::Ref<engine::AudioSource> source, float from, float to) {
    for (float time = 0; source; time += engine::Time::Frame()) {
      // The option is read at each step, so a change of it is heard during the fade. Halfway
      // through a fade from 0 to 1, at 0.75 seconds, the share is 0.5, and with the option at 0.8
      // the volume becomes 0.4.
      source->SetVolume(engine::Lerp(from, to, time / FADE_SECONDS) * OptionsManager::SoundVolumeEffect());
      // Tested after the volume is set, so that the step which reaches the full time still counts.
      if (time >= FADE_SECONDS) {
        break;
      }
      co_await engine::NextFrame();
    }
  }

  engine::Ref<engine::AudioSource> _audioSource;
  engine::RoutineHandle _fade;
};

// An object on the character that shows while the impact lasts.
class ThirdLookImpactEffect : public BaseImpactEffect {
 public:
  explicit ThirdLookImpactEffect(const ObjectRef& effectObject) : _effectObject(effectObject) {}
  // The body serves another player next, who takes his own.
  ~ThirdLookImpactEffect() override {
    // The object goes back only while it is alive and the manager that holds the pool still
    // exists, which need not be so when everything is torn down.
    if (_effectObject && BattleEffectManager::HasInstance()) {
      _effectObject->Get<WeaponsEffectsPool::BasePoolObject>()->ResetAndReturnToPool();
    }
  }

  void OnActivate() override {
    BaseImpactEffect::OnActivate();
    Vexil::Utils::ChangeGameObjectActiveState(_effectObject, true);
  }
  void OnDisable() override {
    BaseImpactEffect::OnDisable();
    Vexil::Utils::ChangeGameObjectActiveState(_effectObject, false);
  }

 private:
  ObjectRef _effectObject;
};

// Shows nothing, and lasts two seconds longer.
class ThirdLookBlindnessImpactEffect : public BaseImpactEffect {
 public:
  float StartValue() const override { return -2; }
};

}  // namespace

void FirstlLookImpactController::OnActivateNewEffect(ImpactType type, std::uint8_t value) {
  if (type == ImpactType::Blindness) {
    // The cast to a reference throws when the owner is not an IBattlePlayer, so a unit of another
    // kind cannot be blinded through this controller.
    _effects[type] = std::make_unique<FlashbangImpactEffect>(dynamic_cast<IBattlePlayer&>(Owner()).Audio()->Owner());
  } else {
    _effects[type] = std::make_unique<BaseImpactEffect>();
  }
  // It gets just the type and the value, so the effect has to be in the map before this call.
  OnActivateEffect(type, value);
}

ThirdlLookImpactController::ThirdlLookImpactController(BaseCombatUnit& owner, const ObjectRef& characterObject,
                                                       float serverResponseCheckoutTime, bool preloadAll)
    : BaseImpactController(owner, serverResponseCheckoutTime), _characterObject(characterObject) {
  for (const engine::Ref<BoneShaker>& shaker : characterObject->GetAllInDescendants<BoneShaker>()) {
    // The first shaker found for a zone stays and later ones are dropped. With both "CATRigRArm1"
    // and "CATRigRArm2" on the model, RIGHT_HAND keeps one of them, and that one alone is enabled,
    // disabled and shaken.
    _impactParts.try_emplace(GetHitZone(shaker->Name()), shaker);
  }
  // Takes the effects from the pool ahead of the first impact; they wait on the character,
  // switched off.
  if (preloadAll) {
    for (const ImpactType type : {ImpactType::Fire, ImpactType::Blood, ImpactType::Poison, ImpactType::Blindness}) {
      TryLoadAndCache(type);
    }
  }
}

// Names have to match exactly: "CATRigLArm2" gives LEFT_HAND, while a bone that is not in the
// table counts as BASE. The keys are views of literals, so they stay valid as long as the static
// map does.
PlayerHitZone ThirdlLookImpactController::GetHitZone(std::string_view boneName) {
  using enum PlayerHitZone;
  static const std::map<std::string_view, PlayerHitZone> zones = {
      {"Bip01 Head", HEAD},       {"CATRigHead", HEAD},        {"Bip01", NUTS},
      {"CATRigPelvis", NUTS},     {"CATRigRArm1", RIGHT_HAND}, {"CATRigRArm2", RIGHT_HAND},
      {"CATRigLArm1", LEFT_HAND}, {"CATRigLArm2", LEFT_HAND},  {"CATRigRLeg1", RIGHT_LEG},
      {"CATRigRLeg2", RIGHT_LEG}, {"CATRigLLeg1", LEFT_LEG},   {"CATRigLLeg2", LEFT_LEG}};
  return ValueOr(zones, boneName, BASE);
}

std::string ThirdlLookImpactController::ImpactTypeToEffectName(ImpactType type) {
  return type == ImpactType::Fire     ? "FlamerImpact"
         : type == ImpactType::Blood  ? "BloodImpact"
         : type == ImpactType::Poison ? "PoisonImpact"
                                      : "";
}

bool ThirdlLookImpactController::TryLoadAndCache(ImpactType type) {
  // Handled before the name is looked up: Blindness has no effect name and would otherwise end as
  // a type without an effect.
  if (type == ImpactType::Blindness) {
    _effects[type] = std::make_unique<ThirdLookBlindnessImpactEffect>();
    return true;
  }
  const std::string name = ImpactTypeToEffectName(type);
  if (name.empty()) {
    return false;
  }
  engine::Object& effect = BattleEffectManager::Instance().WeaponEffectsPool().GetFromPool(name, false)->Owner();
  // Switched off before it joins the character, so that it stays hidden until OnActivate shows it.
  effect.SetActive(false);
  effect.SetParent(_characterObject, false);
  // From here on the effect's destructor is what brings the object back to the pool.
  _effects[type] = std::make_unique<ThirdLookImpactEffect>(effect);
  return true;
}

// A type without an effect is dropped here: nothing is stored and OnActivateEffect is not called.
void ThirdlLookImpactController::OnActivateNewEffect(ImpactType type, std::uint8_t value) {
  if (TryLoadAndCache(type)) {
    OnActivateEffect(type, value);
  }
}

void ThirdlLookImpactController::EnableController() {
  for (const auto& [zone, shaker] : _impactParts) {
    Vexil::Utils::ChangeComponentEnableState(shaker, true);
  }
}
void ThirdlLookImpactController::DisableController() {
  BaseImpactController::DisableController();
  for (const auto& [zone, shaker] : _impactParts) {
    Vexil::Utils::ChangeComponentEnableState(shaker, false);
  }
}

// A hit on a zone without a shaker does nothing. The direction is scaled by the bone's own power:
// (0, 0, 1) with a power of 10 gives the target (0, 0, 10), which must be set before the shake
// starts.
void ThirdlLookImpactController::Hit(PlayerHitZone hitZone, const engine::Vec3& hitDirection) {
  if (const auto part = _impactParts.find(hitZone); part != _impactParts.end()) {
    part->second->SetTargetRotation(hitDirection * part->second->ShakePower());
    part->second->ShakeBone();
  }
}

}  // namespace Battle
