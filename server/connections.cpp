#include "connections.h"

#include "engine/format.h"
#include "wire/envelope.h"

namespace server {

Batch& Batch::add(BT_battle type, std::string_view user, std::string_view data,
                  std::initializer_list<std::string_view> more) {
  std::string message = std::to_string(int(type));
  const auto append = [&](std::string_view field) {
    if (field.find_first_of(",$*") != field.npos) throw std::runtime_error("no message can hold " + std::string(field));
    message.append(",").append(field);
  };
  append(user);
  append(data);
  for (std::string_view field : more) append(field);
  messages += message + "$";
  return *this;
}

Batch& Batch::explain(std::string_view textKey) {
  return add(BT_battle::messageBox_textKey, "", formatText("0|main||GM_BELL|{0}|", textKey));
}

std::string Batch::frame() const { return wire::answerFrame(toText(time, "0.###") + "*" + messages); }

void Connections::open(Channel channel, const std::string& player, Outlet& outlet) {
  Outlet* const before = std::exchange(outlets[{channel, player}], &outlet);
  if (before && before != &outlet) before->hangUp();
}

bool Connections::close(Channel channel, const std::string& player, const Outlet& outlet) {
  const auto found = outlets.find({channel, player});
  if (found == outlets.end() || found->second != &outlet) return false;
  outlets.erase(found);
  return true;
}

void Connections::hangUp(Channel channel, const std::string& player) const {
  const auto found = outlets.find({channel, player});
  if (found != outlets.end()) found->second->hangUp();
}

bool Connections::admits(Channel channel, const std::string& player, size_t bytes, int64_t now) {
  const bool fights = channel == Channel::battle;  // a board full of mines sends fifty messages a second
  const double most = fights ? 30 : 60, messagesPerSecond = fights ? 100 : 10, bytesPerSecond = fights ? 6000 : 2000;
  Allowance& left = allowances.try_emplace({channel, player}, most, now).first->second;
  const double since = double(now - std::exchange(left.counted, now)) / 1000;
  const double cost = std::max(1 / messagesPerSecond, double(bytes) / bytesPerSecond);
  left.seconds = std::max(std::min(left.seconds + since, most) - cost, -most);
  return left.seconds >= 0;
}

bool Connections::tell(Channel channel, const std::string& player, const Batch& text) const {
  const auto found = outlets.find({channel, player});
  if (found == outlets.end()) return false;
  found->second->send(text.frame());
  return true;
}

void Connections::tell(Channel channel, const std::set<std::string>& players, const Batch& text) {
  tellNext(std::make_shared<Round>(channel, std::vector(players.begin(), players.end()), text.frame()));
}

void Connections::tellNext(const std::shared_ptr<Round>& round) {
  constexpr int atOnce = 50;
  for (int i = 0; i < atOnce && !round->players.empty(); ++i) {
    const auto found = outlets.find({round->channel, round->players.back()});
    if (found != outlets.end()) found->second->send(round->frame);
    round->players.pop_back();
  }
  if (!round->players.empty()) later([this, round] { tellNext(round); });
}

}  // namespace server
