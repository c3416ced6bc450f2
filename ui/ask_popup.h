// Questions that the player answers with yes or no, mostly before a request is sent. Each is described by the feature that
// asks it:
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
  using Parts = std::vector<std::string>;  // of the parameter
  std::string_view titleKey;
  std::function<std::string(const Parts& parts)> text;
  std::function<void(const Parts& parts)> yes, no;
};
enum class AskBox { plain, dice };
struct Questions {
  Questions(std::initializer_list<std::pair<eAskType, Question>> questions, AskBox box = AskBox::plain);
};

// What most of them say and do: the text of a key, with a part of the parameter in its place {0}; a request with one part.
std::function<std::string(const Question::Parts& parts)> asks(std::string_view key, size_t part = 0);
std::function<void(const Question::Parts& parts)> sends(wire::Totalpacket_type type, size_t part = 0);

inline Window askpopupobj{Lasts::screen};  // the open one: while it is, no other opens

// `param` holds the values of the question, with a comma between them. `time` is real time.
void askpopup(eAskType asktype, std::string_view param, bool bSound = false, float time = 0);
void searchaskYesNo(bool bYes, eAskType asktype, std::string_view param, bool bSound = false);  // the answer

}  // namespace ProcessButton
