// The window in which players invite others and become their mentors. It shows the player's code, the quests of both sides,
// and the player's mentor and mentees.
#pragma once
#include "ui/requests.h"
#include "ui/windows.h"

namespace ProcessButton {

inline Window FriendInvitePopup{Lasts::page};

enum class MentorTab { none, Mentor, Mentee, FriendList };

// What a request is about. The server's reply repeats it.
enum class MentorRequest { enterCode, mentorQuests, menteeQuests, linked, remove, claimMentor, claimMentee, countRewards };
void SendProcessFriendInvite(MentorRequest request, const RequestValue& value = {}, const RequestValue& value2 = {});

void createMentorQuests(MentorTab tab, std::string_view data);  // mentor dot#mentee dot&row#-#taken#progress*...

}  // namespace ProcessButton
