#include "plain_content.h"

#include "resources.h"
#include "text_manager.h"

namespace PlainContent {

void open(int language, const files::Path& content) {
  ResourceLoader::openFiles(content);
  TextManager::SetTitleStringTable();
  for (const char* name : {"StringTable_Dev", "StringTable_UI", "StringTable_System"})
    TextManager::addTexts(files::read(content / "texts" / (std::string(name) + ".tsv")));
  TextManager::SelectLanguage(TextManager::languages.at(size_t(language)));
}

}  // namespace PlainContent
