/*
 * Checks that what the sample content offers can be had, in two ways. Some tests act as the sample
 * player and call the server's answers: they fight through worlds, fill the bingo, empty the
 * mailbox and buy out the shop, and a refusal or an empty reward fails them. The others make no
 * calls and hold the master tables against each other, such as a reward's threshold against the
 * number of rows that can fill it. Each test has a fresh player, but within a test his purchases
 * and clears add up.
 */
#include "api/mail/mail_endpoints.h"
#include "api/mini_game/mini_game_endpoints.h"
#include "api/shop/shop_endpoints.h"
#include "data/config/global_config.h"
#include "engine/core/text.h"
#include "master/config_masters.h"
#include "master/equip_masters.h"
#include "master/event_masters.h"
#include "master/hero_masters.h"
#include "master/mission_masters.h"
#include "master/mode_masters.h"
#include "master/shop_masters.h"
#include "master/summon_masters.h"
#include "sample_player.h"

// Whether all that the sandbox shows its players can be had.
namespace Sandbox {
namespace {

class SamplePromisesTest : public SamplePlayerTest {
 protected:
  // The base comes first, as it begins the player whose balances are filled here. The bingo,
  // collection and mail tests never call Supply themselves and live on this one.
  void SetUp() override {
    SamplePlayerTest::SetUp();
    Supply();
  }

  // As often as the shop says.
  template <class Product>
  void BuyAll(const Product& product) {
    // ASSERT_NO_THROW returns from this method alone, so the first refused purchase ends this
    // product while the caller's loop goes on with the next. The trace tells which product it was.
    SCOPED_TRACE(fmt::format("product {}", product.id));
    auto type = ParseEnum<GoodsType>(product.GoodsType);
    if (product.BannerType == "Membership" && type == GoodsType::None) return;  // it comes with another
    // A count of 0 or less is tried once all the same, and a count of 5 makes five calls for one
    // piece each.
    for (int i = 0; i < std::max(product.BuyCount, 1); ++i) {
      // Goods and tickets are set anew before each purchase, so that the costs of the earlier ones
      // don't add up to a refusal.
      Supply();
      if (type == GoodsType::IAP)
        ASSERT_NO_THROW(Call(Api::Shop::BuyIAP::Request{.ProductId = product.id}));
      else
        ASSERT_NO_THROW(Call(Api::Shop::Buy::Request{.ProductId = product.id, .BuyCount = 1}));
    }
  }

  // Asks the popup anew each time, so the answer follows what has been bought since the last look.
  bool IsOffered(int productId) {
    for (auto& tab : Call(Api::Shop::Popup::Request()).ShopInfo)
      if (std::ranges::count(tab.Products, productId, &ShopProductPacket::ProductId) > 0) return true;
    return false;
  }
};

// Fight clears a world's openers by itself, so the order of the list doesn't matter.
TEST_F(SamplePromisesTest, EveryStageCanBeReached) {
  for (auto& world : WorldMaster::GetList())
    if (world->WorldType != "Tutorial" && world->WorldType != "BattleExperience")
      EXPECT_NO_THROW(Fight(world->World)) << world->World;
}

TEST_F(SamplePromisesTest, EveryLineOfTheBingoPays) {
  auto event = EventMaster::First<&EventMaster::EventType>("Bingo");
  // The picks are limited by the config, so this also tells whether that many are enough for the
  // whole board.
  int picks = GlobalConfigMaster::GetDataAtJson<BingoConfig>()->MaxTileOpenCount;
  auto board = Call(Api::MiniGame::GetBingoGame::Request{.EventId = event->Id}).Data;
  auto opened = board->TileOpened;
  for (int i = 0; i < picks; ++i) {
    // Picks the lowest number still closed. The semicolons at both ends keep 1 from being found
    // within 21: with "1;2" opened, ";1;" and ";2;" are found in ";1;2;" and ";3;" isn't, so 3 is
    // next.
    int tile = 1;
    while ((";" + opened + ";").find(fmt::format(";{};", tile)) != opened.npos) ++tile;
    opened = Call(Api::MiniGame::SelectBingoNumber::Request{.SelectIdx = tile}).TileOpened;
  }
  // Compared with the rewards listed before the first pick, so one line left unfinished is enough
  // to fail.
  EXPECT_EQ(Call(Api::MiniGame::GetBingoReward::Request()).LineRewardsReceived, board->LineRewards);
}

TEST_F(SamplePromisesTest, TheWholeCollectionCanBeGathered) {
  int event = EventMaster::First<&EventMaster::EventType>("EventCollect")->Id;
  auto slots = static_cast<int>(EventCollectMaster::GetList().size());
  // With five rows this asks for the slots 0 to 5, one more than there are rows.
  for (int slot = 0; slot <= slots; ++slot)  // the last stands for the whole
    EXPECT_FALSE(
        Call(Api::MiniGame::GetCollectReward::Request{.CollectId = event, .SlotIdx = slot}).Rewards.empty());
}

TEST_F(SamplePromisesTest, EveryLetterCanBeReadOrCollectedAndThrownAway) {
  const std::string others[] = {"mail", "others"};
  SendSampleMails(player, 3);
  Shape(player, others);
  std::vector<int64_t> ids, gifts;
  for (auto& mail : Call(Api::Mail::GetMail::Request()).Mails) {
    bool hasGift = !mail.AttachedItems.empty();
    // A letter without a gift has nothing to collect, so it must be of the one type that can be
    // read instead.
    EXPECT_TRUE(hasGift || mail.MailType == MailType::GMS) << mail.Title << " can't be opened";
    ids.push_back(mail.MailIdx);
    if (hasGift) gifts.push_back(mail.MailIdx);
  }
  // Gifts are collected before the deletion below, which takes in the same letters and those
  // without a gift.
  EXPECT_THAT(Call(Api::Mail::RewardGet::Request{.MailIdxes = gifts}).FailedIdxes, testing::IsEmpty());
  EXPECT_NO_THROW(Call(Api::Mail::Delete::Request{.MailIdxes = ids}));
}

TEST_F(SamplePromisesTest, EveryProductCanBeBoughtAsOftenAsItSays) {
  for (auto& product : ShopProductInfoMaster::GetList())
    if (product->Enable) BuyAll(*product);
}

TEST_F(SamplePromisesTest, EveryOfferComesAndStaysUntilAllIsBought) {
  for (auto& offer : ShopPopUpProductInfoMaster::GetList()) {
    SCOPED_TRACE(fmt::format("offer {}", offer->id));
    auto words = Split(std::string_view(offer->ConditionType), '.');
    // A condition is a type and up to two numbers, parted by dots. "RevenantLevel.7.40" gives 7
    // and 40, and a number left out counts as 0.
    auto number = [&](size_t word) { return word < words.size() ? std::stoi(words[word]) : 0; };
    auto condition = ParseEnum<PurchaseLimitType>(words[0]);
    player.Offer(condition, number(1), number(2));
    for (int i = 0; i < offer->BuyCount; ++i) {
      EXPECT_TRUE(IsOffered(offer->id));
      // A copy with a count of 1 makes BuyAll buy once, so that the offer can be looked for before
      // each purchase. With a count of 3 it must be there three times.
      auto single = *offer;
      single.BuyCount = 1;
      BuyAll(single);
    }
    // This condition names a group of heroes and a level. At least one form in the group must be
    // able to grow that far, or the offer would never come in play.
    if (condition != PurchaseLimitType::RevenantLevel) continue;
    auto heroes = RevenantMaster::Where<&RevenantMaster::GroupKey>(number(1));
    EXPECT_TRUE(std::ranges::any_of(heroes, [&](auto& hero) { return hero->MaxLevel >= number(2); }));
  }
}

TEST_F(SamplePromisesTest, ThereAreStarsMissionsAndDaysEnoughForEveryReward) {
  for (auto& floor : GloomriftClearRewardMaster::GetList()) {
    constexpr int starsOfAStage = 3;
    auto stages = std::ssize(WorldMaster::Where<&WorldMaster::RewardGroupId>(floor->Id));
    auto steps = ParseJson(floor->ClearReward);
    // A floor of 10 stages yields 30 stars at most, so a step that asks for 31 fails.
    for (auto& step : steps.AsList())
      EXPECT_LE(step["StackStarPoint"].AsInt(), stages * starsOfAStage) << "floor " << floor->Id;
  }
  // A reward for 6 cleared missions needs at least 6 missions of the same type.
  for (auto& row : MissionClearStackRewardMaster::GetList())
    EXPECT_LE(row->ClearStackCount, std::ssize(MissionMaster::Where<&MissionMaster::RepeatType>(row->Type)))
        << row->Id;
  for (auto& event : EventMaster::GetList()) {
    if (!event->EventType.ends_with("Attendance")) continue;
    // Counted in whole days, as the division drops the rest: from midnight on the 1st to midnight
    // on the 8th there are 7, enough for 7 rewards but not for 8.
    auto length = ToDateTime(event->EndDate).Ticks - ToDateTime(event->StartDate).Ticks;
    EXPECT_LE(std::ssize(
                  AttendanceRewardMaster::Where<&AttendanceRewardMaster::AttendanceId>(event->EventTargetID)),
              length / (24 * 3600 * TicksPerSecond))
        << event->Id;
  }
}

// In each of his forms: by a summon or a gift, or else grown out of the form before.
TEST_F(SamplePromisesTest, EveryHeroCanBeMet) {
  std::set<int> met;
  // Whatever isn't equipment is taken for a hero here, with RewardID as his own id.
  for (auto& prize : GachaRewardMasterRev::GetList())
    if (prize->RewardType != "Equipment") met.insert(prize->RewardID);
  for (auto& reward : RewardMaster::GetList())
    if (reward->RewardType == EnumName(RewardType::Revenant)) met.insert(reward->AssetId);
  for (auto& hero : account.Heroes) met.insert(hero.RevenantId);
  // Repeats until a pass adds nobody, since a form may stand in the list ahead of the one it grows
  // from. If grades 3, 2, 1 are listed in that order and only 1 is met, the first pass adds 2, the
  // second adds 3 and the third ends it.
  for (bool isNew = true; std::exchange(isNew, false);)
    for (auto& hero : RevenantMaster::GetList()) {
      // The form before has the same group and rarity and is one grade lower. A change by recipe
      // is looked up below by the id of the result.
      auto before =
          RevenantMaster::First<&RevenantMaster::GroupKey, &RevenantMaster::Rarity, &RevenantMaster::Grade>(
              hero->GroupKey, hero->Rarity, hero->Grade - 1);
      auto recipe = RevenantEvolutionMaster::First<&RevenantEvolutionMaster::EvolutionId>(hero->id);
      if ((before && met.contains(before->id)) || (recipe && met.contains(recipe->RevenantId)))
        isNew |= met.insert(hero->id).second;
    }
  for (auto& hero : RevenantMaster::GetList()) EXPECT_TRUE(met.contains(hero->id)) << hero->id;
}

// Fusion takes more pieces of the same, so what is given once must come again somewhere.
TEST_F(SamplePromisesTest, WhatCanBeFusedComesAgain) {
  constexpr int tinFox = 600453;  // is too strong for that
  std::set<int> once, again = {tinFox};
  // Notes the equipment in a reward group; rewards of other types are passed over.
  auto note = [](std::set<int>& pieces, int rewards) {
    for (auto& reward : RewardMaster::Where<&RewardMaster::GroupKey>(rewards))
      if (reward->RewardType == EnumName(RewardType::Equipment)) pieces.insert(reward->AssetId);
  };
  for (auto& piece : account.Equipment) once.insert(piece.EquipmentId);
  for (auto& world : WorldMaster::GetList()) note(once, world->FirstClearReward);
  for (auto& floor : DurirudeMaster::GetList()) note(again, floor->RewardGroup);  // each season
  // For equipment RewardID is the key of a reward group, not the id of a piece as it is with
  // heroes.
  for (auto& prize : GachaRewardMasterRev::GetList())
    if (prize->RewardType == "Equipment") note(again, prize->RewardID);
  for (int id : once) {
    auto piece = EquipMaster::Get(id);
    // A piece without a next grade can't be fused further, so it needn't come again.
    if (EquipMaster::GetByGroupKey(piece->GroupKey, piece->Grade + 1))
      EXPECT_TRUE(again.contains(id)) << piece->Name << " can never be fused";
  }
}

}  // namespace
}  // namespace Sandbox
