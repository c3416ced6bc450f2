// Replaces the sign-in dialogues of other companies, which desktops don't have. Can also simulate a cancelled or failed one.
#pragma once
#include "engine/platform.h"

void askForIdentity(const identity::Provider& provider, identity::Provider::Done done);
