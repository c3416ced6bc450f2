// The strip of products above the store's shelf.
#pragma once
#include "engine/node.h"

namespace ProcessButton {
void drawBanners(Node strip);
}
