// The punitive war: three saved decks, one of them active, and the reward of each stage.
#include "engine/format.h"
#include "engine/hash.h"
#include "server/goods.h"
#include "wire/saved_deck.h"

namespace server {
namespace {

// True if the slot contains a deck that the player hasn't seen. That happens if this save arrives late, and another phone
// has saved a deck there meanwhile.
bool hasUnseenDeck(const Request& request, const std::string& held, const std::string& date, bool overwrites) {
  const std::string savedOn = item(held, 0, '&');
  if (savedOn.empty() || savedOn == wire::SavedDeck::never) return false;
  const std::string_view seen = request.text(3);
  if (!overwrites || !seen.empty()) return seen != Hash::of(held).text();
  return savedOn > date;  // older games don't say what they saw
}

void showDeck(Request& request, int slot, bool isChanged) {
  const std::string deck = item(request.account[Text::punitiveDeck], size_t(slot), '!'),
                    special = item(request.account[Text::punitiveSpecialAbility], size_t(slot), '*');
  request.show(BT_::characterdata_inventory_Punitive, "", formatText("{0}@{1}@{2}", slot, deck, special));
  request.show(BT_::UpdateUserPunitiveDeck, isChanged ? "1" : "0", std::to_string(slot));
}

void save(Request& request, int slot, bool overwrites) {
  Account& account = request.account;
  wire::SavedDeck saved;
  if (!record::readWhole(split(request.text(2), '&'), saved) || saved.date.find('!') != saved.date.npos)
    throw std::runtime_error("a punitive deck with parts missing");
  const std::string deck = record::write(saved, '&'), held = item(account[Text::punitiveDeck], size_t(slot), '!');
  if (deck != held && hasUnseenDeck(request, held, saved.date, overwrites)) {
    request.show(BT_::SimpleTextMessage, "SVR_TEXT_HUNTDECKSTAYS");
    return showDeck(request, slot, false);
  }
  setItem(account[Text::punitiveDeck], size_t(slot), deck, '!');
  setItem(account[Text::punitiveSpecialAbility], size_t(slot), record::text(saved.abilities), '*');
  if (account[Number::currentPunitiveDeck] < 0) account[Number::currentPunitiveDeck] = slot;
  showDeck(request, slot, overwrites);
}

constexpr const char* lastClear = "punitiveWar";  // a note: when the last stage was cleared; steady clock

// Returns the milliseconds until a stage's last monsters appear. None if there is no such stage.
std::optional<int64_t> lengthOf(const Content& content, int stage) {
  std::optional<int64_t> length;
  for (int row = 1; row <= content.rows(Table::PunitiveWarStage); ++row)
    if (content.number(PunitiveWarStage_::Stage, row) == stage)
      length = std::max(length.value_or(0), content.number(PunitiveWarStage_::StartSpawnTime, row));
  return length;
}

void clearStage(Request& request, int stage) {
  Account& account = request.account;
  const Content& content = request.world.content;
  if (stage != account[Number::punitiveWarStage]) refuse("SVR_TEXT_ALREADYREWARD");
  const auto length = lengthOf(content, stage);
  const int64_t now = request.world.steady(), last = readLong(account.note(lastClear)).value_or(0);
  if (!length || (last <= now && now - last < *length)) refuse("SVR_TEXT_NOTYETREWARD");
  account.notes[lastClear] = std::to_string(now);
  ++account[Number::punitiveWarStage];
  std::string rewards;
  for (const wire::Goods& goods : content.goodsIn(PunitiveWarReward_::rt1, stage, 3)) {
    give(request, goods);
    addItem(rewards, '*', formatText("{0}#{1}", goods.type, goods.isPlain() ? goods.count : goods.which));
  }
  request.show(BT_::PunitiveWarReward, "", rewards);
}

void PT_PUNITIVE(Request& request) {
  const int action = request.number(0, 0, 3);
  if (action == 3) return clearStage(request, request.number(1, 1, 1000));
  const int slot = request.number(1, 0, 2);
  if (action < 2) return save(request, slot, action == 1);
  request.account[Number::currentPunitiveDeck] = slot;
  request.show(BT_::UpdateUserPunitiveDeck, "2", std::to_string(slot));
}

const Answers answers{{PACKETTYPE::PT_PUNITIVE, PT_PUNITIVE}};

}  // namespace
}  // namespace server
