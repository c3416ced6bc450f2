// Stands for the dialogues of other companies where they have none. The player can also cancel there, or fail on purpose.
#pragma once
#include "engine/platform.h"

void askWhoYouAre(const identity::Kit& kit, identity::Kit::Done done);
