// The result of co-op, with the computer or a live partner: keys for the stages reached. The server says how many; extra
// uses of the same result multiply them.
#pragma once
#include "battle/board/player.h"
#include "battle/results/fight.h"
#include "engine/state.h"

class CoopResult : public Component {
 public:
  inline static Ref<CoopResult> instance;                      // the open one
  inline static void (*saveDeck)(Ref<player> side) = nullptr;  // offers to keep the board for the punitive war

  // `room` tells the server which battle it was: "False#", or "True#" and the room.
  static Ref<CoopResult> open(const player& me, const player& partner, int stages, std::string_view room, bool isTutorial);
  static fight::Result reported(const player& partner, int stages, std::string_view room);
  Own<std::function<void()>> onLeave;
  void claim();  // the player goes: the server pays

  int checkCount = 0;  // extra uses that the player wants
  void BtnPlus();
  void BtnMinus();
  void UpdateGetKey();
  void showKeys(int keys, int bonus);
  void paid(int keys, int bonus);  // the server has answered

  void awake() override;
  void onDestroy() override;

 private:
  int mostUses() const;  // extra ones
  void showMarks();
  int stages_ = 0, keys_ = 0;
  bool isTutorial_ = false, isPaid_ = false;
};

namespace ProcessButton {
inline PerLogin<std::vector<int>> buffPickList;  // the kinds of dice that pay more keys this week
bool isOfTheWeek(int die);                       // also when it has awakened
}  // namespace ProcessButton

namespace GameManager {
inline PerLogin<int> waveFinishCardCount;  // keys won that the lobby has not shown yet
}
