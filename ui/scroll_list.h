// Long lists: only as many items exist as are seen, and a few spare ones. While the player scrolls, those that leave the
// view come back at the other end with the data of their new place. It stands on the object below a scroll view that
// holds the items.
#pragma once
#include "engine/component.h"
#include "engine/scroll_view.h"

class ScrollWrapper : public Component {
 public:
  using OnItemRefresh = std::function<void(Node item, int dataIndex)>;
  Own<OnItemRefresh> onItemRefresh, onItemClick;
  Vec2 cell{200, -200};  // from one item to the next; lines go down when the height is below 0
  int perLine = 1;

  void SpawnNewList(std::string_view itemTemplate, int dataSize, float defaultProgress = 0);
  void Resize(int dataSize);
  void RefreshAllItems();
  void ClickSpecifiedItem(int dataIndex);
  Node GetItem(int dataIndex) const;  // none when it isn't
  void SetProgress(float progress);   // 0 is the start, 1 the end
  void Clear();

  void read(const Attributes& attributes) override;  // cell="w h" per-line="2"
  void lateUpdate() override;

 private:
  struct Line {
    int index = -1;  // which line of the data it shows
    std::vector<Node> items;
  };
  Ref<ScrollView> view() const { return node().getAbove<ScrollView>(); }
  int dataLines() const { return (dataSize_ + perLine - 1) / perLine; }
  void fill(Line& line, int index);
  void updateLines(bool isForced);
  void click(Node item);

  // The first and the last line of the data always exist, so that the view knows how far it goes. The others take turns.
  std::vector<Line> lines_;
  int dataSize_ = 0, start_ = -1;
};
