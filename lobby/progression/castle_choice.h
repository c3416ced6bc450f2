// The castle and the great hall on the dice page: the chosen one strengthens the dice of its tribe in battle.
#pragma once
#include "engine/node.h"

namespace ProcessButton {

void bindCastles(Node page);                         // once, when the page is built
void SelectCastle();                                 // draws both, with the account's choice
void ChangeCattleBuffUpdate();                       // marks the dice that the chosen castle strengthens
void ChangeCattleBuffUpdateSound(int deckPage = 0);  // lights up these dice, with a sound; 0: current deck page

}  // namespace ProcessButton
