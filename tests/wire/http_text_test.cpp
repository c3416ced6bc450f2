#include "wire/http_text.h"

#include <gtest/gtest.h>

#include "wire/text.h"

TEST(Form, RoundTripsRecordedPost) {
  const std::string body = "User=u1&authkey=key&clientVersion=1.0.26&data=103%2C9%2C%2C&type=13&version=10";
  const wire::Form form{{"data", "103,9,,"}, {"type", "13"},     {"User", "u1"},
                        {"version", "10"},   {"authkey", "key"}, {"clientVersion", "1.0.26"}};
  EXPECT_EQ(wire::writeForm(form), body);
  EXPECT_EQ(wire::readForm(body), form);
  EXPECT_EQ(wire::readForm("data=a+b%0A%EA%B0%80&User="), (wire::Form{{"data", "a b\n가"}, {"User", ""}}));
  for (const char* broken : {"data", "data=%", "data=%4", "data=%zz", "a=1&a=2", "a=1&"})
    EXPECT_THROW(wire::readForm(broken), std::runtime_error) << broken;
}

TEST(Answer, RoundTripsRecordedReply) {
  const std::string text = "13,True,3|2,2,12#7#5#34#3$0,0,98500$111,,3$102,11,12#5$";
  const wire::Answer answer = wire::readAnswer(text + "\rnothing|$");
  EXPECT_EQ(answer.header, "13,True,3");
  ASSERT_EQ(answer.records.size(), 4u);
  EXPECT_EQ(answer.records[0].data, "12#7#5#34#3");
  EXPECT_EQ(answer.records[1].type, 0);
  EXPECT_EQ(answer.records[1].key, "0");
  EXPECT_EQ(answer.records[3].key, "11");
  EXPECT_EQ(wire::writeAnswer(answer), text);
}

TEST(Answer, StopsAtMalformedRecord) {
  const wire::Answer answer = wire::readAnswer("2,True|108$230,10,,u2#u3,x,y$12,,$one,,$0,0,5$|0,1,5$");
  ASSERT_EQ(answer.records.size(), 2u);
  EXPECT_EQ(answer.records[0].extra, "u2#u3");
  EXPECT_EQ(answer.records[0].extra2, "x");
  EXPECT_NE(answer.fault, "");
  EXPECT_TRUE(wire::readAnswer("").records.empty());
}

TEST(Answer, RejectsSeparatorsInFields) {
  for (const char* text : {"a,b", "a$b", "a|b", "a\rb"})
    EXPECT_THROW(wire::writeAnswer({"2,True", {{1, "0", text}}}), std::runtime_error) << text;
}

TEST(Text, EscapesSeparators) {
  EXPECT_EQ(wire::escape("a,b|!@#$%^&*()"), "a[c]b[s_1][s_2][s_3][s_4][s_5][s_6][s_7][s_8][s_9][s_0]");
  EXPECT_EQ(wire::unescape("[s_7][c][s_0]\\n[dq][x]"), "&,)\n\"[x]");
  EXPECT_EQ(wire::unescape(wire::escape("50% off, (really)!")), "50% off, (really)!");
}
