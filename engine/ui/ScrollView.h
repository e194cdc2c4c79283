#pragma once

#include "engine/ui/Panel.h"
#include "engine/ui/Slider.h"

namespace engine {

NAMED_ENUM(ScrollMovement, Horizontal, Vertical, Unrestricted)

// Moves the content of a clipping panel under the finger. Stands on the panel's object; rows forward their drags with
// a DragScrollItem.
class ScrollView : public Component {
 public:
  ScrollMovement Movement() const { return _movement; }
  void SetMovement(ScrollMovement movement) { _movement = movement; }
  bool CanMoveHorizontally() const { return _movement != ScrollMovement::Vertical; }
  bool CanMoveVertically() const { return _movement != ScrollMovement::Horizontal; }
  Ref<engine::Panel> Panel() const { return Get<engine::Panel>(); }
  // Of the widgets, in the panel's own space.
  Box ContentBounds() const;

  WidgetPivot ContentPivot() const { return _contentPivot; }
  void SetContentPivot(WidgetPivot pivot) { _contentPivot = pivot; }
  // The content lies in the region as the pivot says, and rests.
  void ResetPosition();
  // In units; positive y moves the content up.
  void ScrollBy(const Vec3& offset);
  // What is inside has moved by the opposite: the player goes on seeing the same, and a glide ends at what it was for.
  void KeepSight(const Vec3& offset);
  // Brings content that left the region back, at once or with a spring. False when there was nothing to do.
  bool RestrictWithinBounds(bool instant);
  // Glides until all of the object is seen, by the shortest way.
  void Reveal(const Ref<Object>& object);
  bool RestrictsWithinPanel() const { return _restricts; }
  void SetRestrictsWithinPanel(bool restricts) { _restricts = restricts; }

  // Units for each 60th of a second.
  Vec3 Momentum() const { return _momentum; }
  void SetMomentum(const Vec3& momentum) { _momentum = momentum; }
  // It glides so fast that a touch is meant to stop it.
  bool IsFlung() const { return _momentum.Length() > 0.5f; }
  void StopSpring();
  bool IsDragged() const { return _dragged; }

  void SetScrollBars(const Ref<ScrollBar>& horizontal, const Ref<ScrollBar>& vertical);
  void UpdateScrollBars();
  void TakeScrollBars();

  // The clip region without its soft edge.
  Rectangle Region() const;

  Event<> OnDragStart;  // also at each turn of the wheel
  Event<> OnDragFinished;
  Event<> OnMomentumMove;

  virtual void Press(bool pressed);
  virtual void Drag(Vec2 pixels);

 protected:
  void OnEnabled() override;
  void OnStarted() override;
  void OnFrame() override;

 private:
  // What brings the content back, in the space of the panel's parent.
  Vec3 Overshoot(const Box& content) const;
  void Move(const Vec3& offset, const Box& content);
  bool Restrict(bool instant, const Box& content);
  void ShowBars(const Box& content);
  void Listen();

  ScrollMovement _movement = ScrollMovement::Vertical;
  WidgetPivot _contentPivot = WidgetPivot::TopLeft;
  bool _restricts = true;
  Ref<ScrollBar> _horizontalBar;
  Ref<ScrollBar> _verticalBar;
  Vec3 _momentum;
  bool _pressed = false;
  bool _dragged = false;
  bool _moved = false;    // in this frame
  bool _stopped = false;  // by the finger that is on it
  bool _settingBars = false;

  COMPONENT(ScrollView, Component)
  FIELDS(FIELD_AS(_movement, "Movement"), FIELD_AS(_contentPivot, "ContentPivot"), FIELD_AS(_restricts, "Restricts"),
         FIELD_AS(_horizontalBar, "HorizontalBar"), FIELD_AS(_verticalBar, "VerticalBar"))
  METHODS(FIELD_AS(Press, "OnPress"), FIELD_AS(Drag, "OnDrag"), ResetPosition, TakeScrollBars)
};

// Glides a panel's object to a local position; its clip region stays where it is.
class PanelSpring : public Component {
 public:
  static Ref<PanelSpring> Begin(const Ref<Object>& panel, const Vec3& localTarget, float strength);
  Vec3 Target() const { return _target; }
  void MoveTarget(const Vec3& offset) { _target += offset; }
  void Stop() { SetEnabled(false); }
  // Once, on arrival. A new start clears it; its handler may set or clear it.
  Event<> OnFinished;

 protected:
  void OnFrame() override;

 private:
  Vec3 _target;
  float _strength = 10;

  COMPONENT(PanelSpring, Component)
  FIELDS()
};

// On a row of a list: a drag on it scrolls the list, a tap brings the whole row into view. Base of rows.
class DragScrollItem : public Component {
 public:
  // The nearest above, unless it was set.
  Ref<ScrollView> View() const;
  void SetView(const Ref<ScrollView>& view) { _view = view; }
  virtual void OnPress(bool pressed);
  virtual void OnDrag(Vec2 delta);
  void OnClick();

 private:
  Ref<ScrollView> _view;

  COMPONENT(DragScrollItem, Component)
  FIELDS(FIELD_AS(_view, "ScrollView"))
  METHODS(OnPress, OnDrag, OnClick)
};

// Follows the finger in its parent's space.
class DragItem : public Component {
 public:
  bool Interactable() const { return _interactable; }
  void SetInteractable(bool interactable) { _interactable = interactable; }

  void OnPress(bool pressed);
  void OnDrag(Vec2 pixels);
  void OnDragEnd();

 protected:
  virtual void OnItemPress(bool /*pressed*/) {}
  // The movement in the parent's units; the base moves the object.
  virtual void OnItemMove(const Vec3& delta);
  // With what lies under the finger, or none.
  virtual void OnItemDropped(const Ref<Object>& /*surface*/) {}

 private:
  bool _interactable = true;

  COMPONENT(DragItem, Component)
  FIELDS(FIELD_AS(_interactable, "Interactable"))
  METHODS(OnPress, OnDrag, OnDragEnd)
};

}  // namespace engine
