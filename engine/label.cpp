#include "label.h"

#include "canvas.h"
#include "tree.h"

namespace {

const Registered<Label> registered("Label");

constexpr float minFontSize = 8;            // font size below which letters don't shrink
constexpr float minFontSizeBeforeCut = 20;  // the same for texts that can be cut instead
constexpr std::u32string_view ellipsis = U"...";

std::function<std::string(std::string_view)>& textSource() {
  static std::function<std::string(std::string_view)> texts;
  return texts;
}

// The colour of a tag such as "[FF0000]" at the start of a text.
std::optional<Color> colorTag(std::string_view text) {
  if (text.size() < 8 || text[0] != '[' || text[7] != ']') return std::nullopt;
  const std::string_view hex = text.substr(1, 6);
  if (hex.find_first_not_of("0123456789abcdefABCDEF") != std::string_view::npos) return std::nullopt;
  return parseColor(hex);
}

bool isIn(char32_t c, std::u32string_view letters) { return letters.find(c) != letters.npos; }
bool isHiragana(char32_t c) { return c >= 0x3041 && c <= 0x309F; }
bool isKatakana(char32_t c) { return c >= 0x30A1 && c <= 0x30FF; }
bool isKanji(char32_t c) { return (c >= 0x3400 && c <= 0x9FFF) || c == U'々'; }
bool isIdeographic(char32_t c) { return (c >= 0x3000 && c <= 0x30FF) || isKanji(c) || (c >= 0xFF00 && c <= 0xFF60); }

// True if a line may end here: at a blank, or between Japanese characters that don't belong to one word.
bool canBreak(char32_t before, char32_t after) {
  if (before == ' ') return after != ' ';
  if (!isIdeographic(before) && !isIdeographic(after)) return false;
  if (isIn(after, U"、。，．・？！ー：％〜々」』）】…ぁぃぅぇぉっゃゅょァィゥェォッャュョ,.!?)%") ||
      isIn(before, U"「『（【("))
    return false;
  const bool counted = before >= '0' && before <= '9' && !isIn(after, U"「『（【");
  return !counted && !(isKatakana(before) && isKatakana(after)) && !(isKanji(before) && isKanji(after));
}

// True at a natural pause in Japanese: after punctuation or a particle. Lines that end there read best.
bool isNaturalPause(char32_t before, char32_t after) {
  return isIn(before, U" 、。！？…」）：") || isIn(after, U"「（") ||
         (isIn(before, U"はがをにへでともやのてら") && !isHiragana(after));
}

}  // namespace

// Text and key

void Label::setTextSource(std::function<std::string(std::string_view)> source) {
  textSource() = std::move(source);
  for (const auto& label : root().all<Label>(true)) label->setKey(std::string(label->key_));
}

void Label::setText(std::string_view text) {
  key_.clear();
  if (text != text_) write(text);
}

void Label::setKey(std::string_view key) {
  key_ = key;
  if (!key_.empty() && textSource()) write(textSource()(key_));
}

void Label::awake() { setKey(std::string(key_)); }

void Label::write(std::string_view text) {
  text_ = text;
  letters_.clear();
  std::vector<Color> colors;
  std::u32string codes;
  for (text = text_; !text.empty();) {
    if (tags_ && text.starts_with("[-]")) {
      if (!colors.empty()) colors.pop_back();
      text.remove_prefix(3);
    } else if (const auto color = tags_ ? colorTag(text) : std::nullopt) {
      colors.push_back(*color);
      text.remove_prefix(8);
    } else {
      codes += Letters::takeCharacter(text);
      letters_.push_back({codes.back(), colors.empty() ? std::nullopt : std::optional(colors.back()), {}});
    }
  }
  font_ = Letters::fontFor(codes);
  arrange();
}

// Settings

template <class T>
void Label::change(T& member, const T& value) {
  if (member == value) return;
  member = value;
  arrange();
}

void Label::setFontSize(float size) { change(fontSize_, size); }
void Label::setFit(Fit fit) { change(fit_, fit); }
void Label::setOutline(std::optional<Color> color) { change(outline_, color); }

void Label::setTags(bool on) {
  if (std::exchange(tags_, on) != on) write(std::string(text_));
}

void Label::sizeChanged() {
  if (!arranging_) arrange();
}

void Label::read(const Attributes& a) {
  Widget::read(a);
  fontSize_ = a.number("font", fontSize_);
  lineHeight_ = a.number("line", lineHeight_);
  const bool sized = a.has("size") || a.has("width") || a.has("height");
  fit_ = a.oneOf("fit", {"grow", "wrap", "shrink", "cut"}, sized ? Fit::shrink : Fit::grow);
  if (a.has("align")) align_ = a.oneOf("align", {"left", "middle", "right"}, Align::middle);
  if (a.has("outline")) outline_ = a.color("outline");
  tags_ = a.flag("tags", tags_);
  resize(a.size({size().x, heightOf(1, fontSize_)}));
  write(a.text("text", text_));
  setKey(a.text("key", key_));
}

// Lines

float Label::advance(size_t i) const {
  return Letters::advance(font_, letters_[i].code, i + 1 < letters_.size() ? letters_[i + 1].code : 0);
}

float Label::heightOf(size_t lines, float fontSize) const { return float(lines) * lineHeight_ * fontSize; }

Label::Lines Label::breakLines(float fontSize, float width) const {
  constexpr float minFill = 0.4f;  // the least share of the width for a line that ends early, at a better place
  struct BreakPoint {              // a place where the line may end, and its width up to there
    size_t next = 0;
    float width = 0;
  };
  Lines result;
  size_t from = 0;               // where this line starts
  BreakPoint last, word, pause;  // the last possible ends: anywhere, before a word, and at a natural pause
  float x = 0, wordsEnd = 0;     // width so far, with and without blanks at the end
  const auto end = [&](size_t to, float w, size_t next) {
    result.lines.push_back({from, to, w});
    result.width = std::max(result.width, w);
    x = wordsEnd = 0;
    from = next;
    last = word = pause = {next};
  };
  const auto best = [&] {
    for (const BreakPoint& better : {pause, word})
      if (better.next > from && better.width >= minFill * width) return better;
    return last;
  };
  for (size_t i = 0; i < letters_.size(); ++i) {
    const char32_t code = letters_[i].code;
    if (code == '\n') {
      end(i, wordsEnd, i + 1);
      continue;
    }
    const float right = x + advance(i) * fontSize;
    if (right > width + 0.01f && code != ' ' && i > from) {
      result.brokeWord |= last.next == from;
      const BreakPoint place = last.next == from ? BreakPoint{i, wordsEnd} : best();
      end(place.next, place.width, place.next);
      i = from - 1;
      continue;
    }
    x = right;
    if (code != ' ') wordsEnd = x;
    if (i + 1 == letters_.size() || !canBreak(code, letters_[i + 1].code)) continue;
    last = {i + 1, wordsEnd};
    if (font_ != Letters::Font::japanese) continue;
    if (!isHiragana(letters_[i + 1].code)) word = last;  // otherwise a line could end within だれでしょう
    if (isNaturalPause(code, letters_[i + 1].code)) pause = last;
  }
  end(letters_.size(), wordsEnd, letters_.size());
  return result;
}

// Narrows the text if its last line is very short, so that more words move there.
void Label::fillLastLine(Lines& lines) const {
  constexpr float minLastLine = 0.35f, step = 0.95f;
  const size_t last = lines.lines.back().from;
  if (last == 0 || letters_[last - 1].code == '\n') return;
  for (float width = lines.width * step; lines.lines.back().width < minLastLine * lines.width; width *= step) {
    Lines even = breakLines(shownSize_, width);
    if (even.brokeWord || even.lines.size() > lines.lines.size()) return;
    lines = std::move(even);
  }
}

Label::Lines Label::fitLines() {
  const float width = fit_ == Fit::grow ? std::numeric_limits<float>::max() : size().x;
  shownSize_ = fontSize_;
  Lines lines = breakLines(shownSize_, width);
  const auto fits = [&] {
    const size_t count = lines.lines.size();  // a single line always fits: its height includes space around the letters
    return !lines.brokeWord && (count == 1 || heightOf(count, shownSize_) <= size().y);
  };
  const float smallest = fit_ == Fit::shrink ? minFontSize : fit_ == Fit::cut ? minFontSizeBeforeCut : fontSize_;
  while (!fits() && shownSize_ > smallest) lines = breakLines(--shownSize_, width);
  if (fit_ != Fit::cut) fillLastLine(lines);
  return lines;
}

void Label::arrange() {
  arranging_ = true;
  needsRedraw = true;
  auto [lines, width, brokeWord] = fitLines();
  if (fit_ == Fit::grow || fit_ == Fit::wrap)
    resize({fit_ == Fit::grow ? width : size().x, heightOf(lines.size(), shownSize_)});
  const size_t maxLines = size_t(std::max(1.f, size().y / heightOf(1, shownSize_) + 0.1f));
  const bool isCut = fit_ == Fit::cut && lines.size() > maxLines;
  if (isCut) lines.resize(maxLines);

  float y = -(size().y - heightOf(lines.size(), shownSize_)) * (1 - pivot().y);
  y -= (lineHeight_ + Letters::capitalHeight) / 2 * shownSize_;  // centres capital letters in their line
  shownLetters_.clear();
  for (const Line& line : lines) {
    showLine(line, y, isCut && &line == &lines.back());
    y -= heightOf(1, shownSize_);
  }
  arranging_ = false;
}

// Adds a line to the shown letters. A cut line loses letters at its end until the dots fit.
void Label::showLine(Line line, float y, bool isCut) {
  const float dot = Letters::advance(font_, ellipsis[0], 0) * shownSize_, dots = isCut ? 3 * dot : 0;
  while (isCut && line.to > line.from && line.width + dots > size().x) line.width -= advance(--line.to) * shownSize_;
  float x = (size().x - line.width - dots) * (align_ ? float(*align_) / 2 : pivot().x);
  for (size_t i = line.from; i < line.to; ++i) {
    shownLetters_.push_back({letters_[i].code, letters_[i].color, {x, y}});
    x += advance(i) * shownSize_;
  }
  for (size_t i = 0; isCut && i < ellipsis.size(); ++i) shownLetters_.push_back({ellipsis[i], {}, {x + float(i) * dot, y}});
}

// Drawing

void Label::drawLetters(Canvas& canvas, Color color, bool tagged, float outline, float drop) const {
  const Rect where = box();
  for (const Letter& letter : shownLetters_) {
    if (letter.code == ' ') continue;
    const auto& drawn = Letters::letter(font_, letter.code, shownSize_, outline, drop);
    const Vec2 size = drawn.picture.size();
    const Vec2 line{where.x + letter.place.x, canvas.snapToPixel(where.y + where.h + letter.place.y)};
    const Vec2 corner = line + drawn.corner;
    const Color own = tagged && letter.color ? letter.color->withAlpha(float(color.a) / 255) : color;
    canvas.drawPicture(drawn.picture, {corner.x, corner.y - size.y, size.x, size.y}, own);
  }
}

void Label::draw(Canvas& canvas) const {
  const Rect where = box();
  const float outline = std::max(2.6f, shownSize_ / 10), around = shownSize_ / 2;
  if (!canvas.isVisible({where.x - around, where.y - around, where.w + 2 * around, where.h + 2 * around})) return;
  if (outline_) drawLetters(canvas, outline_->withAlpha(float(color().a) / 255), false, outline, 0.07f * shownSize_);
  drawLetters(canvas, color(), true, 0, 0);
}
