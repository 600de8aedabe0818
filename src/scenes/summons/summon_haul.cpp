/*
 * Sorts the rewards of one summon into results to show and two shard totals, and answers questions
 * about them. The constructor does the sorting once; shares and rarities are worked out from its
 * lists on each call. For memory pieces the way to a rarity leads through GetRevenantID, from the
 * item's id to a hero's.
 */
#include "scenes/summons/summon_haul.h"

#include "data/rewards/reward_extension.h"
#include "master/hero_masters.h"

namespace Korvane {
namespace {

constexpr int firstMemoryPiece = 10001;
// From that item on. The tables may lack such a form of the hero.
constexpr int heroesOfMemoryPieces[] = {100121, 100221, 100331, 100441, 100541, 100621, 100751, 100851,
                                        100941, 101031, 101151, 101231, 101321, 101441, 101541, 101651,
                                        101731, 101831, 101921, 102051, 102151, 102241, 102331};

// Of a hero or a piece of equipment in its table; 0 for other rewards.
int SummonedIdOf(const Reward& reward) {
  if (auto hero = RewardExtension::Get<RewardRevenant>(reward)) return hero->Data->RevenantId;
  auto equip = RewardExtension::Get<RewardEquipment>(reward);
  return equip ? equip->Data->EquipmentId : 0;
}

}  // namespace

// Item 10003 has index 2, so it gives hero 100331 and group 1003. Where the hero table lacks that
// id, the hero whose PieceId is this item takes its place. If there is none either, the id stays
// as it was, so callers look it up before they use it.
RevenantInfoMemory GetRevenantID(int memoryId) {
  int index = memoryId - firstMemoryPiece;
  int heroId = 0;
  if (index >= 0 && index < std::ssize(heroesOfMemoryPieces)) heroId = heroesOfMemoryPieces[index];
  if (!RevenantMaster::GetOrDefault(heroId))
    if (auto owner = RevenantMaster::First<&RevenantMaster::PieceId>(memoryId)) heroId = owner->id;
  return {.RevenantID = heroId, .RevenantGroupKey = heroId / 100};
}

SummonHaul::SummonHaul(InventoryType type, const std::vector<Reward>& rewards, std::vector<int> pickupIds)
    : _pickupIds(std::move(pickupIds)) {
  bool isOfHeroes = type == InventoryType::Revenant;
  for (auto& reward : rewards) {
    // Of a hero summon everything but Goods is a result, memory pieces too; of any other, only
    // equipment is. What remains is searched for shards.
    if (isOfHeroes ? reward->Type != RewardType::Goods : reward->Type == RewardType::Equipment) {
      _results.push_back(reward);
    } else if (auto item = RewardExtension::GetDataItem(reward)) {
      if (item->ItemType == E_ItemType::OblivionShard) _shards.Oblivion = item->Count;
      if (item->ItemType == E_ItemType::MemoryShard) _shards.Memory = item->Count;
    }
  }
  // The argument has been moved from by now, so the member is asked.
  if (isOfHeroes && _pickupIds.empty()) _shards.Memory = 0;
}

bool SummonHaul::IsFeatured(const Reward& result) const {
  return std::ranges::count(_pickupIds, SummonedIdOf(result)) > 0;
}

// The result has to come from this haul; then neither divisor is 0. The division drops the
// remainder: 25 oblivion shards among 10 results show as 2 each.
SummonShards SummonHaul::ShareOf(const Reward& result) const {
  auto featured = std::ranges::count_if(_results, [this](auto& each) { return IsFeatured(each); });
  return {.Memory = IsFeatured(result) ? _shards.Memory / static_cast<int>(featured) : 0,
          .Oblivion = _shards.Oblivion / static_cast<int>(_results.size())};
}

int SummonHaul::RarityOf(const Reward& result) {
  if (auto equip = RewardExtension::GetDataEquip(result)) return static_cast<int>(equip->Rarity);
  auto pieces = RewardExtension::Get<RewardItem>(result);
  auto hero = RevenantMaster::GetOrDefault(pieces ? GetRevenantID(pieces->Data->ItemId).RevenantID
                                                  : SummonedIdOf(result));
  return static_cast<int>(hero ? ParseEnum<Rarity>(hero->Rarity) : Rarity::N);
}

int SummonHaul::TopRarity() const {
  // Kept apart, so that pieces of rarity 3 don't outrank a whole hero of rarity 2.
  int whole = -1, ofPieces = -1;
  for (auto& result : _results) {
    int& top = result->Type == RewardType::Item ? ofPieces : whole;
    top = std::max(top, RarityOf(result));
  }
  return whole > 0 ? whole : ofPieces;
}

}  // namespace Korvane
