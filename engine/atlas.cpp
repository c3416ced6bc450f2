#include "atlas.h"

#include <SDL_image.h>
#include <zstd.h>

#include <sstream>

#include "tree.h"

namespace {

struct Surface {
  SDL_Surface* s;
  explicit Surface(SDL_Surface* surface) : s(surface) {
    if (!s) throw std::runtime_error(std::string("a picture can't be read: ") + SDL_GetError());
  }
  ~Surface() { SDL_FreeSurface(s); }
};

uint32_t multiplied(uint32_t pixel) {
  const uint32_t alpha = pixel >> 24;
  const auto channel = [&](int shift) { return (((pixel >> shift & 255) * alpha + 127) / 255) << shift; };
  return alpha << 24 | channel(16) | channel(8) | channel(0);
}

std::string bytesOf(const std::vector<uint32_t>& pixels) {
  return {reinterpret_cast<const char*>(pixels.data()), pixels.size() * 4};
}

// Each pixel as its difference from the one above: drawn areas and gradients become long runs.
void subtractAbove(std::string& bytes, size_t row) {
  for (size_t i = bytes.size(); i-- > row;) bytes[i] = char(bytes[i] - bytes[i - row]);
}

void addAbove(char* bytes, size_t size, size_t row) {
  for (size_t y = row; y < size; y += row)
    for (size_t x = 0; x < row; ++x) bytes[y + x] = char(bytes[y + x] + bytes[y + x - row]);
}

std::string compress(std::string bytes, size_t row) {
  std::string filtered = bytes;
  subtractAbove(filtered, row);
  std::string packed(ZSTD_compressBound(filtered.size()), 0);
  const size_t size = ZSTD_compress(packed.data(), packed.size(), filtered.data(), filtered.size(), 9);
  if (ZSTD_isError(size) || size >= bytes.size()) return bytes;
  packed.resize(size);
  return packed;
}

std::string lower(std::string_view text) {
  std::string result(text);
  for (char& c : result)
    if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
  return result;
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

const char* const head = "glimmerton atlas 1";

Sprites read(std::string_view bytes) {
  const size_t end = bytes.find("\n\n");
  std::istringstream index{std::string(bytes.substr(0, end))};
  std::string line;
  if (end == std::string_view::npos || !std::getline(index, line) || line != head)
    throw std::runtime_error("this is no atlas");
  bytes.remove_prefix(end + 2);
  Sprites sprites;
  while (std::getline(index, line)) {
    std::istringstream words(line);
    Picture p;
    std::string name;
    size_t size = 0;
    words >> p.width >> p.height >> p.kept.x >> p.kept.y >> p.kept.width >> p.kept.height >> p.slices.left >>
        p.slices.top >> p.slices.right >> p.slices.bottom >> size >> std::ws;
    if (!std::getline(words, name) || size > bytes.size()) throw std::runtime_error("the atlas is damaged");
    p.packed = bytes.substr(0, size);
    bytes.remove_prefix(size);
    sprites.emplace(std::move(name), std::move(p));
  }
  return sprites;
}

}  // namespace

Pixels Picture::unpack() const {
  Pixels pixels{kept.width, kept.height, std::vector<uint32_t>(size_t(kept.width) * size_t(kept.height))};
  const size_t size = pixels.data.size() * 4;
  char* bytes = reinterpret_cast<char*>(pixels.data.data());
  if (packed.size() == size) {
    std::copy(packed.begin(), packed.end(), bytes);
  } else {
    if (ZSTD_decompress(bytes, size, packed.data(), packed.size()) != size)
      throw std::runtime_error("a picture is damaged");
    addAbove(bytes, size, size_t(kept.width) * 4);
  }
  return pixels;
}

Picture readPng(std::string_view bytes) {
  const Surface file(IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1));
  const Surface image(SDL_ConvertSurfaceFormat(file.s, SDL_PIXELFORMAT_ARGB8888, 0));
  Picture picture{image.s->w, image.s->h};
  const auto row = [&](int y) {
    return reinterpret_cast<const uint32_t*>(static_cast<const char*>(image.s->pixels) + y * image.s->pitch);
  };
  int left = picture.width, right = 0, top = picture.height, bottom = 0;
  for (int y = 0; y < picture.height; ++y)
    for (int x = 0; x < picture.width; ++x)
      if (row(y)[x] >> 24) {
        left = std::min(left, x), right = std::max(right, x + 1);
        top = std::min(top, y), bottom = y + 1;
      }
  if (right == 0) return picture;  // nothing to be seen
  picture.kept = {left, top, right - left, bottom - top};
  std::vector<uint32_t> pixels;
  pixels.reserve(size_t(right - left) * size_t(bottom - top));
  for (int y = top; y < bottom; ++y)
    std::transform(row(y) + left, row(y) + right, std::back_inserter(pixels), multiplied);
  picture.packed = bytesOf(pixels);
  return picture;
}

namespace Atlases {

std::string pack(const std::vector<files::Path>& pictures, std::string_view slices) {
  auto edges = readSlices(slices);
  std::ostringstream index;
  std::string content;
  index << head << '\n';
  for (const files::Path& path : pictures) {
    const std::string name = path.stem().string();
    const Picture p = readPng(files::read(path));
    const std::string packed = compress(p.packed, size_t(p.kept.width) * 4);
    const Slices s = edges[name];
    edges.erase(name);
    index << p.width << ' ' << p.height << ' ' << p.kept.x << ' ' << p.kept.y << ' ' << p.kept.width << ' '
          << p.kept.height << ' ' << s.left << ' ' << s.top << ' ' << s.right << ' ' << s.bottom << ' '
          << packed.size() << ' ' << name << '\n';
    content += packed;
  }
  if (!edges.empty()) throw std::runtime_error("slices for a missing sprite: " + edges.begin()->first);
  return index.str() + '\n' + content;
}

void add(std::string_view name, std::string_view packed) {
  atlases[lower(name)] = read(packed);
  ++version;
  pictureChanged = true;
}

void remove(std::string_view name) {
  atlases.erase(lower(name));
  ++version;
  pictureChanged = true;
}

const Picture* find(std::string_view atlas, std::string_view sprite) {
  if (sprite.empty()) return nullptr;
  const std::string key = lower(atlas);
  for (const auto& [name, sprites] : atlases) {
    if (!key.empty() && name != key) continue;
    if (const auto found = sprites.find(sprite); found != sprites.end()) return &found->second;
  }
  logs::errorOnce("there is no sprite \"" + std::string(sprite) + "\"" +
                  (atlas.empty() ? "" : " in the atlas \"" + std::string(atlas) + "\""));
  return nullptr;
}

}  // namespace Atlases
