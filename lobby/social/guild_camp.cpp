// The camp of the player's guild: the members' tents around a fire.
#include "chat.h"
#include "core/signed_in.h"
#include "core/text_lookups.h"
#include "engine/date.h"
#include "engine/format.h"
#include "guild.h"
#include "lobby/shell/badges.h"
#include "net/server_clock.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"

using GameManager::Guild;
using wire::ST_Guild;

namespace ProcessButton {
namespace {

Node map() { return guildPage().find("GuildMap"); }
std::array<Node, 2> sides() { return {map().find("GuildTent/Grid1"), map().find("GuildTent/Grid2")}; }

void showMap(const std::string& reply) {
  const auto report = record::read<wire::GuildReport>(reply, '*');
  *GameManager::MyGuildInfo = report.guild;
  if (!guildPage()) return;
  const Guild guild(report.guild);
  guildPage().show("GuildTap", false);
  map().show();
  const Node castle = map().find("GuildCastle");
  castle.sprite("Emblem", guild.emblem());
  castle.text("Name", guild[ST_Guild::name]);
  castle.text("Members", TextManager::levelText(guild[ST_Guild::level]) + "   " + guild.members());
  drawGuildGiftDots(std::to_string(report.number));
  drawBadges();
  clearGuildMembers();
}

void clearTents(const std::string&) {
  for (const Node side : sides()) clear(side);
}

bool wasRecentlyOnline(const wire::GuildPerson& member) {
  const auto lastSeen = readDate(member.lastSeen);
  return member.id == FileManager::id || (lastSeen && GameManager::GetDatetimeNow() - *lastSeen < 15 * minuteMs);
}

// Adds a tent for each member: three on the left, three on the right, and so on.
void addTents(const std::string&) {
  constexpr size_t maxTents = 31;
  constexpr std::array colours{"red", "blue", "green", "violet", "teal"};
  const auto [left, right] = sides();
  auto members = sortedGuildMembers();
  if (members.size() > maxTents) members.resize(maxTents);
  for (size_t i = 0; i < members.size(); ++i) {
    const wire::GuildPerson& member = members[i];
    const bool own = member.id == FileManager::id;
    const Node tent =
        GetPrefabsBase("MenuTap/GuildTent_Item", right.childCount() / 3 < left.childCount() / 3 ? right : left);
    tent.text("Label", member.name);
    if (own) tent.color("Label", parseColor("FFE27A"));
    tent.sprite("Tent", std::string("tent_") + (own ? "gold" : colours[i % colours.size()]));
    tent.show("Away", !wasRecentlyOnline(member));
    tent.show("Master", member.role == wire::GuildRole::master);
  }
}

// Returns where a tent of one side stands, relative to the fire. Up to six tents per side form a ring around the fire. More
// tents stand in rows of three that leave room for the fire and, up to ten per side, for the castle.
Vec2 placeOf(size_t tent, size_t tents, size_t tentsOnFullerSide) {
  constexpr size_t maxInRing = 6, maxBesideCastle = 10;
  if (tentsOnFullerSide > maxInRing) {
    const bool isFull = tentsOnFullerSide > maxBesideCastle;
    size_t cell = tent + (isFull ? 0 : 3);
    for (const size_t fire : {6, 9}) cell += cell >= fire;
    return {62 + 110 * float(cell % 3), isFull ? 220 - 91 * float(cell / 3) : 262 - 112 * float(cell / 3)};
  }
  const float angle = std::numbers::pi_v<float> * (float(tent) + 0.5f) / float(tents);
  const Vec2 ring = tents < 3 ? Vec2{164, 110} : Vec2{264, 190};
  return {ring.x * std::sin(angle), ring.y * std::cos(angle)};
}

void layOutTents(const std::string&) {
  constexpr Vec2 fire{0, -90};
  const auto [left, right] = sides();
  std::vector<Node> tents;
  for (const Node side : {left, right})
    for (int i = 0; i < side.childCount(); ++i) tents.push_back(side.child(i));
  const size_t fullerSide = (tents.size() + 1) / 2;
  for (size_t i = 0; i < tents.size(); ++i) {  // alternates between left and right, so that no side stays empty
    const bool isRight = i % 2;
    const Vec2 place = placeOf(i / 2, isRight ? tents.size() / 2 : fullerSide, fullerSide);
    tents[i].place(fire + Vec2{isRight ? place.x : -place.x, place.y});
    tents[i].scaleTo(fullerSide < 6 ? 1 : 0.85f);
  }
}

const GuildRecords records{{GuildNews::camp, showMap},
                           {GuildNews::campBegins, withGuildPage<clearTents>},
                           {GuildNews::tents, withGuildPage<addTents>},
                           {GuildNews::campEnds, withGuildPage<layOutTents>}};

}  // namespace

void bindGuildCamp(Node map) {
  onClick(map.find("GuildCastle"), [] { requestOwnGuild(wire::GuildPeople::members); });
  onClick(map.find("GuildStore"), OpenGuildStore);
  onClick(map.find("BtnGuildCharge"), OnRefreshGuildCharge);
  onClick(map.find("BtnGuildChat"), [] { OpenChatRequest(ChatTab::guild); });
}

}  // namespace ProcessButton
