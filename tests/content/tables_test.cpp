#include <gtest/gtest.h>

// check_tables.py prints each fault with its table and row.
TEST(Tables, AreCompleteAndTextsExist) { EXPECT_EQ(std::system("python3 tests/content/check_tables.py"), 0); }
