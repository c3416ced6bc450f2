#include "tabs.h"

#include "click_binding.h"
#include "engine/format.h"
#include "engine/widget.h"

namespace {
const Registered<UITaps> registered("UITaps");
}

void UITaps::read(const Attributes& attributes) {
  tabs_ = attributes.text("tabs");
  StartIndex = int(attributes.number("start"));
  DefaultButtonColor = attributes.color("open", DefaultButtonColor);
  EnableButtonColor = attributes.color("closed", EnableButtonColor);
}

void UITaps::awake() {
  if (tabs_.empty()) return;
  ItemList = {};
  for (const auto tab : split(tabs_, ' ')) {
    const auto names = split(tab, '/');
    ItemList.TapButtons.push_back(node().find(names[0]));
    ItemList.TapObject.push_back(names.size() > 1 ? node().find(names[1]) : Node());
  }
}

void UITaps::init() {
  for (size_t i = 0; i < ItemList.TapButtons.size(); ++i)
    ProcessButton::onClick(ItemList.TapButtons[i], [this, i] { TapButton(int(i)); });
  TapButton(StartIndex);
}

void UITaps::TapButton(int index) {
  const int count = int(ItemList.TapButtons.size());
  if (index < 0 || index >= count) return;
  for (int i = 0; i < count; ++i) {
    if (const auto picture = ItemList.TapButtons[size_t(i)].get<Widget>())
      picture->setColor(i == index ? DefaultButtonColor : EnableButtonColor);
    ItemList.TapButtons[size_t(i)].findOptional("Off").show(i != index);
    GetObject(i).show(i == index);
  }
}

Node UITaps::GetObject(int index) const {
  return index >= 0 && size_t(index) < ItemList.TapObject.size() ? ItemList.TapObject[size_t(index)] : Node();
}
