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

void TutorialProgressUIPanel::Fill(int lastDoneStep) {
  for (int index = 0; const StepView& view : _stepsViews) {
    view.SetState(index++ < lastDoneStep);
  }
}

void HUDButtonTutorialPointer::SetPointer(const engine::Widget& btnWidget, bool circle) {
  engine::Object& frame = _pointerWidget->Owner();
  _pointerWidget->SetSpriteName(circle ? "BgFrameYellow" : "BgWeaponFrameYellow");
  frame.SetPosition(btnWidget.WorldCentre());
  // The player may have made the button larger or smaller.
  const auto corners = btnWidget.WorldCorners();
  const engine::Vec3 size = frame.VectorToLocal(corners[2] - corners[0]);
  _pointerWidget->SetSize(engine::ToInt(std::round(size.x)), engine::ToInt(std::round(size.y)));
  SetArrowsState(true);
  _leftArrow->SetPoint(_pointerWidget, TutorialArrow::LEFT);
  _topArrow->SetPoint(_pointerWidget, TutorialArrow::TOP);
  _rightArrow->SetPoint(_pointerWidget, TutorialArrow::RIGHT);
  _bottomArrow->SetPoint(_pointerWidget, TutorialArrow::BOTTOM);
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
