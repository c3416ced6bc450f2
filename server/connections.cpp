/*
 * Writes messages as text frames and passes them to the outlet that is registered for a channel
 * and player. Batch collects the messages, and frame() puts their common time in front.
 * Connections stores plain pointers and doesn't own the outlets, so each must be removed with
 * close() before it is destroyed.
 */
#include "connections.h"

#include "engine/format.h"
#include "wire/envelope.h"

namespace server {

Batch& Batch::add(BT_battle type, std::string_view user, std::string_view data,
                  std::initializer_list<std::string_view> more) {
  // Built apart from the batch, so that a field that throws leaves the batch as it was. Type 5
  // with user "a" and no data becomes "5,a,$".
  std::string message = std::to_string(int(type));
  const auto append = [&](std::string_view field) {
    if (field.find_first_of(",$*") != field.npos)
      throw std::runtime_error("a separator in a message: " + std::string(field));
    message.append(",").append(field);
  };
  append(user);
  append(data);
  for (std::string_view field : more) append(field);
  messages += message + "$";
  return *this;
}

Batch& Batch::addMessageBox(std::string_view textKey) {
  return add(BT_battle::messageBox_textKey, "", formatText("0|main||GM_BELL|{0}|", textKey));
}

std::string Batch::frame() const { return wire::answerFrame(toText(time, "0.###") + "*" + messages); }

void Connections::open(Channel channel, const std::string& player, Outlet& outlet) {
  // The new outlet is registered first. If the old one calls close() while it disconnects, close()
  // finds a different outlet and leaves the entry alone.
  Outlet* const before = std::exchange(outlets[{channel, player}], &outlet);
  if (before && before != &outlet) before->disconnect();
}

bool Connections::close(Channel channel, const std::string& player, const Outlet& outlet) {
  const auto found = outlets.find({channel, player});
  if (found == outlets.end() || found->second != &outlet) return false;
  outlets.erase(found);
  return true;
}

void Connections::disconnect(Channel channel, const std::string& player) const {
  const auto found = outlets.find({channel, player});
  if (found != outlets.end()) found->second->disconnect();
}

bool Connections::allows(Channel channel, const std::string& player, size_t bytes, int64_t now) {
  const bool fights = channel == Channel::battle;  // a board full of mines sends fifty messages a second
  const double maxSeconds = fights ? 30 : 60, messagesPerSecond = fights ? 100 : 10, bytesPerSecond = fights ? 6000 : 2000;
  Allowance& left = allowances.try_emplace({channel, player}, maxSeconds, now).first->second;
  const double since = double(now - std::exchange(left.lastCounted, now)) / 1000;
  // A message costs time by number or by size, whichever is more. In chat, 100 bytes cost 0.1 s
  // and 1000 bytes cost 0.5 s.
  const double cost = std::max(1 / messagesPerSecond, double(bytes) / bytesPerSecond);
  // Refused messages cost time too, but the debt ends at -maxSeconds, so a silence of about that
  // length clears it.
  left.seconds = std::max(std::min(left.seconds + since, maxSeconds) - cost, -maxSeconds);
  return left.seconds >= 0;
}

bool Connections::send(Channel channel, const std::string& player, const Batch& batch) const {
  const auto found = outlets.find({channel, player});
  if (found == outlets.end()) return false;
  found->second->send(batch.frame());
  return true;
}

void Connections::send(Channel channel, const std::set<std::string>& players, const Batch& batch) {
  sendNext(std::make_shared<Broadcast>(channel, std::vector(players.begin(), players.end()), batch.frame()));
}

void Connections::sendNext(const std::shared_ptr<Broadcast>& broadcast) {
  constexpr int atOnce = 50;
  for (int i = 0; i < atOnce && !broadcast->players.empty(); ++i) {
    // Looked up anew for each player, because players may leave or reconnect between portions. 120
    // players take three portions: 50, 50 and 20.
    const auto found = outlets.find({broadcast->channel, broadcast->players.back()});
    if (found != outlets.end()) found->second->send(broadcast->frame);
    broadcast->players.pop_back();
  }
  if (!broadcast->players.empty()) defer([this, broadcast] { sendNext(broadcast); });
}

}  // namespace server
