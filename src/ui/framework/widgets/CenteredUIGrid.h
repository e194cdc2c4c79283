#pragma once

#include "engine/core/Component.h"
#include "engine/math/Vectors.h"

// Lays out its active children in rows, each centred by itself.
// The game itself doesn't use it: engine::Grid does the job.
class CenteredUIGrid : public engine::Component {
 public:
  void Reposition();

 private:
  engine::Vec2 cellSize{100, 100};
  int columnsCount = 3;

  COMPONENT(CenteredUIGrid, engine::Component)
  FIELDS(cellSize, columnsCount)
  METHODS(Reposition)
};
