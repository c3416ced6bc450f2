#include "text_manager.h"

#include "engine/files.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/preferences.h"
#include "engine/state.h"
#include "game_data.h"
#include "text_lookups.h"
#include "wire/text.h"

namespace TextManager {
namespace {

using Texts = std::array<std::string, languages.size()>;

struct Hasher {
  using is_transparent = void;
  size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};

struct State {
  std::unordered_map<std::string, Texts, Hasher, std::equal_to<>> table;
  int language = -1;
};
PerRun<State> s;

constexpr const char* languageKey = "Language";

void add(std::string_view key, const std::array<std::string_view, languages.size()>& texts) {
  if (key.empty() || s->table.contains(key)) return;
  Texts& entry = s->table[std::string(key)];
  for (size_t i = 0; i < texts.size(); ++i) entry[i] = DataReplace(texts[i]);
}

// Fills the labels that have a key. Called whenever the texts or the language change.
void showTexts() {
  if (s->language >= 0) Label::setTextSource(GetString);
}

const bool reloads = (GameDataManager::onLoad(ResetStringTable), true);

}  // namespace

std::string GetString(std::string_view key) {
  if (s->language >= 0 && !key.empty() && !s->table.contains(key))
    logs::errorOnce("there is no text \"" + std::string(key) + "\"");
  return findString(key);
}

std::string findString(std::string_view key) {
  const auto found = s->language < 0 ? s->table.end() : s->table.find(key);
  return found == s->table.end() ? "" : found->second[size_t(s->language)];
}

std::string levelText(const TextValue& level) { return formatText(GetString("UI_Level"), level); }

std::span<const std::string> inAllLanguages(std::string_view key) {
  const auto found = s->table.find(key);
  return found == s->table.end() ? std::span<const std::string>() : found->second;
}

std::string longestText(std::string_view keyPrefix) {
  std::string longest;
  for (const auto& [key, texts] : s->table)
    if (const std::string& text = texts.at(size_t(s->language)); key.starts_with(keyPrefix) && text.size() > longest.size())
      longest = text;
  return longest;
}

bool SelectLanguage(std::string_view language, bool remembers) {
  const auto at = std::ranges::find(languages, language);
  s->language = at == languages.end() ? -1 : int(at - languages.begin());
  if (s->language < 0) return false;
  if (remembers) preferences::set(languageKey, language);
  showTexts();
  return true;
}

int languageIndex() { return s->language; }

void InitLangauge() {
  const std::string country = preferences::getText(countryKey);
  std::string language = preferences::getText(languageKey);
  if (language.empty()) {
    if (country.empty()) return;
    language = country == "KR" ? "korean" : "english";
  }
  ResetStringTable();
  SelectLanguage(language);
}

void ensureLanguage() {
  if (s->language >= 0) return;
  ResetStringTable();
  SelectLanguage("english", false);
}

void addTexts(std::string_view lines) {
  for (const std::string_view line : split(lines, '\n'))
    if (const auto cells = split(line, '\t'); cells.size() > languages.size()) add(cells[0], {cells[1], cells[2], cells[3]});
}

void SetTitleStringTable() {
  s->table.clear();
  addTexts(files::read(files::shippedFolder() / "builtin/texts/title.tsv"));
}

void ResetStringTable() {
  using namespace GameDataManager;
  SetTitleStringTable();
  for (const Table table : {Table::StringTable_Dev, Table::StringTable_UI, Table::StringTable_System})
    for (int row = 0; row < rows(table); ++row)
      add(cell({table, 0}, row), {cell({table, 1}, row), cell({table, 2}, row), cell({table, 3}, row)});
  showTexts();
}

std::string DataReplace(std::string_view data) { return wire::unescape(data); }
std::string ReplaceToData(std::string_view data) { return wire::escape(data); }

}  // namespace TextManager
