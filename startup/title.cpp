#include "title.h"

#include "battle/modes_live/reconnect.h"
#include "core/music_pause.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "engine/clock.h"
#include "engine/display.h"
#include "engine/platform.h"
#include "engine/preferences.h"
#include "lobby/profile/account_link.h"
#include "net/central_manager.h"
#include "net/country.h"
#include "net/network_manager.h"
#include "net/patch.h"
#include "net/sign_in.h"
#include "net/web_page.h"
#include "server_page.h"
#include "ui/click_binding.h"
#include "ui/layers.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/screens.h"

namespace TitleManager {
namespace {

using FirebaseAuthManager::firebaseAuthResult, FirebaseAuthManager::FCLoginResult, FirebaseAuthManager::SignInMethod;
using NetworkManager::sendTrace, ProcessButton::onClick, TextManager::GetString;

constexpr const char* agreedKey = "Agree";

class Title : public Component {
 public:
  StartOptions options;

  Routine enter() {
    sendTrace("StartGame");
    show();
    isBusy_ = true;
    co_await Until{[] { return !NetworkManager::country().empty(); }};  // the server depends on the country
    isBusy_ = false;
    if (options.skipQuestions || preferences::getInt(agreedKey)) sendTrace("ShowLogo");
    else co_await agree();
    do {
      co_await signIn();
      isBusy_ = true;
      co_await loadServers();
      isBusy_ = false;
      if (!options.skipQuestions) co_await chooseServer();
      if (serverChoice == ServerChoice::logOut) co_await logOut();
    } while (serverChoice == ServerChoice::logOut);
    co_await load();
    options.skipQuestions = false;
    const bool isNew = playerinfo::Data_int[playerinfo::ST_characterdata_int::tutorialindex] == 0;
    if (const auto openBattle = std::exchange(options.openBattle, nullptr)) openBattle();
    else if (isNew) ProcessButton::ChangeUI(ProcessButton::UI_STATE::battle_single);  // the first battle is a lesson
    co_await leave();
  }

  void update() override {
    if (!page_) return;
    const auto progress = Patch::progress();
    page_.show("PatchWindow", progress.has_value());
    const bool waitsForPlayer =
        Patch::isAsking() || FirebaseAuthManager::isCompanyWindowOpen || NetworkManager::isErrorOpen();
    page_.show("Indicator", isBusy_ && !progress && !waitsForPlayer);
    if (!progress) return;
    page_.fill("PatchWindow/Progress", *progress);
    page_.text("PatchWindow/ProgressLabel", GetString("TITLE_PATCH_DOWNLOAD") + std::to_string(int(*progress * 100)) + "%");
  }

 private:
  void show() {
    destroy(page_);
    page_ = ProcessButton::GetPrefabs("Defalut/Prefabs/Title");
    const Rect screen = Display::area();
    page_.find("Land").scaleTo(std::max(screen.w / 870, screen.h / 1280));
    SoundManager::playBuiltInMusic("Defalut/Sound/BGM_Title");
    SoundManager::PlayResourcesLoad("Defalut/Sound/SE_FromTitleToLobby", 1);
  }

  Routine agree() {
    co_await Until{[fade = page_.find("Fade")] { return !fade.shown(); }};
    sendTrace("ShowAgree");
    const Node terms = ProcessButton::GetPrefabs("Defalut/Prefabs/Agree");
    for (const auto& [line, page] : {std::pair("Agree", "/terms/"), std::pair("Agree1", "/privacy/")}) {
      const Node row = terms.find(line);
      onClick(row.find("Check"), [=] {
        row.show("On", !row.shown("On"));
        terms.show("AgreeOK", terms.shown("Agree/On") && terms.shown("Agree1/On"));
      });
      onClick(row.find("Read"), NetworkManager::openWebPage, page);
    }
    onClick(terms.find("AgreeOK"), [=] { destroy(terms); });
    co_await Until{[=] { return !terms; }};
    preferences::set(agreedKey, 1);
    preferences::save();
    sendTrace("CheckAgree");
  }

  // Ends when somebody is signed in.
  Routine signIn() {
    method_ = FirebaseAuthManager::lastMethod();
    if (method_ == SignInMethod::None && options.skipQuestions) method_ = SignInMethod::Anonymous;
    const char* message = FirebaseAuthManager::hasGuest() ? "TITLE_LOGIN_STAYS" : "TITLE_LOGIN_HINT";
    while (true) {
      if (method_ == SignInMethod::None) co_await chooseMethod(message);
      isBusy_ = true;
      std::optional<SoundManager::MusicPause> musicPause;
      const bool isKnownGuest = method_ == SignInMethod::Anonymous && FirebaseAuthManager::hasGuest();
      if (!isKnownGuest) musicPause.emplace();  // a known guest is signed in at once, so the music needs no pause
      co_await FirebaseAuthManager::signInWith(method_);
      isBusy_ = false;
      if (firebaseAuthResult == FCLoginResult::success) co_return;
      message = firebaseAuthResult == FCLoginResult::canceled ? "TITLE_LOGIN_CANCELED"
                : firebaseAuthResult == FCLoginResult::full   ? "TITLE_NO_ROOM"
                                                              : "TITLE_LOGIN_FAIL";
      method_ = SignInMethod::None;
    }
  }

  Routine chooseMethod(const char* message) {
    const Node choice = ProcessButton::GetPrefabs("Defalut/Prefabs/LoginPopUp");
    choice.show("BtnClose", false);  // the player must choose
    choice.text("Message", GetString(message));
    ProcessButton::bindCompanies(choice, [this](SignInMethod method) { method_ = method; });
    onClick(choice.find("LoginType/LoginGuest"), [this] { playAsGuest(); });
    co_await Until{[this] { return method_ != SignInMethod::None; }};
    destroy(question_);
    destroy(choice);
  }

  void playAsGuest() {
    if (FirebaseAuthManager::hasGuest()) {
      method_ = SignInMethod::Anonymous;
      return;
    }
    destroy(question_);
    const auto answer = [this](SignInMethod method) {
      destroy(question_);
      method_ = method;
    };
    question_ = CommonFunction::ShowYesOrNoPopup_TextKey(
        "TITLE_LOGIN_GUEST", "TITLE_LOGIN_GUEST_ASK", [=] { answer(SignInMethod::Anonymous); },
        [=] { answer(SignInMethod::None); });
  }

  Routine logOut() {
    FirebaseAuthManager::SignOut();
    page_.show("Touch");
    onClick(page_.find("Touch"), [page = page_] { page.show("Touch", false); });
    co_await Until{[page = page_] { return !page.shown("Touch"); }};
  }

  Routine updatePatch() {
    const auto hosts = fileHosts();
    return Patch::update(hosts.empty() ? std::vector{options.server + "/patch"} : hosts, options.isOnDevice);
  }

  Routine load() {
    page_.setLayer(Layer::waiting);  // hides the lobby until it is ready
    isBusy_ = true;
    co_await updatePatch();
    Patch::updateRealTime();
    co_await GameManager::Connect();
    NetworkManager::SendServerlog("Usertrace", "SampleScene", platform::deviceId() + "*" + NetworkManager::country());
  }

  Routine leave() {
    co_await RealSeconds(0.1f);  // a new screen stutters at first
    for (float left = 1; left > 0; left -= Clock::tickSeconds / 0.3f) {
      page_.setAlpha(left);
      co_await NextTick();
    }
    destroy(page_);
  }

  Node page_, question_;
  bool isBusy_ = false;                       // true while the player has to wait
  SignInMethod method_ = SignInMethod::None;  // the player's choice
};

}  // namespace

void open(StartOptions options) {
  const auto title = create("TitleManager").add<Title>();
  title->options = std::move(options);
  ProcessButton::connections.SetupLogout = [=] {
    title->stopRoutines();
    ProcessButton::Onclick_close();
    if (ProcessButton::inBattle()) GameManager::TestLeaveBattle();
    ProcessButton::ChangeUI(ProcessButton::UI_STATE::none);  // so that the lobby is built again, perhaps in another language
    GameManager::leaveAccount();
    title->start(title->enter());
  };
  title->start(title->enter());
}

}  // namespace TitleManager
