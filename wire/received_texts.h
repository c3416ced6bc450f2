// The texts that a server sends: "action time*message$message$". They arrive complete in an answer table, or as plain
// records that can be split across two frames.
#pragma once

#include "frame.h"

namespace wire {

class ReceivedTexts {  // each connection needs its own
 public:
  std::vector<std::string> read(const Frame& frame);

 private:
  std::vector<std::string> records(std::string_view payload);

  std::string incomplete;  // the start of an incomplete record
};

}  // namespace wire
