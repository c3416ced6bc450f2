// The game's texts by key, in the player's language.
#pragma once

namespace TextManager {

std::string GetString(std::string_view key);   // a missing one is empty and logged once
std::string FindString(std::string_view key);  // where it may rightly be missing

// Languages are named "korean", "english" and "japanese". An unknown one chooses none.
inline constexpr std::array<std::string_view, 3> languages{"korean", "english", "japanese"};
inline constexpr std::array<std::string_view, 3> languageTexts{"한국어", "English",
                                                               "日本語"};  // as their speakers write them
bool SelectLanguage(std::string_view language, bool remembers = true);
void EnsureLanguage();  // English until one is chosen: the player must read why the game doesn't go on
int languageIndex();    // -1: none is chosen yet
void InitLangauge();    // chooses the remembered one, or that of the player's country, once that is known
inline constexpr const char* countryKey = "deviceSelectedCountry";  // the preference that names it

// The first of two equal keys wins: the built-in texts over those of the game data.
void SetTitleStringTable();
void ResetStringTable();
void addTexts(std::string_view lines);  // key, Korean, English and Japanese between tabs

// Escapes for what the servers' texts reserve.
std::string DataReplace(std::string_view data);
std::string ReplaceToData(std::string_view data);

}  // namespace TextManager
