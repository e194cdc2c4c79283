#pragma once

#include "engine/core/Object.h"

class FirstLookBattlePlayer;

// Takes the bodies of players from the pool and makes them ready. Whoever takes one gives it back.
class CharacterManager {
  using ObjectRef = engine::Ref<engine::Object>;

 public:
  static ObjectRef GetLocalPlayer(const ObjectRef& parent);
  // What the bots of this device can hit of the local player.
  static ObjectRef GetLocalPlayerAI(const engine::Ref<FirstLookBattlePlayer>& player);
  // Gives that back, if he has it.
  static void ReturnLocalPlayerAI(const FirstLookBattlePlayer& player);
  // Also the local player's death dummy and the character of the menu.
  static ObjectRef GetRemotePlayer(int layer, const ObjectRef& parent);
  // The unseen bodies that walk ahead of the local player, and of a bot.
  static ObjectRef GetPlayerCalculator(const ObjectRef& parent);
  static ObjectRef GetRemotePlayerAICalculator();
  static void ReturnPlayerCalculator(const ObjectRef& calculator);
};
