#include "text_manager.h"

#include "engine/clock.h"
#include "engine/files.h"
#include "engine/format.h"
#include "engine/http.h"
#include "engine/json.h"
#include "engine/label.h"
#include "engine/loop.h"
#include "engine/preferences.h"
#include "engine/state.h"
#include "game_data.h"
#include "ui/requests.h"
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

constexpr const char *languageKey = "Language", *countryKey = "deviceSelectedCountry";
constexpr int64_t pauseBetweenRounds = 5000;
constexpr int english = 1;

void add(std::string_view key, const std::array<std::string_view, languages.size()>& texts) {
  if (key.empty() || s->table.contains(key)) return;
  Texts& entry = s->table[std::string(key)];
  for (size_t i = 0; i < texts.size(); ++i) entry[i] = DataReplace(texts[i]);
}

// Labels with a key are written as soon as there are texts, and anew when they change.
void showTexts() {
  if (s->language >= 0) Label::setTexts(GetString);
}

// Asks one service after the other for the player's country.
struct Search {
  bool running = false;
  size_t service = 0;
  int64_t next = 0;  // when to ask
  std::optional<http::Request> request;
};
PerRun<Search> search;

void report(std::string_view country, int checkPoint, std::string_view error) {
  ProcessButton::SendServerlog("Usertrace",
                               formatText("Country : {0}checkPoint : {1}Error : {2}", country, checkPoint, error));
}

void found(std::string country) {
  constexpr std::array withoutCode{4, 5, 8, 11};
  const size_t service = std::min(search->service, withoutCode.size() - 1);
  const int checkPoint = country.empty() ? withoutCode[service] : 3 * int(service + 1);
  if (country.empty()) country = "KR";
  report(country, checkPoint, "");
  preferences::set(countryKey, country);
  *search = {};
  InitLangauge();
}

void searchOn() {
  if (!search->running || Clock::steady() < search->next || countryServices.empty()) return;
  const CountryService& service = countryServices[search->service];
  if (!search->request) search->request = http::get(service.address);
  if (!search->request->done()) return;
  const http::Request answer = std::move(*search->request);
  search->request.reset();
  if (answer.ok())
    if (const auto country = jsonText(answer.text(), service.key)) return found(*country);
  search->service = (search->service + 1) % countryServices.size();
  if (search->service > 0) return;
  search->next = Clock::steady() + pauseBetweenRounds;
  report("", 13, answer.error());
  if (s->language >= 0) return;
  s->language = english;  // meanwhile: without a network, too, the player must read why it doesn't go on
  ResetStringTable();
}

const bool searches = (Loop::onTickEnd(searchOn), GameDataManager::onLoad(ResetStringTable), true);

}  // namespace

std::string GetString(std::string_view key) {
  if (s->language >= 0 && !key.empty() && !s->table.contains(key))
    logs::errorOnce("there is no text \"" + std::string(key) + "\"");
  return FindString(key);
}

std::string FindString(std::string_view key) {
  const auto found = s->language < 0 ? s->table.end() : s->table.find(key);
  return found == s->table.end() ? "" : found->second[size_t(s->language)];
}

bool SelectLanguage(std::string_view language) {
  const auto at = std::ranges::find(languages, language);
  s->language = at == languages.end() ? -1 : int(at - languages.begin());
  if (s->language < 0) return false;
  preferences::set(languageKey, language);
  showTexts();
  return true;
}

int languageIndex() { return s->language; }
bool IsInit() { return s->language >= 0 && !s->table.empty(); }

void InitLangauge() {
  const std::string country = preferences::getText(countryKey);
  search->running = country.empty();  // it also chooses the server
  std::string language = preferences::getText(languageKey);
  if (language.empty()) {
    if (country.empty()) return;
    language = country == "KR" ? "korean" : "english";
  }
  ResetStringTable();
  SelectLanguage(language);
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
      add(cell(table, row, 0), {cell(table, row, 1), cell(table, row, 2), cell(table, row, 3)});
  showTexts();
}

std::string DataReplace(std::string_view data) { return wire::unescape(data); }
std::string ReplaceToData(std::string_view data) { return wire::escape(data); }

}  // namespace TextManager
