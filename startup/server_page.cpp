#include "server_page.h"

#include "core/text_manager.h"
#include "engine/clock.h"
#include "engine/grid.h"
#include "engine/state.h"
#include "net/answers.h"
#include "net/network_manager.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"

using ProcessButton::onClick, TextManager::GetString;

namespace TitleManager {
namespace {

using GameManager::Record, GameManager::Reply, wire::PACKETTYPE;

constexpr int64_t timeout = 3000;

struct State {
  Node page;
  std::vector<std::string> servers;  // their names; the last one is recommended
  std::string existServerUserList;   // for each server "0*", or another number if the player has an account there
  std::string fileHosts;             // joined by *
  bool isLoading = false;
  std::optional<int64_t> autoEnterTime;  // when the game continues by itself; none while the list is open
};
PerRun<State> s;

void updateserverlist(const Record& record) { s->servers.emplace_back(GameManager::parts(record.data, '#', 2)[1]); }
void PT_GET_SERVERLIST(const Reply& reply) {
  s->existServerUserList = reply.text(2);
  s->fileHosts = reply.text(3);
  s->isLoading = false;
}
const GameManager::Records records{{wire::BT_::updateserverlist, updateserverlist}};
const GameManager::Replies replies{{PACKETTYPE::PT_GET_SERVERLIST, PT_GET_SERVERLIST}};

void showServer(const std::string& name) {
  s->page.text("CurrentServer/ServerName", GetString("TITLE_CUR_SERVERNAME") + " " + name);
  s->page.show("CurrentServer");
  s->page.show("AnotherServer", false);
  s->autoEnterTime = Clock::steady() + timeout;
}

void ShowServerWarning() {
  static Node popup;
  destroy(popup);
  popup = CommonFunction::ShowMessagePopup_TextKey("TITLE_NOTICE_TITLE", "TITLE_NOTICE_DESC", [] { destroy(popup); });
}

void pick(size_t server) {
  showServer(s->servers[server]);
  if (server + 1 < s->servers.size()) ShowServerWarning();
}

void showList() {
  s->autoEnterTime.reset();
  s->page.show("CurrentServer", false);
  s->page.show("AnotherServer");
}

void fillList() {
  const Node grid = s->page.find("AnotherServer/ScrollView/Grid");
  const auto flags = split(std::string_view(s->existServerUserList), '*');
  for (size_t i = 0; i < s->servers.size(); ++i) {
    const Node item = ProcessButton::GetPrefabsBase("Defalut/Prefabs/Server_Item", grid);
    const bool hasAccount = i + 1 < flags.size() && flags[i] != "0";
    item.text("ServerName", s->servers[i]);
    item.show("Mycharacterobj", hasAccount);
    item.show("Recommend", !hasAccount && i + 1 == s->servers.size());
    onClick(item, [i] { pick(i); });
  }
  grid.get<Grid>()->reposition();
}

// Moves the sparks out of the page, because they last longer than it does.
void showSparks() {
  const Node sparks = s->page.find("CurrentServer/ButtonEnterServer/Label/FX");
  sparks.moveTo(s->page.parent(), Node::Keep::pose);
  sparks.show();
  destroy(sparks, 1);
}

}  // namespace

Routine loadServers() {
  *s = {.isLoading = true};
  NetworkManager::SendPacketLoginServer(PACKETTYPE::PT_GET_SERVERLIST, "0");
  co_await Until{[] { return !s->isLoading; }};
}

std::vector<std::string> fileHosts() {
  const auto hosts = record::list(s->fileHosts, '*');
  return {hosts.begin(), hosts.end()};
}

Routine chooseServer() {
  serverChoice = ServerChoice::none;
  const Node page = s->page = ProcessButton::GetPrefabs("Defalut/Prefabs/SelectServer");
  const OnScopeExit closes([page] { destroy(page); });
  fillList();
  onClick(page.find("CurrentServer/ButtonChangeServer"), showList);
  onClick(page.find("CurrentServer/ButtonEnterServer"), [] { serverChoice = ServerChoice::enter; });
  onClick(page.find("CurrentServer/ButtonLogOut"), [] { serverChoice = ServerChoice::logOut; });
  s->autoEnterTime = Clock::steady() + timeout;
  if (!s->servers.empty()) showServer(s->servers[0]);
  while (serverChoice == ServerChoice::none) {
    if (Clock::steady() >= s->autoEnterTime.value_or(INT64_MAX)) serverChoice = ServerChoice::enter;
    else co_await NextTick();
  }
  if (serverChoice == ServerChoice::enter) showSparks();
}

}  // namespace TitleManager
