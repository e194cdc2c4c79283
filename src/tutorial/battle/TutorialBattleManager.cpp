/*
 * Runs the training battle on the common battle manager, with two enemies that are handed in from
 * outside and found by actor id. The local player has to exist before anything is spawned or
 * killed, because his team, health and armour are read from him at that moment. The three public
 * spawn methods meet in the private Spawn, which builds the data and passes it to the base class.
 * Kills take a similar way, as an event that the base class carries out.
 */
#include "tutorial/battle/TutorialBattleManager.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "tutorial/TutorialConfiguration.h"
#include "tutorial/battle/TutorialUtils.h"
#include "ui/framework/widgets/UISounds.h"

namespace Tutorial::Battle {

using Config = TutorialConfiguration;

void TutorialBattleManager::Initialize() {
  BattleManager::Initialize();
  UISounds::StopMusic();
}

void TutorialBattleManager::SetTutorialEnemiesModelsReferences(const ThirdLookRef& firstEnemy,
                                                               const ThirdLookRef& secondEnemy) {
  _firstEnemy = firstEnemy;
  _secondEnemy = secondEnemy;
}

BattleManager::ThirdLookRef TutorialBattleManager::GetThirdLookPlayer(int actorID) {
  if (actorID == Config::FIRST_TUTOR_ENEMY_ACTOR_ID) {
    return _firstEnemy;
  }
  if (actorID == Config::SECOND_TUTOR_ENEMY_ACTOR_ID) {
    return _secondEnemy;
  }
  // Callers have to cope with null. A known id asked for before the references are set gives null
  // too, but without this entry in the log.
  engine::Log::Error(
      Format("[TutorialBattleManager.GetThirdLookPlayer] Can't find tutorial enemy with actorID={0}", actorID));
  return nullptr;
}

// The targets stay in their scene. The player must let go of the battle, which he outlives by some frames.
void TutorialBattleManager::MoveAllPlayerObjectsToPool() {
  if (_localPlayer) {
    _localPlayer->AddToPool();
  }
}

void TutorialBattleManager::SpawnLocalPlayer() {
  Spawn(_localPlayer->ActorID(), *_localPlayer->Health(), *_localPlayer->Armor(), Config::LOCAL_PLAYER_SPAWN_POS,
        Config::LOCAL_PLAYER_SPAWN_ROT);
  // Spawn returns nothing, so the dead flag is what shows whether the spawn took hold. The check
  // has to come after it.
  if (_localPlayer->IsDead()) {
    throw engine::InvalidOperation("The player can't be spawned");
  }
}

void TutorialBattleManager::SpawnFirstEnemy() {
  Spawn(Config::FIRST_TUTOR_ENEMY_ACTOR_ID, Config::FIRST_TUTOR_ENEMY_HEALTH, Config::FIRST_TUTOR_ENEMY_ARMOR,
        Config::FIRST_ENEMY_SPAWN_POS, Config::FIRST_ENEMY_SPAWN_ROT);
}

void TutorialBattleManager::SpawnSecondEnemy() {
  Spawn(Config::SECOND_TUTOR_ENEMY_ACTOR_ID, Config::SECOND_TUTOR_ENEMY_HEALTH, Config::SECOND_TUTOR_ENEMY_ARMOR,
        Config::SECOND_ENEMY_SPAWN_POS, Config::SECOND_ENEMY_SPAWN_ROT);
}

void TutorialBattleManager::Spawn(int actorID, int health, int armor, const engine::Vec3& position,
                                  const engine::Vec3& rotation) {
  const std::int16_t ownTeam = _localPlayer->Team();
  SpawnData data;
  // Whoever is not the local actor gets the team opposite to his, so the targets are hostile
  // whichever side he is on.
  data.Team = IsLocalActor(actorID) ? ownTeam : static_cast<std::int16_t>(ScoreTeam::GetOpositeTeamColor(ownTeam));
  data.Health = health;
  data.Energy = armor;
  data.Transform = TutorialUtils::NetworkTransfromFrom(position, rotation).ToHashtable(true);
  SpawnPlayer(actorID, data);
}

void TutorialBattleManager::KillByLocalPlayer(const ThirdLookBattlePlayer& victim, KillerType killerType,
                                              int sourceType, int sourceID) {
  // Health and armour are those of the killer, not of the victim. The source type is cut to a
  // byte: 255 survives, 256 would arrive as 0.
  KillPlayer(KillPlayerEvent::CreateForTutorial(_localPlayer->ActorID(), *_localPlayer->Health(),
                                                *_localPlayer->Armor(), victim.ActorID(), killerType,
                                                static_cast<std::uint8_t>(sourceType), sourceID));
}

}  // namespace Tutorial::Battle
