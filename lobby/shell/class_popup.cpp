#include "class_popup.h"

#include "act_map.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/button.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "lobby.h"
#include "lobby/tutorial/further_lessons.h"
#include "net/reactions.h"
#include "popup_queue.h"
#include "status_bar.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/windows.h"

namespace ProcessButton {
namespace {

void open(SoundType sound, int preClass, int nextClass) {
  SoundManager::Play(sound);
  openWindow(ClassPopup, "DicePopUp/ClassPopUp", OpenListPopupInLobby);
  ClassPopup.sprite("ClassUpDown/ClassChange/ClassBefore", Util::medalOf(preClass));
  ClassPopup.sprite("ClassUpDown/ClassChange/NextClass", Util::medalOf(nextClass));
}

// True if the new class also changes the card boxes. They grow only up to a certain class.
bool changesCardBoxes(int nextClass) {
  return nextClass <= parseInt(GameDataManager::cell(GameDataManager::systemDataTemplateID_::CardRewardClassLimit, 1));
}

// Empties the gauge on the lobby's page, followed by its shine, when a new class begins.
Routine UserClassupEffect(Node gauges) {
  constexpr float speed = 0.7f, shineStart = 0.7f;
  const auto gauge = gauges.find("Gage").get<ProgressBar>(), shine = gauges.find("DecreaseGage").get<ProgressBar>();
  gauges.show("ClassUpEffect");
  gauge->set(1);
  shine->set(1);
  while (shine->value() > 0) {
    co_await NextTick();
    gauge->set(gauge->value() - speed * Clock::tickSeconds);
    if (gauge->value() <= shineStart) shine->set(shine->value() - speed / 2 * Clock::tickSeconds);
  }
  gauges.show("ClassUpEffect", false);
  GameManager::UpdateUserInfo(true);
}

void userclassup(const std::vector<std::string_view>& values) {
  const int direction = parseInt(values[0]), before = parseInt(values.at(1)), now = parseInt(values.at(2));
  using playerinfo::Data_int, playerinfo::ST_characterdata_int;
  const Node page = lobbyPage(UI_STATE::lobby);
  if (page && Data_int[ST_characterdata_int::highTrophy] == Data_int[ST_characterdata_int::trophy])
    lobby()->start(UserClassupEffect(page.find("LobbyMenu/GageBack")));
  if (direction == 1) {
    AddListPopupInLobby([=] { ClassUpPopup(before, now); }, true);
    GameManager::isNewActPending = now <= GameDataManager::number(GameDataManager::systemDataTemplateID_::ActMax, 1);
    if (GameManager::isNewActPending) AddListPopupInLobby(GameManager::NextStageUp_Update);
    if (now == GameDataManager::number(GameDataManager::systemDataTemplateID_::TutorialReward, 6)) PlayTutorialCastleEvent();
  }
  if (direction == -1) AddListPopupInLobby([=] { ClassDownPopup(before, now); });
  SetIsEventPopup();
}

const GameManager::Reactions reactions{{wire::ReactionType::userclassup, userclassup}};

}  // namespace

void ClassUpPopup(int preClass, int nextClass) {
  if (ClassPopup) return;
  open(SoundType::Class_Up, preClass, nextClass);
  ClassPopup.text("PopUpBase/PopUpText/Up", formatText(TextManager::GetString("UI_ClassPopup_UpText"), nextClass));
  ClassPopup.show("PopUpBase/PopUpText/Up (1)", changesCardBoxes(nextClass));
}

void ClassDownPopup(int preClass, int nextClass) {
  if (ClassPopup) return;
  open(SoundType::Class_Down, preClass, nextClass);
  for (const char* upPart :
       {"ClassUpDown/Class/Up", "ClassUpDown/ClassChange/ClassUpfx", "ClassUpDown/ClassChange/NextClass/Sprite (2)",
        "PopUpBase/PopUpText/Up", "PopUpBase/PopUpText/Up (1)"})
    ClassPopup.show(upPart, false);
  for (const char* downPart : {"ClassUpDown/Class/Down", "PopUpBase/PopUpText/Down"}) ClassPopup.show(downPart);
  ClassPopup.show("PopUpBase/PopUpText/Down (1)", changesCardBoxes(nextClass));
  for (const char* arrow : {"ClassUpDown/ClassChange/Next/Arrow2", "ClassUpDown/ClassChange/Next/Arrow2/Arrow2 (1)"})
    ClassPopup.color(arrow, parseColor("EE3A52"));
}

}  // namespace ProcessButton
