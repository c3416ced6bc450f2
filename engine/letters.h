// The letters of the game's fonts, as pictures.
#pragma once
#include "atlas.h"

namespace Letters {

enum class Font : uint8_t { main, japanese };

char32_t take(std::string_view& text);        // the next character of a text in UTF-8; a wrong byte stands for itself
std::string drawable(std::string_view text);  // without what no font has a picture of, such as emoji

// Japanese has a font of its own, in which the whole text is set.
Font fontFor(std::u32string_view text);

// From a letter to the next one (0: there is none), as a share of the font's size.
float advance(Font font, char32_t letter, char32_t next);
constexpr float capitals = 0.7f;  // how high they stand, as such a share

struct Letter {
  Picture picture;  // white
  Vec2 corner;      // its upper left one, from the place on the line, in units
};

// A letter at a size in units; swollen by an outline, which a drop lengthens downwards.
const Letter& letter(Font font, char32_t letter, float size, float outline = 0, float drop = 0);

}  // namespace Letters
