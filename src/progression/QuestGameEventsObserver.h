#pragma once

#include <memory>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "progression/Quest.h"

class BattleGrenade;
class BattleManager;
class BattleWeapon;
class FragKill;
class ScorePlayer;
enum class GameStateType : std::uint8_t;
namespace GameLogic::Reward {
enum class RewardType : std::uint8_t;
}

namespace Quests {

// Watches a battle, and tells what the player does in it that may count for a quest.
class QuestGameEventsObserver : public engine::Component {
 public:
  // What he did, and how often.
  engine::Event<const QuestAction&, int> OnQuestEvent;
  // Whether he won, his place in the team from 1, and the mode.
  engine::Event<bool, std::int16_t, GameModeType> OnBattleEndEvent;
  engine::Event<> OnUserLeftBattleEvent;

  // There is one, on an object of its own that ends with the scene. It watches the last battle that it was asked for.
  static QuestGameEventsObserver& Get(BattleManager& battle);

 private:
  engine::Routine Subscribe();
  void Raise(QuestAction action, int count = 1) const;

  void OnFrags(const std::vector<std::shared_ptr<FragKill>>& frags);
  void OnScore(const std::shared_ptr<ScorePlayer>& player);
  void OnGrenade(const BattleGrenade& grenade);
  void OnMedal(GameLogic::Reward::RewardType reward);
  void OnPickedWeapon(const BattleWeapon& weapon);
  void OnGameState(GameStateType state);
  void OnLeft();

  engine::Ref<BattleManager> _battle;
  int _points = 0;  // of the player, when they were last told

  COMPONENT(QuestGameEventsObserver, engine::Component)
  FIELDS()
};

}  // namespace Quests
