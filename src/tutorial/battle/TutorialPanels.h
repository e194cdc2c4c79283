#pragma once

#include <string>
#include <vector>

#include "engine/core/Object.h"

namespace engine {
class LocalisedLabel;
class SpriteWidget;
class Widget;
}  // namespace engine

namespace Tutorial {
class TutorialArrow;
}

// The pieces of the training battle's own interface.
namespace Tutorial::Battle {

// Says what to do.
class TutorialUIMessages : public engine::Component {
 public:
  void Fill(const std::string& titleTerm, const std::string& textTerm);

 private:
  engine::Ref<engine::LocalisedLabel> _titleLocLabel;
  engine::Ref<engine::LocalisedLabel> _msgLocLabel;

  COMPONENT(TutorialUIMessages, engine::Component)
  FIELDS(_titleLocLabel, _msgLocLabel)
};

// A mark for each step.
class TutorialProgressUIPanel : public engine::Component {
 public:
  // From 1.
  void Fill(int lastDoneStep);

 private:
  struct StepView {
    engine::Ref<engine::Object> _notDoneState;
    engine::Ref<engine::Object> _doneState;
    FIELDS(_notDoneState, _doneState)

    void SetState(bool done) const;
  };

  std::vector<StepView> _stepsViews;

  COMPONENT(TutorialProgressUIPanel, engine::Component)
  FIELDS(_stepsViews)
};

// A frame around a button of the HUD, with an arrow at each side.
class HUDButtonTutorialPointer : public engine::Component {
 public:
  void SetPointer(const engine::Widget& btnWidget, bool circle);
  void DisablePointer();

 private:
  void SetArrowsState(bool state);

  engine::Ref<engine::SpriteWidget> _pointerWidget;
  engine::Ref<TutorialArrow> _leftArrow;
  engine::Ref<TutorialArrow> _topArrow;
  engine::Ref<TutorialArrow> _rightArrow;
  engine::Ref<TutorialArrow> _bottomArrow;

  COMPONENT(HUDButtonTutorialPointer, engine::Component)
  FIELDS(_pointerWidget, _leftArrow, _topArrow, _rightArrow, _bottomArrow)
};

// A place to walk to.
class TutorialMoveTarget : public engine::Component {
 public:
  engine::Ref<engine::Object> PointerTarget;
  engine::Ref<engine::Object> GroundTex;

  COMPONENT(TutorialMoveTarget, engine::Component)
  FIELDS(PointerTarget, GroundTex)
};

}  // namespace Tutorial::Battle
