// Loads the game's content from the source folder, for tools and tests: without server, patch or cache.
#pragma once
#include "engine/files.h"

namespace PlainContent {

// Opens the templates in content/, the atlases from the build, and the texts in a language: 0 Korean, 1 English, 2 Japanese.
// In templates, sample-key="DICE_NAME*" shows the longest text whose key starts with DICE_NAME, and
// sample-key="PB_TEXT_REMAINTIME|5:07" shows a text with the value 5:07.
void open(int language = 1, const files::Path& content = "content");

}  // namespace PlainContent
