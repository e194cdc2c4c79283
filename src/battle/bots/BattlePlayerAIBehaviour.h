#pragma once

#include "battle/bots/AISettings.h"
#include "engine/core/OrderedMap.h"

namespace BattlePlayerAI {

NAMED_ENUM_OF(BattlePlayerAIActionType, std::uint8_t, None = 0, ThrowGrenade = 1, LaunchBoosterSafe = 2,
              LaunchBoosterUnsafe = 3, Retreat = 4, LaunchKillStreak = 5, RespawnIdle = 6, Idle = 7,
              RandomDestination = 8, Crouch = 9, Look = 10, Strafe = 11, DefuseBomb = 12, Camper = 13)

// The character of one bot, drawn once: whether it heals, throws grenades, uses killstreaks, retreats and camps.
class BattlePlayerAIBehaviour {
 public:
  using Action = BattlePlayerAIActionType;
  using WeightCollection = engine::OrderedMap<Action, float>;

  static constexpr float GRENADE_ACTION_CHANCE = 0.85f;

  explicit BattlePlayerAIBehaviour(BattlePlayerAI::AISettings settings);

  // The bot's own.
  BattlePlayerAI::AISettings& AISettings() { return _aiSettings; }
  const BattlePlayerAI::AISettings& AISettings() const { return _aiSettings; }

  // Throws for an action that is no trait.
  float GetActionWeight(Action action) const { return _actionWeights.at(action); }
  // Half of all bots have each.
  bool HasTrait(Action action) const { return GetActionWeight(action) > 0.5f; }

  // ---- each call draws anew
  bool CheckGrenadeAction() const;
  bool GetRandomAction(Action action) const;
  Action GetRandomIdleState() const;
  Action GetRandomSniperIdleState() const;

  // Turns weights into running shares that rise to 1, and gives their sum. Without any weight: 0, and logged.
  static float OrderWeightCollection(WeightCollection& collection);
  // The first whose share is above the value; None when there is none.
  static Action GetWeightCollectionRandom(const WeightCollection& collection, float value);

 private:
  void SetupBehaviourActions();
  void Randomize();

  BattlePlayerAI::AISettings _aiSettings;
  WeightCollection _idleActions;
  WeightCollection _sniperIdleActions;
  WeightCollection _actionWeights;
};

}  // namespace BattlePlayerAI
