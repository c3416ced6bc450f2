// All texts exist in all three languages, with the same placeholders and colours.
#include <gtest/gtest.h>

#include <regex>

#include "engine/files.h"
#include "engine/format.h"

namespace {

using Languages = std::vector<std::string>;  // Korean, English, Japanese

std::map<std::string, Languages> readTexts() {
  std::map<std::string, Languages> texts;
  for (const auto& entry : std::filesystem::directory_iterator("content/texts")) {
    if (entry.path().extension() != ".tsv") continue;
    std::string content = files::read(entry.path());
    EXPECT_TRUE(content.ends_with('\n')) << entry.path();
    content.pop_back();
    for (std::string_view line : split(content, '\n')) {
      const auto cells = split(line, '\t');
      EXPECT_EQ(cells.size(), 4u) << entry.path() << ": " << line;
      EXPECT_TRUE(texts.emplace(cells[0], Languages(cells.begin() + 1, cells.end())).second)
          << cells[0] << " is defined twice, the second time in " << entry.path();
    }
  }
  return texts;
}

// Returns the placeholders and colour tags, which must be the same in every language.
std::set<std::string> placeholders(const std::string& text) {
  static const std::regex mark(R"(\{[^}]*\}|\[[0-9A-Fa-f]{6}\]|\[-\])");
  std::set<std::string> found;
  for (std::sregex_iterator it(text.begin(), text.end(), mark), end; it != end; ++it) found.insert(it->str());
  return found;
}

TEST(Texts, AreCompleteInEveryLanguage) {
  const std::set<std::string> emptyOnPurpose{"GM_VAL"};
  const auto texts = readTexts();
  EXPECT_GT(texts.size(), 500u);
  for (const auto& [key, languages] : texts) {
    SCOPED_TRACE(key);
    EXPECT_FALSE(key.empty());
    for (const std::string& text : languages) {
      EXPECT_EQ(text.empty(), emptyOnPurpose.contains(key));
      EXPECT_EQ(placeholders(text), placeholders(languages[0])) << text;
      EXPECT_TRUE(std::ranges::none_of(text, [](unsigned char c) { return c < ' ' || c == 127 || c == '|'; })) << text;
    }
  }
}

// The guild's member list recognises roles by their texts, so no role's text may contain another's.
TEST(Texts, GuildRolesDoNotContainEachOther) {
  const auto texts = readTexts();
  for (size_t language = 0; language < 3; ++language) {
    const std::string& master = texts.at("PB_TEXT_GUILDMASTER").at(language);
    const std::string& deputy = texts.at("PB_TEXT_GUILDSUBMASTER").at(language);
    EXPECT_EQ(master.find(deputy), std::string::npos) << master;
    EXPECT_EQ(deputy.find(master), std::string::npos) << deputy;
  }
}

}  // namespace
