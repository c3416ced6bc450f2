#include "platform.h"

#include <SDL.h>

#include <asio/post.hpp>
#include <asio/thread_pool.hpp>
#include <nlohmann/json.hpp>
#include <random>

#include "files.h"
#include "hash.h"

namespace {

void onAnotherThread(std::function<void()> work) {
  static auto& thread = *new asio::thread_pool(1);
  asio::post(thread, std::move(work));
}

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

// Who signs in with which token, as the service would know it. Requests may come from any thread.
std::mutex mutex;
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

// Asks the service, on the other thread; `request` gives the player's id or none.
void ask(std::function<std::string()> request, Done done) {
  onAnotherThread([request = std::move(request), done = std::move(done), outcome = outcome.load()] {
    std::string player;
    if (outcome == Outcome::success) {
      std::lock_guard lock(mutex);
      player = request();
    }
    done(outcome == Outcome::success && player.empty() ? Outcome::failed : outcome, player);
  });
}

}  // namespace

void Kit::signIn(Done done) {
  signedIn_ = outcome == Outcome::success;
  onAnotherThread([done = std::move(done), outcome = outcome.load(), token = name] {
    done(outcome, outcome == Outcome::success ? token : "");
  });
}

void check(std::function<void(bool)> done) {
  onAnotherThread([done = std::move(done)] { done(outcome == Outcome::success); });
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
  std::lock_guard lock(mutex);
  auto players = readPlayers();
  if (players.erase("")) write(players);
  current.clear();
}

}  // namespace identity

void VideoAds::load(const std::string&, Listener listener) {
  onAnotherThread([this, listener = std::move(listener)] {
    ready_ = offers.load();
    listener(ready_ ? Event::loaded : Event::notLoaded);
  });
}

void VideoAds::show(Listener listener) {
  onAnotherThread([listener = std::move(listener), event = ready_.exchange(false) ? outcome.load() : Event::notShown] {
    listener(event);
    if (event != Event::notShown) listener(Event::closed);
  });
}
