#include "patch.h"

#include "core/resources.h"
#include "core/text_manager.h"
#include "engine/bundles.h"
#include "engine/display.h"
#include "engine/format.h"
#include "engine/json.h"
#include "engine/random.h"
#include "engine/state.h"
#include "engine/tree.h"
#include "net/account_load.h"
#include "net/answers.h"
#include "net/central_manager.h"
#include "net/network_manager.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/screens.h"

namespace {

using bundles::Listed;
using List = std::vector<Listed>;

constexpr size_t maxParallel = 4;
constexpr int64_t megabyte = 1024 * 1024;

// The download of all bundles that are in a list, but not in the cache.
struct Download {
  List missing;
  std::vector<http::Request> requests;

  explicit Download(const List& list) {
    std::ranges::copy_if(list, std::back_inserter(missing),
                         [](const Listed& b) { return !bundles::cached(b.name, b.hash); });
  }
  int64_t size() const {
    int64_t sum = 0;
    for (const Listed& bundle : missing) sum += bundle.size;
    return sum;
  }
  size_t running() const {
    return size_t(std::ranges::count_if(requests, [](const auto& request) { return !request.done(); }));
  }
  size_t arrived() const { return size_t(std::ranges::count_if(requests, &http::Request::ok)); }
  float progress() const { return float(arrived()) / float(missing.size()); }
  bool complete() const { return arrived() == requests.size(); }
  bool noConnection() const { return std::ranges::any_of(requests, &http::Request::noConnection); }
  bool isDiskFull() const {
    int64_t left = size();
    for (size_t i = 0; i < requests.size(); ++i)
      if (requests[i].ok()) left -= missing[i].size;
    std::error_code error;
    return int64_t(std::filesystem::space(files::dataFolder(), error).available) < left && !error;
  }
};

struct State {
  std::string address;                 // where the patch files are
  std::string version;                 // the version that the game has
  List list;                           // the bundles of this version
  std::shared_ptr<Download> download;  // the one that the player waits for
  RoutineRef realTime;
};
PerRun<State> s;

std::optional<List> readList(std::string_view text) {  // none if the text is damaged
  const auto entries = jsonObjects(text, "Datas");
  if (!entries) return {};
  List list;
  for (const auto& entry : *entries) {
    const auto name = entry.find("Name"), hash = entry.find("Hash"), size = entry.find("Size");
    if (name == entry.end() || hash == entry.end()) continue;
    list.push_back({name->second, Hash::parse(hash->second), size == entry.end() ? 0 : readLong(size->second).value_or(0)});
  }
  return list;
}

// Files with the last good lists. If the server has a damaged list, the game uses these, provided the cache has all bundles.
constexpr const char *patchListFile = "PatchList.kvo", *realTimeListFile = "PatchRealTime.kvo";

List loadLastList(const char* name) {
  const files::Path path = files::cacheFolder() / name;
  const auto list = exists(path) ? readList(files::read(path)) : std::nullopt;
  return list && Download(*list).missing.empty() ? *list : List();
}

void saveList(const char* name, const std::string& list) {
  guarded("keeping", name, [&] { files::writeQuickly(files::cacheFolder() / name, list); });
}

Routine waitFor(std::shared_ptr<http::Request> request) {
  co_await Until{[request] { return request->done(); }};
}

std::shared_ptr<http::Request> requestFile(const std::string& file) {
  return std::make_shared<http::Request>(http::get(s->address + file));
}

std::string readVersion(const http::Request& answer) { return std::string(split(std::string_view(answer.text()), ',')[0]); }

// Downloads the missing bundles, and repeats only those that fail. Starts no more requests after a lost connection, because
// they would all time out.
Routine fetch(std::shared_ptr<Download> download, std::string folder) {
  constexpr int maxFailures = 5;
  download->requests.resize(download->missing.size());
  for (int triesLeft = maxFailures;;) {
    const size_t before = download->arrived();
    for (http::Request& request : download->requests)
      if (!request.ok()) request = {};
    for (size_t i = 0; i < download->missing.size() && !download->noConnection(); ++i) {
      if (download->requests[i].ok()) continue;
      const auto& [name, hash, size] = download->missing[i];
      download->requests[i] = bundles::download(s->address + folder + "/" + name, name, hash);
      co_await Until{[download] { return download->running() < maxParallel; }};
    }
    co_await Until{[download] { return download->running() == 0; }};
    triesLeft = download->arrived() > before ? maxFailures : triesLeft - 1;
    if (download->complete() || download->isDiskFull() || triesLeft == 0) co_return;
    co_await RealSeconds(1);
  }
}

// Reports how far the download gets, in steps of 25%.
Routine traceProgress(std::shared_ptr<Download> download) {
  for (const int percent : {0, 25, 50, 75}) {
    co_await Until{[=] { return download->progress() * 100 > float(percent); }};
    NetworkManager::sendTrace("DownLoadPatchProcessing_" + std::to_string(percent));
  }
}

Node box;  // the open message or question

// Shows an error, and waits until the player wants to try again.
Routine showFailure(std::string titleKey, std::string textKey) {
  destroy(box);
  box = CommonFunction::ShowMessagePopup_TextKey(titleKey, textKey, [] { destroy(box); });
  co_await Until{[] { return !box; }};
}
Routine showFailure(bool noConnection) {
  return showFailure("TITLE_VERSION_ERROR_TITLE", noConnection ? "TITLE_SERVER_ERROR_DESC2" : "TITLE_SERVER_ERROR_DESC");
}

// Asks the player, and waits for a yes. A no quits the game.
Routine askForDownload(int64_t size) {
  const std::string text =
      formatText("{0} {1:f2} MB", TextManager::GetString("TITLE_PATCH_PROGRESS_DESC"), float(size) / megabyte);
  box = CommonFunction::ShowYesOrNoPopup(
      TextManager::GetString("TITLE_NOTICE_TITLE"), text, [] { destroy(box); }, Display::quit);
  co_await Until{[] { return !box; }};
}

Routine loadRealTime() {
  while (true) {
    const auto answer = requestFile("realtime/patchlist.kvo");
    co_await waitFor(answer);
    if (!answer->ok()) {
      co_await showFailure(answer->noConnection());
      continue;
    }
    auto list = readList(answer->text());
    if (!list) {
      if (const List last = loadLastList(realTimeListFile); !last.empty()) ResourceLoader::ReloadRealTime(last);
      co_return;
    }
    const auto download = std::make_shared<Download>(*list);
    co_await fetch(download, "realtime");
    if (!download->complete()) {
      co_await RealSeconds(10);
      continue;
    }
    saveList(realTimeListFile, answer->text());
    ResourceLoader::ReloadRealTime(*list);
    std::ranges::copy(s->list, std::back_inserter(*list));
    co_return bundles::keepOnly(*list);  // safe now, because no download is running
  }
}

bool tryLoad(const List& list) {
  try {
    ResourceLoader::PreLoad(list);
    return true;
  } catch (const std::runtime_error& error) {
    logs::warning(std::string("the published patch is damaged: ") + error.what());
    return false;
  }
}

// The server sends the version often. The title has already downloaded the first one.
void onRealTimeVersion(std::string_view version) {
  if (ProcessButton::inBattle() || std::exchange(*Patch::realTimeVersion, version) == version) return;
  if (GameManager::isGameStarted) Patch::updateRealTime();
}
const GameManager::AccountParts parts{{GameManager::AccountPart::patchVersion, onRealTimeVersion}};
const GameManager::Records records{
    {wire::BT_::updateAdminRealTimeCDNVersion, [](const GameManager::Record& record) { onRealTimeVersion(record.key); }}};

}  // namespace

Routine Patch::update(std::vector<std::string> hosts, bool isOnDevice) {
  s->realTime.stop();
  NetworkManager::sendTrace("DownLoadPatchInit");
  bool isAllowed = isOnDevice;
  for (size_t host = size_t(visualRandom.range(0, int(hosts.size())));; ++host) {
    s->address = hosts[host % hosts.size()] + "/Android/";
    const auto version = requestFile("patchlist/resourceversion.kvo"), answer = requestFile("patchlist/patchlist.kvo");
    co_await waitFor(version);
    co_await waitFor(answer);
    List list = readList(answer->text()).value_or(List());
    const bool isNew = !list.empty();
    if (!isNew) list = loadLastList(patchListFile);
    if (!version->ok() || !answer->ok() || list.empty()) {
      co_await showFailure(version->noConnection() || answer->noConnection());
      continue;
    }
    const auto download = std::make_shared<Download>(list);
    if (!download->missing.empty()) {
      if (!isAllowed) {
        co_await askForDownload(download->size());
        isAllowed = true;
      }
      s->download = download;
      const RoutineRef trace = UIManager::instance->start(traceProgress(download));
      co_await fetch(download, "resources");
      if (!download->complete()) trace.stop();
      s->download.reset();
      NetworkManager::sendTrace(download->complete() ? "DownLoadPatchComplete" : "DownLoadPatchError");
    }
    if (download->complete() && tryLoad(list)) {
      if (isNew) saveList(patchListFile, answer->text());
      s->version = readVersion(*version);
      s->list = list;
      co_return;
    }
    co_await (download->isDiskFull() ? showFailure("TITLE_NOTICE_TITLE", "TITLE_NO_ROOM")
                                     : showFailure(download->noConnection()));
  }
}

std::optional<float> Patch::progress() { return s->download ? std::optional(s->download->progress()) : std::nullopt; }

bool Patch::isAsking() { return box.shown(); }

Routine Patch::checkVersion() {
  const auto answer = requestFile("patchlist/resourceversion.kvo");
  co_await waitFor(answer);
  if (!answer->ok()) co_return;  // the next check comes soon
  const auto fields = split(std::string_view(answer->text()), ',');
  const bool compulsory = fields.size() > 1 && fields[1] == "1";
  if (compulsory && fields[0] != s->version) ProcessButton::ShowPatchMessageBox();
}

void Patch::updateRealTime() {
  s->realTime.stop();
  s->realTime = UIManager::instance->start(loadRealTime());
}
