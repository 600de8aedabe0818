/*
 * Checks how heroes are put together from what the account stores and what the master tables say.
 * Entities go into the shared repository, by hand or through packets, and the use cases build
 * models from them with the worn equipment, the skin and the help of other held heroes worked in.
 * A model's changes reach the stored entity through Update, which is why tests look at both sides.
 * Teams, rewards and evolution recipes are read over the same heroes. The destructor empties the
 * repository for the next test.
 */
#include "engine_test.h"
#include "framework/data/config/server_time.h"
#include "master/config_masters.h"
#include "support/master_rows.h"
#include "userdata/heroes/hero_rewards.h"
#include "userdata/heroes/user_team_model.h"
#include "userdata/worlds/user_world_info_model.h"

namespace Korvane {
namespace {

using testing::ElementsAre;

// Heroes 11 to 13 are the grades of one group, 21 belongs to another.
class HeldHeroesTest : public EngineTest {
 protected:
  HeldHeroesTest() {
    for (int grade : {1, 2, 3}) AddHero(10 + grade, 1, grade);
    AddHero(21, 2, 1);
    rows.Add<HeroTagSkillMaster>({.Key = "Dash"});
    rows.Add<HeroSkinMaster>({.id = 5, .HeroGroupKey = 1, .Prefab = "Festive"});
    AddEquip({.id = 1, .EquipType = "Armor", .HpMin = 50});
    AddEquip({.id = 2, .EquipType = "Ring", .HpMin = 7});
    // A hero's AbilityGroupKey leads to the ability, and its SkillId to the status row. Each group
    // gives its own number as hit points, 1 or 2, so a sum shows whose help went in.
    for (int group : {1, 2})
      rows.Add<RevenantAbilityMaster>({.id = group,
                                       .AbilityGroupKey = group,
                                       .ApplyType = "All",
                                       .SkillType = "Status",
                                       .SkillId = "Aid" + std::to_string(group)});
    for (int group : {1, 2})
      rows.Add<StatusSkillMaster>({.id = group,
                                   .SkillId = "Aid" + std::to_string(group),
                                   .SkillType = "MaxHp",
                                   .Apply = "Default",
                                   .SkillValue = group});
  }
  ~HeldHeroesTest() override { RepositoryMain::Reset(); }

  void AddHero(int id, int group, int grade) {
    // A hero of level 1 has HpMin, 100, which the sums below start from; the highest level is 11.
    rows.Add<RevenantMaster>({.id = id,
                              .GroupKey = group,
                              .Rarity = "SR",
                              .Grade = grade,
                              .ElementType = "Fire",
                              .MaxLevel = 11,
                              .Prefab = "Plain",
                              .TagSkill = "Dash",
                              .HpMin = 100,
                              .HpMax = 200,
                              .AbilityGroupKey = group});
  }
  void AddEquip(EquipMaster row) {
    row.Rarity = "SR";
    row.Grade = 1;
    rows.Add(row);
  }

  RepositoryMain& account = RepositoryMain::Instance();
  UserCharacterUseCase heroes;
  MasterRows rows;
};

TEST_F(HeldHeroesTest, WearTheirEquipmentAndHelpEachOther) {
  // The place in Equips is the slot: 900 is the armour, 901 the right ring. The list has six
  // entries but the model fills it up to seven slots. Nobody holds 777, so that slot counts as
  // empty and a log entry is left.
  account.Equip.Set({{.Uid = 900, .EquipId = 1}, {.Uid = 901, .EquipId = 2}, {.Uid = 902, .EquipId = 2}});
  account.Character.Set({{.Uid = 1, .RevenantId = 11, .Level = 1, .Equips = {0, 900, 0, 0, 901, 777}},
                         {.Uid = 2, .RevenantId = 21, .Level = 1}});
  auto hero = heroes.GetModel(1);
  EXPECT_EQ(100 + 50 + 7 + 1 + 2, hero->DataCharacter->Hp()) << "level, armour, ring, and two heroes' help";
  EXPECT_EQ(7u, hero->Equips().size());
  EXPECT_TRUE(Logged("Equip UID not found  : 777"));
  EXPECT_EQ(E_EquipSlot::RingRight, hero->GetEquipSlot(901));
  EXPECT_EQ(E_EquipSlot::Weapon, hero->GetEquipSlot(0)) << "the first empty slot";

  // Ring 902 takes the right slot and 901 moves to the left, over the 777. Both rings now add 7,
  // and the two heroes' help of 1 + 2 stays.
  heroes.Update(*hero, [](auto& it) {
    it.SetEquip(E_EquipSlot::RingRight, UserEquipUseCase().GetModel(902));
    it.SetEquip(E_EquipSlot::RingLeft, UserEquipUseCase().GetModel(901));
  });
  EXPECT_EQ(100 + 50 + 7 + 7 + 3, hero->DataCharacter->Hp());
  heroes.Update(*hero, [](auto& it) { it.UnEquip(900); });
  EXPECT_EQ(100 + 7 + 7 + 3, hero->DataCharacter->Hp());
  EXPECT_THAT(account.Character.Get(1)->Equips, ElementsAre(0, 0, 0, 0, 902, 901, 0));
  EXPECT_EQ(1, heroes.GetEquippedCharacter(902)->Uid);
  // Empty slots are stored as 0, so a search for 0 must not find the hero who has some.
  EXPECT_EQ(nullptr, heroes.GetEquippedCharacter(0));
}

// Also another player's, whom the account doesn't hold.
TEST_F(HeldHeroesTest, AreHelpedByTheRunesThatAreTheirsAlone) {
  // The rune asks for hero group 1, which is that of hero 11. The hero has no Uid here, so its
  // group must come from its table row, and building the model is what sets the rune of the ring
  // handed in.
  rows.Add<EquipSkillMaster>({.id = 5, .ApplyHero1 = 1});
  for (auto [heroId, isHelped] : {std::pair(11, true), std::pair(21, false)}) {
    auto ring = UserEquipUseCase().GetDefaultModel(2, 1, {5});
    UserCharacterModel hero({.RevenantId = heroId, .Level = 1}, {ring}, nullptr);
    EXPECT_EQ(isHelped, ring->DataEquip->SubSkills.at(0)->IsActive) << heroId;
  }
}

TEST_F(HeldHeroesTest, TwoModelsOfOneThingDontUndoEachOthersChanges) {
  account.Equip.Set({{.Uid = 900, .EquipId = 1, .Level = 1}});
  account.Character.Set({{.Uid = 1, .RevenantId = 11, .Level = 1}});
  account.WorldInfo.Set({.WorldId = 5});
  // Both models are fetched before either is changed, so the second still has the old values.
  // Update must apply the change to what is stored now; if it wrote back the whole model, the lock
  // would set level 2 back to 1.
  auto change = [](auto useCase, auto key, const auto& first, const auto& second) {
    auto one = useCase.GetModel(key), other = useCase.GetModel(key);
    useCase.Update(*one, first);
    useCase.Update(*other, second);
  };
  auto lock = [](auto& it) { it.Lock(true); };
  change(heroes, 1, [](auto& it) { it.UpdateLevel(2); }, lock);
  change(UserEquipUseCase(), 900, [](auto& it) { it.SetRevenantIdx(7); }, lock);
  change(
      UserWorldInfoUseCase(), 5, [](auto& it) { it.UpdateWorldClear(true); },
      [](auto& it) { it.UpdateGainStarRewardStep(3); });
  EXPECT_EQ(2, account.Character.Get(1)->Level);
  EXPECT_TRUE(account.Character.Get(1)->IsLock);
  EXPECT_EQ(7, account.Equip.Get(900)->RevenantIdx);
  EXPECT_TRUE(account.Equip.Get(900)->IsLock);
  EXPECT_TRUE(account.WorldInfo.Get(5)->IsClear);
  EXPECT_EQ(3, account.WorldInfo.Get(5)->GainRewardStep);
}

TEST_F(HeldHeroesTest, OneThatTheTablesLackCostsNoOther) {
  // Hero 99 has no row and is left out of the list with a log entry. Skin 77 has none either, but
  // that costs the hero only the skin: the prefab falls back to the one of the hero's row.
  account.Character.Set({{.Uid = 1, .RevenantId = 99}, {.Uid = 2, .RevenantId = 21, .SkinId = 77}});
  auto all = heroes.GetAll();
  ASSERT_EQ(1u, all.size());
  EXPECT_EQ(2, all[0]->Uid);
  EXPECT_EQ("Plain", all[0]->DataCharacter->Prefab);
  EXPECT_TRUE(Logged("hero 99"));
  EXPECT_TRUE(Logged("not found skin id : 77"));
  // A hero without a row isn't stored at all.
  heroes.Update(RevenantPacket{.RevenantIdx = 3, .RevenantId = 98});
  EXPECT_FALSE(heroes.Has(3));
}

TEST_F(HeldHeroesTest, FollowTheServer) {
  heroes.Update(RevenantPacket{.RevenantIdx = 4, .RevenantId = 11, .Level = 2});
  account.Character.Get(4)->Equips[0] = 900;
  // The hero comes back a grade higher. The packet has no group, which is taken from the row of
  // hero 12, and the unknown skin 77 gives way to skin 5 of that group.
  heroes.Update(RevenantPacket{.RevenantIdx = 4, .RevenantId = 12, .Level = 3, .SkinId = 77, .IsLock = true});
  auto& entity = *account.Character.Get(4);
  EXPECT_EQ(12, entity.RevenantId);
  EXPECT_EQ(1, entity.GroupKey);
  EXPECT_EQ(5, entity.SkinId) << "the tables have lost the other";
  EXPECT_TRUE(entity.IsActive && entity.IsLock);
  EXPECT_EQ(900, entity.Equips[0]) << "the reply doesn't tell of equipment";

  auto model = heroes.GetModel(4);
  model->UpdateLevel(99);
  EXPECT_EQ(11, model->Level);
  EXPECT_EQ("Festive", model->DataCharacter->Prefab);
}

TEST_F(HeldHeroesTest, CanBeLookedAtBeforeTheyAreHeld) {
  // A hero not held still gets a model, inactive but with all seven slots and the skin of its
  // group. An id without a row gives null.
  auto preview = heroes.GetModelWithHeroId(11);
  EXPECT_FALSE(preview->IsActive);
  EXPECT_EQ(7u, preview->Equips().size());
  EXPECT_EQ(5, preview->Skin.SkinId);
  EXPECT_EQ(nullptr, heroes.GetDefaultModel(99));
  EXPECT_FALSE(heroes.GetModelWithGroupKey(1)->IsActive);

  // The next grade of hero 12 is 13. The preview keeps level 6 but has Uid 0, as it stands for no
  // stored hero. Hero 13 is the last of its group.
  account.Character.Set({{.Uid = 1, .RevenantId = 12, .Level = 6}, {.Uid = 2, .RevenantId = 13}});
  auto next = heroes.GetNextGradeModel(1);
  EXPECT_EQ(13, next->HeroId());
  EXPECT_EQ(6, next->Level);
  EXPECT_EQ(0, next->Uid);
  EXPECT_EQ(nullptr, heroes.GetNextGradeModel(2));
  EXPECT_TRUE(heroes.GetModel(2)->IsMaxEvolution());
}

TEST_F(HeldHeroesTest, AreKnownByTheCopyThatIsTrainedBest) {
  // Level goes before grade: 13 is the highest grade but has level 1. Uids 5 and 3 are level with
  // each other, and the lower Uid wins although it is stored later.
  account.Character.Set({{.Uid = 1, .RevenantId = 11, .GroupKey = 1, .Level = 1},
                         {.Uid = 2, .RevenantId = 13, .GroupKey = 1, .Level = 1},
                         {.Uid = 5, .RevenantId = 12, .GroupKey = 1, .Level = 4},
                         {.Uid = 3, .RevenantId = 12, .GroupKey = 1, .Level = 4},
                         {.Uid = 4, .RevenantId = 11, .GroupKey = 1, .Level = 2}});
  EXPECT_EQ(3, heroes.GetModelWithGroupKey(1)->Uid);
  EXPECT_EQ(4, heroes.GetModelWithHeroId(11)->Uid);
}

TEST_F(HeldHeroesTest, FuseWhenTheMaterialIsThereBesideThem) {
  rows.Add<RevenantEvolutionMaster>({.id = 1, .RevenantId = 11, .MaterialGroup = 8});
  // Adds a material to the one recipe, with a fresh row id at each call. A hero id of -1 leaves
  // the choice to element, rarity and grade.
  auto need = [&, id = 0](int heroId, const char* element = "", int grade = 0) mutable {
    rows.Add<RevenantEvoultionMaterialMaster>({.id = ++id,
                                               .MaterialGroup = 8,
                                               .RevenantId = heroId,
                                               .ElementType = element,
                                               .Rarity = "SR",
                                               .Grade = grade});
  };
  account.Character.Set({{.Uid = 1, .RevenantId = 11}, {.Uid = 2, .RevenantId = 21}});
  EXPECT_FALSE(heroes.CanFusion()) << "a recipe of nothing";
  need(21);
  EXPECT_TRUE(heroes.CanFusion());
  need(-1, "Fire", 1);
  EXPECT_TRUE(heroes.CanFusion()) << "one hero may count for several things";
  // Uid 1 is the only hero 11 and can't be its own material, so a second copy is needed.
  need(11);
  EXPECT_FALSE(heroes.CanFusion());
  account.Character.Set({.Uid = 3, .RevenantId = 11});
  EXPECT_TRUE(heroes.CanFusion());
  account.Team.Set({{.Id = 1, .Members = {3}}});
  EXPECT_TRUE(heroes.CanFusion()) << "the one in the team takes up the other";
  // Now 3 can't take up 1, which is locked, and 1 can't take up 3, which is in the team.
  account.Character.Set({.Uid = 1, .RevenantId = 11, .IsLock = true});
  EXPECT_FALSE(heroes.CanFusion());
}

TEST_F(HeldHeroesTest, StandInTeams) {
  account.Character.Set({{.Uid = 1, .RevenantId = 11, .Level = 1}, {.Uid = 2, .RevenantId = 21, .Level = 1}});
  // Nobody holds hero 9, so the second place of team 6 is empty and its Uid reads 0.
  account.Team.Set({{.Id = 5, .TeamType = WorldType::Durirude, .Members = {2, 1}},
                    {.Id = 6, .TeamType = WorldType::Gloomrift, .Members = {1, 9}},
                    {.Id = 7, .TeamType = WorldType::Storehouse}});
  UserTeamUseCase teams;
  EXPECT_EQ(WorldType::Storehouse, teams.GetModel(7)->TeamType);
  EXPECT_EQ(nullptr, teams.GetModel(8));
  auto team = teams.GetModel(WorldType::Gloomrift);
  EXPECT_EQ(1, team->Main()->Uid);
  EXPECT_EQ(nullptr, team->Sub());
  EXPECT_THAT(team->MemberUids(), ElementsAre(1, 0));
  EXPECT_EQ(nullptr, teams.GetModel(WorldType::Zedizev));
  EXPECT_TRUE(teams.GetModel(WorldType::Storehouse)->IsEmpty());
  EXPECT_TRUE(teams.IsInTeam(2) && !teams.IsInTeam(3));
  rows.Add<GlobalConfigMaster>({.Key = "HPBattlePowerCalcuValue", .ValueFloat = 1});
  // Two heroes with 100 hit points, each worth a point; the 1 + 2 that they give each other isn't
  // counted here.
  EXPECT_EQ(200, teams.GetModel(WorldType::Durirude)->GetTotalBattlePower());
}

TEST_F(HeldHeroesTest, AreFoundByTheRewardThatGaveThem) {
  account.Character.Set({{.Uid = 1, .RevenantId = 21, .Level = 4}});
  auto reward = [](RevenantPacket data) { return std::make_shared<RewardRevenant>(data); };
  // The Uid leads to the held hero and its level. For the table data the hero id is enough, even
  // if nobody holds hero 11.
  EXPECT_EQ(4, RewardExtension::GetCharacterModel(reward({.RevenantIdx = 1}))->Level);
  EXPECT_EQ(11, RewardExtension::GetDataRevenant(reward({.RevenantId = 11}))->Master->id);
  auto coins = std::make_shared<RewardGoods>(GoodsRewardPacket{.GoodsType = GoodsType::Coin, .Value = 5});
  EXPECT_EQ(nullptr, RewardExtension::GetDataRevenant(coins));
  // Coins carry a goods type and no item id; the row with the same ItemType supplies the id 1 and
  // the name.
  rows.Add<ItemMaster>({.id = 1, .ItemType = "Coin", .NameKey = "Coins"});
  std::vector<std::string> told;
  for (auto& [key, value] : RewardExtension::ToDictionary(coins)) told.push_back(key + " " + value);
  EXPECT_THAT(told, ElementsAre("item_type Goods", "item_id 1", "item_name Coins", "item_num 5"));
}

TEST_F(HeldHeroesTest, AreListedOnceAsMaterialOfEvolutions) {
  // Recipe 1 wants hero 21, recipe 2 any SR hero of Fire, which both held heroes are. Asked for
  // hero 1, the list has its own recipe's material, Uid 2. Asked for all recipes, Uid 2 fits both
  // but is listed once, and Uid 1 comes in through recipe 2 although nobody holds hero 12.
  rows.Add<RevenantEvolutionMaster>({.id = 1, .RevenantId = 11, .MaterialGroup = 1});
  rows.Add<RevenantEvolutionMaster>({.id = 2, .RevenantId = 12, .MaterialGroup = 2});
  rows.Add<RevenantEvoultionMaterialMaster>({.id = 1, .MaterialGroup = 1, .RevenantId = 21});
  RevenantEvoultionMaterialMaster anyOfFire{.id = 2, .MaterialGroup = 2, .RevenantId = -1};
  anyOfFire.ElementType = "Fire";
  anyOfFire.Rarity = "SR";
  rows.Add(anyOfFire);
  account.Character.Set({{.Uid = 1, .RevenantId = 11, .Level = 1}, {.Uid = 2, .RevenantId = 21, .Level = 1}});
  auto hero = [](int64_t uid) { return testing::Pointee(testing::Field(&UserCharacterModel::Uid, uid)); };
  EXPECT_THAT(heroes.GetTargetFusionableList(*heroes.GetModel(1)), ElementsAre(hero(2)));
  EXPECT_THAT(heroes.GetTargetFusionableList(), ElementsAre(hero(2), hero(1)));
}

}  // namespace
}  // namespace Korvane
