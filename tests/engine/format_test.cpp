#include "engine/format.h"

#include <gtest/gtest.h>

#include "engine/date.h"

TEST(Format, FormatsNumbers) {
  struct {
    TextValue value;
    const char *format, *text;
  } cases[] = {
      {1234567, "", "1234567"},
      {-5, "", "-5"},
      {std::numeric_limits<int64_t>::min(), "", "-9223372036854775808"},
      {true, "", "True"},
      {"text", "N2", "text"},
      {1.5f, "", "1.5"},
      {10.f, "", "10"},
      {0.1f, "", "0.1"},
      {1.f / 3, "", "0.3333333"},
      {1.0 / 3, "", "0.333333333333333"},
      {1e7f, "", "1E+07"},
      {12345678.f, "", "1.234568E+07"},
      {0.0001f, "", "0.0001"},
      {0.00001f, "", "1E-05"},
      {-0.f, "", "0"},
      {1234567, "N0", "1,234,567"},
      {1234.5, "N2", "1,234.50"},
      {-1234, "N1", "-1,234.0"},
      {999, "N0", "999"},
      {8.5, "F0", "9"},
      {-2.5, "F0", "-3"},
      {0.5, "F0", "1"},
      {0.4, "F0", "0"},
      {-0.4, "F0", "0"},
      {1.005, "F2", "1.01"},
      {99.96f, "F1", "100.0"},
      {0.06, "F1", "0.1"},
      {0.004, "F1", "0.0"},
      {1.5, "f2", "1.50"},
      {7, "D2", "07"},
      {123, "D2", "123"},
      {-7, "D3", "-007"},
      {0.5, "0.##", "0.5"},
      {12.0, "0.##", "12"},
      {12.345, "0.##", "12.35"},
      {0.25f, "0.#", "0.3"},
      {1.0, "0.0#", "1.0"},
      {1000000, "#,##0", "1,000,000"},
      {0, "#,##0", "0"},
      {5, "000", "005"},
      {12.5, "+0.#%", "+12.5%"},
      {5, "Nx", "5"},
      {5, "?", "5"},
      {5, "N999", "5"},
  };
  for (auto& c : cases) EXPECT_EQ(toText(c.value, c.format), c.text) << c.format;
}

TEST(Format, FillsPlaceholders) {
  EXPECT_EQ(formatText("{1}: {0:N0} of {0}", 1500, std::string("gold")), "gold: 1,500 of 1500");
  EXPECT_EQ(formatText("{0} and {1}.", "one"), "one and .");
  EXPECT_EQ(formatText("surplus", 1, 2), "surplus");
  EXPECT_EQ(formatText("{{0}} {x} {0 {-1} } {", 1), "{0} {x} {0 {-1} } {");
}

TEST(Format, RejectsPartialNumbers) {
  EXPECT_EQ(readInt(" +12 "), 12);
  EXPECT_EQ(readInt("-2147483648"), std::numeric_limits<int>::min());
  EXPECT_EQ(readFloat("1.5E+3"), 1500.f);
  EXPECT_EQ(readBool("fAlse"), false);
  for (const char* wrong : {"", " ", "1x", "2147483648", "1.5", "+-1", "1,000"}) EXPECT_FALSE(readInt(wrong)) << wrong;
  for (const char* wrong : {"", "nan", "inf", "1e99", "."}) EXPECT_FALSE(readFloat(wrong)) << wrong;
  EXPECT_THROW(parseLong("gold"), std::runtime_error);
  EXPECT_THROW(parseBool("1"), std::runtime_error);
}

TEST(Format, SplitKeepsEmptyParts) {
  EXPECT_EQ(split("", ','), std::vector<std::string_view>{""});
  EXPECT_EQ(split(",a,,b,", ','), (std::vector<std::string_view>{"", "a", "", "b", ""}));
  EXPECT_EQ(join(split(",a,,b,", ','), '#'), "#a##b#");
  EXPECT_EQ(join(std::array{1, 20}, '*', [](int number) { return number / 2.f; }), "0.5*10");
}

TEST(Format, SaturatesNumbersOutOfRange) {
  EXPECT_EQ(saturate<int>(-1.9), -1);
  EXPECT_EQ(saturate<int>(3e9), std::numeric_limits<int>::max());
  EXPECT_EQ(saturate<int64_t>(-1e30), std::numeric_limits<int64_t>::min());
  EXPECT_EQ(saturate<int>(std::nan("")), 0);
}

TEST(Date, FormatsAndParsesDates) {
  int64_t date = dateFrom({.year = 2024, .month = 2, .day = 29, .hour = 15, .minute = 4, .second = 5, .millisecond = 60});
  struct {
    const char *format, *text;
  } cases[] = {{"yyyy-MM-dd HH:mm:ss", "2024-02-29 15:04:05"},
               {"yyyyMMdd hh:mm:ss", "20240229 03:04:05"},
               {"yyyyMMddHHmm", "202402291504"},
               {"yy.M.d H:m:s.fff", "24.2.29 15:4:5.060"},
               {"yyyy-MM-dd HH:mm:ss | ", "2024-02-29 15:04:05 | "}};
  for (auto& c : cases) EXPECT_EQ(formatDate(date, c.format), c.text);
  EXPECT_EQ(dateParts(date).weekday, 4);
  EXPECT_EQ(dateFrom({.year = 2023, .month = 14, .day = 30}), dateFrom({.year = 2024, .month = 3, .day = 1}));

  int64_t minute = date - date % minuteMs;
  EXPECT_EQ(readDate("202402291504", "yyyyMMddHHmm"), minute);
  EXPECT_EQ(readDate("2024-02-29 15:04"), minute);
  EXPECT_EQ(readDate("2024/2/29T15:04:05.06"), date);
  EXPECT_EQ(readDate("1969-12-31"), -dayMs);
  for (const char* wrong : {"", "2023-02-29", "2024-13-01", "2024-02-29 24:00", "2024-02-29 1", "2024-02-29x", "soon"})
    EXPECT_FALSE(readDate(wrong)) << wrong;
  EXPECT_FALSE(readDate("20240229150", "yyyyMMddHHmm"));
  EXPECT_THROW(parseDate("soon"), std::runtime_error);
}

TEST(Date, FormatsAndParsesTimeSpans) {
  int64_t span = dayMs + 2 * hourMs + 3 * minuteMs + 4 * secondMs;
  struct {
    int64_t span;
    const char *format, *text;
  } cases[] = {{span, "HH:mm:ss", "26:03:04"},
               {span, "d.hh:mm", "1.02:03"},
               {span, "mm\\:ss", "03:04"},
               {25 * secondMs, "%s", "25"},
               {-5, "HH:mm:ss", "00:00:00"}};
  for (auto& c : cases) EXPECT_EQ(formatSpan(c.span, c.format), c.text);
  EXPECT_EQ(readSpan("1.02:03:04"), span);
  EXPECT_EQ(readSpan("26:03:04"), span);
  for (const char* wrong : {"", "5", "1.", "00:61:00", "x"}) EXPECT_FALSE(readSpan(wrong)) << wrong;
}
