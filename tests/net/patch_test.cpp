// Downloads new versions of the game's content, at the start and while the game is running.
#include "net/patch.h"
#include "core/resources.h"
#include "engine/bundles.h"
#include "engine/network.h"
#include "engine/touch.h"
#include "net/answers.h"
#include "online.h"
#include "ui/message_box.h"

namespace {

struct PatchFiles : Online {
  files::Path folder = std::filesystem::temp_directory_path() / "patch files";

  void startServer() override {
    remove_all(folder);
    create_directories(folder);
    create_directory_symlink(files::shippedFolder() / "data", folder / "data");
    server = std::make_unique<server::Server>(server::Options{.data = folder / "accounts", .content = folder});
    NetworkManager::koreaServer = server->url();
  }
  void put(const std::string& name, const std::string& content) {
    const files::Path path = folder / "patch/Android" / name;
    create_directories(path.parent_path());
    files::write(path, content);
  }
  void putBundle(const std::string& place, const std::string& list, const std::string& name, const std::string& text,
                 int size = 0) {
    const files::Path made = folder / "made";
    Bundle::write(made, {{"news", text}});
    publish(place, list, name, files::read(made), size);
  }
  void publish(const std::string& place, const std::string& list, const std::string& name, const std::string& content,
               int size = 0) {
    put(place + "/" + name, content);
    put(list, R"({"Datas": [{"Name": ")" + name + R"(", "Hash": ")" + Hash::of(content).text() + R"(", "Size": )" +
                  std::to_string(size) + "}]}");
  }
  void start(Routine routine) { ProcessButton::uiRoot().get<UIManager>()->start(std::move(routine)); }
  static bool equals(const std::optional<std::string>& text, std::string_view wanted) { return text && *text == wanted; }
};

}  // namespace

TEST_F(PatchFiles, DamagedFilesAreReportedAndRetried) {
  put("patchlist/resourceversion.kvo", "7,0");
  put("patchlist/patchlist.kvo", R"({"Datas": [{"Name": "text.assetbundle"}]})");
  start(Patch::update({server->url() + "/patch"}, true));
  const auto box = [] { return root().findOptional("UI/base/MessagePopup(Clone)"); };
  ASSERT_TRUE(runUntil([&] { return bool(box()); })) << "a damaged list must be reported";
  publish("resources", "patchlist/patchlist.kvo", "text.assetbundle", "published half");
  box().find("BtnClose").get<TouchArea>()->click();
  ASSERT_TRUE(runUntil([&] { return bool(box()); })) << "a damaged bundle must be reported";
  EXPECT_TRUE(box().textOf("Message2").starts_with("The server has a problem")) << "must not blame the player's connection";
  faults.clear();
  putBundle("resources", "patchlist/patchlist.kvo", "text.assetbundle", "old");
  box().find("BtnClose").get<TouchArea>()->click();
  EXPECT_TRUE(runUntil([] { return equals(ResourceLoader::Load_Text("news"), "old"); }));
  EXPECT_FALSE(box());

  put("patchlist/patchlist.kvo", "half a li");
  PlainContent::open();
  start(Patch::update({server->url() + "/patch"}, true));
  EXPECT_TRUE(runUntil([] { return equals(ResourceLoader::Load_Text("news"), "old"); }))
      << "the files on the device must be enough";
  EXPECT_FALSE(box());

  PlainContent::open();
  const struct {
    const char* version;
    bool isRequired;
  } cases[] = {{"7,1", false}, {"8", false}, {"8,0", false}, {"8,1", true}};
  for (const auto& c : cases) {
    put("patchlist/resourceversion.kvo", c.version);
    start(Patch::checkVersion());
    run(0.1f);
    EXPECT_EQ(bool(ProcessButton::messageBoxpopup), c.isRequired) << c.version;
  }
}

TEST_F(PatchFiles, FailedDownloadIsRetriedQuietly) {
  put("patchlist/resourceversion.kvo", "7,0");
  putBundle("resources", "patchlist/patchlist.kvo", "text.assetbundle", "new");
  const files::Path bundle = folder / "patch/Android/resources/text.assetbundle", away = folder / "away";
  rename(bundle, away);
  start(Patch::update({server->url() + "/patch"}, true));
  run(2.5f);
  rename(away, bundle);
  EXPECT_TRUE(runUntil([] { return equals(ResourceLoader::Load_Text("news"), "new"); }, 1.5f));
  EXPECT_FALSE(root().findOptional("UI/base/MessagePopup(Clone)")) << "the retry must not disturb the player";
}

// Each lost request takes half a minute to time out.
TEST_F(PatchFiles, GivesUpWhenNetworkIsSilent) {
  put("patchlist/resourceversion.kvo", "7,0");
  std::string list;
  for (int bundle = 0; bundle < 100; ++bundle)
    list += (bundle ? ", " : "") + (R"({"Name": ")" + std::to_string(bundle)) + R"(", "Hash": ")" + Hash::of("").text() +
            R"("})";
  put("patchlist/patchlist.kvo", R"({"Datas": [)" + list + "]}");
  int downloads = 0;
  network::deliver = [&](const std::string& address, const std::string&) {
    const bool isBundle = address.find("/resources/") != address.npos;
    downloads += isBundle;
    return network::Delivery{.lost = isBundle};
  };
  start(Patch::update({server->url() + "/patch"}, true));
  EXPECT_TRUE(runUntil([] { return bool(root().findOptional("UI/base/MessagePopup(Clone)")); }, 10));
  EXPECT_EQ(downloads, 20) << "must give up after five rounds of downloads, not try every file";
  network::deliver = nullptr;
}

TEST_F(PatchFiles, NewsUpdateWhileGameRuns) {
  put("patchlist/resourceversion.kvo", "7,0");
  putBundle("resources", "patchlist/patchlist.kvo", "text.assetbundle", "old");
  start(Patch::update({server->url() + "/patch"}, true));
  ASSERT_TRUE(runUntil([] { return equals(ResourceLoader::Load_Text("news"), "old"); }));
  GameManager::isGameStarted = true;
  for (const char* text : {"summer", "autumn"}) {
    putBundle("realtime", "realtime/patchlist.kvo", "realtime.assetbundle", text);
    GameManager::ReceiveDataST("177," + std::string(text) + ",$");
    EXPECT_TRUE(runUntil([&] { return equals(ResourceLoader::Load_RealTime("news"), text); }));
  }
  put("realtime/patchlist.kvo", "half a li");
  ResourceLoader::ReloadRealTime({});  // as after a restart
  GameManager::ReceiveDataST("177,winter,$");
  EXPECT_TRUE(runUntil([] { return equals(ResourceLoader::Load_RealTime("news"), "autumn"); }));
}

TEST_F(PatchFiles, AsksBeforeDownloadAndDeletesOldBundles) {
  put("patchlist/resourceversion.kvo", "7,0");
  put("realtime/patchlist.kvo", R"({"Datas": []})");
  const auto bundles = [] {
    const auto all = std::filesystem::directory_iterator(files::cacheFolder() / "bundles");
    return std::distance(begin(all), end(all));
  };
  const auto question = [] { return root().findOptional("UI/base/YesOrNoPopup(Clone)"); };
  for (const auto& [text, size, shown] : {std::tuple("large", 1572864, " 1.50 MB"), {"small", 20480, " 0.02 MB"}}) {
    putBundle("resources", "patchlist/patchlist.kvo", "text.assetbundle", text, size);
    start(Patch::update({server->url() + "/patch"}, false));
    ASSERT_TRUE(runUntil([&] { return bool(question()); }));
    EXPECT_TRUE(question().textOf("JustLabel").ends_with(shown)) << question().textOf("JustLabel");
    EXPECT_FALSE(Patch::progress()) << "must not download before the player agrees";
    question().find("Yes").get<TouchArea>()->click();
    ASSERT_TRUE(runUntil([&] { return equals(ResourceLoader::Load_Text("news"), text); }));
    EXPECT_FALSE(Patch::progress());
    Patch::updateRealTime();
    EXPECT_TRUE(runUntil([&] { return bundles() == 1; })) << text;
  }
}

TEST_F(PatchFiles, RequiredUpdateIsNoticedInLobby) {
  put("patchlist/resourceversion.kvo", "7,0");
  putBundle("resources", "patchlist/patchlist.kvo", "text.assetbundle", "old");
  start(Patch::update({server->url() + "/patch"}, true));
  ASSERT_TRUE(runUntil([] { return equals(ResourceLoader::Load_Text("news"), "old"); }));
  PlainContent::open();
  ASSERT_TRUE(signIn());
  run(2);
  put("patchlist/resourceversion.kvo", "8,1");
  EXPECT_TRUE(runUntil([] { return bool(ProcessButton::messageBoxpopup); }, 61));
}
