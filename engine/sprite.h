// A picture from an atlas: plain, stretched between its slices, tiled, or filled up to a share.
#pragma once
#include "atlas.h"
#include "widget.h"

class Sprite : public Widget {
 public:
  enum class Mode { simple, sliced, tiled };  // default: sliced if the picture has slices
  enum class FillDirection { right, left, up, down };

  const std::string& atlas() const { return atlas_; }
  const std::string& sprite() const { return sprite_; }
  void setSprite(std::string_view sprite);
  void setSprite(std::string_view atlas, std::string_view sprite);  // empty atlas: searches all of them
  const Picture* picture() const;                                   // null if there is none
  Vec2 designSize() const { return picture() ? picture()->size() : Vec2(); }
  void fit() { resize(designSize()); }

  float fill() const { return fill_; }
  void setFill(float share);  // 0 to 1; NaN counts as 0
  void setMode(Mode mode);
  void flip(bool horizontally, bool vertically = false);
  void setBottomColor(std::optional<Color> color);  // makes a gradient: color() at the top, this one at the bottom
  void setAdditive(bool on);                        // brightens what lies below
  bool isAdditive() const { return additive_; }

  void draw(Canvas& canvas) const override;

  // sprite="icon_gold" atlas="Main" mode="simple" fill="0.4" way="up" flip="x" lower="7B55E6" light="yes". Without a size,
  // it is as large as its picture.
  void read(const Attributes& attributes) override;

 private:
  std::string atlas_, sprite_;
  Mode mode_ = Mode::sliced;
  FillDirection way_ = FillDirection::right;
  float fill_ = 1;
  bool flipX_ = false, flipY_ = false, additive_ = false;
  std::optional<Color> bottom_;
  mutable const Picture* picture_ = nullptr;
  mutable uint32_t version_ = 0;  // Atlases::version when the picture was looked up
};
