#include "patch.h"

#include "core/resources.h"
#include "engine/bundles.h"
#include "engine/format.h"
#include "engine/json.h"
#include "engine/state.h"
#include "net/answers.h"
#include "net/central_manager.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/screens.h"

namespace {

using Bundles = std::vector<ResourceLoader::Listed>;
using Downloads = std::vector<http::Request>;

constexpr size_t workers = 4;

struct State {
  std::string address;  // of the patch files
  std::string version;  // that the game has
  std::shared_ptr<Downloads> downloads;
  size_t wanted = 0;
  RoutineRef realTime;
};
PerRun<State> s;

Bundles readList(const http::Request& answer) {  // a damaged one counts as empty
  Bundles list;
  for (const auto& entry : jsonObjects(answer.text(), "Datas")) {
    const auto name = entry.find("Name"), hash = entry.find("Hash");
    if (name == entry.end() || hash == entry.end()) return {};
    list.push_back({name->second, Hash::parse(hash->second)});
  }
  return list;
}

Routine finish(std::shared_ptr<http::Request> request) {
  co_await Until{[request] { return request->done(); }};
}

std::shared_ptr<http::Request> ask(const std::string& file) {
  return std::make_shared<http::Request>(http::get(s->address + file));
}

std::string versionIn(const http::Request& answer) { return std::string(split(std::string_view(answer.text()), ',')[0]); }

// Downloads what the cache lacks, a few at a time. `complete` says whether all is there then.
Routine fetch(Bundles list, std::string folder, std::shared_ptr<bool> complete) {
  std::erase_if(list, [](const auto& entry) { return bundles::cached(entry.name, entry.hash); });
  const auto downloads = s->downloads = std::make_shared<Downloads>();
  s->wanted = list.size();
  const auto running = [downloads] {
    return size_t(std::ranges::count_if(*downloads, [](const auto& d) { return !d.done(); }));
  };
  for (const auto& [name, hash] : list) {
    downloads->push_back(bundles::download(s->address + folder + "/" + name, name, hash));
    co_await Until{[running] { return running() < workers; }};
  }
  co_await Until{[running] { return running() == 0; }};
  *complete = std::ranges::all_of(*downloads, &http::Request::ok);
}

// Waits until the player asks for another try.
Routine tellFailure() {
  static Node box;
  destroy(box);
  box = CommonFunction::ShowMessagePopup_TextKey("TITLE_VERSION_ERROR_TITLE", "TITLE_SERVER_ERROR_DESC2",
                                                 [] { destroy(box); });
  co_await Until{[] { return !box; }};
}

void updateAdminRealTimeCDNVersion(const GameManager::Record& record) {
  if (std::exchange(GameManager::session->admin_realTimeCDNVersion, record.key) == record.key || ProcessButton::inBattle())
    return;
  s->realTime.stop();
  s->realTime = ProcessButton::uiRoot().get<UIManager>()->start(Patch::updateRealTime());
}
const GameManager::Records records{{wire::BT_::updateAdminRealTimeCDNVersion, updateAdminRealTimeCDNVersion}};

}  // namespace

Routine Patch::update(std::string serverAddress) {
  s->address = serverAddress + "/patch/Android/";
  while (true) {
    const auto version = ask("patchlist/resourceversion.kvo"), answer = ask("patchlist/patchlist.kvo");
    co_await finish(version);
    co_await finish(answer);
    auto list = readList(*answer);
    const auto complete = std::make_shared<bool>(false);
    if (version->ok() && answer->ok() && !list.empty()) co_await fetch(list, "resources", complete);
    if (*complete) {
      s->version = versionIn(*version);
      s->wanted = 0;
      ResourceLoader::PreLoad(std::move(list));
      co_return;
    }
    co_await tellFailure();
  }
}

std::optional<float> Patch::progress() {
  if (s->wanted == 0) return {};
  float sum = 0;
  for (const http::Request& download : *s->downloads) sum += download.progress();
  return sum / float(s->wanted);
}

Routine Patch::checkVersion() {
  const auto answer = ask("patchlist/resourceversion.kvo");
  co_await finish(answer);
  if (!answer->ok()) co_return;  // the next check is near
  const auto fields = split(std::string_view(answer->text()), ',');
  const bool compulsory = fields.size() > 1 && fields[1] == "1";
  if (compulsory && fields[0] != s->version) ProcessButton::ShowPatchMessageBox();
}

Routine Patch::updateRealTime() {
  const auto complete = std::make_shared<bool>(false);
  while (true) {
    const auto answer = ask("realtime/patchlist.kvo");
    co_await finish(answer);
    if (!answer->ok()) {
      co_await tellFailure();
      continue;
    }
    co_await fetch(readList(*answer), "realtime", complete);
    if (*complete) co_return ResourceLoader::ReloadRealTime(readList(*answer));
    co_await RealSeconds(10);
  }
}
