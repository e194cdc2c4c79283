#pragma once

#include <string>
#include <vector>

#include "data/OptionsManager.h"
#include "engine/animation/Animator.h"

struct SwitchableEffect {
  engine::Ref<engine::Object> EffectObject;
  FIELDS(EffectObject)
};

// Shows the decorations of a map only at a high quality, and while the player wants them. No map of the game has it.
class AdditionalEffectManager : public engine::Component {
 public:
  void SwitchAll(bool state);
  void SyncByOptionSettings();

 protected:
  void OnStarted() override;

 private:
  void OnOptionChanged(OptionsManager::OptionFieldType field, const engine::Argument& oldValue);

  std::vector<SwitchableEffect> _managedEffects;

  COMPONENT(AdditionalEffectManager, engine::Component)
  FIELDS(FIELD_AS(_managedEffects, "managedEffects"))
};

// Plays one of a prop's animations after the other, by chance, with a pause before each. No map of the game has it.
class MapAnimatedObjectSimpleController : public engine::Component {
 public:
  void Subscribe();
  void Unsubscribe();
  void OnStateExit();

 protected:
  void OnStarted() override { Subscribe(); }
  void OnFrame() override;

 private:
  engine::Ref<engine::Animator> _animator;
  std::vector<std::string> _states;
  // Seconds.
  float _delayBetweenActionFrom = 0;
  float _delayBetweenActionTo = 1;
  float _pauseLeft = 20;

  COMPONENT(MapAnimatedObjectSimpleController, engine::Component)
  FIELDS(FIELD_AS(_animator, "animator"), FIELD_AS(_states, "states"),
         FIELD_AS(_delayBetweenActionFrom, "delayBetweenActionFrom"),
         FIELD_AS(_delayBetweenActionTo, "delayBetweenActionTo"))
};

// Turns its object by so many degrees in each frame, about the axes with a positive speed. No map of the game has it.
class Rotator : public engine::Component {
 protected:
  void OnFrame() override;

 private:
  engine::Vec3 _speedVector;
  engine::Vec3 _angles;

  COMPONENT(Rotator, engine::Component)
  FIELDS(FIELD_AS(_speedVector, "speedVector"))
};
