// The guild store, where members spend the guild points they have earned.
#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "guild.h"
#include "lobby/store/offer_card.h"
#include "lobby/store/offers.h"
#include "ui/ask_popup.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "ui/rewards.h"
#include "ui/windows.h"

using namespace GameDataManager;
using TextManager::GetString;

namespace ProcessButton {
namespace {

Window GuildStore{Lasts::page};

std::string points() {
  return Util::getdataparse(*GameManager::MyGuildUserInfo, int(wire::ST_Guildmember::myguildpoint), '#');
}

// Returns how often the player has bought an item; empty if the server doesn't sell it.
std::string bought(int row) {
  const auto& counts = playerinfo::Data_string[playerinfo::ST_characterdata_string::binary_GuildStore];
  return Util::getdataparse(counts, number(guildstore_::Index, row), '#');
}

Offer offerOf(int row, const std::string& limit) {
  Offer offer{.goods = goodsIn(guildstore_::rewardtype, row),
              .price = goodsIn(guildstore_::pricetype, row),
              .limit = limit,
              .request = Totalpacket_type::buyGuildStore,
              .index = std::string(cell(guildstore_::Index, row))};
  describe(offer);
  return offer;
}

void draw(Node card, int row) {
  const int level = GameManager::Guild(*GameManager::MyGuildInfo).number(wire::ST_Guild::level),
            needed = number(guildstore_::LimitGuildLevel, row);
  const Offer offer = offerOf(row, bought(row) + "/" + std::string(cell(guildstore_::MaxCount, row)));
  card.text("Limit", offer.limit);
  GameManager::SetSpriteAndNameForReactionReward(offer.goods, {.Obj = card.find("Icon"),
                                                               .ObjName = card.find("Name"),
                                                               .Count = card.find("Count"),
                                                               .legnedBoard = card.find("LegendaryBorder")});
  GameManager::SetSpriteAndNameForReactionReward(offer.price,
                                                 {.Obj = card.find("Price/Icon"), .ObjName = card.find("Price/Label")});
  const std::string whyClosed = level < needed ? formatText(GetString("PB_TEXT_GUILDLEVELABOVE"), needed) : offer.whyClosed;
  card.show("Cover", !whyClosed.empty());
  card.show("Price", whyClosed.empty());
  card.text("Cover/Label", whyClosed);
  onClick(card, [offer] { OnClickOneSaleInfo(offer); });
}

const Questions questions({{eAskType::buyGuildStore,
                            {"PB_TEXT_BUYGUILDSTORETITLE", asks("PB_TEXT_BUYASKWITHNAME", 1),
                             sends(Totalpacket_type::buyGuildStore)}}},
                          AskBox::dice);

void UpdateGuildStore(const std::string&) {
  if (!GuildStore) return;
  GuildStore.text("Points/Label", points());
  const Node list = GuildStore.find("Scroll View/Grid");
  for (const Node card : list.children()) draw(card, parseInt(card.name()));
}
const GuildRecords records{{GuildNews::store, UpdateGuildStore}};

}  // namespace

void OpenGuildStore() {
  destroy(GuildStore);
  if (points().empty()) return;
  openWindow(GuildStore, "MenuTap/EventStore");
  const Node list = GuildStore.find("Scroll View/Grid");
  for (int row = 0; row < rows(Table::guildstore); ++row)
    if (!cell(guildstore_::Index, row).empty() && !bought(row).empty())
      GetPrefabsBase("MenuTap/EventStore_Item", list).rename(std::to_string(row));
  UpdateGuildStore("");
  list.get<Grid>()->reposition();
}

}  // namespace ProcessButton
