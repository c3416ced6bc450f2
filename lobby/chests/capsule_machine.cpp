// The capsule machine: what a pull costs.
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "ui/ask_popup.h"

using TextManager::GetString;

namespace ProcessButton {
namespace {

std::string pullText(const Question::Parts& pull) {
  const bool isFree = pull[0] == "1" && playerinfo::Data_int[playerinfo::ST_characterdata_int::FreeGacha] > 0;
  return isFree ? GetString("PB_TEXT_GACHAFREEASK") : formatText(GetString("PB_TEXT_GACHAASK"), pull.at(1));
}
const Questions questions{{eAskType::GachaAsk, {"GM_BELL", pullText, sends(wire::Totalpacket_type::processGacha)}}};

}  // namespace
}  // namespace ProcessButton
