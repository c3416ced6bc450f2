#include "platform.h"

#include <SDL.h>

#include <nlohmann/json.hpp>
#include <random>

#include "files.h"
#include "format.h"
#include "hash.h"
#include "loop.h"
#include "tree.h"

namespace {

std::vector<std::function<void()>> answers;  // of the stand-ins, until the next tick
void answer(std::function<void()> call) { answers.push_back(std::move(call)); }
const bool answered = (Loop::onTickStart([] {
                         for (const auto& call : std::exchange(answers, {})) guarded("answering", "a request", call);
                       }),
                       true);

std::string newId() {
  std::random_device random;
  Hash id;
  for (unsigned char& byte : id.bytes) byte = static_cast<unsigned char>(random());
  return id.text();
}

std::string clipboard;  // where SDL has none: without a window
std::map<int, platform::Notification> scheduled;

}  // namespace

namespace platform {

void copyText(const std::string& text) {
  clipboard = text;
  SDL_SetClipboardText(text.c_str());
}

std::string copiedText() {
  if (!SDL_WasInit(SDL_INIT_VIDEO)) return clipboard;
  char* text = SDL_GetClipboardText();
  std::string copied = text ? text : "";
  SDL_free(text);
  return copied;
}

bool openWeb(const std::string& address) {
  bool known = address.starts_with("https://") || address.starts_with("http://");
  bool clean = std::ranges::none_of(address, [](unsigned char c) { return c <= ' ' || c == 127 || c == '"' || c == '\\'; });
  if (!known || !clean) {
    logs::warning("no web address: " + address);
    return false;
  }
  if (!browser) return SDL_OpenURL(address.c_str()) == 0;
  browser(address);
  return true;
}

std::string deviceId() {
  files::Path path = files::dataFolder() / "device";
  if (!exists(path)) files::write(path, newId());
  return files::read(path);
}

void keepAwake(bool awake) {
  if (awake) SDL_DisableScreenSaver();
  else SDL_EnableScreenSaver();
}

void track(const std::string& event, const std::string& parameter, const std::string& value) {
  logs::info("event " + event + ": " + parameter + " = " + value);
}

void notify(int id, Notification notification) { scheduled[id] = std::move(notification); }
void cancelNotification(int id) { scheduled.erase(id); }
void cancelNotifications() { scheduled.clear(); }
const std::map<int, Notification>& notifications() { return scheduled; }

}  // namespace platform

namespace identity {
namespace {

// Who signs in with which token, as the service would know it.
std::string current;

files::Path path() { return files::dataFolder() / "identity.json"; }

std::map<std::string, std::string> readPlayers() {
  if (!exists(path())) return {};
  try {
    return nlohmann::json::parse(files::read(path()));
  } catch (const nlohmann::json::exception&) {
    files::keepAside(path());
    return {};
  }
}

void write(const std::map<std::string, std::string>& players) { files::write(path(), nlohmann::json(players).dump(1)); }

// Asks the service; `request` gives the player's id or none.
void ask(const std::function<std::string()>& request, Done done) {
  const std::string player = outcome == Outcome::success ? request() : "";
  const Outcome told = outcome == Outcome::success && player.empty() ? Outcome::failed : outcome;
  answer([=] { done(told, player); });
}

}  // namespace

void Kit::signIn(Done done) {
  signedIn_ = outcome == Outcome::success;
  answer([done = std::move(done), outcome = outcome, token = signedIn_ ? name : ""] { done(outcome, token); });
}

void check(std::function<void(bool)> done) {
  answer([done = std::move(done), usable = outcome == Outcome::success] { done(usable); });
}

void signIn(const std::string& token, Done done) {
  ask(
      [token] {
        auto players = readPlayers();
        if (!players.contains(token)) {
          players[token] = newId();
          write(players);
        }
        return current = players[token];
      },
      std::move(done));
}

void link(const std::string& token, Done done) {
  ask(
      [token] {
        auto players = readPlayers();
        if (current.empty() || players.try_emplace(token, current).first->second != current) return std::string();
        write(players);
        return current;
      },
      std::move(done));
}

void signOut() {
  auto players = readPlayers();
  if (players.erase("")) write(players);
  current.clear();
}

}  // namespace identity

namespace shop {
namespace {

files::Path path() { return files::dataFolder() / "receipts"; }

std::vector<std::string> all() {
  std::vector<std::string> receipts;
  const std::string text = exists(path()) ? files::read(path()) : "";
  for (const std::string_view line : split(text, '\n'))
    if (!line.empty()) receipts.emplace_back(line);
  return receipts;
}

}  // namespace

void pay(const std::string& player, const Product& product, Paid done) {
  const Paid answered = [=](Outcome outcome) {
    if (outcome == Outcome::paid) {
      auto receipts = all();
      receipts.push_back(product.id + "." + player + "." + newId());
      files::write(path(), join(receipts, '\n'));
    }
    answer([=] { done(outcome); });
  };
  if (sheet) sheet(product, answered);
  else answered(Outcome::paid);
}

std::vector<std::string> receipts(const std::string& player) {
  auto receipts = all();
  std::erase_if(receipts, [&](const std::string& receipt) { return receipt.find("." + player + ".") == std::string::npos; });
  return receipts;
}

void settle(const std::string& receipt) {
  auto receipts = all();
  if (std::erase(receipts, receipt) > 0) files::write(path(), join(receipts, '\n'));
}

}  // namespace shop

void VideoAds::load(const std::string&, Listener listener) {
  ready_ = offers;
  answer([listener = std::move(listener), event = ready_ ? Event::loaded : Event::notLoaded] { listener(event); });
}

void VideoAds::show(Listener listener) {
  answer([listener = std::move(listener), event = std::exchange(ready_, false) ? outcome : Event::notShown] {
    listener(event);
    if (event != Event::notShown) listener(Event::closed);
  });
}
