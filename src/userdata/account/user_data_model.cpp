/*
 * Changes the player's record in place and tells the subscribers. Updates from a whole record or a
 * bag of goods run through the same setters as single changes, so the streams see them alike.
 * Questions about items and prices are first turned into a goods type by one table, and then read
 * the matching balance.
 */
#include "userdata/account/user_data_model.h"

#include "data/config/global_config.h"
#include "framework/data/config/server_time.h"
#include "master/config_masters.h"
#include "master/mission_masters.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {
namespace {

// An entry with the same key is overwritten where it stands, so the list keeps its order; a new
// key goes to the end.
template <class List, class Value, class Key>
void Put(List& list, Value value, Key key) {
  auto at = std::ranges::find(list, std::invoke(key, value), key);
  if (at == list.end())
    list.push_back(std::move(value));
  else
    *at = std::move(value);
}

struct Currency {
  GoodsType goods;
  E_ItemType item;
  E_ShopPayType payment;
};

// None for what is no currency.
template <class Kind>
GoodsType CurrencyOf(Kind kind, Kind Currency::* name) {
  // Each row is one currency under its three names, and `name` picks the column to search:
  // E_ShopPayType::PayGem finds GoodsType::Onyx. A new currency needs its row here and its case in
  // both UpdateCurrency and GetCurrencyAmount.
  static constexpr Currency currencies[] = {
      {GoodsType::Coin, E_ItemType::Coin, E_ShopPayType::Coin},
      {GoodsType::Moonstone, E_ItemType::Moonstone, E_ShopPayType::FreeGem},
      {GoodsType::Onyx, E_ItemType::Onyx, E_ShopPayType::PayGem},
      {GoodsType::Karma, E_ItemType::Karma, E_ShopPayType::Karma},
      {GoodsType::MemoryShard, E_ItemType::MemoryShard, E_ShopPayType::MemoryShard},
      {GoodsType::OblivionShard, E_ItemType::OblivionShard, E_ShopPayType::OblivionShard},
  };
  auto found = std::ranges::find(currencies, kind, name);
  return found == std::end(currencies) ? GoodsType::None : found->goods;
}

}  // namespace

void UserDataModel::Update(const UserDataEntity& entity) {
  UpdateCoin(entity.Gold);
  UpdateFreeGem(entity.FreeGem);
  UpdatePayGem(entity.PayGem);
  UpdateKarma(entity.Karma);
  UpdateMemoryShard(entity.MemoryShard);
  UpdateOblivionShard(entity.OblivionShard);
  EquipInventorySlotCount = entity.EquipInventorySlotCount;
  RevenantInventorySlotCount = entity.RevenantInventorySlotCount;
  FreeGachaRemainTime = entity.FreeGachaRemainTime;
  WorldChallengeCounts = entity.WorldChallengeCounts;
  WorldChallangeInitRemainDateTime = entity.WorldChallangeInitRemainDateTime;
  Memberships = entity.Memberships;
  Events = entity.Events;
  ShowwindowHeroGroupKey = entity.ShowwindowHeroGroupKey;
}

// The amounts are totals that replace the balances, not gains to add.
void UserDataModel::Update(const GoodsBagPacket& data) {
  UpdateCoin(data.Coin);
  UpdateFreeGem(data.MoonStone);
  UpdatePayGem(data.Onyx);
  UpdateKarma(data.Karma);
  UpdateMemoryShard(data.MemoryShard);
  UpdateOblivionShard(data.OblivionShard);
}

void UserDataModel::UpdateCurrency(GoodsType type, int64_t balance) {
  switch (type) {
    case GoodsType::Coin:
      return UpdateCoin(balance);
    case GoodsType::Moonstone:
      return UpdateFreeGem(balance);
    case GoodsType::Onyx:
      return UpdatePayGem(balance);
    case GoodsType::Karma:
      return UpdateKarma(balance);
    case GoodsType::MemoryShard:
      return UpdateMemoryShard(balance);
    case GoodsType::OblivionShard:
      return UpdateOblivionShard(balance);
    default:
      return;
  }
}

// Both are stored before the single publish, so a subscriber that reads the model finds a matching
// pair.
void UserDataModel::UpdateExpAndLevel(int exp, int level) {
  Level = level;
  Exp = exp;
  OnUpdateExp.Publish({exp, level});
}

void UserDataModel::SetUserName(std::string name) {
  Nickname = std::move(name);
  OnChangeUserName.Publish(Nickname);
}

int64_t UserDataModel::GetCurrencyAmount(GoodsType type) const {
  switch (type) {
    case GoodsType::Coin:
      return Gold;
    case GoodsType::Moonstone:
      return FreeGem;
    case GoodsType::Onyx:
      return PayGem;
    case GoodsType::Karma:
      return Karma;
    case GoodsType::MemoryShard:
      return MemoryShard;
    case GoodsType::OblivionShard:
      return OblivionShard;
    default:
      return 0;
  }
}

int64_t UserDataModel::GetCurrencyAmount(E_ItemType type) const {
  return GetCurrencyAmount(CurrencyOf(type, &Currency::item));
}

bool UserDataModel::IsCurrency(E_ItemType type) {
  return CurrencyOf(type, &Currency::item) != GoodsType::None;
}

// A kind outside the table turns into None, whose balance is 0: a price of 0 passes and 1 fails.
// The table never yields IAP, so the other overload's shortcut isn't reached from here.
bool UserDataModel::HasPriceAmount(E_ShopPayType payType, int needPrice) const {
  return HasPriceAmount(CurrencyOf(payType, &Currency::payment), needPrice);
}

bool UserDataModel::HasPriceAmount(GoodsType type, int needPrice) const {
  // Real money has no balance here; the comparison below would see 0 and refuse.
  if (type == GoodsType::IAP) return true;
  return GetCurrencyAmount(type) >= needPrice;
}

void UserDataModel::AddCharacterSkin(int skinId) {
  if (std::ranges::find(CharacterSkins, skinId) == CharacterSkins.end()) CharacterSkins.push_back(skinId);
}

// The pointer must not be null, as the key is read through it. The new object replaces the old
// one, so whoever still holds the old pointer keeps the old data.
void UserDataModel::UpdateMembership(std::shared_ptr<DataMembership> membership) {
  Put(Memberships, std::move(membership), [](auto& held) { return held->ProductId; });
}

void UserDataModel::UpdateEvents(Shared<DataEvent> event) {
  Put(Events, std::move(event), [](auto& held) { return held->id; });
}

void UserDataModel::UpdateWorldChallengeCount(WorldChallengeCountPacket count) {
  Put(WorldChallengeCounts, count, [](auto& held) { return held.WorldGroupId; });
}

Shared<DataEvent> UserDataModel::GetEvent(EventType type) const {
  Shared<DataEvent> first;  // one that is over may be listed beside the next of its kind
  for (auto& event : Events) {
    if (event->EventType != type) continue;
    if (!event->HasEnded()) return event;
    if (!first) first = event;
  }
  return first;
}

// Takes the shortest stack time among the worlds up to the last cleared one, but at least
// MinPickupTime: 10 and 30 minutes with a minimum of 15 give 15 minutes after the last check.
// Without such a row the largest int remains, which puts the moment thousands of years off.
// Adventure must be set.
DateTime UserDataModel::AdventureReadyAt() const {
  int minutes = std::numeric_limits<int>::max();
  for (auto& row : AdventureMaster::GetList()) {
    if (row->RewardStackTime > 0 && row->WorldID <= GameDataManager::Instance().LastClearGloomriftWorldId)
      minutes = std::min(minutes, row->RewardStackTime);
  }
  auto rules = GlobalConfigMaster::GetDataAtJson<AdventureConfig>().value_or(AdventureConfig());
  return ToDateTime(Adventure->LastAdventureCheckTime)
      .AddSeconds(std::max(minutes, rules.MinPickupTime) * 60.0);
}

void UserDataModel::UpdateRevenantCollection(const RevenantStoryPacket& story) {
  Put(RevenantCollection, story, &RevenantStoryPacket::RevenantGroupId);
}

// Sets the story only for a group already held; unlike the overload above, it never adds one.
void UserDataModel::UpdateRevenantCollection(int revenantGroupId, int storyId) {
  if (IsExistRevenant(revenantGroupId))
    UpdateRevenantCollection({.RevenantGroupId = revenantGroupId, .StoryId = storyId});
}

bool UserDataModel::IsExistRevenant(int groupId) const {
  return std::ranges::find(RevenantCollection, groupId, &RevenantStoryPacket::RevenantGroupId) !=
         RevenantCollection.end();
}

// A type without an entry counts as not free, and an empty list gives false.
bool UserDataModel::IsAvailableFreeGacha(const std::vector<InventoryType>& types) const {
  return std::ranges::any_of(types, [&](auto type) {
    auto time = FreeGachaRemainTime.find(type);
    return time != FreeGachaRemainTime.end() && time->second <= ServerTime::NowDateTime();
  });
}

}  // namespace Korvane
