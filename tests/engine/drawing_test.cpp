#include "engine/atlas.h"
#include "engine/display.h"
#include "engine/label.h"
#include "engine/line.h"
#include "engine/panel.h"
#include "engine/particles.h"
#include "engine/sprite.h"
#include "engine/sprite_animation.h"
#include "engine/texture.h"
#include "engine/tree.h"

#include <SDL_image.h>
#include "engine_test.h"

namespace {

constexpr Color red{255, 0, 0}, green{0, 255, 0}, blue{0, 0, 255}, white;

// Paints coloured boxes into PNG files and packs them into an atlas.
struct Painted {
  std::vector<files::Path> files;
  void add(const std::string& name, int w, int h, const std::vector<std::pair<SDL_Rect, Color>>& boxes) {
    files.push_back(files::Path(testing::TempDir()) / (name + ".png"));
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, w, h, 32, SDL_PIXELFORMAT_ARGB8888);
    for (const auto& [box, c] : boxes) SDL_FillRect(surface, &box, SDL_MapRGBA(surface->format, c.r, c.g, c.b, c.a));
    IMG_SavePNG(surface, files.back().c_str());
    SDL_FreeSurface(surface);
  }
};

struct DrawingTest : QuietEngineTest {
  static void SetUpTestSuite() {
    SDL_setenv("SDL_VIDEODRIVER", "offscreen", 1);
    Display::open("test", 720, 1280);
    Painted art;
    art.add("square", 40, 40, {{{0, 0, 40, 40}, white}});
    art.add("flag", 40, 40, {{{0, 0, 20, 40}, red}, {{20, 0, 20, 40}, blue}});  // red left, blue right
    art.add("frame", 40, 40, {{{0, 0, 40, 40}, red}, {{10, 10, 20, 20}, green}});
    art.add("dot", 40, 40, {{{10, 10, 20, 20}, white}});  // with a transparent border
    Atlases::add("Test", Atlases::pack(art.files, "frame 5 5 5 5\n"));
  }
  static void TearDownTestSuite() {
    Atlases::remove("Test");
    Display::close();
  }
  Ref<Sprite> sprite(std::string_view name, Vec2 place, Vec2 size, Node parent = root()) {
    const Node node = create(name, parent);
    node.place(place);
    const auto sprite = node.add<Sprite>();
    sprite->setSprite("test", name);
    sprite->resize(size);
    return sprite;
  }
  Ref<Label> label(std::string_view text) {
    const auto label = create("label").add<Label>();
    label->setText(text);
    return label;
  }
  Rect drawn() const {  // the bounding box of everything that isn't background
    const Color background = image.at(0, 0);
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    for (int y = 0; y < image.height; ++y)
      for (int x = 0; x < image.width; ++x)
        if (image.at(x, y) != background) {
          low = {std::min(low.x, float(x - 360)), std::min(low.y, float(639 - y))};
          high = {std::max(high.x, float(x - 359)), std::max(high.y, float(640 - y))};
        }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
  }
  void look() { image = Display::image(); }
  Color at(float x, float y) const { return image.at(int(360 + x), int(640 - y)); }
  Display::Image image;
};

TEST_F(DrawingTest, SpritesFollowTheirObjects) {
  const auto flag = sprite("flag", {100, 200}, {40, 20});
  look();
  EXPECT_EQ(at(85, 200), red);
  EXPECT_EQ(at(115, 205), blue);
  EXPECT_NE(at(78, 200), red);
  flag->flip(true);
  look();
  EXPECT_EQ(at(85, 200), blue);
  flag->node().rotate(90);  // anticlockwise: the right half moves to the top
  flag->flip(false);
  look();
  EXPECT_EQ(at(100, 215), blue);
  EXPECT_EQ(at(100, 185), red);
}

TEST_F(DrawingTest, SlicedSpritesKeepBorderSize) {
  sprite("frame", {0, 0}, {200, 100});
  sprite("dot", {0, 200}, {100, 100});
  look();
  EXPECT_EQ(at(-97, 0), red);
  EXPECT_EQ(at(-85, 0), green);
  EXPECT_EQ(at(0, 47), red);
  EXPECT_EQ(at(0, 38), green);
  EXPECT_EQ(at(-23, 200), white);
  EXPECT_NE(at(-27, 200), white);
}

TEST_F(DrawingTest, BarsFillAndTilesRepeat) {
  const auto bar = sprite("square", {0, 0}, {100, 20});
  bar->setFill(0.25f);
  bar->setColor(green);
  const auto tiles = sprite("flag", {0, 100}, {60, 20});
  tiles->setMode(Sprite::Mode::tiled);
  look();
  EXPECT_EQ(at(-27, 0), green);
  EXPECT_NE(at(-23, 0), green);
  for (const int tile : {0, 1, 2}) {
    EXPECT_EQ(at(-25 + tile * 20.f, 100), red);
    EXPECT_EQ(at(-15 + tile * 20.f, 100), blue);
  }
}

TEST_F(DrawingTest, HigherLayersAndLaterObjectsAreOnTop) {
  const Node window = create("window");
  const auto below = sprite("square", {0, 0}, {40, 40}, window);
  const auto above = sprite("square", {10, 0}, {40, 40});
  below->setColor(red);
  above->setColor(green);
  look();
  EXPECT_EQ(at(0, 0), green);
  window.setLayer(1);
  look();
  EXPECT_EQ(at(0, 0), red);
  above->node().setLayer(1);  // puts all of it above the window, even above raised parts
  below->node().raise(5);
  look();
  EXPECT_EQ(at(0, 0), green);
  above->node().setLayer(0);
  const auto part = sprite("square", {0, 0}, {40, 40}, window);
  part->setColor(blue);
  look();
  EXPECT_EQ(at(0, 0), red);
  below->node().raise(0);
  look();
  EXPECT_EQ(at(0, 0), blue);
  destroy(part->node());
  window.hide();
  look();
  EXPECT_EQ(at(0, 0), green);
  above->node().setAlpha(0.5f);
  above->setColor(white);
  below->setColor(Color(0, 0, 0));
  window.show();
  window.setLayer(0);
  look();
  EXPECT_NEAR(at(0, 0).r, 128, 1);
  above->setAdditive(true);
  below->setColor(Color(100, 0, 0));
  look();
  EXPECT_NEAR(at(0, 0).r, 228, 1);
  EXPECT_NEAR(at(0, 0).g, 128, 1);
}

TEST_F(DrawingTest, MissingSpriteIsReportedOnce) {
  const auto ghost = sprite("ghost", {0, 0}, {40, 40});
  look();
  look();
  EXPECT_EQ(std::exchange(errors, {}).size(), 1u);
  ghost->setSprite("square");
  look();
  EXPECT_EQ(at(0, 0), white);
}

TEST_F(DrawingTest, PanelsClipTheirContent) {
  const Node list = create("list");
  list.add<Panel>()->size = {100, 60};
  sprite("square", {40, 0}, {80, 200}, list)->node().rotate(30);
  look();
  const Rect seen = drawn();
  EXPECT_EQ(seen.x + seen.w, 50);
  EXPECT_EQ(seen.y, -30);
  EXPECT_EQ(seen.h, 60);
}

TEST_F(DrawingTest, LabelSizeIgnoresColourTags) {
  const auto plain = label("3 wins"), tagged = label("[FF0000]3[-] wins"), lines = label("3 wins\n3");
  EXPECT_GT(plain->size().x, 50);
  EXPECT_EQ(tagged->size(), plain->size());
  EXPECT_EQ(tagged->text(), "[FF0000]3[-] wins") << "text() returns the text as it was set, with its tags";
  EXPECT_EQ(lines->size(), (Vec2{plain->size().x, 2 * plain->size().y}));
  tagged->setTags(false);
  EXPECT_GT(tagged->size().x, 2 * plain->size().x) << "must show the brackets, as a player's name may contain them";
  for (const auto text : {"", "[", "[FF00", "\xE2\x82", "\xFF\xFF"}) label(text);  // players can enter any bytes
}

TEST_F(DrawingTest, TextsFitTheirBoxes) {
  const auto text = label("");
  text->setPivot({0, 1});
  struct {
    Label::Fit fit;
    const char* text;
    float width, height;  // the label's expected size
  } const cases[] = {
      {Label::Fit::wrap, "Guard the castle with your dice", 150, 97.5f},
      {Label::Fit::wrap, "サイコロを合成して城を守ろう", 150, 97.5f},
      {Label::Fit::shrink, "Guard the castle with your dice", 150, 40},
      {Label::Fit::shrink, "주사위를합쳐서성을지켜주세요", 150, 40},
      {Label::Fit::cut, "Guard the castle with your dice", 150, 40},
  };
  for (const auto& c : cases) {
    text->setFit(c.fit);
    text->resize({150, 40});
    text->setText(c.text);
    EXPECT_EQ(text->size(), (Vec2{c.width, c.height})) << c.text;
    look();
    const Rect seen = drawn();
    EXPECT_GE(seen.x, -1) << c.text;
    EXPECT_LE(seen.x + seen.w, 151) << c.text;
    EXPECT_GE(seen.y, -c.height) << c.text;
    EXPECT_GT(seen.w, 100) << c.text;
  }
}

TEST_F(DrawingTest, WrappingAvoidsLoneLastWord) {
  const auto text = label("Guard the castle with your");
  const float line = text->size().x;
  text->setFit(Label::Fit::wrap);
  text->resize({line + 1, 40});
  text->setText("Guard the castle with your dice");
  look();
  EXPECT_LT(drawn().w, 0.9f * line);
}

TEST_F(DrawingTest, SettingTextOverridesLabelKey) {
  const auto title = label(""), name = label("");
  title->setKey("UI_Quest");
  name->setKey("UI_Quest");
  Label::setTextSource([](std::string_view key) { return key == "UI_Quest" ? "Quests" : ""; });
  EXPECT_EQ(title->text(), "Quests");
  name->setText("Mint");
  Label::setTextSource([](std::string_view) { return "퀘스트"; });
  EXPECT_EQ(title->node().textOf(), "퀘스트");
  EXPECT_EQ(name->text(), "Mint");
  Label::setTextSource({});
}

TEST_F(DrawingTest, FailedLoadKeepsOldTexture) {
  const auto banner = create("banner").add<Texture>();
  EXPECT_TRUE(banner->empty());
  EXPECT_TRUE(banner->load("Test/flag"));
  EXPECT_FALSE(banner->load("Test/ghost"));
  EXPECT_FALSE(banner->loadPng("no picture"));
  errors.clear();
  banner->resize({80, 20});
  banner->setPart({0.5f, 0, 2, 1});  // two flags wide, starting in the middle of a flag
  look();
  for (const float flag : {-40.f, 0.f}) {
    EXPECT_EQ(at(flag + 10, 0), blue);
    EXPECT_EQ(at(flag + 30, 0), red);
  }
}

TEST_F(DrawingTest, ReloadingSamePictureChangesNothing) {
  const auto banner = create("banner").add<Texture>();
  const std::string png = files::read(files::Path(testing::TempDir()) / "flag.png");
  const std::function<bool()> loads[] = {[&] { return banner->load("Test/flag"); }, [&] { return banner->loadPng(png); }};
  for (int round = 0; round < 2; ++round)
    for (const auto& load : loads)
      for (const bool isNew : {true, false}) {
        needsRedraw = false;
        EXPECT_TRUE(load());
        EXPECT_EQ(needsRedraw, isNew);
      }
}

TEST_F(DrawingTest, RedrawsOnlyWhenSomethingVisibleChanges) {
  SDL_Renderer* renderer = SDL_GetRenderer(SDL_GetWindowFromID(1));
  const auto isDrawn = [&] {
    constexpr uint32_t before = 0xFF010203;
    SDL_SetRenderDrawColor(renderer, 1, 2, 3, 255);
    SDL_RenderClear(renderer);
    Display::draw();
    const SDL_Rect corner{0, 0, 1, 1};
    uint32_t pixel = 0;
    SDL_RenderReadPixels(renderer, &corner, SDL_PIXELFORMAT_ARGB8888, &pixel, 4);
    return pixel != before;
  };
  const auto send = [](std::initializer_list<SDL_WindowEventID> events) {
    for (const auto id : events) {
      SDL_Event event{SDL_WINDOWEVENT};
      event.window.event = uint8_t(id);
      SDL_PushEvent(&event);
    }
    Display::handleEvents();
  };
  const Node seen = sprite("flag", {}, {40, 40})->node(), beside = sprite("flag", {900, 0}, {40, 40})->node();
  EXPECT_TRUE(isDrawn());
  beside.place({900, 10});
  EXPECT_FALSE(isDrawn());
  seen.place({0, 10});
  EXPECT_TRUE(isDrawn());
  send({SDL_WINDOWEVENT_EXPOSED});
  EXPECT_TRUE(isDrawn());
  send({SDL_WINDOWEVENT_SIZE_CHANGED});
  EXPECT_TRUE(isDrawn());
  send({SDL_WINDOWEVENT_MINIMIZED});
  seen.place({0, 20});
  EXPECT_FALSE(isDrawn());
  send({SDL_WINDOWEVENT_RESTORED});
  EXPECT_TRUE(isDrawn());
  SDL_Event asleep{SDL_APP_DIDENTERBACKGROUND}, awake{SDL_APP_WILLENTERFOREGROUND};
  for (SDL_Event* event : {&asleep, &awake}) SDL_PushEvent(event);
  Display::handleEvents();
  EXPECT_TRUE(isDrawn()) << "a phone app must draw again when it returns to the foreground";
  seen.place({0, 30});
  look();
  EXPECT_TRUE(isDrawn()) << "a screenshot must not count as a drawn frame";
  Display::clearTextures();
  beside.place({900, 20});
  EXPECT_TRUE(isDrawn()) << "must draw again after clearTextures(), as the texture may contain another picture there";
}

TEST_F(DrawingTest, LinesUseWorldCoordinates) {
  const Node far = create("far");
  far.place({300, 300});
  far.scaleTo(0.5f);
  const auto line = far.add<Line>();
  line->set({-0.25f, 0}, {0.25f, 0});  // 320 units
  line->setWidth(0.0625f, 0.0625f);    // 40 units
  look();
  EXPECT_EQ(drawn(), (Rect{-160, -20, 320, 40}));
}

TEST_F(DrawingTest, SpriteAnimationsShowFramesInTurn) {
  const auto shown = sprite("square", {}, {40, 40});
  const Node node = shown->node();
  const auto animation = node.add<SpriteAnimation>();
  animation->read({{"frames", "f"}, {"rate", "30"}});  // "f" matches "flag" and "frame"
  animation->awake();
  animation->restart();
  std::string seen;
  for (int tick = 0; tick < 8; ++tick) {
    Loop::tick();
    seen += shown->sprite() == "flag" ? 'a' : 'b';
  }
  EXPECT_NE(seen.find("bbaabb"), seen.npos) << seen;
}

TEST_F(DrawingTest, ParticlesPlayUntilLastOneFades) {
  const Node node = create("sparks");
  node.hide();
  const auto sparks = node.add<Particles>();
  sparks->read({{"sprite", "square"}, {"burst", "20"}, {"duration", "0.1"}, {"life", "0.3"}, {"auto", "no"}});
  node.show();
  Loop::tick();
  EXPECT_FALSE(sparks->playing());
  sparks->play();
  for (int tick = 0; tick < 12; ++tick) Loop::tick();
  look();
  EXPECT_GT(drawn().w, 10);
  EXPECT_TRUE(sparks->playing());
  for (int tick = 0; tick < 12; ++tick) Loop::tick();
  EXPECT_FALSE(sparks->playing());
}

TEST_F(DrawingTest, ReportsTouchesKeysAndText) {
  std::string events;
  const auto note = [&](const char* what, Vec2 at) {
    events += what + std::to_string(int(at.x)) + "," + std::to_string(int(at.y)) + " ";
  };
  Display::onTouchDown = [&](int finger, Vec2 at) { note(finger ? "finger " : "mouse ", at); };
  Display::onTouchUp = [&](int) { events += "up "; };
  Display::onBack = [&] { events += "back "; };
  Display::onText = [&](std::string_view text) { events += text; };
  SDL_Event click{SDL_MOUSEBUTTONDOWN}, release{SDL_MOUSEBUTTONUP}, touch{SDL_FINGERDOWN}, escape{SDL_KEYDOWN},
      typed{SDL_TEXTINPUT};
  click.button.button = release.button.button = SDL_BUTTON_LEFT;
  click.button.x = 360, click.button.y = 40;
  touch.tfinger.fingerId = 77, touch.tfinger.x = 1, touch.tfinger.y = 0.5f;
  escape.key.keysym.sym = SDLK_ESCAPE;
  SDL_strlcpy(typed.text.text, "불", sizeof typed.text.text);
  for (SDL_Event* event : {&click, &release, &touch, &escape, &typed}) SDL_PushEvent(event);
  EXPECT_TRUE(Display::handleEvents());
  EXPECT_EQ(events, "mouse 0,600 up finger 360,0 back 불");

  SDL_Window* window = SDL_GetWindowFromID(1);
  SDL_SetWindowSize(window, 1600, 900);  // maximised: empty areas appear beside the game
  EXPECT_EQ(Display::area(), Rect::around({}, {960, 1280}));
  EXPECT_EQ(Display::image().width, 675);
  events.clear();
  for (const int x : {100, 800, 1500}) {
    click.button.x = x, click.button.y = 450;
    SDL_PushEvent(&click);
  }
  EXPECT_TRUE(Display::handleEvents());
  EXPECT_EQ(events, "mouse 0,0 ");
  SDL_SetWindowSize(window, 720, 1280);

  SDL_Event quit{SDL_QUIT};
  SDL_PushEvent(&quit);
  Display::run();           // returns at once
  Display::handleEvents();  // handles events that are queued behind the quit event
  Display::onTouchDown = {};
  Display::onTouchUp = {};
  Display::onBack = {};
  Display::onText = {};
}

}  // namespace
