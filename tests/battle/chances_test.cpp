/*
 * Measures chances by trying many times. Share counts how often a closure returns true and gives
 * the count per thousand, which the tests compare with the configured rate within a tolerance. The
 * closures share one battle and clear away what a success left behind, so that one try does not
 * sway the next.
 */
#include "battle/missiles/go_collision_attacker.h"
#include "battle/rules/damage_parameter.h"
#include "skill_fight.h"

// What happens by chance happens about as often as its row says.
namespace Korvane {
namespace {

class ChancesTest : public SkillFight {
 protected:
  // In per mille, of many tries.
  static int Share(const std::function<bool()>& happens, int tries = 2000) {
    int count = 0;
    for (int i = 0; i < tries; ++i) count += happens();
    // Whole numbers: 600 of 2000 give 600 * 1000 / 2000 = 300.
    return count * 1000 / tries;
  }
};

TEST_F(ChancesTest, OfDrops) {
  Begin();
  party->AddHeroSkill(Relic({.SkillType = "DropHealByTrapDamage", .Param1 = 100}), true);
  auto trap = std::make_shared<DamageInfo>(
      DamageInfo{.Damage = 1, .Executor = &enemy->Host(), .DamageTypes = {E_DamageType::Trap}});
  auto& drops = *battle->FieldDrop;
  drops.InitializeAsync(300).Forget();
  // A drop that is found is taken back at once, so the next try starts with an empty field; the
  // comma makes the result true.
  auto hasDropped = [&] { return drops.IsExistFieldDrop() && (drops.ForceReturnCachedDrops(), true); };
  EXPECT_NEAR(Share([&] { return drops.TryDropHeal({}), hasDropped(); }), 300, 60) << "by an enemy";
  EXPECT_NEAR(Share([&] { return hero->OnDamage.Publish(trap), hasDropped(); }), 100, 50) << "by a relic";
}

TEST_F(ChancesTest, OfCriticalHitsAndEffects) {
  auto king = EnemyRow("King");
  king.Grade = "Boss";
  rows.Add(king);
  rows.Add<TimeEffectMaster>(
      {.SkillId = "Daze", .SkillType = "AttackStatus", .Prob = 100, .ProbForBoss = 300, .Time = 1});
  Begin();
  DamageParameter attack(E_DamageType::Missile, 100, nullptr, 0, 100, 1, 1);
  EXPECT_NEAR(Share([&] { return attack.ResultDamage(*enemy).IsCritical; }), 100, 50);
  auto isDazed = [](GoCharacterBase& target) {
    bool isTaken =
        !!target.TimeEffect()->Apply(std::make_shared<DataTimeEffect>(TimeEffectMaster::Get("Daze"), 1));
    // Cleared after each try, so an effect that took hold can't influence the following one.
    target.TimeEffect()->Clear();
    return isTaken;
  };
  auto& boss = AddEnemy("King", {5, 0, 5});
  // The same row is used for both: Prob counts for the common enemy, ProbForBoss for the one whose
  // Grade is "Boss".
  EXPECT_NEAR(Share([&] { return isDazed(*enemy); }), 100, 50);
  EXPECT_NEAR(Share([&] { return isDazed(boss); }), 300, 60) << "a boss";
}

TEST_F(ChancesTest, OfImmunity) {
  Begin();
  party->AddHeroSkill(Relic({.SkillType = "IgnoreDamage", .SkillId = "Missile", .Param1 = 100}), true);
  auto isUnhurt = [&] {
    Loop::Run(0.5);  // he is safe for a moment after each hit
    auto& dart = Object::Create("Dart").Add<GoCollisionAttacker>();
    // A new dart for every try, so that the pause between two hits of one attacker plays no part.
    dart.Initialize(std::make_shared<DamageParameter>(E_DamageType::Missile, 1, &enemy->Host()), 0, {});
    int before = hero->CurrentHp();
    hero->OnCollisionDamageEvent(dart);
    dart.Host().DestroyNow();
    return hero->CurrentHp() == before;
  };
  // Every try runs the loop for half a second, so there are fewer of them and the tolerance is
  // wider.
  EXPECT_NEAR(Share(isUnhurt, 600), 100, 70);
}

}  // namespace
}  // namespace Korvane
