/*
 * Shows the training battle's instructions, its step marks and the frame that points at a HUD
 * button. The panels keep no progress of their own: callers pass in the terms, the last step done
 * or the button, and the panels switch the objects held in their fields to match.
 */
#include "tutorial/battle/TutorialPanels.h"

#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "tutorial/TutorialArrow.h"

namespace Tutorial::Battle {

REGISTER(TutorialUIMessages)
REGISTER(TutorialProgressUIPanel)
REGISTER(HUDButtonTutorialPointer)
REGISTER(TutorialMoveTarget)

void TutorialUIMessages::Fill(const std::string& titleTerm, const std::string& textTerm) {
  _titleLocLabel->SetTerm(titleTerm);
  _msgLocLabel->SetTerm(textTerm);
}

void TutorialProgressUIPanel::StepView::SetState(bool done) const {
  _doneState->SetActive(done);
  _notDoneState->SetActive(!done);
}

// Views are counted from 0 and steps from 1, so a plain less-than does the marking. With 3 and
// five views, indices 0, 1 and 2 become done and 3 and 4 not done; 0 leaves no step done.
void TutorialProgressUIPanel::Fill(int lastDoneStep) {
  for (int index = 0; const StepView& view : _stepsViews) {
    view.SetState(index++ < lastDoneStep);
  }
}

void HUDButtonTutorialPointer::SetPointer(const engine::Widget& btnWidget, bool circle) {
  // A round button carries its count on the rim.
  const int room = circle ? 14 : 0;
  _pointerWidget->SetSpriteName(circle ? "BgFrameYellow" : "BgWeaponFrameYellow");
  // It stays around the button when the screen changes, however large the player has made it.
  _pointerWidget->AnchorTo(engine::Ref<engine::Object>(btnWidget.Owner()), -room, -room, room, room);
  const std::pair<engine::Ref<TutorialArrow>, TutorialArrow::Edge> arrows[] = {{_leftArrow, TutorialArrow::LEFT},
                                                                               {_topArrow, TutorialArrow::TOP},
                                                                               {_rightArrow, TutorialArrow::RIGHT},
                                                                               {_bottomArrow, TutorialArrow::BOTTOM}};
  // Each arrow is placed at its edge of the frame first and only then asked whether it fits, so
  // that the answer is for the new place. One that doesn't fit is switched off.
  for (const auto& [arrow, edge] : arrows) {
    arrow->SetPoint(_pointerWidget, edge);
    arrow->SetArrowState(arrow->FitsOnScreen());
  }
}

void HUDButtonTutorialPointer::DisablePointer() {
  Owner().SetActive(false);
  SetArrowsState(false);
}

void HUDButtonTutorialPointer::SetArrowsState(bool state) {
  for (const engine::Ref<TutorialArrow>& arrow : {_leftArrow, _topArrow, _rightArrow, _bottomArrow}) {
    arrow->SetArrowState(state);
  }
}

}  // namespace Tutorial::Battle
