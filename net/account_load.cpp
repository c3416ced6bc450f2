#include "account_load.h"

#include "answers.h"
#include "central_manager.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/signed_in.h"
#include "core/text_manager.h"
#include "engine/clock.h"
#include "engine/display.h"
#include "engine/format.h"
#include "engine/platform.h"
#include "engine/preferences.h"
#include "net/handlers/inventory.h"
#include "network_manager.h"
#include "sign_in.h"
#include "ui/back_key.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "ui/screens.h"

namespace GameManager {
namespace {

using namespace playerinfo;
using wire::PACKETTYPE;

constexpr const char* graphicsTier = "GraphicsTier";

// Fills an inventory with the rows in a text. Skips rows without an id.
template <class Field>
void fill(Inventory<Field>& rows, std::string_view text) {
  for (const auto row : split(text, ',')) {
    if (row.empty() || row[0] == '#') continue;
    auto read = readRow<Row<Field>>(row);
    rows[parseInt(read[Field::key])] = std::move(read);
  }
}

using Parts = std::vector<std::string_view>;
std::string_view part(const Parts& parts, AccountPart which) { return parts[size_t(which)]; }

struct Account {
  decltype(playerinfo::Data_int) numbers;
  decltype(playerinfo::Data_string) texts;
  decltype(playerinfo::inventory_Dice) dice;
  decltype(playerinfo::inventory_BigRune) bigRunes;
  decltype(playerinfo::inventory_Rune) runes;
  decltype(playerinfo::inventory_Guardian) guardians;
  decltype(playerinfo::inventory_SkinDice) skins;

  explicit Account(const Parts& parts) {
    const auto ints = split(part(parts, AccountPart::numbers), ','), strings = split(part(parts, AccountPart::texts), ',');
    for (size_t i = 0; i < std::min(ints.size(), numbers.size()); ++i)
      if (!ints[i].empty()) numbers[int(i)] = parseLong(ints[i]);
    for (size_t i = 0; i < std::min(strings.size(), texts.size()); ++i) texts[int(i)] = strings[i];
    fill(dice, part(parts, AccountPart::dice));
    fill(bigRunes, part(parts, AccountPart::bigRunes));
    fill(runes, part(parts, AccountPart::runes));
    fill(guardians, part(parts, AccountPart::guardians));
    fill(skins, part(parts, AccountPart::skins));
  }
};

// Returns a frame rate at which the device doesn't get hot. Also sends its graphics tier to the server, once.
int frameRate() {
  if (GameDataManager::cell(GameDataManager::systemDataTemplateID_::FrameRateLimitOnOff, 1) == "1") return 30;
  if (preferences::getText(graphicsTier).empty()) {
    const std::string tier = std::to_string(platform::graphicsTier);
    preferences::set(graphicsTier, tier);
    ProcessButton::sendInBackground(wire::Totalpacket_type::SetGraphicsTier, tier);
  }
  const std::string tier = preferences::getText(graphicsTier);
  return tier == "0" ? 30 : tier == "1" ? 45 : 60;
}

// Redraws the account's data in the lobby and in open windows.
void showAccount() {
  using enum wire::BT_;
  for (const auto part :
       {updateuserinfo, updatedeckinfo, UpdateStore, UpdateQuest, UpdateRewardList, UpdateFreePackage, UpdateGacha})
    ReceiveDataST(std::to_string(int(part)) + ",,$");
}

}  // namespace

Routine Connect() {
  if (!instance) create("GameManager").add<CentralManager>();
  using namespace FirebaseAuthManager;
  if (FileManager::id.empty()) co_await signInWith(SignInMethod::Anonymous);
  NetworkManager::SetOnReceivePacket(PACKETTYPE::PT_GET_GAMEDATA, NetworkManager::SendGetUserData);
  NetworkManager::SendGetGameData();
  co_await Until{[] { return *isGameStarted; }};
}

void leaveAccount() {
  if (UIManager::instance) UIManager::instance->stopRoutines();  // those still running belong to this player
  if (instance) {
    instance->stopRoutines();  // they may be connecting to a server, or returning to a battle
    for (int channel : {KzNetworkHelper::battle, KzNetworkHelper::chat, KzNetworkHelper::match})
      instance->connector(channel).DisConnect();
  }
  NetworkManager::ignorePendingAnswers();
  FileManager::id.clear();
  resetState(Lifetime::login);
}

bool ReceiveUserData(std::string_view text) {
  const auto parts = split(text, '|');
  if (parts.size() <= size_t(AccountPart::patchVersion)) return false;
  try {
    Account account(parts);
    Data_int = account.numbers;
    Data_string = std::move(account.texts);
    inventory_Dice = std::move(account.dice);
    inventory_BigRune = std::move(account.bigRunes);
    inventory_Rune = std::move(account.runes);
    inventory_Guardian = std::move(account.guardians);
    inventory_SkinDice = std::move(account.skins);
  } catch (const std::runtime_error& error) {
    logs::error(std::string("the account text is damaged: ") + error.what());
    return false;
  }
  InitPunitiveDeck();
  constexpr std::array persistent{KzNetworkHelper::chat, KzNetworkHelper::match};
  std::array<std::string, persistent.size()> oldAddresses;
  std::ranges::transform(persistent, oldAddresses.begin(), KzNetworkHelper::ip);
  for (const auto& [which, take] : AccountParts::all())
    if (parts.size() > size_t(which)) take(part(parts, which));
  for (size_t i = 0; instance && i < persistent.size(); ++i)  // keep working connections: chat rooms and searches need them
    if (!instance->connector(persistent[i]).isConnected() || KzNetworkHelper::ip(persistent[i]) != oldAddresses[i])
      instance->reconnect(persistent[i]);
  if (isGameStarted) showAccount();
  return true;
}

void InitPunitiveDeck() {
  const auto decks = split(Data_string[ST_characterdata_string::punitiveDeck], '!');
  const auto abilities = split(Data_string[ST_characterdata_string::punitiveSpecialAbility], '*');
  for (size_t slot = 0; slot < std::min<size_t>(decks.size(), 3); ++slot) {
    if (decks[slot].empty()) continue;
    inventory_Punitive[int(slot)] = decks[slot];
    if (slot < abilities.size() && !abilities[slot].empty()) inventory_Punitive_SpecialAblilty[int(slot)] = abilities[slot];
  }
}

void StartGame() {
  if (std::exchange(*isGameStarted, true)) return;
  Display::framesPerSecond = frameRate();
  if (TextManager::languageIndex() < 0) TextManager::InitLangauge();
  BackKeyManager::Init();
  if (Clock::scale() == 2) Clock::setScale(1);
  ProcessButton::ChangeUI(ProcessButton::UI_STATE::lobby);
  onGameStart.run();
}

}  // namespace GameManager
