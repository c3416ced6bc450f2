#include "sign_in.h"

#include "answers.h"
#include "core/signed_in.h"
#include "engine/clock.h"
#include "engine/http.h"
#include "engine/preferences.h"
#include "engine/random.h"
#include "engine/state.h"
#include "network_manager.h"
#include "wire/owner.h"

namespace FirebaseAuthManager {
namespace {

using wire::PACKETTYPE;

constexpr const char *methodKey = "LoginMethod", *guestId = "guest_id";
// The preferences with the parts of the player's secret (see wire/owner.h). The second part stays on the device, because
// accounts linked by an older version may need it. Version 13 made the last part, which some servers may still need.
constexpr const char *firstPart = "device_key", *secondPart = "sign_key", *legacyPart = "owner_key";
constexpr int64_t serviceTimeout = 10'000;      // for answers of the identity service
constexpr int64_t companyTimeout = 5 * 60'000;  // the player may have to look for a password

struct Method {
  const char *name, *suffix;  // for reports
  identity::Provider* provider = nullptr;
};
const std::map<SignInMethod, Method> methods{
    {SignInMethod::Anonymous, {"Anonymous", "_Anonymously"}},
    {SignInMethod::GooglePlayService, {"GooglePlayService", "_GooglePlayGame", &identity::playGames}},
    {SignInMethod::Facebook, {"Facebook", "_Facebook", &identity::facebook}},
    {SignInMethod::Apple, {"Apple", "_Apple", &identity::apple}},
    {SignInMethod::Google, {"Google", "_Google", &identity::google}}};

PerLogin<std::string> key;

// The answer to a request. The callback shares it, so that a late answer does no harm.
template <class Value>
struct Answer {
  std::optional<FCLoginResult> result;
  Value value;
};

template <class Value>
auto storeIn(const std::shared_ptr<Answer<Value>>& answer) {
  return [answer](FCLoginResult result, const Value& value) { *answer = {result, value}; };
}

void completeSignIn(SignInMethod method, const identity::Player& player) {
  FileManager::id = player.id;
  key = player.secret;
  preferences::set(methodKey, int(method));
  preferences::save();
}

void PT_GuestLogin(const GameManager::Reply& reply) { preferences::set(guestId, reply.text(2)); }
const GameManager::OnSuccess replies{{PACKETTYPE::PT_GuestLogin, PT_GuestLogin}};

// Makes the guest's secret if necessary. Returns false if the device can't store it, since the guest couldn't sign in again.
bool ensureSecret() {
  return std::ranges::all_of(std::array{firstPart, secondPart}, [](const char* part) {
    if (!preferences::getText(part).empty()) return true;
    preferences::set(part, secret());
    const bool isKept = preferences::save();
    if (!isKept) preferences::remove(part);
    return isKept;
  });
}

std::string otherParts() { return preferences::getText(secondPart) + preferences::getText(legacyPart); }

Routine signInAsGuest() {
  if (!hasGuest()) NetworkManager::SendPacketLoginServer(PACKETTYPE::PT_GuestLogin, "0");
  co_await Until{hasGuest};
  firebaseAuthResult = ensureSecret() ? FCLoginResult::success : FCLoginResult::full;
  if (firebaseAuthResult == FCLoginResult::success)
    completeSignIn(SignInMethod::Anonymous, {preferences::getText(guestId), preferences::getText(firstPart) + otherParts()});
}

// First the company signs the player in, then the identity service returns their id and secret.
Routine signInWithCompany(SignInMethod method, bool link) {
  const auto token = std::make_shared<Answer<std::string>>();
  {
    isCompanyWindowOpen = true;
    const OnScopeExit asks([] { isCompanyWindowOpen = false; });
    methods.at(method).provider->signIn(storeIn(token));
    co_await Until{[token, end = Clock::steady() + companyTimeout] { return token->result || Clock::steady() > end; }};
  }
  firebaseAuthResult = token->result.value_or(FCLoginResult::failed);
  if (firebaseAuthResult != FCLoginResult::success) co_return;
  const auto player = std::make_shared<Answer<identity::Player>>();
  if (link) identity::link(token->value, {FileManager::id, key}, storeIn(player));
  else identity::signIn(token->value, otherParts(), storeIn(player));  // the service lacks these parts for some older links
  co_await Until{[player, end = Clock::steady() + serviceTimeout] { return player->result || Clock::steady() > end; }};
  firebaseAuthResult = player->result.value_or(FCLoginResult::failed);
  if (firebaseAuthResult == FCLoginResult::success) completeSignIn(method, player->value);
}

void report(const std::string& event, const Method& method) {
  constexpr std::array results{"Success", "Canceled", "Failed", "Failed", "Failed"};
  platform::track(event, std::string("LoginResult_") + method.name, results.at(size_t(*firebaseAuthResult)));
  platform::track(event, "LoginType", method.name);
}

}  // namespace

SignInMethod lastMethod() {
  const auto method =
      SignInMethod(preferences::getInt(methodKey, int(hasGuest() ? SignInMethod::Anonymous : SignInMethod::None)));
  return methods.contains(method) ? method : SignInMethod::None;
}

bool hasGuest() { return !preferences::getText(guestId).empty(); }

Routine signInWith(SignInMethod method) {
  constexpr std::array results{"LoginSuc", "LoginCancel", "LoginFail", "LoginFail", "LoginFail"};
  const std::string suffix = methods.at(method).suffix;
  if (method != SignInMethod::Apple) platform::track("login", "method", methods.at(method).name);
  NetworkManager::sendTrace("LoginStart" + suffix);
  co_await (method == SignInMethod::Anonymous ? signInAsGuest() : signInWithCompany(method, false));
  NetworkManager::sendTrace(results.at(size_t(*firebaseAuthResult)) + suffix);
  report("Login", methods.at(method));
}

Routine Link(SignInMethod method) {
  co_await signInWithCompany(method, true);
  report("LoginForLink", methods.at(method));
  if (firebaseAuthResult == FCLoginResult::taken)
    methods.at(method).provider->signOut();  // the next try may be with another account
  if (firebaseAuthResult != FCLoginResult::success) co_return;
  for (const char* guests : {guestId, firstPart}) preferences::remove(guests);  // the next guest gets a new account
  preferences::save();
}

void SignOut() {
  for (const auto& [number, method] : methods)
    if (method.provider) method.provider->signOut();
  preferences::set(methodKey, int(SignInMethod::None));
  preferences::save();
}

std::string signatureFor(const std::string& server) { return wire::signedFor(http::hostOf(server), *key); }

}  // namespace FirebaseAuthManager
