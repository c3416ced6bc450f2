#include "punitive_deck.h"

#include "battle/base/kinds.h"
#include "battle/results/coop_result.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/text_lookups.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/hash.h"
#include "engine/state.h"
#include "lobby/battle_entry/punitive_lobby.h"
#include "net/answers.h"
#include "ui/ask_popup.h"
#include "ui/click_binding.h"
#include "ui/dice_fx.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/windows.h"

using namespace GameDataManager;
using TextManager::GetString;

namespace ProcessButton {
namespace {

enum class Action { saveDeck, changeDeck, currentDeckChange };  // requests to the server, and its answers

struct State {
  Ref<player> boardOwner;                         // player whose board can be saved; none in the lobby
  std::array<bool, SavedDeck::slots> replaced{};  // since the window opened; each slot can be replaced once
};
PerLogin<State> s;

int activeSlot() { return int(playerinfo::Data_int[playerinfo::ST_characterdata_int::currentPunitiveDeck]); }
Node row(int slot) { return punitiveDeckSetting.find("DiceDeck" + std::to_string(slot + 1)); }
std::string savedDateText(const SavedDeck& deck) { return formatText(GetString("PB_TEXT_PUNITIVE_DATEINFO"), deck.date); }

Node addDie(Node grid, int kind) {
  const Node item = GetPrefabsBase("DicePunish/PunishHeroSetting_Dice", grid);
  item.sprite("Character", cell(diceTemplate_::icon, kind));
  return item;
}

void showDice(Node grid, const SavedDeck& deck) {
  clear(grid);
  for (const auto& die : deck.dice) {
    if (die.kind < 1) continue;
    const Node item = addDie(grid, die.kind);
    const int grade = number(diceTemplate_::grade, die.kind);
    item.text("level", TextManager::levelText(die.diceClass));
    item.show("Star", false);
    item.show("LegendDiceBorder", grade == 4);
    item.show("Banned", grade == 6);
    GameManager::DiceFXOn(item, grade, die.diceClass);
  }
  grid.get<Grid>()->reposition();
}

// Shows the saved board and the power levels that its dice kinds had.
void showBoard(Node panel, const SavedDeck& deck, std::string_view title) {
  panel.text("DeckName", title);
  for (int i = 0; i < 5; ++i) {
    const auto& die = deck.dice[size_t(i)];
    const Node level = panel.find("DiceLevel/Dice" + std::to_string(i + 1));
    level.show(die.kind > 0);
    if (die.kind < 1) continue;
    level.sprite("Character", cell(diceTemplate_::icon, die.kind));
    level.text("Level", formatText("LV : {0}", die.power));
    level.text("Combo", std::to_string(deck.combo));
    level.show("Combo", isKenji(dicekind(die.kind)));
  }
  const Node grid = panel.find("Grid");
  clear(grid);
  constexpr int rowCount = 3;  // the board's tiles are numbered column by column
  for (size_t i = 0; i < deck.tiles.size(); ++i) {
    const auto& die = deck.tiles[i % 5 * rowCount + i / 5];
    const Node item = addDie(grid, std::max(die.kind, 1));
    item.sprite("Star", GetStarGradeSpriteName(die.stars));
    item.show("level", false);
    item.show(die.kind > 0);
  }
  grid.get<Grid>()->reposition();
}

void showSaved(int slot) {
  if (const auto deck = SavedDeck::load(slot); deck && punitiveDeckSetting)
    showBoard(punitiveDeckSetting.find("CurrentDeck2"), *deck, savedDateText(*deck));
}

// Shows the deck of the battle that has just ended or, in the lobby, the one chosen for the war.
void showCurrent() {
  const auto deck = s->boardOwner ? SavedDeck::of(*s->boardOwner) : SavedDeck::load(activeSlot());
  const std::string title =
      s->boardOwner ? GetString("PB_TEXT_CURRENTCOOPDECK") : formatText(GetString("PB_TEXT_CURRENTDECK"), activeSlot() + 1);
  for (const char* part : {"CurrentDeck", "CurrentDeck2"}) punitiveDeckSetting.show(part, deck.has_value());
  punitiveDeckSetting.show("None", !deck);
  if (!deck) return;
  const Node panel = punitiveDeckSetting.find("CurrentDeck");
  panel.text("DeckName", title);
  showDice(panel.find("Grid"), *deck);
  showBoard(punitiveDeckSetting.find("CurrentDeck2"), *deck, title);
}

void send(Action action, int slot, const std::string& deck) {
  sendpackettext(wire::PACKETTYPE::PT_PUNITIVE, formatText("{0},{1},{2}", action, slot, deck));
}

// Shows the old and the new board side by side and asks before replacing the old one.
void ChangePunitiveDeck(int slot) {
  const auto old = SavedDeck::load(slot);
  if (!old || !s->boardOwner) return;
  const SavedDeck deck = SavedDeck::of(*s->boardOwner);
  openWindow(punitiveDeckChangePopup, "DicePunish/PunishHeroComparison");
  showBoard(punitiveDeckChangePopup.find("CurrentDeck1"), *old, savedDateText(*old));
  showBoard(punitiveDeckChangePopup.find("CurrentDeck2"), deck, GetString("PB_TEXT_CURRENTCOOPDECK"));
  // The server replaces only the deck that the player saw.
  const std::string shownHash = Hash::of(playerinfo::inventory_Punitive[slot]).text();
  onClick(punitiveDeckChangePopup.find("BtnOkay"),
          [slot, values = deck.text() + "," + shownHash] { send(Action::changeDeck, slot, values); });
}

std::string changeText(const Question::Parts& slot) {
  return formatText(GetString("PB_PUNITIVEWAR_CURRENTDECKCHANGE_DESC"), parseInt(slot[0]) + 1);
}
const Questions questions{{eAskType::punitiveWarDeckChange, {"PB_TEXT_CHANGEDECK", changeText, [](const auto& slot) {
                                                               sendpackettext(wire::PACKETTYPE::PT_PUNITIVE, "2," + slot[0]);
                                                             }}}};

void press(int slot) {
  const bool saved = SavedDeck::load(slot).has_value();
  if (s->boardOwner && !saved) send(Action::saveDeck, slot, SavedDeck::of(*s->boardOwner).text());
  else if (s->boardOwner && s->replaced[size_t(slot)]) showSaved(slot);
  else if (s->boardOwner) ChangePunitiveDeck(slot);
  else if (slot == activeSlot()) SimpleMessageBox("PB_TEXT_ALREADYPUNITIVEDECK");
  else askpopup(eAskType::punitiveWarDeckChange, std::to_string(slot));
}

void showRow(int slot) {
  const auto deck = SavedDeck::load(slot);
  const Node line = row(slot);
  line.text("DecText", deck ? savedDateText(*deck) : "");
  showDice(line.find("Grid"), deck.value_or(SavedDeck()));
  line.show("None", !deck);
  line.show("BtnSelect", deck.has_value());
  onClick(line.find("BtnSelect"), [slot] { showSaved(slot); });
  line.show("BtnChange", deck || s->boardOwner);
  line.text("BtnChange/Label", GetString(deck ? "PB_TEXT_CHANGEDECK" : "PB_TEXT_SAVEDECK"));
  onClick(line.find("BtnChange"), [slot] { press(slot); });
}

void UpdateUserPunitiveDeck(const GameManager::Record& record) {
  const auto action = Action(parseInt(record.key));
  drawPunitiveBoard();
  if (!punitiveDeckSetting) return;
  if (action == Action::currentDeckChange) return showCurrent();
  const int slot = parseInt(record.data);
  if (slot < 0 || slot >= SavedDeck::slots) throw std::runtime_error("there is no place " + record.data + " for a deck");
  destroy(punitiveDeckChangePopup);
  s->replaced[size_t(slot)] = action == Action::changeDeck;
  showRow(slot);
  showSaved(slot);
}
const GameManager::Records records{{wire::BT_::UpdateUserPunitiveDeck, UpdateUserPunitiveDeck}};

const bool registered = (CoopResult::saveDeck = OpnePunitiveDeckSetting, true);

}  // namespace

void OpnePunitiveDeckSetting(Ref<player> myPlayer) {
  *s = {.boardOwner = myPlayer};
  openWindow(punitiveDeckSetting, "DicePunish/PunishHeroSetting", {}, {"BtnClose", "BtnOkay"});
  onClick(punitiveDeckSetting.find("CurrentDeck/BtnOKay"), [] { s->boardOwner ? showCurrent() : showSaved(activeSlot()); });
  for (int slot = 0; slot < SavedDeck::slots; ++slot) showRow(slot);
  showCurrent();
}

}  // namespace ProcessButton
