#include "deck_panel.h"

#include "battle/board/battle_dice_card.h"
#include "battle/modes_local/battle_idle.h"
#include "core/game_data_lookups.h"
#include "core/sound_manager.h"
#include "core/text_lookups.h"
#include "dice_cards.h"
#include "dice_details.h"
#include "dice_page.h"
#include "dice_upgrade.h"
#include "engine/format.h"
#include "engine/tween.h"
#include "hidden_cave.h"
#include "hidden_heroes.h"
#include "lobby/progression/castle_choice.h"
#include "lobby/shell/lobby.h"
#include "net/answers.h"
#include "ui/animations.h"
#include "ui/back_key.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int;
using playerinfo::ST_Inventory_Dice;

namespace ProcessButton {
namespace {

constexpr int deckSize = 5, deckPages = 3;

// Find the deck and its tabs on the lobby page or the dice page.
Node deckOf(Node page) { return page.find(page == lobbyPage(UI_STATE::lobby) ? "LobbyMenu/CurrentDice" : "CurrentDice"); }
Node tabsOf(Node page) { return page.find(page == lobbyPage(UI_STATE::lobby) ? "LobbyMenu/DeckPage" : "DeckPage"); }

Node currentDeckPage() {
  if (curUIState == UI_STATE::lobby) return lobbyPage(UI_STATE::lobby);
  return curUIState == UI_STATE::dicesetting ? GameManager::dicePage() : Node();
}

bool isHiddenHero(const GameManager::DiceRow& die) {
  return GameManager::gradeOf(parseInt(die[ST_Inventory_Dice::id])) == GameManager::hiddenHero;
}

void drawHiddenHero(Node place, const GameManager::DiceRow& hero) {
  const Node sign = place.findOptional("Banned");
  sign.show();
  const Node cooldown = sign.findOptional("Cooltime");
  if (!cooldown) return;
  const int condition = readInt(hero[ST_Inventory_Dice::hiddenConditionIndex]).value_or(-1);
  const auto times = GetAvailableTimeHiddenHero();
  const auto time = times.find(condition);
  const bool isTimed = time != times.end();
  cooldown.text("CooltimeTxt",
                TextManager::GetString(isTimed ? "PB_HIDDENHEROEXTENSION_TITLE_2" : "PB_HIDDENHEROEXTENSION_TITLE_1"));
  cooldown.text("TimeRate",
                isTimed ? GetHiddenHeroTimeDesc(time->second)
                        : formatText(TextManager::GetString("PB_HIDDENHEROEXTENSION_DESC_1"), battlesLeft(condition)));
  onClick(sign.find("Clear"), OpenHiddenHeroExtension, condition);
}

// Updates the remaining time of the deck's hidden heroes.
void drawHiddenHeroes(Node page) {
  const std::vector<Node> deck = deckOf(page).children();
  for (size_t i = 0; i < deck.size(); ++i)
    if (const auto* die = playerinfo::inventory_Dice.find(playerinfo::deckDie(int(i))); die && isHiddenHero(*die))
      drawHiddenHero(deck[i], *die);
}
const LobbyPage heroClock{UI_STATE::lobby, {.opened = [](Node) {
                            lobby()->repeat("hidden heroes of the deck", 10, 10,
                                            [] { drawHiddenHeroes(lobbyPage(UI_STATE::lobby)); });
                          }}};

// Draws a die of the deck. Skips the parts that a page doesn't show.
void drawDie(Node place, int key, const GameManager::DiceRow& die) {
  const auto setText = [place](const char* part, const std::string& text) {
    if (const Node label = place.findOptional(part)) label.text(text);
  };
  GameManager::drawFace(place, key, die);
  place.findOptional("Banned").hide();
  if (isHiddenHero(die)) drawHiddenHero(place, die);
  setText("Label", GetDiceTemplateData(parseInt(die[ST_Inventory_Dice::id]), diceTemplate_::name));
  setText("level", TextManager::levelText(die[ST_Inventory_Dice::diceClass]));
}

PerLogin<bool> wasLongPress;  // the touch that ends now has opened a die's card, so it isn't a tap

// In the lobby, the deck fights the idle battle. Holding a die shows its values there. A tap opens the dice page.
void joinIdleBattle(Node place, int slot, Ref<Character_Idle> figure) {
  constexpr float holdDelay = 0.15f;
  onClick(place, [] {
    if (!wasLongPress) ChangeUI(UI_STATE::dicesetting);
  });
  if (!Battle_Idle::instance || BattleManager::instance->battle_type != BattleManager::battletype::Idle) return;
  Battle_Idle::instance->join(slot, *figure);
  place.get<TouchArea>()->onPress = [figure](bool down) {
    static RoutineRef card;
    card.stop();
    wasLongPress = bool(GameManager::DetialPopup);
    GameManager::closeDiceInfo();
    if (down) card = GameManager::OpenDiceInfoPopup("Combat/DiceBigStat", *figure, holdDelay);
  };
}

void ChangeDeckpage(int deckPage) {
  SoundManager::Play(SoundType::DeckChange);
  const Node tabs = tabsOf(currentDeckPage());
  UIManager::instance->start(MoveToObj(tabs.find("DecSelect"), tabs.find(std::to_string(deckPage)), 5));
  sendtotalpacket(Totalpacket_type::ChangeDeckpage, deckPage);
  ChangeCattleBuffUpdateSound(deckPage);
}

void drawTabs(Node tabs) {
  for (int deckPage = 1; deckPage <= deckPages; ++deckPage) {
    const Node tab = tabs.find(std::to_string(deckPage));
    onSilentClick(tab, [deckPage] { ChangeDeckpage(deckPage); });
    tab.show("Up", deckPage != playerinfo::currentDeckPage());
    tab.show("Down", deckPage == playerinfo::currentDeckPage());
  }
  UIManager::instance->start(MoveToObj(tabs.find("DecSelect"), tabs.find(std::to_string(playerinfo::currentDeckPage())), 5));
}

void wobble(Node picture, bool on) {
  const auto tween = picture.get<TweenRotation>();
  if (on) return tween->restart();
  tween->enable(false);
  picture.rotate(0);
}

void cancelChoicedice() {
  endDeckEditing();
  OnClickDiceUpgradeEffect();
}

// The request runs in the background, so the player learns only here that it has failed.
void onDeckChanged(const GameManager::Reply& reply) {
  if (!reply.success) SimpleMessageBox("NM_TEXT_SERVER_ERRORMESSAGE");
  if (!GameManager::dicePage()) return;
  endDeckEditing();
  OnClickDiceUpgradeEffect();
  ChangeCattleBuffUpdateSound();
}

void updatedeckinfo(const GameManager::Record&) { CurrentMainDeckUpdate(currentDeckPage()); }

void updateHiddenHeroExtension(const GameManager::Record&) { drawHiddenHeroes(lobbyPage(UI_STATE::lobby)); }

const GameManager::Records records{{wire::BT_::updatedeckinfo, updatedeckinfo},
                                   {wire::BT_::updateHiddenHeroExtension, updateHiddenHeroExtension}};
const GameManager::Replies replies{{Totalpacket_type::changedicedeck, onDeckChanged}};

}  // namespace

void CurrentMainDeckUpdate(Node page) {
  if (!page) return;
  const bool showsCards = page == GameManager::dicePage() && !page.shown("SelectDice");
  const std::vector<Node> deck = deckOf(page).children();
  for (int i = 0; i < std::min(deckSize, int(deck.size())); ++i) {
    const Node place = deck[size_t(i)];
    const int key = playerinfo::deckDie(i);
    const auto* die = playerinfo::inventory_Dice.find(key);
    if (!die) continue;
    ResetTweenComponents(place);
    drawDie(place, key, *die);
    if (showsCards) onClick(place, diceinfo_collect_usedice, key, Node());
    if (const auto figure = place.find("Character").get<Character_Idle>()) joinIdleBattle(place, i, figure);
  }
  drawTabs(tabsOf(page));
  ChangeCattleBuffUpdate();
}

void choicedice_collect_usedice(int key) {
  destroy(diceMonsterInfo);
  const Node page = GameManager::dicePage();
  page.show("SelectDice");
  if (!isDiceLesson()) {
    onClick(page.find("SelectDice/Sprite"), cancelChoicedice);
    BackKeyManager::SetBackKeyAction(page.find("SelectDice/Sprite"));
  }
  if (_collectDice) {
    const auto* die = playerinfo::inventory_Dice.find(key);
    _collectDice.show("Tutorial", false);
    _collectDice.show("IfSelected");
    _collectDice.sprite("IfSelected/SelectCharacter", _collectDice.spriteOf("Character"));
    _collectDice.show("IfSelected/Border",
                      die && GameManager::gradeOf(parseInt((*die)[ST_Inventory_Dice::id])) == GameManager::legendary);
  }
  CriticalLabelUpdate();
  const std::vector<Node> deck = deckOf(page).children();
  for (int i = 0; i < int(deck.size()); ++i) {
    wobble(deck[size_t(i)].find("Character"), true);
    onSilentClick(deck[size_t(i)], [=] {
      Touch::ignoreDoubleTap();
      for (const Node place : deck) {  // no further change until the answer has come
        wobble(place.find("Character"), false);
        place.get<TouchArea>()->clicks.clear();
      }
      sendInBackground(Totalpacket_type::changedicedeck, i, key);
    });
  }
}

bool isDiceLesson() {
  constexpr int step = 3;
  return playerinfo::Data_int[ST_characterdata_int::tutorialindex] == step;
}

void endDeckEditing() {
  const Node page = GameManager::dicePage();
  page.show("SelectDice", false);
  if (_collectDice) _collectDice.show("IfSelected", false);
  const std::vector<Node> deck = deckOf(page).children();
  for (int i = 0; i < int(deck.size()); ++i) {
    wobble(deck[size_t(i)].find("Character"), false);
    onClick(deck[size_t(i)], diceinfo_collect_usedice, playerinfo::deckDie(i), Node());
  }
}

}  // namespace ProcessButton
