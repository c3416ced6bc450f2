// Two players on the battle, chat and match servers. There is no network: each message is handled at once.
#pragma once
#include <gtest/gtest.h>

#include "server/message.h"

class Rooms : public testing::Test {
 protected:
  class Player {
   public:
    Player(server::World& world, std::string id);
    ~Player();
    void connect(server::Channel channel);
    void disconnect(server::Channel channel);
    bool connected(server::Channel channel) const;
    std::string send(const std::string& command, server::Channel channel = server::Channel::battle);  // returns the answer
    // Returns everything received since the last call.
    std::string receive();
    std::string post(int type, const std::string& data);  // sends a request to the game server

    const std::string id;

   private:
    struct Receiver;
    server::World& world;
    std::map<server::Channel, std::unique_ptr<Receiver>> receivers;
    std::string received;
  };

  struct Line {
    char who;                // 'A' or 'B' sends something; any other character waits
    std::string text, a, b;  // the text or the seconds to wait, then what A and B receive; "=" if B receives the same as A
  };
  void play(const std::vector<Line>& script);

  Rooms();
  ~Rooms() override;
  void wait(double seconds);
  void begin(int mode);          // two players search, meet and load; the first wave starts at second 3.15
  void clearStages(int stages);  // of a co-op battle that has begun

  std::filesystem::path folder;
  int64_t time = 1'000'000;
  std::unique_ptr<server::World> world;
  std::unique_ptr<Player> a, b;
};

extern const std::string setUp;  // a game's description of its player, with 35 fields
