// Loads assets by name, from downloaded bundles or, in tools and tests, from plain files. Also registers the templates and
// atlases, which engine/templates.h and engine/atlas.h provide.
#pragma once
#include "engine/bundles.h"

namespace ResourceLoader {

// These return the bytes of an asset, or none if it is missing. Names are case-insensitive.
std::optional<std::string> Load_Text(std::string_view name);      // "ForbidenWord"
std::optional<std::string> Load_Sound(std::string_view name);     // "SE/Shot_Gun"
std::optional<std::string> Load_Texture(std::string_view name);   // "image/Banner"
std::optional<std::string> Load_RealTime(std::string_view name);  // pictures for the news, which change between patches

void openBuiltIn();  // opens the assets that come with the program: message boxes and texts for the start

using bundles::Listed;
// These two skip bundles that aren't on this device, and throw if one can't be used.
void PreLoad(const std::vector<Listed>& patchList);
void ReloadRealTime(const std::vector<Listed>& patchList);
void UnloadResourceAll();

void openFiles(const files::Path& content);  // opens the source folder, and the files that the build made from it

}  // namespace ResourceLoader
