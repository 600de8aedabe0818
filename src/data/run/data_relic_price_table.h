#pragma once

#include "engine/reflect/type.h"
#include "framework/framework.h"

namespace Korvane {

// What the relic shop of a battle charges, by grade.
class DataRelicPriceTable {
 public:
  struct PriceData {
    FIELDS((std::string, Grade), (int, Price))
  };
  struct PriceInfo {
    int Price = 0;
    int Point = 0;  // soul points, which the shop takes
  };

  // `key` names the price list in the global configuration.
  explicit DataRelicPriceTable(std::string key);

  // A grade without a price costs what the first one does.
  PriceInfo GetPrice(int grade, float priceRate) const;

 private:
  std::string _key;
  std::vector<PriceData> _prices;
};

}  // namespace Korvane
