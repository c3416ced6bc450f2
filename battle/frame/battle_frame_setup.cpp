// Sets up both players of a battle: the account's owner, and the opponent that the server describes.
#include "battle/base/explain.h"
#include "battle/enemies/monstergenerate.h"
#include "battle/frame/battle_frame.h"
#include "battle/frame/board_profile.h"
#include "battle/frame/emoticons.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "engine/format.h"
#include "engine/random.h"
#include "net/answers.h"
#include "net/central_manager.h"
#include "net/network_manager.h"
#include "ui/ask_popup.h"
#include "ui/click_binding.h"
#include "ui/requests.h"
#include "wire/hidden_heroes.h"
#include "wire/listed_quest.h"

using namespace GameDataManager;
using playerinfo::Data_int, playerinfo::ST_characterdata_int;
using playerinfo::Data_string, playerinfo::ST_characterdata_string;
using battletype = BattleManager::battletype;
using Quest = wire::DailyQuestIndex_;

namespace {

// Ignores an opponent who arrives late, after the player has left that battle.
void EnterPVP_AI(const GameManager::Record& record) {
  const auto battle = dynamic_cast<BattleFrame*>(BattleMode::current.get());
  if (battle && battle->awaitsOpponent()) battle->receiveOpponent(record.data);
}
const GameManager::Records records{{wire::BT_::EnterPVP_AI, EnterPVP_AI}};

const NetworkManager::SurvivesRestart questReports{wire::Totalpacket_type::questClear, wire::Totalpacket_type::killmonster};

}  // namespace

void BattleFrame::open(Node battleScreen, battletype type) {
  const auto battle = BattleManager::instance;
  current = this;
  battle->battleObj = battleScreen;
  battle->battle_type = type;
  monstergenerate::instance->ClearMonsterPool();
  my_player_me = battleScreen.find("Player").get<player>();
  my_player_you = battleScreen.findOptional("Enemmy").get<player>();
  BattleFrame::swapBoards(false);  // the pools may still be turned from the last battle
  battleScreen.findOptional("BossSelectFX").hide();
  battleScreen.findOptional("Player/ChatIcon").hide();
  ProcessButton::SetEmoticonButtonInBattle(battleScreen, isLive());
}

void BattleFrame::applyOwnBonuses() { BoardProfile::ofAccount().applyBonuses(*my_player_me); }

void BattleFrame::receiveOpponent(std::string_view record) {
  const BoardProfile profile = BoardProfile::ofComputer(record);
  my_player_you->init(false);
  my_player_you->userid = profile.userid;
  GameManager::SetBallanceAIPlayer(*my_player_you);
  applyProfile(*my_player_you, profile);
  onOpponentReady();
}

void BattleFrame::applyProfile(player& side, const BoardProfile& profile) {
  profile.setUpDeck(side);
  profile.applyBonuses(side);
  side.DeckCharacterRefresh();
  if (!isResumed()) side.InitStartSP();
  side.FreeSpecialSkillCheck();
}

namespace {
const ProcessButton::Questions questions{
    {ProcessButton::eAskType::giveUp, {"GM_BELL", ProcessButton::asks("PB_TEXT_GIVEUP"), [](const auto&) {
                                         if (BattleMode::current) BattleMode::current->giveUp();
                                       }}}};

Routine askToGiveUp(const BattleFrame& battle) {
  co_await RealSeconds(0.2f);
  if (!battle.resultobj) ProcessButton::askpopup(ProcessButton::eAskType::giveUp, "");
}
}  // namespace

void BattleFrame::bindButtons() {
  const auto bind = [this](Node object, Button button, int value) {
    ProcessButton::AddOnClickEvent(object, [this, button, value] { tap(true, button, value); });
  };
  bind(screen().find("Attack"), Button::attack, 0);
  if (const Node automatic = screen().findOptional("Auto")) bind(automatic, Button::auto_, 0);
  ProcessButton::onClick(screen().findOptional("Surrender"), [this] { start(askToGiveUp(*this)); });
  const Node swapButton = screen().findOptional("pause");
  ProcessButton::onClick(swapButton, [this] { swapBoards(!Rotate); });
  if (GameManager::IsLogDebuggingMode) swapButton.show();  // otherwise only total war has this button
  const auto slots = getcombatdeckobj(true);
  for (int i = 0; i < int(slots.size()); ++i) {
    bind(slots[size_t(i)], Button::deck_character_levelup, i);
    const auto area = slots[size_t(i)].get<TouchArea>();
    if (!area || !screen().findOptional("Activefield")) continue;  // no special skills in total war
    area->onDrag = [this, i](Vec2) { dragSkill(i); };
    area->onDragEnd = [this, i] { endDrag(i); };
  }
}

void BattleFrame::seed() {
  const std::string text = BattleManager::newSeed();
  BattleManager::instance->settingseed(text, "1");
  uint64_t hash = 14695981039346656037u;  // FNV-1a
  for (const char letter : text) hash = (hash ^ uint8_t(letter)) * 1099511628211u;
  ruleRandom = Random(hash);
}

namespace {

std::vector<wire::ListedQuest> dailyQuests() {
  return wire::ListedQuest::readAll(Data_string[ST_characterdata_string::dailyQuestInfo]);
}

// Returns the numbers of stars that quests ask for.
std::vector<int> wantedStars() {
  const auto kindOf = [](std::string_view text) { return Quest(readInt(text).value_or(0)); };
  std::vector<int> stars;
  const int guide = int(Data_int[ST_characterdata_int::curguidequestindex]);
  if (kindOf(cell(GuideQuest_::questtype, guide)) == Quest::makestar) stars.push_back(number(GuideQuest_::needvalue, guide));
  for (const auto& quest : dailyQuests()) {
    if (kindOf(cell(DailyQuestRewardTemplate_::playType, quest.row)) == Quest::makestar)
      stars.push_back(number(DailyQuestRewardTemplate_::needvalue, quest.row));
  }
  return stars;
}

// Hidden heroes last for a number of battles. Reports those in the deck, except heroes that are free for a time.
void reportHiddenHeroes(const player& owner) {
  const auto free = wire::readFreeHeroes(Data_string[ST_characterdata_string::availableTimeHiddenHero]);
  std::string used;
  for (int hero = 1; hero < rows(Table::HiddenHeroCondition); ++hero) {
    const auto kind = readInt(cell(HiddenHeroCondition_::hiddenHero, hero));
    if (kind && owner.deckSlotOf(*kind) >= 0 && !free.contains(hero)) used += std::to_string(hero) + "#";
  }
  if (!used.empty()) ProcessButton::sendInBackground(wire::Totalpacket_type::UseHiddenHero, used);
}

}  // namespace

void BattleFrame::reportStart(std::initializer_list<Quest> always) {
  const auto battle = BattleManager::instance;
  battle->makeStarQuest = wantedStars();
  if (isResumed()) return;
  if (battle->isDuel() || battle->battle_type == battletype::coop) reportHiddenHeroes(*my_player_me);
  std::vector<Quest> quests(always);
  const auto count = [&](Quest quest, auto test) {
    if (std::ranges::any_of(my_player_me->deck_character, [&](const auto& die) { return die && test(die->id); }))
      quests.push_back(quest);
  };
  const auto isHuman = [](int kind) { return cell(diceTemplate_::tribe, kind) == "0"; };
  count(Quest::withDice, [daily = dailyQuests()](int die) {
    return std::ranges::any_of(
        daily, [die](const auto& quest) { return playerinfo::isOfKind(die, readInt(quest.die).value_or(0)); });
  });
  count(Quest::WithhumanDeck, isHuman);
  count(Quest::WithunhumanDeck, std::not_fn(isHuman));
  if (battle->isDuel()) quests.push_back(my_player_me->castle == "0" ? Quest::playCastle : Quest::playHall);

  std::string kinds, counts;
  for (const Quest quest : quests) kinds += std::to_string(int(quest)) + "#", counts += "1#";
  ProcessButton::sendInBackground(wire::Totalpacket_type::questClear, kinds, counts);
}

void BattleFrame::reportEnd() {
  ProcessButton::sendInBackground(wire::Totalpacket_type::SetBattleInfo, "0", "0");
  GameManager::setUserState(0);
}

void GameManager::SetBallanceAIPlayer(player& computer) {
  using C = AI_MatchingBalance_;
  const int grade = std::clamp(int(Data_int[ST_characterdata_int::grade]), 1, rows(Table::AI_MatchBalanace) - 1);
  computer.iAI_Level = number(C::AI_Level, grade);
  if (BattleManager::instance->battle_type == battletype::coop_ai) return;
  const int interval = number(C::AI_MatchItv, grade);
  const auto weaken = [&](C penalty, const char* reason) {
    computer.fAI_PaneltyTotalDamage = decimal(penalty, grade) / 10000;
    computer.Debuggingnickname = formatText("{0} AI (-{1:N0}%)", reason, computer.fAI_PaneltyTotalDamage * 100);
  };
  if (Data_int[ST_characterdata_int::PVP_LoseStreak] >= number(C::LoseStreakCount, grade))  // a limit of 0 is always reached
    weaken(C::LosePenalty, "LoseStreak");
  else if (interval >= 1 && (Data_int[ST_characterdata_int::PvPCount] + 1) % interval != 0)
    weaken(C::AI_MatchPenalty, "MatchItv");
}

// The text has one list per line of masteries, separated by #. A list has the node of each point, separated by &.
void GameManager::SetPlayerMasteryBuff(std::string_view masteryData, player& side) {
  constexpr int special = 5;
  const auto lines = split(masteryData, '#');
  for (size_t line = 0; line < lines.size(); ++line)
    for (const auto node : record::list(lines[line], '&')) {
      const int row = int(line) * 3 + 1 + std::clamp(parseInt(node), 0, 2);
      const int type = number(MasteryTemplate_::MasteryType, row), value = number(MasteryTemplate_::MasteryValue, row);
      if (type >= 1 && type < special) side.MasteryData_Normal[size_t(type - 1)] += value;
      if (type != special) continue;
      for (int c = 0; c < 4; ++c) {
        int& sum = side.MasteryData_Special.at(size_t(value - 1))[size_t(c)];
        const int add = readInt(cell(MasterySpecialTemplate_::Value1 + c, value)).value_or(0);
        const bool replaces = c == 0 ? value == 1 || value == 4 || value == 5 : c < 3 && (value == 7 || value == 8);
        sum = replaces ? add : sum + add;
      }
    }
}
