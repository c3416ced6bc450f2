#include "scroll_list.h"

#include "engine/touch.h"

namespace {
const Registered<ScrollWrapper> registered("ScrollWrapper");
}

void ScrollWrapper::read(const Attributes& attributes) {
  cell = attributes.pair("cell", cell);
  perLine = std::max(int(attributes.number("per-line", float(perLine))), 1);
}

void ScrollWrapper::SpawnNewList(std::string_view itemTemplate, int dataSize, float defaultProgress) {
  Clear();
  const auto scroll = view();
  const Node original = templateNamed(itemTemplate);
  if (!scroll || !original || scroll->across == scroll->upright) return;
  const Vec2 window = scroll.node().get<Panel>()->size;
  const float visibleLines = scroll->across ? window.x / std::abs(cell.x) : window.y / std::abs(cell.y);
  lines_.resize(size_t(visibleLines) + 5);
  for (Line& line : lines_)
    for (int i = 0; i < perLine; ++i) {
      const Node item = instantiate(original, node());
      if (const auto touch = item.get<TouchArea>()) touch->clicks.add([this, item] { click(item); });
      line.items.push_back(item);
    }
  Resize(dataSize);
  SetProgress(defaultProgress);
}

void ScrollWrapper::Resize(int dataSize) {
  dataSize_ = std::max(dataSize, 0);
  if (lines_.empty()) return;
  for (Line& line : lines_) fill(line, -1);
  RefreshAllItems();
  view()->clampToEnds(true);
}

void ScrollWrapper::RefreshAllItems() {
  if (lines_.empty()) return;
  fill(lines_[0], dataLines() > 0 ? 0 : -1);
  fill(lines_[1], dataLines() > 1 ? dataLines() - 1 : -1);
  updateLines(true);
}

void ScrollWrapper::fill(Line& line, int index) {
  line.index = index;
  const bool across = view()->across;
  for (int i = 0; i < perLine; ++i) {
    const Node item = line.items[size_t(i)];
    const int data = index * perLine + i;
    const bool used = index >= 0 && data < dataSize_;
    item.show(used);
    if (!used) continue;
    item.place(across ? Vec2{cell.x * float(index), cell.y * float(i)} : Vec2{cell.x * float(i), cell.y * float(index)});
    if (*onItemRefresh) (*onItemRefresh)(item, data);
  }
}

void ScrollWrapper::updateLines(bool isForced) {
  const int middleLines = int(lines_.size()) - 2, used = std::min(dataLines() - 2, middleLines);
  const auto scroll = view();
  if (used < 1 || !scroll) return;
  const Rect window = scroll.node().get<Panel>()->box();
  const Vec2 at = node().position();
  const float scrolledLines = scroll->across ? ((cell.x > 0 ? window.x : window.x + window.w) - at.x) / cell.x
                                             : ((cell.y > 0 ? window.y : window.y + window.h) - at.y) / cell.y;
  const int first = std::clamp(int(std::floor(scrolledLines)), 1, dataLines() - 1 - used);
  if (!isForced && first == start_) return;
  start_ = first;
  for (int index = first; index < first + used; ++index) {
    Line& line = lines_[size_t(2 + (index - 1) % middleLines)];
    if (isForced || line.index != index) fill(line, index);
  }
}

void ScrollWrapper::lateUpdate() { updateLines(false); }

Node ScrollWrapper::GetItem(int dataIndex) const {
  if (dataIndex < 0 || dataIndex >= dataSize_) return {};
  const auto line = std::ranges::find(lines_, dataIndex / perLine, &Line::index);
  return line == lines_.end() ? Node() : line->items[size_t(dataIndex % perLine)];
}

void ScrollWrapper::ClickSpecifiedItem(int dataIndex) {
  if (const Node item = GetItem(dataIndex); item && *onItemClick) (*onItemClick)(item, dataIndex);
}

void ScrollWrapper::click(Node item) {
  for (const Line& line : lines_)
    for (int i = 0; i < perLine; ++i)
      if (line.index >= 0 && line.items[size_t(i)] == item) return ClickSpecifiedItem(line.index * perLine + i);
}

void ScrollWrapper::SetProgress(float progress) {
  if (const auto scroll = view()) scroll->jumpTo(progress);
  updateLines(false);
}

void ScrollWrapper::Clear() {
  for (const Line& line : lines_)
    for (const Node item : line.items) destroy(item);
  lines_.clear();
  dataSize_ = 0;
  start_ = -1;
}
