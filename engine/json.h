// Single values out of JSON texts.
#pragma once

std::vector<std::string> jsonObjects(std::string_view json, std::string_view key);  // of an array, each as JSON
std::optional<std::string> jsonText(std::string_view json, std::string_view key);   // none: no such text in it
