// Simulates a phone's network between a game and its servers: slow, with losses, and sometimes gone.
#pragma once

struct NetworkConditions {
  int delay = 0;        // ms each way
  int jitter = 0;       // random extra delay, up to this many ms
  int loss = 0;         // percent of the data that must be sent again
  bool stalls = false;  // sometimes nothing gets through for a while
};

class PhoneNetwork {
 public:
  // Forwards connections to the servers of a URL. `speed` is that of the game's clock.
  PhoneNetwork(const std::string& url, NetworkConditions conditions, int speed);
  ~PhoneNetwork();

  std::string url() const;  // for the game, in place of the servers' own

  void cut(int ms);      // closes all connections, and accepts none during this time
  void silence(int ms);  // keeps connections open, but nothing gets through during this time
  void move();           // to another network: open connections are dead, but neither side notices

 private:
  struct Impl;
  std::unique_ptr<Impl> impl;
};
