#pragma once

#include <string>

#include "data/config/RewardType.h"
#include "engine/core/Life.h"

namespace engine {
class AudioSource;
}

enum class BattleEventTypes {
  BattleAlert,
  BattleDominate,
  BattleEnter,
  BattleRevenge,
  BattleRoundEnd,
  BattleZombiBoss,
  Death,
  GetHit,
  ImpactBlood,
  ImpactFire,
  ImpactFreeze,
  ImpactPoison,
  KillGroin,
  KillHeadshot
};

// The names of clips, as SoundManager::PlayEffect takes them.
class BattleEventSounds {
 public:
  static std::string GetSoundByType(BattleEventTypes type);
  static std::string GetSoundByType(GameLogic::Reward::RewardType type);
};

// The game itself doesn't use it: it has no taunts.
class TauntsSounds {
 public:
  // Throws KeyMissing for a taunt without a sound.
  static std::string GetSound(int tauntId);
};

// One of four steps for each leg, by chance. The game itself doesn't use it: CameraWalkController does the job.
class WalkSoundManager {
 public:
  static void PlayLeftLeg(const engine::Ref<engine::AudioSource>& source);
  static void PlayRightLeg(const engine::Ref<engine::AudioSource>& source);
};
