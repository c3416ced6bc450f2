#include "emoticons.h"

#include "battle/base/battle_manager.h"
#include "battle_chat.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/signed_in.h"
#include "core/sound_manager.h"
#include "engine/format.h"
#include "engine/sprite.h"
#include "engine/tween.h"
#include "engine/widget.h"
#include "net/messages.h"
#include "ui/click_binding.h"
#include "ui/requests.h"
#include "ui/rewards.h"

using namespace GameDataManager;

namespace {

constexpr float animationSeconds = 2;

Routine showBriefly(Node display, Node picture, Node button, int emoticon) {
  button.hide();
  display.show();
  restartTweens(display);
  ProcessButton::playEmoticon(picture, emoticon);
  const OnScopeExit over([=] {
    display.hide();
    button.show();
  });
  co_await Seconds(animationSeconds);
}

// Shows the animation instead of the still picture.
Routine showAnimation(Node animation, Ref<Sprite> still) {
  still->setColor({255, 255, 255, 0});
  const OnScopeExit over([still] {
    if (still) still->setColor({});
  });
  co_await Seconds(animationSeconds);
  destroy(animation);
}

void receive(const GameManager::Message& message) {
  if (!message.user.empty() && !message.data.empty())
    ProcessButton::showEmoticon(message.user == FileManager::id, parseInt(message.data));
}
const GameManager::Messages messages{{GameManager::BT_battle::sendEmoticon, receive}};

}  // namespace

namespace ProcessButton {

bool ownsEmoticon(int emoticon) {
  constexpr int free = 5;
  return emoticon <= free || playerinfo::Data_int[playerinfo::ST_characterdata_int::isPremiumEmoticon] > 0;
}

void playVoice(int emoticon) {
  const int voice = number(emoticon_::soundIndex, emoticon);
  if (voice >= 500 && voice <= 1000) SoundManager::PlayDoubleVoice(SoundType(voice));
}

void drawEmoticon(Node picture, int emoticon) {
  clear(picture);
  GameManager::SetSpriteAndNameForReactionReward({wire::goodsType::emoticon, emoticon}, {.Obj = picture});
}

void playEmoticon(Node picture, int emoticon) {
  drawEmoticon(picture, emoticon);
  if (number(emoticon_::isAnim, emoticon) == 0) return;
  constexpr float size = 130;  // of the animation
  const Node animation = instantiate("Emoticon/" + std::string(cell(emoticon_::icon, emoticon)), picture);
  const auto still = picture.get<Sprite>();
  animation.scaleTo(still->size().x / size);
  animation.add<Component>()->start(showAnimation(animation, still));
}

void SetEmoticonButtonInBattle(Node screen, bool live) {
  ProcessButton::onClick(screen.findOptional("Player/ChatIcon/BtnEmoticon"),
                         [screen] { ShowBattleChat(!screen.shown("Chat")); });
  const Node own = screen.findOptional("Player/PlayerEmoticon"), panel = own.findOptional("EmoticonContent");
  if (!panel) return;
  int emoticon = 0;
  for (const Node choice : panel.find("Scroll View/Grid").children()) {
    drawEmoticon(choice, ++emoticon);
    choice.show(ownsEmoticon(emoticon));
    ProcessButton::onSilentClick(choice, [=] {
      panel.hide();
      if (live) SendServerTCP(Totalpacket_type_battle::pt_SendEmoticon, std::to_string(emoticon));
      else showEmoticon(true, emoticon);
    });
  }
  if (!ownsEmoticon(emoticon)) {  // one line is enough
    constexpr float line = 126;
    panel.place(panel.position() - Vec2{0, line});
    panel.find("Pane").get<Widget>()->resize({664, line + 20});
  }
  ProcessButton::onClick(panel.find("Back"), [panel] { panel.hide(); });
  ProcessButton::onClick(own.find("BtnEmoticon"), [panel] { panel.show(); });
}

void showEmoticon(bool isme, int emoticon) {
  const Node screen = BattleMode::current ? BattleManager::instance->battleObj : Node();
  const Node display = screen.findOptional(isme ? "Player/PlayerEmoticon/GiveEmoticon" : "Enemmy/EnemyEmoticon");
  if (!display) return;
  playVoice(emoticon);
  if (display.shown()) return;
  const Node button = isme ? screen.find("Player/PlayerEmoticon/BtnEmoticon") : Node();
  BattleMode::current->start(
      showBriefly(display, display.find(isme ? "PresentEmoticon" : "EmoticonToYou"), button, emoticon));
}

}  // namespace ProcessButton
