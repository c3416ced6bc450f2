// The player's account in the settings. Guests can link it to an account with another company, and everybody can log out.
#pragma once
#include "engine/node.h"
#include "net/sign_in.h"

namespace ProcessButton {

void UpdateSignSetting();  // shows in the open settings whether the account is linked
void ShowLoginPage();      // opens the window to link the account

// Binds the sign-in buttons of "Defalut/Prefabs/LoginPopUp", one for each company.
void bindCompanies(Node page, std::function<void(FirebaseAuthManager::SignInMethod method)> onChosen);

void OpenLogoutMessagePopup(std::string_view titleTextKey, std::string_view messageTextKey);

}  // namespace ProcessButton
