#include "guild_terms.h"

#include "core/game_data.h"
#include "engine/format.h"
#include "engine/text_input.h"
#include "ui/click_binding.h"

namespace {

const Registered<GuildTerms> registered("GuildTerms");

constexpr std::array types{"Public", "Private", "Invite"};

}  // namespace

void GuildTerms::awake() {
  for (size_t i = 0; i < types.size(); ++i)
    ProcessButton::onClick(node().find(types[i]), [this, i] { choose(std::to_string(i)); });
  for (const auto& [arrow, direction] : {std::pair("Left", -1), std::pair("Right", 1)})
    node().find(arrow).get<TouchArea>()->onPress = [this, direction](bool down) { press(direction, down); };
  node().find("Input").get<TextInput>()->onChange = [this] { typed(); };
}

void GuildTerms::set(std::string_view type, int trophies) {
  choose(type);
  show(trophies);
}

void GuildTerms::choose(std::string_view type) {
  type_ = type;
  for (size_t i = 0; i < types.size(); ++i) node().show(std::string(types[i]) + "/On", type_ == std::to_string(i));
}

void GuildTerms::show(int trophies) {
  trophies_ = trophies;
  node().find("Input").get<TextInput>()->set(std::to_string(trophies));
}

void GuildTerms::typed() {
  constexpr int maxTrophies = 40000;
  const auto input = node().find("Input").get<TextInput>();
  trophies_ = std::clamp(readInt(input->value()).value_or(0), 0, maxTrophies);
  if (!input->value().empty()) input->set(std::to_string(trophies_));
}

void GuildTerms::step(int amount) {
  show(std::clamp(trophies_ + amount, 0,
                  GameDataManager::number(GameDataManager::systemDataTemplateID_::changeGuildName, 4)));
}

void GuildTerms::press(int direction, bool down) {
  if (down == held_) return;
  held_ = down;
  if (down) {
    stepped_ = false;
    start(repeatSteps(direction, firstPause));
    return;
  }
  stopRoutines();
  if (!stepped_) step(direction);
}

// Speeds up while the arrow is held: ten steps of 1, four of 11, then steps of 51.
Routine GuildTerms::repeatSteps(int direction, int pause) {
  constexpr int minPause = 2;
  while (true) {
    co_await RealSeconds(float(pause) / 100);
    stepped_ = true;
    step(direction * (pause == minPause ? 51 : pause > 0 && pause <= 10 ? 11 : 1));
    pause = pause == 0 ? 30 : std::max(pause - 2, minPause);
  }
}
