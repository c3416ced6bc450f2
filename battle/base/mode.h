// What every battle mode answers, so that the board and the monsters need not know which one runs.
#pragma once
#include "engine/component.h"

class Character;
class Monster;
struct Side;

class BattleMode : public Component {
 public:
  static constexpr Order order = Order::controller;
  enum class Button { attack = 1, deck_character_levelup, finish1, finish2, auto_, end };
  Node resultobj;  // the result while it is shown

  virtual Ref<Side> side(bool isme) const = 0;                  // none where the mode has no such side
  virtual Node getcombattileobj(bool isme, int index) const;    // the place of a tile, 0 to 14, on the screen
  virtual std::vector<Node> getcombatdeckobj(bool isme) const;  // the five deck slots of a side

  virtual void updateDeckDiceinfo() {}  // SP changed: prices and buttons
  virtual void UpdateDeckDicePowerUpState() {}
  // Summons, powers up or fires, for the player and the computer alike. False: it did not take place.
  virtual bool onbutton(bool isme, Button button, int value, bool isDrag, bool isCheckOver);

  virtual void combineMonster(Node, Node) {}  // total war has a merge of its own: dragged die, target
  virtual bool merges(const Character&, const Character&) const { return true; }  // beside the rule of all battles

  virtual bool live() const { return false; }        // a peer simulates the same battle: actions go through the server
  virtual bool diceStop() const { return false; }    // the battle is decided: dice end their work
  virtual bool fieldStops() const { return false; }  // monsters and projectiles stand still or end
  virtual bool turned() const { return true; }       // the other board is turned; else its rows are flipped
  Vec2 mirrored(Vec2 place) const {
    return turned() ? Vec2{} - place : Vec2{place.x, -place.y};
  }  // on the other monster zone
  virtual bool below(bool isme) const { return isme; }           // that board lies below, as it is drawn
  virtual void giveUp() {}                                       // the player surrenders
  virtual void bossEntered(bool) {}                              // the boss of that side stands on its path
  virtual void lifeLost() {}                                     // a side lost lives: does the battle end?
  virtual bool lessonWaits() const { return false; }             // the player reads, or must do something: all stands still
  virtual bool lessonMerged(Character&, int&) { return false; }  // of the target and its new kind, which a lesson may choose
  // A monster was killed (0 lives) or got through: SP, lives and what it means for the stage. Takes it off the field.
  virtual void monsterGone(Monster& monster, int lives) = 0;

  // The mode of the battle that runs; none between battles.
  inline static Ref<BattleMode> current;
};
