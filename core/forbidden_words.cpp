/*
 * Looks for listed words anywhere in a text, with exact case, so a word also counts inside a
 * longer one. The list is loaded at the first check and then kept for the run. While it can't be
 * loaded, no text is rejected.
 */
#include "forbidden_words.h"

#include "engine/format.h"
#include "engine/state.h"
#include "resources.h"

namespace Util {
namespace {

const std::vector<std::string>& forbiddenWords() {
  static PerRun<std::optional<std::vector<std::string>>> words;
  if (*words) return **words;
  const auto text = ResourceLoader::Load_Text("ForbidenWord");
  if (!text) {
    logs::errorOnce("the list of forbidden words is missing");
    static const std::vector<std::string> none;  // not stored in `words`, so the next call tries to load the list again
    return none;
  }
  words->emplace();
  for (std::string_view line : split(*text, '\n')) {
    // A carriage return left at the end would become part of the word, which would then hardly
    // ever match.
    if (line.ends_with('\r')) line.remove_suffix(1);
    // An empty word would be found in any text, so one blank line would forbid everything.
    if (!line.empty()) (*words)->emplace_back(line);
  }
  return **words;
}

}  // namespace

bool CheckForbidenWord(std::string_view text) {
  std::string word;
  return CheckForbidenWordWithString(text, word);
}

bool CheckForbidenWordWithString(std::string_view text, std::string& banword) {
  banword.clear();
  for (const std::string& word : forbiddenWords())
    if (text.find(word) != text.npos) return banword = word, true;
  return false;
}

}  // namespace Util
