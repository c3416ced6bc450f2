/*
 * Turns characters into white pictures and measures their spacing with FreeType. Drawing and
 * measuring both choose the face through find(), so a letter borrowed from another font is also
 * spaced by that font. letter() renders a coverage mask, lengthens it for a drop, pads it and
 * packs it, while advance() works in font units and needs no size. Both keep their results in one
 * shared Fonts object, which is made on first use.
 */
#include "letters.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H

namespace Letters {
namespace {

// The last font draws the rare Korean syllables that the first one lists but can't draw.
constexpr std::array fontFiles{"NanumSquareRoundB.ttf", "Mplus1-SemiBold.otf", "NanumBarunGothicBold.ttf"};
constexpr float weight = 0.0125f;  // makes letters a little bolder than in their font, as a share of the size

int fixed(float value) { return int(std::lround(value * 64)); }  // FreeType counts in 64ths

struct Fonts {
  FT_Library library = nullptr;
  FT_Stroker stroker = nullptr;
  std::array<FT_Face, fontFiles.size()> faces{};
  std::array<std::unordered_map<uint64_t, float>, 2> advances;
  // A map leaves its entries in place when others are added, so the references that letter()
  // returns stay valid.
  std::map<std::tuple<Font, char32_t, int, int, int>, Letter> letters;

  Fonts() {
    FT_Init_FreeType(&library);
    FT_Stroker_New(library, &stroker);
    for (size_t i = 0; i < faces.size(); ++i) {
      const files::Path file = files::shippedFolder() / "builtin/fonts" / fontFiles[i];
      if (FT_New_Face(library, file.c_str(), 0, &faces[i]) != 0)
        throw std::runtime_error("the font can't be read: " + file.string());
    }
  }
};

Fonts& fonts() {
  static Fonts fonts;
  return fonts;
}

bool isBlank(char32_t letter) { return letter == ' ' || letter == 0xA0 || letter == 0x3000; }

// Returns 0 if this font can't draw the letter.
FT_UInt glyphOf(FT_Face face, char32_t letter) {
  const FT_UInt index = FT_Get_Char_Index(face, letter);
  // Blanks have no outline, so the test below would reject them.
  if (index == 0 || isBlank(letter)) return index;
  return FT_Load_Glyph(face, index, FT_LOAD_NO_SCALE) == 0 && face->glyph->outline.n_points > 0 ? index : 0;
}

// Finds the letter in the given font, or in another if that one lacks it.
std::pair<FT_Face, FT_UInt> find(Font font, char32_t letter) {
  // This is a copy, so the swap only affects this search: for japanese, the faces are tried in the
  // order 1, 0, 2.
  auto faces = fonts().faces;
  std::swap(faces[0], faces[size_t(font)]);
  for (const FT_Face face : faces)
    if (const FT_UInt index = glyphOf(face, letter)) return {face, index};
  // Index 0 is the font's missing glyph, so an unknown letter still has something to draw and
  // measure; drawable() takes the 0 as undrawable.
  return {faces[0], 0};
}

struct Mask {  // how much of each pixel the letter covers
  int left = 0, top = 0, width = 0, height = 0;
  std::vector<uint8_t> coverage;
};

Mask draw(Font font, char32_t letter, float size, float outline) {
  const auto [face, index] = find(font, letter);
  FT_Glyph glyph;
  // At 72 dots per inch a point is one pixel, so the size counts in pixels.
  if (FT_Set_Char_Size(face, 0, fixed(size), 72, 72) || FT_Load_Glyph(face, index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) ||
      FT_Get_Glyph(face->glyph, &glyph))
    return {};
  const FT_Stroker stroker = fonts().stroker;
  FT_Stroker_Set(stroker, fixed(outline), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
  // Replaces the glyph with its outer border and frees the old one. Filled, the border makes the
  // letter thicker by the stroker's radius.
  FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
  Mask mask;
  if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true) == 0) {
    const auto drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
    const FT_Bitmap& bitmap = drawn->bitmap;
    mask = {drawn->left, drawn->top, int(bitmap.width), int(bitmap.rows), {}};
    // Copied row by row, because a bitmap's pitch can be larger than its width.
    for (int y = 0; y < mask.height; ++y)
      mask.coverage.insert(mask.coverage.end(), bitmap.buffer + y * bitmap.pitch,
                           bitmap.buffer + y * bitmap.pitch + mask.width);
  }
  FT_Done_Glyph(glyph);
  return mask;
}

// Extends the letter downwards, as if it was drawn again and again, one pixel lower each time.
void lengthen(Mask& mask, int by) {
  const size_t row = size_t(mask.width), size = mask.coverage.size();
  for (int i = 0; i < by; ++i) {
    mask.coverage.resize(mask.coverage.size() + row);
    // Runs backwards so that each pixel meets the old value above it and the letter grows by one
    // row per pass. Forwards, the first pass would smear the top row all the way down. A column of
    // 9, 0 becomes 9, 9, 0 and then 9, 9, 9, 0.
    for (size_t at = mask.coverage.size(); at-- > row;)
      mask.coverage[at] = std::max(mask.coverage[at], mask.coverage[at - row]);
  }
  mask.height += size ? by : 0;
}

// Hangul syllables, from 0xAC00 on, lie outside these ranges, so Korean text keeps the main font.
bool isJapanese(char32_t c) {
  return (c >= 0x3000 && c <= 0x30FF) || (c >= 0x31F0 && c <= 0x31FF) || (c >= 0x3400 && c <= 0x9FFF) ||
         (c >= 0xF900 && c <= 0xFAFF) || (c >= 0xFF00 && c <= 0xFFEF);
}

}  // namespace

char32_t takeCharacter(std::string_view& text) {
  const auto first = uint8_t(text[0]);
  const size_t length = first < 0xC0 ? 1 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : 4;
  // Keeps the first byte's payload bits: for C3 A9, 0xC3 & 0x1F is 3, and the loop makes it 3 << 6
  // | 0x29 = 0xE9. The text must not be empty.
  char32_t code = length == 1 ? first : first & (0x7F >> length);
  size_t taken = 1;
  // Stops at a byte that doesn't continue the character, which then starts the next one.
  for (; taken < length && taken < text.size() && (text[taken] & 0xC0) == 0x80; ++taken)
    code = code << 6 | (text[taken] & 0x3F);
  text.remove_prefix(taken);
  return code;
}

std::string drawable(std::string_view text) {
  std::string result;
  while (!text.empty()) {
    const std::string_view before = text;
    // The drop in size is the number of bytes just taken, so the original bytes are copied.
    if (find(Font::main, takeCharacter(text)).second) result += before.substr(0, before.size() - text.size());
  }
  return result;
}

Font fontFor(std::u32string_view text) { return std::ranges::any_of(text, isJapanese) ? Font::japanese : Font::main; }

float advance(Font font, char32_t letter, char32_t next) {
  const bool pair = letter < 0x250 && next < 0x250;  // only Latin letters have kerning
  auto& known = fonts().advances[size_t(font)];
  // Without kerning the low half is 0, so such a letter has one entry whatever follows it.
  const uint64_t key = uint64_t(letter) << 32 | (pair ? next : 0);
  if (const auto found = known.find(key); found != known.end()) return found->second;
  const auto [face, index] = find(font, letter);
  FT_Vector kerning{};
  if (pair && next) FT_Get_Kerning(face, index, FT_Get_Char_Index(face, next), FT_KERNING_UNSCALED, &kerning);
  const bool loaded = FT_Load_Glyph(face, index, FT_LOAD_NO_SCALE) == 0;
  // Advance and kerning are both in font units: 600 and -50 in an em of 1000 give 0.55.
  const long units = loaded ? face->glyph->metrics.horiAdvance + kerning.x : 0;
  return known[key] = float(units) / float(face->units_per_EM);
}

const Letter& letter(Font font, char32_t code, float size, float outline, float drop) {
  constexpr float d = Picture::density;
  const auto key = std::tuple(font, code, fixed(size), fixed(outline), fixed(drop));
  const auto [at, isNew] = fonts().letters.try_emplace(key);
  Letter& letter = at->second;
  if (!isNew) return letter;
  // Even without an outline the stroke isn't zero: size 40 adds 40 * 0.0125 = 0.5 units.
  Mask mask = draw(font, code, size * d, (outline + size * weight) * d);
  lengthen(mask, int(std::lround(drop * d)));
  // Puts the corner on whole units, so that 2 x 2 of its pixels become exactly one pixel on a small screen.
  const int left = mask.left & 1, above = mask.top & 1;
  // A mask with left 3 and top 5 gets an empty column and row, which moves its corner to 2 and 6.
  Pixels pixels{mask.width + left, mask.height + above, {}};
  pixels.data.resize(size_t(pixels.width) * size_t(pixels.height));
  for (int y = 0; y < mask.height; ++y)
    for (int x = 0; x < mask.width; ++x)
      pixels.data[size_t((y + above) * pixels.width + x + left)] = mask.coverage[size_t(y * mask.width + x)] * 0x01010101u;
  letter.picture = pack(pixels);
  letter.corner = Vec2{float(mask.left - left), float(mask.top + above)} / d;
  return letter;
}

}  // namespace Letters
