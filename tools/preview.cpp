// preview Folder/Name picture.png: draws a template in front of the lobby's land, as it looks after it has opened.
//   --hidden    also draws objects that are hidden at first
//   --text      with sample texts in place of those that code sets
//   --korean, --japanese
// preview --at=0,0.1,0.3 effect/Fusion_a01 effect/Shoot_lv01 picture.png: draws templates on the tiles of a board, as they
// look after each of these times in seconds.
#include <SDL_stdinc.h>

#include <iostream>

#include "core/plain_content.h"
#include "engine/display.h"
#include "engine/format.h"
#include "engine/loop.h"
#include "engine/sprite.h"
#include "engine/templates.h"

namespace {

void showAll(Node node) {
  node.show();
  for (const Node child : node.children()) showAll(child);
}

void cover(std::string_view picture, Vec2 size, Color tint = {}) {
  const auto land = create("land").add<Sprite>();
  land->setSprite(picture);
  land->setColor(tint);
  land->resize(size);
}

Node show(std::string_view name, bool includeHidden) {
  const Node node = instantiate(name);
  if (!node) throw std::runtime_error("there is no such template");
  if (includeHidden) showAll(node);
  return node;
}

// Draws a row for each template and a column for each moment. All are drawn at the same time, so later moments start
// earlier.
void showMoments(const std::vector<std::string>& names, std::string_view moments, bool includeHidden) {
  const auto ticksTo = [](std::string_view seconds) { return int(std::lround(parseFloat(seconds) * 60)); };
  const auto columns = split(moments, ',');
  const Vec2 cell{720.f / float(columns.size()), 1280.f / float(names.size())};
  const auto place = [&](Node node, size_t row, size_t column) {
    node.place({(float(column) + 0.5f) * cell.x - 360, 640 - (float(row) + 0.5f) * cell.y});
  };
  cover("fx_cover", {900, 1600}, parseColor("43309A"));
  for (size_t row = 0; row < names.size(); ++row)
    for (size_t column = 0; column < columns.size(); ++column) {
      const auto tile = create("tile").add<Sprite>();
      tile->setSprite("tile");
      tile->fit();
      place(tile->node(), row, column);
    }
  for (int left = ticksTo(columns.back()); left >= 0; --left) {
    for (size_t row = 0; row < names.size(); ++row)
      for (size_t column = 0; column < columns.size(); ++column)
        if (ticksTo(columns[column]) == left) place(show(names[row], includeHidden), row, column);
    Loop::tick();
  }
}

}  // namespace

int main(int argc, char** argv) {
  std::vector<std::string> names, options;
  for (const std::string word : std::span(argv + 1, argv + argc)) (word.starts_with("--") ? options : names).push_back(word);
  const auto given = [&](std::string_view option) { return std::ranges::find(options, option) != options.end(); };
  if (names.size() < 2) return std::cerr << "preview Folder/Name picture.png [--hidden] [--text] [--at=0,0.1]\n", 2;
  const std::string picture = names.back();
  names.pop_back();
  try {
    SDL_setenv("SDL_VIDEODRIVER", "offscreen", 1);
    Display::open("preview", 720, 1280);
    PlainContent::open(given("--korean") ? 0 : given("--japanese") ? 2 : 1);
    templateSamples = given("--text");
    const auto at = std::ranges::find_if(options, [](const std::string& option) { return option.starts_with("--at="); });
    if (at != options.end()) {
      showMoments(names, std::string_view(*at).substr(5), given("--hidden"));
    } else {
      cover("land_act1", {870, 1280});
      show(names[0], given("--hidden"));
      for (int tick = 0; tick < 60; ++tick) Loop::tick();
    }
    Display::screenshot(picture);
  } catch (const std::exception& error) {
    return std::cerr << "preview: " << error.what() << "\n", 1;
  }
}
