// Pictures by name. An atlas holds the sprites of one folder. Each sprite is compressed on its own, so opening an atlas is
// cheap, and only sprites that are shown get unpacked.
#pragma once
#include "files.h"
#include "geometry.h"

struct Slices {  // widths of the edges, in units, that keep their size when the picture is stretched
  float left = 0, top = 0, right = 0, bottom = 0;
  bool operator==(const Slices&) const = default;
};

struct Pixels {  // rows from the top; 0xAARRGGBB, with the colours premultiplied by alpha
  int width = 0, height = 0;
  std::vector<uint32_t> data;
};

struct Picture {
  static constexpr int density = 2;  // pixels per unit: sharp on phones

  int width = 0, height = 0;  // in pixels
  struct {
    int x = 0, y = 0, width = 0, height = 0;
  } visibleBox;  // the box around all visible pixels
  Slices slices;
  std::string_view packed;            // the compressed pixels of that box
  std::shared_ptr<const void> owner;  // keeps the packed bytes alive

  // Where the picture lies in the texture pages: in full size and in each halved size. Pages fills this in, and all copies
  // of the picture share it.
  struct TexturePosition {
    uint32_t generation = 0;
    uint16_t page = 0, x = 0, y = 0;
  };
  std::shared_ptr<std::array<TexturePosition, 4>> texturePositions = std::make_shared<std::array<TexturePosition, 4>>();

  Vec2 size() const { return Vec2{float(width), float(height)} / density; }  // in units
  Pixels unpack() const;
};

Picture pack(const Pixels& pixels, int effort = 1);  // effort: of the compression, 1 to 19
Picture readPng(std::string_view bytes, int effort = 1);

namespace Atlases {

// Builds an atlas from PNG files drawn at twice the design size. File names become sprite names. `slices` has a line for
// each sprite with slices: name, left, top, right, bottom.
std::string pack(const std::vector<files::Path>& pictures, std::string_view slices);

// Replaces any atlas of the same name. The owner keeps the bytes alive; without an owner they are copied.
void add(std::string_view name, std::string_view packed, std::shared_ptr<const void> owner = nullptr);
void remove(std::string_view name);

// Without an atlas name, all atlases are searched. Atlas names ignore letter case. Null if the sprite is missing, which
// find() logs once. The pointer is valid until `version` changes.
const Picture* find(std::string_view atlas, std::string_view sprite);
const Picture* findOptional(std::string_view atlas, std::string_view sprite);
std::vector<std::string> names(std::string_view atlas, std::string_view prefix);  // "walk_2" comes before "walk_10"
inline uint32_t version = 1;  // increases when an atlas is added or removed

}  // namespace Atlases
