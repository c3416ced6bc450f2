// Who may join a guild, as its master sets it: one of three ways, and how many trophies it takes.
#pragma once
#include "engine/component.h"

class GuildTerms : public Component {
 public:
  int firstPause = 30;  // of a held arrow, in hundredths of a second

  void set(std::string_view type, int trophies);
  std::string values() const { return type_ + "#" + std::to_string(trophies_); }  // as requests hold them
  void awake() override;

 private:
  void choose(std::string_view type);
  void typed();
  void press(int way, bool down);
  Routine repeatSteps(int way, int pause);
  void step(int by);
  void show(int trophies);

  std::string type_ = "0";  // "1" on request, "2" by invitation
  int trophies_ = 0;
  bool held_ = false, stepped_ = false;
};
