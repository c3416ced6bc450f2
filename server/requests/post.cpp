// The post box, with letters that are claimed once.
#include "server/post.h"

#include "engine/format.h"
#include "server/goods.h"
#include "server/guilds.h"
#include "server/mentors.h"

namespace server {
namespace {

using wire::RedDot;

std::string lettersNote(const std::string& player) { return "letters to " + player; }  // a note, with a letter in each line

Row letters(Request& request) { return items(request.world.accounts.note(lettersNote(request.account.id)), '\n'); }

void showLetters(Request& request) { request.showDot(RedDot::post, letters(request).size()); }

bool canFly(goodsType type) {  // true if the lobby shows these goods flying to their counter
  using enum goodsType;
  constexpr std::array all{gold, dia, card, composeStone, FireEssence, windEssence};
  return std::ranges::find(all, type) != all.end();
}

wire::Goods presentIn(const std::string& letter) {
  return {goodsType(parseInt(item(letter, 2))), parseLong(item(letter, 3))};
}

void removeLetter(Request& request, const std::string& letter) {
  Row all = letters(request);
  std::erase(all, letter);
  request.world.accounts.setNote(lettersNote(request.account.id), join(all, '\n'));
  request.show(BT_::characterdata_delpostbox, "3", item(letter, 0));
}

// Removes the letter with the same title and goods, and returns its amount for the new letter. Otherwise, players who never
// claim would get ninety letters a month.
int64_t removeLetter(Request& request, goodsType type, const std::string& title) {
  for (const std::string& letter : letters(request))
    if (const wire::Goods present = presentIn(letter); present.type == type && item(letter, 4) == title) {
      removeLetter(request, letter);
      return present.count;
    }
  return 0;
}

void PT_getpostboxlist(Request& request) {
  request.show(BT_::updatepostbox, "0");
  for (const std::string& letter : letters(request)) request.show(BT_::updatepostbox, "1", letter);
  request.show(BT_::updatepostbox, "2");
}

void PT_getpostbox(Request& request) {
  const Row all = letters(request);
  const auto letter = std::ranges::find(all, request.text(0), [](const std::string& one) { return item(one, 0); });
  // A new letter contains this one's gold as well, and the game now shows it.
  if (letter == all.end() && request.isNewDay) return;
  if (letter == all.end()) refuse("SVR_TEXT_ALREADYREWARD");
  const wire::Goods present = presentIn(*letter);
  if (canFly(present.type)) {
    give(request, present);
    request.react(ReactionType::rewardGainEffect, item(*letter, 2) + "#" + item(*letter, 3));
  } else {
    giveAndShow(request, present);
  }
  removeLetter(request, *letter);
}

void countNews(Request& request) {
  showLetters(request);
  request.show(BT_::NoticeDot, "", request.world.announcements.versions);
  request.showDot(RedDot::friendRequest, size_t(friendRequests(request.account)));
  request.showDot(RedDot::friendInvitation, size_t(mentorRewards(request)));
  showMembership(request);
}

// Coupon codes. Each works once for every player.
struct Coupon {
  std::string_view code;
  int64_t dia;
};
constexpr Coupon coupons[] = {{"GLIMMER1", 200}};

void registcoupon(Request& request) {
  std::string code(request.text(0));
  for (char& letter : code)
    if (letter >= 'a' && letter <= 'z') letter -= 'a' - 'A';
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

}  // namespace

void sendLetter(World& world, const std::string& player, const Letter& letter) {
  constexpr const char* sent = "letters sent";
  const int64_t number = readLong(world.accounts.note(sent)).value_or(0) + 1;
  world.accounts.setNote(sent, std::to_string(number));
  const wire::Goods& goods = letter.goods;
  std::string box = world.accounts.note(lettersNote(player));
  addItem(box, '\n',
          formatText("{0}#-#{1}#{2}#{3}#{4}#-#-#1#{5}", number, goods.type, goods.isPlain() ? goods.count : goods.which,
                     letter.title, letter.text, join(letter.textValues, '*')));
  world.accounts.setNote(lettersNote(player), box);
}

void sendLetter(Request& request, const Letter& letter) {
  sendLetter(request.world, request.account.id, letter);
  showLetters(request);
  request.show(BT_::updatepostbox, "1", letters(request).back());  // the player may have the post box open
  request.show(BT_::updatepostbox, "2");
}

void sendUnclaimed(Request& request, const std::vector<wire::Goods>& goods, const std::string& title,
                   const std::string& text) {
  for (wire::Goods& all : addedUp(goods)) {  // one letter for all gold, but a letter of its own for each die or box
    if (all.isPlain()) all.count += removeLetter(request, all.type, title);
    for (int64_t i = all.isPlain() ? 1 : all.count; i > 0; --i) sendLetter(request, {all, title, text});
  }
}

}  // namespace server
