// The combat tutorial: two duels with lessons. The player's progress is stored between battles. The board asks here whether
// an action is allowed, and reports it when it is done.
#pragma once

class Battle_single;
class Character;

namespace tutorial {

bool isPaused();                                 // the battle waits for the player to read or do something
bool onMerged(Character& target, int& newKind);  // continues a merge lesson, which chooses the kind; false: there is none
void onLifeLost();

// For the duel
void open(Battle_single& battle);       // creates the lesson's panels, if this battle has a lesson
void showIntro(Battle_single& battle);  // before the first monster
void onWaveBegan(Battle_single& battle);
void update(Battle_single& battle);        // each tick, except while a lesson pauses the battle
void explainRunes(Battle_single& battle);  // pauses the first battle with runes until the player summons a die
void updatePaused();                       // each tick while a lesson pauses the battle
void adjustSummon(int& tile, int& slot);
bool canAct();
bool canMerge();
bool canFireSkill();
void onSkillFired();
bool canPowerUp();
void onPoweredUp();
void onEnded(Battle_single& battle);

}  // namespace tutorial
