/*
 * Checks the figures that master rows turn into: status bonuses, enemy stats, damage reductions,
 * missiles and hero skills. Rows are written by hand, wrapped in data objects, and the results
 * compared with amounts worked out from the row values, where shares are mostly given in
 * thousandths. Tests that look rows up by key must add them through MasterRows before they
 * construct the data object. PickedSkillCount is shared by the whole program, so a test that
 * replaces it sets it back to 0 at its end.
 */
#include <gmock/gmock.h>

#include "data/characters/data_character_ability.h"
#include "data/characters/data_character_enemy.h"
#include "data/skills/data_charge_skill.h"
#include "data/skills/data_damage_reduce.h"
#include "data/skills/data_hero_skill.h"
#include "data/skills/status_skill_manager.h"
#include "support/master_rows.h"

namespace Korvane {
namespace {

using testing::ElementsAre;

// Each call makes a new object, even for equal arguments, which matters because removal goes by
// the object. Amounts grow with the level: MaxHp at 100 thousandths and level 2 takes 200
// thousandths of 2000, which is 400.
Shared<DataStatusSkill> Skill(const char* type, const char* apply, int value, int value2 = 0, int level = 1) {
  return std::make_shared<DataStatusSkill>(
      std::make_shared<StatusSkillMaster>(
          StatusSkillMaster{.SkillType = type, .Apply = apply, .SkillValue = value, .SkillValue2 = value2}),
      level);
}

StatusSkillManager Manager() {
  return {Stats{.Hp = 2000, .Atk = 1000, .AtkSpeed = 200, .ChargeAtkSpeed = 100, .MoveSpeed = 300},
          10,
          {{.Time = 1, .MoveTime = 2}, {.Time = 2}, {.Time = 3, .MoveTime = 4}}};
}

TEST(StatusSkills, AddWhatTheirTypeSays) {
  // lastAmount is what ApplySkill returns for the last skill, while bonus reads the total it left
  // behind. The two may differ: ElementDamage returns 7 and leaves its rate at 0.
  struct Case {
    std::vector<Shared<DataStatusSkill>> skills;
    int lastAmount;
    std::function<float(const StatusSkillManager&)> bonus;
    float expected;
  };
  // Order matters in the first two rows: with the flat 100 first, the share is a tenth of 1100, so
  // 110 and 210 in all; with the share first it is a tenth of 1000. ChargeTimeReduce returns
  // milliseconds for the last step, a tenth of 3 seconds, and index 9 lies past the end and reads
  // that last step. ChargeMoveTime counts from 1: half of 2 is 1, and the second step has no move
  // time to halve.
  const Case cases[] = {
      {{Skill("AttackStatus", "Default", 100), Skill("AttackStatus", "Percent", 100)},
       110,
       [](auto& m) { return m.AtkStatus; },
       210},
      {{Skill("AttackStatus", "Percent", 100), Skill("AttackStatus", "Default", 100)},
       100,
       [](auto& m) { return m.AtkStatus; },
       200},
      {{Skill("AttackStatus", "", 100), Skill("AttackNormal", "Percent", 100)},
       110,
       [](auto& m) { return m.AtkNormal; },
       110},
      {{Skill("AttackUpByHp", "Percent", 5)}, 10, [](auto& m) { return m.AtkTag; }, 10},
      {{Skill("AttackSpeed", "Percent", 55)}, 11, [](auto& m) { return m.ChargeAtkSpeed; }, 6},
      {{Skill("MoveSpeed", "Default", 10, 5, 3)}, 60, [](auto& m) { return m.MoveSpeed; }, 60},
      {{Skill("MaxHp", "Percent", 100, 0, 2)}, 400, [](auto& m) { return m.Hp; }, 400},
      {{Skill("Evasion", "Percent", 15)}, 15, [](auto& m) { return m.EvasionMelee; }, 15},
      {{Skill("BossDamageRate", "Default", 20, 0, 3)}, 60, [](auto& m) { return m.BossDamageRate; }, 0.18f},
      {{Skill("TagCooltimeReduce", "Percent", 200)}, 200, [](auto& m) { return m.TagCooltime; }, 2},
      {{Skill("ChargeTimeReduce", "Percent", 100)}, 300, [](auto& m) { return m.ChargeTime(9); }, 2.7f},
      {{Skill("ChargeMoveTime", "Percent", 500)}, 2000, [](auto& m) { return m.ChargeMoveTime(1); }, 1},
      {{Skill("ChargeMoveTime", "Percent", 500)}, 2000, [](auto& m) { return m.ChargeMoveTime(2); }, 0},
      {{Skill("ElementDamage", "Default", 7)}, 7, [](auto& m) { return m.ElementDamageRate; }, 0},
  };
  for (auto& [skills, lastAmount, bonus, expected] : cases) {
    SCOPED_TRACE(skills.back()->Master->SkillType);
    auto manager = Manager();
    int amount = 0;
    for (auto& skill : skills) amount = manager.ApplySkill(skill);
    EXPECT_EQ(lastAmount, amount);
    EXPECT_FLOAT_EQ(expected, bonus(manager));
  }
}

// Everything that it holds, to the last digit.
auto BonusesOf(const StatusSkillManager& manager) {
  // The plain bonuses are compared as bit patterns, so the smallest rounding difference fails. The
  // bit_cast compiles only while StatusBonuses is trivially copyable and exactly fills a whole
  // number of ints. The charge steps are gathered separately, as floats.
  std::vector<float> charges;
  for (auto& step : manager.ChargeBonuses())
    charges.insert(charges.end(), {step.Time, step.MoveTime, step.MovePower, step.MoveStopDistance});
  return std::pair(std::bit_cast<std::array<int, sizeof(StatusBonuses) / sizeof(int)>>(
                       static_cast<const StatusBonuses&>(manager)),
                   charges);
}

TEST(StatusSkills, GiveTheSameWhetherSharedOrOneByOne) {
  PickedSkillCount = [] { return 3; };
  std::mt19937 dice(7);
  auto roll = [&](int from, int to) { return std::uniform_int_distribution(from, to)(dice); };
  auto types = engine::EnumValues<E_StatusSkillType>();
  for (int i = 0; i < 300; ++i) {
    // In half of the cases a few kinds only, as some kinds stand in the way of adding others up.
    int kinds = i % 2 == 0 ? static_cast<int>(types.size()) : 3;
    int firstKind = roll(0, static_cast<int>(types.size()) - kinds);
    auto some = [&](int count) {
      StatusSkillList skills;
      while (static_cast<int>(skills.size()) < count) {
        // From the second skill on, about one in three repeats the pointer before it, so the lists
        // also contain the very same skill several times.
        if (!skills.empty() && roll(0, 2) == 0)
          skills.push_back(skills.back());
        else
          skills.push_back(
              Skill(std::string(EnumName(types[static_cast<size_t>(firstKind + roll(0, kinds - 1))])).c_str(),
                    roll(0, 1) ? "Percent" : "Default", roll(-50, 333), roll(1, 200)));
      }
      return skills;
    };
    StatusSkillList own = some(3), lent = some(40), later = some(5);
    // Built once and applied to three managers in turn, so applying it must not change it. Hero 0
    // skips its own skills and meets the shared ones with an untouched manager; the later skills
    // show whether the totals they build on agree.
    SharedStatusSkills shared(lent);
    for (int hero = 0; hero < 3; ++hero) {
      auto oneByOne = Manager(), quick = Manager();
      auto both = [&](const StatusSkillList& skills) {
        for (auto& skill : skills) EXPECT_EQ(oneByOne.Apply(*skill), quick.Apply(*skill));
      };
      if (hero > 0) both(own);
      for (auto& skill : lent) oneByOne.Apply(*skill);
      quick.Apply(shared);
      both(later);
      ASSERT_EQ(BonusesOf(oneByOne), BonusesOf(quick)) << "case " << i;
    }
  }
  PickedSkillCount = [] { return 0; };
}

TEST(StatusSkills, GiveFractionsAndSeconds) {
  // The second value is 200 times level 2, so 400 thousandths: 0.4 as it is, or 4 as a share of
  // the 10 passed in. The time takes the first value as milliseconds, 250 times 2.
  EXPECT_FLOAT_EQ(0.4f, Skill("Def", "Default", 250, 200, 2)->GetSkillValue2Float(10));
  EXPECT_FLOAT_EQ(4, Skill("Def", "Percent", 250, 200, 2)->GetSkillValue2Float(10));
  EXPECT_FLOAT_EQ(0.5f, Skill("Def", "Percent", 250, 200, 2)->GetSkillValueTime());
}

TEST(StatusSkills, CountThePickedSkillsUpToALimit) {
  // Three picked skills at 20 each give 60; seven would give 140 and are held at the second value,
  // 100.
  for (auto [picked, expected] : {std::pair(3, 60), std::pair(7, 100)}) {
    // The function keeps its own copy of the number because it outlives the loop variable.
    PickedSkillCount = [picked = picked] { return picked; };
    auto manager = Manager();
    manager.ApplySkill(Skill("AttackRelicCount", "Default", 20, 100));
    EXPECT_EQ(expected, manager.AtkNormal);
    EXPECT_EQ(expected, manager.AtkCharge);
    EXPECT_EQ(0, manager.AtkTag);
  }
  PickedSkillCount = [] { return 0; };
}

TEST(StatusSkills, LeaveNothingBehindWhenRemoved) {
  auto share = Skill("AttackNormal", "Percent", 100), flat = Skill("AttackStatus", "Default", 100);
  auto manager = Manager();
  manager.ApplySkill(share);
  manager.ApplySkill(Skill("ChargeTimeReduce", "Default", 100));
  manager.ApplySkill(Skill("RecoveryHpUp", "Default", 50));
  manager.ApplySkill(flat);
  EXPECT_EQ(100, manager.AtkNormal);
  manager.RemoveSkill(Skill("AttackNormal", "Percent", 100));  // one like it, but not it
  // A removal that matches nothing still recalculates the rest, and now the share is a tenth of
  // 1000 + 100.
  EXPECT_EQ(110, manager.AtkNormal) << "the general attack comes first when all are applied anew";
  manager.RemoveSkill(flat);
  EXPECT_EQ(0, manager.AtkStatus);
  EXPECT_EQ(100, manager.AtkNormal);
  EXPECT_FLOAT_EQ(0.05f, manager.AddHpHealRate);
  EXPECT_FLOAT_EQ(0.1f, manager.ChargeTimeReduce(0));
}

TEST(Enemies, GrowWithTheirLevelAndAsChampions) {
  MasterRows rows;
  EnemyMaster row{.Key = "Wolf", .Scale = 2, .MonType1 = "Ground", .MonType2 = "Wolf", .SummonKey1 = "Pack"};
  row.HpMin = 100, row.HpMax = 1090;
  row.ElementDamageMin = row.ElementDamageMax = 100;
  row.KnockbackResist = 1;
  rows.Add(row);
  // Bear has no row and drops out of the pack, which leaves one enemy. The wolf and its pack refer
  // to each other, so expanding them eagerly would never end.
  rows.Add<EnemySummonMaster>({.Key = "Pack", .Monster1 = "Wolf", .Monster3 = "Bear"});

  DataCharacterEnemy wolf(EnemyMaster::Get("Wolf"), 45);
  // Health grows evenly from HpMin at level 1: (1090 - 100) / 99 is 10 a level, and level 45 is 44
  // steps up.
  EXPECT_EQ(100 + 440, wolf.Hp());
  EXPECT_THAT(wolf.MonsterTypes, ElementsAre(E_MonsterType::Ground));
  ASSERT_EQ(1u, wolf.Summons[0]->Enemies().size()) << "a wolf, which calls wolves in its turn";

  Row<EnemyReinforceMaster> champion =
      std::make_shared<EnemyReinforceMaster>(EnemyReinforceMaster{.ColorType = "Pink",
                                                                  .Scale = 1.5f,
                                                                  .AddLevel = 5,
                                                                  .Hp = 501,
                                                                  .ElementDamage = 500,
                                                                  .AddKnockbackResist = 3});
  wolf.Reinforce(champion);
  EXPECT_EQ(50, wolf.Level);
  // Level 50 has a base of 590, and 501 thousandths of it are 295.59, rounded to 296.
  EXPECT_EQ(590 + 296, wolf.Hp());
  EXPECT_FLOAT_EQ(0.15f, wolf.ElementDamageRate());
  EXPECT_EQ(3, wolf.Scale);
  EXPECT_EQ((Color{1, 235 / 255.0f, 4 / 255.0f, 1}), wolf.ReinforceColor);
  wolf.Reinforce(champion);
  // The level rises again, to 55 and a base of 640, but the health share is replaced: 320.64
  // becomes 321. Knockback resistance does pile up, 1 + 3 + 3. A clone keeps the level and loses
  // the share.
  EXPECT_EQ(640 + 321, wolf.Hp()) << "the shares count once";
  EXPECT_EQ(7, wolf.KnockbackResist);
  EXPECT_EQ(640, wolf.Clone()->Hp());
}

TEST(Enemies, AreReinforcedByWeightAndSeed) {
  MasterRows rows;
  // The weights come to 0, 1 and 2, so id 1 can't be drawn at all. A key without rows gives a null
  // pick.
  for (int id : {1, 2, 3}) rows.Add<EnemyReinforceMaster>({.id = id, .Key = "A", .ProbWeight = id - 1});
  auto picks = [](int seed) {
    DataEnemyReinforce reinforce("A", seed);
    std::vector<int> ids;
    for (int i = 0; i < 50; ++i) ids.push_back(reinforce.Pick()->id);
    return ids;
  };
  EXPECT_EQ(picks(5), picks(5));
  EXPECT_THAT(picks(5),
              testing::AllOf(testing::Contains(2), testing::Contains(3), testing::Not(testing::Contains(1))));
  EXPECT_EQ(nullptr, DataEnemyReinforce("B", 5).Pick());
}

TEST(DamageReduce, CoversTheHitsOfItsType) {
  using Hit = E_DamageType;
  struct Case {
    const char* type;
    bool isMove;
    std::vector<Hit> covered, others;
  };
  // An unknown type name covers everything, just as All does. DotDamageAll takes in the elemental
  // kinds, while DotDamage_Fire covers neither the plain kind nor poison. Missile reaches further
  // than its name, to charge attacks and unknown hits, yet leaves out MeleeMissile.
  const Case cases[] = {
      {"All", false, {Hit::Unknown, Hit::Boss}, {}},
      {"Misspelt", false, {Hit::Unknown, Hit::Boss}, {}},
      {"Move", true, {Hit::Trap}, {}},
      {"Move", false, {}, {Hit::Trap}},
      {"TrapAll", false, {Hit::Trap, Hit::GroundTrap}, {Hit::Missile}},
      {"DotDamageAll", false, {Hit::DotDamage, Hit::DotDamage_Lightning}, {Hit::BodyAttack}},
      {"DotDamage_Fire", false, {Hit::DotDamage_Fire}, {Hit::DotDamage, Hit::DotDamage_Poison}},
      {"Missile",
       false,
       {Hit::Missile, Hit::ChargeAttack, Hit::DotDamage, Hit::Unknown},
       {Hit::MeleeMissile}},
  };
  for (auto& [type, isMove, covered, others] : cases) {
    SCOPED_TRACE(type);
    DataDamageReduce reduce(DamageReduceMaster{.SkillType = type, .SkillValue = 200});
    EXPECT_FLOAT_EQ(0.2f, reduce.ReduceRate);
    for (auto hit : covered) EXPECT_TRUE(reduce.IsActive(hit, isMove)) << EnumName(hit);
    // The list form is false if none of its hits is covered, and also for an empty list, even
    // under All.
    EXPECT_FALSE(reduce.IsActive(others, isMove));
  }
}

TEST(DamageReduce, CoversTheEnemiesOfItsType) {
  MasterRows rows;
  rows.Add<EnemyMaster>({.Key = "Bat", .MonType1 = "Sky"});
  DataCharacterEnemy champion(EnemyMaster::Get("Bat"), 1);
  champion.IsReinforce = true;
  for (auto [type, expected] : {std::pair("MonType_Normal", true), std::pair("MonType_Champion", true),
                                std::pair("MonType_Boss", false), std::pair("MonType_Sky", true),
                                std::pair("MonType_Ground", false), std::pair("Missile", false)})
    EXPECT_EQ(expected, DataDamageReduce(DamageReduceMaster{.SkillType = type}).IsActive(champion)) << type;
}

TEST(Missiles, RoundTheirKnockbackToEven) {
  auto missile = [](int forced) {
    return DataMissile(std::make_shared<MissileMaster>(MissileMaster{
        .KnockbackRate = 500, .SpeedStartMin = 5, .SpeedStartMax = 7, .ForceKnockBack = forced}));
  };
  auto free = missile(0), fixed = missile(3);
  // Halves go to the even neighbour: 5 gives 2.5 and then 2, 7 gives 3.5 and then 4. A forced 3
  // overrides whatever was set, so 1.5 becomes 2 both times.
  for (auto [knockback, expected] : {std::pair(5, 2), std::pair(7, 4)}) {
    free.SetKnockback(knockback);
    fixed.SetKnockback(knockback);
    EXPECT_EQ(expected, free.Knockback());
    EXPECT_EQ(2, fixed.Knockback());
  }
  std::set<int> speeds;
  for (int i = 0; i < 100; ++i) speeds.insert(free.SpeedStart());
  EXPECT_THAT(speeds, ElementsAre(5, 6)) << "drawn anew each time, without the upper end";
}

TEST(Missiles, ShareTheSkillsOfTheirOwner) {
  MasterRows rows;
  for (int id : {1, 2})
    rows.Add<MissileScriptMaster>({.id = id, .Key = "Volley", .MissileId = id == 1 ? "Arrow" : "Gone"});
  rows.Add<MissileMaster>({.MissileId = "Arrow", .MissileProperty1 = "Split", .LifeTime = 2});
  for (int id : {1, 2})
    rows.Add<MissilePropertyMaster>({.id = id,
                                     .SkillId = "Split",
                                     .SkillType = id == 1 ? "MissileAddSide" : "AddSpeed",
                                     .SkillValue = 50});

  DataMissileScript volley("Volley");
  ASSERT_EQ(2u, volley.Scripts.size());
  // A script whose missile has no row keeps its place in the list with a null missile, and the
  // duration comes from Arrow alone.
  EXPECT_EQ(nullptr, volley.Scripts[1].DataMissile);
  EXPECT_EQ(2, volley.MissileDuration());
  auto& own = volley.Scripts[0].DataMissile->SelfMissileSkills;
  auto skills = std::make_shared<MissileSkills>(MissileSkills{own[0]->Copy(), own[1]->Copy()});
  volley.ApplyMissileSkills(skills);

  // Merging depends on the type: MissileAddSide gains a level, AddSpeed adds the values, 50 + 50.
  // Different types are refused with false.
  EXPECT_TRUE(own[0]->Merge(*skills->at(0)));
  EXPECT_EQ(2, own[0]->Level);
  EXPECT_TRUE(own[1]->Merge(*skills->at(1)));
  EXPECT_EQ(100, own[1]->SkillValue);
  EXPECT_EQ(50, skills->at(1)->SkillValue);
  skills->at(0)->SkillType = E_MissileSkillType::Explosion;
  EXPECT_FALSE(own[0]->Merge(*skills->at(0)));

  // The caller's list is shared, not copied, so clearing nulls its entries in place and its length
  // stays 2.
  volley.ClearMissileSkills();
  EXPECT_THAT(*skills, ElementsAre(nullptr, nullptr));
}

TEST(HeroSkills, AreMergedAndStored) {
  MasterRows rows;
  rows.Add<HeroSkillMaster>({.HeroSkillId = "Thorns", .SkillType = "ThornsMissile", .MaxLevel = 5});
  DataHeroSkill skill("Thorns"), other("Thorns");
  skill.Level = 4;
  other.Level = 3;
  // 4 + 3 is held at MaxLevel 5, and the surplus is forgotten: taking the other skill away again
  // later leaves 5 - 3 = 2, not 4.
  skill.Merge(other);
  EXPECT_EQ(5, skill.Level);
  skill.IncreaseCustomCount(0);
  EXPECT_TRUE(skill.IncreaseCustomCount(2));
  EXPECT_TRUE(skill.IncreaseCustomCount(2));
  DataHeroSkill restored(skill.GetRawData());
  EXPECT_EQ(E_HeroSkillType::ThornsMissile, restored.SkillType);
  EXPECT_EQ(2, restored.CustomCount);
  EXPECT_EQ(1, restored.MergeCount);
  EXPECT_EQ(0, restored.Copy()->MergeCount);
  restored.DeMerge(other);
  EXPECT_EQ(2, restored.Level);
}

TEST(Missiles, CopiesOfSkillsShareWhatTheyShould) {
  DataChargeSkill step(std::make_shared<EquipWeaponChargeMaster>());
  // The same script goes into both fields, so the copy shows that one is shared and the other
  // dropped.
  step.MissileScript = step.EnhancedMissileScript = DataMissileScript::CreateCustom(nullptr);
  EXPECT_EQ(step.MissileScript, step.Copy().MissileScript);
  EXPECT_EQ(nullptr, step.Copy().EnhancedMissileScript);

  auto row = std::make_shared<MissilePropertyMaster>(MissilePropertyMaster{.SkillType = "Stun"});
  DataMissileSkill skill(row, 1), higher(row, 3);
  EXPECT_TRUE(skill.Update(higher));
  EXPECT_FALSE(skill.Update(higher));
}

}  // namespace
}  // namespace Korvane
