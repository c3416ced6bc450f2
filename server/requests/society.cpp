// Friends and guilds, as long as there are none: empty lists.
#include "server/request.h"

namespace server {
namespace {

void processSociety(Request& request) {
  constexpr int load = 0, invitable = 5, requests = 7, signedIn = 9;
  switch (request.number(0, 0, 9)) {
    case load:
      request.show(BT_::updateSociety, "0");
      request.show(BT_::updateSociety, "3");
      break;
    case invitable:
      request.show(BT_::updateSociety, "5");
      break;
    case requests:
      request.show(BT_::updateSociety, "2");
      break;
    case signedIn:
      request.show(BT_::updateSociety, "10");
      break;
    default:
      refuse("SVR_TEXT_CANTBUY");
  }
}

void GetGuildInfo(Request& request) {
  request.show(BT_::guildinfos, "1");
  request.show(BT_::guildinfos, "3");
}

void GetRoyalPassSeasonData(Request& request) { request.reply(0); }  // no season notice

void getTCPIP(Request& request) {
  const int channel = request.number(0, 0, 2);
  request.show(BT_::SetTCPIP, std::to_string(channel), request.world.address);
}

const Answers answers{{Totalpacket_type::processSociety, processSociety},
                      {Totalpacket_type::GetGuildInfo, GetGuildInfo},
                      {Totalpacket_type::GetRoyalPassSeasonData, GetRoyalPassSeasonData},
                      {Totalpacket_type::getTCPIP, getTCPIP}};

}  // namespace
}  // namespace server
