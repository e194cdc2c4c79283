#pragma once

#include "client/play/AutoPlayer.h"
#include "engine/core/Random.h"

class BattleManager;

namespace client {

// Fights with keys and mouse. Half a second after an enemy has come into view he turns to him, slowly and not exactly,
// and fires unless the automatic does; else he walks towards the nearest one, or to the nearest point that he can take.
class Beginner {
 public:
  explicit Beginner(AutoPlayer& player) : _player(player) {}

  // For a quarter of a second.
  void Play(BattleManager& battle);
  // Also before and after a battle, when he only waits.
  void PlayFor(float seconds);
  // Waits for a battle and plays it to its end. Throws StepFailed unless he has killed and died in it.
  void PlayBattle();

 private:
  AutoPlayer& _player;
  int _stepsInView = 0;
  engine::Random::Generator _hand{1};
};

}  // namespace client
