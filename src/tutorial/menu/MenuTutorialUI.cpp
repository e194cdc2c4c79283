/*
 * Draws the menu tutorial's overlay: a message, an arrow, a fader and copies of the controls the
 * player is to press. A copy is moved to the tutorial's layer and follows its source through an
 * anchor component. A click on the copied button destroys it together with the objects copied
 * alongside, then calls the step's handler.
 */
#include "tutorial/menu/MenuTutorialUI.h"

#include "engine/localisation/Localisation.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pictures.h"
#include "foundation/GameLayers.h"
#include "foundation/Utils.h"

namespace Tutorial::Menu {

REGISTER(TutorAchnor)
REGISTER(TutorAchnorWidget)
REGISTER(MenuTutorialMessagePanel)
REGISTER(MenuTutorialUI)

using engine::Object;
using engine::Ref;

void TutorAchnor::Init(const Ref<Object>& followToTr) {
  _followToTr = followToTr;
  // Places the object at once instead of leaving it elsewhere until the next frame. When the
  // source has gone, OnFrame does nothing and the object stays at its last position.
  OnFrame();
}

void TutorAchnor::OnFrame() {
  if (_followToTr) {
    Owner().SetPosition(_followToTr->Position());
  }
}

void TutorAchnorWidget::Init(const Ref<engine::Widget>& followToWidget) {
  _followToWidget = followToWidget;
  OnFrame();
}

void TutorAchnorWidget::OnFrame() {
  if (_followToWidget) {
    Owner().SetPosition(_followToWidget->WorldCentre());
  }
}

void MenuTutorialMessagePanel::SetText(const std::string& titleTerm, const std::string& descTerm) {
  SetState(true);
  _titleLabel->SetText(engine::Localisation::Translate(titleTerm, true));
  // The label's whole object is switched each time, so a description hidden by one step returns
  // with the next that has one.
  _msgLabel->Owner().SetActive(!descTerm.empty());
  if (!descTerm.empty()) {
    _msgLabel->SetText(engine::Localisation::Translate(descTerm, true));
  }
}

void MenuTutorialUI::SetFaderActiveState(bool active) {
  if (_faderSprite) {
    _faderSprite->Owner().SetActive(active);
  }
}

void MenuTutorialUI::ShowDescription(const std::string& titleTerm, const std::string& descTerm) {
  _messagePanel->SetText(titleTerm, descTerm);
}

void MenuTutorialUI::SetArrowPoint(const Ref<engine::Widget>& widget, const TutorialArrow::Edge& edge) {
  _arrowCtrl->SetPoint(widget, edge);
}

MenuTutorialUI::ButtonRef MenuTutorialUI::CloneAndPrepareButton(const ButtonRef& button, ClickHandler onClickHandler,
                                                                bool clearAllOtherHandlers) {
  // The full overload needs a list to write the copies to; with no additional objects it stays
  // empty.
  Objects none;
  return CloneAndPrepareButton(button, std::move(onClickHandler), clearAllOtherHandlers, none, {});
}

MenuTutorialUI::ButtonRef MenuTutorialUI::CloneAndPrepareButton(const ButtonRef& button, ClickHandler onClickHandler,
                                                                bool clearAllOtherHandlers, Objects& clonedGOs,
                                                                const Objects& additionalGOsToClone) {
  const ButtonRef copy = InstantiateAndPrepareGO(button->Owner())->Get<engine::Button>();
  // The list is emptied before the sources are read, so it must not be the same list as
  // additionalGOsToClone.
  clonedGOs.clear();
  for (const Ref<Object>& source : additionalGOsToClone) {
    clonedGOs.push_back(InstantiateAndPrepareGO(source));
  }
  // Clearing has to come before the handler below is added, or it would remove that one too.
  if (clearAllOtherHandlers) {
    copy->OnClick.Clear();
  }
  // The handler keeps its own copy of the list, so the caller may change clonedGOs later. The
  // step's handler runs last, when Destroy has already been called on the button it receives.
  copy->OnClick.AddOnce(this, [copy, others = clonedGOs, handler = std::move(onClickHandler)] {
    engine::Destroy(Ref<Object>(copy->Owner()));
    for (const Ref<Object>& other : others) {
      engine::Destroy(other);
    }
    if (handler) {
      handler(copy);
    }
  });
  return copy;
}

Ref<Object> MenuTutorialUI::InstantiateAndPrepareGO(const Ref<Object>& source) const {
  const Ref<Object> copy = engine::Clone(source, _clonedBtnsParent);
  Vexil::Utils::SetLayerRecursively(copy, GameLayers::MENU_TUTORIAL);
  // It keeps its size, whatever held the source.
  if (const Ref<engine::Widget> widget = copy->Get<engine::Widget>()) {
    // Anchors go before the size is set, as they could otherwise go on deciding the size and place
    // of the copy.
    widget->ClearAnchors();
    widget->SetSize(source->Get<engine::Widget>()->Width(), source->Get<engine::Widget>()->Height());
  }
  copy->SetRotation(source->Rotation());
  // Position is followed from here on, while rotation and size are taken once and don't change
  // with the source.
  copy->Add<TutorAchnor>()->Init(source);
  copy->SetActive(true);
  for (const Ref<engine::ButtonScaleEffect>& effect : copy->GetAllInDescendants<engine::ButtonScaleEffect>(true)) {
    engine::Destroy(effect);
  }
  return copy;
}

}  // namespace Tutorial::Menu
