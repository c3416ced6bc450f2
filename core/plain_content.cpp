#include "plain_content.h"

#include "engine/format.h"
#include "engine/label.h"
#include "resources.h"
#include "text_lookups.h"

namespace PlainContent {
namespace {

std::string textOf(std::string_view key) {
  if (key.ends_with('*')) return TextManager::longestText(key.substr(0, key.size() - 1));
  const auto parts = split(key, '|');
  const std::vector<TextValue> values(parts.begin() + 1, parts.end());
  return formatText(TextManager::GetString(parts[0]), std::span<const TextValue>(values));
}

}  // namespace

void open(int language, const files::Path& content) {
  ResourceLoader::openFiles(content);
  TextManager::SetTitleStringTable();
  for (const char* name : {"StringTable_Dev", "StringTable_UI", "StringTable_System"})
    TextManager::addTexts(files::read(content / "texts" / (std::string(name) + ".tsv")));
  TextManager::SelectLanguage(TextManager::languages.at(size_t(language)));
  Label::setTextSource(textOf);
}

}  // namespace PlainContent
