#pragma once

#include <functional>

#include "engine/reflect/CallList.h"
#include "engine/ui/Widget.h"

namespace engine {

// What grid and table share: the children that take a place, in the order in which they are shown.
class Arranger : public Component {
 public:
  // Now.
  virtual void Reposition() = 0;
  // With the next frame, once for all calls.
  void RepositionLater() { _later = true; }
  // Those that take a place: active ones, unless hidden ones keep theirs.
  std::vector<Ref<Object>> Children() const;
  // True when a stands before b; without it, the order in the hierarchy.
  std::function<bool(Object& a, Object& b)> Sort;
  CallList OnReposition;

  WidgetPivot Pivot() const { return _pivot; }
  void SetPivot(WidgetPivot pivot) { _pivot = pivot; }

 protected:
  void OnStarted() override;
  void OnFrame() override;
  // The widget around a list, with the same middle. With it the children begin in its upper left corner, and those
  // whose Dock asks for it are stretched.
  const Ref<Widget>& Frame() const { return _frame; }
  // A length of 0 leaves that of the child.
  static void Stretch(Object& child, const Vec2& room);

 private:
  Ref<Widget> _frame;
  Vec2 _frameSize;  // as it was when last seen
  WidgetPivot _pivot = WidgetPivot::TopLeft;
  bool _keepHidden = false;
  bool _later = false;

  COMPONENT(Arranger, Component)
  FIELDS(OnReposition, FIELD_AS(_pivot, "Pivot"), FIELD_AS(_keepHidden, "KeepsHiddenPlaces"), FIELD_AS(_frame, "Frame"))
  METHODS(Reposition, RepositionLater)
};

NAMED_ENUM(GridDirection, Horizontal, Vertical)

// Equal cells. The pivot is the corner or side at which the origin lies.
class Grid : public Arranger {
 public:
  void Reposition() override;
  Vec2 CellSize() const { return {_cellWidth, _cellHeight}; }
  void SetCellSize(const Vec2& size);
  // Cells in a row, or in a column when it grows vertically. 0 = no limit.
  int MaxPerLine() const { return _maxPerLine; }
  void SetMaxPerLine(int count) { _maxPerLine = count; }
  GridDirection Direction() const { return _direction; }
  void SetDirection(GridDirection direction) { _direction = direction; }

 private:
  void RepositionInFrame(const Vec2& frame);

  // In a frame, 0 = a share of its width or height.
  float _cellWidth = 200;
  float _cellHeight = 200;
  bool _wraps = false;  // a line has as many cells as fit into the frame
  int _maxPerLine = 0;
  GridDirection _direction = GridDirection::Horizontal;

  COMPONENT(Grid, Arranger)
  FIELDS(FIELD_AS(_cellWidth, "CellWidth"), FIELD_AS(_cellHeight, "CellHeight"), FIELD_AS(_maxPerLine, "MaxPerLine"),
         FIELD_AS(_direction, "Direction"), FIELD_AS(_wraps, "Wraps"))
};

// Rows as high and columns as wide as their largest child.
class TableLayout : public Arranger {
 public:
  void Reposition() override;
  // 0 = one row.
  int Columns() const { return _columns; }
  void SetColumns(int columns) { _columns = columns; }
  Vec2 Padding() const { return _padding; }
  void SetPadding(const Vec2& padding) { _padding = padding; }

 private:
  int _columns = 1;
  Vec2 _padding;

  COMPONENT(TableLayout, Arranger)
  FIELDS(FIELD_AS(_columns, "Columns"), FIELD_AS(_padding, "Padding"))
};

}  // namespace engine
