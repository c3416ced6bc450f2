// Assets by name, wherever the game's content lies: in downloaded bundles, or as plain files for tools and tests.
// Templates and atlases have places of their own (engine/templates.h, engine/atlas.h); they are filled here.
#pragma once
#include "engine/bundles.h"

namespace ResourceLoader {

// The bytes of an asset, or nothing. Letter case is ignored.
std::optional<std::string> Load_Text(std::string_view name);      // "ForbidenWord"
std::optional<std::string> Load_Sound(std::string_view name);     // "SE/Shot_Gun"
std::optional<std::string> Load_Texture(std::string_view name);   // "image/Banner"
std::optional<std::string> Load_RealTime(std::string_view name);  // pictures of news that change between patches

void openBuiltIn();  // what the program brings along: boxes and texts for its first moments

using bundles::Listed;                               // one that was never downloaded counts as empty
void PreLoad(const std::vector<Listed>& patchList);  // these two throw when one is damaged
void ReloadRealTime(const std::vector<Listed>& patchList);
void UnloadResourceAll();  // nothing is there any more, as before the first of these calls

void openFiles(const files::Path& content);  // the source folder, and what the build made of it

}  // namespace ResourceLoader
