// Reads single values from JSON texts.
#pragma once

std::optional<std::string> jsonText(std::string_view json, std::string_view key);  // none: no text with this key

using JsonTexts = std::map<std::string, std::string>;  // an object's texts and numbers by their names
std::optional<std::vector<JsonTexts>> jsonObjects(std::string_view json, std::string_view key);  // none: no such array
