// What the player chose on this device: small values by name, kept in the data folder.
#pragma once

namespace preferences {

// The value stored under that name, or what stands for none. A number is no text and a text no number.
int getInt(std::string_view name, int none = 0);
float getFloat(std::string_view name, float none = 0);
std::string getText(std::string_view name, std::string_view none = {});

void set(std::string_view name, int value);
void set(std::string_view name, float value);
void set(std::string_view name, std::string_view value);
void set(std::string_view name, const char* value);
void remove(std::string_view name);

void save();    // writes them when they have changed; the game does so every second
void forget();  // drops what isn't saved and reads them again: a test starts afresh

}  // namespace preferences
