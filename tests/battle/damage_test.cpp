/*
 * Checks the number a DamageParameter works out against a target, and the hit points that linked
 * enemies share. Most tests start from a plain attack of 100, change one thing at a time and
 * compare the whole number that comes out, so the expected values show which rates add up and
 * which multiply. ResultDamage gives the number and leaves the target's hit points alone; the test
 * of linked enemies takes them away through Damaged.
 */
#include "battle/rules/damage_parameter.h"

#include "battle/characters/go_character_enemy.h"
#include "battle/rules/character_hp_link_manager.h"
#include "battle/rules/condition_property_up.h"
#include "data/skills/data_monster_damage_bonus.h"
#include "master/config_masters.h"
#include "support/battle_test.h"

namespace Korvane {
namespace {

using Condition = ConditionPropertyUp::E_Condition;
using Up = ConditionPropertyUp::E_Property;

struct DamageTest : BattleTest {
  // An attack of 100 that is never critical.
  static DamageParameter Attack(E_DamageType type = E_DamageType::Missile) {
    return DamageParameter(type, 100, nullptr, 0, -1, 0, 1);
  }
  // A list with a single bonus. value is the bound its condition is tested against, up the gain in
  // ‰, so 500 turns 100 into 150.
  static auto Bonus(Condition condition, int value, Up property, int up) {
    return std::make_shared<ConditionPropertyUps>(
        ConditionPropertyUps{std::make_shared<ConditionPropertyUp>(condition, value, property, up)});
  }
  // Strikes a new enemy with a row of its own each time, so a change made for one hit cannot leak
  // into the next. change edits the row before it is added, since the enemy is made from it.
  int Hit(const DamageParameter& attack, std::function<void(EnemyMaster&)> change = [](auto&) {}) {
    auto row = EnemyRow("Target" + std::to_string(++_targets));
    change(row);
    rows.Add<EnemyMaster>(row);
    return attack.ResultDamage(AddEnemy(row.Key)).Damage;
  }

 private:
  int _targets = 0;
};

TEST_F(DamageTest, IsWhatTheAttackAndTheTargetMakeOfIt) {
  auto attack = Attack();
  EXPECT_EQ(Hit(attack), 100);
  attack.AttackRate = 1.2f;
  EXPECT_EQ(Hit(attack), 120);
  // This attack gathers its changes: 100 × 1.2 is 120, a defence of 1000 halves that to 60, and
  // against a plain target the missile rate of 0.5 does the same.
  EXPECT_EQ(Hit(attack, [](auto& row) { row.DefMin = row.DefMax = 1000; }), 60);
  attack.SetMissileAttackRate(0.5f);
  EXPECT_EQ(Hit(attack), 60);
  // 36 is 30 × 1.2: against this team the 30 stands in for the 100, and the missile rate of 0.5
  // has no part in it.
  attack.SetExtensionAttackByTeam(E_Team::Enemy, 30);
  EXPECT_EQ(Hit(attack), 36);

  auto critical = Attack();
  critical.Critical = 1000;
  // The rate comes on top of the normal hit: 100 × (1 + 1.5) is 250.
  critical.CriticalDamageRate = 1.5f;
  EXPECT_EQ(Hit(critical), 250);
  critical.SetApplyCritical(false);
  EXPECT_EQ(Hit(critical), 100);

  auto boss = Attack();
  boss.BossDamageRate = 0.5f;
  EXPECT_EQ(Hit(boss), 100);
  EXPECT_EQ(Hit(boss, [](auto& row) { row.Grade = "Boss"; }), 150);

  using Kind = DamageParameter::DamageCalculateType;
  // The 50 is in ‰ of the target's 3000 hit points, which makes 150. The second form adds a normal
  // hit of 40.
  auto big = [](auto& row) { row.HpMin = row.HpMax = 3000; };
  EXPECT_EQ(Hit({E_DamageType::Trap, 50, nullptr, 1, Kind::PercentHp}, big), 150);
  EXPECT_EQ(Hit({E_DamageType::Trap, 50, nullptr, 1, Kind::NormalWithPercentHp, 40}, big), 190);
}

TEST_F(DamageTest, ElementsBeatEachOther) {
  auto water = Attack();
  water.ElementType = E_ElementType::Water;
  auto fire = [](auto& row) { row.ElementType = "Fire"; };
  EXPECT_EQ(Hit(water, fire), 120);
  // The rate is added to the advantage of 0.2 and not multiplied: 1 + 0.2 + 0.3 gives 150, where
  // 1.2 × 1.3 would give 156. Without an advantage it does nothing, as the next two hits show.
  water.ElementDamageRate = 0.3f;
  EXPECT_EQ(Hit(water, fire), 150);
  EXPECT_EQ(Hit(water, [](auto& row) { row.ElementType = "Lightning"; }), 100);
  EXPECT_EQ(Hit(water), 100);
  // Damage over time takes its advantage from this setting of its own. With 1 it doubles the hit,
  // where the usual 0.2 would give 120.
  rows.Add<GlobalConfigMaster>({.Key = "EnemyElementModifierDot", .ValueFloat = 1});
  auto dot = Attack(E_DamageType::DotDamage_Fire);
  dot.ElementType = E_ElementType::Water;
  EXPECT_EQ(Hit(dot, fire), 200);
}

TEST_F(DamageTest, EachResistanceMeetsItsOwnHits) {
  auto cool = [](auto& row) { row.CriticalDamageReduceMin = row.CriticalDamageReduceMax = 1000; };  // half
  auto wet = [](auto& row) {
    row.ElementType = "Fire";
    row.ElementDamageReduceMin = row.ElementDamageReduceMax = 1000;
  };
  auto attack = Attack();
  // Neither resistance touches a hit that is not critical or has no advantage of element.
  EXPECT_EQ(Hit(attack, cool), 100);
  EXPECT_EQ(Hit(attack, wet), 100);
  attack.ElementType = E_ElementType::Water;
  // The whole 120 is halved, not just the 20 that the element adds.
  EXPECT_EQ(Hit(attack, wet), 60);
  attack.Critical = 1000;
  attack.CriticalDamageRate = 1;
  // The critical hit of 200 is halved to 100. The attack is still of water, but this target is not
  // of fire, so the element adds nothing.
  EXPECT_EQ(Hit(attack, cool), 100);
}

TEST_F(DamageTest, TargetsTakeLessOrMore) {
  auto& enemy = AddEnemy();
  auto attack = Attack();
  // Less and more are summed first: 1 - 0.3 + 0.1 leaves 80, while multiplying would leave 77.
  // With 2 more taken off the sum falls below zero, and a tenth of the hit remains as the least.
  enemy.Status()->ApplyDamageReduce(0.3f);
  enemy.Status()->ApplyDamageIncrease(0.1f);
  EXPECT_EQ(attack.ResultDamage(enemy).Damage, 80);
  enemy.Status()->ApplyDamageReduce(2);
  EXPECT_EQ(attack.ResultDamage(enemy).Damage, 10);
}

TEST_F(DamageTest, BonusesCountUnderTheirConditions) {
  struct Case {
    Condition condition;
    int value;
    int expected;  // with 500 ‰ more
    E_DamageType type = E_DamageType::Missile;
  };
  auto& enemy = AddEnemy();
  // Both bounds include their own value: at 300 hit points "under 300" and "over 300" both pay,
  // while 299 and 301 do not. Prob is tried only with values whose outcome no roll can change.
  enemy.Status()->SetHp(300);
  for (auto& [condition, value, expected, type] : std::vector<Case>{
           {Condition::Always, 0, 150},
           {Condition::TargetHpUnder, 300, 150},
           {Condition::TargetHpUnder, 299, 100},
           {Condition::TargetHpOver, 300, 150},
           {Condition::TargetHpOver, 301, 100},
           {Condition::DistanceUnder, 9900, 100},  // none is known
           {Condition::DistanceOver, 0, 100},
           {Condition::NormalAttack, 0, 150},
           {Condition::NormalAttack, 0, 100, E_DamageType::BodyAttack},
           {Condition::ChargeAttack, 0, 150, E_DamageType::ChargeAttack},
           {Condition::ChargeAttack, 0, 100},
           {Condition::TagSkill, 0, 100},
           {Condition::CCDotDamageFire, 0, 150, E_DamageType::DotDamage_Fire},
           {Condition::CCDotDamageFire, 0, 100},
           {Condition::CCState, 0, 100},
           {Condition::Prob, 0, 150},
           {Condition::Prob, 1001, 100},
           {Condition::Boss, 0, 100},
           {Condition::Normal, 0, 150},
           {Condition::Champion, 0, 100},
       }) {
    // A new attack for each case, so that no bonus is carried into the next.
    auto attack = Attack(type);
    attack.SetConditionPropertyUp(Bonus(condition, value, Up::DamageUp, 500));
    EXPECT_EQ(attack.ResultDamage(enemy).Damage, expected) << EnumName(condition) << " " << value;
  }
}

TEST_F(DamageTest, BonusesHearHowItWent) {
  auto attack = Attack();
  auto bonuses = Bonus(Condition::Boss, 0, Up::DamageUp, 500);
  // Grows to its 300 ‰ over 2000 ms. After half a second a quarter of it is reached, 7.5 of 100,
  // and 107.5 is rounded up to 108.
  auto flight = std::make_shared<ConditionPropertyUp>(Condition::Always, 2000, Up::ElapsedTimeDamageUp, 300);
  bonuses->push_back(flight);
  std::string heard;
  // The target is no boss, so the first bonus reports a failure, and the second is still tried
  // after it.
  bonuses->front()->OnAfterFailed = [&](auto&) { heard += "failed "; };
  flight->OnAfterSucceed = [&](auto&) { heard += "succeeded"; };
  attack.SetConditionPropertyUp(bonuses);
  attack.ElapsedTimeForMissile = 0.5f;
  EXPECT_EQ(Hit(attack), 108);  // 75 ‰ by then
  EXPECT_EQ(heard, "failed succeeded");
}

TEST_F(DamageTest, CopiesLeaveOutWhatBelongsToOneMissile) {
  auto attack = Attack();
  attack.SetMissileAttackRate(3);
  attack.IsRelicDamage = true;
  attack.AddDamageType(E_DamageType::TagSkill);
  attack.SetConditionPropertyUp(Bonus(Condition::Always, 0, Up::DamageUp, 500));
  // The missile's rate of 3 and the conditional bonus are left behind, so the copy hits for 100
  // again. The relic mark and the added damage type go along.
  auto copy = attack.Copy();
  EXPECT_EQ(copy->Attack(), 100);
  EXPECT_TRUE(copy->IsRelicDamage);
  EXPECT_TRUE(copy->IsHeroSpecialAttack());
  EXPECT_FALSE(attack.Copy(0.5f)->IsRelicDamage);
  auto& enemy = AddEnemy();
  EXPECT_EQ(copy->ResultDamage(enemy).Damage, 100);
  // This copy keeps the bonus but still drops the missile's rate, which would have made it 450.
  EXPECT_EQ(attack.CopyWithProperties()->ResultDamage(enemy).Damage, 150);
  attack.BossDamageRate = 0.5f;
  EXPECT_EQ(Hit(*attack.Copy(), [](auto& row) { row.Grade = "Boss"; }), 150)
      << "what the hero is good at stays";
}

TEST_F(DamageTest, SharedHitPointsEndTogether) {
  auto &first = AddEnemy(), &second = AddEnemy(), &third = AddEnemy();
  std::string deaths;
  for (auto& [enemy, name] : {std::pair(&first, '1'), {&second, '2'}, {&third, '3'}}) {
    battle->HpLinkManager->AddLink("Twins", *enemy);
    enemy->Status()->OnDie.Subscribe([&deaths, name] { deaths += name; });
  }
  // Three times 1000 make a pool of 3000. The 600 come out of the pool, which leaves 2400 or 0.8,
  // while the enemy's own hit points stay as they were.
  first.Status()->Damaged(600);
  EXPECT_EQ(first.Status()->Hp(), 1000);
  EXPECT_FLOAT_EQ(battle->HpLinkManager->GetHpInfo("Twins").Rate, 0.8f);
  // 2500 is more than the 2400 left, so the one who was hit dies at once. The others follow about
  // half a second apart in the order they were linked, and a hit on an emptied pool kills nobody
  // sooner.
  second.Status()->Damaged(2500);
  third.Status()->Damaged(10);
  EXPECT_EQ(deaths, "2");
  Loop::Run(0.6);
  EXPECT_EQ(deaths, "21");
  Loop::Run(0.5);
  EXPECT_EQ(deaths, "213");
  // The old pool ended with its last member, so the same key starts afresh with this enemy's 1000.
  battle->HpLinkManager->AddLink("Twins", AddEnemy());
  auto next = battle->HpLinkManager->GetHpInfo("Twins");
  EXPECT_EQ(std::pair(next.Hp, next.MaxHp), std::pair(1000, 1000)) << "for those who come later";
}

}  // namespace
}  // namespace Korvane
