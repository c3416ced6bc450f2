// Questions that the player answers with yes or no, mostly before the game sends a request. Each feature defines its own:
//
//   const Questions questions{
//       {eAskType::castleUpgrade, {"GM_BELL", asks("PB_TEXT_CASTLEEVOLUTION"), sends(Totalpacket_type::UpgradeCastle)}}};
//   askpopup(eAskType::castleUpgrade, "1");
#pragma once
#include "windows.h"

namespace wire {
enum class Totalpacket_type;
}

namespace ProcessButton {

// clang-format off
enum class eAskType {
  none, createGuild, joinGuild, outGuild, GiveGuildMaster, GiveGuildSubMaster, KickGuildMember, AgreeGuildWaiter,
  buyGuildStore, ResetQuest, RandomTotalWarEnterDia, giveUp, buyPremiumEmoticon, changeGuildName, buyGuildEmblem,
  FAQFinish, TotalWarJoin, TotalJoin, CloseSale, resestWinRate, castleUpgrade, changeDiceBuff, punitiveWar,
  punitiveWarDeckChange, userReviewEvent, exitGame, reconnectFail, DelFriend, GachaAsk,
};
// clang-format on

struct Question {
  using Parts = std::vector<std::string>;  // the values in `param`, see askpopup()
  std::string_view titleKey;
  std::function<std::string(const Parts& parts)> text;
  std::function<void(const Parts& parts)> yes, no;
};
enum class AskBox { plain, dice };
struct Questions {
  Questions(std::initializer_list<std::pair<eAskType, Question>> questions, AskBox box = AskBox::plain);
};

// Helpers for common questions. asks() returns the text of a key, with one of the parts as {0}. sends() sends a request with
// one of the parts.
std::function<std::string(const Question::Parts& parts)> asks(std::string_view key, size_t part = 0);
std::function<void(const Question::Parts& parts)> sends(wire::Totalpacket_type type, size_t part = 0);

inline Window askpopupobj{Lasts::screen};  // the open question; no other question opens before it closes

// `param` holds the values of the question, separated by commas. `time` is a delay in seconds of real time.
void askpopup(eAskType asktype, std::string_view param, bool bSound = false, float time = 0);
void searchaskYesNo(bool bYes, eAskType asktype, std::string_view param, bool bSound = false);  // handles the answer

}  // namespace ProcessButton
