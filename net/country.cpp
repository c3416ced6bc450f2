#include "country.h"

#include "core/text_manager.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/http.h"
#include "engine/json.h"
#include "engine/loop.h"
#include "engine/preferences.h"
#include "engine/state.h"
#include "network_manager.h"

namespace NetworkManager {
namespace {

constexpr int64_t retryInterval = 5000;

struct Search {
  std::vector<CountryService> services;  // empty if the country is known
  size_t service = 0;
  int64_t nextRequest = 0;  // when to send the next request
  std::optional<http::Request> request;
};
PerRun<Search> search;

void report(std::string_view country, int checkPoint, std::string_view error) {
  SendServerlog("Usertrace", formatText("Country : {0}checkPoint : {1}Error : {2}", country, checkPoint, error));
}

void finish(std::string country) {
  constexpr std::array failureCheckPoints{4, 5, 8, 11};
  const size_t service = std::min(search->service, failureCheckPoints.size() - 1);
  const int checkPoint = country.empty() ? failureCheckPoints[service] : 3 * int(service + 1);
  if (country.empty()) country = "KR";
  report(country, checkPoint, "");
  preferences::set(TextManager::countryKey, country);
  *search = {};
  TextManager::InitLangauge();
}

void continueSearch() {
  if (search->services.empty() || Clock::steady() < search->nextRequest) return;
  const CountryService& service = search->services[search->service];
  if (!search->request) search->request = http::get(service.address);
  if (!search->request->done()) return;
  const http::Request answer = std::move(*search->request);
  search->request.reset();
  if (answer.ok())
    if (const auto country = jsonText(answer.text(), service.key)) return finish(*country);
  search->service = (search->service + 1) % search->services.size();
  if (search->service > 0) return;
  search->nextRequest = Clock::steady() + retryInterval;
  report("", 13, answer.error());
  TextManager::ensureLanguage();
}
const bool searches = (Loop::onTickEnd(continueSearch), true);

}  // namespace

std::string country() { return preferences::getText(TextManager::countryKey); }

void findCountry(std::vector<CountryService> services) {
  if (country().empty()) *search = {.services = std::move(services)};
}

}  // namespace NetworkManager
