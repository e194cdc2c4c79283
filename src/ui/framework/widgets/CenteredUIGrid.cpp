/*
 * Places the active children row by row, going down from y 0, with each row centred on x 0.
 */
#include "ui/framework/widgets/CenteredUIGrid.h"

#include <algorithm>

REGISTER(CenteredUIGrid)

void CenteredUIGrid::Reposition() {
  std::vector<engine::Object*> shown;
  for (const std::unique_ptr<engine::Object>& child : Owner().Children()) {
    if (child->ActiveSelf()) {
      shown.push_back(child.get());
    }
  }
  const int count = static_cast<int>(shown.size());
  // A count of 0 or less would break the division below.
  const int columns = std::max(columnsCount, 1);
  for (int i = 0; i < count; ++i) {
    const int row = i / columns;
    const int inRow = std::min(columns, count - row * columns);
    // Five children in three columns of width 100 stand at x -100, 0 and 100, then the last two at
    // -50 and 50.
    const float column = static_cast<float>(i % columns) - static_cast<float>(inRow - 1) / 2;
    shown[static_cast<std::size_t>(i)]->SetLocalPosition(
        {cellSize.x * column, -cellSize.y * static_cast<float>(row), 0});
  }
}
