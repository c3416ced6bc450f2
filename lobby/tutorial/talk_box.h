// The box in which the lamplighter explains the town to new players, one line per tap.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

struct TalkLine {
  std::string textKey;
  int die = 0;  // its kind, shown beside the line; 0: none
};

inline Window TutorialTalkObject{Lasts::page};  // the open box, or none

// `highlighted` stays bright while the rest of the screen is dark.
void SetTutorialTalkObject(std::vector<TalkLine> lines, std::function<void()> onEnd = {}, Node highlighted = {});

}  // namespace ProcessButton
