// The text of the account. The game loads it at the sign-in, and again when the server asks for that. Some of its parts
// belong to features, which receive them once the account itself is loaded:
//
//   const AccountParts parts{{AccountPart::eventQuest, [](std::string_view text) { eventPeriods = std::string(text); }}};
#pragma once
#include "engine/registry.h"

namespace GameManager {

// clang-format off
enum class AccountPart {
  numbers = 1, texts, dice, bigRunes, runes, authKey, battle, waveCards, bossEvent, eventQuest, chatServer, guardians, skins,
  chatLines, patchVersion, matchServer, battleServer,  // the last two may be missing
};
// clang-format on

struct PartHandler {
  AccountPart part;
  void (*take)(std::string_view text);
};
using AccountParts = Entries<PartHandler>;

}  // namespace GameManager
