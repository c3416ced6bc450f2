// The castle and the great hall on the dice page: the chosen one strengthens the dice of its tribe in battle.
#pragma once
#include "engine/node.h"

namespace ProcessButton {

void bindCastles(Node page);                         // once, when the page is built
void SelectCastle();                                 // draws both, as the account says
void ChangeCattleBuffUpdate();                       // arrows on the dice of its tribe
void ChangeCattleBuffUpdateSound(int deckPage = 0);  // lets them light up; 0: the current page of the deck

}  // namespace ProcessButton
