#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "tutorial/menu/BaseMenuTutorialStep.h"

namespace Tutorial::Menu {

// The tutorial in the menu, which follows the training battle or takes its place: the player gets his first chest.
class MenuTutorialController : public engine::Component {
 public:
  // Makes the overlay, hidden, and the steps. They are the same for who has skipped the battle.
  void Init(bool fastTutorial);
  // The handler, which may be empty, is called once the overlay is gone; also when the tutorial can't run.
  void StartTutor(std::function<void()> onTutorialDoneHandler);

  void SetViewState(bool active) { _tutorUI->SetViewState(active); }
  template <class... Arguments>
  MenuTutorialUI::ButtonRef CloneAndPrepareButton(Arguments&&... arguments) {
    return _tutorUI->CloneAndPrepareButton(std::forward<Arguments>(arguments)...);
  }

 private:
  engine::Routine Run(std::function<void()> onDone);
  engine::Routine ExecuteSteps();

  engine::Ref<MenuTutorialUI> _tutorUITemplate;
  engine::Ref<TutorRefCollector> _referencesCollector;

  engine::Ref<MenuTutorialUI> _tutorUI;
  std::vector<std::unique_ptr<BaseMenuTutorialStep>> _steps;

  COMPONENT(MenuTutorialController, engine::Component)
  FIELDS(_tutorUITemplate, _referencesCollector)
};

}  // namespace Tutorial::Menu
