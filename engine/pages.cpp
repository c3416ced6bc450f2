#include "pages.h"

#include <SDL_render.h>

namespace {

uint32_t generations = 0;  // counts up for all Pages, so that no generation repeats

uint32_t average(uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
  const auto two = [&](int shift) {
    const auto part = [&](uint32_t pixel) { return pixel >> shift & 0x00FF00FF; };
    return ((part(a) + part(b) + part(c) + part(d) + 0x00020002) >> 2 & 0x00FF00FF) << shift;
  };
  return two(0) | two(8);
}

Pixels halved(const Pixels& from) {
  Pixels to{(from.width + 1) / 2, (from.height + 1) / 2, {}};
  to.data.reserve(size_t(to.width) * size_t(to.height));
  for (int y = 0; y < to.height; ++y) {
    const uint32_t* upper = &from.data[size_t(2 * y) * size_t(from.width)];
    const uint32_t* lower = 2 * y + 1 < from.height ? upper + from.width : upper;
    for (int x = 0; x < to.width; ++x) {
      const int left = 2 * x, right = std::min(left + 1, from.width - 1);
      to.data.push_back(average(upper[left], upper[right], lower[left], lower[right]));
    }
  }
  return to;
}

// Adds a border of one pixel with the colour of its neighbour, because smooth scaling reads a little beyond the edge.
Pixels bordered(const Pixels& from) {
  Pixels to{from.width + 2, from.height + 2, {}};
  to.data.reserve(size_t(to.width) * size_t(to.height));
  for (int y = 0; y < to.height; ++y) {
    const uint32_t* row = &from.data[size_t(std::clamp(y - 1, 0, from.height - 1)) * size_t(from.width)];
    to.data.push_back(row[0]);
    to.data.insert(to.data.end(), row, row + from.width);
    to.data.push_back(row[from.width - 1]);
  }
  return to;
}

SDL_Texture* makeTexture(SDL_Renderer* renderer) {
  SDL_Texture* texture =
      SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, Pages::width, Pages::height);
  if (!texture) throw std::runtime_error(std::string("no memory for pictures: ") + SDL_GetError());
  // Colours are premultiplied by their alpha. So a colour with alpha 0 adds light.
  SDL_SetTextureBlendMode(
      texture, SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                                          SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD));
  SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
  return texture;
}

}  // namespace

Pages::Pages(SDL_Renderer* renderer) {
  for (Page& page : pages_) page.texture = makeTexture(renderer);
  clear();
}

Pages::~Pages() {
  for (const Page& page : pages_) SDL_DestroyTexture(page.texture);
}

void Pages::clear() {
  generation_ = ++generations;
  for (Page& page : pages_) page.shelves.clear();
}

// Finds room on a shelf: a row of pictures, about as tall as the first one. Takes the shelf with the best height, or starts
// a new one if that would waste too much.
bool Pages::find(int w, int h, Picture::TexturePosition& place) {
  for (size_t i = 0; i < pages_.size(); ++i) {
    auto& shelves = pages_[i].shelves;
    Shelf* best = nullptr;
    for (Shelf& shelf : shelves)
      if (shelf.height >= h && shelf.used + w <= width && (!best || shelf.height < best->height)) best = &shelf;
    const int top = shelves.empty() ? 0 : shelves.back().y + shelves.back().height;
    const int rounded = (h + 7) / 8 * 8;
    if ((!best || best->height > rounded + rounded / 4) && top + rounded <= height && w <= width)
      best = &shelves.emplace_back(Shelf{top, rounded, 0});
    if (!best) continue;
    place = {generation_, uint16_t(i), uint16_t(best->used + 1), uint16_t(best->y + 1)};
    best->used += w;
    return true;
  }
  return false;
}

const Picture::TexturePosition* Pages::place(const Picture& picture, int mipLevel) {
  Picture::TexturePosition& place = (*picture.texturePositions)[size_t(mipLevel)];
  if (place.generation == generation_) return &place;
  const int w = (picture.visibleBox.width + (1 << mipLevel) - 1) >> mipLevel;
  const int h = (picture.visibleBox.height + (1 << mipLevel) - 1) >> mipLevel;
  Picture::TexturePosition found;
  if (!find(w + 2, h + 2, found)) return nullptr;
  Pixels pixels = picture.unpack();
  for (int i = 0; i < mipLevel; ++i) pixels = halved(pixels);
  pixels = bordered(pixels);
  const SDL_Rect box{found.x - 1, found.y - 1, pixels.width, pixels.height};
  SDL_UpdateTexture(texture(found.page), &box, pixels.data.data(), pixels.width * 4);
  place = found;
  return &place;
}
