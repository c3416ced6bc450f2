#include "battle/results/coop_result.h"

#include "battle/board/character.h"
#include "battle/frame/battle_chat.h"
#include "battle/frame/battle_frame.h"
#include "battle/results/damage_meter.h"
#include "battle/results/opponent_card.h"
#include "battle/results/result.h"
#include "battle/results/result_panel.h"
#include "core/friends.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/sound_manager.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "core/vip.h"
#include "engine/format.h"
#include "net/account_load.h"
#include "net/answers.h"
#include "net/network_manager.h"
#include "ui/click_binding.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "wire/battle_pay.h"
#include "wire/society.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int;
using wire::Totalpacket_type;

namespace {

const Registered<CoopResult> registered("CoopResult");

int account(ST_characterdata_int field) { return int(playerinfo::Data_int[field]); }

void explainReward() { ProcessButton::MessageBox_TextKey("PB_TEXT_COOP_RESULT_TITLE", "PB_TEXT_COOP_RESULT_TEXT"); }

void showTribes(Node grid, const player& side) {
  for (int slot = 0; slot < 5; ++slot) {
    const auto die = side.deck_character[size_t(slot)];
    if (!die) continue;
    const Node place = grid.child(slot);
    const bool nature = cell(diceTemplate_::tribe, die->id) == "1";
    place.show("IconHuman", !nature);
    place.show("IconUnHuman", nature);
    place.show("BgBan", ProcessButton::isDieOfTheWeek(die->id));
  }
}

// If the player leaves the result before the server has answered, the keys are claimed after that answer.
PerLogin<std::map<std::string, int>> unclaimed;  // number of extra tickets, by the battle's id

void claimKeys(const std::string& stages, int extraUses, const std::string& battleId) {
  ProcessButton::sendtotalpacket(Totalpacket_type::BattleRewardCardAddReward, stages, extraUses, "", battleId);
}

void BattleRewardCard(const GameManager::Reply& reply) {
  const int keys = reply.number(3), bonus = reply.number(4);
  if (CoopResult::instance && fight::isForShownBattle()) return CoopResult::instance->onPaid(keys, bonus);
  const std::string battleId = GameManager::requestValue(4);
  const auto extraUses = unclaimed->extract(battleId);
  if (keys > 0) claimKeys(GameManager::requestValue(1), extraUses ? extraUses.mapped() : 0, battleId);
}
const GameManager::OnSuccess successes{{Totalpacket_type::BattleRewardCard, BattleRewardCard}};

void loadKeys(std::string_view count) {
  if (const auto keys = readInt(count)) GameManager::waveFinishCardCount = *keys;
}
const GameManager::AccountParts parts{{GameManager::AccountPart::waveCards, loadKeys}};
const NetworkManager::MustArrive claim{Totalpacket_type::BattleRewardCardAddReward};

}  // namespace

bool ProcessButton::isDieOfTheWeek(int die) {
  return std::ranges::any_of(*buffPickList, [die](int kind) { return playerinfo::isOfKind(die, kind); });
}

Ref<CoopResult> CoopResult::open(const player& me, const player& partner, int stages, std::string_view room,
                                 bool isTutorial) {
  SoundManager::StopBGM();
  SoundManager::Play(SoundType::Battle_Win);
  ProcessButton::ShowBattleChat(false);
  const Node panel = createResultPanel("Dice/Result_Cooperation");
  const auto result = panel.add<CoopResult>();
  result->stages_ = stages;
  result->isTutorial_ = isTutorial;

  panel.text("Dummy/player/UserInfo/id", me.nickname);
  panel.text("Dummy/player/GetTrophy/id", std::to_string(account(ST_characterdata_int::trophy)));
  panel.text("Dummy/player/WinRate/id", playerinfo::GetPlayerWinRate() + "%");
  panel.text("Dummy/enemy/UserInfo/id", partner.nickname);
  panel.text("Dummy/enemy/GetTrophy/id", partner.trophy);
  for (const auto& [name, side] : {std::pair{"player", &me}, {"enemy", &partner}}) {
    const Node part = panel.find("Dummy").find(name);
    part.sprite("UserInfo/IconClass", Util::medalOf(side->grade));
    showDeck(part.find("Dice"), *side);
  }
  showTribes(panel.find("Dummy/player/Dice"), me);
  panel.text("TotalScore/HighWave", isTutorial ? TextManager::GetString("UI_Tutorial_Coop_Result")
                                               : formatText(TextManager::GetString("PB_PUNITIVERESULT_STAGE"), stages));

  panel.show("GetKey/BgKey/premium", account(ST_characterdata_int::premiumPlus) > 0);
  for (const char* extra : {"GetKey/BgKey/Label (1)", "DamageMeter"}) panel.show(extra, !isTutorial);
  panel.show("FriendRequest", !isTutorial && !GameManager::friendDict->contains(partner.userid));
  const bool isFortOpen = Util::getdataparse(cell(systemDataTemplateID_::worldmapContentsLv, 2), 1, '#') != "0";
  panel.show("BtnDeckSave", isFortOpen && !me.dice().empty());
  result->showKeys(BattleFrame::keysFor(stages), 0);  // until the server's answer comes
  GameManager::waveFinishCardCount = result->keys_;

  using namespace ProcessButton;
  const auto bind = [&](const char* button, std::function<void()> call) { onClick(panel.find(button), std::move(call)); };
  bind("GetKey/BtnRule", explainReward);
  bind("DamageMeter/BgMeter", CreateDamageMeterPopup);
  bind("BtnDeckSave", [side = GetPlayerbyBattle(true)] { saveDeck(side); });
  bind("PlusMinus/BtnPlus/Btn", [result] { result->BtnPlus(); });
  bind("PlusMinus/BtnMinus/Btn2", [result] { result->BtnMinus(); });
  bind("FriendRequest",
       [id = partner.userid] { sendtotalpacket(Totalpacket_type::processSociety, wire::SocietyRequest::ask, id); });
  bind("Button", [result] { (*result->onLeave)(); });
  panel.show("Button");
  CreateEnemyPopup(panel, GetPlayerbyBattle(false), me.hp > 0, true);
  fight::sendResult(makeReport(partner, stages, room));
  return result;
}

fight::Result CoopResult::makeReport(const player& partner, int stages, std::string_view room) {
  return {Totalpacket_type::BattleRewardCard, stages, std::string(room) + "#" + partner.userid, summaryOf(partner)};
}

void CoopResult::awake() { instance = this; }

void CoopResult::onDestroy() {
  if (instance.get() == this) instance = {};
}

void CoopResult::claim() {
  if (isPaid_) claimKeys(std::to_string(stages_), checkCount, fight::battleId());
  else (*unclaimed)[fight::battleId()] = checkCount;
}

void CoopResult::onPaid(int keys, int bonus) {
  isPaid_ = true;
  showKeys(keys, bonus);
}

void CoopResult::showKeys(int keys, int bonus) {
  keys_ = keys + bonus;
  node().text("GetKey/BgKey/Label", std::to_string(keys));
  node().text("GetKey/BgKey/Label (1)", "+" + std::to_string(bonus));
  UpdateGetKey();
}

// Limited by the VIP level and by the player's tickets, of which the battle itself costs one.
int CoopResult::maxExtraUses() const {
  const int level = account(ST_characterdata_int::vip), tickets = account(ST_characterdata_int::coop_enter) - !isPaid_;
  return level < 1 || keys_ < 1 ? 0 : std::clamp(tickets, 0, number(vip_::BenefitValue8, level));
}

void CoopResult::BtnPlus() {
  if (checkCount >= maxExtraUses()) return;
  ++checkCount;
  UpdateGetKey();
}

void CoopResult::BtnMinus() {
  if (checkCount < 1) return;
  --checkCount;
  UpdateGetKey();
}

void CoopResult::UpdateGetKey() {
  checkCount = std::min(checkCount, maxExtraUses());  // the server may have paid less than expected
  node().show("PlusMinus", !isTutorial_ && account(ST_characterdata_int::vip) > 0);
  node().show("VIPCover", !isTutorial_ && account(ST_characterdata_int::vip) < 1 && hasVipLevels());
  node().text("PlusMinus/Label", formatText(TextManager::GetString("PB_TEXT_VIPBENEFIT_COOP"), checkCount, maxExtraUses()));
  node().text("GetKey/TotalGetKey/TotalKeyNumber",
              toText(wire::keysForUses(keys_, checkCount, account(ST_characterdata_int::premiumPlus))));
  updateEventMarks();
}

// Each ticket also pays event marks, and more of them with a buff. The strongest buffs are used first.
void CoopResult::updateEventMarks() {
  using enum wire::goodsType;
  using GameManager::coopMarkEventBaseReward, GameManager::coopMarkEventTotalReward;
  for (const Node line : node().find("ScrollTotal/Grid").children()) {
    const Node part = line.find(line.shown("type1") ? "type1" : "type2");
    if (part.spriteOf("Sprite") != cell(GoodsInfoTemplate_::icon, int(CoopMark))) continue;
    int total = coopMarkEventTotalReward + coopMarkEventBaseReward * checkCount, uses = checkCount, left = 0;
    for (const auto buff : {CoopMarkBuff_L, CoopMarkBuff_M, CoopMarkBuff_S}) {
      const int owned = int(playerinfo::GetUserGoodsInfo(int(buff))), used = std::clamp(owned, 0, uses);
      total += used * int(wire::addedByBuff(tables(), buff, coopMarkEventBaseReward));
      left += owned - used;
      uses -= used;
    }
    part.text("Label", formatText("+{0}", total));
    if (part.name() == "type1") part.text("number", std::to_string(left));
  }
}
