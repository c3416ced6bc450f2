// The combat tutorial: two duels that teach. How far the player has come is remembered between battles; the board asks
// here what may be done already, and tells when it was.
#pragma once

class Battle_single;
class Character;

namespace tutorial {

bool holds();                                  // the battle waits for the player to read or do something
bool merged(Character& target, int& newKind);  // goes on with the lesson, which may choose the new kind; false: no lesson
void lifeLost();

// For the duel
void open(Battle_single& battle);   // its panels, when this battle teaches
void greet(Battle_single& battle);  // before the first monster
void waveBegan(Battle_single& battle);
void update(Battle_single& battle);        // each tick that is not held
void explainRunes(Battle_single& battle);  // the first battle with some stands still until a die is summoned
void wait();                               // each tick that is held
void placeSummon(int& tile, int& slot);
bool mayAct();
bool mayMerge();
bool mayFire();
void fired();
bool mayPowerUp();
void poweredUp();
void ended(Battle_single& battle);

}  // namespace tutorial
