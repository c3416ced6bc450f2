#include "text_input.h"

namespace {

const Registered<TextInput> registered("TextInput");

Ref<TextInput> current;

size_t lastCharacter(std::string_view text) {  // where it begins
  size_t at = text.size();
  while (at > 0 && (uint8_t(text[--at]) & 0xC0) == 0x80) {
  }
  return at;
}

size_t utf16Units(std::string_view text) {
  size_t units = 0;
  for (const char c : text) units += (uint8_t(c) & 0xC0) != 0x80 ? 1 + (uint8_t(c) >= 0xF0) : 0;
  return units;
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

size_t TextInput::length() const { return utf16Units(value_); }

void TextInput::draw() {
  const std::string text = value_ + composing_;
  if (!text.empty() || focused()) node().text(part_, text + (focused() ? "|" : ""));
  else node().text(part_, placeholder_);
}

void TextInput::set(std::string_view value) {
  std::string next(value);
  while (limit && utf16Units(next) > limit) next.resize(lastCharacter(next));
  if (next == value_) return draw();
  value_ = std::move(next);
  draw();
  if (changing_ || !*onChange) return;
  changing_ = true;
  const auto call = *onChange;
  call();
  changing_ = false;
}

bool TextInput::focused() const { return current && current.get() == this; }

void TextInput::focus(bool on) {
  if (on == focused() || (on && readOnly)) return;
  const Ref<TextInput> before = std::exchange(current, on ? Ref<TextInput>(this) : Ref<TextInput>());
  if (before) {
    before->composing_.clear();
    before->draw();
  }
  draw();
  if (Keyboard::onFocus) Keyboard::onFocus(current);
}

void TextInput::click() {
  focus();
  TouchArea::click();
}

void Keyboard::type(std::string_view text) {
  if (!current) return;
  current->composing_.clear();
  current->set(current->value_ + std::string(text));
}

void Keyboard::compose(std::string_view unfinished) {
  if (!current) return;
  current->composing_ = unfinished;
  current->draw();
}

void Keyboard::erase() {
  if (current) current->set(std::string_view(current->value_).substr(0, lastCharacter(current->value_)));
}

void Keyboard::submit() {
  const Ref<TextInput> input = current;
  if (!input) return;
  input->focus(false);
  if (const auto call = *input->onSubmit) call();
}

Ref<TextInput> Keyboard::input() { return current; }
