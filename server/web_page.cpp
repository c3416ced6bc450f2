#include "web_page.h"

#include "chances.h"
#include "engine/format.h"

namespace server {
namespace {

// Returns a page whose title and paragraphs come from one text.
std::string document(const Content& content, int language, const std::string& key) {
  std::string text = content.translation(key, language);
  for (size_t end; (end = text.find("\\n")) != text.npos;) text.replace(end, 2, "<p>");
  const size_t title = std::min(text.find("<p>"), text.size());
  return webPageHead(text.substr(0, title)) + text.substr(title);
}

int languageNamed(std::string_view code) { return code == "ko" ? 0 : code == "ja" ? 2 : 1; }

}  // namespace

std::string webPageHead(std::string_view title) {
  constexpr const char* head =
      "<!doctype html><meta charset=utf-8><meta name=viewport content=\"width=device-width\"><style>"
      "body{{font:18px sans-serif;color:#2B1650;background:#FFF7E4;max-width:32em;margin:auto;padding:1em}}"
      "table{{width:100%;border-collapse:collapse}}td{{border-top:1px solid #D9CBB0;padding:.3em}}td+td{{text-align:right}}"
      "</style><title>{0}</title><h1>{0}</h1>";
  return formatText(head, title);
}

std::optional<std::string> webPage(const Content& content, std::string_view address) {
  const auto parts = split(address, '/');  // "", its name, the language
  if (parts.size() != 3) return {};
  const int language = languageNamed(parts[2]);
  if (parts[1] == "chances") return chancesPage(content, language);
  if (parts[1] == "capsules") return capsulesPage(content, language);
  if (parts[1] == "terms") return document(content, language, "UI_Terms");
  if (parts[1] == "privacy") return document(content, language, "UI_Privacy");
  return {};
}

}  // namespace server
