/*
 * Puts single enemies through hits, shields, healing, pushes, jumps, stuns, death and special
 * skills. Most tests spawn an enemy, strike it with a Fist, let the loop run for a set time and
 * compare its hit points, place or state. Rows and assets are registered before the enemy that
 * needs them is spawned or started. Waiting times are chosen just before and just after a limit,
 * so changing a duration in a row means changing them too. Bodies are used again after death, and
 * several tests check that nothing of the former life remains.
 */
#include "battle/characters/character_distance_under_checker.h"
#include "battle/characters/enemy_special_skill_handler.h"
#include "battle/missiles/go_collision_attacker.h"
#include "battle/room/behaviour_tree_owner.h"
#include "battle/rules/collision_event_handler.h"
#include "battle/rules/damage_parameter.h"
#include "battle/time_effects/time_effect_manager.h"
#include "data/skills/data_time_effect.h"
#include "engine/physics/rigid_body.h"
#include "support/battle_test.h"
#include "support/slow_loader.h"

namespace Korvane {
namespace {

using testing::ElementsAre;

// Hits whomever a test wants.
class Fist final : public Component, public ICollisionAttacker {
  COMPONENT(Fist, Component)
 public:
  // Accepts every tag, so only the character's own rules decide whether a hit counts.
  bool IsTargetTag(engine::Tag) const override { return true; }
  std::shared_ptr<DamageParameter> DamageParam() const override { return damage; }
  int KnockBackPower() const override { return knockBack; }
  float KnockBackTime() const override { return 0.2f; }
  bool IsCheckEvasion() const override { return true; }

  std::shared_ptr<DamageParameter> damage;
  int knockBack = 0;
};
REGISTER_COMPONENT(Fist);

// Stands at z = -1 by default, so a push drives a character at the origin towards positive z.
Fist& MakeFist(int attack, E_DamageType type = E_DamageType::Missile, glm::vec3 position = {0, 0, -1}) {
  auto& object = Object::Create("Fist");
  object.SetPosition(position);
  auto& fist = object.Add<Fist>();
  // The fist's own object is named as the one who deals the damage.
  fist.damage = std::make_shared<DamageParameter>(type, attack, &object);
  return fist;
}

struct CharacterTest : BattleTest {
  // Another attacker each time.
  int Hit(GoCharacterBase& character, int attack, E_DamageType type = E_DamageType::Missile) {
    // The result is what the hit points lost, not the strength of the attack: a miss or a hit
    // caught by a shield gives 0.
    int before = character.CurrentHp();
    character.OnCollisionDamageEvent(MakeFist(attack, type));
    return before - character.CurrentHp();
  }
  void AddKind(std::string key, const std::function<void(EnemyMaster&)>& change) {
    // Starts from the common enemy row, so a test states only what differs.
    auto row = EnemyRow(key);
    change(row);
    rows.Add<EnemyMaster>(row);
  }
  // Call it before AddEnemy("Special"). The key is fixed, so it provides for one skill per test.
  void AddSkill(EnemySpecialSkillMaster skill) {
    skill.Key = "Skill";
    rows.Add<EnemySpecialSkillMaster>(skill);
    AddKind("Special", [](auto& row) { row.SpecialSkill1 = "Skill"; });
  }
};

// ── Damage ──

TEST_F(CharacterTest, OneAttackerHitsOnceForSeveralColliders) {
  auto& enemy = AddEnemy();
  auto& fist = MakeFist(100);
  enemy.OnCollisionDamageEvent(fist);
  // Comes in the same moment from the same attacker and is ignored. After 0.15 seconds the same
  // fist counts again.
  enemy.OnCollisionDamageEvent(fist);
  EXPECT_EQ(enemy.CurrentHp(), 900);
  Loop::Run(0.15);
  enemy.OnCollisionDamageEvent(fist);
  EXPECT_EQ(enemy.CurrentHp(), 800);
}

TEST_F(CharacterTest, EvasionHelpsAsOftenAsItSaysUpToAMost) {
  auto& enemy = AddEnemy();
  auto misses = [&](int evasion) {
    enemy.Status()->ApplyEvasion(evasion);
    int count = 0;
    for (int i = 0; i < 1000; ++i) {
      count += Hit(enemy, 1) == 0;
      // Gives back the one point a hit may have cost, so that the enemy lives through all the
      // tries.
      enemy.Heal(1, false);
    }
    return count;
  };
  EXPECT_NEAR(misses(100), 100, 60);
  // Evasion counts per thousand, but 900 still lets about 400 of 1000 hits through, as the share
  // of misses stops near 600.
  EXPECT_NEAR(misses(900), 600, 80);
}

TEST_F(CharacterTest, WhatKeepsDamageAway) {
  auto& enemy = AddEnemy();
  enemy.SetIgnoreDamageType(E_DamageType::Missile, true);
  EXPECT_EQ(Hit(enemy, 100), 0);
  enemy.SetIgnoreDamageType(E_DamageType::Missile, false);
  // A handler that returns true swallows the hit. It is kept under the number 7 and removed by the
  // same number.
  enemy.AddInterruptDamage(7, [](auto&) { return true; });
  EXPECT_EQ(Hit(enemy, 100), 0);
  enemy.RemoveInterruptDamage(7);
  enemy.IgnoreHitDamage = true;
  EXPECT_EQ(Hit(enemy, 100), 0);
  enemy.IgnoreHitDamage = false;
  EXPECT_EQ(Hit(enemy, 100), 100);
  // Spikes hurt twice a second at most.
  EXPECT_EQ(Hit(enemy, 100, E_DamageType::GroundTrap), 100);
  Loop::Run(0.4);
  EXPECT_EQ(Hit(enemy, 100, E_DamageType::GroundTrap), 0);
  Loop::Run(0.2);
  EXPECT_EQ(Hit(enemy, 100, E_DamageType::GroundTrap), 100);
}

TEST_F(CharacterTest, ShieldsTakeHits) {
  // A missile spends 99 * 0.15 = 14.85 of the shield, cut to 14, so 86 of 100 are left. A charge
  // attack spends its full 99 and leaves 1. In all the cases with a shield the hit points stay
  // whole, even when 500 meets a shield of 10.
  struct Case {
    int shield, attack;
    E_DamageType type;
    int left, lost;
  };
  for (auto& [shield, attack, type, left, lost] : {
           Case{100, 99, E_DamageType::Missile, 86, 0},      // 15 %, truncated
           Case{100, 99, E_DamageType::ChargeAttack, 1, 0},  // all of it
           Case{10, 500, E_DamageType::ChargeAttack, 0, 0},  // the rest is lost
           Case{0, 99, E_DamageType::Missile, 0, 99},
       }) {
    auto& enemy = AddEnemy();
    enemy.CreateShieldAsync(shield, 0, 10).Forget();
    EXPECT_EQ(Hit(enemy, attack, type), lost) << attack;
    EXPECT_EQ(enemy.ShieldHp->Current(), left) << attack;
  }
}

TEST_F(CharacterTest, AShieldIsSeenWhileItStands) {
  for (bool isByRelic : {false, true}) {
    auto& enemy = AddEnemy();
    enemy.CreateShieldAsync(100, 0, 10).Forget();
    Loop::Frame();
    auto* shown = Object::FindAnywhere("vfx_mon_common_shield_01");
    ASSERT_TRUE(shown && shown->ActiveInTree());
    // Both ways of breaking must hide the effect, the forced one as well as damage that uses up
    // all 100.
    if (isByRelic)
      enemy.ShieldHp->ForceBreak();
    else
      enemy.ShieldHp->Damaged(100);
    Loop::Frame();
    EXPECT_FALSE(shown->ActiveInTree()) << isByRelic;
    enemy.ShieldHp->Recovery(0.5f);
    Loop::Frame();
    EXPECT_TRUE(shown->ActiveInTree()) << "it has grown back";
    // Filled up before the enemy is removed, so that the effect has to vanish through the death
    // and not through a broken shield.
    enemy.ShieldHp->Recovery(1);
    battle->EnemyManager->ForceRemove(enemy, true);
    Loop::Frame();
    EXPECT_TRUE(enemy.IsInDieProcess());
    EXPECT_FALSE(shown->ActiveInTree()) << "it falls with its shield whole";
  }
}

TEST_F(CharacterTest, ShieldsGrowBackAfterAPause) {
  auto& enemy = AddEnemy();
  auto& shield = *enemy.ShieldHp;
  std::vector<float> told;
  int breaks = 0;
  shield.OnBreakShield.Subscribe([&] { ++breaks; });
  // 300 points that grow by 100 a second after 1 second without damage.
  shield.Initialize(300, 100, 1);
  shield.Start();
  shield.Damaged(200);
  SetTimeScale(E_Team::Enemy, 0);
  // Five seconds in which the enemy's time stands still must not count towards the pause before
  // growing.
  Loop::Run(5);  // the player reads a question
  SetTimeScale(E_Team::Enemy, 1);
  Loop::Run(0.9);
  EXPECT_EQ(shield.Current(), 100);
  // 2 seconds since the hit: one of waiting and one of growing, so 100 + 100 = 200.
  Loop::Run(1.1);
  EXPECT_NEAR(shield.Current(), 200, 4);
  // The blow that breaks the shield is swallowed whole, though only about 200 were left; the next
  // one passes in full.
  EXPECT_EQ(shield.Damaged(500), 0);
  EXPECT_TRUE(shield.IsBroken());
  EXPECT_EQ(shield.Damaged(500), 500);
  EXPECT_EQ(breaks, 1);
  // Longer than the pause before growing: a broken shield stays at 0 until Recovery is called.
  Loop::Run(3);
  EXPECT_EQ(shield.Current(), 0);
  shield.Initialize(301, 0, 1);
  shield.ForceBreak();
  shield.Recovery(0.5f);
  // Half of 301 is 150.5, which is rounded up to 151.
  EXPECT_EQ(shield.Current(), 151);
}

TEST_F(CharacterTest, HealsToTheNearestPoint) {
  auto& enemy = AddEnemy();
  enemy.Status()->Damaged(900);
  enemy.Status()->ApplyHealRateUp(0.5f);
  enemy.Heal(5, true);
  // 100 were left. 5 * 1.5 = 7.5 is rounded to 8, which makes 108.
  EXPECT_EQ(enemy.CurrentHp(), 108);
  // A tenth of 1000 raised by the enemy's own 0.5 gives 150. A third argument of 0.2 takes the
  // place of that rate and gives 120, and with false no rate is applied.
  EXPECT_EQ(enemy.HealByRate(0.1f, true, 0), 150);
  EXPECT_EQ(enemy.HealByRate(0.1f, true, 0.2f), 120);
  EXPECT_EQ(enemy.HealByRate(0.1f, false, 0.2f), 100);
}

// ── Moving ──

TEST_F(CharacterTest, IsPushedAwayAndThenGoesOn) {
  auto& enemy = AddEnemy();
  auto& fist = MakeFist(10);
  fist.knockBack = 100;
  int pushes = 0;
  enemy.OnKnockBack.Subscribe([&] { ++pushes; });
  enemy.OnCollisionDamageEvent(fist);
  Loop::Run(0.1);
  // Its own movement rests while it is being pushed and comes back afterwards.
  EXPECT_FALSE(enemy.IsMoveFixedUpdate());
  Loop::Run(0.3);
  EXPECT_GT(enemy.Position().z, 0.3f);
  EXPECT_TRUE(enemy.IsMoveFixedUpdate());
  EXPECT_EQ(pushes, 1);
  enemy.IsSuperArmor = true;
  auto place = enemy.Position();
  fist.Host().SetPosition({0, 0, -2});
  // Enough time has passed for the same fist to count again, so it is the super armour that holds
  // the enemy in place.
  enemy.OnCollisionDamageEvent(fist);
  Loop::Run(0.3);
  EXPECT_EQ(enemy.Position(), place);
}

TEST_F(CharacterTest, ComesDownWhereItWasTossedOutOfItsJump) {
  auto& enemy = AddEnemy();
  enemy.JumpAsync({0, 0, 4}, 2, false, -20, false).Forget();
  Loop::Run(0.5);
  auto place = enemy.Position();
  ASSERT_GT(place.y, 1);
  // The second jump begins in mid-air and replaces the first, which must not go on pulling towards
  // z = 4.
  enemy.JumpAsync(place, 0.3f, false, -20, true).Forget();
  Loop::Run(2);
  EXPECT_FALSE(enemy.IsJump());
  EXPECT_NEAR(enemy.Position().z, place.z, 0.01);
}

TEST_F(CharacterTest, JumpsAndLandsAtOnceWhenFrozen) {
  auto& enemy = AddEnemy();
  auto jump = enemy.JumpAsync({0, 0, 2}, 0.5f, false, -20, false);
  Loop::Run(0.25);
  EXPECT_GT(enemy.Position().y, 0.3f);
  Loop::Run(0.5);
  EXPECT_TRUE(jump.Done());
  EXPECT_NEAR(enemy.Position().z, 2, 0.1f);
  EXPECT_EQ(enemy.Position().y, 0);

  jump = enemy.JumpAsync({0, 0, 4}, 0.5f, false, -20, false);
  Loop::Run(0.25);
  // Frozen halfway from z = 2 to z = 4: the jump is over at once, the enemy is on the ground, and
  // it is short of its goal.
  enemy.SetFreeze(true, true);
  Loop::Run(0.1);
  EXPECT_TRUE(jump.Done());
  EXPECT_EQ(enemy.Position().y, 0);
  EXPECT_LT(enemy.Position().z, 3.5f);
}

TEST_F(CharacterTest, JumpsOnceItsTimeGoesOn) {
  auto& enemy = AddEnemy();
  SetTimeScale(E_Team::Enemy, 0);
  // Begun while time stands still, the jump has to wait and not be lost or finish at once.
  enemy.JumpAsync({0, 0, 2}, 0.5f, false, -20, false).Forget();
  Loop::Run(0.5);
  SetTimeScale(E_Team::Enemy, 1);
  Loop::Run(1);
  EXPECT_NEAR(enemy.Position().z, 2, 0.1f);
}

TEST_F(CharacterTest, WhoIsHeldAsItsTreeStartsWaitsWithIt) {
  // A Prob of 1000 is per thousand, so the stun is certain.
  rows.Add<TimeEffectMaster>({.SkillId = "Daze", .SkillType = "Stun", .Prob = 1000, .Time = 1});
  assets.Add("BehaviourTree/", std::make_shared<BehaviourTree>());
  auto& enemy = AddEnemy();
  enemy.ApplyTimeEffect(std::make_shared<DataTimeEffect>(TimeEffectMaster::Get("Daze"), 1));
  // The tree starts while the stun of 1 second is running, so it must begin paused: still held
  // after 0.5 seconds, free after 1.5.
  enemy.StartAI();
  Loop::Run(0.5);
  EXPECT_TRUE(enemy.TreeOwner()->IsPaused());
  Loop::Run(1);
  EXPECT_TRUE(enemy.TreeOwner()->IsRunning());
  EXPECT_FALSE(enemy.TreeOwner()->IsPaused());
}

TEST_F(CharacterTest, WhoFallsBeforeItsTreeIsThereStaysDown) {
  // Delays the loading of trees, so that the enemy can be struck down between StartAI and the
  // arrival of its tree.
  AssetServices::Loader = std::make_shared<SlowLoader>("BehaviourTree/");
  auto& enemy = AddEnemy();
  enemy.StartAI();
  Loop::Run(0.8);
  enemy.ForceDestroy(true, true);
  Loop::Run(0.4);
  ASSERT_TRUE(enemy.IsInDieProcess());
  // The tree that arrives late must not bring the fallen enemy back into action.
  EXPECT_FALSE(enemy.IsStartAI);
}

TEST_F(CharacterTest, IsSeenDyingThoughItWasHiding) {
  auto& enemy = AddEnemy();
  enemy.SetHideSettingByAI(true);
  // More than its 1000 hit points, so it dies while hidden, and its figure has to be shown again
  // for that.
  enemy.ForceDamage(5000, {E_DamageType::DotDamage_Fire}, false, E_ElementType::Fire);
  EXPECT_TRUE(enemy.CharacterRoot->ActiveInTree());
}

TEST_F(CharacterTest, LooksOnlyWhereItMay) {
  auto& enemy = AddEnemy();
  enemy.Host().SetAngles({0, 350, 0});
  // Without a lock the angle comes back unchanged.
  EXPECT_FLOAT_EQ(enemy.GetClampAngleWithinLockLimit(100), 100);
  // Facing 350 with 20 to either side allows 330 to 10, across the zero. So 20 is drawn back to 10
  // and 300 up to 330, while 0 and 335 are inside and stay.
  enemy.SetLockAngle(20);
  enemy.SetLockDirection(true);
  for (auto [angle, allowed] : {std::pair(0.0f, 0.0f), {20.0f, 10.0f}, {300.0f, 330.0f}, {335.0f, 335.0f}})
    EXPECT_NEAR(enemy.GetClampAngleWithinLockLimit(angle), allowed, 0.01f) << angle;
}

// ── Its own will ──

TEST_F(CharacterTest, StopsForAMomentWhenHit) {
  AddKind("Brute", [](auto& row) {
    row.MonType1 = "DefaultSize";
    row.DamageAnimationTime = 0.5f;
  });
  assets.Add("BehaviourTree/", std::make_shared<BehaviourTree>());
  auto& enemy = AddEnemy("Brute");
  enemy.StartAI();
  Loop::Frame();
  auto& tree = *enemy.TreeOwner();
  ASSERT_TRUE(tree.IsRunning());
  Hit(enemy, 10);
  // The row asks for a stop of 0.5 seconds: still held at 0.4, free again at 0.6.
  Loop::Run(0.4);
  EXPECT_TRUE(tree.IsPaused());
  Loop::Run(0.2);
  EXPECT_FALSE(tree.IsPaused());

  // Whoever was told to wait goes on only when told so, whatever else ends meanwhile.
  enemy.PauseLogic();
  // Stopped time is a second reason to pause. Its end must not lift the pause that PauseLogic
  // asked for.
  SetTimeScale(E_Team::Enemy, 0);
  Loop::Run(0.1);
  SetTimeScale(E_Team::Enemy, 0.5f);
  Loop::Run(0.1);
  EXPECT_TRUE(tree.IsPaused());
  enemy.ResumeLogic();
  EXPECT_FALSE(tree.IsPaused());
  EXPECT_FLOAT_EQ(tree.UpdateInterval, 0.04f);
}

TEST_F(CharacterTest, DeathIsToldOnceAndTheBodyUsedAgain) {
  auto& enemy = AddEnemy();
  std::vector<std::string> told;
  enemy.OnDieBefore.Subscribe([&] { told.push_back("before"); }).AddTo(enemy);
  enemy.OnDie.Subscribe([&] { told.push_back("dead"); }).AddTo(enemy);
  Hit(enemy, 5000);
  // The enemy is already dying from the hit, so this must neither tell of a second death nor count
  // a second kill.
  enemy.ForceDestroy(true, true);
  Loop::Run(2);
  EXPECT_THAT(told, ElementsAre("before", "dead"));
  EXPECT_EQ(battle->EnemyManager->KillCount(), 1);

  // Set on the dead body on purpose, to see that both are put back when it is used again.
  enemy.SetIgnoreTargeting(true);
  enemy.IsSuperArmor = true;
  auto& next = AddEnemy();
  // The checks below mean something only if the very same body came back.
  ASSERT_EQ(&next, &enemy);
  EXPECT_TRUE(next.CanBeTargeted());
  EXPECT_FALSE(next.IsSuperArmor);
  EXPECT_EQ(Hit(next, 100), 100);
}

TEST_F(CharacterTest, ABodyOfAnotherSizeHasItsBarWhereAFreshOneHasIt) {
  AddKind("Giant", [](auto& row) {
    row.Prefab = "Slime";
    row.Scale = 3;
  });
  auto& enemy = AddEnemy();
  // Makes the body settle the place of its bar at the common size, before it returns as a giant.
  enemy.HeadTransformForUI();
  battle->EnemyManager->ForceDisappear(enemy);
  // The first call gets the used body and the second has to make a new one, so the order matters.
  auto &used = AddEnemy("Giant"), &fresh = AddEnemy("Giant");
  ASSERT_EQ(&used, &enemy);
  EXPECT_NEAR(used.HeadTransformForUI()->Position().y, fresh.HeadTransformForUI()->Position().y, 0.01);
}

TEST_F(CharacterTest, WhoIsFallingHurtsNobodyAndIsLeftAlone) {
  rows.Add<TimeEffectMaster>({.SkillId = "Daze", .SkillType = "Stun", .Prob = 1000, .Time = 1});
  auto& body = AddEnemy();
  // The attacker sits on a child of the body, so its right to hit has to follow the state of the
  // character above it.
  auto& leg = Object::Create("Leg", &body.Host()).Add<GoCollisionAttacker>();
  battle->EnemyManager->ForceDisappear(body);
  auto& enemy = AddEnemy();
  ASSERT_EQ(&enemy, &body);
  // After coming back the leg can hurt again; only the fall further down takes that away.
  EXPECT_TRUE(leg.IsTargetTag(Tag::Player));
  EXPECT_TRUE(enemy.CanBeTargeted());
  enemy.ForceDestroy(true, true);
  EXPECT_FALSE(leg.IsTargetTag(Tag::Player));
  EXPECT_FALSE(enemy.CanBeTargeted());
  EXPECT_TRUE(BattleUtil::GetEnemies(E_Team::Player).empty());
  EXPECT_EQ(battle->EnemyManager->GetClosestEnemy({}), nullptr);
  EXPECT_EQ(BattleUtil::GetTargetForAI(E_TargetForAI::Enemy, &enemy, true), nullptr) << "in auto battle";
  EXPECT_FALSE(enemy.ApplyTimeEffect(std::make_shared<DataTimeEffect>(TimeEffectMaster::Get("Daze"), 1)));
}

TEST_F(CharacterTest, ABodyThatWentFrozenAndShieldedComesBackPlain) {
  // The freeze lasts 9 seconds and the test about 2, so it can't simply have run out by the time
  // it is checked.
  rows.Add<TimeEffectMaster>({.SkillId = "Ice", .SkillType = "Freeze", .Prob = 1000, .Time = 9});
  auto& enemy = AddEnemy();
  enemy.CreateShieldAsync(300, 100, 0).Forget();
  Loop::Run(0.1);
  enemy.ShieldHp->Damaged(200);
  enemy.ApplyTimeEffect(std::make_shared<DataTimeEffect>(TimeEffectMaster::Get("Ice"), 1));
  ASSERT_EQ(enemy.Animation()->Animator()->speed, 0);
  battle->EnemyManager->ForceDisappear(enemy);
  Loop::Run(1);
  auto& next = AddEnemy();
  ASSERT_EQ(&next, &enemy);
  Loop::Run(1);
  EXPECT_FALSE(next.IsFreeze());
  EXPECT_EQ(next.Animation()->Animator()->speed, 1);
  // Had some of the old shield remained, part of this hit would not reach the hit points.
  EXPECT_EQ(Hit(next, 100), 100);
}

TEST_F(CharacterTest, TellsWhoIsNear) {
  auto& enemy = AddEnemy("Slime", {0, 0, 5});
  auto& flag = Object::Create("Flag");
  CharacterDistanceUnderChecker checker;
  std::vector<std::string> told;
  checker.OnActive.Subscribe([&] { told.push_back("near"); });
  checker.OnRelease.Subscribe([&] { told.push_back("far"); });
  checker.Start(E_Team::Enemy, flag, 3);
  // With a limit of 3 it comes near once by the third step, is far at 4 and near again at 1. The
  // places at 3 and 2 together give a single "near".
  for (float z : {5.0f, 3.0f, 2.0f, 4.0f, 1.0f}) {
    enemy.Host().SetPosition({0, 0, z});
    Loop::Frame();
  }
  // Ending the check while the enemy is near brings the last "far".
  checker.Dispose();
  EXPECT_THAT(told, ElementsAre("near", "far", "near", "far"));
}

// ── Special skills ──

TEST_F(CharacterTest, LeavesClonesWhenItDies) {
  AddSkill({.SkillType = "DestroyClone", .TargetId = "Slime", .Param1 = 3});
  auto& enemy = AddEnemy("Special");
  Hit(enemy, 5000);
  Loop::Run(0.5);
  // The three clones of Param1; the dead enemy itself is no longer counted.
  EXPECT_EQ(battle->EnemyManager->FieldEnemies().size(), 3u);
  for (auto& clone : battle->EnemyManager->FieldEnemies()) {
    EXPECT_TRUE(clone->DataEnemy()->IsClonedMonster);
    EXPECT_NEAR(glm::length(clone->Position()), 0.5f, 0.6f);
  }
}

TEST_F(CharacterTest, MakesCloneAfterCloneInItsOwnTime) {
  AddSkill({.SkillType = "TimeClone", .TargetId = "Slime", .TimeValue = 1, .Param1 = 2});
  AddEnemy("Special");
  SetTimeScale(E_Team::Enemy, 0);
  // Twice the TimeValue of 1 second, but in stopped time, so no clone may appear.
  Loop::Run(2);
  EXPECT_EQ(battle->EnemyManager->FieldEnemyCount(), 1);
  SetTimeScale(E_Team::Enemy, 1);
  Loop::Run(1.2);
  EXPECT_EQ(battle->EnemyManager->FieldEnemyCount(), 2);
  // Time enough for several more, yet Param1 allows two clones, so the count ends at 3 with the
  // enemy itself.
  Loop::Run(4);
  EXPECT_EQ(battle->EnemyManager->FieldEnemyCount(), 3);
}

TEST_F(CharacterTest, ABossFightsThroughItsCore) {
  AddGrids();
  AddSkill({.SkillType = "Balrog",
            .TargetId = "Slime",
            .TimeValue = 2,
            .Param1 = 700,
            .Param2 = 200,
            .Param3 = 500});
  auto& boss = AddEnemy("Special");
  // Leaves 690 of 1000 and so falls below the first threshold of 700, which brings out the core.
  Hit(boss, 310);
  SetTimeScale(E_Team::Enemy, 0);  // the core is thrown once time goes on
  Loop::Run(0.2);
  SetTimeScale(E_Team::Enemy, 1);
  Loop::Run(1);
  ASSERT_EQ(battle->EnemyManager->FieldEnemies().size(), 2u);
  // While the core is out the boss itself can't be hurt.
  EXPECT_EQ(Hit(boss, 100), 0);
  auto& core = *battle->EnemyManager->FieldEnemies()[1];
  EXPECT_GT(glm::distance(core.Position(), boss.Position()), 2);
  EXPECT_EQ(Hit(core, 100), 0);
  // The hit of 100 on the core cost the boss 690 - 640 = 50, half of it, in line with a Param3 of
  // 500 per thousand.
  EXPECT_EQ(boss.CurrentHp(), 640);

  // Outlasts the 2 seconds of TimeValue, after which the core is gone and the boss can be hurt and
  // act again.
  Loop::Run(2);
  EXPECT_EQ(battle->EnemyManager->FieldEnemies().size(), 1u);
  EXPECT_FALSE(boss.IsCantControlState());
  // Leaves 540, still above 500, so no second core may follow.
  EXPECT_EQ(Hit(boss, 100), 100);  // the next threshold is 500
  Loop::Run(0.2);
  EXPECT_EQ(battle->EnemyManager->FieldEnemies().size(), 1u);
}

TEST_F(CharacterTest, ComesAndGoes) {
  AddSkill({.SkillType = "DisappearByTime", .Param1 = 500, .Param2 = 1000});
  auto& enemy = AddEnemy("Special");
  // Param2 is the time it is there and Param1 the time it is away, in milliseconds: present at 0.9
  // seconds, gone at 1.3 and back at 1.8.
  Loop::Run(0.9);
  EXPECT_TRUE(enemy.IsCollisionActive());
  Loop::Run(0.4);
  EXPECT_FALSE(enemy.IsCollisionActive());
  Loop::Run(0.5);
  EXPECT_TRUE(enemy.IsCollisionActive());
}

}  // namespace
}  // namespace Korvane
