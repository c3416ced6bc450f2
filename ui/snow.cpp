// Snow in winter, for screens whose templates have with="Snow".
#include "core/sound_manager.h"
#include "engine/component.h"
#include "loaders.h"

namespace {

class Snow : public Component {
 public:
  void awake() override {
    if (SoundManager::lobbySound() == SoundType::BGM_Carrol)
      ProcessButton::GetProjectileEffectBase("Lobby_snow_lv01", node());
  }
};
const Registered<Snow> registered("Snow");

}  // namespace
