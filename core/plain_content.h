// The game's content as it lies in the source folder, for tools and tests: no server, no patch, no cache.
#pragma once
#include "engine/files.h"

namespace PlainContent {

// Templates from content/, pictures as they were baked, texts in a language: 0 Korean, 1 English, 2 Japanese.
// sample-key="DICE_NAME*" shows the longest text whose key begins so, "PB_TEXT_REMAINTIME|5:07" one with its values.
void open(int language = 1, const files::Path& content = "content");

}  // namespace PlainContent
