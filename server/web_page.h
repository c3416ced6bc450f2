// Pages that open in the player's browser: "/chances/en", "/capsules/en", "/terms/ko", "/privacy/ja".
#pragma once

#include "content.h"

namespace server {

std::optional<std::string> webPage(const Content& content, std::string_view address);  // none if there is no such page

std::string webPageHead(std::string_view title);

}  // namespace server
