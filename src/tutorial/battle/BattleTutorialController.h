#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "tutorial/battle/BattleTutorialSteps.h"

namespace Tutorial::Battle {

// Leads through the steps of the training battle, and shows the progress between them.
class BattleTutorialController : public engine::Component {
 public:
  // Once, when the battle is ready to play.
  void Init(TutorialBattleManager& tbm, GameUI::Battle::BattleUIManager& battleUIMngr);
  // False before Init, and while the steps run.
  bool StartBattleTutor(std::function<void()> onTutorDoneHandler);
  // Before the battle goes. The handler isn't called.
  void StopBattleTutor();

  const engine::Ref<TutorialEnemyTarget>& FirstEnemy() const { return _firstEnemy; }
  const engine::Ref<TutorialEnemyTarget>& SecondEnemy() const { return _secondEnemy; }
  // None before Init.
  const engine::Ref<Battle::TutorialInGameUI>& TutorialInGameUI() const { return _tutorUI; }

 protected:
  void OnEnabled() override;

 private:
  // Goes on from the present step.
  engine::Routine ExecuteSteps();

  std::vector<engine::Ref<TutorialMoveTarget>> _moveTargets;
  engine::Ref<TutorialEnemyTarget> _firstEnemy;
  engine::Ref<TutorialEnemyTarget> _secondEnemy;

  engine::Ref<Battle::TutorialInGameUI> _tutorUI;
  std::vector<std::unique_ptr<BaseGameTutorialStep>> _steps;
  std::function<void()> _onTutorDoneHandler;
  engine::RoutineHandle _routine;
  bool _isUnderWay = false;  // also while a deactivation has ended the routine
  std::size_t _currentStep = 0;
  int _stepsDoneByPlayer = 0;

  COMPONENT(BattleTutorialController, engine::Component)
  FIELDS(_moveTargets, _firstEnemy, _secondEnemy)
};

}  // namespace Tutorial::Battle
