// The letters of the game's fonts, as pictures.
#pragma once
#include "atlas.h"

namespace Letters {

enum class Font : uint8_t { main, japanese };

// Removes and returns the next character of a UTF-8 text. An invalid byte counts as a character.
char32_t takeCharacter(std::string_view& text);
std::string drawable(std::string_view text);  // without characters that no font can draw, such as emoji

// Japanese has its own font. A text with a Japanese character uses that font for all characters.
Font fontFor(std::u32string_view text);

// Distance from a letter to the next one (0 if there is none), as a share of the font size.
float advance(Font font, char32_t letter, char32_t next);
constexpr float capitalHeight = 0.7f;  // height of capital letters, as a share of the font size

struct Letter {
  Picture picture;  // white
  Vec2 corner;      // upper left corner, relative to the letter's place on the baseline, in units
};

// Returns a letter's picture for a font size in units. `outline` makes it thicker, and `drop` extends it downwards.
const Letter& letter(Font font, char32_t letter, float size, float outline = 0, float drop = 0);

}  // namespace Letters
