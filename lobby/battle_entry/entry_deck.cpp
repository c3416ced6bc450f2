#include "entry_deck.h"

#include "battle/results/coop_result.h"
#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/skin_data.h"
#include "core/text_lookups.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/scroll_view.h"
#include "engine/widget.h"
#include "entry.h"
#include "friend_room.h"
#include "lobby/collection/dice_cards.h"
#include "net/answers.h"
#include "ui/animations.h"
#include "ui/ask_popup.h"
#include "ui/back_key.h"
#include "ui/click_binding.h"
#include "ui/layers.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/rewards.h"

using namespace GameDataManager;
using playerinfo::ST_Inventory_Dice;
using TextManager::GetString;
using wire::Totalpacket_type;

namespace ProcessButton {
namespace {

constexpr int deckSize = 5;

// Where each of the two windows shows the deck.
struct Panel {
  Node* window;
  const char *deck, *firstSlot, *slots, *changeButton;
  Totalpacket_type change;
  bool isInvitation;

  Node pages() const { return window->find(std::string(deck) + "/DeckPage"); }
  Node heroes() const { return window->find(std::string(deck) + "/MyHero"); }
  Node slot(int i) const { return heroes().find(i || !firstSlot ? formatText(slots, i) : firstSlot); }
};
const Panel preparation{&Matchingobj,
                        "MyDeck",
                        "Dice_Collect",
                        "Dice_Collect ({0})",
                        "PlayerBanned/ChangeBtn/Change1/BtnChange",
                        Totalpacket_type::changedicedeckInBuff,
                        false};
const Panel invitation{&SocietyInvitePoPUpObj,
                       "PlayerDeck/MyDeck",
                       nullptr,
                       "Dice_Collect ({0})",
                       "PlayerDeck/ChangeBtn/Change1/BtnChange",
                       Totalpacket_type::changedicedeckInFriend,
                       true};

Node selectedItem;  // the highlighted die in the box

int accountSlot(int page, int i) { return page * deckSize + deckSize + i; }  // the server's number for this slot

struct OwnedDie {
  int key, kind, level;
  int grade() const { return number(diceTemplate_::grade, kind); }
};

OwnedDie dieOf(int key, const playerinfo::Row<ST_Inventory_Dice>& row) {
  const auto field = [&](ST_Inventory_Dice name) { return readInt(row[name]).value_or(0); };
  return {key, field(ST_Inventory_Dice::id), field(ST_Inventory_Dice::diceClass)};
}

std::vector<OwnedDie> deckOf(int page) {
  std::vector<OwnedDie> deck;
  for (int i = 0; i < deckSize; ++i) {
    const int key = playerinfo::deckDie(i, page);
    const auto* row = playerinfo::inventory_Dice.find(key);
    deck.push_back(row ? dieOf(key, *row) : OwnedDie{key});
  }
  return deck;
}

void openBox(const Panel& panel, int page = playerinfo::currentDeckPage());

// Slots whose die the player doesn't own stay empty.
void drawDeck(const Panel& panel, int page) {
  const Node pages = panel.pages();
  UIManager::instance->start(MoveToObj(pages.find("DecSelect"), pages.find(std::to_string(page)), 5));
  for (int n = 1; n <= 3; ++n) {
    pages.show(formatText("{0}/Down", n), n == page);
    if (!panel.isInvitation) pages.show(formatText("{0}/Up", n), n != page);
  }
  const auto deck = deckOf(page);
  for (int i = 0; i < deckSize; ++i) {
    const Node slot = panel.slot(i);
    ResetTweenComponents(slot);
    if (const auto area = slot.get<TouchArea>()) area->clicks.clear();
    slot.show(deck[size_t(i)].kind > 0);
    if (deck[size_t(i)].kind < 1) continue;
    drawDie(slot, deck[size_t(i)].kind);
    GameManager::SetSkinDiceIcon(slot.find("Character"), deck[size_t(i)].key);
  }
  onClick(panel.window->find(panel.changeButton), [&panel] { openBox(panel); });
}

// Returns the bonus on keys, in percent, for this many dice of the week in the deck.
float keyBonus(int count) {
  const auto row = rowWith(AddRewardTeamBattle_::BuffHeroCount, std::to_string(count));
  return row ? decimal(AddRewardTeamBattle_::AddRewardValue, *row) / 100 : 0;
}

void markDiceOfTheWeek(int page) {
  int count = 0;
  const auto deck = deckOf(page);
  for (int i = 0; i < deckSize; ++i) {
    const bool listed = isDieOfTheWeek(deck[size_t(i)].kind);
    preparation.slot(i).show("Banned", listed);
    count += listed;
  }
  Matchingobj.text("PlayerBanned/PlayerHeroNumber", formatText(GetString("PB_TEXT_NUM"), count));
  Matchingobj.text("PlayerBanned/Penalty", formatText(GetString("PB_TEXT_GETPENALTY"), keyBonus(count)));
}

void showDeck(const Panel& panel, int page = playerinfo::currentDeckPage()) {
  if (page < 1 || page > 3 || !*panel.window) return;
  drawDeck(panel, page);
  if (!panel.isInvitation && !buffPickList->empty()) markDiceOfTheWeek(page);
}

// The owned dice

void CloseChangeDiceBuffSelect(const Panel& panel) {
  SetActiveObject(CollectionBoxObj.findOptional("SelectDice"), false);
  if (selectedItem)
    for (const char* mark : {"IfSelected", "IfSelected/SelectCharacter"}) selectedItem.show(mark, false);
  if (!*panel.window) return;
  panel.heroes().setLayer(Layer::parent);
  for (int i = 0; i < deckSize; ++i)
    if (const auto area = panel.slot(i).get<TouchArea>()) area->clicks.clear();
}

// Selects an owned die. The next tap on a deck slot puts it there.
void selectDie(const Panel& panel, Node item, int key) {
  if (!CollectionBoxObj) return;
  selectedItem = item;
  for (const char* mark : {"IfSelected", "IfSelected/SelectCharacter"}) item.show(mark);
  const Node back = CollectionBoxObj.find("SelectDice/Back");
  CollectionBoxObj.show("SelectDice");
  onClick(back, [&panel] { CloseChangeDiceBuffSelect(panel); });
  BackKeyManager::SetBackKeyAction(back);
  panel.heroes().setLayer(Layer::lit);  // above the owned dice
  const int page = playerinfo::currentDeckPage();
  for (int i = 0; i < deckSize; ++i)
    onClick(panel.slot(i), [&panel, key, slot = accountSlot(page, i)] {
      CloseChangeDiceBuffSelect(panel);
      sendtotalpacket(panel.change, slot, key);
    });
}

void confirmChangeAll() {
  if (buffPickList->empty()) SimpleMessageBox("PB_TEXT_CHANGEDICEBUFF_NOBUFFDICE");
  else askpopup(eAskType::changeDiceBuff, "");
}

const Questions questions{
    {eAskType::changeDiceBuff, {"GM_BELL", asks("UI_AllChangeButtonPopUp_Text"), sends(Totalpacket_type::changeDiceBuff)}}};

void addOwnedDie(const Panel& panel, Node list, const OwnedDie& die) {
  const Node item = GetPrefabsBase("DiceMissionBoard/DiceMissionPopUp_Item", list);
  const bool isUnhuman = cell(diceTemplate_::tribe, die.kind) == "1";
  for (const char* picture : {"Character", "IfSelected/SelectCharacter"}) {
    SetDiceImage(item.find(picture), cell(diceTemplate_::icon, die.kind));
    GameManager::SetSkinDiceIcon(item.find(picture), die.key);
  }
  for (const char* marks : {"", "IfSelected/"}) {
    item.show(std::string(marks) + "IconHuman", !isUnhuman);
    item.show(std::string(marks) + "IconUnHuman", isUnhuman);
  }
  item.text("Label", TextManager::levelText(die.level));
  item.text("HeroName", GetDiceTemplateData(die.kind, diceTemplate_::name));
  item.show("LegendDiceBorder", die.grade() == GameManager::legendary);
  item.show("BannedBorder", die.grade() == GameManager::hiddenHero);
  item.show("Banned", !panel.isInvitation && isDieOfTheWeek(die.kind));
  onClick(item, [&panel, item, key = die.key] { selectDie(panel, item, key); });
}

void openBox(const Panel& panel, int page) {
  openWindow(CollectionBoxObj, "DicePopUp/CollectionBox");
  const Node changeAllButton = CollectionBoxObj.find("TopTexture/AllChange"),
             list = CollectionBoxObj.find("Scroll/Grid/CurrentDice");
  changeAllButton.show(!panel.isInvitation);
  onClick(changeAllButton, confirmChangeAll);

  const auto deck = deckOf(page);
  std::vector<OwnedDie> owned;
  for (const auto& [key, row] : playerinfo::inventory_Dice)
    if (const OwnedDie die = dieOf(key, row);
        std::ranges::none_of(deck, [&](const OwnedDie& other) { return playerinfo::isOfKind(other.kind, die.kind); }))
      owned.push_back(die);
  std::ranges::sort(owned, {}, [](const OwnedDie& die) { return std::pair(-die.grade(), die.kind); });
  for (const OwnedDie& die : owned) addOwnedDie(panel, list, die);
  CollectionBoxObj.show("Empty", owned.empty());
  list.get<Grid>()->reposition();
  CollectionBoxObj.find("Scroll").get<ScrollView>()->reset();
}

void switchPage(const Panel& panel, int page) {
  sendtotalpacket(Totalpacket_type::ChangeDeckpage, page);
  showDeck(panel, page);
  if (CollectionBoxObj) openBox(panel, page);
}

// Redraws the deck and the box after a swap: the box now offers other dice.
void redraw(const Panel& panel) {
  if (!*panel.window) return;
  showDeck(panel);
  openBox(panel);
}

void UpdateChangeDiceBuff(const GameManager::Record&) { redraw(preparation); }
const GameManager::Records records{{wire::BT_::UpdateChangeDiceBuff, UpdateChangeDiceBuff}};

}  // namespace

void drawDie(Node place, int kind) {
  GameManager::SetSpriteAndNameForReactionReward(
      {wire::goodsType::dice, kind}, {.Obj = place.find("Character"), .legnedBoard = place.find("LegendDiceBorder")});
  GameManager::showTribe(place, number(diceTemplate_::tribe, kind));
  place.show("BannedBorder", number(diceTemplate_::grade, kind) >= GameManager::hiddenHero);
  for (const char* part : {"NeedPiece", "Gage", "Arrow", "Label", "Banned"}) place.show(part, false);
  const Node name = place.find("Label (1)");  // fills the space of the hidden parts
  name.place({0, -58});
  name.scaleTo(1.3f);
  name.get<Widget>()->resize({117, 52});
  name.text(GetDiceTemplateData(kind, diceTemplate_::name));
}

void ChangeDeck(int page) { switchPage(preparation, page); }
void ShowMyDice_Coop(int page) { showDeck(preparation, page); }
void ShowMyDice_Friend(int page) { showDeck(invitation, page); }
void ChangeDeck_Friend(int page) { switchPage(invitation, page); }
void redrawDeck_Friend() { redraw(invitation); }

}  // namespace ProcessButton
