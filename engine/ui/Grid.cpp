#include "engine/ui/Grid.h"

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
    std::stable_sort(result.begin(), result.end(),
                     [this](const Ref<Object>& a, const Ref<Object>& b) { return Sort(*a, *b); });
  }
  return result;
}

void Arranger::OnStarted() {
  Component::OnStarted();
  Reposition();
}

void Arranger::OnFrame() {
  if (_later) {
    _later = false;
    Reposition();
  }
}

namespace {

void Place(Object& child, float x, float y) {
  const Vec3 at = child.LocalPosition();
  if (at.x != x || at.y != y) {
    child.SetLocalPosition({x, y, at.z});
  }
}

}  // namespace

void Grid::SetCellSize(const Vec2& size) {
  _cellWidth = size.x;
  _cellHeight = size.y;
}

void Grid::Reposition() {
  const std::vector<Ref<Object>> children = Children();
  const int count = static_cast<int>(children.size());
  const int line = _maxPerLine > 0 ? std::min(_maxPerLine, count) : count;
  const int lines = line == 0 ? 0 : (count + line - 1) / line;
  const bool rows = _direction == GridDirection::Horizontal;
  // The cells spread right and down from the first one; the pivot says which of their places is the origin.
  const Vec2 pivot = PivotPlace(Pivot());
  const float left = pivot.x * static_cast<float>((rows ? line : lines) - 1) * _cellWidth;
  const float top = (1 - pivot.y) * static_cast<float>((rows ? lines : line) - 1) * _cellHeight;
  for (int i = 0; i < count; ++i) {
    const int column = rows ? i % line : i / line;
    const int row = rows ? i / line : i % line;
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
  std::vector<Box> boxes;
  boxes.reserve(children.size());
  for (std::size_t i = 0; i < children.size(); ++i) {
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
  float y = (1 - pivot.y) * height;
  for (std::size_t row = 0; row < heights.size(); ++row) {
    float x = -pivot.x * width;
    for (std::size_t column = 0; column < columns && row * columns + column < children.size(); ++column) {
      const std::size_t i = row * columns + column;
      const Vec3 at = children[i]->LocalPosition();
      Place(*children[i], at.x + x + _padding.x - boxes[i].Lowest().x, at.y + y - _padding.y - boxes[i].Highest().y);
      x += widths[column];
    }
    y -= heights[row];
  }
  OnReposition();
}

}  // namespace engine
