/*
 * Lists the summon banners, draws from them, and stores the player's choice of featured heroes. A
 * draw first pays or uses the free draw, then builds a weighted pool from the banner's control
 * groups, picks from it, and turns the pick into a gift that may become pieces if the hero is
 * already held. Two entries of the account, keyed by banner, link the requests: FeaturedHeroes,
 * set by Choose, decides what counts as featured, and Summons counts the draws since the last
 * featured reward. Onyx can also be exchanged for moonstone here.
 */
#include "answers.h"
#include "api/gacha/gacha_endpoints.h"
#include "dice.h"
#include "master/config_masters.h"
#include "master/hero_masters.h"
#include "master/shop_masters.h"
#include "master/summon_masters.h"

namespace Sandbox {
namespace {

bool IsOpen(const Player& player, const GachaMasterRev& banner) {
  return banner.Enable && player.Runs(banner);
}

// Heroes that a banner lets the player choose from.
std::vector<int> CandidatesOf(int bannerId) {
  // The list stays empty if the banner has no shop row or no pick-up group. GetBanners takes that
  // as a banner without a choice, and Choose then refuses every id.
  std::vector<int> candidates;
  auto shop = ShopGachaInfoMaster::GetOrDefault(bannerId);
  if (!shop || shop->PickUpGroup == 0) return candidates;
  for (auto& row : GachaPickUpInfoMaster::Where<&GachaPickUpInfoMaster::PickUpGroup>(shop->PickUpGroup))
    if (row->PickUpType == EnumName(GachaPickupType::Select)) candidates.push_back(row->RewardID);
  return candidates;
}

void GetBanners(Player& player, const Api::Gacha::Info::Request&, Api::Gacha::Info::Response& response) {
  for (auto& row : GachaMasterRev::GetList()) {
    if (!IsOpen(player, *row)) continue;
    auto& banner = response.Products.emplace_back();
    banner.GachaID = row->GachaID;
    banner.Category = ParseEnum<InventoryType>(row->Category);
    banner.Type = ParseEnum<GachaType>(row->Type);
    banner.NameKey = row->NameKey;
    banner.DescKey = row->DescKey;
    // The banner is already in the list, so its size gives places from 1 without gaps for banners
    // that are closed.
    banner.Sequence = static_cast<uint8_t>(response.Products.size());
    banner.BannerImage = row->BannerImage;
    banner.BannerNameKey = row->BannerNameKey;
    banner.ProductImage = row->ProductImage;
    banner.SaleRemainTime = player.Remaining(ToDateTime(row->EndDate).Ticks);
    banner.RequiredItemID = row->RequiredItemID;
    banner.RequiredAmount1 = row->RequiredAmount1;
    banner.RequiredAmount10 = row->RequiredAmount10;
    // The counter is capped at 255, because a larger one would wrap round in the byte of the
    // packet.
    banner.PlayGachaCount = static_cast<uint8_t>(std::min(player.account.Summons[row->GachaID], 255));
    // A target of 0 is an empty slot of the row and is left out.
    auto addPickup = [&](int type, int target, int count) {
      if (target != 0)
        banner.PickupInfos.push_back({static_cast<RewardType>(type), target, static_cast<uint8_t>(count)});
    };
    addPickup(row->PickupRewardType1, row->PickupReward1, row->PickupCount1);
    addPickup(row->PickupRewardType2, row->PickupReward2, row->PickupCount2);
    addPickup(row->PickupRewardType3, row->PickupReward3, row->PickupCount3);
    auto candidates = CandidatesOf(row->GachaID);
    // This is settled from the banner's own slots, before the player's choice replaces them below.
    banner.GachaPickupType = !candidates.empty()          ? GachaPickupType::Select
                             : banner.PickupInfos.empty() ? GachaPickupType::None
                                                          : GachaPickupType::Single;
    if (candidates.empty()) continue;
    auto& chosen = player.account.FeaturedHeroes[row->GachaID];
    banner.PickupTargetInfo = std::make_shared<GachaPickupTargetPacket>(
        GachaPickupTargetPacket{candidates, banner.PlayGachaCount, chosen});
    // The chosen heroes take the place of the banner's own featured rewards. Without a choice
    // those stay.
    if (!chosen.empty()) banner.PickupInfos.clear();
    for (int id : chosen) addPickup(static_cast<int>(RewardType::Revenant), id, 1);
  }
}

// The chances are those that the list of rates shows.
float ChanceOf(const GachaRewardMasterRev& reward) { return std::strtof(reward.Rate.c_str(), nullptr); }

// The pointer leads into the reward table and owns nothing. The kind comes from the control row
// and tells how RewardOf reads the reward's id.
struct Draw {
  const GachaRewardMasterRev* reward = nullptr;
  std::string kind;
};

// Joins the rewards of both control groups, where 0 means no group. A reward reached through two
// control rows is in the pool twice, and both entries count in the draw.
std::vector<Draw> PoolOf(const GachaMasterRev& banner) {
  std::vector<Draw> pool;
  for (int group : {banner.ControlGroup1, banner.ControlGroup2}) {
    if (group == 0) continue;
    for (auto& control : GachaControlMasterRev::Where<&GachaControlMasterRev::ControlGroupID>(group))
      for (auto& reward :
           GachaRewardMasterRev::Where<&GachaRewardMasterRev::GachaRewardGroup>(control->RewardGroup))
        pool.push_back({reward.get(), control->GachaControlType});
  }
  return pool;
}

// Rates are weights and need not add up to 100. With rates 1 and 3 the sum is 4; a throw of 2
// leaves 1 after the first and falls below 0 at the second, which is drawn.
Draw DrawFrom(const std::vector<Draw>& pool) {
  float sum = 0;
  for (auto& draw : pool) sum += ChanceOf(*draw.reward);
  float dice = sum * static_cast<float>(Dice::Range(0, 1 << 24)) / (1 << 24);
  for (auto& draw : pool)
    if ((dice -= ChanceOf(*draw.reward)) < 0) return draw;
  // An empty pool ends here, as does a throw that rounding kept from falling below 0. The first is
  // an error, and the second takes the last entry.
  Demand(!pool.empty(), ErrorCode::SYSTEM_NOT_FOUND_MASTER_DATA);
  return pool.back();
}

Gift RewardOf(const Draw& draw) {
  constexpr int piecesOfDraw = 5;
  int id = draw.reward->RewardID;
  // For equipment the id is the key of a reward group, while for the other kinds it is the id of a
  // hero.
  if (draw.kind == "Equipment") return GiftOf(Existing(RewardMaster::First<&RewardMaster::GroupKey>(id)));
  if (draw.kind == "Piece") {
    auto& hero = Existing(RevenantMaster::Get(id));
    return {.RewardType = RewardType::Item, .Param1 = hero.PieceId, .Param2 = piecesOfDraw};
  }
  return {.RewardType = RewardType::Revenant, .Param1 = id};
}

// A hero of the highest rarities comes only once, and as memory pieces from then on, at whichever grade he is.
Gift WithoutDuplicate(const Player& player, Gift gift) {
  constexpr int piecesForHero = 30;
  if (gift.RewardType != RewardType::Revenant) return gift;
  auto& hero = Existing(RevenantMaster::Get(gift.Param1));
  // Heroes below UR may be held several times and pass unchanged.
  if (TryParseEnum<Rarity>(hero.Rarity) < Rarity::UR) return gift;
  // Group and rarity are compared and not the id, since the grades of a hero are rows with ids of
  // their own.
  bool isHeld = std::ranges::any_of(player.account.Heroes, [&](auto& held) {
    auto& stage = Existing(RevenantMaster::Get(held.RevenantId));
    return stage.GroupKey == hero.GroupKey && stage.Rarity == hero.Rarity;
  });
  if (!isHeld) return gift;
  return {.RewardType = RewardType::Item, .Param1 = hero.PieceId, .Param2 = piecesForHero};
}

// Moonstone is taken from the goods. Any other item is paid from the inventory, and what PayItem
// returns goes into the reply. An item id of 0 costs nothing.
void PayForSummon(Player& player, int itemId, int price, Api::Gacha::Buy::Response& response) {
  auto item = ItemMaster::GetOrDefault(itemId);
  if (item && item->ItemType == EnumName(GoodsType::Moonstone))
    player.Pay(GoodsType::Moonstone, price);
  else if (itemId != 0)
    response.GachaTicket = std::make_shared<ItemPacket>(player.PayItem(itemId, price));
}

// As many shards for each draw as the configuration says under that key.
void GiveShards(Player& player, GoodsType type, const std::string& key, int draws,
                Api::Gacha::Buy::Response& response) {
  // With 2 shards set for each draw, 10 draws give 20. A missing key counts as 0, and then nothing
  // is given.
  int count = draws * GlobalConfigMaster::GetInt(key, 0);
  if (count > 0)
    player.Give(response.RewardData, CauseType::PlayGacha,
                {.RewardType = RewardType::Goods, .Param1 = static_cast<int>(type), .Param2 = count});
}

// Of so many draws the last one is a featured reward, unless another was.
int CeilingOf(const GachaMasterRev& banner) {
  auto row =
      GachaCorrectionMaster::First<&GachaCorrectionMaster::GachaType, &GachaCorrectionMaster::Category>(
          banner.Type, banner.Category);
  // Without a row the ceiling is 0, which Summon takes as no guarantee at all.
  return row ? row->MaxCount : 0;
}

// The standard banners give one draw a day for nothing.
bool TakeFreeDraw(Player& player, const GachaMasterRev& banner) {
  if (banner.Type != EnumName(GachaType::Standard)) return false;
  auto& summons = player.account.FreeSummons;
  auto summon =
      std::ranges::find(summons, ParseEnum<InventoryType>(banner.Category), &FreeGachaTimePacket::SummonType);
  if (summon == summons.end() || player.Remaining(summon->NextFreeGachaRemainTime) > 0) return false;
  // Asking and using are one step, so this must be called only when the draw really follows.
  summon->NextFreeGachaRemainTime = player.account.NextDay;
  return true;
}

void Summon(Player& player, const Api::Gacha::Buy::Request& request, Api::Gacha::Buy::Response& response) {
  auto& banner = Existing(GachaMasterRev::Get(request.GachaId), ErrorCode::ERROR_NOT_FOUND_PRODUCT_ID);
  Demand(IsOpen(player, banner), ErrorCode::ERROR_NOT_YET_SALE_TIME);
  int count = request.PlayCount;
  Demand(count == 1 || count == 10, ErrorCode::ERROR_INVALID_GACHA_PLAY_COUNT);
  // The count is tested first, so a summon of ten never uses up the free draw.
  bool isFree = count == 1 && TakeFreeDraw(player, banner);
  int price = count == 1 ? banner.RequiredAmount1 : banner.RequiredAmount10;
  if (!isFree) PayForSummon(player, banner.RequiredItemID, price, response);

  auto& chosen = player.account.FeaturedHeroes[request.GachaId];
  auto isFeatured = [&](const Draw& draw) {
    // Without a choice the table marks the featured rewards. With one, only the chosen heroes
    // count, and pieces of them do not.
    if (chosen.empty()) return draw.reward->IsPickUp;
    return draw.kind != "Piece" && std::ranges::count(chosen, draw.reward->RewardID) > 0;
  };
  auto pool = PoolOf(banner);
  std::vector<Draw> featured;
  std::ranges::copy_if(pool, std::back_inserter(featured), isFeatured);
  int ceiling = CeilingOf(banner);
  // A reference into the account, so the count carries on over later requests.
  auto& stack = player.account.Summons[request.GachaId];
  int featuredGiven = 0;
  for (int i = 0; i < count; ++i) {
    // The count goes up only if there is a featured reward and a ceiling. With a ceiling of 80 and
    // 79 draws without one, the next draw takes it to 80 and comes from the featured pool.
    bool isCertain = !featured.empty() && ceiling > 0 && ++stack >= ceiling;
    auto draw = DrawFrom(isCertain ? featured : pool);
    auto gift = RewardOf(draw);
    auto given = WithoutDuplicate(player, gift);
    player.Give(response.RewardData, CauseType::PlayGacha, given);
    // The client shows pieces with this cause without their hero.
    if (draw.kind == "Piece") response.RewardData.back().Cause = "gachaShopId_1001";
    if (!isFeatured(draw)) continue;
    // A featured reward that came by luck starts the count again as well.
    stack = 0;
    // The id is taken from the gift before duplicates are replaced, so the client is told the hero
    // even if pieces were given.
    response.GetPickupIds.push_back(gift.Param1);
    // Adds 1 only if the reward was not turned into an item, so a duplicate hero earns no memory
    // shards below.
    featuredGiven += given.RewardType != RewardType::Item;
  }
  GiveShards(player, GoodsType::OblivionShard, "SummonOblivionShards", count, response);
  GiveShards(player, GoodsType::MemoryShard, "SummonMemoryShards", featuredGiven, response);
  player.Note("Summon", count);
  response.GoodsBag = std::make_shared<GoodsBagPacket>(player.account.Goods);
  response.FreeGachaTime = player.FreeSummons();
}

void Choose(Player& player, const Api::Gacha::Select::Request& request, Api::Gacha::Select::Response&) {
  auto candidates = CandidatesOf(request.GachaId);
  // All ids are checked before the choice is stored, so a wrong one leaves the old choice. An
  // empty list passes and brings back the banner's own featured rewards.
  for (int id : request.SelectedTargets)
    Demand(std::ranges::count(candidates, id) > 0, ErrorCode::SYSTEM_INVALID_ARGUMENT);
  player.account.FeaturedHeroes[request.GachaId] = request.SelectedTargets;
}

void ExchangeGems(Player& player, const Api::Gacha::ExchangeOnyx::Request& request,
                  Api::Gacha::ExchangeOnyx::Response& response) {
  // The exchange is one to one: 300 onyx become 300 moonstone. Payment comes first, so a refusal
  // there adds nothing.
  player.Pay(GoodsType::Onyx, request.ExchangeValue);
  auto& goods = player.account.Goods;
  Raise(goods.MoonStone, request.ExchangeValue);
  response.Moonstone = goods.MoonStone;
  response.Onyx = goods.Onyx;
}

}  // namespace

// Makes the four requests of the summon screen known to the server.
void AddSummonAnswers(Answers& answers) {
  answers.Add(&GetBanners);
  answers.Add(&Summon);
  answers.Add(&Choose);
  answers.Add(&ExchangeGems);
}

}  // namespace Sandbox
