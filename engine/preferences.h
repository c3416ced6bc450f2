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
void rename(std::string_view from, std::string_view to);  // if there is such a value

// False: the device is full, and what has changed is saved as soon as there is room.
bool saveQuickly();  // outlasts the game, however it ends, and never keeps it waiting; done every second
bool save();         // outlasts a power failure, too: that takes a slow device a tenth of a second
void forget();       // drops what isn't saved and reads them again: a test starts afresh

}  // namespace preferences
