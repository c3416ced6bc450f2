#include "swipe_page.h"

#include "click_binding.h"
#include "engine/format.h"
#include "engine/scroll_view.h"

namespace {
const Registered<UISwipePage> registered("UISwipePage");
}

void UISwipePage::read(const Attributes& attributes) {
  maxPage = int(attributes.number("pages", float(maxPage)));
  pageWidth = attributes.number("page-width", pageWidth);
}

void UISwipePage::ready() {
  const auto view = node().get<ScrollView>();
  if (!view) throw std::runtime_error("pages need a scroll view on \"" + node().name() + "\"");
  view->onDragBegin = [this, view] { grabbedAt_ = view->offset().x; };
  view->onDragEnd = [this, view] {
    constexpr float minSwipe = 10;  // shorter swipes don't turn the page
    const float distance = view->offset().x - grabbedAt_;
    turnTo(curPage + (distance < -minSwipe) - (distance > minSwipe));
  };
}

void UISwipePage::setPages(int count, Node dots, Node arrows) {
  maxPage = std::max(count, 1);
  dots_ = dots;
  for (const Node dot : dots.children()) dot.show(count > 1 && readInt(dot.name()).value_or(0) <= count);
  arrows_ = arrows;
  if (arrows)
    for (const auto& [name, step] : {std::pair("ArrowLeft", -1), std::pair("ArrowRight", 1)})
      ProcessButton::onClick(arrows.find(name), [this, step] { turnTo(curPage + step); });
  turnTo(curPage);
}

void UISwipePage::turnTo(int page) {
  curPage = std::clamp(page, 1, maxPage);
  if (dots_) dots_.find("PackSelect").place(dots_.find(std::to_string(curPage)).position());
  if (arrows_) {
    arrows_.show("ArrowLeft", curPage > 1);
    arrows_.show("ArrowRight", curPage < maxPage);
  }
  node().get<ScrollView>()->springTo({-pageWidth * float(curPage - 1), 0}, speed);
  if (curPage == maxPage && *lastPage) (*lastPage)();
}
