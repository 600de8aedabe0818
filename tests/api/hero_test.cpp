/*
 * Plays the growth of heroes and their equipment through the use cases: levels, resets, evolution,
 * wearing, rerolling options. A use case changes the local models from the server's reply, and
 * ExpectSameAccount is called after the steps to see that both sides still agree. The tests depend
 * on the rows and configs that the fixture adds, above all on the three levels and on material
 * group 5.
 */
#include "account_test.h"
#include "api/equip/equip_use_cases.h"
#include "api/hero/hero_use_cases.h"
#include "data/config/global_config.h"
#include "master/story_masters.h"

namespace Api {
namespace {

// Lays out the tables and configs first and calls Enter() last, so each test begins with complete
// tables and an account that has been entered.
class HeroTest : public AccountTest {
 protected:
  HeroTest() {
    for (int level : {1, 2, 3}) {
      rows.Add<RevenantLevelTableMaster>(
          {.Id = level, .GroupKey = 1, .Level = level, .RewardType = "Goods", .Param1 = "Coin", .Param2 = 7});
      // The ids are 6 to 8, apart from the ids 1 to 3 of the coin rows for the same levels.
      rows.Add<RevenantLevelTableMaster>(
          {.Id = level + 5, .GroupKey = 1, .Level = level, .RewardType = "Item", .Param1 = "2", .Param2 = 1});
      rows.Add<EquipLevelMaster>(
          {.id = level, .GroupKey = 5, .Level = level, .RewardType = "Item", .Param1 = "2", .Param2 = 3});
    }
    // Hero 11 becomes 12 by way of material group 5, whose row names hero 11 again, so a second
    // hero 11 can be the material.
    rows.Add<RevenantEvolutionMaster>({.id = 1, .RevenantId = 11, .MaterialGroup = 5, .EvolutionId = 12});
    rows.Add<RevenantEvoultionMaterialMaster>({.id = 1, .MaterialGroup = 5, .RevenantId = 11});
    rows.Add<RevenantStoryMaster>({.Id = 70, .CharKey = 1, .Reward = 10});
    // Two skills for rarity N are what makes Options.at(1) exist in the equipment test.
    SetConfig("EquipSubSkillCount", R"([{"Rarity":"N","SkillCount":2}])");
    // Two prices, one with no option locked and one with a single option locked, so the two rolls
    // in the test are paid differently.
    SetConfig("ChangeEquipmentOption", R"([{"LockedOption":0,"RewardType":2,"Param1":2,"Param2":3},
                                           {"LockedOption":1,"RewardType":5,"Param1":14,"Param2":3}])");
    for (int skill : {1, 2, 3, 4, 5, 6}) rows.Add<EquipSkillMaster>({.id = skill});
    Enter();
  }
};

TEST_F(HeroTest, HeroesGrow) {
  auto hero = Hero(0), third = Hero(2);
  auto spent = Await(Character::LevelUp::UseCase::ConnectAsync(user, hero, 2));
  EXPECT_EQ(hero->Level, 3);
  // Two levels use up two of the item, but the entry carries what is left, 98, and not the 2 that
  // went.
  EXPECT_EQ(spent->at(0)->Count, 98);
  ExpectSameAccount();
  EXPECT_EQ(Await(Hero::RevenantLevelReset::UseCase::ConnectAsync(hero))->size(), 2u);
  Await(Hero::Lock::UseCase::ConnectAsync(hero));
  ExpectSameAccount();

  // The first two heroes are in a team.
  auto evolved = Await(Hero::RevenantEvolution::UseCase::ConnectAsync({{hero, {third}}}));
  EXPECT_THAT(evolved->Evolved, testing::ElementsAre(hero));
  EXPECT_EQ(hero->HeroId(), 12);
  // The third hero was used up as material. The test takes it out of the local list itself before
  // the accounts are compared.
  UserCharacterUseCase().Remove(*third);
  ExpectSameAccount();

  Await(Hero::ClaimRevenantStoryReward::UseCase::ConnectAsync(1, 70));
  EXPECT_EQ(user->RevenantCollection.at(0).StoryId, 70);
  ExpectSameAccount();
}

TEST_F(HeroTest, EquipmentIsWornAndGrows) {
  auto hero = Hero(0);
  auto hat = Piece(0), other = Piece(1), third = Piece(2);
  Await(Equip::Change::UseCase::ConnectAsync(hero, {{EquipSlotType::Hat, hat}}));
  Await(Equip::Change::UseCase::ConnectAsync(hero, {{EquipSlotType::Hat, other}}));
  EXPECT_EQ(hero->GetEquip(E_EquipSlot::Hat), other);
  ExpectSameAccount();
  // Call sends the request past the use case, so the server puts the piece on and the local models
  // don't hear of it. The same change is then sent again and must still leave both sides equal.
  Call(Equip::Change::Request{.RevenantIdx = hero->Uid, .EquipInfo = {{third->Uid, EquipSlotType::Hat}}});
  Await(
      Equip::Change::UseCase::ConnectAsync(hero, {{EquipSlotType::Hat, third}}));  // the first reply was lost
  ExpectSameAccount();
  Await(Equip::Unequip::UseCase::ConnectAsync(third));
  ExpectSameAccount();

  Await(Equip::LevelUp::UseCase::ConnectAsync(user, hat, 2));
  EXPECT_EQ(hat->Level, 3);
  ExpectSameAccount();
  Await(Equip::Reset::UseCase::ConnectAsync(user, hat));
  ExpectSameAccount();

  auto evolved = Await(Equip::EquipmentEvolution::UseCase::ConnectAsync({{hat, {other}}}));
  EXPECT_THAT(evolved->Evolved, testing::ElementsAre(hat));
  UserEquipUseCase().Remove(other->Uid);
  ExpectSameAccount();

  // Rolled for gems, then, with one option kept, for an item.
  third = Await(Equip::ChangeOption::UseCase::ConnectAsync(user, third->Uid, 0));
  ExpectSameAccount();
  // Noted before the second roll, because third is replaced there by the piece that ChangeOption
  // returns.
  int kept = third->Options.at(1).OptionID;
  Await(Equip::OptionLock::UseCase::ConnectAsync(third, 1));
  Await(Equip::Lock::UseCase::ConnectAsync(third));
  ExpectSameAccount();
  third = Await(Equip::ChangeOption::UseCase::ConnectAsync(user, third->Uid, 0));
  EXPECT_EQ(third->Options.at(1).OptionID, kept);
  ExpectSameAccount();
}

TEST_F(HeroTest, ARefusalChangesNothing) {
  auto hero = Hero(0);
  // The level tables end at 3, so a rise by 50 is refused. The level has to be untouched
  // afterwards, which means that nothing may be booked before a good reply.
  EXPECT_THROW(Await(Character::LevelUp::UseCase::ConnectAsync(user, hero, 50)), CompletedException);
  EXPECT_EQ(hero->Level, 1);
  ExpectSameAccount();
}

}  // namespace
}  // namespace Api
