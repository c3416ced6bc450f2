#include "atlas.h"

#include <SDL_image.h>
#include <zstd.h>

#include <sstream>

#include "format.h"
#include "tree.h"

namespace {

struct Surface {
  SDL_Surface* s;
  explicit Surface(SDL_Surface* surface) : s(surface) {
    if (!s) throw std::runtime_error(std::string("a picture can't be read: ") + SDL_GetError());
  }
  ~Surface() { SDL_FreeSurface(s); }
};

uint32_t premultiplied(uint32_t pixel) {
  const uint32_t alpha = pixel >> 24;
  const auto channel = [&](int shift) { return (((pixel >> shift & 255) * alpha + 127) / 255) << shift; };
  return alpha << 24 | channel(16) | channel(8) | channel(0);
}

// Replaces each pixel by its difference from the one above, so that plain areas and gradients compress well.
void subtractAbove(std::string& bytes, size_t row) {
  for (size_t i = bytes.size(); i-- > row;) bytes[i] = char(bytes[i] - bytes[i - row]);
}

void addAbove(char* bytes, size_t size, size_t row) {
  for (size_t y = row; y < size; y += row)
    for (size_t x = 0; x < row; ++x) bytes[y + x] = char(bytes[y + x] + bytes[y + x - row]);
}

std::map<std::string, Slices> readSlices(std::string_view text) {
  std::map<std::string, Slices> result;
  std::istringstream lines{std::string(text)};
  for (std::string line; std::getline(lines, line);) {
    if (line.empty()) continue;
    std::istringstream words(line);
    std::string name;
    Slices s;
    if (!(words >> name >> s.left >> s.top >> s.right >> s.bottom))
      throw std::runtime_error("slices need a name and four numbers: \"" + line + "\"");
    result[name] = s;
  }
  return result;
}

using Sprites = std::map<std::string, Picture, std::less<>>;
std::map<std::string, Sprites, std::less<>> atlases;

const char* const header = "glimmerton atlas 1";

Sprites read(std::string_view bytes, const std::shared_ptr<const void>& owner) {
  const size_t end = bytes.find("\n\n");
  std::istringstream index{std::string(bytes.substr(0, end))};
  std::string line;
  if (end == std::string_view::npos || !std::getline(index, line) || line != header)
    throw std::runtime_error("this is not an atlas");
  bytes.remove_prefix(end + 2);
  Sprites sprites;
  while (std::getline(index, line)) {
    std::istringstream words(line);
    Picture p;
    std::string name;
    size_t size = 0;
    words >> p.width >> p.height >> p.visibleBox.x >> p.visibleBox.y >> p.visibleBox.width >> p.visibleBox.height >>
        p.slices.left >> p.slices.top >> p.slices.right >> p.slices.bottom >> size >> std::ws;
    if (!std::getline(words, name) || size > bytes.size()) throw std::runtime_error("the atlas is damaged");
    p.packed = bytes.substr(0, size);
    p.owner = owner;
    bytes.remove_prefix(size);
    sprites.emplace(std::move(name), std::move(p));
  }
  return sprites;
}

}  // namespace

Pixels Picture::unpack() const {
  Pixels pixels{visibleBox.width, visibleBox.height,
                std::vector<uint32_t>(size_t(visibleBox.width) * size_t(visibleBox.height))};
  const size_t size = pixels.data.size() * 4;
  char* bytes = reinterpret_cast<char*>(pixels.data.data());
  if (size == 0) return pixels;
  if (ZSTD_decompress(bytes, size, packed.data(), packed.size()) != size) throw std::runtime_error("a picture is damaged");
  addAbove(bytes, size, size_t(visibleBox.width) * 4);
  return pixels;
}

Picture pack(const Pixels& pixels, int effort) {
  const int w = pixels.width, h = pixels.height;
  const auto row = [&](int y) { return pixels.data.data() + size_t(y) * size_t(w); };
  const auto visible = [](uint32_t pixel) { return pixel != 0; };
  Picture picture{w, h};
  int left = w, right = 0, top = h, bottom = 0;
  for (int y = 0; y < h; ++y) {
    const int first = int(std::find_if(row(y), row(y) + w, visible) - row(y));
    if (first == w) continue;
    int last = w;
    while (!visible(row(y)[last - 1])) --last;
    left = std::min(left, first), right = std::max(right, last);
    top = std::min(top, y), bottom = y + 1;
  }
  if (right == 0) return picture;
  picture.visibleBox = {left, top, right - left, bottom - top};
  const size_t line = size_t(right - left) * 4;
  std::string bytes;
  for (int y = top; y < bottom; ++y) bytes.append(reinterpret_cast<const char*>(row(y) + left), line);
  subtractAbove(bytes, line);
  std::string packed(ZSTD_compressBound(bytes.size()), 0);
  packed.resize(ZSTD_compress(packed.data(), packed.size(), bytes.data(), bytes.size(), effort));
  const auto owner = std::make_shared<const std::string>(packed);  // a copy without unused capacity
  picture.packed = *owner;
  picture.owner = owner;
  return picture;
}

Picture readPng(std::string_view bytes, int effort) {
  const Surface file(IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1));
  const Surface image(SDL_ConvertSurfaceFormat(file.s, SDL_PIXELFORMAT_ARGB8888, 0));
  Pixels pixels{image.s->w, image.s->h, {}};
  pixels.data.reserve(size_t(pixels.width) * size_t(pixels.height));
  for (int y = 0; y < pixels.height; ++y) {
    const auto row = reinterpret_cast<const uint32_t*>(static_cast<const char*>(image.s->pixels) + y * image.s->pitch);
    std::transform(row, row + pixels.width, std::back_inserter(pixels.data), premultiplied);
  }
  return pack(pixels, effort);
}

namespace Atlases {

std::string pack(const std::vector<files::Path>& pictures, std::string_view slices) {
  auto edges = readSlices(slices);
  std::ostringstream index;
  std::string content;
  index << header << '\n';
  for (const files::Path& path : pictures) {
    const std::string name = path.stem().string();
    const Picture p = readPng(files::read(path), 9);
    const Slices s = edges[name];
    edges.erase(name);
    index << p.width << ' ' << p.height << ' ' << p.visibleBox.x << ' ' << p.visibleBox.y << ' ' << p.visibleBox.width << ' '
          << p.visibleBox.height << ' ' << s.left << ' ' << s.top << ' ' << s.right << ' ' << s.bottom << ' '
          << p.packed.size() << ' ' << name << '\n';
    content += p.packed;
  }
  if (!edges.empty()) throw std::runtime_error("slices for a missing sprite: " + edges.begin()->first);
  return index.str() + '\n' + content;
}

void add(std::string_view name, std::string_view packed, std::shared_ptr<const void> owner) {
  if (!owner) {
    const auto copy = std::make_shared<const std::string>(packed);
    packed = *copy;
    owner = copy;
  }
  atlases[lowerCase(name)] = read(packed, owner);
  ++version;
  needsRedraw = true;
}

void remove(std::string_view name) {
  atlases.erase(lowerCase(name));
  ++version;
  needsRedraw = true;
}

const Picture* findOptional(std::string_view atlas, std::string_view sprite) {
  const std::string key = lowerCase(atlas);
  for (const auto& [name, sprites] : atlases) {
    if (!key.empty() && name != key) continue;
    if (const auto found = sprites.find(sprite); found != sprites.end()) return &found->second;
  }
  return nullptr;
}

const Picture* find(std::string_view atlas, std::string_view sprite) {
  if (sprite.empty()) return nullptr;
  const Picture* found = findOptional(atlas, sprite);
  if (!found)
    logs::errorOnce("there is no sprite \"" + std::string(sprite) + "\"" +
                    (atlas.empty() ? "" : " in the atlas \"" + std::string(atlas) + "\""));
  return found;
}

std::vector<std::string> names(std::string_view atlas, std::string_view prefix) {
  const std::string key = lowerCase(atlas);
  std::vector<std::string> found;
  for (const auto& [name, sprites] : atlases)
    if (key.empty() || name == key)
      for (const auto& [sprite, picture] : sprites)
        if (sprite.starts_with(prefix)) found.push_back(sprite);
  std::ranges::stable_sort(found, {}, &std::string::size);
  return found;
}

}  // namespace Atlases
