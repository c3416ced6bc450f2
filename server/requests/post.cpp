// The post box, with letters that are claimed once, and the notices that everybody reads.
#include "engine/format.h"
#include "server/goods.h"

namespace server {
namespace {

struct Letter {
  const char* id;
  goodsType goods;
  int64_t value;
  const char *title, *text;  // keys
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
                   std::string(letter.id) + "##" + std::to_string(int(letter.goods)) + "#" + std::to_string(letter.value) +
                       "#" + letter.title + "#" + letter.text + "###1#");
  request.show(BT_::updatepostbox, "2");
}

void PT_getpostbox(Request& request) {
  const auto letter = std::ranges::find(letters, request.text(0), &Letter::id);
  if (letter == std::end(letters)) throw std::runtime_error("there is no such letter");
  if (isClaimed(request.account, *letter)) refuse("SVR_TEXT_ALREADYREWARD");
  request.account.notes["letters"] += std::string(letter->id) + "#";
  give(request, {letter->goods, letter->value});
  request.react(ReactionType::rewardGainEffect, std::to_string(int(letter->goods)) + "#" + std::to_string(letter->value));
  request.show(BT_::characterdata_delpostbox, "3", letter->id);
}

void noticemessage(Request& request) {
  request.reply(std::string("0#NOTICE1_TEXT1#NOTICE1_TEXT2##1##NOTICE1_TITLE####1#1##########0"), 0);
}

void CheckNoticeMessage(Request&) {}  // the game itself keeps what was read

void countNews(Request& request) {
  const auto waiting =
      std::ranges::count_if(letters, [&](const Letter& letter) { return !isClaimed(request.account, letter); });
  request.show(BT_::UpdateReddot, "13", waiting ? "1" : "0", std::to_string(waiting));
  request.show(BT_::NoticeDot, "", "1#1");
  const int asking = friendRequests(request.account);
  request.show(BT_::UpdateReddot, "22", asking ? "1" : "0", std::to_string(asking));
}

// Codes that the operators give away, each good once for every player.
struct Coupon {
  std::string_view code;
  int64_t dia;
};
constexpr Coupon coupons[] = {{"GLIMMER1", 200}};

void registcoupon(Request& request) {
  const std::string code(request.text(0));
  const auto coupon = std::ranges::find(coupons, code, &Coupon::code);
  if (coupon == std::end(coupons)) refuse("SVR_TEXT_COUPON_WRONG");
  std::string& used = request.account.notes["coupons"];
  if (std::ranges::count(split(used, '#'), code)) refuse("SVR_TEXT_ALREADYREWARD");
  used += code + "#";
  give(request, {goodsType::dia, coupon->dia});
  request.react(ReactionType::rewardGainEffect, formatText("{0}#{1}", goodsType::dia, coupon->dia));
  request.show(BT_::DestroyObject, "6", "0");
}

const Answers coupon{{Totalpacket_type::registcoupon, registcoupon}};
const Answers answers{{PACKETTYPE::PT_getpostboxlist, PT_getpostboxlist},
                      {PACKETTYPE::PT_getpostbox, PT_getpostbox},
                      {PACKETTYPE::PT_ReddotLobbyCheck, countNews},
                      {PACKETTYPE::PT_ReddotWorldCheck, countNews}};

const Answers notices{{Totalpacket_type::noticemessage, noticemessage},
                      {Totalpacket_type::CheckNoticeMessage, CheckNoticeMessage}};

}  // namespace
}  // namespace server
