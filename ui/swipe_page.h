// Turns its scroll view page by page: a swipe to the left shows the next one.
#pragma once
#include "engine/component.h"

class UISwipePage : public Component {
 public:
  int maxPage = 1, curPage = 1;
  float pageWidth = 720;
  Own<std::function<void()>> lastPage;  // the last one is shown

  void setPages(int count, Node dots);  // "1", "2" ... for each page, and "PackSelect" on that of the open one
  void turnTo(int page);
  void read(const Attributes& attributes) override;  // pages="3" page-width="720"
  void ready() override;

 private:
  Node dots_;
};
