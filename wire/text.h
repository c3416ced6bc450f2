// Escaping what players type, for the texts that game and server exchange.
#pragma once

namespace wire {

// Typed text may hold what separates fields: the escapes carry it. A vertical bar can't be carried and is dropped.
std::string escape(std::string_view text);
std::string unescape(std::string_view text);

// Texts without escapes: what separates fields is dropped, and so are emoji and signs that nobody could read.
std::string plain(std::string_view text);

bool isBlank(std::string_view text);  // nothing in it can be seen

// What anybody may have sent, as a text in UTF-8: wrong bytes become question marks, and a 0 goes.
std::string readable(std::string_view bytes);

// The same on one line, for a log: nothing in it begins a new line, hides what stands before it or turns it round.
std::string onOneLine(std::string_view bytes);

}  // namespace wire
