// A line of the operators that runs over the lobby, and over battles when it matters there too.
#include "core/text_manager.h"
#include "engine/format.h"
#include "lobby/shell/loaders.h"
#include "lobby/shell/screens.h"
#include "net/answers.h"

namespace ProcessButton {
namespace {

enum Field { seconds = 3, line, isKey, value1, value2, everywhere, count };

void SendNotice(const GameManager::Record& record) {
  static Node checkNotice;
  if (record.data.empty() || record.data == "0") return;
  const auto fields = GameManager::parts(record.data, '#', Field::count);
  const bool inLobby = curUIState >= UI_STATE::store && curUIState <= UI_STATE::Event;
  if (!inLobby && (fields[Field::everywhere] != "1" || curUIState == UI_STATE::none)) return;
  destroy(checkNotice);   // the new line stays its whole time
  checkNotice = GetPrefabs("PopUp/CheckNotice");
  const std::string_view text = fields[Field::line];
  checkNotice.text("Notice", fields[Field::isKey] == "0"
                                 ? std::string(text)
                                 : formatText(TextManager::GetString(text), fields[Field::value1], fields[Field::value2]));
  destroy(checkNotice, parseFloat(fields[Field::seconds]));
}

const GameManager::Records records{{wire::BT_::SendNotice, SendNotice}};

}  // namespace
}  // namespace ProcessButton
