#include "patch.h"

#include "core/resources.h"
#include "engine/bundles.h"
#include "engine/json.h"
#include "lobby/shell/message_box.h"

namespace {

constexpr size_t workers = 4;

std::vector<ResourceLoader::Listed> readList(const std::string& json) {
  std::vector<ResourceLoader::Listed> list;
  for (const auto& entry : jsonObjects(json, "Datas"))
    list.push_back({jsonText(entry, "Name").value(), Hash::parse(jsonText(entry, "Hash").value())});
  return list;
}

// Waits until the player asks for another try.
Routine tellFailure() {
  const auto answered = std::make_shared<bool>(false);
  CommonFunction::ShowMessagePopup_TextKey("TITLE_VERSION_ERROR_TITLE", "TITLE_SERVER_ERROR_DESC2", [answered] { *answered = true; });
  co_await Until{[answered] { return *answered; }};
}

}  // namespace

Routine Patch::update(std::string serverAddress) {
  const std::string address = serverAddress + "/patch/Android/";
  while (true) {
    const auto answer = std::make_shared<http::Request>(http::get(address + "patchlist/patchlist.kvo"));
    co_await Until{[answer] { return answer->done(); }};
    auto list = answer->ok() ? readList(answer->text()) : std::vector<ResourceLoader::Listed>();
    const auto downloads = std::make_shared<std::vector<http::Request>>();
    bool complete = !list.empty();
    for (const auto& [name, hash] : list) {
      if (bundles::cached(name, hash)) continue;
      downloads->push_back(bundles::download(address + "resources/" + name, name, hash));
      co_await Until{[downloads] { return std::ranges::count_if(*downloads, [](const auto& d) { return !d.done(); }) < ptrdiff_t(workers); }};
    }
    co_await Until{[downloads] { return std::ranges::all_of(*downloads, &http::Request::done); }};
    for (const auto& download : *downloads) complete &= download.ok();
    if (complete) {
      ResourceLoader::PreLoad(std::move(list));
      co_return;
    }
    co_await tellFailure();
  }
}
