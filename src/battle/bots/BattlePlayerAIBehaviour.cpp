/*
 * Draws a bot's character and its idle actions by weight. The constructor turns the weight tables
 * into running shares and then draws the traits, which stay fixed afterwards. Later draws only
 * read them: an idle action is the first whose share lies above a random value.
 */
#include "battle/bots/BattlePlayerAIBehaviour.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/text/Format.h"
#include "network/realtime/AIDataContract.h"

namespace BattlePlayerAI {

using enum BattlePlayerAIActionType;
using engine::Log;
using engine::Random;
using Vexil::Network::Nexar::Battle::DataContract::AI::BehaviourKeys;

namespace {

BattlePlayerAIBehaviour::WeightCollection ReadWeights(const engine::Parameters& table) {
  BattlePlayerAIBehaviour::WeightCollection weights;
  for (const auto& [action, weight] : table) {
    if (weight.Is<float>()) {
      weights[static_cast<BattlePlayerAIActionType>(action)] = weight.Get<float>();
    } else {
      // The entry is left out, so this action can't be drawn from the table.
      Log::Error(Format("[BattlePlayerAIBehaviour] The weight of the action {0} is no float", action));
    }
  }
  return weights;
}

}  // namespace

BattlePlayerAIBehaviour::BattlePlayerAIBehaviour(BattlePlayerAI::AISettings settings)
    : _aiSettings(std::move(settings)) {
  SetupBehaviourActions();
  Randomize();
}

void BattlePlayerAIBehaviour::SetupBehaviourActions() {
  if (!_aiSettings.BehaviourData) {
    Log::Error("OLD Behaviour Data");
    // The weights needn't add up to 1. These sum to 1.35, so the shares become about 0.04, 0.56,
    // 0.70, 0.93 and 1; a draw of 0.6 gives Look.
    _idleActions = {{Idle, 0.05f}, {RandomDestination, 0.7f}, {Look, 0.2f}, {Strafe, 0.3f}, {Camper, 0.1f}};
    _sniperIdleActions = {{Idle, 0.05f}, {Crouch, 0.1f}, {RandomDestination, 0.3f}, {Look, 0.2f}, {Strafe, 0.2f}};
    OrderWeightCollection(_idleActions);
    OrderWeightCollection(_sniperIdleActions);
    return;
  }
  for (const auto& [number, table] : *_aiSettings.BehaviourData) {
    WeightCollection weights = ReadWeights(table);
    OrderWeightCollection(weights);
    const auto key = static_cast<BehaviourKeys>(number);
    if (key == BehaviourKeys::Idle) {
      _idleActions = std::move(weights);
    } else if (key == BehaviourKeys::SniperIdle) {
      // Tables under other keys are dropped. A list whose table is missing stays empty, and its
      // draws give None.
      _sniperIdleActions = std::move(weights);
    }
  }
}

void BattlePlayerAIBehaviour::Randomize() {
  _aiSettings.Randomize();
  for (const Action trait :
       {Retreat, LaunchBoosterSafe, LaunchBoosterUnsafe, ThrowGrenade, LaunchKillStreak, DefuseBomb, Camper}) {
    // A value of 0.7 counts as having the trait and also lets GetRandomAction succeed in about 70
    // of 100 calls.
    _actionWeights[trait] = Random::Value();
  }
  // At most 0.125, so HasTrait is never true for it.
  _actionWeights[RespawnIdle] = Random::Range(0.0f, 0.125f);
}

bool BattlePlayerAIBehaviour::CheckGrenadeAction() const {
  return Random::Value() < GRENADE_ACTION_CHANCE;
}

bool BattlePlayerAIBehaviour::GetRandomAction(Action action) const {
  return Random::Value() < GetActionWeight(action);
}

BattlePlayerAIActionType BattlePlayerAIBehaviour::GetRandomIdleState() const {
  return GetWeightCollectionRandom(_idleActions, Random::Value());
}

BattlePlayerAIActionType BattlePlayerAIBehaviour::GetRandomSniperIdleState() const {
  return GetWeightCollectionRandom(_sniperIdleActions, Random::Value());
}

float BattlePlayerAIBehaviour::OrderWeightCollection(WeightCollection& collection) {
  float sum = 0;
  std::string text;
  for (const auto& [action, weight] : collection) {
    sum += weight;
    text += Format("{0}={1} ", action, weight);
  }
  // Written as a negation so that a NaN sum is caught too. The weights then stay unchanged.
  if (!(sum > 0)) {
    Log::Error(Format("OrderWeightCollection is empty or contains only zero values: {0}", text));
    return 0;
  }
  float soFar = 0;
  for (auto& [action, weight] : collection) {
    soFar += weight;
    // Run this once per collection: weights 1 and 3 become 0.25 and 1, but a second pass would
    // make them 0.2 and 1.
    weight = soFar / sum;
  }
  return sum;
}

BattlePlayerAIActionType BattlePlayerAIBehaviour::GetWeightCollectionRandom(const WeightCollection& collection,
                                                                            float value) {
  // The strict comparison keeps an action of weight zero from being drawn, even at 0.
  const auto found = std::ranges::find_if(collection, [value](const auto& entry) { return entry.second > value; });
  return found == collection.end() ? None : found->first;
}

}  // namespace BattlePlayerAI
