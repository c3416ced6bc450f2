#include "engine/touch.h"
#include "lobby.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"

namespace ProcessButton {
namespace {

// Shows a ring where a finger touches the screen, except in the main battle modes.
class TouchRings : public Component {
 public:
  void update() override {
    using enum UI_STATE;
    constexpr std::array modesWithoutRings{battle_single, battle_pvp, battle_coop, battle_totalwar, battle_randomtotalwar};
    const auto touch = Touch::beganThisTick() ? Touch::firstFinger() : std::nullopt;
    if (!touch) return;
    tappedPlace = *touch / unitsPerWorld;
    if (std::ranges::count(modesWithoutRings, curUIState) > 0) return;
    const Node ring = GetProjectileEffectBase("ButtonFX_a01", node());
    ring.placeWorld(tappedPlace);
    destroy(ring, 0.4f);
  }
};

const LobbyPage starts{UI_STATE::lobby, {.built = [](Node) {
                         if (!uiRoot().get<TouchRings>()) uiRoot().add<TouchRings>();
                       }}};

}  // namespace
}  // namespace ProcessButton
