// Questions that the player answers with yes or no, mostly before a request is sent.
#pragma once
#include "windows.h"

namespace ProcessButton {

// clang-format off
enum class eAskType {
  none, createGuild, joinGuild, outGuild, GiveGuildMaster, GiveGuildSubMaster, KickGuildMember, AgreeGuildWaiter,
  buyGuildStore, ResetQuest, RandomTotalWarEnterDia, giveUp, buyPremiumEmoticon, changeGuildName, buyGuildEmblem,
  FAQFinish, TotalWarJoin, TotalJoin, CloseSale, resestWinRate, castleUpgrade, changeDiceBuff, punitiveWar,
  punitiveWarDeckChange, userReviewEvent, exitGame, reconnectFail, DelFriend, GachaAsk,
};
// clang-format on

inline Window askpopupobj{Until::screen};  // the open one: while it is, no other opens

// `param` holds the values of the question, with a comma between them. `time` is real time.
void askpopup(eAskType asktype, std::string_view param, bool bSound = false, float time = 0);
void searchaskYesNo(bool bYes, eAskType asktype, std::string_view param, bool bSound = false);  // the answer

// What a feature does when its question is answered, beside the request that is sent.
using Answered = std::function<void(bool bYes, const std::string& param)>;
bool onAnswer(eAskType asktype, Answered call);

}  // namespace ProcessButton
