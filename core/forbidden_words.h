// Words that are forbidden in names and in messages to other players.
#pragma once

namespace Util {
bool CheckForbidenWord(std::string_view text);
bool CheckForbidenWordWithString(std::string_view text, std::string& banword);  // banword: the first one found
}  // namespace Util
