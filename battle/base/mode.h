// The interface of all battle modes: the board and the monsters don't need to know which one is running.
#pragma once
#include "engine/component.h"

class Character;
class Monster;
struct Side;

class BattleMode : public Component {
 public:
  static constexpr Order order = Order::controller;
  enum class Button { attack = 1, deck_character_levelup, finish1, finish2, auto_, end };
  Node resultobj;  // the result screen while it is open

  virtual Ref<Side> side(bool isme) const = 0;                  // none if the mode has no such side
  virtual Node getcombattileobj(bool isme, int index) const;    // the screen object of a tile, 0 to 14
  virtual std::vector<Node> getcombatdeckobj(bool isme) const;  // the five deck slots of a side

  virtual void updateDeckDiceinfo() {}          // updates the deck, all prices and the SP
  virtual void UpdateDeckDicePowerUpState() {}  // updates only the prices of power-ups
  // Summons, powers up or fires a skill, for the player or the computer. Returns false if that wasn't possible.
  virtual bool onbutton(bool isme, Button button, int value, bool isDrag, bool isCheckOver);

  virtual void combineMonster(Node, Node) {}  // total war has its own way to merge: dragged die, target
  virtual bool canMerge(const Character&, const Character&) const { return true; }  // an extra condition for merging

  // True if another machine simulates the same battle: then actions go through the server.
  virtual bool isLive() const { return false; }
  virtual bool areDiceStopped() const { return false; }  // the battle is decided: dice stop acting
  virtual bool isFieldStopped() const { return false; }  // monsters stop, and projectiles disappear
  // True if the other side's board is rotated by 180 degrees; false if its rows are flipped.
  virtual bool isOtherBoardRotated() const { return true; }
  // The same place in the other side's monster zone.
  Vec2 mirrored(Vec2 place) const { return isOtherBoardRotated() ? Vec2{} - place : Vec2{place.x, -place.y}; }
  virtual bool isAtBottom(bool isme) const { return isme; }  // that side's board is drawn at the bottom
  virtual void giveUp() {}                                   // the player surrenders
  virtual void onBossEntered(bool) {}                        // that side's boss has started on its path
  virtual void onLifeLost() {}                               // a side has lost lives; the battle may be over
  // True while a lesson pauses the battle until the player has read or done something.
  virtual bool isPausedByLesson() const { return false; }
  // When two dice merge, a lesson may set the new kind. Returns true if it did; it then also charges a special skill itself.
  virtual bool lessonChoosesKind(Character&, int&) { return false; }
  // Handles a monster that was killed (0 lives) or got through: SP, lives, the stage. Removes the monster from the field.
  virtual void onMonsterGone(Monster& monster, int lives) = 0;

  // The mode of the running battle; none between battles.
  inline static Ref<BattleMode> current;
};
