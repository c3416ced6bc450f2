// The network between a game and its servers, as a phone has it: slow, full of losses, and at times gone.
#pragma once

struct Weather {
  int delay = 0;        // ms each way
  int jitter = 0;       // and up to so many more
  int loss = 0;         // percent of what is sent, which arrives when it is sent again
  bool stalls = false;  // now and then nothing gets through for a while
};

class PhoneNetwork {
 public:
  // Stands before the servers of a URL. The speed is that of the game's clock.
  PhoneNetwork(const std::string& url, Weather weather, int speed);
  ~PhoneNetwork();

  std::string url() const;  // where the game finds them

  void cut(int ms);      // connections end, and none begins
  void silence(int ms);  // they stand, but nothing gets through until then
  void move();           // to another network: those that stood are dead, and neither side hears of it

 private:
  struct Running;
  std::unique_ptr<Running> running;
};
