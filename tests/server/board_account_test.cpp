#include "server/board_account.h"

#include <gtest/gtest.h>

TEST(BoardAccount, RejectsWhatThePlayerCannotAfford) {
  server::BoardAccount board;
  board.sp = 115;
  EXPECT_TRUE(board.summon());  // costs 10; the next one will cost 20
  board.levelUp(2, 2);          // costs 100
  EXPECT_EQ(board.powerLevels[2], 2);
  EXPECT_FALSE(board.summon());
  board.levelUp(2, 3);
  EXPECT_EQ(board.powerLevels[2], 2);
  EXPECT_EQ(board.sp, 5);
  EXPECT_EQ(board.price, 20);
  EXPECT_EQ(board.purchases, 2);

  board.earn(41, 0);  // more SP than possible at this time
  EXPECT_EQ(board.sp, 5);
  board.earn(41, 1);
  EXPECT_EQ(board.sp, 46);
}
