#include "clipboard.h"

#include "engine/platform.h"
#include "ui/message_box.h"

void ProcessButton::CopyText(const std::string& textToCopy) {
  platform::copyText(textToCopy);
  SimpleMessageBox("PB_TEXT_COPYSTRING");
}
