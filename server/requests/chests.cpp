// Card boxes, which cost keys from co-op, and the reward box that fills with each of them.
#include "engine/date.h"
#include "server/goods.h"

namespace server {
namespace {

constexpr int boxLesson = 8;

void OpenCardBox(Request& request) {
  Account& account = request.account;
  const Content& content = request.world.content;
  const int box = request.number(0, 1, 1000), boxes = request.number(1, 1, 100);
  if (box != content.number(UserClassDataTemplate_::cardBox, int(account[Number::grade])))
    throw std::runtime_error("the card box is for another class");
  pay(request, goodsType::card, content.number(Tunable::cardBox, 2) * boxes);
  account[Number::cardboxpoint] = std::min(account[Number::cardboxpoint] + boxes, content.number(Tunable::MulticardBox, 2));
  if (account[Number::tutorialindex] == boxLesson) ++account[Number::tutorialindex];
  giveAndShow(request, {goodsType::box, box, boxes});
}

void OpenCardBoxSpecial(Request& request) {
  Account& account = request.account;
  const Content& content = request.world.content;
  const std::string& closedUntil = account[Text::openweekcardboxCool];
  const bool full = account[Number::cardboxpoint] >= content.number(Tunable::MulticardBox, 2);
  if (!full || (!closedUntil.empty() && parseDate(closedUntil) > request.now)) refuse("SVR_TEXT_NOTYETREWARD");
  account[Number::cardboxpoint] = 0;
  account[Text::openweekcardboxCool] = formatDate(request.now + 7 * dayMs);
  giveAndShow(request, content.goodsIn(Tunable::MulticardBox, 3));
}

const Answers answers{{Totalpacket_type::OpenCardBox, OpenCardBox},
                      {Totalpacket_type::OpenCardBoxSpecial, OpenCardBoxSpecial}};

}  // namespace
}  // namespace server
