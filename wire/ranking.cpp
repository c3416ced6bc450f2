#include "ranking.h"

#include "engine/format.h"

namespace wire {

using namespace columns;

int rankBand(const Tables& tables, int event, int64_t place, int64_t players) {
  using Band = EventRankingRewardTemplate_;
  const std::string_view type = tables.cell(EventRankingTemplate_::type, event);
  return tables.rowWhere(Table::EventRankingRewardTemplate, [&](int band) {
    const auto bound = [&](Band column) {
      const std::string_view text = tables.cell(column, band);
      if (!text.ends_with('%')) return double(parseInt(text));
      return double(players) * parseInt(text.substr(0, text.size() - 1)) / 100;
    };
    return tables.cell(Band::type, band) == type && bound(Band::StartRank) <= double(place) &&
           double(place) <= bound(Band::EndRank);
  });
}

}  // namespace wire
