// What the device offers besides drawing, sound and files. On a desktop, sign-in, payments, video ads and notifications
// don't exist. Stand-ins replace them, and tests or developers decide how they answer. Answers arrive with the next tick.
#pragma once

namespace platform {

void copyText(const std::string& text);  // to the clipboard
std::string clipboardText();

bool openWeb(const std::string& address);  // false unless http or https; on Linux, true even without a browser
inline std::function<void(const std::string& address)> browser;  // replaces the device's browser in tests

std::string deviceId();       // doesn't change while the game is installed
inline int graphicsTier = 2;  // 0: weak device, 1: medium, 2: strong
void keepAwake(bool awake);   // keeps the screen on without touches

void track(const std::string& event, const std::string& parameter,
           const std::string& value);  // for analytics

struct Notification {
  std::string title, text;
  float delay;  // seconds
};
void notify(int id, Notification notification);  // replaces the one with the same ID
void cancelNotification(int id);
void cancelNotifications();

}  // namespace platform

// Sign-in with an account at another company. Each callback runs once.
namespace identity {

enum class Outcome {
  success,
  canceled,
  failed,
  taken,  // the account already belongs to another player
  full    // the device has no room to store the player's secret
};

// One of these companies. A player who has signed in stays signed in on this device, also after a restart.
class Provider {
 public:
  // `token` identifies the account to the identity service. It is empty without success.
  using Done = std::function<void(Outcome outcome, const std::string& token)>;

  explicit Provider(std::string name) : name_(std::move(name)) {}
  void signIn(Done done);
  void signOut();
  const std::string& name() const { return name_; }

 private:
  std::string name_;
};
inline Provider google("Google"), playGames("Play Games"), facebook("Facebook"), apple("Apple");

// Replaces the company's own dialogue, which a phone would open to ask who the player is. Instead of a token, it passes the
// name of the player's account to `done`. Without a dialogue, that name is always "player".
inline std::function<void(const Provider& provider, Provider::Done done)> dialogue;

// A player whom the service has identified. The ID is the same for all ways to sign in, and the secret opens the account.
// The secret has two or more parts, each of secretSize; wire/owner.h explains why.
struct Player {
  std::string id, secret;
  bool operator==(const Player&) const = default;
};
using Done = std::function<void(Outcome outcome, const Player& player)>;
// `parts` are the parts of the secret that the device knows. The service may not know all of them.
void signIn(const std::string& token, const std::string& parts, Done done);
void link(const std::string& token, const Player& player, Done done);

inline std::optional<Outcome> outcome = Outcome::success;  // for the next requests to the service; none: it never answers

}  // namespace identity

// The device's shop: takes real money for a product and gives a receipt, which the game's server checks. On a desktop nobody
// pays: a payment sheet asks for the outcome.
namespace shop {

enum class Outcome { paid, canceled, failed };
using OnPaid = std::function<void(Outcome outcome)>;
struct Product {
  std::string id, name, price;  // price: as shown to the player
};

void pay(const std::string& account, const Product& product, OnPaid done);
std::vector<std::string> receipts(const std::string& account);  // unsettled ones: "product.account.number"
void settle(const std::string& receipt);                        // when the player has got the product
void refund(const std::string& receipt);                        // when the player can't get the product

inline std::function<void(const Product& product, OnPaid answer)>
    paymentSheet;  // the game's; without it, all payments succeed

}  // namespace shop

// Video ads that earn the player a reward.
class VideoAds {
 public:
  enum class Event { loaded, notLoaded, notShown, rewarded, skipped, closed };
  using Listener = std::function<void(Event)>;

  void load(const std::string& unit, Listener listener);  // reports loaded or notLoaded
  bool ready() const { return ready_; }
  void show(Listener listener);  // reports notShown, or rewarded or skipped and then closed

  // Plays a video and reports how it ended. Replaces the ad network's own screen on a phone. Without it, the video is over
  // at once.
  inline static std::function<void(std::function<void(Event ending)> ended)> screen;

  bool offers = true;               // whether there are videos
  Event outcome = Event::rewarded;  // of the next videos

 private:
  bool ready_ = false;
};
