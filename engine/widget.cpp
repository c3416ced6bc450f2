#include "widget.h"

#include "tree.h"

void Widget::resize(Vec2 size) {
  if (size_ == size) return;
  size_ = size;
  needsRedraw = true;
  sizeChanged();
}

void Widget::setPivot(Vec2 pivot) {
  pivot_ = pivot;
  needsRedraw = true;
}

void Widget::setColor(Color color) {
  if (color_ == color) return;
  color_ = color;
  needsRedraw = true;
}

void Widget::read(const Attributes& attributes) {
  size_ = attributes.size(size_);
  pivot_ = attributes.pair("pivot", pivot_);
  color_ = attributes.color("color", color_);
}
