// Textures that hold all visible pictures side by side, sprites and letters alike, so that a whole screen needs very few
// draw calls. A picture is added when it is first shown. When the pages are full, they are emptied.
#pragma once
#include "atlas.h"

struct SDL_Renderer;
struct SDL_Texture;

class Pages {
 public:
  static constexpr int width = 4096, height = 4096;  // many phones don't support larger textures

  explicit Pages(SDL_Renderer* renderer);
  ~Pages();
  Pages(const Pages&) = delete;

  // Returns where the picture is, and adds it if necessary. `mipLevel` says how many times its size is halved. Null if the
  // pages are full.
  const Picture::TexturePosition* place(const Picture& picture, int mipLevel);
  void clear();  // empties the pages; all earlier places become invalid
  SDL_Texture* texture(int page) const { return pages_[size_t(page)].texture; }

 private:
  struct Shelf {
    int y, height, used;
  };
  struct Page {
    SDL_Texture* texture;
    std::vector<Shelf> shelves;
  };
  bool find(int w, int h, Picture::TexturePosition& place);

  std::array<Page, 2> pages_;  // created at the start, as creating one takes a while
  uint32_t generation_ = 0;
};
