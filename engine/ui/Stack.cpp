/*
 * Lays the widgets of the child objects out in a row or a column. Each pass sets the lengths of
 * the items first, then fits the stack's own size to them, and places them last, since each step
 * needs the results of the one before. A stack inside another is arranged during the outer one's
 * pass, so its size is known before it is measured.
 */
#include "engine/ui/Stack.h"

#include "engine/ui/Dock.h"

namespace engine {

REGISTER(Stack)

namespace {

void SetLength(Widget& widget, int axis, float length) {
  // Cut to whole units before comparing, so a settled layout sets nothing again.
  const int units = static_cast<int>(length);
  if (units != (axis == 0 ? widget.Width() : widget.Height())) {
    axis == 0 ? widget.SetWidth(units) : widget.SetHeight(units);
  }
}

}  // namespace

// Holds plain pointers for a single pass; Items makes a fresh list each time.
struct Stack::Item {
  Widget* Shown;
  const Dock* Place;  // may be none

  float Share(int axis) const { return Place == nullptr ? Dock::OWN : OnAxis(Place->Share, axis); }
  Vec2 Size() const { return Shown->LocalSize() + (Place == nullptr ? Vec2() : Place->LowMargin + Place->HighMargin); }
  // Needs a Dock. Callers first check that the share isn't OWN, which is what an item without one
  // has.
  void Stretch(float container, int axis) const { SetLength(*Shown, axis, Place->LengthIn(container, axis)); }

  void ArrangeInside() const {
    if (const Ref<Stack> inner = Shown->Get<Stack>(); inner && inner->Enabled()) {
      inner->Arrange();
    }
  }

  void PutCornerAt(Vec2 corner) const {
    // Offset isn't part of Size, so it shifts this item without moving its neighbours.
    corner += Place == nullptr ? Vec2() : Place->LowMargin + Place->Offset;
    const Rectangle own = Shown->LocalRect();
    const Vec3 before = Shown->Owner().LocalPosition();
    const Vec3 at(std::round(corner.x) - own.x, std::round(corner.y) - own.y, before.z);
    if (at.x != before.x || at.y != before.y) {
      Shown->Owner().SetLocalPosition(at);
    }
  }
};

std::vector<Stack::Item> Stack::Items() const {
  std::vector<Item> items;
  for (const Ref<Object>& child : Children()) {
    // Anchored widgets take no place in the row.
    if (const Ref<Widget> widget = child->Get<Widget>(); widget && !widget->IsAnchored()) {
      items.push_back({widget.Get(), child->Get<Dock>().Get()});
    }
  }
  return items;
}

void Stack::Reposition() {
  Arrange();
  OnReposition();
}

void Stack::OnEnabled() {
  Arranger::OnEnabled();
  OnAfterFrame();
}

// One inside of another is arranged by that.
void Stack::OnAfterFrame() {
  const Ref<Object> parent = Owner().Parent();
  const Ref<Stack> outer = parent ? parent->Get<Stack>() : nullptr;
  const Ref<Widget> widget = Get<Widget>();
  // The outer stack passes over an anchored widget, so that one arranges itself.
  if (!outer || !outer->Enabled() || (widget && widget->IsAnchored())) {
    Arrange();
  }
}

bool Stack::Fits(const Widget& widget, int axis) const {
  const Ref<Dock> dock = widget.Get<Dock>();
  // With a share in an outer stack its length is set from there, and fitting would work against
  // it.
  return (axis == 0 ? FitsWidth : FitsHeight) && (!dock || OnAxis(dock->Share, axis) == Dock::OWN);
}

float Stack::LengthOf(const std::vector<Item>& items) const {
  // One gap fewer than items; an empty list must not give a negative length.
  float length = items.empty() ? 0 : Gap * static_cast<float>(items.size() - 1);
  for (const Item& item : items) {
    length += OnAxis(item.Size(), Along());
  }
  return length;
}

void Stack::Arrange() {
  const Ref<Widget> widget = Get<Widget>();
  if (!widget) {
    return;
  }
  if (Frame()) {
    SetLength(*widget, 0, Frame()->LocalSize().x);
  }
  const int along = Along();
  const int across = 1 - along;
  const Vec2 padding = LowPadding + HighPadding;
  const Vec2 room = widget->LocalSize() - padding;
  const std::vector<Item> items = Items();

  // First those that know their length, since the height of a text follows its width; the others share what is left.
  std::vector<Item> filling;
  for (const Item& item : items) {
    if (item.Share(across) != Dock::OWN) {
      item.Stretch(OnAxis(room, across), across);
    }
    if (item.Share(along) == Dock::FILL) {
      filling.push_back(item);
      continue;
    }
    if (item.Share(along) != Dock::OWN) {
      item.Stretch(OnAxis(room, along), along);
    }
    item.ArrangeInside();
  }
  // The fillers' present lengths are taken off here and given back below, so they don't matter.
  // With room 300, gaps of 10, one item of 100 and fillers of 50 and 70: 300 - 240 + 120 = 180, so
  // 90 for each.
  float left = OnAxis(room, along) - LengthOf(items);
  for (const Item& item : filling) {
    left += OnAxis(item.Size(), along);
  }
  for (const Item& item : filling) {
    item.Stretch(left / static_cast<float>(filling.size()), along);
    item.ArrangeInside();
  }

  // Fillers take their length from the room, so the room can't follow from them.
  if (Fits(*widget, along) && filling.empty()) {
    SetLength(*widget, along, LengthOf(items) + OnAxis(padding, along));
  }
  if (Fits(*widget, across)) {
    float thickest = 0;
    for (const Item& item : items) {
      // Stretched items got their size from the stack and say nothing about what it needs.
      thickest = std::max(thickest, item.Share(across) == Dock::OWN ? OnAxis(item.Size(), across) : 0);
    }
    // If all items are stretched across, the present size stays; an empty stack shrinks to its
    // padding.
    if (thickest > 0 || items.empty()) {
      SetLength(*widget, across, thickest + OnAxis(padding, across));
    }
  }
  // Read again, as fitting may have changed the size.
  const Rectangle own = widget->LocalRect();
  if (const Vec3 at(0, Frame() ? Frame()->LocalRect().Top() - own.Top() : 0, 0);
      Frame() && at != Owner().LocalPosition()) {
    Owner().SetLocalPosition(at);
  }
  PlaceItems(items, {own.x + LowPadding.x, own.y + LowPadding.y, own.width - padding.x, own.height - padding.y});
}

// Rows run from the left, columns from the top.
void Stack::PlaceItems(const std::vector<Item>& items, const Rectangle& inside) const {
  const Vec2 pivot = PivotPlace(Pivot());
  const float length = LengthOf(items);
  float x = inside.x + (inside.width - length) * pivot.x;
  // Free space is split by the pivot: with 200 high, a length of 120 and a pivot of 0.5, the
  // column starts 40 below the top.
  float top = inside.Top() - (inside.height - length) * (1 - pivot.y);
  for (const Item& item : items) {
    const Vec2 size = item.Size();
    if (Along() == 0) {
      item.PutCornerAt({x, inside.y + (inside.height - size.y) * pivot.y});
      x += size.x + Gap;
    } else {
      // Takes the lower corner, hence less the item's height.
      item.PutCornerAt({inside.x + (inside.width - size.x) * pivot.x, top - size.y});
      top -= size.y + Gap;
    }
  }
}

}  // namespace engine
