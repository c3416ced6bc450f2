// The texts that a server sends: "action time*message$message$". They come whole in an answer table, or as
// plain records that may be cut off at the end of one frame and go on in the next.
#pragma once

#include "frame.h"

namespace wire {

class ReceivedTexts {  // one for each connection
 public:
  std::vector<std::string> read(const Frame& frame);

 private:
  std::vector<std::string> records(std::string_view payload);

  std::string waiting;  // the start of a record that was cut off
};

}  // namespace wire
