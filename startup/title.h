// The start of the game: consent, sign-in, choice of server, patch and account, until the lobby opens.
#pragma once

namespace TitleManager {

struct StartOptions {
  std::string server;       // its address
  bool isOnDevice = false;  // the server runs inside the game
  // These two only count until the lobby has opened once:
  bool skipQuestions = false;      // doesn't ask for consent, account or server; new players become guests
  void (*openBattle)() = nullptr;  // opens a battle when the lobby is ready
};

void open(StartOptions options);  // opens the title now, and again whenever the player returns to it

}  // namespace TitleManager
