// What the device offers beside drawing, sound and files. Sign-in, payments, video ads and notifications don't
// exist on a desktop: stand-ins answer in their place, as a test or a developer tells them to. Answers come with the next
// tick.
#pragma once

namespace platform {

void copyText(const std::string& text);  // to the clipboard
std::string copiedText();

bool openWeb(const std::string& address);  // http and https alone; false when it's another or there is no browser
inline std::function<void(const std::string& address)> browser;  // in place of the device's own, for tests

std::string deviceId();       // the same for as long as the game is installed
inline int graphicsTier = 2;  // 0 a weak device, 1 a middling one, 2 a strong one
void keepAwake(bool awake);   // the screen stays on without touches

void track(const std::string& event, const std::string& parameter,
           const std::string& value);  // for the analysts

struct Notification {
  std::string title, text;
  float delay;  // seconds
};
void notify(int id, Notification notification);  // replaces the one with this number
void cancelNotification(int id);
void cancelNotifications();
const std::map<int, Notification>& notifications();

}  // namespace platform

// Signing in. `Done` is called once.
namespace identity {

enum class Outcome { success, canceled, failed };
using Done = std::function<void(Outcome outcome, const std::string& result)>;

// The player's account at another company. Signing in gives the token that the identity service takes.
class Kit {
 public:
  explicit Kit(std::string name) : name(std::move(name)) {}
  void signIn(Done done);
  void signOut() { signedIn_ = false; }
  bool signedIn() const { return signedIn_; }
  Outcome outcome = Outcome::success;  // of the next attempts

 private:
  std::string name;
  bool signedIn_ = false;
};
inline Kit google("google"), playGames("playGames"), facebook("facebook"), apple("apple");

// The service that gives the player one id, however they sign in.
inline Outcome outcome = Outcome::success;  // of the next requests
void check(std::function<void(bool usable)> done);
void signIn(const std::string& token, Done done);  // the result is the player's id; without a token a guest's
void link(const std::string& token, Done done);    // fails when the account is another player's already
void signOut();                                    // a guest who linked no account is lost

}  // namespace identity

// The device's shop: it takes real money for a product and gives a receipt, which the game's server checks. On a desktop
// nobody pays: a payment sheet asks how it shall end.
namespace shop {

enum class Outcome { paid, canceled, failed };
using Paid = std::function<void(Outcome outcome)>;
struct Product {
  std::string id, name, price;  // as the player reads it
};

void pay(const std::string& player, const Product& product, Paid done);
std::vector<std::string> receipts(const std::string& player);  // "product.player.number", until they are settled
void settle(const std::string& receipt);                       // the product has arrived, or the money goes back

inline std::function<void(const Product& product, Paid answer)> sheet;  // the game's; without one all is paid

}  // namespace shop

// A network of videos that earn the player a reward.
class VideoAds {
 public:
  enum class Event { loaded, notLoaded, notShown, rewarded, skipped, closed };
  using Listener = std::function<void(Event)>;

  void load(const std::string& unit, Listener listener);  // loaded or notLoaded
  bool ready() const { return ready_; }
  void show(Listener listener);  // notShown; or rewarded or skipped, then closed

  bool offers = true;               // it has videos
  Event outcome = Event::rewarded;  // of the next ones

 private:
  bool ready_ = false;
};
