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

}  // namespace platform

// Signing in with an account at another company. Whoever asks is answered once.
namespace identity {

enum class Outcome {
  success,
  canceled,
  failed,
  taken,  // the account to be linked is another player's already
  full    // the device has no room for what opens the account again
};

// One of these companies. Who has signed in there stays so on this device, also in the next run.
class Kit {
 public:
  // The name of the account and the token that the identity service takes; neither without success.
  using Done = std::function<void(Outcome outcome, const std::string& token)>;

  explicit Kit(std::string name) : name_(std::move(name)) {}
  void signIn(Done done);
  void signOut();
  const std::string& name() const { return name_; }

 private:
  std::string name_;
};
inline Kit google("Google"), playGames("Play Games"), facebook("Facebook"), apple("Apple");

// Asks who the player is, where a phone opens the company's own dialogue. Without one it's always "player".
inline std::function<void(const Kit& kit, Kit::Done done)> dialogue;

// Whom the service vouches for: one id, however they sign in, and the secret that opens their account. It has two parts or
// more, each of secretSize; wire/owner.h tells why.
struct Player {
  std::string id, secret;
  bool operator==(const Player&) const = default;
};
using Done = std::function<void(Outcome outcome, const Player& player)>;
// The device may know parts of the secret that the service doesn't.
void signIn(const std::string& token, const std::string& parts, Done done);
void link(const std::string& token, const Player& player, Done done);

inline std::optional<Outcome> outcome = Outcome::success;  // of the next requests to the service; none: it never answers

}  // namespace identity

// The device's shop: it takes real money for a product and gives a receipt, which the game's server checks. On a desktop
// nobody pays: a payment sheet asks how it shall end.
namespace shop {

enum class Outcome { paid, canceled, failed };
using Paid = std::function<void(Outcome outcome)>;
struct Product {
  std::string id, name, price;  // as the player reads it
};

void pay(const std::string& account, const Product& product, Paid done);
std::vector<std::string> receipts(const std::string& account);  // "product.account.number", until they are settled
void settle(const std::string& receipt);                        // the product has arrived
void refund(const std::string& receipt);                        // it can't: the money goes back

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

  // Plays a video and says how it ended, where a phone shows the network's own. Without one it's over at once.
  inline static std::function<void(std::function<void(Event ending)> ended)> screen;

  bool offers = true;               // it has videos
  Event outcome = Event::rewarded;  // of the next ones

 private:
  bool ready_ = false;
};
