// preview Folder/Name picture.png: shows a template over the lobby's land, as it looks once it has opened.
//   --hidden    also what is hidden at first
//   --text      with the samples of what code will write
//   --korean, --japanese
#include <SDL_stdinc.h>

#include <iostream>

#include "core/plain_content.h"
#include "engine/loop.h"
#include "engine/sprite.h"
#include "engine/templates.h"
#include "engine/window.h"

namespace {

void showAll(Node node) {
  node.show();
  for (const Node child : node.children()) showAll(child);
}

}  // namespace

int main(int argc, char** argv) {
  const std::vector<std::string> words(argv + 1, argv + argc);
  const auto given = [&](std::string_view option) { return std::ranges::find(words, option) != words.end(); };
  if (words.size() < 2) return std::cerr << "preview Folder/Name picture.png [--hidden] [--text]\n", 2;
  try {
    SDL_setenv("SDL_VIDEODRIVER", "offscreen", 1);
    Window::open("preview", 720, 1280);
    PlainContent::open(given("--korean") ? 0 : given("--japanese") ? 2 : 1);
    templateSamples = given("--text");
    const auto land = create("land").add<Sprite>();
    land->setSprite("Main", "land_act1");
    land->resize({870, 1280});
    const Node shown = instantiate(words[0]);
    if (!shown) return 1;
    if (given("--hidden")) showAll(shown);
    Loop::run(0.25), Loop::run(0.25), Loop::run(0.25), Loop::run(0.25);
    Window::screenshot(words[1]);
  } catch (const std::exception& error) {
    return std::cerr << "preview: " << error.what() << "\n", 1;
  }
}
