#pragma once

#include <functional>
#include <string>
#include <vector>

#include "tutorial/TutorialArrow.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

namespace Tutorial::Menu {

// Keeps its object where another one is. The game itself doesn't use it.
class TutorAchnor : public engine::Component {
 public:
  void Init(const engine::Ref<engine::Object>& followToTr);

 protected:
  void OnFrame() override;

 private:
  engine::Ref<engine::Object> _followToTr;

  COMPONENT(TutorAchnor, engine::Component)
  FIELDS()
};

// Keeps its object in the middle of a widget. The game itself doesn't use it.
class TutorAchnorWidget : public engine::Component {
 public:
  void Init(const engine::Ref<engine::Widget>& followToWidget);

 protected:
  void OnFrame() override;

 private:
  engine::Ref<engine::Widget> _followToWidget;

  COMPONENT(TutorAchnorWidget, engine::Component)
  FIELDS()
};

// A title, and below it a text if there is one.
class MenuTutorialMessagePanel : public engine::Component {
 public:
  // Shows it.
  void SetText(const std::string& titleTerm, const std::string& descTerm);
  void SetState(bool active) { Owner().SetActive(active); }

 private:
  engine::Ref<engine::Label> _titleLabel;
  engine::Ref<engine::Label> _msgLabel;

  COMPONENT(MenuTutorialMessagePanel, engine::Component)
  FIELDS(_titleLabel, _msgLabel)
};

// Lies over the menu and darkens it. What the player shall press stands out as a copy on the overlay's own layer.
class MenuTutorialUI : public engine::Component {
 public:
  using ButtonRef = engine::Ref<engine::Button>;
  using Objects = std::vector<engine::Ref<engine::Object>>;
  using ClickHandler = std::function<void(const ButtonRef&)>;

  void SetViewState(bool active) { Owner().SetActive(active); }
  void SetFaderActiveState(bool active);
  void ShowDescription(const std::string& titleTerm, const std::string& descTerm);
  void HideDescription() { _messagePanel->SetState(false); }
  void SetArrowActiveState(bool active) { _arrowCtrl->SetArrowState(active); }
  void SetArrowPoint(const engine::Ref<engine::Widget>& widget, const TutorialArrow::Edge& edge);

  // Pressed, the copy does what the button does unless that is cleared, goes together with the further copies, and
  // calls the handler, which may be empty.
  ButtonRef CloneAndPrepareButton(const ButtonRef& button, ClickHandler onClickHandler, bool clearAllOtherHandlers);
  ButtonRef CloneAndPrepareButton(const ButtonRef& button, ClickHandler onClickHandler, bool clearAllOtherHandlers,
                                  Objects& clonedGOs, const Objects& additionalGOsToClone);

 private:
  engine::Ref<engine::Object> InstantiateAndPrepareGO(const engine::Ref<engine::Object>& source) const;

  engine::Ref<engine::Object> _clonedBtnsParent;
  engine::Ref<MenuTutorialMessagePanel> _messagePanel;
  engine::Ref<TutorialArrow> _arrowCtrl;
  engine::Ref<engine::SpriteWidget> _faderSprite;

  COMPONENT(MenuTutorialUI, engine::Component)
  FIELDS(_clonedBtnsParent, _messagePanel, _arrowCtrl, _faderSprite)
};

}  // namespace Tutorial::Menu
