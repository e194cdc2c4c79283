/*
 * Turns the touches of each frame into presses, drags and clicks on objects. The frame hook at the
 * end hands each touch to Down, Move, Up or Cancel; Down looks for the topmost object under the
 * finger, and an entry in the shared list keeps it, so later steps go to that object wherever the
 * finger is. Release removes the entry before it tells the object, as a press only ends when no
 * entry names the object any more. The searches rank touch areas by camera, panel, depth and place
 * in the hierarchy, then widen small controls to a finger's size.
 */
#include "engine/ui/Touch.h"

#include "engine/core/App.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/ui/Button.h"
#include "engine/ui/DebugGui.h"
#include "engine/ui/EventCamera.h"
#include "engine/ui/Panel.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/TouchSender.h"

namespace engine {

namespace {

// A finger that moved further than this part of the screen's height drags.
constexpr float DRAG_PART = 0.014f;
constexpr float DOUBLE_CLICK_SECONDS = 0.3f;
// Who still taps on then means it.
constexpr float LONGEST_TAPPING_SECONDS = 1;
// What a finger needs to hit something safely, as a part of the screen's height: 6 mm on a phone.
constexpr float FINGER_PART = 0.086f;

struct Finger {
  int Id;
  Vec2 Start;
  Vec2 Last;
  Ref<Object> Pressed;
  bool OnlyScrolls = false;  // or stops a list, and clicks nothing
  bool Dragging = false;
};
std::vector<Finger> fingers;
Vec2 position;
bool clicking = false;
Ref<Object> lastClicked;
float lastClickedAt = -1;
Vec2 lastDown;
Ref<Object> lastControl;
Vec2 ignoredPlace;
float ignoredSince = -1;
float ignoredUntil = -1;

float FingerSize() {
  return FINGER_PART * static_cast<float>(App::ScreenHeight());
}

// A time of 0 ends the ignoring at once, because the end then equals now and the comparison is
// strict.
bool IsSecondTap(const Vec2& pixel) {
  return Time::UnscaledNow() < ignoredUntil && Distance(pixel, ignoredPlace) < FingerSize();
}

}  // namespace

Event<Ref<Object>>& Touches::OnAnyPress() {
  static Event<Ref<Object>> event;
  return event;
}

Event<Ref<Object>>& Touches::OnAnyClick() {
  static Event<Ref<Object>> event;
  return event;
}

Event<Ref<Object>>& Touches::OnAnyDragStart() {
  static Event<Ref<Object>> event;
  return event;
}

Vec2 Touches::TouchPosition() {
  return position;
}

bool Touches::IsClicking() {
  return clicking;
}

Ref<Object> Touches::LastControl() {
  return lastControl && lastControl->ActiveInHierarchy() ? lastControl : nullptr;
}

void Touches::IgnoreSecondTap(float seconds) {
  // Run twice: at once for touches still to come in this frame, and again when the posted call
  // runs, so the player gets the whole time from there.
  const auto begin = [seconds] {
    ignoredSince = Time::UnscaledNow();
    ignoredUntil = ignoredSince + seconds;
  };
  ignoredPlace = lastDown;
  begin();
  Frame::Post(begin);  // he sees it only when this frame ends, and that may take long
}

bool Touches::IsPressed(const Ref<Object>& object) {
  return object && std::any_of(fingers.begin(), fingers.end(),
                               [&object](const Finger& finger) { return finger.Pressed == object; });
}

namespace {

Finger* FindFinger(int id) {
  const auto found = std::find_if(fingers.begin(), fingers.end(), [id](const Finger& f) { return f.Id == id; });
  return found == fingers.end() ? nullptr : &*found;
}

std::optional<Vec3> PointAt(const engine::Camera& camera, const Vec2& pixel, const Object& plane) {
  const Ray ray = camera.ScreenRay(pixel);
  const Vec3 normal = plane.Forward();
  const float slope = Dot(ray.Direction, normal);
  if (std::abs(slope) < 1e-6f) {
    return std::nullopt;
  }
  // The way along the ray is the offset to the plane, measured along its normal, divided by how
  // fast the ray nears it: 10 units off at a slope of 0.5 gives 20. A ray almost parallel has left
  // above.
  return ray.Point(Dot(plane.Position() - ray.Origin, normal) / slope);
}

// An object without a widget of its own counts as high as the highest one below it; with none at
// all it ranks lowest in its panel.
int DepthOf(const Object& object) {
  if (const Ref<Widget> widget = object.Get<Widget>()) {
    return widget->Depth();
  }
  int depth = INT_MIN;
  for (const Ref<Widget>& widget : object.GetAllInDescendants<Widget>()) {
    depth = std::max(depth, widget->Depth());
  }
  return depth;
}

// Whether the first one stands behind the other in the hierarchy, and so is drawn over it.
bool StandsBehind(const Object& a, const Object& b) {
  const auto path = [](const Object& object) {
    std::vector<int> places;
    for (const Object* at = &object; at != nullptr; at = at->Parent().Get()) {
      places.push_back(at->SiblingIndex());
    }
    std::reverse(places.begin(), places.end());
    return places;
  };
  // Paths run from the root down and compare place by place: 0, 2 stands behind 0, 1, 5, and a
  // child behind its parent, whose path is the start of its own.
  return path(a) > path(b);
}

// The topmost one has the highest of these.
struct Rank {
  std::ptrdiff_t Panel = -1;
  int Depth = 0;
  auto operator<=>(const Rank&) const = default;
};

Rank RankOf(const Object& object) {
  const Ref<Panel> panel = object.GetInParents<Panel>();
  const std::vector<Panel*>& all = Panel::All();
  const auto place = std::find(all.begin(), all.end(), panel.Get());
  // The place in the list of panels decides before the depth; an object without a panel gets -1
  // and loses to every listed panel.
  return {place == all.end() ? -1 : place - all.begin(), DepthOf(object)};
}

bool IsFadedOut(const Object& object) {
  const Ref<UIRect> rect = object.GetInParents<UIRect>();
  return rect && rect->FinalAlpha() < 0.001f;
}

Ref<Object> TopmostFor(const EventCamera& events, const engine::Camera& camera, const Vec2& pixel,
                       const Ref<Object>& without) {
  const unsigned mask = static_cast<unsigned>(events.Mask()) & static_cast<unsigned>(camera.Mask());
  const Object* best = nullptr;
  Rank bestRank;
  for (const TouchArea* area : TouchArea::All()) {
    const Object& object = area->Owner();
    if ((mask >> object.Layer() & 1) == 0 || (without && object.IsChildOf(without))) {
      continue;
    }
    const std::optional<Vec3> point = PointAt(camera, pixel, object);
    if (!point || !area->Contains(*point) || IsFadedOut(object)) {
      continue;
    }
    const Ref<Panel> panel = object.GetInParents<Panel>();
    if (panel && !panel->Shows(*point)) {
      continue;
    }
    const Rank rank = RankOf(object);
    if (best == nullptr || rank > bestRank || (rank == bestRank && StandsBehind(object, *best))) {
      best = &object;
      bestRank = rank;
    }
  }
  return Ref<Object>(const_cast<Object*>(best));
}

// What a drag would scroll: the view may also stand beside or below the object that takes the touch.
Ref<ScrollView> ViewOf(Ref<Object> object) {
  // Goes up to the root until a view is found; a DragScrollItem is asked for its view in place of
  // looking for one on the same object.
  for (; object; object = object->Parent()) {
    const Ref<DragScrollItem> item = object->Get<DragScrollItem>();
    if (const Ref<ScrollView> view = item ? item->View() : object->Get<ScrollView>()) {
      return view;
    }
  }
  return {};
}

}  // namespace

namespace {

Ref<Object> TopmostAt(const Vec2& pixel, const Ref<Object>& without) {
  for (const Ref<EventCamera>& camera : EventCamera::FromTop()) {
    if (const Ref<Object> found = TopmostFor(*camera, *camera->Camera(), pixel, without)) {
      return found;
    }
  }
  return {};
}

bool IsControl(const Object& object) {
  return object.Get<Button>() || object.Get<Slider>() || object.Get<TextInput>() || object.Get<DragItem>();
}

// A finger that misses a control smaller than itself still means it, the nearest if there are several. What it hits
// comes first when that is another control, but for one that the small one is a part of.
Ref<Object> MissedControl(const Vec2& pixel, const Ref<Object>& hit, const Ref<Object>& without) {
  struct Candidate {
    const Object* Control;
    Vec2 Nearest;
  };
  const float finger = FingerSize();
  std::vector<Candidate> candidates;
  for (const TouchArea* area : TouchArea::All()) {
    const Object& object = area->Owner();
    if (!IsControl(object) || (hit && IsControl(*hit) && !object.IsChildOf(hit))) {
      continue;
    }
    const Box box = area->WorldBounds();
    for (const Ref<EventCamera>& camera : EventCamera::FromTop()) {
      const Vec2 low(camera->Camera()->WorldToScreen(box.Lowest()));
      const Vec2 size = Vec2(camera->Camera()->WorldToScreen(box.Highest())) - low;
      const Vec2 way = pixel - (low + size * 0.5f);
      // Measured from the middle, hence the doubling. On a screen 1000 high a finger is 86 pixels,
      // so a button 40 wide is meant up to 43 to each side of its middle.
      const auto isWithin = [&way](const Vec2& room) {
        return 2 * std::abs(way.x) <= room.x && 2 * std::abs(way.y) <= room.y;
      };
      if (size.x > 0 && size.y > 0 && !isWithin(size) &&
          isWithin({std::max(size.x, finger), std::max(size.y, finger)})) {
        // A point a tenth of the size inside the edge: for a button from 100 to 140, a finger at
        // 95 is tried at 104.
        const Vec2 inside = low + Vec2(std::clamp(pixel.x - low.x, 0.1f * size.x, 0.9f * size.x),
                                       std::clamp(pixel.y - low.y, 0.1f * size.y, 0.9f * size.y));
        candidates.push_back({&object, inside});
      }
    }
  }
  std::ranges::sort(candidates, {}, [&](const Candidate& one) { return Distance(pixel, one.Nearest); });
  for (const Candidate& one : candidates) {
    // Tried as a direct hit at that point, so a control that is covered there isn't taken.
    if (TopmostAt(one.Nearest, without).Get() == one.Control) {
      return Ref<Object>(const_cast<Object*>(one.Control));
    }
  }
  return hit;
}

}  // namespace

Ref<Object> Touches::ObjectAt(const Vec2& pixel, const Ref<Object>& without) {
  // Release asks this too, so a finger lifted from an object in an ignored place gives no click.
  return IsSecondTap(pixel) ? nullptr : MissedControl(pixel, TopmostAt(pixel, without), without);
}

Vec3 Touches::WorldPosition(const Object& plane) {
  const Ref<EventCamera> events = EventCamera::Current();
  const Ref<engine::Camera> camera = events ? events->Camera() : nullptr;
  return camera ? PointAt(*camera, position, plane).value_or(plane.Position()) : plane.Position();
}

Ref<Object> Touches::PressedBy(int id) {
  const Finger* finger = FindFinger(id);
  return finger != nullptr ? finger->Pressed : nullptr;
}

void Touches::Down(int id, const Vec2& pixel) {
  // A finger whose end was never reported is let go first, so that no id stands in the list twice.
  Cancel(id);
  if (IsSecondTap(pixel)) {
    const float next = Time::UnscaledNow() + DOUBLE_CLICK_SECONDS;
    // Each tap prolongs the wait, but not past a second after it began: begun at 10 for 0.35, a
    // tap at 10.3 moves the end to 10.6, and no tap can move it past 11.
    ignoredUntil = std::max(ignoredUntil, std::min(next, ignoredSince + LONGEST_TAPPING_SECONDS));
    // A list there can still be dragged, through an entry that never clicks.
    if (const Ref<ScrollView> list = ViewOf(TopmostAt(pixel, {}))) {
      const Ref<Object> object(list->Owner());
      fingers.push_back({id, pixel, pixel, object, true});
      TouchSender(object).Press(true);
    }
    return;
  }
  position = lastDown = pixel;
  const Ref<Object> object = ObjectAt(pixel);
  lastControl = object && IsControl(*object) ? object : nullptr;
  // Asked before the finger is entered, as the new entry would itself count as a press.
  const bool first = !IsPressed(object);
  const Ref<ScrollView> list = ViewOf(object);
  const bool stopsList = list && list->IsFlung();
  if (stopsList) {
    list->SetMomentum({});
  }
  fingers.push_back({id, pixel, pixel, object, stopsList});
  if (first) {
    TouchSender(object).Press(true);
  }
  Guarded([&object] { OnAnyPress()(object); });
}

void Touches::Move(int id, const Vec2& pixel) {
  Finger* finger = FindFinger(id);
  if (finger == nullptr || (pixel.x == finger->Last.x && pixel.y == finger->Last.y)) {
    return;
  }
  // The first step of a drag holds the whole way since the press.
  const Vec2 delta = pixel - (finger->Dragging ? finger->Last : finger->Start);
  finger->Last = pixel;
  position = pixel;
  // A copy, as the handlers below may change the list and leave the finger pointer stale; nothing
  // reads it after them.
  const Ref<Object> object = finger->Pressed;
  if (!finger->Dragging) {
    if (Distance(pixel, finger->Start) <= DRAG_PART * static_cast<float>(App::ScreenHeight())) {
      return;
    }
    finger->Dragging = true;
    if (object) {
      TouchSender(object).DragStart();
      Guarded([&object] { OnAnyDragStart()(object); });
    }
  }
  TouchSender(object).Drag(delta);
}

void Touches::Release(int id, const Vec2& pixel, bool clicks) {
  const Finger* found = FindFinger(id);
  if (found == nullptr) {
    return;
  }
  const Finger finger = *found;
  std::erase_if(fingers, [id](const Finger& f) { return f.Id == id; });
  position = pixel;
  const Ref<Object>& object = finger.Pressed;
  // A finger that wandered a little on a button still clicks it; on a row it has scrolled.
  clicks =
      clicks && !finger.OnlyScrolls &&
      (object ? ObjectAt(pixel) == object && !(finger.Dragging && TouchSender::TakesDrags(*object)) : !finger.Dragging);
  // The end is told in a fixed order: drag, press, click, double click, and last the click event
  // for all listeners. Whether it clicks was settled above, before any of these handlers could
  // change what lies there.
  if (finger.Dragging) {
    TouchSender(object).DragEnd();
  }
  if (IsPressed(object)) {
    return;  // another finger still holds it
  }
  TouchSender(object).Press(false);
  if (!clicks) {
    return;
  }
  // Lets a field that gets the focus in this click know so; it is off again before OnAnyClick,
  // where that field then lets the click pass.
  clicking = true;
  TouchSender(object).Click();
  const float now = Time::UnscaledNow();
  if (object && object == lastClicked && now - lastClickedAt < DOUBLE_CLICK_SECONDS) {
    TouchSender(object).DoubleClick();
    // Forgotten, so a third quick click starts a new pair: clicks at 0, 0.2 and 0.4 seconds give
    // one double click, at 0.2.
    lastClicked = nullptr;
  } else {
    lastClicked = object;
    lastClickedAt = now;
  }
  clicking = false;
  Guarded([&object] { OnAnyClick()(object); });
}

void Touches::Up(int id, const Vec2& pixel) {
  // The last stretch still counts as a drag, and may be what makes it one.
  Move(id, pixel);
  Release(id, pixel, true);
}

void Touches::Cancel(int id) {
  if (const Finger* finger = FindFinger(id)) {
    Release(id, finger->Last, false);
  }
}

namespace {

// What is held and goes away gets its release first, else fire would stay held.
void ReleaseBelow(Object& object) {
  // Counted by index, with the size read anew, since handlers may change the list meanwhile.
  for (std::size_t i = 0; i < fingers.size(); ++i) {
    const Ref<Object> pressed = fingers[i].Pressed;
    if (pressed && pressed->IsChildOf(Ref<Object>(object))) {
      const bool dragged = fingers[i].Dragging;
      // Emptied before the messages, so that IsPressed sees only other fingers, and the later
      // release sends nothing to this object. With two fingers on it, the second one passed here
      // sends the single Press(false).
      fingers[i].Pressed = nullptr;
      if (dragged) {
        TouchSender(pressed).DragEnd();
      }
      if (!Touches::IsPressed(pressed)) {
        TouchSender(pressed).Press(false);
      }
    }
  }
}

void Scroll(float steps) {
  const Ref<ScrollView> view = ViewOf(TopmostAt(Input::PointerPosition(), {}));
  if (view) {
    constexpr float UNITS = 80;
    view->OnDragStart();
    view->ScrollBy(view->CanMoveVertically() ? Vec3(0, -steps * UNITS, 0) : Vec3(steps * UNITS, 0, 0));
  }
}

[[maybe_unused]] const bool listening = [] {
  Object::OnDeactivating().Add(ReleaseBelow);
  return true;
}();

const FrameHook touch(Frame::Stage::Touch, [] {
  for (const Touch& touch : std::vector<Touch>(Input::Touches())) {
    switch (touch.Phase) {
      case TouchPhase::Began:
        // Asked only here: a touch it takes gets no entry, so the later phases of that finger find
        // nothing and do nothing.
        if (!DebugGui::TakesTouch(touch.Position)) {
          Touches::Down(touch.FingerId, touch.Position);
        }
        break;
      case TouchPhase::Moved:
      case TouchPhase::Stationary:
        Touches::Move(touch.FingerId, touch.Position);
        break;
      case TouchPhase::Ended:
        Touches::Up(touch.FingerId, touch.Position);
        break;
      case TouchPhase::Cancelled:
        Touches::Cancel(touch.FingerId);
        break;
    }
  }
  if (const float steps = Input::Axis("Mouse ScrollWheel"); steps != 0) {
    Scroll(steps);
  }
});

}  // namespace

}  // namespace engine
