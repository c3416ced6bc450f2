// Something that an object shows. A widget has a size around its pivot, and a colour that tints it. The object's alpha
// applies, too.
#pragma once
#include "component.h"

class Canvas;  // what widgets draw on (canvas.h)

class Widget : public Component {
 public:
  Vec2 size() const { return size_; }
  void resize(Vec2 size);
  Vec2 pivot() const { return pivot_; }  // as a share of the size: (0.5, 0.5) is the middle, (0, 1) the upper left
  void setPivot(Vec2 pivot);
  Color color() const { return color_; }
  void setColor(Color color);
  Rect box() const { return {-pivot_.x * size_.x, -pivot_.y * size_.y, size_.x, size_.y}; }  // in its own units

  virtual void draw(Canvas& canvas) const = 0;  // in its own units

  void read(const Attributes& attributes) override;  // size="w h" (or width, height) pivot="x y" color="FFC93A"

 protected:
  virtual void sizeChanged() {}

 private:
  Vec2 size_{100, 100}, pivot_{0.5f, 0.5f};
  Color color_;
};
