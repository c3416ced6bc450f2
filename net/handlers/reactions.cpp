#include "net/reactions.h"

#include "core/sound_manager.h"
#include "engine/format.h"
#include "engine/registry.h"
#include "net/answers.h"
#include "ui/message_box.h"

namespace GameManager {
namespace {

using Values = std::vector<std::string_view>;

Registry<Reactions::Handler>& all() {
  static Registry<Reactions::Handler> all("reaction");
  return all;
}

void showReaction(const Record& record) { react(ReactionType(parseInt(record.key)), record.data); }
const Records records{{BT_::showReaction, showReaction}};

void sound(const Values& values) { SoundManager::Play(parseInt(values[0])); }

void dicemessagebox(const Values& values) { ProcessButton::DiceMessageBox(values[0], values.at(1)); }

const Reactions reactions{{ReactionType::sound, sound}, {ReactionType::dicemessagebox, dicemessagebox}};

}  // namespace

Reactions::Reactions(std::initializer_list<std::pair<ReactionType, Handler>> reactions) {
  for (const auto& [type, react] : reactions) all().add(int(type), react);
}

void react(ReactionType reaction, std::string_view data) {
  if (const auto* found = all().find(int(reaction))) (*found)(split(data, '#'));
}

}  // namespace GameManager
