#include "plain_content.h"

#include "engine/atlas.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/templates.h"

namespace PlainContent {
namespace {

std::unordered_map<std::string, std::string> texts;

void readTexts(const files::Path& file, size_t language) {
  const std::string lines = files::read(file);
  for (const std::string_view line : split(lines, '\n')) {
    const auto cells = split(line, '\t');
    if (cells.size() <= language + 1) continue;
    std::string text(cells[language + 1]);
    for (size_t at; (at = text.find("\\n")) != std::string::npos;) text.replace(at, 2, "\n");
    texts.emplace(cells[0], std::move(text));
  }
}

}  // namespace

void open(int language, const files::Path& content) {
  setTemplateSource(templatesIn(content));
  for (const auto& atlas : std::filesystem::directory_iterator(files::shippedFolder() / "atlases"))
    Atlases::add(atlas.path().filename().string(), files::read(atlas));
  texts.clear();
  for (const char* name : {"title", "StringTable_Dev", "StringTable_UI", "StringTable_System"})
    readTexts(content / "texts" / (std::string(name) + ".tsv"), size_t(language));
  Label::setTexts([](std::string_view key) {
    const std::string* found = text(std::string(key));
    return found ? *found : "";
  });
}

const std::string* text(const std::string& key) {
  const auto found = texts.find(key);
  return found == texts.end() ? nullptr : &found->second;
}

}  // namespace PlainContent
