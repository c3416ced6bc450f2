#include <gtest/gtest.h>

#include "wire/daily_offer.h"
#include "wire/laid_object.h"
#include "wire/listed_quest.h"
#include "wire/saved_deck.h"
#include "wire/set_up.h"

namespace {

template <class Record>
std::string roundTrip(const std::string& text, char separator) {
  return record::write(record::read<Record>(text, separator), separator);
}

// These formats must not change: stored accounts and other versions of the game use them.
TEST(Records, RoundTripUnchanged) {
  const std::string skins = "7_4_120_0_30#0_1_0_0_0#0_1_0_0_0#0_1_0_0_0#0_1_0_0_0",
                    setUp = "6|4|2|1|3|1|4|1|5|1|109|100|20|30|0|0|0|0|0|5|Mira|15|8|2|1|3_2#5_2|" + skins +
                            "|1500|0.12|0|1.5|3|67|1_2_3_4_5_6_7_8|0&1#2",
                    computer =
                        "ai|Ember|2|90|1|109|6|4|7|1|0|0|0|2|1|0|1|0|0|0|3|1|0|1|0|0|0|4|1|0|1|0|0|0|5|1|0|1|0|0|0|"
                        "0#1*0#2*0#3|1|" +
                        skins + "|1500|7|3||0.5|0|0|3|####|0";
  EXPECT_EQ(roundTrip<wire::SetUp>(setUp, '|'), setUp);
  EXPECT_EQ(roundTrip<wire::ComputerPlayer>(computer, '|'), computer);
  EXPECT_EQ(
      record::write(record::read<wire::SetUp>(setUp, '|').peerFields(), '|'),
      "2|109|6|4|2|1|3|1|4|1|5|1|100|20|30|0|0|0|0|0|5|3_2#5_2|" + skins + "|1500|0.12|0|1.5|3|67|1_2_3_4_5_6_7_8|0&1#2");
  EXPECT_EQ(roundTrip<wire::DailyOffer>("4*1*4*2*30", '*'), "4*1*4*2*30");
  for (const std::string quest : {"1*3*200", "0*7*0*12"}) EXPECT_EQ(wire::ListedQuest::read(quest).text(), quest);
  const std::string mine = "Mine02#True`12`False`9999`0.5`-123.4568`88`1500`0`1E-05`2`300`0`0`None`";
  EXPECT_EQ(wire::LaidObject::read(mine).text(), mine);
  EXPECT_EQ(record::write(wire::SavedDeck(), '&'),
            "2020-01-01&0#0#0*0#0#0*0#0#0*0#0#0*0#0#0&0#0*0#0*0#0*0#0*0#0*0#0*0#0*0#0*0#0*0#0*0#0*0#0*0#0*0#0*0#0&"
            "-1#0#0#0#0*-1#0#0#0#0*-1#0#0#0#0&0#0#0#0#0#0#0#0#0#0");
}

TEST(Records, ReadWholeRejectsMissingFields) {
  wire::DailyOffer offer;
  EXPECT_FALSE(record::readWhole(split(std::string_view("4*1*4*2"), '*'), offer));
  EXPECT_EQ(offer.row, 0);
  EXPECT_THROW(wire::LaidObject::read("Mine#True`12`False"), std::runtime_error);
}

}  // namespace
