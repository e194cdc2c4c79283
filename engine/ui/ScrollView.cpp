/*
 * Scrolls content by moving the panel's object and shifting its clip region the other way, so the
 * visible window stays put. Drags, momentum, scroll bars and PanelSpring all end in Slide, and
 * after each step the bars are set to match. Content bounds and Region are measured in the
 * object's own space, while offsets, momentum and spring targets are in its parent's, so the two
 * are converted by the local scale. Press and Drag feed the momentum that OnFrame plays out after
 * release, and Restrict brings overshooting content back, at once or by a spring.
 */
#include "engine/ui/ScrollView.h"

#include "engine/core/App.h"
#include "engine/core/Routine.h"
#include "engine/core/Time.h"
#include "engine/ui/Touch.h"
#include "engine/ui/UI.h"

namespace engine {

REGISTER(ScrollView)
REGISTER(PanelSpring)
REGISTER(DragScrollItem)
REGISTER(DragItem)

namespace {

constexpr float SPRING_STRENGTH = 13;
constexpr float FRAMES = 60;  // momentum counts in these
constexpr float SLOWING = 3;  // what is left of it after a second: e to the minus this
// Compared with the momentum, so it is a way per sixtieth of a second.
constexpr float REST = 0.05f;
constexpr float ROUNDING = 0.01f;

// A way in the space of the object's parent, measured in its own.
Vec3 ToOwn(const Object& object, const Vec3& way) {
  // An axis scaled to 0 yields no way instead of a division by zero.
  const Vec3 scale = object.LocalScale();
  return {scale.x == 0 ? 0 : way.x / scale.x, scale.y == 0 ? 0 : way.y / scale.y, 0};
}

// Moves a panel's object under its clip region, which stays where it is.
void Slide(Object& object, const Vec3& offset) {
  if (offset.x == 0 && offset.y == 0 && offset.z == 0) {
    return;
  }
  const Ref<Panel> panel = object.Get<Panel>();
  object.SetLocalPosition(object.LocalPosition() + offset);
  if (panel) {
    const Vec3 own = ToOwn(object, offset);
    // The clip centre is in the object's own space and would travel along. At scale 2, a move up
    // by 30 lowers it by 15, which leaves the window where it was.
    panel->SetClipRegion(panel->ClipCentre() - Vec2(own.x, own.y), panel->ClipSize());
  }
}

// How far a span has to move to cover the other one, or to lie at a part of it when it is shorter.
float Missing(float low, float high, float regionLow, float regionHigh, float pivot) {
  const float size = high - low;
  const float region = regionHigh - regionLow;
  // Short content is placed by the pivot: 100 long in a region from 0 to 200 with pivot 1, it
  // belongs at 100, so from 40 it has to move by 60. ROUNDING lets content of just the region's
  // size count as short.
  if (size <= region + ROUNDING) {
    return regionLow + (region - size) * pivot - low;
  }
  // Long content may lie anywhere as long as no gap shows. In a region from 0 to 100, a span from
  // 20 to 220 moves by -20, and one from -50 to 150 stays.
  return low > regionLow ? regionLow - low : high < regionHigh ? regionHigh - high : 0;
}

// How far a span has to move to lie in the region; of one that is too long, the beginning.
float Inward(float low, float high, float regionLow, float regionHigh) {
  // For a region from 0 to 100 and a span from 30 to 150, the end asks for -50 but the beginning
  // allows only -30, so the span comes to lie from 0 to 120.
  return low < regionLow ? regionLow - low : std::max(std::min(0.0f, regionHigh - high), regionLow - low);
}

// The list has its new room at the end of the frame.
Routine StayWithinBounds(Ref<ScrollView> list) {
  co_await NextFrame();
  list->RestrictWithinBounds(true);
}

}  // namespace

Box ScrollView::ContentBounds() const {
  return UI::RelativeBounds(Owner());
}

Rectangle ScrollView::Region() const {
  const Ref<engine::Panel> panel = Panel();
  if (!panel) {
    return {};
  }
  Rectangle region = panel->LocalRect();
  if (panel->Clips() && panel->SoftClip()) {
    // The soft edges don't count as room: a width of 200 with a softness of 10 leaves 180, so
    // content comes to rest clear of the fading.
    const Vec2 soft = panel->ClipSoftness();
    region = {region.x + soft.x, region.y + soft.y, std::max(0.0f, region.width - 2 * soft.x),
              std::max(0.0f, region.height - 2 * soft.y)};
  }
  return region;
}

void ScrollView::Move(const Vec3& offset, const Box& content) {
  // The content box stays valid after the slide, because it is in the space that moves along; only
  // Region differs afterwards. That is why callers measure once and pass the box on.
  Slide(Owner(), {CanMoveHorizontally() ? offset.x : 0, CanMoveVertically() ? offset.y : 0, 0});
  ShowBars(content);
}

void ScrollView::ResetPosition() {
  StopSpring();
  _momentum = {};
  // Cells that have just got their size still hold widgets of the old one.
  for (const Ref<UIRect>& rect : GetAllInDescendants<UIRect>()) {
    rect->UpdateAnchors();
  }
  const Box content = ContentBounds();
  const Rectangle region = Region();
  const Vec2 pivot = PivotPlace(_contentPivot);
  const Vec3 low = content.Lowest();
  const Vec3 size = content.Size();
  const Vec3 scale = Owner().LocalScale();
  // With a region from -100 to 100, content 500 high and a vertical pivot of 1, the low end goes
  // to -400, which puts the top at 100.
  Move(Vec3(region.x + (region.width - size.x) * pivot.x - low.x, region.y + (region.height - size.y) * pivot.y - low.y,
            0)
           .Scaled(scale),
       content);
}

void ScrollView::ScrollBy(const Vec3& offset) {
  StopSpring();
  const Box content = ContentBounds();
  Move(offset, content);
  if (_restricts) {
    Restrict(true, content);
  }
}

void ScrollView::KeepSight(const Vec3& offset) {
  Slide(Owner(), offset);
  if (const Ref<PanelSpring> spring = Get<PanelSpring>(); spring && spring->Enabled()) {
    // A running spring has its target shifted too, or it would undo the offset on its way.
    spring->MoveTarget(offset);
  } else {
    RestrictWithinBounds(true);
  }
}

Vec3 ScrollView::Overshoot(const Box& content) const {
  const Rectangle region = Region();
  const Vec2 pivot = PivotPlace(_contentPivot);
  const Vec3 low = content.Lowest();
  const Vec3 high = content.Highest();
  Vec3 missing(Missing(low.x, high.x, region.x, region.Right(), pivot.x),
               Missing(low.y, high.y, region.y, region.Top(), pivot.y), 0);
  missing.x = CanMoveHorizontally() ? missing.x : 0;
  missing.y = CanMoveVertically() ? missing.y : 0;
  // The gap was measured in the object's own space; scaled, it can be added to the local position.
  return missing.Scaled(Owner().LocalScale());
}

bool ScrollView::RestrictWithinBounds(bool instant) {
  return Restrict(instant, ContentBounds());
}

bool ScrollView::Restrict(bool instant, const Box& content) {
  // It may be on its way to a row that has just gone.
  if (const Ref<PanelSpring> spring = Get<PanelSpring>(); instant && spring && spring->Enabled()) {
    // Tests the place where the spring would end, by shifting the content box by the way still to
    // go. The spring is stopped only if that place is itself out of bounds.
    const Vec3 way = ToOwn(Owner(), spring->Target() - Owner().LocalPosition());
    if (Overshoot({content.Centre + way, content.Extents}).Length() >= 0.1f) {
      spring->Stop();
    }
  }
  const Vec3 missing = Overshoot(content);
  if (missing.Length() < 0.1f) {
    return false;
  }
  // Only the instant way clears the momentum here. Callers that ask for the spring clear it
  // themselves when this returns true.
  if (instant) {
    Move(missing, content);
    _momentum = {};
  } else {
    PanelSpring::Begin(Owner(), Owner().LocalPosition() + missing, SPRING_STRENGTH);
  }
  return true;
}

void ScrollView::Reveal(const Ref<Object>& object) {
  const Box place = UI::RelativeBounds(Owner(), object);
  const Rectangle region = Region();
  // Content that was pulled out of its region is on its way back.
  const Vec3 back = _restricts ? Overshoot(ContentBounds()) : Vec3();
  const Vec3 low = place.Lowest() + ToOwn(Owner(), back);
  const Vec3 high = place.Highest() + ToOwn(Owner(), back);
  // Rows begin at the top, so the vertical span is negated and swapped to make the top its
  // beginning. With a region from 0 to 100 and a row from -30 to 10, Inward gets -10 to 30 in -100
  // to 0 and returns -30, so the row moves up by 30.
  const Vec3 way(CanMoveHorizontally() ? Inward(low.x, high.x, region.x, region.Right()) : 0,
                 CanMoveVertically() ? -Inward(-high.y, -low.y, -region.Top(), -region.y) : 0, 0);
  if (way.Length() > ROUNDING) {
    PanelSpring::Begin(Owner(), Owner().LocalPosition() + back + way.Scaled(Owner().LocalScale()), SPRING_STRENGTH);
  }
}

void ScrollView::StopSpring() {
  if (const Ref<PanelSpring> spring = Get<PanelSpring>()) {
    spring->Stop();
  }
}

// ---- scroll bars

void ScrollView::SetScrollBars(const Ref<ScrollBar>& horizontal, const Ref<ScrollBar>& vertical) {
  _horizontalBar = horizontal;
  _verticalBar = vertical;
  Listen();
  UpdateScrollBars();
}

void ScrollView::Listen() {
  for (const Ref<ScrollBar>& bar : {_horizontalBar, _verticalBar}) {
    if (bar) {
      // Listen runs with each enabling and each SetScrollBars; removing first keeps one call for
      // each change.
      bar->OnChange.Remove(this, &ScrollView::TakeScrollBars);
      bar->OnChange.Add(this, &ScrollView::TakeScrollBars);
    }
  }
}

void ScrollView::UpdateScrollBars() {
  if (_horizontalBar || _verticalBar) {
    ShowBars(ContentBounds());
  }
}

void ScrollView::ShowBars(const Box& content) {
  if (_settingBars) {
    return;
  }
  // Setting a bar can fire its OnChange, which would come back through TakeScrollBars and move the
  // content.
  _settingBars = true;
  const Rectangle region = Region();
  const auto show = [](const Ref<ScrollBar>& bar, float size, float whole, float passed) {
    if (bar) {
      const float hidden = whole - size;
      // A region of 200 over content of 500 that has passed by 150 gives a visible part of 0.4 and
      // a value of 150 / 300 = 0.5. Less than half a unit hidden counts as nothing to scroll.
      bar->SetVisiblePart(whole <= 0 ? 1 : size / whole);
      bar->SetValue(hidden <= 0.5f ? 0 : passed / hidden);
    }
  };
  // The horizontal bar counts from the left end, the vertical one from the top.
  show(_horizontalBar, region.width, content.Size().x, region.x - content.Lowest().x);
  show(_verticalBar, region.height, content.Size().y, content.Highest().y - region.Top());
  _settingBars = false;
}

void ScrollView::TakeScrollBars() {
  if (_settingBars) {
    return;
  }
  const Box content = ContentBounds();
  const Rectangle region = Region();
  const float x = _horizontalBar ? std::max(0.0f, content.Size().x - region.width) * _horizontalBar->Value() -
                                       (region.x - content.Lowest().x)
                                 : 0;
  // The way from the present place to the one the bar asks for: at 0.5 with 300 hidden that is
  // 150, and if 90 have passed, the content goes up by 60.
  const float y = _verticalBar ? std::max(0.0f, content.Size().y - region.height) * _verticalBar->Value() -
                                     (content.Highest().y - region.Top())
                               : 0;
  StopSpring();
  _momentum = {};
  // Keeps Move from writing back to the bar that is just being read.
  _settingBars = true;
  Move(Vec3(-x, y, 0).Scaled(Owner().LocalScale()), content);
  _settingBars = false;
}

// ---- touches

void ScrollView::Press(bool pressed) {
  _pressed = pressed;
  if (pressed) {
    const Ref<PanelSpring> spring = Get<PanelSpring>();
    // Noted before both are cleared, so that the release knows whether this touch interrupted a
    // movement.
    _stopped = _momentum != Vec3() || (spring && spring->Enabled());
    _momentum = {};
    StopSpring();
    return;
  }
  const bool wasDragged = std::exchange(_dragged, false);
  // A tap may have stopped the content on its way back. What rested before it stays.
  if (_restricts && (wasDragged || _stopped) && RestrictWithinBounds(false)) {
    _momentum = {};
  }
  if (wasDragged) {
    OnDragFinished();
  }
}

void ScrollView::Drag(Vec2 pixels) {
  if (!_dragged) {
    _dragged = true;
    OnDragStart();
  }
  const Ref<Object> parent = Owner().Parent();
  // The offset is added to a local position, so the pixels are turned into units of the parent's
  // space.
  Vec3 offset = parent ? UI::FromPixels(*parent, pixels) : Vec3(pixels);
  offset = {CanMoveHorizontally() ? offset.x : 0, CanMoveVertically() ? offset.y : 0, 0};
  const Box content = ContentBounds();
  const Vec3 missing = _restricts ? Overshoot(content) : Vec3();
  // Content that is pulled out of its region follows with half the way. A rounding error is no pull.
  offset.x *= std::abs(missing.x) > ROUNDING ? 0.5f : 1;
  offset.y *= std::abs(missing.y) > ROUNDING ? 0.5f : 1;
  Move(offset, content);
  _moved = true;
  const float frames = Time::UnscaledFrame() * FRAMES;
  // The momentum is a smoothed way per sixtieth of a second. A steady drag of 12 units a frame at
  // 30 frames a second has frames = 2 and settles at 6. A frame without duration is left out, as
  // it would divide by zero.
  if (frames > 0) {
    _momentum = _momentum * 0.33f + offset * (0.67f / frames);
  }
}

void ScrollView::OnEnabled() {
  Component::OnEnabled();
  _pressed = _dragged = false;
  _momentum = {};  // it may have been closed while it glided
  Listen();
}

void ScrollView::OnStarted() {
  Component::OnStarted();
  UpdateScrollBars();
  App::OnScreenChanged().Add(this, "stay", [this] {
    if (_restricts && ActiveAndEnabled()) {
      StartRoutine(StayWithinBounds(Ref<ScrollView>(this)));
    }
  });
}

void ScrollView::OnFrame() {
  const float seconds = Time::UnscaledFrame();
  // Drag moves the content while the finger is down. Without a drag since the last frame the
  // momentum halves every sixtieth of a second, so a tenth of a second at rest leaves 1/64 of it.
  if (_pressed) {
    // A finger that rests before it lets go throws nothing.
    _momentum = std::exchange(_moved, false) ? _momentum : _momentum * std::pow(0.5f, seconds * FRAMES);
    return;
  }
  if (_momentum == Vec3()) {
    return;
  }
  if (_momentum.Length() < REST) {
    _momentum = {};
    return;
  }
  const Box content = ContentBounds();
  Move(_momentum * (seconds * FRAMES), content);
  // Decays by time, not by frame count, so the glide is about as long at any frame rate: a
  // momentum of 6 carries the content roughly 6 * 60 / 3 = 120 units.
  _momentum = _momentum * std::exp(-SLOWING * seconds);
  OnMomentumMove();
  // Once the spring has taken over, the momentum must go, or both would move the content.
  if (_restricts && Restrict(false, content)) {
    _momentum = {};
  }
}

// ---- spring

Ref<PanelSpring> PanelSpring::Begin(const Ref<Object>& panel, const Vec3& localTarget, float strength) {
  Ref<PanelSpring> spring = panel->Get<PanelSpring>();
  if (!spring) {
    spring = panel->Add<PanelSpring>();
  }
  spring->_target = localTarget;
  spring->_strength = strength;
  // The spring is reused, so listeners of an earlier way are dropped. Callers add theirs to the
  // spring returned here.
  spring->OnFinished.Clear();
  spring->SetEnabled(true);
  return spring;
}

void PanelSpring::OnFrame() {
  constexpr float NEAR = 0.5f;
  const Vec3 way = _target - Owner().LocalPosition();
  const bool arrives = way.Length() < NEAR;
  // Covers a share of what is left that depends on the time passed: at strength 13 and 60 frames a
  // second about a fifth a frame. That alone would never quite arrive, so the last half unit is
  // taken in one step.
  Slide(Owner(), arrives ? way : way * (1 - std::exp(-_strength * Time::UnscaledFrame())));
  if (const Ref<ScrollView> view = Get<ScrollView>()) {
    view->UpdateScrollBars();
  }
  if (arrives) {
    // Switched off before the listeners run, so one that calls Begin again keeps its new spring
    // running.
    SetEnabled(false);
    OnFinished();
  }
}

// ---- rows and items

Ref<ScrollView> DragScrollItem::View() const {
  return _view ? _view : GetInParents<ScrollView>();
}

void DragScrollItem::OnPress(bool pressed) {
  if (const Ref<ScrollView> view = View()) {
    view->Press(pressed);
  }
}

void DragScrollItem::OnDrag(Vec2 delta) {
  if (const Ref<ScrollView> view = View()) {
    view->Drag(delta);
  }
}

void DragScrollItem::OnClick() {
  // An assigned view need not contain this row, and only a row below it can be brought into its
  // region.
  if (const Ref<ScrollView> view = View(); view && Owner().IsChildOf(Ref<Object>(view->Owner()))) {
    view->Reveal(Owner());
  }
}

void DragItem::OnPress(bool pressed) {
  if (_interactable) {
    OnItemPress(pressed);
  }
}

void DragItem::OnDrag(Vec2 pixels) {
  if (_interactable) {
    const Ref<Object> parent = Owner().Parent();
    OnItemMove(parent ? UI::FromPixels(*parent, pixels) : Vec3(pixels));
  }
}

void DragItem::OnDragEnd() {
  // An item that was switched off in mid-drag stays where it is and gets no OnItemDropped.
  if (_interactable) {
    OnItemDropped(Touches::ObjectAt(Touches::TouchPosition(), Ref<Object>(Owner())));
  }
}

void DragItem::OnItemMove(const Vec3& delta) {
  Owner().SetLocalPosition(Owner().LocalPosition() + delta);
}

}  // namespace engine
