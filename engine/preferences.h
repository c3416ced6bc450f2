// Small values by name, such as the player's settings on this device. They are stored in the data folder.
#pragma once

namespace preferences {

// Return the value with this name, or `fallback` if there is none of this type.
int getInt(std::string_view name, int fallback = 0);
float getFloat(std::string_view name, float fallback = 0);
std::string getText(std::string_view name, std::string_view fallback = {});

void set(std::string_view name, int value);
void set(std::string_view name, float value);
void set(std::string_view name, std::string_view value);
void set(std::string_view name, const char* value);
void remove(std::string_view name);
void rename(std::string_view from, std::string_view to);  // does nothing if there is no such value

// Return false if the device is full. The changes are saved as soon as there is room.
bool saveQuickly();  // runs every second and never blocks; the values survive a crash of the game
bool save();         // the values also survive a power failure; takes 0.1 s on a slow device
void reload();       // for tests: drops unsaved changes and reads the values again

}  // namespace preferences
