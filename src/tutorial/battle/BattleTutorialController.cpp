/*
 * Runs the training battle as a list of steps, awaited one after another in a coroutine. Init
 * trims the HUD, creates the tutorial UI and builds the steps; StartBattleTutor then launches
 * ExecuteSteps. _currentStep and _stepsDoneByPlayer live in the object and not in the coroutine,
 * so OnEnabled can start a new one that carries on from the step that was cut short.
 */
#include "tutorial/battle/BattleTutorialController.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "engine/assets/Assets.h"
#include "engine/render/Camera.h"
#include "engine/ui/UIRoot.h"
#include "platform/analytics/Analytic.h"
#include "tutorial/TutorialConfiguration.h"
#include "tutorial/battle/HUDTutorialLayout.h"

namespace Tutorial::Battle {

REGISTER(BattleTutorialController)

using Vexil::Analytic::Analytic;
using Config = TutorialConfiguration;

void BattleTutorialController::Init(TutorialBattleManager& tbm, GameUI::Battle::BattleUIManager& battleUIMngr) {
  // A filled step list marks that Init has run, so a second call doesn't clone the UI again.
  if (!_steps.empty()) {
    return;
  }
  const GameUI::Battle::HUDManager& hud = *battleUIMngr.HUD();
  GameUI::Battle::HUD::Tutorial::HUDTutorialLayout(hud.HudGO()).Prepare();
  const engine::Ref<engine::Camera> camera = tbm.LocalPlayer()->Camera();
  _tutorUI =
      engine::Clone(engine::Assets::Load<Battle::TutorialInGameUI>("Gui/Prefabs/Other/Tutorial/TutorialUI (InGame)"),
                    hud.ParentForGameUIObjects());
  _tutorUI->Init(camera, *battleUIMngr.UIRoot(), battleUIMngr);

  // The view direction is taken now, not when the step starts, so turning is measured from where
  // the camera looked at Init.
  _steps.push_back(std::make_unique<OverlookTutorialStep>(_tutorUI, tbm, camera->Owner().Forward(),
                                                          Config::OVERLOOK_STEP_MIN_ANGLE));
  _steps.push_back(std::make_unique<PlayerMoveTutorialStep>(_tutorUI, tbm, _moveTargets.at(0),
                                                            Config::PLAYER_MOVE_STEP_MIN_SQR_DISTANCE_TO_TARGET));
  _steps.push_back(std::make_unique<SwitchToMainWeaponTutorialStep>(_tutorUI, tbm));
  _steps.push_back(std::make_unique<ShotWithMainWeaponTutorialStep>(_tutorUI, tbm, _firstEnemy));
  _steps.push_back(std::make_unique<ChangeWeaponTutorialStep>(_tutorUI, tbm, _secondEnemy));
  _steps.push_back(std::make_unique<GrenadeTutorialStep>(_tutorUI, tbm, _firstEnemy, _secondEnemy));
}

bool BattleTutorialController::StartBattleTutor(std::function<void()> onTutorDoneHandler) {
  if (_steps.empty() || _isUnderWay) {
    return false;
  }
  _onTutorDoneHandler = std::move(onTutorDoneHandler);
  _isUnderWay = true;
  Analytic::TutorialBegin();
  _routine = StartRoutine(ExecuteSteps());
  return true;
}

void BattleTutorialController::StopBattleTutor() {
  // Cleared so that a later OnEnabled doesn't start the steps again.
  _isUnderWay = false;
  StopRoutine(_routine);
}

void BattleTutorialController::OnEnabled() {
  if (_isUnderWay && !_routine) {
    // The old routine may have ended during the pause that shows the panel, which would leave it
    // open.
    _tutorUI->HideTutorialProgressPanel();
    _routine = StartRoutine(ExecuteSteps());
  }
}

engine::Routine BattleTutorialController::ExecuteSteps() {
  while (_currentStep < _steps.size()) {
    BaseGameTutorialStep& step = *_steps[_currentStep];
    co_await step;
    // Moved on before the pause below, so a restart during it takes the next step and doesn't
    // repeat the finished one.
    ++_currentStep;
    Analytic::AddFirstEntranceEvent(Analytic::FirstEntranceStep::BattleTutorialStep, step.ClassName());
    if (!step.IsAutomaticStep()) {
      _tutorUI->HideMessage();
      // Automatic steps aren't counted: the third of the six is one, so the fourth step shows 3
      // and the last shows 5.
      _tutorUI->ShowTutorialProgressPanel(++_stepsDoneByPlayer);
      co_await engine::Seconds(Config::TUTORIAL_STEP_DONE_MESSAGE_DURATION);
      _tutorUI->HideTutorialProgressPanel();
    }
  }
  co_await engine::Seconds(Config::TUTORIAL_END_MESSAGE_DURATION);
  _isUnderWay = false;
  Analytic::TutorialComplete();
  if (_onTutorDoneHandler) {
    _onTutorDoneHandler();
  }
}

}  // namespace Tutorial::Battle
