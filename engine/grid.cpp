/*
 * Places a node's children in rows or columns of equal cells around a pivot, working everything
 * out anew from the current children at each call.
 */
#include "grid.h"

#include "scroll_view.h"

namespace {
const Registered<Grid> registered("Grid");
}

void Grid::read(const Attributes& attributes) {
  cell = attributes.pair("cell", cell);
  perLine = int(attributes.number("per-line", float(perLine)));
  columns = attributes.flag("columns", columns);
  keepsHidden = attributes.flag("keeps-hidden", keepsHidden);
  pivot = attributes.pair("pivot", pivot);
}

std::vector<Node> Grid::cells() const {
  std::vector<Node> cells = node().children();
  if (!keepsHidden) std::erase_if(cells, [](Node child) { return !child.shown(); });
  return cells;
}

void Grid::reposition() {
  const std::vector<Node> all = cells();
  // Comes before the check for no cells, so the view also hears when the last one goes.
  if (const auto view = node().getAbove<ScrollView>()) view->contentChanged();
  if (all.empty()) return;
  const int count = int(all.size()), line = perLine > 0 ? std::min(perLine, count) : count;
  // Rounds up: 5 cells at 3 per line need 2 lines.
  const int lines = (count + line - 1) / line, across = columns ? lines : line, down = columns ? line : lines;
  const Vec2 corner{-pivot.x * float(across) * cell.x, (1 - pivot.y) * float(down) * cell.y};
  for (int i = 0; i < count; ++i) {
    // With 3 per row, cell 4 gets x 1 and y 1. Adding 0.5 leads to the cell's middle.
    const int x = columns ? i / line : i % line, y = columns ? i % line : i / line;
    all[size_t(i)].place(corner + Vec2{(float(x) + 0.5f) * cell.x, -(float(y) + 0.5f) * cell.y});
  }
}
