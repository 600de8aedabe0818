/*
 * Plays out fights around a hero: a pet and an illusion at his side, and enemies with special
 * skills that shoot back, explode or raise a shield. The fixture adds the master rows, then the
 * managers, then the hero, and runs frames until he is ready. The tests then let set times pass
 * and judge mostly by how many missiles are flying, since the pet and the shooting skills use the
 * same "Shot" script.
 */
#include "battle/characters/go_character_hero.h"
#include "battle/characters/go_character_hero_illusion.h"
#include "battle/characters/go_character_pet.h"
#include "battle/input/touch_controller.h"
#include "battle/party/player_manager.h"
#include "battle/room/behaviour_tree_owner.h"
#include "missile_test.h"

namespace Korvane {
namespace {

// A hero, and whoever shoots "Ball" at or beside him.
struct CompanionTest : MissileTest {
  CompanionTest() {
    rows.Add<MissileMaster>(Ball());
    // "Shot" fires one "Ball" once, so the number of missiles in flight equals the number of
    // attacks made while they last.
    rows.Add<MissileScriptMaster>(
        {.id = 2, .Key = "Shot", .MissileId = "Ball", .MissilePerShot = 1, .ShotCount = 1});
    rows.Add<PetMaster>({.id = 1,
                         .Prefab = "Cat",
                         .Scale = 1,
                         .MissileScriptId = "Shot",
                         .AttackMin = 50,
                         .AttackMax = 50,
                         .AttackSpeedMin = 100,
                         .AttackSpeedMax = 100,
                         .AttackCooltime = 1});
    battle->EnemyManager = std::make_shared<Korvane::EnemyManager>(battle->MissileManager);
    battle->PlayerManager = std::make_shared<Korvane::PlayerManager>(
        battle->MissileManager, Korvane::PlayerManager::HeroSkills(), nullptr);
    // Creation needs frames to finish, so the loop is driven until the task is done, and only then
    // is the hero taken.
    auto created = battle->PlayerManager->CreateHeroAsync(HeroData(), {0, 0, -5});
    while (!created.Done()) Loop::Frame();
    hero = created.Get();
  }
  // Runs before the base fixture is taken down, so the player manager is let go first.
  ~CompanionTest() override { battle->PlayerManager = nullptr; }

  template <class T>
  T& Add(const char* path, Shared<DataCharacter> data) {
    auto& character = Instantiate(*LoadTemplate(path)).template Add<T>();
    auto ready = character.InitializeAsync(data, battle->MissileManager);
    while (!ready.Done()) Loop::Frame();
    ready.Get();
    return character;
  }
  // Adds the skill under a fixed key, then an enemy row that names it, and then the enemy, who
  // needs both rows. The key and the row's name are the same at each call, so a test uses it once.
  GoCharacterEnemy& AddSpecial(EnemySpecialSkillMaster skill) {
    skill.Key = "Skill";
    rows.Add<EnemySpecialSkillMaster>(skill);
    auto row = EnemyRow("Special");
    row.SpecialSkill1 = "Skill";
    // The shield test counts on these 2000 hit points.
    row.HpMin = row.HpMax = 2000;
    rows.Add<EnemyMaster>(row);
    return AddEnemy("Special", {0, 0, 5});
  }
  Ptr<GoCharacterHero> hero;
};

TEST_F(CompanionTest, PetsShootNowAndThenAndHideWithoutTheirMaster) {
  auto& pet =
      Add<GoCharacterPet>("SingleAssets/Pet/Cat", std::make_shared<DataCharacterPet>(PetMaster::Get(1), 1));
  auto& enemy = AddEnemy("Slime", {0, 0, 5});
  pet.SetAiTarget(&enemy);
  pet.SetMaster(*hero);
  pet.StartAI().Forget();
  Loop::Run(1.1);
  ASSERT_TRUE(pet.CanAttack());
  // The missile is out 0.4 seconds after the order. The cooldown of 1 has not run out a full
  // second after it, but has after two.
  pet.Attack("Attack1", &enemy.Host());
  Loop::Run(0.4);
  EXPECT_EQ(Flying().size(), 1u);
  Loop::Run(0.6);
  EXPECT_FALSE(pet.CanAttack());
  Loop::Run(1);
  EXPECT_TRUE(pet.CanAttack());
  EXPECT_EQ(pet.TreeOwner()->Blackboard->Get<Ptr<Object>>("master"), &hero->Host());
  hero->Status()->InstantKill();
  Loop::Run(3);
  EXPECT_FALSE(pet.Host().ActiveSelf());
}

TEST_F(CompanionTest, IllusionsRepeatAnAttackStepByStep) {
  auto& illusion = Add<GoCharacterHeroIllusion>("SingleAssets/Character/Arin", hero->Data);
  auto& enemy = AddEnemy("Slime", {0, 0, 5});
  std::vector<int> steps;
  illusion.OnNormalAttackEnd.Subscribe([&](int step) { steps.push_back(step); });
  auto damage = hero->GetDamageParam(E_HeroAttackType::Normal);
  auto attack = illusion.AttackAsync(2, damage, enemy);
  // Both attacks have to end within their 1.5 seconds and report their step once, in order, even
  // the one whose step has no motion of its own.
  Loop::Run(1.5);
  EXPECT_TRUE(attack.Done());
  attack = illusion.AttackAsync(3, damage, enemy);  // more shots than motions
  Loop::Run(1.5);
  EXPECT_TRUE(attack.Done());
  EXPECT_THAT(steps, testing::ElementsAre(2, 3));
  // Touching an enemy costs an illusion nothing.
  illusion.OnCollisionDamageEvent(enemy);
  EXPECT_EQ(illusion.CurrentHp(), 1000);
}

TEST_F(CompanionTest, ShootsBackAndThenRests) {
  auto& enemy =
      AddSpecial({.SkillType = "CounterAttack", .TargetId = "Shot", .TimeValue = 1, .Param1 = 1000});
  // Gives how many missiles fly after a hit. The second hit comes 0.1 seconds after the first and
  // still finds one, since the skill rests for its TimeValue of 1; two would mean that it had
  // fired again.
  auto hit = [&] {
    enemy.ForceDamage(1, {E_DamageType::Missile}, false, E_ElementType::Neutral);
    Loop::Run(0.1);
    return Flying().size();
  };
  EXPECT_EQ(hit(), 1u);
  EXPECT_EQ(hit(), 1u);
  // Clears the first missile away, so that the one counted below must be a new shot.
  battle->MissileManager->ClearFieldMissile();
  Loop::Run(1);
  EXPECT_EQ(hit(), 1u);
}

TEST_F(CompanionTest, ExplodesAfterACountdown) {
  auto& enemy = AddSpecial({.SkillType = "DestroyExplosion", .TargetId = "Shot", .TimeValue = 1.5f});
  bool isGone = false;
  enemy.OnDie.Subscribe([&] { isGone = true; });
  enemy.Status()->InstantKill();
  // The countdown is 1.5 seconds: at 1.3 there is neither shot nor death, at 1.7 both. The enemy
  // is not reported dead until the explosion.
  Loop::Run(1.3);
  EXPECT_EQ(Flying().size(), 0u);
  EXPECT_FALSE(isGone);
  Loop::Run(0.4);
  EXPECT_EQ(Flying().size(), 1u);
  EXPECT_TRUE(isGone);
}

TEST_F(CompanionTest, RaisesAShieldForAWhile) {
  auto& enemy = AddSpecial({.SkillType = "ShieldByHpRate", .TimeValue = 1, .Param1 = 300, .Param3 = 1});
  EXPECT_FALSE(enemy.ShieldHp->IsActive());
  enemy.ForceActivateSpecialSkill(0, false);
  // 300 ‰ of the 2000 hit points make 600. The shield lasts for its TimeValue of 1 and is gone at
  // 1.1.
  EXPECT_EQ(enemy.ShieldHp->Current(), 600);
  Loop::Run(1.1);
  EXPECT_FALSE(enemy.ShieldHp->IsActive());
}

}  // namespace
}  // namespace Korvane
