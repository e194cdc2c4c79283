/*
 * Runs the menu tutorial as a coroutine: it returns to the first window, shows the overlay, awaits
 * the steps in order and then removes the overlay. Init must come before StartTutor, because the
 * run uses the overlay and the steps made there.
 */
#include "tutorial/menu/MenuTutorialController.h"

#include "foundation/ExceptionAnalytic.h"
#include "platform/analytics/Analytic.h"
#include "tutorial/menu/OpenChestTutorialStep.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Tutorial::Menu {

REGISTER(MenuTutorialController)

using Vexil::Analytic::Analytic;

void MenuTutorialController::Init(bool /*fastTutorial*/) {
  // The steps are handed this clone when they are built, so it has to exist first.
  _tutorUI = engine::Clone(_tutorUITemplate, Owner());
  SetViewState(false);
  _steps.clear();
  _steps.push_back(std::make_unique<OpenChestTutorialStep>(_tutorUI, _referencesCollector));
}

void MenuTutorialController::StartTutor(std::function<void()> onTutorialDoneHandler) {
  StartRoutine(Run(std::move(onTutorialDoneHandler)));
}

engine::Routine MenuTutorialController::Run(std::function<void()> onDone) {
  try {
    co_await ExecuteSteps();
  } catch (const engine::Error& error) {
    ExceptionAnalytic::Instance().AddException(
        "[MenuTutorialController.StartTutor(Action)] Exception msg={0}, Stacktrace={1}", error.Message(),
        error.StackTrace());
  }
  // Reached after an engine::Error too, so a failed step still frees the screen before onDone
  // runs.
  if (_tutorUI) {
    engine::Destroy(engine::Ref(_tutorUI->Owner()));
  }
  if (onDone) {
    onDone();
  }
}

engine::Routine MenuTutorialController::ExecuteSteps() {
  // The call does the work: it goes back one window at a time until it returns false.
  while (GameUI::WindowsManager::Instance()->ShowPrevWindowInstantly()) {
  }
  co_await engine::EndOfFrame();
  co_await engine::EndOfFrame();
  SetViewState(true);
  for (const std::unique_ptr<BaseMenuTutorialStep>& step : _steps) {
    if (step->DelayBeforeStepStarting() > 0) {
      co_await engine::Seconds(step->DelayBeforeStepStarting());
    }
    co_await *step;
    Analytic::AddFirstEntranceEvent(Analytic::FirstEntranceStep::MenuTutorialStep, step->ClassName());
  }
}

}  // namespace Tutorial::Menu
