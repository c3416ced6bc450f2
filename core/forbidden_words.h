// Words that nobody may say to others, or be called.
#pragma once

namespace Util {
bool CheckForbidenWord(std::string_view text);
bool CheckForbidenWordWithString(std::string_view text, std::string& banword);  // the first one found
}  // namespace Util
