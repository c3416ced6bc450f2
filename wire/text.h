// Escaping what players type, for the texts that game and server exchange.
#pragma once

namespace wire {

// Typed text may hold what separates fields: the escapes carry it. A vertical bar can't be carried and is dropped.
std::string escape(std::string_view text);
std::string unescape(std::string_view text);

// Texts without escapes: what separates fields is dropped, and so are emoji and signs that nobody could read.
std::string plain(std::string_view text);

}  // namespace wire
