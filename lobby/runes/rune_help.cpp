#include "rune_help.h"

#include "ui/swipe_page.h"
#include "ui/windows.h"

namespace ProcessButton {
namespace {

Window RuneTutorial{Lasts::page};

}  // namespace

void HelpPopupRune() {
  openWindow(RuneTutorial, "Tutorial/RuneTutorial");
  const Node help = RuneTutorial.find("AllTuto"), close = RuneTutorial.find("BtnClose");
  const auto pages = help.find("Scroll").get<UISwipePage>();
  pages->speed = 10;
  pages->lastPage = [close] { close.show(); };
  pages->setPages(help.find("Scroll/Grid").childCount(), help.find("PackPage"), help.find("Arrows"));
}

}  // namespace ProcessButton
