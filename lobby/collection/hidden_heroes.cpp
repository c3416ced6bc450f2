#include "hidden_heroes.h"

#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "engine/date.h"
#include "engine/format.h"
#include "net/server_clock.h"

using playerinfo::ST_characterdata_string;

namespace ProcessButton {
namespace {

int numberOf(ST_characterdata_string list, int condition) {
  const auto items = split(playerinfo::Data_string[list], '#');
  return condition >= 0 && condition < int(items.size()) ? readInt(items[size_t(condition)]).value_or(0) : 0;
}

}  // namespace

bool isWoken(int condition) { return numberOf(ST_characterdata_string::summonHiddenHero, condition) == 1; }
int battlesLeft(int condition) { return numberOf(ST_characterdata_string::availableCountHiddenHero, condition); }

wire::FreeHeroes GetAvailableTimeHiddenHero() {
  return wire::readFreeHeroes(playerinfo::Data_string[ST_characterdata_string::availableTimeHiddenHero]);
}

std::string GetHiddenHeroTimeDesc(int64_t end) {
  const int64_t left = end - GameManager::GetDatetimeNow();
  const int64_t days = left / dayMs, hours = left % dayMs / hourMs, minutes = left % hourMs / minuteMs;
  const auto text = [](const char* key, int64_t a, int64_t b) { return formatText(TextManager::GetString(key), a, b); };
  if (days > 0) return text("PB_HIDDENHEROEXTENSION_DESC_2", days, hours);
  if (hours > 0) return text("PB_HIDDENHEROEXTENSION_DESC_3", hours, minutes);
  return TextManager::GetString("PB_HIDDENHEROEXTENSION_DESC_4");
}

}  // namespace ProcessButton
