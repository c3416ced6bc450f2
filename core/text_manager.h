// The game's texts by key, in the player's language.
#pragma once

namespace TextManager {

std::string GetString(std::string_view key);   // a missing text is empty, and logged once
std::string findString(std::string_view key);  // for texts that may be missing: logs nothing

// Languages are named "korean", "english" and "japanese". An unknown name selects none.
inline constexpr std::array<std::string_view, 3> languages{"korean", "english", "japanese"};
inline constexpr std::array<std::string_view, 3> languageTexts{"한국어", "English", "日本語"};  // the names that players see
bool SelectLanguage(std::string_view language, bool remembers = true);
void ensureLanguage();  // selects English if there is no language yet, so that players can read why the game can't start
int languageIndex();    // -1 if no language is selected
void InitLangauge();    // selects the stored language, or else Korean in Korea and English in other countries
inline constexpr const char* countryKey = "deviceSelectedCountry";  // the preference with the player's country

// If two texts have the same key, the first one counts. So built-in texts take precedence over the game data.
void SetTitleStringTable();
void ResetStringTable();
void addTexts(std::string_view lines);  // each line has key, Korean, English and Japanese, separated by tabs

// These unescape and escape the characters that separate fields in messages.
std::string DataReplace(std::string_view data);
std::string ReplaceToData(std::string_view data);

}  // namespace TextManager
