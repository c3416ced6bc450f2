// glimmerton [battle] [--server URL] [--data DIR] [--size WxH]
// Without a server's address it starts one inside itself, with accounts in the data folder.
#include <cstdio>
#include <future>

#include "core/back_key.h"
#include "core/playerinfo.h"
#include "core/resources.h"
#include "core/text_manager.h"
#include "engine/audio.h"
#include "engine/clock.h"
#include "engine/files.h"
#include "engine/format.h"
#include "engine/http.h"
#include "engine/loop.h"
#include "engine/preferences.h"
#include "engine/text_input.h"
#include "engine/window.h"
#include "lobby/shell/loaders.h"
#include "lobby/shell/loading_gauge.h"
#include "lobby/shell/message_box.h"
#include "lobby/shell/requests.h"
#include "lobby/shell/screens.h"
#include "net/central_manager.h"
#include "net/network_manager.h"
#include "patch.h"
#include "server/server.h"
#include "without_lobby.h"

namespace {

using ProcessButton::UI_STATE;

struct Options {
  std::string battle, server;
  int width = 540, height = 960;
};

Options read(int argc, char** argv) {
  Options options;
  for (int i = 1; i < argc; ++i) {
    const std::string name = argv[i];
    if (!name.starts_with("--")) {
      options.battle = name;
      continue;
    }
    if (i + 1 == argc) throw std::runtime_error(name + " needs a value");
    const std::string value = argv[++i];
    if (name == "--server") options.server = value;
    else if (name == "--data") files::setDataFolder(value);
    else if (name == "--size" && std::sscanf(value.c_str(), "%dx%d", &options.width, &options.height) == 2) continue;
    else throw std::runtime_error("unknown: " + name + " " + value);
  }
  return options;
}

UI_STATE battleNamed(const std::string& name) {
  static const std::map<std::string, UI_STATE> battles{
      {"", UI_STATE::lobby}, {"single", UI_STATE::battle_single},     {"tutorial", UI_STATE::battle_single},
      {"coop", UI_STATE::battle_coop_ai},      {"totalwar", UI_STATE::battle_totalwar},
      {"randomtotalwar", UI_STATE::battle_randomtotalwar},
      {"punitivewar", UI_STATE::battle_punitivewar}};
  const auto found = battles.find(name);
  if (found == battles.end()) throw std::runtime_error("there is no battle \"" + name + "\"");
  return found->second;
}

// First the content, then the account, which opens the lobby.
struct Startup : Component {
  Node sign;   // shown meanwhile

  Routine run(std::string server, UI_STATE battle = UI_STATE::lobby) {
    destroy(sign);
    sign = ProcessButton::GetPrefabs("Defalut/Prefabs/Loading");
    co_await Patch::update(server);
    start(Patch::updateRealTime());
    co_await GameManager::Connect();
    ProcessButton::showLoadingBar(1.f);
    destroy(sign);
    if (playerinfo::Data_int[playerinfo::ST_characterdata_int::tutorialindex] == 0 && battle == UI_STATE::lobby) battle = UI_STATE::battle_single;   // which teaches how to fight
    if (battle != UI_STATE::lobby) enterBattle(battle);
  }
  void update() override {
    const auto progress = sign ? Patch::progress() : std::nullopt;
    if (!progress) return;
    sign.show("Bar");
    sign.fill("Bar", *progress);
    sign.text("Text", TextManager::GetString("TITLE_PATCH_DOWNLOAD") + std::to_string(int(*progress * 100)) + "%");
  }
};

void bindInput() {
  Window::onTouchDown = Touch::down;
  Window::onTouchMove = Touch::move;
  Window::onTouchUp = Touch::up;
  Window::onText = Keyboard::type;
  Window::onComposition = Keyboard::compose;
  Window::onKey = [](Window::Key key) {
    if (key == Window::Key::erase) Keyboard::erase();
    if (key == Window::Key::enter) Keyboard::submit();
  };
  Keyboard::onFocus = [](Ref<TextInput> input) {
    if (!input) return Window::stopTyping();
    const Rect box = input->box();
    const Transform toScreen = input->node().transform();
    const Vec2 corner = toScreen({box.x, box.y}), opposite = toScreen({box.x + box.w, box.y + box.h});
    Window::startTyping({corner.x, corner.y, opposite.x - corner.x, opposite.y - corner.y});
  };
}

// None when the player has named another one.
std::unique_ptr<server::Server> ownServer(const std::string& other) {
  if (!other.empty()) return nullptr;
  return std::make_unique<server::Server>(server::Options{.data = files::dataFolder() / "server", .content = files::shippedFolder()});
}

void play(const Options& options) {
  const UI_STATE battle = battleNamed(options.battle);
  auto starting = std::async(std::launch::async, ownServer, options.server);
  Window::open("Glimmerton", options.width, options.height);
  bindInput();
  audio::open();
  ResourceLoader::openBuiltIn();
  const auto own = starting.get();
  const std::string address = own ? own->url() : options.server;
  NetworkManager::koreaServer = NetworkManager::southEastAsiaServer = address;
  TextManager::countryServices = {{address + "/country", "countryCode"}};
  TextManager::InitLangauge();
  Loop::onTickStart(http::pump);
  Loop::onTickEnd([] { audio::update(Clock::tickSeconds); });
  BackKeyManager::Init();
  const auto startup = create("Startup").add<Startup>();
  ProcessButton::connections.SetupLogout = [=] {
    ProcessButton::Onclick_close();
    startup->start(startup->run(address));
  };
  startup->start(startup->run(address, battle));
  Window::run();
  preferences::save();
  audio::close();
  Window::close();
}

}  // namespace

int main(int argc, char** argv) {
  try {
    play(read(argc, argv));
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "glimmerton: %s\n", error.what());
    return 1;
  }
}
