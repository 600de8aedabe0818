/*
 * Loads the price list of its key once, when built, and scales the entry of a grade by a rate; an
 * empty list shows up only as the high fixed price that GetPrice returns.
 */
#include "data/run/data_relic_price_table.h"

#include "framework/data/util/mathf_ext.h"
#include "master/config_masters.h"

namespace Korvane {

DataRelicPriceTable::DataRelicPriceTable(std::string key) : _key(std::move(key)) {
  if (auto prices = GlobalConfigMaster::GetDataAtJson<std::vector<PriceData>>(_key))
    _prices = *std::move(prices);
  else
    LogError("Relic Price Master not found : {}", _key);
}

DataRelicPriceTable::PriceInfo DataRelicPriceTable::GetPrice(int grade, float priceRate) const {
  if (_prices.empty()) {
    LogError("{}GlobalConfig key not found. Grade : {}", _key, grade);
    // Without a price table a relic must not be free.
    return {999, 999};
  }
  // Grades are compared as text, so 3 finds the entry "3".
  auto found = std::ranges::find(_prices, std::to_string(grade), &PriceData::Grade);
  auto& price = found != _prices.end() ? *found : _prices.front();
  // The cost goes into Point, and Price stays 0: an entry of 250 at a rate of 0.5 gives {0, 125}.
  return {0, MathfExt::RoundToEvenInt(static_cast<float>(price.Price) * priceRate)};
}

}  // namespace Korvane
