// A line of text that the player types. While it is empty, the label shows a placeholder instead of the value.
#pragma once
#include "touch.h"

class TextInput : public TouchArea {
 public:
  size_t limit = 0;  // maximum in UTF-16 units, without splitting a character; 0: none
  bool readOnly = false;
  NotCopied<std::function<void()>> onChange;  // when the shown text changes; may set the value again
  NotCopied<std::function<void()>> onSubmit;  // on the return key

  const std::string& value() const { return value_; }
  std::string shown() const;  // the value, and the text that the input method is still composing
  size_t length() const;      // of the shown text, in UTF-16 units
  void set(std::string_view value);
  bool focused() const;
  void focus(bool on = true);

  bool responds() const override { return true; }
  void click() override;
  void read(const Attributes& attributes) override;  // limit placeholder="key" read-only part="Label"
  void awake() override;
  void onHide() override { focus(false); }

 private:
  friend struct Keyboard;
  std::string truncated(std::string text) const;
  void draw();
  void changed();
  void compose(std::string_view unfinished);
  void add(std::string_view text);  // replaces the composed text
  void commitComposed();

  std::string value_, placeholder_, part_ = "Label", composing_;
  bool changing_ = false;
};

// Input from the window and its input method, for the field that has the focus.
struct Keyboard {
  static void type(std::string_view text);
  static void compose(std::string_view unfinished);  // the field keeps unfinished letters when it loses the focus
  static void paste(std::string_view copied);        // only its first line
  static void erase();                               // deletes the last character
  static void submit();
  static Ref<TextInput> input();                              // the field that has the focus
  inline static std::function<void(Ref<TextInput>)> onFocus;  // gets the field that has the focus, or none
};
