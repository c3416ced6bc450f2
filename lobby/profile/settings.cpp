#include "settings.h"

#include "account_link.h"
#include "core/signed_in.h"
#include "core/sound_manager.h"
#include "core/text_manager.h"
#include "coupon.h"
#include "engine/button.h"
#include "engine/display.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/preferences.h"
#include "lobby/events/reminder.h"
#include "lobby/shell/lobby_buttons.h"
#include "question_board.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/windows.h"
#include "wire/requests.h"

using TextManager::GetString;

namespace ProcessButton {
namespace {

struct Volume {
  const char *row, *key;
  void (*set)(float volume);
};

const Volume volumes[] = {{"BGM_Sound", "BGM_Sound_Volume", SoundManager::SetVolue_BGM},
                          {"FX_Sound", "FX_Sound_Volume", SoundManager::SetVolue_FX}};

void bindVolume(const Volume& volume) {
  const Node row = diceSetting.find(volume.row), mute = row.find("Button");
  const auto slider = row.find("SoundSlider").get<Slider>();
  slider->set(preferences::getFloat(volume.key, 1));
  mute.show("Mute", slider->value() <= 0);
  slider->onChange = [=](float value) {
    preferences::set(volume.key, value);
    volume.set(value);
    mute.show("Mute", value <= 0);
  };
  slider->onDragEnd = OnButtonClickSoundPlay;
  onClick(mute, [slider] { slider->set(0); });
}

// Two buttons open a list each. The lists overlap, so only one is open at a time.
void showList(const char* list, bool on) {
  diceSetting.show(list, on);
  diceSetting.show("Btn/Collider", on);
}

void bindList(const std::string& button, const std::vector<std::string>& choices, int chosen, void (*choose)(int choice)) {
  const std::string list = button + "List";
  if (chosen >= 0) diceSetting.text(button + "/Label", choices.at(size_t(chosen)));
  onClick(diceSetting.find(button), [=] {
    for (const char* other : {"Btn/LanguageList", "Btn/FrameList"}) showList(other, false);
    showList(list.c_str(), true);
    for (const Node item : diceSetting.find(list + "/grid").children())
      item.sprite("BtnLanguage",
                  item.textOf("Language") == diceSetting.textOf(button + "/Label") ? "BgDropbox2" : "BgDropbox1");
  });
  const Node grid = diceSetting.find(list + "/grid");
  for (int i = 0; i < int(choices.size()); ++i) {
    const Node item = GetPrefabsBase(i % 2 ? "DicePopUp/Language_item2" : "DicePopUp/Language_item", grid);
    item.text("Language", choices[size_t(i)]);
    onClick(item.find("BtnLanguage"), [=] {
      showList(list.c_str(), false);
      diceSetting.text(button + "/Label", choices[size_t(i)]);
      choose(i);
    });
  }
  grid.get<Grid>()->reposition();
}

// Restarts the game at its title screen in the new language.
void chooseLanguage(int language) {
  if (language == TextManager::languageIndex()) return;
  TextManager::SelectLanguage(TextManager::languages.at(size_t(language)));
  connections.SetupLogout();
}

void chooseFrameRate(int tier) {
  constexpr std::array rates{30, 45, 60};
  preferences::set("GraphicsTier", std::to_string(tier));
  sendInBackground(Totalpacket_type::SetGraphicsTier, tier);
  Display::framesPerSecond = rates.at(size_t(tier));
}

void logOut() {
  using namespace FirebaseAuthManager;
  const bool isGuest = lastMethod() == SignInMethod::Anonymous;
  OpenLogoutMessagePopup("GM_BELL", isGuest ? "PB_LOGOUT_GUEST_DESC" : "PB_LOGOUT_DESC");
}

void OnClickCreditPopup() {
  static Window credits{Lasts::page};
  openWindow(credits, "DicePopUp/CreditPopUp");
}

std::vector<LobbyButton> menuEntry() {
  return {
      {.name = "BtnSetting", .icon = "IconSetting", .text = GetString("UI_Lobby_Setting"), .tap = lobbymenupopup_Setting}};
}
const LobbyButtons menu{{LobbyEdge::menu, 80, menuEntry}, {LobbyEdge::mapMenu, 50, menuEntry}};

}  // namespace

void lobbymenupopup_Setting() {
  openWindow(diceSetting, "DicePopUp/DiceSetting");
  for (const Volume& volume : volumes) bindVolume(volume);
  const auto& names = TextManager::languageTexts;
  bindList("Btn/Language", {names.begin(), names.end()}, TextManager::languageIndex(), chooseLanguage);
  const std::string tier = preferences::getText("GraphicsTier", "0");
  bindList("Btn/Frame", {GetString("UI_GraphicsTier_0"), GetString("UI_GraphicsTier_1"), GetString("UI_GraphicsTier_2")},
           tier[0] - '0', chooseFrameRate);
  onClick(diceSetting.find("Btn/Collider"), [] {
    for (const char* list : {"Btn/LanguageList", "Btn/FrameList"}) showList(list, false);
  });
  const auto reminder = diceSetting.find("Btn/EventPush").get<Toggle>();
  reminder->set(isEventPushOn());
  reminder->onChange = [](bool on) {
    if (on != isEventPushOn()) setupOnDayEventPush();
  };
  diceSetting.text("PlayerName", formatText(GetString("UI_PlayerId"), FileManager::id));
  UpdateSignSetting();
  onClick(diceSetting.find("Btn/Coupon"), ShowCouponPopUp);
  onSilentClick(diceSetting.find("Btn/FAQ"), OpenFAQmain);  // plays its own sound
  for (const char* button : {"Btn/Server", "Btn/Youtube"})
    onClick(diceSetting.find(button), MessageBox_TextKey, "SVR_POPUP_TITLE_INFO", "PB_TEXT_NOTYETOPEN");
  onClick(diceSetting.find("Btn/info"), OnClickCreditPopup);
  onClick(diceSetting.find("Btn/LogOut"), logOut);
}

}  // namespace ProcessButton
