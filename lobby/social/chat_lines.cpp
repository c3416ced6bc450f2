#include "chat_lines.h"

#include "battle/frame/emoticons.h"
#include "chat_games.h"
#include "core/signed_in.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/format.h"
#include "engine/label.h"
#include "friends.h"
#include "guild.h"
#include "lobby/shell/countdown.h"
#include "ui/click_binding.h"
#include "ui/rewards.h"
#include "ui/scroll_list.h"

using TextManager::GetString;

namespace ProcessButton {
namespace {

using Field = wire::ChatLine::Field;

PerLogin<std::vector<std::string>> shownLines;  // the lines shown in the open chat
PerLogin<std::string> lastSeenLine;             // the newest line that the player has already seen

Node pane() { return ChatObj.find(chatState->tab == ChatTab::friends ? "FriendChat/FriendChatScroll" : "Scroll"); }

void showAge(Node label, const std::string& time) {
  const auto draw = [label, time] { label.text(howLongAgo(time)); };
  draw();
  label.get<Label>()->repeat("age", 1, 1, draw);
}

void drawDeck(Node places, std::string_view deck) {
  const auto kinds = split(deck, '&');
  const auto pictures = places.children();
  for (size_t i = 0; i < pictures.size(); ++i) {
    pictures[i].show(i < kinds.size() && !kinds[i].empty());
    if (pictures[i].shown())
      GameManager::SetSpriteAndNameForReactionReward({goodsType::dice, parseInt(kinds[i])}, {.Obj = pictures[i]});
  }
}

void drawInvitation(Node line, const std::vector<std::string_view>& fields) {
  const bool coop = fields[Field::game] == "2";
  line.show("InvitePvp", !coop);
  line.show("InviteCooperate", coop);
  drawDeck(line.find("Layout/Grid"), fields[Field::content]);
  const char* role =
      fields.size() > Field::job ? guildRoleKey(wire::GuildRole(readInt(fields[Field::job]).value_or(0))) : nullptr;
  line.text("MemberJob", role ? GetString(role) : "");
  onClick(line.find("BtnEnter"), EnterChatMadeRoom, std::string(fields[Field::room]));
}

void drawMessage(Node line, const std::vector<std::string_view>& fields) {
  const auto what = LineKind(parseInt(fields[Field::kind]));
  line.text("Label", what == LineKind::text ? TextManager::DataReplace(fields[Field::content]) : "");
  line.show("Emoticon", what == LineKind::emoticon);
  if (what == LineKind::emoticon) drawEmoticon(line.find("Emoticon"), parseInt(fields[Field::content]));
  line.show("Grid", what == LineKind::deck);
  if (what == LineKind::deck) drawDeck(line.find("Grid"), fields[Field::content]);
}

bool isInvitation(const std::vector<std::string_view>& fields) {
  return fields[Field::kind] == toText(LineKind::invitation);
}

void drawLine(Node item, int index) {
  const auto fields = split(std::string_view(shownLines->at(size_t(index))), '#');
  const bool own = fields[Field::sender] == FileManager::id, isOffer = isInvitation(fields);
  item.show("NormalBg", own);
  item.show("OtherNormalBg", !own && !isOffer);
  item.show("OtherInviteBg", isOffer);
  item.show("SelectOther", false);
  const Node line = item.find(own ? "NormalBg" : isOffer ? "OtherInviteBg" : "OtherNormalBg");
  line.text("Id", formatText("{0}/{1}%", fields[Field::name], fields[Field::critical]));
  line.sprite("EmblemBG", Util::medalOf(fields[Field::grade]));
  showAge(line.find("hour"), std::string(fields[Field::time]));
  isOffer ? drawInvitation(line, fields) : drawMessage(line, fields);
  if (!own && chatState->tab != ChatTab::friends)
    onClick(line.find("EmblemBG"), onClickChatUser, item, line.find("EmblemBG"), std::string(fields[Field::sender]),
            std::string(fields[Field::content]));
}

bool isNearEnd(Ref<ScrollView> view) { return view->scrollRange().y < 1 || view->share() > 0.7f; }

// Shows a button that jumps to the newest line, unless that line is near.
void updateEndButton(Ref<ScrollView> view) { ChatObj.show("GoDown", !isNearEnd(view)); }

}  // namespace

bool storeLine(const std::string& where, std::string_view line) {
  const auto fields = split(line, '#');
  if (fields.size() <= Field::time) return false;
  auto& lines = chatState->lines[where];
  const bool own = fields[Field::sender] == FileManager::id;
  if (isInvitation(fields) && (own || fields.size() <= Field::over)) return false;
  if (isInvitation(fields) && fields[Field::over] == "1") {
    std::erase_if(lines, [&](const std::string& other) {
      const auto known = split(std::string_view(other), '#');
      return isInvitation(known) && known[Field::sender] == fields[Field::sender] &&
             known[Field::room] == fields[Field::room];
    });
    return false;
  }
  if (std::ranges::count(lines, line)) return false;
  lines.emplace_back(line);
  return true;
}

void drawLines(bool scrollToEnd) {
  if (!ChatObj) return;
  shownLines->clear();
  for (const std::string& line : chatState->lines[chatState->current])  // players who offer a battle can't join another
    if (!isPreparingChatGame() || !isInvitation(split(std::string_view(line), '#'))) shownLines->push_back(line);
  const bool chosen = !chatState->current.empty();
  ChatObj.text("Silence", GetString(chosen ? "UI_Chat_Silence" : "PB_TEXT_SELECTFRIENDFIRST"));
  ChatObj.show("Silence", shownLines->empty() && (chosen || !sortedFriends().empty()));
  const auto view = pane().get<ScrollView>();
  const auto list = pane().find("Grid").get<ScrollWrapper>();
  list->onItemRefresh = drawLine;
  if (scrollToEnd || isNearEnd(view)) list->SpawnNewList("Dice/Chat_item", int(shownLines->size()), 1);
  else list->Resize(int(shownLines->size()));
  view->repeat("end", 0, 0.1f, [view] { updateEndButton(view); });
}

void playNewestEmoticon(bool isAudible) {
  const std::string newest = !ChatObj || shownLines->empty() ? "" : shownLines->back();
  if (std::exchange(*lastSeenLine, newest) == newest || !isAudible || newest.empty()) return;
  const auto fields = split(std::string_view(newest), '#');
  if (LineKind(parseInt(fields[Field::kind])) != LineKind::emoticon) return;
  const int emoticon = parseInt(fields[Field::content]);
  const bool own = fields[Field::sender] == FileManager::id;
  playVoice(emoticon);
  if (const Node item = pane().find("Grid").get<ScrollWrapper>()->GetItem(int(shownLines->size()) - 1))
    playEmoticon(item.find(own ? "NormalBg/Emoticon" : "OtherNormalBg/Emoticon"), emoticon);
}

}  // namespace ProcessButton
