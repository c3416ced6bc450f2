#include "guide_way.h"

#include "core/game_data.h"
#include "core/playerinfo.h"
#include "lobby/chests/chest_opening.h"
#include "lobby/collection/dice_cards.h"
#include "lobby/collection/dice_details.h"
#include "lobby/events/event_quests.h"
#include "lobby/runes/rune_fusion.h"
#include "lobby/runes/rune_screen.h"
#include "lobby/runes/runes.h"
#include "lobby/shell/lobby.h"

namespace ProcessButton {
namespace {

Step onPage(UI_STATE page, const char* path) {
  return {page, [=] { return lobbyPage(page).findOptional(path); }};
}
Step onMenu(const char* button) {
  return {UI_STATE::lobby, [=] { return lobbyMenu().findOptional(button); }};
}
Step onRunes(const char* button) {
  return {UI_STATE::dicesetting, [=] { return diceRune.findOptional(button); }};
}

bool canGrow(int key) {
  const auto* die = playerinfo::inventory_Dice.find(key);
  return die && !playerinfo::isRented(*die) && GameManager::progressOf(*die).enough();
}
bool isPaid(int key) {
  return canGrow(key) && GameManager::progressOf(playerinfo::inventory_Dice[key]).gold <=
                             playerinfo::Data_int[playerinfo::ST_characterdata_int::money];
}
bool isSpare(int key) { return !playerinfo::isInDeck(key); }

// From the dice page to what a die's large card offers.
std::vector<Step> toCard(const std::function<Node()>& die, const char* button) {
  const Step offer{UI_STATE::dicesetting, [=] { return diceMonsterInfo.findOptional(button); }};
  return {onMenu("BtnDice"), {UI_STATE::dicesetting, die}, offer};
}
std::vector<Step> toDie(const std::function<bool(int key)>& wanted, const char* button) {
  return toCard([=] { return GameManager::firstCard(wanted); }, button);
}

// Dice that fight along come first, and are found above all others; but none that there isn't the gold for, if another
// can grow.
std::vector<Step> toUpgrade() {
  for (const auto wanted : {isPaid, canGrow}) {
    for (int place = 0; place < 5; ++place)
      if (wanted(playerinfo::deckDie(place)))
        return toCard([=] { return lobbyPage(UI_STATE::dicesetting).find("CurrentDice").child(place); }, "BtnUgrade");
    if (std::ranges::any_of(playerinfo::inventory_Dice, [=](const auto& die) { return wanted(die.first); }))
      return toDie(wanted, "BtnUgrade");
  }
  return wayTo(GuideQuestType_::opencardbox);  // it holds the cards for it
}

bool hasAny(std::vector<Rune> (*runes)(int colour)) {
  for (int colour = 0; colour < runeColours; ++colour)
    if (!runes(colour).empty()) return true;
  return false;
}

std::vector<Step> toRunes(bool areEnough, const char* button) {
  if (areEnough) return {onMenu("BtnDice"), onPage(UI_STATE::dicesetting, "RuneSelect/runeselect"), onRunes(button)};
  return wayTo(GuideQuestType_::opencardbox);  // it holds some
}

std::vector<Step> toEvent(EventKind kind, const char* entry) {
  std::vector<Step> steps{onMenu("Event"), onPage(UI_STATE::Event, entry)};
  if (claimable(eventQuests(kind)) > 0) steps.push_back({UI_STATE::Event, firstToClaim});
  return steps;
}

}  // namespace

std::vector<Step> wayTo(GuideQuestType_ type) {
  using enum GuideQuestType_;
  const Step dice = onMenu("BtnDice"), duel = onPage(UI_STATE::lobby, "LobbyMenu/Button"),
             practice = onPage(UI_STATE::lobby, "LobbyMenu/TutorialButton/Button"),  // new players win the rest by it
      castle = onPage(UI_STATE::dicesetting, "GrandCastle/NonSelect"),
             hall = onPage(UI_STATE::dicesetting, "GreatHall/NonSelect");
  const bool inHall = playerinfo::Data_int[playerinfo::ST_characterdata_int::selectedCastleType] != 0;
  switch (type) {
    case pvp:
    case makestar:
    case playanything: return {practice, duel};
    case coop: return {practice, onPage(UI_STATE::lobby, "LobbyMenu/BtnPVE")};
    case playHall: return inHall ? std::vector{practice, duel} : std::vector{dice, hall};
    case playCastle: return inHall ? std::vector{dice, castle} : std::vector{practice, duel};
    case upgradeCastle: return {dice, castle, onPage(UI_STATE::dicesetting, "GrandCastle/Select/Castle")};
    case upgradeHall: return {dice, hall, onPage(UI_STATE::dicesetting, "GreatHall/Select/Hall")};
    case getMonthEvent: return toEvent(EventKind::monthly, "Bottom/OpenEvent/Scroll/Grid/Monthly");
    case getSpecialEvent: return toEvent(EventKind::special, "Bottom/OpenEvent/Scroll/Grid/Special");
    case changeHero: return toDie(isSpare, "BtnUse");
    case heroLevelUp: return toUpgrade();
    case powerreward: return {onPage(UI_STATE::lobby, "LobbyMenu/TopButton/grid2/List/AttackRate")};
    case decomposeRune: return toRunes(hasAny([](int colour) { return spareRunes(colour); }), "BtnGoResolve");
    case equiprune: return toRunes(hasAny(freeRunes), "AutoMatch");
    case composerune: return toRunes(isAnyFusible(), "BtnGoFusion");
    case getIdle: return {onPage(UI_STATE::lobby, "ScrollView/BootyGoods")};
    case opencardbox:
      if (playerinfo::Data_int[playerinfo::ST_characterdata_int::card] <
          GameDataManager::number(GameDataManager::systemDataTemplateID_::cardBox, 2))
        return {practice, duel};  // which bring keys
      return {practice,
              onPage(UI_STATE::lobby, "LobbyMenu/TopButton/ChestBox/IconChestBox"),
              {UI_STATE::lobby, [] { return DiceChestObj.findOptional("One/Btn"); }}};
    default: return {};
  }
}

}  // namespace ProcessButton
