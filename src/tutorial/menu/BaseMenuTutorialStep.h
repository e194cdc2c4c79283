#pragma once

#include "tutorial/BaseTutorialStep.h"
#include "tutorial/menu/MenuTutorialUI.h"
#include "tutorial/menu/TutorRefCollector.h"

namespace Tutorial::Menu {

// A step in the menu. Whatever goes wrong in one skips it: the player is never kept under the overlay.
class BaseMenuTutorialStep : public BaseTutorialStep {
 public:
  BaseMenuTutorialStep(const engine::Ref<MenuTutorialUI>& tutorUI, const engine::Ref<TutorRefCollector>& refCollector)
      : _tutorUI(tutorUI), _refCollector(refCollector) {}

  std::string TitleTerm() const override { return Term("menu_title"); }
  std::string DescTerm() const override { return Term("menu_desc"); }
  // Seconds.
  virtual float DelayBeforeStepStarting() const { return 0; }

 protected:
  // The start, whose errors skip the step.
  virtual void Begin() = 0;
  void OnCompleteHandler() override;

  // Says what to do, copies the control and points at it; without the control the step is skipped.
  void LeadTo(TutorGOType type, const TutorialArrow::Edge& edge, std::function<void()> onClicked = nullptr,
              bool clearAllOtherHandlers = false);

  engine::Ref<MenuTutorialUI> _tutorUI;
  engine::Ref<TutorRefCollector> _refCollector;

 private:
  void OnStartHandler() final;
};

}  // namespace Tutorial::Menu
