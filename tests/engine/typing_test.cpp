#include "engine/label.h"
#include "engine/loop.h"
#include "engine/text_input.h"

#include "engine_test.h"

namespace {

struct TypingTest : QuietEngineTest {
  static Ref<TextInput> field(float x, std::string name = "field") {
    const Node node = create(std::move(name));
    node.place({x, 0});
    create("Label", node).add<Label>();
    const auto input = node.add<TextInput>();
    input->size = {100, 60};
    return input;
  }
  static void tap(float x) {
    Touch::down(1, {x, 0});
    run(1);
    Touch::up(1);
    run(20);
  }
};

// Input methods hold back the last syllable, or a whole phrase, until the next key press.
TEST_F(TypingTest, LeavingFieldCommitsComposedText) {
  const auto name = field(0), other = field(200);
  const Node cover = create("cover");
  cover.place({400, 0});
  cover.add<TouchArea>()->size = {100, 60};
  const auto ok = create("ok");
  ok.place({400, 0});
  ok.setLayer(-1);
  const auto button = ok.add<TouchArea>();
  button->size = {100, 60};
  std::string sent;
  button->clicks.add([&] { sent = name->value(); });
  name->onChange = [&] { cover.show(name->value().empty()); };

  tap(0);
  Keyboard::compose("밤");
  EXPECT_EQ(name->shown(), "밤");
  tap(400);
  EXPECT_EQ(sent, "밤") << "leaving the field must commit its text before the tap is handled";
  EXPECT_EQ(name->shown(), "밤");

  tap(0);
  Keyboard::compose("今日はいい天気");
  tap(200);
  for (const char* piece : {"今日は", "いい", "天気"}) Keyboard::type(piece);  // the input method sends the same text again
  EXPECT_EQ(name->value(), "밤今日はいい天気");
  EXPECT_EQ(other->value(), "");
  Keyboard::compose("天");
  Keyboard::type("天気");
  EXPECT_EQ(other->value(), "天気");

  other->onSubmit = [&] { sent = other->value(); };
  Keyboard::compose("だ");
  Keyboard::submit();
  EXPECT_EQ(sent, "天気だ");
}

// Some input methods send the key press before the syllable that it completes.
TEST_F(TypingTest, SpaceComesAfterCompletedSyllable) {
  const auto line = field(0);
  tap(0);
  Keyboard::compose("녕");
  Keyboard::type(" ");
  Keyboard::type("녕");
  Keyboard::compose("");
  Keyboard::compose("안");
  Keyboard::type("아");  // its last consonant moves to the next syllable
  Keyboard::compose("나");
  EXPECT_EQ(line->shown(), "녕 아나");
  Keyboard::compose("hel");
  Keyboard::type("hello");
  EXPECT_EQ(line->value(), "녕 아hello");
}

TEST_F(TypingTest, DropsUnreadableCharacters) {
  const auto line = field(0);
  tap(0);
  for (const char* text : {"뙇", "🌙", "a⭐ b", "❤️", "𠮟", "\t"}) Keyboard::type(text);
  Keyboard::paste("GIFT-2027\r\nand more");
  EXPECT_EQ(line->value(), "뙇a b𠮟GIFT-2027");
}

TEST_F(TypingTest, TapShowsKeyboardAgain) {
  int shown = 0;
  Keyboard::onFocus = [&](Ref<TextInput> input) { shown += bool(input); };
  field(0);
  tap(0);
  tap(0);
  EXPECT_EQ(shown, 2);
  Keyboard::compose("밤");
  tap(0);
  EXPECT_EQ(shown, 2) << "the keyboard must not be shown again, because that would end the syllable";
  Keyboard::onFocus = {};
}

}  // namespace
