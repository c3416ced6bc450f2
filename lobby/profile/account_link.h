// The player's account in the settings: a guest links it with theirs at another company, and anybody can log out.
#pragma once
#include "engine/node.h"
#include "net/sign_in.h"

namespace ProcessButton {

void UpdateSignSetting();  // shows in the open settings with which account the player is signed in
void ShowLoginPage();      // to link one

// Binds the companies on "Defalut/Prefabs/LoginPopUp".
void bindCompanies(Node page, std::function<void(FirebaseAuthManager::SignInMethod method)> choose);

void OpenLogoutMessagePopup(std::string_view titleTextKey, std::string_view messageTextKey);

}  // namespace ProcessButton
