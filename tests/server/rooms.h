// Two players on the battle, chat and match servers, without a network: what they say is handled at once.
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
    std::string say(const std::string& command, server::Channel channel = server::Channel::battle);  // and what comes back
    std::string hear();                                                                              // what has come since
    std::string post(int type, const std::string& data);  // a request to the game server

    const std::string id;

   private:
    struct Ear;
    server::World& world;
    std::map<server::Channel, std::unique_ptr<Ear>> ears;
    std::string heard;
  };

  struct Line {
    char who;                // A or B; anybody else lets time pass, in seconds
    std::string says, a, b;  // and what both hear then; "=" the same as A
  };
  void play(const std::vector<Line>& script);

  Rooms();
  ~Rooms() override;
  void wait(double seconds);
  void begin(int mode);          // two players search, meet and load; the monsters come at second 3.15
  void clearStages(int stages);  // of a co-op battle that has begun

  std::filesystem::path folder;
  int64_t time = 1'000'000;
  std::unique_ptr<server::World> world;
  std::unique_ptr<Player> a, b;
};

extern const std::string setUp;  // as a game describes its player: 35 fields
