#include "account_link.h"

#include "core/text_manager.h"
#include "engine/button.h"
#include "engine/format.h"
#include "settings.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"

using TextManager::GetString;

namespace ProcessButton {
namespace {

using FirebaseAuthManager::firebaseAuthResult, FirebaseAuthManager::FCLoginResult, FirebaseAuthManager::SignInMethod;

Window GuestLinkObj{Lasts::page};

Routine link(SignInMethod method) {
  co_await FirebaseAuthManager::Link(method);
  switch (firebaseAuthResult) {
    case FCLoginResult::success: destroy(GuestLinkObj); co_return UpdateSignSetting();
    case FCLoginResult::canceled: break;
    case FCLoginResult::failed: co_return GuestLinkObj.text("Message", GetString("TITLE_LOGIN_FAIL"));
    case FCLoginResult::full: co_return GuestLinkObj.text("Message", GetString("TITLE_NO_ROOM"));
    case FCLoginResult::taken: OpenLogoutMessagePopup("PB_TEXT_ACCOUNTLINK_FAIL_TITLE", "PB_TEXT_ACCOUNTLINK_FAIL_DESC");
  }
}

}  // namespace

void bindCompanies(Node page, std::function<void(SignInMethod)> onChosen) {
  const struct {
    const char* button;
    SignInMethod method;
    const identity::Provider& provider;
  } providers[] = {{"LoginGoogle", SignInMethod::Google, identity::google},
                   {"LoginGooglePlay", SignInMethod::GooglePlayService, identity::playGames},
                   {"LoginFaceBook", SignInMethod::Facebook, identity::facebook},
                   {"LoginApple", SignInMethod::Apple, identity::apple}};
  for (const auto& [name, method, provider] : providers) {
    const Node button = page.find(std::string("LoginType/") + name);
    button.text("Label", formatText(GetString("TITLE_LOGIN_WITH"), provider.name()));
    onClick(button, [=] { onChosen(method); });
  }
}

void ShowLoginPage() {
  openWindow(GuestLinkObj, "Defalut/Prefabs/LoginPopUp");
  GuestLinkObj.text("Title", GetString("TITLE_LINK_TITLE"));
  GuestLinkObj.text("Message", "");
  GuestLinkObj.show("Link");
  GuestLinkObj.show("LoginType/LoginGuest", false);
  bindCompanies(GuestLinkObj, [](SignInMethod method) {
    static RoutineRef linking;
    linking.stop();  // cancels an earlier attempt
    linking = UIManager::instance->start(link(method));
  });
}

void UpdateSignSetting() {
  const bool linked = FirebaseAuthManager::lastMethod() != SignInMethod::Anonymous;
  diceSetting.show("Btn/Account/AccountLinkOk", linked);
  diceSetting.show("Btn/Account/Sprite", linked);
  diceSetting.show("Btn/Account/AccountLinkNo", !linked);
  if (linked) diceSetting.find("Btn/Account").get<Button>()->clicks.clear();
  else onClick(diceSetting.find("Btn/Account"), ShowLoginPage);
}

void OpenLogoutMessagePopup(std::string_view titleTextKey, std::string_view messageTextKey) {
  CreateEventMessageBox(titleTextKey, messageTextKey, [] {
    FirebaseAuthManager::SignOut();
    connections.SetupLogout();
  });
}

}  // namespace ProcessButton
