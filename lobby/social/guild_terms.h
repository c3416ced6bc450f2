// The controls with which a guild's master sets who may join: one of three ways, and the trophies needed.
#pragma once
#include "engine/component.h"

class GuildTerms : public Component {
 public:
  int firstPause = 30;  // until a held arrow repeats, in hundredths of a second

  void set(std::string_view type, int trophies);
  std::string values() const { return type_ + "#" + std::to_string(trophies_); }  // in the format of requests
  void awake() override;

 private:
  void choose(std::string_view type);
  void typed();
  void press(int direction, bool down);
  Routine repeatSteps(int direction, int pause);
  void step(int amount);
  void show(int trophies);

  std::string type_ = "0";  // "0" open, "1" on request, "2" by invitation
  int trophies_ = 0;
  bool held_ = false, stepped_ = false;
};
