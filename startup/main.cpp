// The game's main program. Without --server, it runs a server of its own, with accounts in the data folder.
#include <fcntl.h>
#include <sys/file.h>

#include <cstdio>
#include <future>

#include "battle/base/explain.h"
#include "battle/results/fight.h"
#include "core/resources.h"
#include "core/text_manager.h"
#include "engine/audio.h"
#include "engine/display.h"
#include "engine/files.h"
#include "engine/platform.h"
#include "engine/preferences.h"
#include "engine/text_input.h"
#include "identity_dialogue.h"
#include "net/country.h"
#include "net/network_manager.h"
#include "server/server.h"
#include "title.h"
#include "ui/back_key.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/screens.h"
#include "wire/requests.h"

namespace {

using ProcessButton::UI_STATE;

constexpr const char* help =
    R"(glimmerton [single | coop | totalwar | randomtotalwar | punitivewar | idle | tutorial] [--server URL] [--data DIR]
    [--size WxH] [--debug 1]
  --server  the server to play on; default: a built-in one, just for you
  --data    the folder for the player's data; a second player on this machine needs their own
  --size    the size of the window; default: 540x960
  --debug   1 shows random draws, health and damage in battles. You can then summon dice without SP, your opponent doesn't
            play, and merges give the first die of the deck. Only works without --server
)";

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
    if (name == "--server") options.server = value.substr(0, value.find_last_not_of('/') + 1);
    else if (name == "--data") files::setDataFolder(value);
    else if (name == "--debug") GameManager::IsLogDebuggingMode = value == "1";
    else if (name == "--size" && std::sscanf(value.c_str(), "%dx%d", &options.width, &options.height) == 2) continue;
    else throw std::runtime_error("unknown option: " + name + " " + value);
  }
  if (GameManager::IsLogDebuggingMode && !options.server.empty())
    throw std::runtime_error("--debug only works without --server, because it makes battles easy");
  return options;
}

using OpenBattle = void (*)();

template <UI_STATE screen>
void open() {
  ProcessButton::ChangeUI(screen);
}

// Total war costs a ticket, so the server's answer opens it.
void payTotalWar(const char* deck) { fight::requestBattle(wire::Totalpacket_type::startRandomTotalWar, "", deck); }

// Returns a function that opens the chosen battle once the lobby is ready. None means to stay in the lobby.
OpenBattle battleOpener(const std::string& battle) {
  static const std::map<std::string, OpenBattle> openers{{"", nullptr},
                                                         {"idle", nullptr},  // the small battle behind the lobby
                                                         {"tutorial", nullptr},
                                                         {"single", open<UI_STATE::battle_single>},
                                                         {"coop", open<UI_STATE::battle_coop_ai>},
                                                         {"totalwar", [] { payTotalWar("1"); }},
                                                         {"randomtotalwar", [] { payTotalWar("2"); }},
                                                         {"punitivewar", open<UI_STATE::battle_punitivewarLobby>}};
  const auto found = openers.find(battle);
  if (found == openers.end()) throw std::runtime_error("unknown battle \"" + battle + "\"; --help lists them");
  return found->second;
}

void bindInput() {
  Display::onTouchDown = Touch::down;
  Display::onTouchMove = Touch::move;
  Display::onTouchUp = Touch::up;
  Display::onText = Keyboard::type;
  Display::onComposition = Keyboard::compose;
  Display::onKey = [](Display::Key key) {
    if (key == Display::Key::erase) Keyboard::erase();
    if (key == Display::Key::enter) Keyboard::submit();
    if (key == Display::Key::paste) Keyboard::paste(platform::clipboardText());
  };
  Keyboard::onFocus = [](Ref<TextInput> input) {
    if (!input) return Display::stopTyping();
    const Rect box = input->box();
    const Transform toScreen = input->node().transform();
    const Vec2 corner = toScreen({box.x, box.y}), oppositeCorner = toScreen({box.x + box.w, box.y + box.h});
    Display::startTyping({corner.x, corner.y, oppositeCorner.x - corner.x, oppositeCorner.y - corner.y});
  };
}

// Throws if another game uses the data folder, because the two would overwrite each other's files.
void lockDataFolder() {
  const int folder = ::open(files::dataFolder().c_str(), O_RDONLY | O_CLOEXEC);  // locked until this game ends
  const auto isTaken = [&] { return flock(folder, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK; };
  for (int triesLeft = 50; isTaken(); --triesLeft) {  // after a quick restart, the previous game may still be closing
    if (triesLeft == 0)
      throw std::runtime_error(
          "the game is already running; to start it for a second player, add --data and another folder");
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
  }
}

// Returns none if the player has chosen another server.
std::unique_ptr<server::Server> startServer(const std::string& other) {
  if (!other.empty()) return nullptr;
  return std::make_unique<server::Server>(
      server::Options{.data = files::dataFolder() / "server", .content = files::shippedFolder(), .standInShop = true});
}

// Makes the player a newcomer, by using a new, empty data folder.
void useEmptyDataFolder() {
  const files::Path fresh = files::dataFolder() / "newcomer";
  std::filesystem::remove_all(fresh);
  files::setDataFolder(fresh);
}

// True if there is room for the accounts of the game's own server.
bool hasDiskSpace() {
  constexpr uintmax_t enough = 1 << 20;
  std::error_code unknown;
  return std::filesystem::space(files::dataFolder(), unknown).available >= enough || unknown;
}

void showDiskFull() {
  TextManager::InitLangauge();
  TextManager::ensureLanguage();
  CommonFunction::ShowMessagePopup_TextKey("TITLE_NOTICE_TITLE", "TITLE_NO_ROOM", Display::quit);
}

void openTitle(const TitleManager::StartOptions& options) {
  NetworkManager::koreaServer = NetworkManager::southEastAsiaServer = options.server;
  NetworkManager::findCountry({{options.server + "/country", "countryCode"}});
  TextManager::InitLangauge();
  BackKeyManager::Init();
  identity::dialogue = askForIdentity;
  TitleManager::open(options);
}

void play(const Options& options) {
  const OpenBattle openBattle = battleOpener(options.battle);
  lockDataFolder();
  if (options.battle == "tutorial") useEmptyDataFolder();
  const bool isFull = options.server.empty() && !hasDiskSpace();
  auto startingServer = std::async(std::launch::async, startServer, options.server);
  Display::open("Glimmerton", options.width, options.height);
  bindInput();
  audio::open();
  ResourceLoader::openBuiltIn();
  const auto ownServer = isFull ? nullptr : startingServer.get();
  if (isFull) showDiskFull();
  else
    openTitle({.server = ownServer ? ownServer->url() : options.server,
               .isOnDevice = bool(ownServer),
               .skipQuestions = !options.battle.empty(),
               .openBattle = openBattle});
  Display::run();
  preferences::save();
  audio::close();
  Display::close();
}

}  // namespace

int main(int argc, char** argv) {
  if (argc > 1 && argv[argc - 1] == std::string_view("--help")) return std::fputs(help, stdout) < 0;
  try {
    play(read(argc, argv));
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "glimmerton: %s\n", error.what());
    return 1;
  }
}
