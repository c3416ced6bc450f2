/*
 * Puts typed text into the one field that has the focus. Keyboard passes input to that field,
 * which keeps finished text apart from what is still being composed and shows both together.
 * Changes redraw the label first and then call onChange. A field that loses the focus first turns
 * its composed text into part of its value.
 */
#include "text_input.h"

#include "letters.h"

namespace {

const Registered<TextInput> registered("TextInput");

Ref<TextInput> current;
std::string alreadyAdded;  // composed text that a field has already added; the input method may send it again

// Steps back over UTF-8 continuation bytes: for "aé", three bytes long, the result is 1. Empty
// text gives 0.
size_t lastCharacter(std::string_view text) {  // the position of its first byte
  size_t at = text.size();
  while (at > 0 && (uint8_t(text[--at]) & 0xC0) == 0x80) {
  }
  return at;
}

size_t utf16Units(std::string_view text) {
  size_t units = 0;
  // Counts lead bytes only. A character of four bytes counts twice, as UTF-16 needs a surrogate
  // pair for it.
  for (const char c : text) units += (uint8_t(c) & 0xC0) != 0x80 ? 1 + (uint8_t(c) >= 0xF0) : 0;
  return units;
}

bool isLatin(std::string_view text) {
  return std::ranges::all_of(text, [](char c) { return uint8_t(c) < 0x80; });
}

}  // namespace

void TextInput::read(const Attributes& attributes) {
  TouchArea::read(attributes);
  limit = size_t(attributes.number("limit", float(limit)));
  placeholder_ = attributes.text("placeholder", placeholder_);
  readOnly = attributes.flag("read-only", readOnly);
  part_ = attributes.text("part", part_);
}

void TextInput::awake() {
  if (placeholder_.empty()) placeholder_ = node().textOf(part_);
  draw();
}

std::string TextInput::truncated(std::string text) const {
  while (limit && utf16Units(text) > limit) text.resize(lastCharacter(text));
  return text;
}

std::string TextInput::shown() const { return truncated(value_ + composing_); }

size_t TextInput::length() const { return utf16Units(shown()); }

void TextInput::draw() {
  const std::string text = shown();
  if (!text.empty() || focused()) node().text(part_, text + (focused() ? "|" : ""));
  else node().text(part_, placeholder_);
}

void TextInput::set(std::string_view value) {
  std::string next = truncated(std::string(value));
  if (next == value_) return draw();
  value_ = std::move(next);
  changed();
}

void TextInput::changed() {
  draw();
  // A set() from inside onChange still redraws, but doesn't call onChange again, which could
  // otherwise go on without end.
  if (changing_ || !*onChange) return;
  changing_ = true;
  const auto call = *onChange;
  call();
  changing_ = false;
}

void TextInput::compose(std::string_view unfinished) {
  if (composing_ == unfinished) return;
  composing_ = unfinished;
  changed();
}

void TextInput::add(std::string_view text) {
  // Must come before compose({}): commitComposed() passes a view of composing_, which that call
  // empties.
  const std::string next = value_ + Letters::drawable(text);
  compose({});
  set(next);
}

void TextInput::commitComposed() {
  if (!composing_.empty()) alreadyAdded = composing_;
  add(composing_);
}

bool TextInput::focused() const { return current && current.get() == this; }

void TextInput::focus(bool on) {
  if (on == focused() || (on && readOnly)) return;
  const Ref<TextInput> before = std::exchange(current, on ? Ref<TextInput>(this) : Ref<TextInput>());
  // The focus has already moved here, so this field redraws without its cursor.
  if (before) before->commitComposed();
  draw();
  if (Keyboard::onFocus) Keyboard::onFocus(current);
}

void TextInput::click() {
  if (!focused()) focus();
  else if (composing_.empty() && Keyboard::onFocus) Keyboard::onFocus(current);  // a phone's keyboard may have been hidden
  TouchArea::click();
}

void Keyboard::type(std::string_view text) {
  // The repeat may come in pieces: after "ab" was added, "a" and then "b" are dropped. Other text
  // ends the wait.
  if (alreadyAdded.starts_with(text)) return void(alreadyAdded.erase(0, text.size()));
  alreadyAdded.clear();
  if (!current) return;
  const bool isKey = isLatin(text) && !isLatin(current->composing_);  // a blank that comes before the syllable it ends
  // Without this, add() would replace the unfinished syllable with the blank.
  if (isKey) current->commitComposed();
  current->add(text);
}

void Keyboard::compose(std::string_view unfinished) {
  if (!unfinished.empty()) alreadyAdded.clear();
  if (current) current->compose(unfinished);
}

void Keyboard::paste(std::string_view copied) {
  // Otherwise a pasted text that matches the remembered one would be dropped as a repeat.
  alreadyAdded.clear();
  type(copied.substr(0, copied.find_first_of("\r\n")));
}

void Keyboard::erase() {
  if (current) current->set(std::string_view(current->value_).substr(0, lastCharacter(current->value_)));
}

void Keyboard::submit() {
  // Keeps the field at hand, as focus(false) empties current. That call also commits composed
  // text, so onSubmit sees the full value.
  const Ref<TextInput> input = current;
  if (!input) return;
  input->focus(false);
  if (const auto call = *input->onSubmit) call();
}

Ref<TextInput> Keyboard::input() { return current; }
