#include "talk_box.h"

#include "core/game_data_lookups.h"
#include "core/text_manager.h"
#include "lobby/progression/guide_quest.h"
#include "pointer.h"
#include "ui/back_key.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"

using namespace GameDataManager;

namespace ProcessButton {
namespace {

void SetTutorialTaclkDice(int kind) {
  const Node card = TutorialTalkObject.find("Dice");
  card.show(kind != 0);
  if (kind == 0) return;
  card.sprite("Character", std::string(cell(diceTemplate_::icon, kind)));
  card.text("Label (1)", GetDiceTemplateData(kind, diceTemplate_::name));
  card.show("LegendDiceBorder", cell(diceTemplate_::grade, kind) == "4");
  const bool toy = cell(diceTemplate_::tribe, kind) == "0";
  card.show("IconHuman", toy);
  card.show("IconUnHuman", !toy);
}

// Shows a line until the next tap, but ignores a tap that comes too early.
// The back key works like a tap and has to be bound again each time.
void say(std::vector<TalkLine> lines, std::function<void()> then) {
  constexpr float reading = 0.4f;
  const Node back = TutorialTalkObject.find("Back");
  back.get<TouchArea>()->clicks.clear();
  AddOnClickEvent(back, [back] { BackKeyManager::SetBackKeyAction(back); });
  BackKeyManager::SetBackKeyAction(back);
  TutorialTalkObject.text("Talk/CharTalk1", TextManager::GetString(lines.front().textKey));
  SetTutorialTaclkDice(lines.front().die);
  lines.erase(lines.begin());
  UIManager::instance->after("talk", reading, [=] {
    onClick(back, [=] {
      if (!lines.empty()) return say(lines, then);
      destroy(TutorialTalkObject);
      if (then) then();
    });
  });
}

}  // namespace

void SetTutorialTalkObject(std::vector<TalkLine> lines, std::function<void()> then, Node about) {
  GuidQuestDestroy();
  destroy(TutorialTalkObject);
  TutorialTalkObject = GetPrefabs("Tutorial/CharTalk");
  if (about) TutorialTalkObject.get<Spotlight>()->turnTo(about);
  say(std::move(lines), std::move(then));
}

}  // namespace ProcessButton
