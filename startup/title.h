// The way into the game: consent, sign-in, server, new content and the account, until the lobby opens.
#pragma once

namespace TitleManager {

struct Way {
  std::string server;       // its address
  bool isOnDevice = false;  // it runs inside the game
  // The first time only:
  bool isStraight = false;      // nothing is asked, and whoever hasn't signed in yet is a guest
  void (*further)() = nullptr;  // what begins behind the lobby
};

void open(Way way);  // now, and whenever a player comes back to the title

}  // namespace TitleManager
