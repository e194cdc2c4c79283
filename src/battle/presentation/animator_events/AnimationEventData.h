#pragma once

#include <string>
#include <vector>

#include "engine/assets/Asset.h"

// The numbers by which an event of a clip tells the state that it belongs to.
enum class FirstLookWeaponAnimatorStates {
  Move,
  Idle,
  HipShot,
  AimIdle,
  AimShot,
  Reload,
  Bolt,
  Get,
  Away,
  AimUp,
  AimDown,
  Inspection,
  Throw,
  RunToIdle,
  IdleToRun,
  Hit1 = 25,
  Hit2,
  QuickHit1,
  QuickHit2
};
enum class ThirdLookWeaponAnimatorStates {
  Idle = 31,
  Shot,
  Reload,
  Bend,
  Get,
  Away,
  Bolt,
  Throw,
  Hit1 = 49,
  Hit2,
  QuickHit1,
  QuickHit2
};

NAMED_ENUM(WeaponEffectType, SoundEffect, MuzzleEffect, BulletEffect)
NAMED_ENUM(AnimationBindType, FirtsLook = 75, ThirdLook)

// A sound, or an object of the weapon effects pool.
struct AnimationEffectData {
  WeaponEffectType EffectType = WeaponEffectType::MuzzleEffect;
  std::string EffectName;
  FIELDS(EffectType, EffectName)
};

// What an event of a weapon's clip carries.
class BaseEventData : public engine::DataAsset {
 public:
  int AnimationType = 0;
  ::AnimationBindType AnimationBindType = ::AnimationBindType::FirtsLook;
  std::string EventIdentName;  // for authors

  bool BelongsTo(FirstLookWeaponAnimatorStates state) const { return AnimationType == static_cast<int>(state); }
  bool BelongsTo(ThirdLookWeaponAnimatorStates state) const { return AnimationType == static_cast<int>(state); }

  COMPONENT(BaseEventData, engine::DataAsset)
  FIELDS(AnimationType, AnimationBindType, EventIdentName)
};

// For "AnimationFrameEventHandler".
class AnimationEventData : public BaseEventData {
 public:
  std::vector<AnimationEffectData> effects;

  COMPONENT(AnimationEventData, BaseEventData)
  FIELDS(effects)
};

// For "SwitcherAnimationEventHandler". No clip of the game has it.
class SwitcherEventData : public BaseEventData {
 public:
  bool state = false;

  COMPONENT(SwitcherEventData, BaseEventData)
  FIELDS(state)
};

// A value for a parameter of an animator.
struct AnimationEventCustomParameter {
  NAMED_ENUM_IN_CLASS(Kind, Float, Int, Bool, Trigger)
  Kind type = Kind::Float;
  int intValue = 0;
  bool boolValue = false;
  float floatValue = 0;
  FIELDS(type, intValue, boolValue, floatValue)
};

// No clip of the game has it.
class GlobalEventData : public BaseEventData {
 public:
  AnimationEventCustomParameter parameter;

  COMPONENT(GlobalEventData, BaseEventData)
  FIELDS(parameter)
};

// The text that the event "GlobalEvent" carries: "true" or "false". Throws FormatError for any other.
bool ParseGlobalEvent(const std::string& text);
