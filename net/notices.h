// Message boxes that the server sends.
#pragma once
#include "net/answers.h"

namespace GameManager {

struct Notice {
  std::string title, text;
};
Notice readNotice(const Record& record);  // for records of the types messagebox and messagebox_TextKey

}  // namespace GameManager
