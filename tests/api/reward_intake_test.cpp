/*
 * Feeds reward packets, as the server would send them, to ProcessIncomingItems and checks what
 * they change on the client. Packet turns typed data into the JSON a reward carries, and Take
 * passes a list on together with the fixture's account. The results show up in that account, in
 * the models behind the use cases, and in the lit list, which records the badges. The fixture
 * swaps global hooks for its own and puts harmless ones back at the end.
 */
#include "api/common/reward_intake.h"

#include <gmock/gmock.h>

#include "api/upward.h"
#include "framework/data/config/server_time.h"
#include "framework/upward.h"
#include "master/hero_masters.h"
#include "support/master_rows.h"
#include "userdata/heroes/user_character_use_case.h"
#include "userdata/seasons/user_season_pass_model.h"

namespace Api {
namespace {

using testing::ElementsAre;

// Nothing here checks that type and data belong together, so the caller has to pair them
// correctly.
template <class Data>
RewardPacket Packet(RewardType type, const Data& data) {
  return {.Type = type, .Data = ToJson(data)};
}

class RewardIntakeTest : public testing::Test {
 protected:
  RewardIntakeTest() {
    rows.Add<HeroTagSkillMaster>({.Key = "Dash"});
    rows.Add<RevenantMaster>({.id = 11, .GroupKey = 1, .Rarity = "SR", .TagSkill = "Dash"});
    rows.Add<CosmeticMaster>({.Id = 7, .Type = "ProfileFrame"});
    rows.Add<CosmeticMaster>({.Id = 8, .Type = "Hat"});
    rows.Add<AdmissionTicketMaster>({.Id = 1, .TicketType = "Elixir", .MaxCount = 20, .ChargingTime = 600});
    // 86400 seconds are a whole day. Such a ticket comes back when the day changes, not a day
    // after it was received.
    rows.Add<AdmissionTicketMaster>(
        {.Id = 2, .TicketType = "Invasion", .MaxCount = 3, .ChargingTime = 86400});
    UserDataUseCase().Update(*account);
    // Whatever key is asked for, the answer is five o'clock, which makes 05:00 the start of a day
    // in the tests below.
    GlobalConfigText = [](auto&&...) { return std::string("05:00:00"); };
    LightBadge = [this](E_AlertType kind, int key) { lit.push_back({EnumName(kind), key}); };
    GetHeaderRecoveryModel = [this] { return elixir; };
  }
  // Two of the hooks capture this, so they have to be replaced before the fixture is gone.
  // Resetting the repository keeps stored models out of the next test.
  ~RewardIntakeTest() override {
    LightBadge = [](E_AlertType, int) {};
    GetHeaderRecoveryModel = [] { return nullptr; };
    GlobalConfigText = [](const std::string&, const std::string& fallback) { return fallback; };
    RepositoryMain::Reset();
  }
  RewardList Take(const std::vector<RewardPacket>& rewards) {
    return Common::UseCase::ProcessIncomingItems(rewards, account);
  }

  MasterRows rows;
  AccountPtr account = std::make_shared<UserDataModel>(UserDataEntity{.Level = 3, .Exp = 1});
  std::shared_ptr<UserRecoveryModel> elixir =
      std::make_shared<UserRecoveryModel>(UserRecoveryEntity{AdmissionTicketType::Elixir, 5, 0, 0, 2, 1});
  std::vector<std::pair<std::string, int>> lit;
};

TEST_F(RewardIntakeTest, OnlyTheFirstHeroOfAGroupIsNew) {
  // Heroes 100 and 101 share id 11, and 404 has no master row. Two rewards come back, but there is
  // one collection entry and one set of badges.
  auto rewards = Take({Packet(RewardType::Revenant, RevenantPacket{.RevenantIdx = 100, .RevenantId = 11}),
                       Packet(RewardType::Revenant, RevenantPacket{.RevenantIdx = 101, .RevenantId = 11}),
                       Packet(RewardType::Revenant, RevenantPacket{.RevenantIdx = 102, .RevenantId = 404})});
  EXPECT_EQ(rewards.size(), 2u) << "the tables lack the last one";
  EXPECT_TRUE(UserCharacterUseCase().GetModel(101)->IsActive);
  EXPECT_EQ(account->RevenantCollection.size(), 1u);
  EXPECT_THAT(lit, ElementsAre(std::pair("CharacterGachaNew", 1), std::pair("CharacterNew", 1),
                               std::pair("ProfileLobbyCharacter", 1)));
}

TEST_F(RewardIntakeTest, WhatCantBeReadIsLeftOut) {
  // The first and last packets can be read. Between them are cut-off JSON, a reward without data
  // and a type outside the enum, and each is dropped without stopping the rest.
  auto rewards =
      Take({Packet(RewardType::Goods, GoodsRewardPacket{GoodsType::Coin, 5, 50}),
            {.Type = RewardType::Item, .Data = "{\"ItemId\":"},
            {.Type = RewardType::Goods},
            {.Type = static_cast<RewardType>(99), .Data = "{}"},
            Packet(RewardType::InventorySlot, InventorySlotRewardPacket{InventoryType::Revenant, 5, 90})});
  EXPECT_EQ(rewards.size(), 2u);
  auto stored = UserDataUseCase().GetModel();
  // The packet's second number is the new total. The stored gold becomes 50, not a sum with the 5,
  // and the slot count below becomes 90 in the same way.
  EXPECT_EQ(stored->Gold, 50);
  EXPECT_EQ(stored->RevenantInventorySlotCount, 90);
}

TEST_F(RewardIntakeTest, EachKindChangesItsOwn) {
  Take({Packet(RewardType::Exp, ExpPacket{ExpType::SeasonPassExp, false, 8, 4, 4}),
        Packet(RewardType::Cosmetic, CosmeticRewardPacket{7}),
        Packet(RewardType::Cosmetic, CosmeticRewardPacket{8})});
  EXPECT_EQ(account->Level, 3);
  EXPECT_EQ(UserSeasonPassUseCase().GetInfo()->CurrentLevel, 8);
  // Cosmetic 8 is of type "Hat" and lights nothing, while the frame lights a badge under its type
  // name and id.
  EXPECT_THAT(lit, ElementsAre(std::pair("ProfileFrame", 7)));

  // The ticket arrives at 20:00 on the 5th. At 04:59 on the 6th there is still 1, and at 05:00
  // there are 2, though just nine hours have passed.
  ServerTime::SetNow(DateTime::Of(2024, 3, 5, 20).Ticks);
  Take({Packet(RewardType::AdmissionTicket,
               AdmissionTicketRewardPacket{.TicketType = AdmissionTicketType::Invasion, .TotalValue = 1})});
  EXPECT_EQ(elixir->CurrentPoint, 5) << "another type of ticket";
  auto tickets = UserRecoveryUseCase().GetModel(AdmissionTicketType::Invasion);
  ServerTime::SetNow(DateTime::Of(2024, 3, 6, 4, 59).Ticks);
  EXPECT_EQ(tickets->GetPointByTimeElapsed(), 1) << "it is still the same day";
  ServerTime::SetNow(DateTime::Of(2024, 3, 6, 5).Ticks);
  EXPECT_EQ(tickets->GetPointByTimeElapsed(), 2);
  Take({Packet(RewardType::AdmissionTicket,
               AdmissionTicketRewardPacket{.TicketType = AdmissionTicketType::Elixir, .TotalValue = 30})});
  // The model that the header hook hands out is changed in place, and the total of 30 is kept
  // although MaxCount is 20.
  EXPECT_EQ(elixir->CurrentPoint, 30);
  EXPECT_EQ(elixir->BuyRemainCountDayCur, 2);
}

TEST_F(RewardIntakeTest, ATicketOfWhichSeveralComeInADayIsHeldAtOnce) {
  // Four hours are less than a day, so this ticket follows its charging time instead of the change
  // of day. The row is altered before the packet is taken.
  const_cast<AdmissionTicketMaster&>(*AdmissionTicketMaster::Get(2)).ChargingTime = 4 * 60 * 60;
  ServerTime::SetNow(DateTime::Of(2024, 3, 5, 9).Ticks);
  Take({Packet(RewardType::AdmissionTicket,
               AdmissionTicketRewardPacket{.TicketType = AdmissionTicketType::Invasion, .TotalValue = 1})});
  EXPECT_EQ(UserRecoveryUseCase().GetModel(AdmissionTicketType::Invasion)->GetPointByTimeElapsed(), 1);
}

}  // namespace
}  // namespace Api
