// The textures in which all that is seen stands side by side, sprites and letters alike, so that a whole
// screen is drawn in one go. They fill as pictures are first seen; when full, they start afresh.
#pragma once
#include "atlas.h"

struct SDL_Renderer;
struct SDL_Texture;

class Pages {
 public:
  static constexpr int width = 4096, height = 4096;  // many phones have no larger textures

  explicit Pages(SDL_Renderer* renderer);
  ~Pages();
  Pages(const Pages&) = delete;

  // A picture in full size, or halved so many times. None: the pages are full.
  const Picture::Placed* place(const Picture& picture, int halvings);
  void startAfresh();  // all are empty, and what was placed no longer is
  SDL_Texture* texture(int page) const { return pages_[size_t(page)].texture; }

 private:
  struct Shelf {
    int y, height, used;
  };
  struct Page {
    SDL_Texture* texture;
    std::vector<Shelf> shelves;
  };
  bool find(int w, int h, Picture::Placed& place);

  std::array<Page, 2> pages_;  // both from the start: making one takes a while
  uint32_t generation_ = 0;
};
