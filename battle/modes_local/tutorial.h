// The combat tutorial: what it holds back and how it goes on when the player has done as told.
#pragma once

class Character;

namespace tutorial {

bool holds();                                  // the battle waits for the player to read or do something
bool mayMerge(int targetKind);                 // in its first lessons not every merge is taken
bool merged(Character& target, int& newKind);  // goes on with the lesson, which may choose the new kind; false: no lesson
void lifeLost();

}  // namespace tutorial
