#pragma once
#include <gtest/gtest.h>

#include "tests/modes_local/local_battles.h"

struct LocalBattleTest : testing::Test, LocalBattles {};
