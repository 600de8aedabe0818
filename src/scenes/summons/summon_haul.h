#pragma once

#include "data/rewards/reward_base.h"
#include "framework/framework.h"

namespace Korvane {

// The hero whose memory pieces an item is; both 0 for any other item.
struct RevenantInfoMemory {
  int RevenantID = 0;
  int RevenantGroupKey = 0;
};
RevenantInfoMemory GetRevenantID(int memoryId);

struct SummonShards {
  int Memory = 0;    // come with featured rewards
  int Oblivion = 0;  // come with every reward
  friend bool operator==(const SummonShards&, const SummonShards&) = default;
};

// What one summon has given, as it is shown: the results one by one, and the shards that came with them.
class SummonHaul {
 public:
  SummonHaul() = default;
  SummonHaul(InventoryType type, const std::vector<Reward>& rewards, std::vector<int> pickupIds);

  const std::vector<Reward>& Results() const { return _results; }
  SummonShards Shards() const { return _shards; }
  SummonShards ShareOf(const Reward& result) const;
  // Of its heroes or equipment; without any, of the heroes behind its memory pieces; -1 for nothing.
  int TopRarity() const;
  // Memory pieces have that of their hero.
  static int RarityOf(const Reward& result);

 private:
  bool IsFeatured(const Reward& result) const;

  std::vector<Reward> _results;
  std::vector<int> _pickupIds;
  SummonShards _shards;
};

}  // namespace Korvane
