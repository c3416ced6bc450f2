#include "platform.h"

#include <SDL.h>

#include <nlohmann/json.hpp>

#include "files.h"
#include "format.h"
#include "loop.h"
#include "preferences.h"
#include "random.h"
#include "tree.h"

namespace {

std::vector<std::function<void()>> answers;  // from the stand-ins, for the next tick
void answerNextTick(std::function<void()> call) { answers.push_back(std::move(call)); }
const bool answered = (Loop::onTickStart([] {
                         for (const auto& call : std::exchange(answers, {})) guarded("answering", "a request", call);
                       }),
                       true);

std::string clipboard;  // replaces SDL's clipboard, which needs a window

}  // namespace

namespace platform {

void copyText(const std::string& text) {
  clipboard = text;
  SDL_SetClipboardText(text.c_str());
}

std::string clipboardText() {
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
  constexpr const char* name = "device";
  if (preferences::getText(name).empty()) preferences::set(name, secret());
  return preferences::getText(name);
}

void keepAwake(bool awake) {
  if (awake) SDL_DisableScreenSaver();
  else SDL_EnableScreenSaver();
}

void track(const std::string& event, const std::string& parameter, const std::string& value) {
  logs::info("event " + event + ": " + parameter + " = " + value);
}

void notify(int id, Notification notification) {
  logs::info(
      formatText("notification {0} in {1:F0} s: {2}: {3}", id, notification.delay, notification.title, notification.text));
}
void cancelNotification(int id) { logs::info(formatText("notification {0} is cancelled", id)); }
void cancelNotifications() { logs::info("all notifications are cancelled"); }

}  // namespace platform

namespace identity {
namespace {

// The identity service's players by their sign-in tokens. All games of this user share the file, so a second data folder
// works like a second device. Other users can't read it.
files::Path path() { return files::userFolder() / "identity.json"; }

std::map<std::string, Player> readPlayers() {
  std::map<std::string, Player> players;
  if (!exists(path())) return players;
  try {
    const auto json = nlohmann::json::parse(files::read(path()));
    for (const auto& [token, player] : json.items()) players[token] = {player.at("id"), player.at("secret")};
  } catch (const nlohmann::json::exception&) {
    files::quarantine(path());
  }
  return players;
}

void write(const std::map<std::string, Player>& players) {
  nlohmann::json json;
  for (const auto& [token, player] : players) json[token] = {{"id", player.id}, {"secret", player.secret}};
  files::write(path(), json.dump(1));
}

void addParts(std::string& known, std::string_view more) {
  for (; !more.empty(); more.remove_prefix(std::min(more.size(), secretSize)))
    if (const auto part = more.substr(0, secretSize); known.find(part) == known.npos) known += part;
}

// Returns the player with this token. A new token is stored with the given player. None if the device is full: a player who
// isn't stored couldn't come back.
//
// Games of version 12 and 13 use this file, too. Version 12 sends servers the secret in the token's entry, and version 13
// adds a part to a short one. So existing entries don't change, and new ones never contain the second part. A separate entry
// holds all parts except the first.
std::optional<Player> find(const std::string& token, const Player& given, const std::string& parts = "") {
  std::optional<Player> player;
  guarded("looking for", "a player", [&] {
    auto players = readPlayers();
    const auto before = players;
    const auto [entry, isNew] =
        players.try_emplace(token, given.id, std::string(given.secret).erase(secretSize, secretSize));
    const auto [id, known] = entry->second;
    std::string& others = players["other parts of " + token].secret;
    const bool isKept = !others.empty();
    if (!isKept) others = isNew ? given.secret.substr(secretSize) : secret();
    addParts(others, known.substr(secretSize));
    addParts(others, parts);
    const Player found{id, known.substr(0, secretSize) + others};
    if (isKept) player = found;  // also if the device is full: further parts will be given again
    if (players != before) write(players);
    player = found;
  });
  return player;
}

void tell(const Done& done, Outcome outcome, const Player& player) {
  answerNextTick([=] { done(outcome, outcome == Outcome::success ? player : Player()); });
}

}  // namespace

void Provider::signIn(Done done) {
  const std::string key = "signed in at " + name_, known = preferences::getText(key);
  const auto finish = [=, name = name_](Outcome outcome, const std::string& account) {
    if (outcome != Outcome::success) return done(outcome, "");
    preferences::set(key, account);
    done(outcome, name + ": " + account);
  };
  if (known.empty() && dialogue) return dialogue(*this, finish);
  answerNextTick([=] { finish(Outcome::success, known.empty() ? "player" : known); });
}

void Provider::signOut() { preferences::remove("signed in at " + name_); }

void signIn(const std::string& token, const std::string& parts, Done done) {
  if (!outcome) return;
  const auto player = find(token, {secret(), secret() + secret()}, parts);
  tell(done, player ? *outcome : Outcome::full, player.value_or(Player()));
}

void link(const std::string& token, const Player& player, Done done) {
  if (!outcome) return;
  Outcome result = *outcome;
  if (result == Outcome::success) {
    const auto known = find(token, player);
    if (known != player) result = known ? Outcome::taken : Outcome::full;
  }
  tell(done, result, player);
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

void pay(const std::string& account, const Product& product, OnPaid done) {
  const OnPaid answered = [=](Outcome outcome) {
    if (outcome == Outcome::paid) {
      outcome = Outcome::failed;  // if the disk is full, there is no receipt, and nothing is sold
      guarded("writing", "a receipt", [&] {
        auto receipts = all();
        receipts.push_back(product.id + "." + account + "." + secret());
        files::write(path(), join(receipts, '\n'));
        outcome = Outcome::paid;
      });
    }
    answerNextTick([=] { done(outcome); });
  };
  if (paymentSheet) paymentSheet(product, answered);
  else answered(Outcome::paid);
}

std::vector<std::string> receipts(const std::string& account) {
  auto receipts = all();
  std::erase_if(receipts,
                [&](const std::string& receipt) { return receipt.find("." + account + ".") == std::string::npos; });
  return receipts;
}

void settle(const std::string& receipt) {
  auto receipts = all();
  if (std::erase(receipts, receipt) > 0) files::write(path(), join(receipts, '\n'));
}
void refund(const std::string& receipt) { settle(receipt); }  // no real money was paid

}  // namespace shop

void VideoAds::load(const std::string&, Listener listener) {
  ready_ = offers;
  answerNextTick([listener = std::move(listener), event = ready_ ? Event::loaded : Event::notLoaded] { listener(event); });
}

void VideoAds::show(Listener listener) {
  if (!std::exchange(ready_, false)) return answerNextTick([=] { listener(Event::notShown); });
  const auto ended = [=](Event ending) {
    answerNextTick([=] {
      listener(ending);
      listener(Event::closed);
    });
  };
  if (screen) screen(ended);
  else ended(outcome);
}
