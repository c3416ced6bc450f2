// The window in which players invite others and become their mentors: own code, quests of both sides, who belongs together.
#pragma once
#include "ui/requests.h"
#include "ui/windows.h"

namespace ProcessButton {

inline Window FriendInvitePopup{Lasts::page};

enum class MentorTab { none, Mentor, Mentee, FriendList };

// What the server is asked for, and what its answer tells.
enum class Mentoring { enterCode, mentorQuests, menteeQuests, linked, remove, claimMentor, claimMentee, countRewards };
void SendProcessFriendInvite(Mentoring what, const RequestValue& value = {}, const RequestValue& value2 = {});

void CreateFriendInvite_Quests(MentorTab tab, std::string_view data);  // mentor dot#mentee dot&row#-#taken#progress*...

}  // namespace ProcessButton
