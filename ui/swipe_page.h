// Turns its scroll view page by page: a swipe to the left shows the next one.
#pragma once
#include "engine/component.h"

class UISwipePage : public Component {
 public:
  int maxPage = 1, curPage = 1;
  float pageWidth = 720, speed = 5;
  NotCopied<std::function<void()>> lastPage;  // called when the last page opens

  // `dots` has a child "1", "2" ... for each page, and "PackSelect" to mark the open one. `arrows` has "ArrowLeft" and
  // "ArrowRight".
  void setPages(int count, Node dots, Node arrows = {});
  void turnTo(int page);
  void read(const Attributes& attributes) override;  // pages="3" page-width="720"
  void ready() override;

 private:
  Node dots_, arrows_;
  float grabbedAt_ = 0;  // the view's offset when the swipe began
};
