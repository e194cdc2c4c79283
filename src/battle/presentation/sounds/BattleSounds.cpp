/*
 * Builds the names of clips for events, rewards, taunts and steps. Rewards are first turned into
 * events and then use the same table, while steps are also played on the given source.
 */
#include "battle/presentation/sounds/BattleSounds.h"

#include "engine/core/Random.h"
#include "foundation/SoundManager.h"

std::string BattleEventSounds::GetSoundByType(BattleEventTypes type) {
  // The value of the event is the index, so the order has to follow BattleEventTypes: GetHit is 7
  // and gives gethit_A.
  static const std::vector<std::string> clips = {
      "battle_alert",      "battle_dominate", "battle_enter", "battle_revenge", "battle_round_end",
      "battle_zombi_boss", "death_A",         "gethit_A",     "impact_blood",   "impact_fire",
      "impact_freeze",     "impact_poison",   "kill_groin_B", "kill_headshot_A"};
  return "BattleEventSounds/" + clips.at(static_cast<std::size_t>(type));
}

std::string BattleEventSounds::GetSoundByType(GameLogic::Reward::RewardType type) {
  using GameLogic::Reward::RewardType;
  // A reward other than revenge or domination sounds like a death.
  return GetSoundByType(type == RewardType::KillRevenge      ? BattleEventTypes::BattleRevenge
                        : type == RewardType::KillDomination ? BattleEventTypes::BattleDominate
                                                             : BattleEventTypes::Death);
}

std::string TauntsSounds::GetSound(int tauntId) {
  // Sounds exist for 1, 3, 4, 5, 7, 8 and 9.
  if (tauntId < 1 || tauntId > 9 || tauntId == 2 || tauntId == 6) {
    throw engine::KeyMissing("No sound for the taunt " + std::to_string(tauntId));
  }
  return "Taunts/Taunt" + std::to_string(tauntId);
}

void WalkSoundManager::PlayLeftLeg(const engine::Ref<engine::AudioSource>& source) {
  // The upper end is left out, so the steps run from 1 to 4.
  SoundManager::Instance().PlayEffect(source, "Left_" + std::to_string(engine::Random::Range(1, 5)));
}
void WalkSoundManager::PlayRightLeg(const engine::Ref<engine::AudioSource>& source) {
  SoundManager::Instance().PlayEffect(source, "Right_" + std::to_string(engine::Random::Range(1, 5)));
}
