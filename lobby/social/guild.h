// The lobby's guild page, and the windows about the player's guild and others.
#pragma once
#include "core/fields.h"
#include "engine/state.h"
#include "ui/windows.h"
#include "wire/guild.h"

namespace GameManager {

// A guild as the server sends it. Missing fields are empty.
class Guild {
 public:
  explicit Guild(std::string_view text);
  const std::string& operator[](wire::ST_Guild field) const { return fields_[size_t(field)]; }
  int number(wire::ST_Guild field) const;
  std::string emblem() const;   // name of its sprite
  std::string members() const;  // "12/20"
  int trophies() const;         // needed to join
  wire::GuildDoor door() const;
  bool canBeJoined() const;  // true if it has room and the player has enough trophies

 private:
  std::array<std::string, size_t(wire::ST_Guild::max)> fields_;
};

inline PerLogin<std::string> MyGuildInfo;           // the guild shown last
inline PerLogin<std::string> MyGuildUserInfo;       // the player's own record in it
std::string emblemSprite(std::string_view emblem);  // "7&3" means emblem 7

}  // namespace GameManager

namespace ProcessButton {

inline Window GuildInfoPopUp{Lasts::page};  // the open window about a guild; there is only one
Node guildPage();
void requestOwnGuild(wire::GuildPeople whose);  // the server's reply opens its window
void openGuildSearch();
void addGuildItem(Node list, std::string_view reply);

// The server sends each guild screen as a series of records. The .cpp of the screen handles them:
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

// Members or applicants of the guild shown last: leaders first, then by trophies.
std::vector<wire::GuildPerson> sortedGuildMembers();
void clearGuildMembers();
const char* guildRoleKey(wire::GuildRole role);  // its text key; null for an unknown role

void bindGuildCamp(Node map);
void refreshGuildCamp();  // after somebody may have joined or left

void ShowGuildManagement();      // the master's settings
void guildAttendtionReaction();  // shows the reward for today's check-in
void OpenGuildStore();
void OnRefreshGuildCharge();  // asks for the gifts of the day
void drawGuildGiftDots(const std::string& chargeType);

}  // namespace ProcessButton
