// The big packages of the month, side by side in a pop-up that opens once a day.
#include "core/game_data.h"
#include "core/text_manager.h"
#include "daily_popups.h"
#include "engine/grid.h"
#include "engine/random.h"
#include "lobby/store/package_contents.h"
#include "lobby/store/product.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/swipe_page.h"
#include "ui/windows.h"

using namespace GameDataManager;
using TextManager::GetString;

namespace ProcessButton {
namespace {

constexpr const char* silenceKey = "DailyPopup";

Window _PackagePopup{Lasts::page};

std::vector<systemDataTemplateID_> slots() {
  std::vector<systemDataTemplateID_> slots;
  for (int slot = 0; slot < 4; ++slot) {
    const auto row = systemDataTemplateID_(int(systemDataTemplateID_::storepopup1) + slot);
    if (!cell(row, 6).empty() && Product{number(row, 2)}.isSold()) slots.push_back(row);
  }
  return slots;
}

void addBanner(Node grid, systemDataTemplateID_ slot) {
  const Product product{number(slot, 2)};
  const Node banner = GetPrefabsBase("Package/PackagePopUp_Item", grid);
  banner.sprite(cell(slot, 6));
  banner.text("PackName", product.name());
  banner.text("BannerTxt", product.info());
  onClick(banner, ShowPackageDetailpopUp, product.row);
}

bool DailyPackagePopup() {
  if (cell(systemDataTemplateID_::PackagePopupOnOff, 1) == "0" || slots().empty() || !canShowToday(silenceKey)) return false;
  openWindow(_PackagePopup, "Package/PackagePopUp");
  showSilenceToggle(_PackagePopup, silenceKey, true);
  const Node notice = _PackagePopup.find("PackageNotice"), grid = notice.find("Scroll/Grid");
  for (const auto slot : slots()) addBanner(grid, slot);
  grid.get<Grid>()->reposition();
  const auto pages = notice.find("Scroll").get<UISwipePage>();
  pages->setPages(grid.childCount(), notice.find("PackPage"));
  pages->turnTo(visualRandom.range(1, pages->maxPage + 1));
  return true;
}
const DailyPopups popup{{10, DailyPackagePopup}};

}  // namespace
}  // namespace ProcessButton
