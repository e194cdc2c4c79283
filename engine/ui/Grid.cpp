/*
 * Gives the children of an object their places, either in equal cells or in a table that measures
 * them. Arranger collects the children and decides when a new layout is due: at the start, when
 * the frame has changed its size, or when one was asked for. The layouts first stretch a child,
 * then move it, and call OnReposition at the end. Y grows upwards, so later rows get smaller
 * values.
 */
#include "engine/ui/Grid.h"

#include "engine/ui/Dock.h"
#include "engine/ui/UI.h"

namespace engine {

REGISTER(Arranger)
REGISTER(Grid)
REGISTER(TableLayout)

std::vector<Ref<Object>> Arranger::Children() const {
  std::vector<Ref<Object>> result;
  for (const std::unique_ptr<Object>& child : Owner().Children()) {
    if (child->IsAlive() && (_keepHidden || child->ActiveSelf())) {
      result.emplace_back(*child);
    }
  }
  if (Sort) {
    // Stable, so children that Sort holds for equal keep their order in the hierarchy.
    std::stable_sort(result.begin(), result.end(),
                     [this](const Ref<Object>& a, const Ref<Object>& b) { return Sort(*a, *b); });
  }
  return result;
}

void Arranger::OnStarted() {
  Component::OnStarted();
  // Remembered before the first layout, else the next frame would take the size for a change and
  // lay out twice.
  _frameSize = _frame ? _frame->LocalSize() : Vec2();
  Reposition();
}

void Arranger::OnFrame() {
  const Vec2 frameSize = _frame ? _frame->LocalSize() : Vec2();
  if (_later || frameSize != _frameSize) {
    // Cleared before the layout, so that a RepositionLater called from OnReposition still counts
    // for the next frame.
    _later = false;
    _frameSize = frameSize;
    Reposition();
  }
}

void Arranger::Stretch(Object& child, const Vec2& room) {
  const Ref<Widget> widget = child.Get<Widget>();
  if (const Ref<Dock> dock = child.Get<Dock>(); dock && widget) {
    const auto length = [&](int axis) {
      // An axis without room, or whose share is OWN, keeps the widget's present length.
      const bool stretches = OnAxis(dock->Share, axis) != Dock::OWN && OnAxis(room, axis) > 0;
      return static_cast<int>(stretches ? dock->LengthIn(OnAxis(room, axis), axis) : OnAxis(widget->LocalSize(), axis));
    };
    widget->SetSize(length(0), length(1));
  }
  if (const Ref<Arranger> inner = child.Get<Arranger>(); inner && widget) {
    // After the widget has its new size, and before a table around it measures the result. Nested
    // layouts are thus done from the outside in.
    inner->Reposition();
  }
}

namespace {

void Place(Object& child, float x, float y) {
  const Vec3 at = child.LocalPosition();
  // An unchanged child isn't touched, and z is kept in any case.
  if (at.x != x || at.y != y) {
    child.SetLocalPosition({x, y, at.z});
  }
}

}  // namespace

void Grid::SetCellSize(const Vec2& size) {
  _cellWidth = size.x;
  _cellHeight = size.y;
}

void Grid::RepositionInFrame(const Vec2& frame) {
  const std::vector<Ref<Object>> children = Children();
  const int along = _direction == GridDirection::Horizontal ? 0 : 1;
  Vec2 cell = CellSize();
  int line = _maxPerLine > 0 ? _maxPerLine : static_cast<int>(children.size());
  if (_wraps && OnAxis(cell, along) > 0) {
    // Replaces the limit per line: a frame 640 wide with cells of 200 gets 3 in a line.
    line = static_cast<int>(OnAxis(frame, along) / OnAxis(cell, along));
  }
  // No children, or a cell longer than the frame, would give 0 and a division by it below.
  line = std::max(1, line);
  if (_wraps && along == 1) {  // the cells grow into what is left
    const float columns = std::ceil(static_cast<float>(children.size()) / static_cast<float>(line));
    // Seven children at three to a column need 3 columns; in a frame 900 wide, cells of 200 grow
    // to 300. The height of 0 is then filled in below as a share of the frame.
    cell = {std::max(cell.x, frame.x / std::max(1.0f, columns)), 0};
  }
  for (const int axis : {0, 1}) {
    if (OnAxis(cell, axis) <= 0) {
      OnAxis(cell, axis) = OnAxis(frame, axis) / static_cast<float>(axis == along ? line : 1);
    }
  }
  // Cells wider than the frame leave nothing to share out; they start at the left edge and run
  // over on the right.
  const float spare = along == 0 ? std::max(0.0f, frame.x - cell.x * static_cast<float>(line)) : 0;
  // The middle of the first cell, seen from the middle of the frame. With no spare width, a frame
  // of 600 by 400 and cells of 200 by 100 give (-200, 150).
  const Vec2 first((cell.x - frame.x) / 2 + spare * PivotPlace(Pivot()).x, (frame.y - cell.y) / 2);
  for (int i = 0; const Ref<Object>& child : children) {
    Stretch(*child, cell);
    Place(*child, first.x + cell.x * static_cast<float>(along == 0 ? i % line : i / line),
          first.y - cell.y * static_cast<float>(along == 0 ? i / line : i % line));
    ++i;
  }
}

void Grid::Reposition() {
  if (Frame()) {
    RepositionInFrame(Frame()->LocalSize());
    OnReposition();
    return;
  }
  const std::vector<Ref<Object>> children = Children();
  const int count = static_cast<int>(children.size());
  // Capped by the count, so that two children with a limit of three are centred as two.
  const int line = _maxPerLine > 0 ? std::min(_maxPerLine, count) : count;
  // Rounded up: five children at three to a line make 2 lines. Without children, line is 0 and
  // must not divide.
  const int lines = line == 0 ? 0 : (count + line - 1) / line;
  const bool rows = _direction == GridDirection::Horizontal;
  // The cells spread right and down from the first one; the pivot says which of their places is the origin.
  const Vec2 pivot = PivotPlace(Pivot());
  // Three columns of 200 with a pivot in the middle: left is 200, and the columns stand at -200, 0
  // and 200.
  const float left = pivot.x * static_cast<float>((rows ? line : lines) - 1) * _cellWidth;
  const float top = (1 - pivot.y) * static_cast<float>((rows ? lines : line) - 1) * _cellHeight;
  for (int i = 0; i < count; ++i) {
    const int column = rows ? i % line : i / line;
    const int row = rows ? i / line : i % line;
    Stretch(*children[static_cast<std::size_t>(i)], CellSize());
    Place(*children[static_cast<std::size_t>(i)], static_cast<float>(column) * _cellWidth - left,
          top - static_cast<float>(row) * _cellHeight);
  }
  OnReposition();
}

void TableLayout::Reposition() {
  const std::vector<Ref<Object>> children = Children();
  const std::size_t columns =
      _columns > 0 ? static_cast<std::size_t>(_columns) : std::max<std::size_t>(1, children.size());
  std::vector<float> widths(columns, 0);
  std::vector<float> heights((children.size() + columns - 1) / columns, 0);
  const Vec2 frame = Frame() ? Frame()->LocalSize() : Vec2();
  std::vector<Box> boxes;
  boxes.reserve(children.size());
  for (std::size_t i = 0; i < children.size(); ++i) {
    // Without a frame the room isn't above 0, so the child keeps its width. Its height is left
    // alone in both cases.
    Stretch(*children[i], {frame.x / static_cast<float>(columns) - 2 * _padding.x, 0});
    // Measured after stretching, as the columns and rows take their sizes from it.
    boxes.push_back(UI::RelativeBounds(Owner(), children[i]));
    const Vec3 size = boxes.back().Size();
    widths[i % columns] = std::max(widths[i % columns], size.x + 2 * _padding.x);
    heights[i / columns] = std::max(heights[i / columns], size.y + 2 * _padding.y);
  }
  float width = 0;
  for (const float each : widths) {
    width += each;
  }
  float height = 0;
  for (const float each : heights) {
    height += each;
  }
  const Vec2 pivot = PivotPlace(Pivot());
  float y = Frame() ? frame.y / 2 : (1 - pivot.y) * height;
  for (std::size_t row = 0; row < heights.size(); ++row) {
    float x = Frame() ? std::max(0.0f, frame.x - width) * pivot.x - frame.x / 2 : -pivot.x * width;
    for (std::size_t column = 0; column < columns && row * columns + column < children.size(); ++column) {
      const std::size_t i = row * columns + column;
      const Vec3 at = children[i]->LocalPosition();
      // Moves the child by what its bounds lack to the cell's corner, so its own origin may lie
      // anywhere. With bounds from -15, a column at 0 and a padding of 2, it moves by 17.
      Place(*children[i], at.x + x + _padding.x - boxes[i].Lowest().x, at.y + y - _padding.y - boxes[i].Highest().y);
      x += widths[column];
    }
    y -= heights[row];
  }
  OnReposition();
}

}  // namespace engine
