// A line that the player types. Its value and the text it shows differ while it is empty: then the label shows the
// placeholder.
#pragma once
#include "touch.h"

class TextInput : public TouchArea {
 public:
  size_t limit = 0;  // in UTF-16 units; never cuts a character in two. 0: none
  bool readOnly = false;
  Own<std::function<void()>> onChange;  // of what is shown; may set the value again
  Own<std::function<void()>> onSubmit;  // the return key

  const std::string& value() const { return value_; }
  std::string shown() const;  // the value, and behind it what the input method is still putting together
  size_t length() const;      // of what is shown, in UTF-16 units
  void set(std::string_view value);
  bool focused() const;
  void focus(bool on = true);

  void click() override;
  void read(const Attributes& attributes) override;  // limit placeholder="key" read-only part="Label"
  void awake() override;
  void onHide() override { focus(false); }

 private:
  friend struct Keyboard;
  std::string within(std::string text) const;
  void draw();
  void changed();
  void compose(std::string_view unfinished);
  void add(std::string_view text);  // in place of what was composed
  void keepComposed();

  std::string value_, placeholder_, part_ = "Label", composing_;
  bool changing_ = false;
};

// From the window and its input method.
struct Keyboard {
  static void type(std::string_view text);
  static void compose(std::string_view unfinished);  // letters that are not decided yet: who leaves the field keeps them
  static void paste(std::string_view copied);        // its first line
  static void erase();                               // the last character
  static void submit();
  static Ref<TextInput> input();                              // the one that has the focus
  inline static std::function<void(Ref<TextInput>)> onFocus;  // none: nobody types any more
};
