// Guilds: the lobby's page for them, and windows about the player's own and others.
#pragma once
#include "core/fields.h"
#include "engine/state.h"
#include "ui/windows.h"
#include "wire/guild.h"

namespace GameManager {

// A guild as the server writes it. Missing fields are empty.
class Guild {
 public:
  explicit Guild(std::string_view text);
  const std::string& operator[](wire::ST_Guild field) const { return fields_[size_t(field)]; }
  int number(wire::ST_Guild field) const;
  std::string emblem() const;   // its sprite
  std::string members() const;  // "12/20"
  int trophies() const;         // that it takes to join
  wire::GuildDoor door() const;
  bool canBeJoined() const;  // by the player: it has room, and they have the trophies

 private:
  std::array<std::string, size_t(wire::ST_Guild::max)> fields_;
};

inline PerLogin<std::string> MyGuildInfo;           // the guild shown last
inline PerLogin<std::string> MyGuildUserInfo;       // the player's own record in it
std::string emblemSprite(std::string_view emblem);  // "7&3": the first counts

}  // namespace GameManager

namespace ProcessButton {

inline Window GuildInfoPopUp{Lasts::page};  // the open window about a guild; there is only one
Node guildPage();
void askForOwnGuild(wire::GuildPeople whose);  // its window opens with the answer
void openGuildSearch();
void addGuildItem(Node list, std::string_view reply);

// The server builds the guild's screens by runs of records. Each is handled where its screen is:
//
//   const GuildRecords records{{GuildNews::ownGuild, showOwnGuild}};
using wire::GuildNews;
struct GuildRecords {
  GuildRecords(std::initializer_list<std::pair<GuildNews, void (*)(const std::string& data)>> handlers);
};

template <void (*handle)(const std::string& data)>
void withGuildPage(const std::string& data) {
  if (guildPage()) handle(data);
}

// The people of the guild shown last: leaders first, then by trophies.
std::vector<wire::GuildPerson> guildMembersInOrder();
void forgetGuildMembers();
const char* guildRoleKey(wire::GuildRole role);  // the key of its text; none: there is no such role

void bindGuildCamp(Node map);
void refreshGuildCamp();  // somebody may have come or gone

void ShowGuildManagement();      // the master's settings
void guildAttendtionReaction();  // what the player got for coming flies off
void OpenGuildStore();
void OnRefreshGuildCharge();  // asks for the gifts of the day
void drawGuildGiftDots(const std::string& chargeType);

}  // namespace ProcessButton
