// Measures drawing, up to the moment when the frame is finished. Limits:
//   1,000 sprites         1.1 times the time for the same quads without the engine, and 0.15 ms to collect them
//   a full battle         12 ms per frame
//   an unchanged screen   0.01 ms per tick
#include <SDL.h>
#include <benchmark/benchmark.h>

#include "engine/canvas.h"
#include "engine/display.h"
#include "engine/label.h"
#include "engine/loop.h"
#include "engine/random.h"
#include "engine/sprite.h"
#include "engine/tree.h"

namespace {

// SDL numbers windows from 1, so this finds the renderer of the first window created.
SDL_Renderer* renderer() { return SDL_GetRenderer(SDL_GetWindowFromID(1)); }

// Reading a pixel back makes SDL carry out the queued commands and wait for the result. Without
// it, the benchmarks would time little more than handing the commands over.
void waitUntilDrawn() {
  uint32_t pixel;
  const SDL_Rect corner{0, 0, 1, 1};
  SDL_RenderReadPixels(renderer(), &corner, SDL_PIXELFORMAT_ARGB8888, &pixel, 4);
}

Ref<Sprite> sprite(Node parent, std::string_view name, Vec2 place, float width = 0) {
  const Node node = create(name, parent);
  node.place(place);
  const auto sprite = node.add<Sprite>();
  sprite->setSprite("", name);
  sprite->fit();
  // Scales both sides by the same factor, so the shape stays: 128 x 64 with width 64 becomes 64 x
  // 32. It has to follow fit, whose size it starts from; width 0 keeps that size.
  if (width > 0) sprite->resize(sprite->size() * (width / sprite->size().x));
  return sprite;
}

void label(Node parent, std::string_view text, Vec2 place, float size) {
  const Node node = create("label", parent);
  node.place(place);
  const auto label = node.add<Label>();
  label->setFontSize(size);
  label->setOutline(parseColor("2B1650"));
  label->setText(text);
}

// Cycles through 40 images, so i = 39 shows Dice_40 and i = 40 shows Dice_1 again. The centres
// stay within the 720 x 1280 view, whose middle is the origin.
std::vector<Node> thousandSprites() {
  std::vector<Node> nodes;
  for (int i = 0; i < 1000; ++i)
    nodes.push_back(sprite(root(), "Dice_" + std::to_string(1 + i % 40),
                           {visualRandom.range(-340.f, 340.f), visualRandom.range(-600.f, 600.f)}, 64)
                        ->node());
  return nodes;
}

void thousandMovingSprites(benchmark::State& state) {
  const auto nodes = thousandSprites();
  for (auto _ : state) {
    // Moving one sprite is enough to make this frame differ from the last one, which sets this
    // benchmark apart from unchangedScreen.
    nodes[0].place(nodes[0].position() + Vec2{0.1f, 0});
    Display::draw();
    waitUntilDrawn();
  }
  Loop::reset();
}

// The baseline for thousandMovingSprites: the quads are collected once before the timing, and the
// loop only clears, draws, presents and waits.
void sameQuadsWithoutEngine(benchmark::State& state) {
  thousandSprites();
  Canvas canvas(renderer());
  // Moves the origin from the middle to the top left corner and turns y downwards: the point
  // (-340, 600) lands at (20, 40).
  canvas.collectFrame({1, 0, 0, -1, 360, 640}, {720, 1280});
  for (auto _ : state) {
    SDL_RenderClear(renderer());
    canvas.drawFrame();
    SDL_RenderPresent(renderer());
    waitUntilDrawn();
  }
  Loop::reset();
}

void collectThousandSprites(benchmark::State& state) {
  thousandSprites();
  Canvas canvas(renderer());
  for (auto _ : state) canvas.collectFrame({1, 0, 0, -1, 360, 640}, {720, 1280});
  Loop::reset();
}

// Builds two boards, a deck, texts, 60 monsters and 150 shots under one node, then moves the
// monsters and shots before each frame.
void fullBattle(benchmark::State& state) {
  const Node screen = create("battle");
  sprite(screen, "board_theirs", {0, 400});
  sprite(screen, "board_mine", {0, -122});
  for (const float middle : {420.f, -160.f})
    for (int tile = 0; tile < 15; ++tile) {
      // Five columns and three rows around the middle of the board: tile 0 is at (-200, middle -
      // 100), tile 7 exactly in the middle. The integer division gives the row.
      const Vec2 at{float(tile % 5 - 2) * 100, middle + float(tile / 5 - 1) * 100};
      sprite(screen, "tile", at);
      // Leaves tiles 0, 4, 8 and 12 empty, so each board holds 11 dice with two to four stars.
      if (tile % 4 == 0) continue;
      sprite(screen, "Dice_" + std::to_string(1 + tile * 3), at, 86);
      // Stars are 16 apart and start 24 left of the centre, so four of them reach from -24 to 24.
      for (int star = 0; star < 1 + tile % 4; ++star) sprite(screen, "star", at + Vec2{float(star) * 16 - 24, -36}, 22);
    }
  sprite(screen, "wave_banner", {0, 134}, 240);
  sprite(screen, "button_summon", {0, -400});
  for (int slot = 0; slot < 5; ++slot) {
    const Vec2 at{float(slot - 2) * 143, -562};
    sprite(screen, "deck_slot", at);
    sprite(screen, "Dice_" + std::to_string(1 + slot), at + Vec2{-14, 16}, 80);
    sprite(screen, "gauge_back", at + Vec2{50, 8});
    label(screen, std::to_string(100 << slot), at + Vec2{-10, -48}, 26);
    label(screen, std::to_string(slot + 1) + "/5", at + Vec2{-50, 66}, 21);
  }
  // The first entry spells out std::pair because the type of the list is deduced from it; the
  // entries in plain braces are converted to that type.
  for (const auto& [text, at] : {std::pair("Round 12", Vec2{0, 134}),
                                 {"민트램프", {-214, -376}},
                                 {"灯りねこ", {-142, 620}},
                                 {"Give up", {-282, 134}},
                                 {"00:24", {284, 132}},
                                 {"240", {280, -432}}})
    label(screen, text, at, 32);
  std::vector<Node> moving;
  const char* kinds[] = {"monster_moth", "monster_snail", "monster_snuffer"};
  for (int i = 0; i < 60; ++i) {
    const Node monster = create("monster", screen);
    // Alternates between two lanes, at 54 and 210.
    monster.place({visualRandom.range(-340.f, 340.f), i % 2 ? 54.f : 210.f});
    sprite(monster, kinds[i % 3], {}, 66);
    sprite(monster, "hp_back", {0, -40}, 48);
    sprite(monster, "hp_fill", {0, -40}, 42)->setFill(0.6f);
    if (i % 3 == 0) label(monster, std::to_string(visualRandom.range(100, 9999)), {0, 40}, 30);
    moving.push_back(monster);
  }
  for (int i = 0; i < 150; ++i) {
    const auto shot =
        sprite(screen, "projectile", {visualRandom.range(-340.f, 340.f), visualRandom.range(-300.f, 600.f)}, 42);
    shot->node().rotate(float(i * 7));
    shot->setColor(parseColor("2FB9FA"));
    moving.push_back(shot->node());
  }
  for (auto _ : state) {
    // The images and label of a monster are its children, so moving the 210 nodes in this list is
    // enough. The step is so small that 1,000 frames shift them by only 10.
    for (const Node node : moving) node.place(node.position() + Vec2{0.01f, 0});
    Loop::tick();
    Display::draw();
    waitUntilDrawn();
  }
  Loop::reset();
}

void unchangedScreen(benchmark::State& state) {
  thousandSprites();
  // The first tick and draw happen before the timing, so the loop meets a screen that has already
  // been drawn. It doesn't call waitUntilDrawn, as reading back a pixel would be timed too.
  Loop::tick();
  Display::draw();
  for (auto _ : state) {
    Loop::tick();
    Display::draw();
  }
  Loop::reset();
}

// CPU time is counted for the whole process, so work on other threads is included, while the wall
// clock decides how many passes are run.
BENCHMARK(thousandMovingSprites)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();
BENCHMARK(sameQuadsWithoutEngine)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();
BENCHMARK(collectThousandSprites)->Unit(benchmark::kMillisecond);
BENCHMARK(fullBattle)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();
BENCHMARK(unchangedScreen)->Unit(benchmark::kMillisecond);

}  // namespace

// Replaces BENCHMARK_MAIN because the window and the atlases must be there before the first
// benchmark creates sprites, and the window must stay open until the last one ends.
int main(int argc, char** argv) {
  benchmark::Initialize(&argc, argv);
  // The 0 keeps a driver that the environment already names. The variable must be set before SDL
  // starts its video part, so before the window opens.
  SDL_setenv("SDL_VIDEODRIVER", "offscreen", 0);
  Display::open("drawing", 720, 1280);
  // The path is relative, so the program must be started from the folder that contains build; the
  // iterator throws if the folder doesn't exist.
  for (const auto& atlas : std::filesystem::directory_iterator("build/content/atlases")) {
    const auto file = std::make_shared<const files::Mapped>(atlas);
    Atlases::add(atlas.path().filename().string(), file->content(), file);
  }
  benchmark::RunSpecifiedBenchmarks();
  Display::close();
}
