// A long list with few objects: an item that scrolls out of view appears again at the other end, with other data. Add this
// component to the object that holds the items, below a scroll view.
#pragma once
#include "engine/component.h"
#include "engine/scroll_view.h"

class ScrollWrapper : public Component {
 public:
  using OnItemRefresh = std::function<void(Node item, int dataIndex)>;
  NotCopied<OnItemRefresh> onItemRefresh, onItemClick;
  Vec2 cell{200, -200};  // the distance from one item to the next; with a negative y, lines go down
  int perLine = 1;

  void SpawnNewList(std::string_view itemTemplate, int dataSize, float defaultProgress = 0);
  void Resize(int dataSize);
  void RefreshAllItems();
  void ClickSpecifiedItem(int dataIndex);
  Node GetItem(int dataIndex) const;  // none if no object shows this item now
  void SetProgress(float progress);   // 0 is the start, 1 the end
  void Clear();

  void read(const Attributes& attributes) override;  // cell="w h" per-line="2"
  void lateUpdate() override;

 private:
  struct Line {
    int index = -1;  // the line of the data that it shows; -1 for none
    std::vector<Node> items;
  };
  Ref<ScrollView> view() const { return node().getAbove<ScrollView>(); }
  int dataLines() const { return (dataSize_ + perLine - 1) / perLine; }
  void fill(Line& line, int index);
  void updateLines(bool isForced);
  void click(Node item);

  // The first two always show the first and the last line of the data, so that the scroll view knows the length of the list.
  std::vector<Line> lines_;
  int dataSize_ = 0, start_ = -1;
};
