// The game's texts by key, in the player's language.
#pragma once

namespace TextManager {

std::string GetString(std::string_view key);   // a missing one is empty and logged once

// Languages are named "korean", "english" and "japanese". The chosen one is remembered; an unknown one chooses none.
bool SelectLanguage(std::string_view language);
int languageIndex();    // -1: none is chosen yet
void InitLangauge();    // chooses the remembered one, or that of the player's country
bool IsInit();          // texts can be shown

// The first of two equal keys wins: the built-in texts over those of the game data.
void SetTitleStringTable();
void ResetStringTable();

// Escapes for what the servers' texts reserve.
std::string DataReplace(std::string_view data);
std::string ReplaceToData(std::string_view data);

}  // namespace TextManager
