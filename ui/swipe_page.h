// Turns its scroll view page by page: a swipe to the left shows the next one.
#pragma once
#include "engine/component.h"

class UISwipePage : public Component {
 public:
  int maxPage = 1, curPage = 1;
  float pageWidth = 720, speed = 5;
  Own<std::function<void()>> lastPage;  // the last one is shown

  // The dots are called "1", "2" ... for each page, and "PackSelect" lies on that of the open one. "ArrowLeft" and
  // "ArrowRight" turn a page.
  void setPages(int count, Node dots, Node arrows = {});
  void turnTo(int page);
  void read(const Attributes& attributes) override;  // pages="3" page-width="720"
  void ready() override;

 private:
  Node dots_, arrows_;
  float grabbedAt_ = 0;  // which may be on the way to a page
};
