#include "panel.h"

#include "tree.h"

namespace {
const Registered<Panel> registered("Panel");
}

void Panel::setOffset(Vec2 offset) {
  offset_ = offset;
  needsRedraw = true;
}

void Panel::read(const Attributes& attributes) {
  size = attributes.pair("clip", size);
  offset_ = attributes.pair("offset", offset_);
}
