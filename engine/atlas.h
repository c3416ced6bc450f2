// Pictures by name. An atlas holds one folder's sprites. Each is packed by itself, so that opening an atlas
// costs next to nothing and only what is seen is ever unpacked.
#pragma once
#include "files.h"
#include "geometry.h"

struct Slices {  // edges, in units, that keep their size when the rest of a picture is stretched
  float left = 0, top = 0, right = 0, bottom = 0;
  bool operator==(const Slices&) const = default;
};

struct Pixels {  // rows from the top, alpha in the highest byte and multiplied into the colours
  int width = 0, height = 0;
  std::vector<uint32_t> data;
};

struct Picture {
  static constexpr int density = 2;  // pixels per unit: sharp on phones

  int width = 0, height = 0;  // in pixels
  struct {
    int x = 0, y = 0, width = 0, height = 0;
  } kept;  // the part that is not wholly transparent
  Slices slices;
  std::string_view packed;            // that part's pixels
  std::shared_ptr<const void> owner;  // of these bytes

  // Where its pixels stand for drawing, in full and in halved sizes: the canvas's own, and shared by all copies.
  struct Placed {
    uint32_t generation = 0;
    uint16_t page = 0, x = 0, y = 0;
  };
  std::shared_ptr<std::array<Placed, 4>> placed = std::make_shared<std::array<Placed, 4>>();

  Vec2 size() const { return Vec2{float(width), float(height)} / density; }  // as designed, in units
  Pixels unpack() const;
};

Picture pack(const Pixels& pixels, int effort = 1);  // 1 to 19
Picture readPng(std::string_view bytes, int effort = 1);

namespace Atlases {

// One atlas from PNG files drawn at twice the design size, named like their sprites. The slices have a line
// for each sprite that has some: its name, left, top, right, bottom.
std::string pack(const std::vector<files::Path>& pictures, std::string_view slices);

// Replaces an atlas of that name. The owner keeps the bytes; without one they are copied.
void add(std::string_view name, std::string_view packed, std::shared_ptr<const void> owner = nullptr);
void remove(std::string_view name);

// Atlas names ignore letter case; without one, all atlases are searched. A missing sprite is logged once and
// gives null. Valid until `version` changes.
const Picture* find(std::string_view atlas, std::string_view sprite);
const Picture* findOptional(std::string_view atlas,
                            std::string_view sprite);                             // where it may rightly be missing
std::vector<std::string> names(std::string_view atlas, std::string_view prefix);  // "walk_2" before "walk_10"
inline uint32_t version = 1;                                                      // counts the changes

}  // namespace Atlases
