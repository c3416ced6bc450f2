// Escapes and cleans texts that players type, for messages between game and server.
#pragma once

namespace wire {

// Escapes the characters that separate fields. Drops vertical bars, which have no escape.
std::string escape(std::string_view text);
std::string unescape(std::string_view text);

// For texts that are sent without escapes: drops separators, emoji and unreadable characters.
std::string plain(std::string_view text);

bool isBlank(std::string_view text);  // true if the text has only spaces, or nothing at all

// Turns any bytes into valid UTF-8: wrong bytes become question marks, and zeros are dropped.
std::string readable(std::string_view bytes);

// Like readable(), but for one line of a log: line breaks, control codes and changes of writing direction become spaces.
std::string onOneLine(std::string_view bytes);

}  // namespace wire
