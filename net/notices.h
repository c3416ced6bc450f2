// Boxes with which the server speaks to the player.
#pragma once
#include "net/answers.h"

namespace GameManager {

struct Notice {
  std::string title, text;
};
Notice noticeIn(const Record& record);  // a messagebox, or a messagebox_TextKey

}  // namespace GameManager
