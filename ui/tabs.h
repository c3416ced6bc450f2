// Tabs: each button shows its page and hides the others. A child called "Off" covers the button while its page is closed.
#pragma once
#include "engine/component.h"

class UITaps : public Component {
 public:
  struct Items {
    std::vector<Node> TapButtons, TapObject;  // the button and the content of each page
  } ItemList;
  Color DefaultButtonColor, EnableButtonColor{0xC9, 0xB8, 0xF5};  // for the button of the open tab, for the others
  int StartIndex = 0;

  void init();  // binds the buttons and opens the first tab
  void TapButton(int index);
  Node GetObject(int index) const;

  void read(const Attributes& attributes) override;  // tabs="Tab1/Page1 Tab2/Page2" start="0" open="FFFFFF" closed="C9B8F5"
  void awake() override;
  void ready() override { init(); }

 private:
  std::string tabs_;
};
