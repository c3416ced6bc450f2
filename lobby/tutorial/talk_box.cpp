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
void showLines(std::vector<TalkLine> lines, std::function<void()> onEnd) {
  constexpr float minReadingTime = 0.4f;
  const Node back = TutorialTalkObject.find("Back");
  back.get<TouchArea>()->clicks.clear();
  AddOnClickEvent(back, [back] { BackKeyManager::SetBackKeyAction(back); });
  BackKeyManager::SetBackKeyAction(back);
  TutorialTalkObject.text("Talk/CharTalk1", TextManager::GetString(lines.front().textKey));
  SetTutorialTaclkDice(lines.front().die);
  lines.erase(lines.begin());
  UIManager::instance->after("talk", minReadingTime, [=] {
    onClick(back, [=] {
      if (!lines.empty()) return showLines(lines, onEnd);
      destroy(TutorialTalkObject);
      if (onEnd) onEnd();
    });
  });
}

}  // namespace

void SetTutorialTalkObject(std::vector<TalkLine> lines, std::function<void()> onEnd, Node highlighted) {
  GuidQuestDestroy();
  destroy(TutorialTalkObject);
  TutorialTalkObject = GetPrefabs("Tutorial/CharTalk");
  if (highlighted) TutorialTalkObject.get<Spotlight>()->highlight(highlighted);
  showLines(std::move(lines), std::move(onEnd));
}

}  // namespace ProcessButton
