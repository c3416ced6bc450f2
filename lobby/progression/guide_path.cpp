#include "guide_path.h"

#include "core/playerinfo.h"
#include "lobby/runes/rune_screen.h"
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

}  // namespace

std::vector<Step> pathTo(GuideQuestType_ type) {
  using enum GuideQuestType_;
  const Step dice = onMenu("BtnDice"), castle = onPage(UI_STATE::dicesetting, "GrandCastle/NonSelect"),
             hall = onPage(UI_STATE::dicesetting, "GreatHall/NonSelect"),
             runes = onPage(UI_STATE::dicesetting, "RuneSelect/runeselect");
  const std::vector<Step> duel{onPage(UI_STATE::lobby, "LobbyMenu/TutorialButton/Button"),  // in the first lessons
                               onPage(UI_STATE::lobby, "LobbyMenu/Button")};
  const bool inHall = playerinfo::Data_int[playerinfo::ST_characterdata_int::selectedCastleType] != 0;
  switch (type) {
    case pvp:
    case makestar: return duel;
    case coop: return {onPage(UI_STATE::lobby, "LobbyMenu/BtnPVE")};
    case playHall: return inHall ? duel : std::vector{dice, hall};
    case playCastle: return inHall ? std::vector{dice, castle} : duel;
    case upgradeCastle: return {dice, castle, onPage(UI_STATE::dicesetting, "GrandCastle/Select/Castle")};
    case upgradeHall: return {dice, hall, onPage(UI_STATE::dicesetting, "GreatHall/Select/Hall")};
    case getMonthEvent:
    case getSpecialEvent: return {onMenu("Event")};
    case changeHero:
    case heroLevelUp: return {dice};
    case decomposeRune: return {dice, runes, onRunes("BtnGoResolve")};
    case equiprune: return {dice, runes};
    case composerune: return {dice, runes, onRunes("BtnGoFusion")};
    case getIdle: return {onPage(UI_STATE::lobby, "ScrollView/BootyGoods")};
    case opencardbox:  // the chest appears after the first real duel
      return {duel.front(), onPage(UI_STATE::lobby, "LobbyMenu/TopButton/ChestBox/IconChestBox")};
    default: return {};
  }
}

}  // namespace ProcessButton
