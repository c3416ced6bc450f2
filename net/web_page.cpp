#include "web_page.h"

#include "core/text_manager.h"
#include "engine/platform.h"
#include "network_manager.h"

namespace NetworkManager {

void openWebPage(std::string_view page) {
  static constexpr std::array languages{"ko", "en", "ja"};
  std::string address(page);
  if (page.starts_with("/")) address = regionServer() + address + languages.at(size_t(TextManager::languageIndex()));
  platform::openWeb(address);
}

}  // namespace NetworkManager
