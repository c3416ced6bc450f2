// The post box, with letters that are claimed once, and the notices that everybody reads.
#include "engine/format.h"
#include "server/goods.h"

namespace server {
namespace {

struct Letter {
  const char* id;
  goodsType goods;
  int64_t value;
  const char *title, *text;   // keys
};
constexpr Letter letters[] = {{"1", goodsType::dia, 100, "POST_WELCOME_TITLE", "POST_WELCOME_DESC"}};

bool isClaimed(const Account& account, const Letter& letter) {
  const std::string claimed = account.note("letters");
  return std::ranges::count(split(claimed, '#'), letter.id);
}

void PT_getpostboxlist(Request& request) {
  request.show(BT_::updatepostbox, "0");
  for (const Letter& letter : letters)
    if (!isClaimed(request.account, letter))
      request.show(BT_::updatepostbox, "1",
                   std::string(letter.id) + "##" + std::to_string(int(letter.goods)) + "#" + std::to_string(letter.value) + "#" +
                       letter.title + "#" + letter.text + "###1#");
  request.show(BT_::updatepostbox, "2");
}

void PT_getpostbox(Request& request) {
  const auto letter = std::ranges::find(letters, request.text(0), &Letter::id);
  if (letter == std::end(letters)) throw std::runtime_error("there is no such letter");
  if (isClaimed(request.account, *letter)) refuse("SVR_TEXT_ALREADYREWARD");
  request.account.notes["letters"] += std::string(letter->id) + "#";
  give(request, letter->goods, letter->value);
  request.react(ReactionType::rewardGainEffect, std::to_string(int(letter->goods)) + "#" + std::to_string(letter->value));
  request.show(BT_::characterdata_delpostbox, "3", letter->id);
}

void noticemessage(Request& request) {
  request.reply(std::string("0#NOTICE1_TEXT1#NOTICE1_TEXT2##1##NOTICE1_TITLE####1#1##########0"), 0);
}

void CheckNoticeMessage(Request&) {}   // the game itself keeps what was read

void countNews(Request& request) {
  const auto waiting = std::ranges::count_if(letters, [&](const Letter& letter) { return !isClaimed(request.account, letter); });
  request.show(BT_::UpdateReddot, "13", waiting ? "1" : "0", std::to_string(waiting));
  request.show(BT_::NoticeDot, "", "1#1");
  const int asking = friendRequests(request.account);
  request.show(BT_::UpdateReddot, "22", asking ? "1" : "0", std::to_string(asking));
}

const Answers answers{{PACKETTYPE::PT_getpostboxlist, PT_getpostboxlist},
                      {PACKETTYPE::PT_getpostbox, PT_getpostbox},
                      {PACKETTYPE::PT_ReddotLobbyCheck, countNews},
                      {PACKETTYPE::PT_ReddotWorldCheck, countNews}};

const Answers notices{{Totalpacket_type::noticemessage, noticemessage},
                      {Totalpacket_type::CheckNoticeMessage, CheckNoticeMessage}};

}  // namespace
}  // namespace server
