/*
 * Gives menu steps their common start, pointing and clean-up. A step's Begin runs inside
 * OnStartHandler, which turns an engine::Error into a skip; Begin usually calls LeadTo, and
 * OnCompleteHandler takes the description and the arrow away again.
 */
#include "tutorial/menu/BaseMenuTutorialStep.h"

#include "engine/text/Format.h"

namespace Tutorial::Menu {

void BaseMenuTutorialStep::OnStartHandler() {
  try {
    Begin();
  } catch (const engine::Error& error) {
    ForceSkip(
        Format("[OnStartHandler()] Exception! eMessage={0}, StackTrace={1}", error.Message(), error.StackTrace()));
  }
}

void BaseMenuTutorialStep::OnCompleteHandler() {
  _tutorUI->HideDescription();
  _tutorUI->SetArrowActiveState(false);
}

void BaseMenuTutorialStep::LeadTo(TutorGOType type, const TutorialArrow::Edge& edge, std::function<void()> onClicked,
                                  bool clearAllOtherHandlers) {
  const engine::Ref<MenuTutorialButtonToClone> control = _refCollector->GetRef(type);
  if (!control) {
    return ForceSkip(Format("[OnStartHandler()] {0} is null", type));
  }
  _tutorUI->ShowDescription(TitleTerm(), DescTerm());
  // The click can come after the step has gone, so the handler tests its reference before calling
  // onClicked, which may itself hold a bare pointer to the step.
  const auto onCopyClicked = [step = engine::Ref(this), onClicked](const MenuTutorialUI::ButtonRef&) {
    if (step && onClicked) {
      onClicked();
    }
  };
  _tutorUI->CloneAndPrepareButton(control->Button(), onCopyClicked, clearAllOtherHandlers);
  _tutorUI->SetArrowActiveState(true);
  _tutorUI->SetArrowPoint(control->MainWidget(), edge);
}

}  // namespace Tutorial::Menu
