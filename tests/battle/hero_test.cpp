/*
 * Puts one hero through walking, dashing, charging, fighting by himself, being hurt and dying, and
 * checks where he ends up and which events he publishes. The fixture builds him from a template
 * and runs frames until his asynchronous set-up is done. A test that steers him calls ControlOn
 * first, then publishes input through the stick and lets the loop run for some seconds before it
 * looks. Tests of rushes and cooltimes write their numbers straight into the rows of his weapon,
 * and they do so before the attack that is to read them. Blows are dealt by calling the collision
 * handler directly, so their moment is exact.
 */
#include "battle/characters/go_character_hero.h"
#include "battle/missiles/go_collision_attacker.h"
#include "battle/missiles/missile_manager.h"
#include "battle/room/behaviour_tree_owner.h"
#include "battle/rules/character_status_hero.h"
#include "battle/rules/damage_parameter.h"
#include "data/skills/data_time_effect.h"
#include "engine/templates/template.h"
#include "stick.h"
#include "support/battle_test.h"
#include "support/sound_library.h"

namespace Korvane {
namespace {

using testing::ElementsAre;

// One hero with his stick, ready to act when the test body begins. InitializeAsync may need
// several frames, so the constructor runs the loop until it is done before it goes on to
// subscribe.
struct HeroTest : BattleTest {
  HeroTest() {
    auto& object = Instantiate(*LoadTemplate("SingleAssets/Character/Arin"));
    hero = object.Add<GoCharacterHero>();
    auto ready = hero->InitializeAsync(HeroData(), nullptr);
    while (!ready.Done()) Loop::Frame();
    ready.Get();
    // The index is noted when an attack ends, so steps.size() counts finished attacks; one that is
    // broken off or still under way is not in it.
    hero->OnNormalAttackEnd.Subscribe([this](auto& attack) { steps.push_back(attack.Index); });
  }
  Ptr<GoCharacterHero> hero;
  Stick stick;
  std::vector<int> steps;
};

// A push of 0.1 doesn't move him, while one of 0.3 already gives full speed: 2 units in half a
// second, or 4 a second. Several distances further down rest on that speed.
TEST_F(HeroTest, WalksAtFullSpeedWhileTheStickIsHeld) {
  hero->ControlOn(stick, false);
  stick.Push({0, 1}, 0.3, 0.1f);  // too weak
  EXPECT_EQ(hero->Position(), glm::vec3(0));
  stick.Push({0, 1}, 0.5, 0.3f);
  EXPECT_NEAR(hero->Position().z, 2, 0.3f);
  EXPECT_TRUE(hero->Animation()->IsRunning());
  stick.OnRelease.Publish();
  float z = hero->Position().z;
  Loop::Run(0.3);
  EXPECT_NEAR(hero->Position().z, z, 0.1f);
  EXPECT_FALSE(hero->Animation()->IsRunning());
  // The finger that flicks is up when the dash begins.
  stick.OnDash.Publish({.Power = 1, .Direction = {0, 1}});
  // Half a second outlasts the dash, which takes a quarter, so z is where he came to rest. The
  // weak push after it must leave him there, just as one did at the start.
  Loop::Run(0.5);
  z = hero->Position().z;
  stick.Push({0, 1}, 0.3, 0.1f);
  EXPECT_NEAR(hero->Position().z, z, 0.01f);
}

// The rush covers time x power x walking speed: 0.25 s x 8 x 4 is about 8 units, so z + 5 is well
// within it yet far more than walking would give. The slime at 30 is too far off to stop him
// early.
TEST_F(HeroTest, AChargeAttackRushesAndThenStrikes) {
  auto& step = const_cast<EquipWeaponChargeMaster&>(*hero->DataHero->DataEquipWeapon->ChargeSteps().front());
  step.ChargeMoveTime = 0.25f;
  step.ChargeMovePower = 8;
  AddEnemy("Slime", {0, 0, 30});
  int strikes = 0;
  // Counts the blow at the end of the rush; the start of the animation has an event of its own,
  // OnChargeAnimationStart.
  hero->OnChargeAttackStart.Subscribe([&] { ++strikes; });
  hero->ControlOn(stick, false);
  stick.Push({0, 1}, 1.2);
  float z = hero->Position().z;
  stick.OnRelease.Publish();
  Loop::Run(1);
  EXPECT_GT(hero->Position().z, z + 5);
  EXPECT_EQ(strikes, 1);
}

// The loudest source is sought in every frame, first while he walks and charges, then while he
// rushes, and the two maxima are compared. A rush that played its steps on top of one another at
// greater volume would show in the second.
TEST_F(HeroTest, ARushIsNoLouderThanAStep) {
  auto& step = const_cast<EquipWeaponChargeMaster&>(*hero->DataHero->DataEquipWeapon->ChargeSteps().front());
  step.ChargeMoveTime = 0.25f;
  step.ChargeMovePower = 8;
  auto sounds = std::make_shared<SoundLibrary>();
  for (auto* name : {"Move_Step_1", "Move_Step_2"}) sounds->lengths[fmt::format("Sound/Se/{}", name)] = 0.1f;
  // The real clock is made to follow the loop's unscaled time, so that it advances with the frames
  // this test runs and not with the speed of the machine.
  Time::SetRealClock([] { return Time::Now(Clock::Unscaled); });
  SoundManager::Instance().Initialize(sounds);
  float loudest = 0;
  ScopedSubscription ear = EveryFrame().Subscribe([&] {
    for (auto* source : Object::FindAnywhere("SoundManager")->GetAll<SoundSource>())
      if (source->IsPlaying()) loudest = std::max(loudest, source->volume);
  });
  hero->ControlOn(stick, false);
  stick.Push({0, 1}, 1.2);
  // Takes the maximum of the walk and starts again from zero; otherwise the rush would be compared
  // with a value that already contains the steps.
  float ofSteps = std::exchange(loudest, 0);
  float z = hero->Position().z;
  stick.OnRelease.Publish();
  Loop::Run(1);
  EXPECT_GT(hero->Position().z, z + 1);
  EXPECT_GT(loudest, 0);
  EXPECT_LE(loudest, ofSteps);
}

// The clip lasts 0.2 s and loops, so its event at 0.05 s comes again at 0.25 and 0.45 s, within a
// rush of 0.6 s. The repeats must neither end the rush nor start it afresh: he has to strike once
// he has covered at least the way of 0.5 s, about 16 units.
TEST_F(HeroTest, ARushGoesOnThoughItsClipBeginsAnew) {
  auto& step = const_cast<EquipWeaponChargeMaster&>(*hero->DataHero->DataEquipWeapon->ChargeSteps().front());
  step.ChargeMoveTime = 0.6f;
  step.ChargeMovePower = 8;
  AddEnemy("Slime", {0, 0, 90});
  auto graph = std::make_shared<AnimatorGraph>(FromJson<AnimatorGraph>(R"({
    "Parameters": ["trigger ChargeAttack", "trigger ChargeMoveFinished"],
    "Clips": {"Rest": {"Length": 1, "Loop": true},
              "Rush": {"Length": 0.2, "Loop": true, "Events": [{"Time": 0.05, "Function": "OnAnimationChargeMoveEvent"}]},
              "Strike": {"Length": 0.3, "Events": [{"Time": 0.1, "Function": "OnAnimationEvent", "Int": 1}]}},
    "Layers": [{"States": [{"Name": "Idle", "Clip": "Rest"},
                           {"Name": "ChargeAttack", "Clip": "Rush", "Next": [{"To": "Strike", "When": "ChargeMoveFinished"}]},
                           {"Name": "Strike", "Clip": "Strike", "Next": [{"To": "Idle"}]}],
                "Any": [{"To": "ChargeAttack", "When": "ChargeAttack"}]}]})"));
  graph->Finish();
  float struckAt = 0;
  hero->OnChargeAttackStart.Subscribe([&] { struckAt = hero->Position().z; });
  hero->ControlOn(stick, false);
  stick.Push({0, 1}, 1.2);
  // The graph has states for resting, rushing and striking but none for walking, so it is put in
  // after the push has charged him and before the release that sets off the attack.
  hero->CharacterAnimator->SetGraph(graph);
  float z = hero->Position().z;
  stick.OnRelease.Publish();
  Loop::Run(2);
  EXPECT_GT(struckAt, z + 0.5f * 8 * hero->MoveSpeed());
}

// Both ways out of a rush are told from the rush itself by the distance covered sideways, since at
// eight times walking speed he would go much further than either.
TEST_F(HeroTest, TheStickAndADashEndTheRushOfAChargeAttack) {
  auto& step = const_cast<EquipWeaponChargeMaster&>(*hero->DataHero->DataEquipWeapon->ChargeSteps().front());
  step.ChargeMoveTime = 0.5f;
  step.ChargeMovePower = 8;
  hero->ControlOn(stick, false);
  bool isHeld = false;
  // A held finger sends input in each frame, so it is published from the frame loop for as long as
  // isHeld is set.
  ScopedSubscription hand = EveryFrame().Subscribe([&] {
    if (isHeld) stick.OnInput.Publish({.Power = 1, .Direction = {1, 0}});
  });
  auto beginToRush = [this] {
    stick.Push({0, 1}, 1.2);
    float z = hero->Position().z;
    stick.OnRelease.Publish();
    // Runs until he has gone one unit, which proves that the rush is under way; the bound of 60
    // frames keeps a rush that never starts from hanging the test.
    for (int i = 0; i < 60 && hero->Position().z < z + 1; ++i) Loop::Frame();
    EXPECT_GE(hero->Position().z, z + 1);
    return hero->Position().x;
  };
  float x = beginToRush();
  isHeld = true;
  Loop::Run(0.25);
  isHeld = false;
  // A quarter of a second at 4 units a second is 1 unit; had the rush gone on in the new direction
  // it would be about 8.
  EXPECT_NEAR(hero->Position().x, x + 1, 0.3f);  // as fast as it walks
  stick.OnRelease.Publish();
  Loop::Run(1);
  x = beginToRush();
  hero->Dash({1, 0, 0}, true).Forget();
  Loop::Run(0.6);
  // A dash covers 2.5 units, a quarter of a second at 10, and nothing of the rush may be added
  // before or after it.
  EXPECT_NEAR(hero->Position().x, x + 2.5f, 0.3f);
}

TEST_F(HeroTest, CannotDashWhileFrozen) {
  hero->SetFreeze(true, false);
  hero->Dash({0, 0, 1}, false).Forget();
  Loop::Run(0.3);
  EXPECT_EQ(hero->Position(), glm::vec3(0));
}

// Without a stick he finds the enemy and attacks on his own, but not while the stick moves him.
// Two attacks or more have to end within 1.5 s, so one follows the other without new input.
TEST_F(HeroTest, AttacksByItselfWhenItStands) {
  AddEnemy("Slime", {0, 0, 2});
  hero->ControlOn(stick, false);
  stick.Push({0, 1}, 0.05);
  EXPECT_THAT(steps, ElementsAre());
  stick.OnRelease.Publish();
  Loop::Run(1.5);
  EXPECT_GE(steps.size(), 2u);
  hero->ControlOff();
  // One frame passes before the list is cleared, so that an attack that ends just as control is
  // taken away isn't counted against him.
  Loop::Frame();
  steps.clear();
  Loop::Run(1.5);
  EXPECT_THAT(steps, ElementsAre());
}

// Each effect lasts 2 s. After 1.9 s no attack may have ended, and 1.5 s later there must be one,
// so he takes up fighting again by himself once the effect is over.
TEST_F(HeroTest, TheStunnedAttackOnlyAfterwards) {
  AddEnemy("Slime", {0, 0, 2});
  hero->ControlOn(stick, false);
  for (auto* kind : {"Stun", "Freeze"}) {
    rows.Add<TimeEffectMaster>({.SkillId = kind, .SkillType = kind, .Prob = 1000, .Time = 2});
    stick.Push({0, 1}, 0.05);
    hero->ApplyTimeEffect(std::make_shared<DataTimeEffect>(TimeEffectMaster::Get(kind), 1));
    // In the second round the list still holds the attacks that followed the first effect.
    steps.clear();
    stick.OnRelease.Publish();
    Loop::Run(1.9);
    EXPECT_THAT(steps, ElementsAre()) << kind;
    Loop::Run(1.5);
    EXPECT_GE(steps.size(), 1u) << kind;
  }
}

// Time is measured from the end of the first attack. With a cooltime of 2 s the second is still
// missing after 2 s and there after 3.5 s, which is too early for a third.
TEST_F(HeroTest, RestsBetweenTheAttacksOfAWeaponWithACooltime) {
  const_cast<EquipWeaponMaster&>(*hero->DataHero->DataEquipWeapon->WeaponMaster).AttackCooltime = 2;
  AddEnemy("Slime", {0, 0, 2});
  hero->ControlOn(stick, false);
  stick.Push({0, 1}, 0.05);
  stick.OnRelease.Publish();
  for (int i = 0; i < 300 && steps.empty(); ++i) Loop::Frame();
  Loop::Run(2);
  EXPECT_EQ(steps.size(), 1u);
  Loop::Run(1.5);
  EXPECT_EQ(steps.size(), 2u);
}

// A relic may bring it to one who hasn't made a step yet.
TEST_F(HeroTest, GoesOnWithAWeaponThatHasACooltime) {
  AddEnemy("Slime", {0, 0, 2});
  hero->ControlOn(stick, false);
  stick.OnRelease.Publish();
  Loop::Run(2);
  auto weapon = hero->DataHero->DataEquipWeapon;
  // The cooltime is written while he is already fighting without a rest, and the same weapon is
  // then handed to him again, so the change reaches him in the middle of a series of attacks.
  const_cast<EquipWeaponMaster&>(*weapon->WeaponMaster).AttackCooltime = 1;
  hero->ChangeWeapon(weapon);
  Loop::Run(1);
  // What he did before and just after the change is dropped, so the attack that is looked for must
  // have ended under the new cooltime.
  steps.clear();
  Loop::Run(4);
  EXPECT_GE(steps.size(), 1u);
}

// Half a second on the stick doesn't fill the charge and its release sets off nothing; 1.2 s fills
// it, and the release spends it on exactly one attack.
TEST_F(HeroTest, ChargesWhileHeldAndStrikesWhenReleased) {
  AddEnemy("Slime", {0, 0, 5});
  hero->ControlOn(stick, false);
  int charges = 0;
  hero->OnChargeAttackStart.Subscribe([&] { ++charges; });
  stick.Push({1, 0}, 0.5);
  stick.OnRelease.Publish();
  EXPECT_FALSE(hero->StatusHero->IsChargeSkillReady());
  Loop::Run(1);
  EXPECT_EQ(charges, 0);
  stick.Push({-1, 0}, 1.2);
  EXPECT_TRUE(hero->StatusHero->IsChargeSkillReady());
  stick.OnRelease.Publish();
  Loop::Run(1);
  EXPECT_EQ(charges, 1);
  EXPECT_FALSE(hero->StatusHero->IsChargeSkillReady());
}

// As by a tag, with the finger still on the stick.
TEST_F(HeroTest, LosesItsChargeWithTheControl) {
  hero->ControlOn(stick, false);
  stick.Push({1, 0}, 1.2);
  EXPECT_TRUE(hero->StatusHero->IsChargeSkillReady());
  hero->ControlOff();
  EXPECT_FALSE(hero->StatusHero->IsChargeSkillReady());
  // Two seconds are more than the 1.2 s that filled the charge, so one that went on filling after
  // control was lost would be ready again by now.
  Loop::Run(2);
  EXPECT_FALSE(hero->StatusHero->IsChargeSkillReady());
}

// OnDashReady tells how many dashes are left: 2, 1, 0 as they are spent, then 1, 2, 3 as they come
// back within 3 s. A call during a dash, or with none left, must cost nothing, or the list would
// hold more numbers. Given true, Dash reads the direction as the stick has it, so y carries him
// along z.
TEST_F(HeroTest, DashesThreeTimesAndThenOnceASecond) {
  std::vector<int> ready;
  hero->OnDashReady.Subscribe([&](int count) { ready.push_back(count); });
  for (int i = 0; i < 3; ++i) {
    hero->Dash({0, 1, 0}, true).Forget();
    hero->Dash({0, 1, 0}, true).Forget();  // not while it dashes
    // Just longer than the quarter of a second that a dash takes, so the next one is allowed;
    // three of them make 3 x 0.25 x 10 = 7.5 units.
    Loop::Run(0.27);
  }
  hero->Dash({0, 1, 0}, true).Forget();
  EXPECT_THAT(ready, ElementsAre(2, 1, 0));
  EXPECT_NEAR(hero->Position().z, 3 * 0.25f * 10, 0.8f);
  Loop::Run(3);
  EXPECT_THAT(ready, ElementsAre(2, 1, 0, 1, 2, 3));
}

TEST_F(HeroTest, NeitherAQuickTapNorAHaltEndsADash) {
  hero->ControlOn(stick, false);
  hero->Dash({0, 1, 0}, true).Forget();
  Loop::Run(0.1);
  hero->PauseLogic();
  hero->ResumeLogic();
  // The tap falls between 0.1 and 0.15 s of a dash of 0.25 s. Neither it nor the halt before it
  // may shorten the way of 2.5 units.
  stick.Push({0, 1}, 0.05);
  stick.OnRelease.Publish();
  Loop::Run(0.5);
  EXPECT_NEAR(hero->Position().z, 2.5f, 0.3f);
}

// He is halted ten times in the second after the release, so that some halts fall into the attack
// whatever its phases take. The start of the animation and the blow are counted apart, as either
// could be repeated alone.
TEST_F(HeroTest, HaltsDoNotBeginAChargeAttackAnew) {
  AddEnemy("Slime", {0, 0, 30});
  int begun = 0, strikes = 0;
  hero->OnChargeAnimationStart.Subscribe([&] { ++begun; });
  hero->OnChargeAttackStart.Subscribe([&] { ++strikes; });
  hero->ControlOn(stick, false);
  stick.Push({0, 1}, 1.2);
  stick.OnRelease.Publish();
  for (int i = 0; i < 10; ++i) {
    Loop::Run(0.1);
    hero->PauseLogic();
    hero->ResumeLogic();
  }
  EXPECT_EQ(begun, 1);
  EXPECT_EQ(strikes, 1);
}

// As after each hit that stops him for a moment.
TEST_F(HeroTest, AHaltDoesNotStartAChargeAttackUnderTheStick) {
  AddEnemy("Slime", {0, 0, 30});
  int strikes = 0;
  hero->OnChargeAnimationStart.Subscribe([&] { ++strikes; });
  hero->ControlOn(stick, false);
  stick.Push({0, 1}, 1.2);
  hero->PauseLogic();
  hero->ResumeLogic();
  // The halt came with a full charge and the finger down. Pushing on for 0.1 s must not set the
  // attack off; the release below does.
  stick.Push({0, 1}, 0.1);
  EXPECT_EQ(strikes, 0);
  stick.OnRelease.Publish();
  Loop::Run(0.1);
  EXPECT_EQ(strikes, 1);
}

// The blow lands 0.1 s after the release, before he has struck. The cooltime of 2 s is longer than
// the 1.5 s he is given, so the charge attack has to be resumed without waiting for it.
TEST_F(HeroTest, TakesUpAChargeAttackThatABlowBrokeOff) {
  const_cast<EquipWeaponMaster&>(*hero->DataHero->DataEquipWeapon->WeaponMaster).AttackCooltime = 2;
  auto& enemy = AddEnemy("Slime", {0, 0, 30});
  int strikes = 0;
  hero->OnChargeAttackStart.Subscribe([&] { ++strikes; });
  hero->ControlOn(stick, false);
  stick.Push({1, 0}, 1.2);
  stick.OnRelease.Publish();
  Loop::Run(0.1);
  hero->OnCollisionDamageEvent(enemy);
  Loop::Run(1.5);
  EXPECT_EQ(strikes, 1);
}

TEST_F(HeroTest, RushesAnewAfterAShotInTheMiddleOfIt) {
  auto& step = const_cast<EquipWeaponChargeMaster&>(*hero->DataHero->DataEquipWeapon->ChargeSteps().front());
  step.ChargeMoveTime = 0.25f;
  step.ChargeMovePower = 8;
  auto& enemy = AddEnemy("Slime", {0, 0, 60});
  hero->ControlOn(stick, false);
  stick.Push({1, 0}, 1.2);
  stick.OnRelease.Publish();
  Loop::Run(0.2);
  // Taken right before the hit, so that what he covered before it doesn't count towards the 5
  // units of the new rush.
  float z = hero->Position().z;
  auto& shot = Object::Create("Shot").Add<GoCollisionAttacker>();
  shot.Initialize(std::make_shared<DamageParameter>(E_DamageType::Missile, 100, &enemy.Host()), 100,
                  [](Tag) { return true; });
  hero->OnCollisionDamageEvent(shot);
  Loop::Run(1.5);
  EXPECT_GT(hero->Position().z, z + 5);
}

// At about 32 units a second, a frame of 0.05 s carries him 1.6 units, nearly the whole stop
// distance of 1.7. The four starting distances are 0.4 apart, so the frames end at different
// points before the enemy. He must come closer than 2 units and still lose no hit points by
// touching it.
TEST_F(HeroTest, ARushStopsBeforeAnEnemyHoweverLongTheFrames) {
  auto& step = const_cast<EquipWeaponChargeMaster&>(*hero->DataHero->DataEquipWeapon->ChargeSteps().front());
  step.ChargeMoveTime = 0.25f;
  step.ChargeMovePower = 8;
  step.ChargeMoveEnemyStopDistance = 1.7f;
  auto& enemy = AddEnemy("Slime", {0, 0, 60});
  hero->ControlOn(stick, false);
  for (float way : {4.0f, 4.4f, 4.8f, 5.2f}) {
    stick.Push({1, 0}, 1.2);
    // The push that charges him also walks him sideways, so he and the enemy are put in line just
    // before the release.
    hero->Host().SetPosition({0, 0, 0});
    enemy.Host().SetPosition({0, 0, way});
    stick.OnRelease.Publish();
    Loop::Run(0.3, 0.05);
    EXPECT_GT(hero->Position().z, way - 2) << way;
    EXPECT_EQ(hero->CurrentHp(), 1000) << way;
  }
}

// Else he would do so until he is dead.
TEST_F(HeroTest, RushesOnlyOnceIntoABodyThatIsTooWideForHim) {
  auto& step = const_cast<EquipWeaponChargeMaster&>(*hero->DataHero->DataEquipWeapon->ChargeSteps().front());
  step.ChargeMoveTime = 0.25f;
  step.ChargeMovePower = 8;
  step.ChargeMoveEnemyStopDistance = 1.7f;
  // Enlarged four times, the slime's body reaches him before he is within the stop distance, so
  // the rush ends in a collision. That costs him 100 once, and he must not answer it with another
  // rush.
  AddEnemy("Slime", {0, 0, 4}).Host().SetLocalScale(4);
  int strikes = 0;
  hero->OnChargeAttackStart.Subscribe([&] { ++strikes; });
  hero->ControlOn(stick, false);
  stick.Push({1, 0}, 1.2);
  hero->Host().SetPosition({0, 0, 0});
  stick.OnRelease.Publish();
  Loop::Run(3);
  EXPECT_EQ(strikes, 1);
  EXPECT_EQ(hero->CurrentHp(), 900);
}

TEST_F(HeroTest, IsSafeForAMomentAfterEachHit) {
  auto& enemy = AddEnemy("Slime", {0, 0, 3});
  hero->OnCollisionDamageEvent(enemy);
  EXPECT_EQ(hero->CurrentHp(), 900);
  // A second attacker shows that the safety after a hit holds against others too, and not just
  // against the one who dealt it. After 0.4 s the same enemy can hurt him again.
  auto& other = AddEnemy("Slime", {3, 0, 3});
  hero->OnCollisionDamageEvent(other);
  EXPECT_EQ(hero->CurrentHp(), 900);
  Loop::Run(0.4);
  EXPECT_LT(hero->Position().z, -0.3f);  // bodies push it away
  hero->OnCollisionDamageEvent(other);
  EXPECT_EQ(hero->CurrentHp(), 800);
}

TEST_F(HeroTest, LeavesAndComesBackByTags) {
  hero->ControlOn(stick, false);
  hero->SetInvisible();
  EXPECT_FALSE(hero->IsActive());
  EXPECT_FALSE(hero->CharacterRoot->ActiveSelf());
  hero->ChangeNormalAsync().Forget();
  Loop::Run(0.2);
  EXPECT_TRUE(hero->IsActive());
  // The scale is compared exactly, so whatever scales him on his way back has to be finished after
  // 0.2 s.
  EXPECT_EQ(hero->CharacterRoot->LocalScale(), glm::vec3(1));
}

// An attack of 5000 is far above his 1000 hit points, so the first contact kills. The next two
// come 0.3 s apart while he is still in the air, and the death may be published just once.
TEST_F(HeroTest, DiesOnceThoughHeIsHitAgainBeforeHeLands) {
  auto& enemy = AddEnemy("Slime", {0, 0, 3});
  enemy.DamageParam()->UpdateAttack(5000);
  int deaths = 0;
  hero->OnHeroDie.Subscribe([&] { ++deaths; });
  hero->JumpAsync({0, 0, 2}, 2, true, -20, true).Forget();
  Loop::Run(0.1);
  for (int i = 0; i < 3; ++i) {
    hero->OnCollisionDamageEvent(enemy);
    Loop::Run(0.3);
  }
  // Makes sure that the hits did land during the jump; had he come down earlier, the test would
  // prove nothing about it.
  EXPECT_TRUE(hero->IsJump());
  EXPECT_EQ(deaths, 1);
}

// Goes the whole way from a deadly blow through being tagged out to a revival. The effect row is
// added at the start because the invincibility expected at the end needs it in the tables.
TEST_F(HeroTest, DiesAndLivesAgain) {
  rows.Add<TimeEffectMaster>(
      {.SkillId = "InvincibilityForRevive", .SkillType = "Invincibility", .Prob = 1000, .Time = 1});
  auto& enemy = AddEnemy("Slime", {0, 0, 3});
  enemy.DamageParam()->UpdateAttack(5000);
  int deaths = 0;
  hero->OnHeroDie.Subscribe([&] { ++deaths; });
  hero->OnCollisionDamageEvent(enemy);
  EXPECT_EQ(deaths, 1);
  Loop::Run(3);
  EXPECT_TRUE(hero->IsTaggedOut);
  auto revival = hero->ReviveAsync(true, false, 0.5f);
  Loop::Run(0.2);
  EXPECT_TRUE(revival.Done());
  hero->ChangeNormalAsync().Forget();
  // Revived with a rate of 0.5, he has half of his 1000 hit points.
  EXPECT_EQ(hero->CurrentHp(), 500);
  EXPECT_TRUE(hero->IsActive());
  EXPECT_TRUE(hero->IsInvincibility());
}

}  // namespace
}  // namespace Korvane
