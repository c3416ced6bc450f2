// The result of a co-op battle, with a computer or live partner. The server pays keys for the stages reached. VIP players
// can spend more tickets on the same result to multiply them.
#pragma once
#include "battle/board/player.h"
#include "battle/results/fight.h"
#include "engine/state.h"

class CoopResult : public Component {
 public:
  inline static Ref<CoopResult> instance;                      // the open one
  inline static void (*saveDeck)(Ref<player> side) = nullptr;  // offers to save the board for the punitive war

  // `room` tells the server which battle it was: "False#" with a computer partner, otherwise "True#" and the room.
  static Ref<CoopResult> open(const player& me, const player& partner, int stages, std::string_view room, bool isTutorial);
  static fight::Result makeReport(const player& partner, int stages, std::string_view room);
  NotCopied<std::function<void()>> onLeave;
  void claim();  // asks the server for the keys, when the player leaves

  int checkCount = 0;  // extra tickets that the player wants to spend
  void BtnPlus();
  void BtnMinus();
  void UpdateGetKey();
  void showKeys(int keys, int bonus);
  void onPaid(int keys, int bonus);  // shows the server's answer

  void awake() override;
  void onDestroy() override;

 private:
  int maxExtraUses() const;  // how many extra tickets can be spent
  void updateEventMarks();
  int stages_ = 0, keys_ = 0;
  bool isTutorial_ = false, isPaid_ = false;
};

namespace ProcessButton {
inline PerLogin<std::vector<int>> buffPickList;  // the kinds of dice that pay more keys this week
bool isDieOfTheWeek(int die);                    // also true for awakened forms
}  // namespace ProcessButton

namespace GameManager {
inline PerLogin<int> waveFinishCardCount;  // keys won that the lobby has not shown yet
}
