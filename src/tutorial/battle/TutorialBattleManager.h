#pragma once

#include "battle/core/BattleManager.h"

namespace Tutorial::Battle {

// The training battle. Its two enemies are targets that stand in the scene, and rise when a step asks for them. Nothing
// in it counts for a quest.
class TutorialBattleManager : public BattleManager {
 public:
  using BattleManager::BattleManager;

  // Before the game's state.
  void SetTutorialEnemiesModelsReferences(const ThirdLookRef& firstEnemy, const ThirdLookRef& secondEnemy);
  void SpawnLocalPlayer();
  void SpawnFirstEnemy();
  void SpawnSecondEnemy();
  // By the local player. The source is the type and the catalogue's id of a weapon or a grenade.
  void KillByLocalPlayer(const ThirdLookBattlePlayer& victim, KillerType killerType, int sourceType, int sourceID);

 protected:
  void Initialize() override;
  void Prepare() override { CreateGameMode(GameModeType::TUTORIAL); }
  ThirdLookRef GetThirdLookPlayer(int actorID) override;
  void MoveAllPlayerObjectsToPool() override;

 private:
  void Spawn(int actorID, int health, int armor, const engine::Vec3& position, const engine::Vec3& rotation);

  ThirdLookRef _firstEnemy;
  ThirdLookRef _secondEnemy;
};

}  // namespace Tutorial::Battle
