// All templates can be built, and contain the objects that the code looks for.
#include "engine/templates.h"

#include <gtest/gtest.h>

#include "core/plain_content.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/loop.h"
#include "engine/pages.h"
#include "engine/sprite.h"
#include "engine/touch.h"
#include "tools/text_faults.h"

namespace {

struct Templates : testing::Test {
  std::vector<std::string> errors;
  void SetUp() override {
    logs::setSink([this](logs::Level, std::string_view text) { errors.emplace_back(text); });
    PlainContent::open();
  }
  void TearDown() override {
    setTemplateSource({});
    Loop::reset();
    logs::setSink({});
  }
};

TEST_F(Templates, InstantiateWithoutErrors) {
  const auto names = templateNamesIn("content");
  EXPECT_GT(names.size(), 5u);
  for (const std::string& name : names) {
    logs::resetErrorOnce();
    const Node node = instantiate(name);
    for (const auto& sprite : node.all<Sprite>(true)) sprite->picture();  // logs an error if the picture is missing
    Loop::tick();
    destroy(node);
    for (const std::string& error : std::exchange(errors, {})) ADD_FAILURE() << name << ": " << error;
  }
}

// True for the smaller dice cards in other windows. There, drawDie hides the small texts and enlarges the name.
bool isOnSmallCard(Node node) {
  while (node && !node.name().starts_with("Dice_Collect")) node = node.parent();
  return node && textFaults::scaleOnScreen(node) < 0.8f;
}

TEST_F(Templates, TextsFitInEveryLanguage) {
  templateSamples = true;
  for (size_t language = 0; language < TextManager::languages.size(); ++language) {
    PlainContent::open(int(language));
    for (const std::string& name : templateNamesIn("content")) {
      const Node node = instantiate(name);
      for (int tick = 0; tick < 40; ++tick) Loop::tick();  // until the opening animation is over
      for (const auto& label : node.all<Label>(true)) {
        const float scale = isOnSmallCard(label->node()) ? 1 : textFaults::scaleOnScreen(label->node());
        EXPECT_EQ(textFaults::of(*label, scale), "")
            << name << ", " << TextManager::languages[language] << ": " << label->text();
      }
      destroy(node);
    }
  }
  templateSamples = false;
  EXPECT_EQ(errors, std::vector<std::string>());  // all texts that samples name must exist
  errors.clear();
}

TEST_F(Templates, PicturesFitPhoneTextureLimit) {
  constexpr int largest = 4096;  // supported by most phones
  EXPECT_LE(std::max(Pages::width, Pages::height), largest);
  for (const std::string& name : Atlases::names("", "")) {
    const auto& visibleBox = Atlases::find("", name)->visibleBox;
    EXPECT_LE(std::max(visibleBox.width, visibleBox.height) + 2, largest) << name;
  }
}

bool hasComponent(Node node, std::string_view component) {
  if (component == "Button" || component == "TouchArea") return bool(node.get<TouchArea>());  // any subclass will do
  return std::ranges::any_of(node.components(), [&](const Component* c) { return c->type().name == component; });
}

// required_nodes.txt holds a template's name, then a line for each object: its path and its required components. "A|B" means
// that either one is enough.
TEST_F(Templates, HaveObjectsRequiredByBattles) {
  std::set<std::string> existing;
  for (const std::string& name : templateNamesIn("content")) existing.insert(lowerCase(name));
  const std::string list = files::read("tests/content/required_nodes.txt");
  Node node;
  std::string name;
  for (const std::string_view line : split(list, '\n')) {
    if (line.empty()) continue;
    if (line[0] != '\t') {
      name = line;
      const bool exists = existing.contains(lowerCase(name));
      EXPECT_TRUE(exists) << "there is no template " << name;
      node = exists ? templateNamed(name) : Node();
      continue;
    }
    if (!node) continue;
    const auto cells = split(line.substr(1), '\t');
    const Node part = node.findOptional(cells[0]);
    EXPECT_TRUE(part) << name << " has no \"" << cells[0] << '"';
    if (!part) continue;
    bool hidden = false;
    for (const std::string_view need : split(cells[1], ' ')) {
      if (need == "hidden") hidden = true;
      if (need.empty() || need == "hidden") continue;
      EXPECT_TRUE(std::ranges::any_of(split(need, '|'), [&](std::string_view one) { return hasComponent(part, one); }))
          << name << ": \"" << cells[0] << "\" needs a " << need;
    }
    EXPECT_EQ(part.shown(), !hidden) << name << ": \"" << cells[0] << '"';
  }
}

}  // namespace
