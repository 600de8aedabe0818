/*
 * Checks which effects take hold of a character, how they share it, what they do while they last
 * and what they give back. A test shapes a row, Make registers it and wraps it at a level, Apply
 * returns null on refusal, and Loop::Run lets time pass. Many tests read the status again after
 * the end, because a remainder shows only then. The last ones hold a character by several causes
 * at once and expect it to go on only after the final one.
 */
#include "battle/characters/go_character_enemy.h"
#include "battle/room/behaviour_tree_owner.h"
#include "battle/rules/character_hp_link_manager.h"
#include "battle/rules/damage_parameter.h"
#include "battle/time_effects/time_effect_manager.h"
#include "support/battle_test.h"
#include "support/slow_loader.h"

namespace Korvane {
namespace {

using testing::ElementsAre;

struct TimeEffectTest : BattleTest {
  // One that always takes hold and lasts ten seconds.
  static TimeEffectMaster Row(const char* id, const char* type) {
    return {.SkillId = id, .SkillType = type, .Prob = 1000, .ProbForBoss = 1000, .Time = 10};
  }
  // A row goes in only under an id not yet taken. A second Make with the same id and changed
  // values gets the first row, so tests that vary a row also vary its id.
  Shared<DataTimeEffect> Make(const TimeEffectMaster& row, int level = 1) {
    if (!TimeEffectMaster::GetOrDefault(row.SkillId)) rows.Add<TimeEffectMaster>(row);
    return std::make_shared<DataTimeEffect>(TimeEffectMaster::Get(row.SkillId), level);
  }
  GoCharacterEnemy& enemy = AddEnemy();
  TimeEffectManager& effects = *enemy.TimeEffect();
  CharacterStatus& status = *enemy.Status();
};

TEST_F(TimeEffectTest, AChanceOfNothingNeverTakesHold) {
  auto row = Row("Never", "AttackStatus");
  row.Prob = 0;
  auto effect = Make(row);
  // With a draw in thousandths, a comparison off by one would let about 10 of these 10000 through.
  for (int i = 0; i < 10000; ++i) ASSERT_EQ(effects.Apply(effect), nullptr);
}

// Level 3 makes 100 + 2 * 50 = 200 thousandths, so 20 on 100. The slow has no Percent and takes a
// plain 0.5 off the speed of 2. At half time scale ten seconds take twenty: the buff still holds
// at 19.5, and both are gone at 20.5.
TEST_F(TimeEffectTest, BuffsGiveBackWhatTheyAdded) {
  auto row = Row("Rage", "AttackStatus");
  row.Apply = "Percent";
  row.SkillValue = 100;
  row.AddSkillValueByLevel = 50;
  std::pair<int, int> told;
  effects.OnEffectApply.Subscribe([&](auto& applied) { told = applied.Values; });
  effects.Apply(Make(row, 3));
  EXPECT_EQ(status.Atk(), 120);
  EXPECT_EQ(told.first, 20);

  auto slow = Row("Mud", "MoveSpeed");
  slow.SkillValue = 500;
  slow.SkillTypeParam = "Down";
  effects.Apply(Make(slow));
  EXPECT_FLOAT_EQ(status.MoveSpeed(), 1.5f);
  SetTimeScale(E_Team::Enemy, 0.5f);
  Loop::Run(19.5);
  EXPECT_EQ(status.Atk(), 120);
  Loop::Run(1);
  EXPECT_EQ(status.Atk(), 100);
  EXPECT_FLOAT_EQ(status.MoveSpeed(), 2);
  EXPECT_TRUE(effects.CurrentEffects().empty());
}

// The second replaces the first after 0.5 seconds while a slow loader brings the bubbles. It must
// still end up with visible ones and take them away at its own end, at 10.5.
TEST_F(TimeEffectTest, WhatIsSeenOfOneStaysForTheNextOfItsKind) {
  auto row = Row("Venom", "AttackStatus");
  row.OverlapType = "IdOverwrite";
  row.AttachEffect = "Bubbles";
  AssetServices::Loader = std::make_shared<SlowLoader>("Effect/Bubbles");
  effects.Apply(Make(row));
  Loop::Run(0.5);
  effects.Apply(Make(row));
  Loop::Run(1);
  auto* bubbles = enemy.CharacterRoot->Find("Bubbles");
  ASSERT_TRUE(bubbles);
  EXPECT_TRUE(bubbles->ActiveInTree());
  Loop::Run(10);
  EXPECT_FALSE(enemy.CharacterRoot->Find("Bubbles"));
}

// Both rows have the type CC, so the end of the first at 1 second has to go by its text: the AI
// goes on although the snare runs until 2. The last wait lets the snare end before the next round.
TEST_F(TimeEffectTest, CrowdControlEndsByWhatItDoes) {
  auto control = [](const char* kind, float time) {
    auto row = Row(kind, "CC");
    row.SkillTypeParam = kind;
    row.Time = time;
    return row;
  };
  for (auto* kind : {"Freeze", "Stun"}) {
    effects.Apply(Make(control(kind, 1)));
    effects.Apply(Make(control("Snare", 2)));
    EXPECT_TRUE(enemy.IsAiPaused) << kind;
    Loop::Run(1.5);
    EXPECT_FALSE(enemy.IsCantControlState() || enemy.IsAiPaused) << kind;
    Loop::Run(1);
  }
}

TEST_F(TimeEffectTest, TheFrozenDieAtOnce) {
  effects.Apply(Make(Row("Ice", "Freeze")));
  // Tells whether the enemy still exists, which a plain reference can't. The freeze would last 10
  // seconds, so being gone after 2 means that death didn't wait for it.
  LifePtr frozen(enemy);
  status.InstantKill();
  Loop::Run(2);
  EXPECT_FALSE(frozen);
}

TEST_F(TimeEffectTest, NothingHoldsUpTheDeathOfThoseWhoShareTheirHitPoints) {
  CharacterHpLinkManager links;
  links.AddLink("Twins", enemy);
  LifePtr dying(enemy);
  status.Damaged(1000);
  effects.Apply(Make(Row("Ice", "Freeze")));  // it came with the last blow
  Loop::Run(2);
  EXPECT_FALSE(dying);
}

TEST_F(TimeEffectTest, TheConfusedLieStillOnceTheyFall) {
  effects.Apply(Make(Row("Dizzy", "Confusion")));
  Loop::Run(0.5);
  // Without this movement, lying still afterwards would show nothing.
  ASSERT_NE(enemy.Position(), glm::vec3(0));
  enemy.ForceDestroy(true, true);
  auto place = enemy.Position();
  Loop::Run(0.3);
  EXPECT_EQ(enemy.Position(), place);
}

TEST_F(TimeEffectTest, AnAdditionalSkillComesOnce) {
  auto added = Row("Added", "AttackStatus");
  added.OverlapType = "IdStackable";
  added.StatckableMaxStack = 5;
  added.SkillValue = 10;
  rows.Add(added);
  auto row = Row("Bringer", "Snare");
  row.AddSkillId = "Added";
  effects.Apply(Make(row));
  // One stack of 10. Added may stack to 5, so a second application would show as 120.
  EXPECT_EQ(status.Atk(), 110);
}

TEST_F(TimeEffectTest, ADebuffBeyondZeroLeavesNothingBehind) {
  auto row = Row("Weak", "AttackStatus");
  row.SkillValue = -150;
  effects.Apply(Make(row));
  EXPECT_EQ(status.Atk(), 0);
  Loop::Run(11);
  // 100 - 150 reads as 0, but the missing 50 must not be forgotten: giving 150 back to a stored 0
  // would end at 150.
  EXPECT_EQ(status.Atk(), 100);
}

TEST_F(TimeEffectTest, GoTogetherByTheirRules) {
  struct Case {
    const char* overlap;
    const char *first, *second;
    int atk;  // after both, of 10 each
  };
  int number = 0;
  for (auto& [overlap, first, second, atk] : std::vector<Case>{
           {"Overwrite", "A", "B", 110},
           {"NotAllow", "A", "B", 110},
           {"IdOverwrite", "A", "A", 110},
           {"IdOverwrite", "A", "B", 120},
           {"IdStackable", "A", "A", 120},
       }) {
    ++number;
    for (auto* id : {first, second}) {
      // The number keeps the ids of different cases apart, as Make would otherwise reuse an
      // earlier row with its overlap rule. Within a case, A and A stay the same id.
      auto row = Row((id + std::to_string(number)).c_str(), "AttackStatus");
      row.OverlapType = overlap;
      row.SkillValue = 10;
      row.StatckableMaxStack = 3;
      effects.Apply(Make(row));
    }
    EXPECT_EQ(status.Atk(), atk) << overlap << first << second;
    effects.Clear();
    EXPECT_EQ(status.Atk(), 100);
  }
}

// Five applications stop at the maximum of 3 and make 103. Once Frost has a row, the third
// application swaps the stack for it: the attack falls back to 100 and a reduction of 0.5 appears.
TEST_F(TimeEffectTest, AFullStackTurnsIntoSomethingElse) {
  auto cold = Row("Cold", "AttackStatus");
  cold.OverlapType = "IdStackable";
  cold.StatckableMaxStack = 3;
  cold.ChainSkillCondition = "StackableMax";
  cold.ChainSkillId = "Frost";
  cold.SkillValue = 1;
  auto data = Make(cold);
  for (int i = 0; i < 5; ++i) effects.Apply(data);
  EXPECT_EQ(status.Atk(), 103);  // nothing to turn into
  effects.Clear();
  auto frost = Row("Frost", "DamageReduce");
  frost.SkillValue = 500;
  Make(frost);
  for (int i = 0; i < 3; ++i) effects.Apply(data);
  EXPECT_EQ(status.Atk(), 100);
  EXPECT_FLOAT_EQ(status.DamageReduceRate(), 0.5f);
}

// An effect has to find its own predecessor even if another of its type came first. Guarded
// replaces itself, so 0.4 + 0.3; Applause stops at 2 stacks, so 100 + 20 + 2 * 5 = 130, where four
// would make 140.
TEST_F(TimeEffectTest, OneThatCameBeforeDoesntLetAnotherPileUp) {
  auto first = Row("Sheltered", "DamageReduce"), again = Row("Guarded", "DamageReduce");
  first.OverlapType = again.OverlapType = "IdOverwrite";
  first.SkillValue = 400;
  again.SkillValue = 300;
  effects.Apply(Make(first));
  for (int i = 0; i < 3; ++i) effects.Apply(Make(again));
  EXPECT_FLOAT_EQ(status.DamageReduceRate(), 0.7f);

  auto might = Row("Might", "AttackStatus"), applause = Row("Applause", "AttackStatus");
  might.OverlapType = "IdOverwrite";
  might.SkillValue = 20;
  applause.OverlapType = "IdStackable";
  applause.StatckableMaxStack = 2;
  applause.SkillValue = 5;
  effects.Apply(Make(might));
  for (int i = 0; i < 4; ++i) effects.Apply(Make(applause));
  EXPECT_EQ(status.Atk(), 130);
}

TEST_F(TimeEffectTest, SomeDontTakeHold) {
  auto slow = Row("Mud", "MoveSpeed");
  slow.SkillValue = -100;
  slow.CoolDown = 2;
  auto data = Make(slow);
  enemy.IgnoreMoveSpeedDown = true;
  EXPECT_EQ(effects.Apply(data), nullptr);
  enemy.IgnoreMoveSpeedDown = false;
  // Takes hold at once, so the refusal above started no cooldown.
  EXPECT_NE(effects.Apply(data), nullptr);
  EXPECT_TRUE(effects.IsCCState);
  effects.Clear();
  EXPECT_EQ(effects.Apply(data), nullptr);  // so soon
  Loop::Run(2.1);
  EXPECT_NE(effects.Apply(data), nullptr);

  effects.Clear();
  enemy.IgnoreCC = true;
  // Outlasts the cooldown, so that the next refusal can only come from IgnoreCC.
  Loop::Run(2.1);
  EXPECT_EQ(effects.Apply(data), nullptr);
  auto relic = Row("Chill", "MoveSpeed");
  relic.SkillTypeParam = "Down";
  relic.SkillValue = 100;
  // A positive value with Down isn't crowd control here: it gets past IgnoreCC and leaves
  // IsCCState alone, unlike the negative value above.
  EXPECT_NE(effects.Apply(Make(relic)), nullptr);
  EXPECT_FALSE(effects.IsCCState);
}

TEST_F(TimeEffectTest, ABossGetsRidOfCrowdControlForAWhile) {
  auto row = EnemyRow("Boss");
  row.Grade = "Boss";
  rows.Add<EnemyMaster>(row);
  auto& boss = *AddEnemy("Boss").TimeEffect();
  auto snare = Make(Row("Net", "Snare"));
  boss.Apply(snare);
  EXPECT_TRUE(boss.IsSnare);
  boss.Clear();
  EXPECT_FALSE(boss.IsSnare);
  // The net's row sets no cooldown; the boss refuses it because it has just been freed.
  EXPECT_EQ(boss.Apply(snare), nullptr);
  Loop::Run(5.1);
  EXPECT_NE(boss.Apply(snare), nullptr);
}

TEST_F(TimeEffectTest, BurnsAndHealsOverTime) {
  auto fire = Row("Fire", "DotDamage");
  fire.SkillTypeParam = "Fire";
  // The gap between ticks in milliseconds: within 1.8 seconds it burns at 0, 0.5, 1 and 1.5.
  fire.Param1 = 500;
  fire.Param2 = 50;
  fire.SkillValue = 300;
  fire.Time = 1.8f;
  auto data = Make(fire);
  data->CustomValueByExternal = 100;
  effects.Apply(data);
  EXPECT_TRUE(effects.IsExistDotDamage(E_DotDamageType::Fire));
  Loop::Run(0.1);
  EXPECT_EQ(status.Hp(), 920);  // 30 of the caster's, 50 of its own
  Loop::Run(3);
  EXPECT_EQ(status.Hp(), 1000 - 4 * 80);
  auto heal = Row("Spring", "DotHeal");
  heal.Time = 0.1f;
  auto spring = Make(heal);
  spring->CustomValueByExternal = 120;
  effects.Apply(spring);
  Loop::Run(1);
  EXPECT_EQ(status.Hp(), 800);
}

TEST_F(TimeEffectTest, AShieldTakesDamageAndLetsTheRestThrough) {
  auto shield = Row("Shield", "ShieldByHpRate");
  shield.SkillValue = 300;
  shield.OverlapType = "IdStackable";
  shield.StatckableMaxStack = 1;
  auto data = Make(shield);
  effects.Apply(data);
  effects.Apply(data);  // adds to it
  EXPECT_EQ(effects.CurrentEffects().size(), 1u);
  EXPECT_TRUE(enemy.IsInvincibility());
  auto hit = [&](int damage) {
    auto info = std::make_shared<DamageInfo>();
    info->Damage = damage;
    enemy.OnDamage.Publish(info);
    enemy.OnDamageAfter.Publish({info, false});
  };
  // Two layers of 300 make 600. Blows of 400 and 150 leave 50 of it, so the one of 120 gets 70
  // through.
  hit(400);
  hit(150);
  EXPECT_EQ(status.Hp(), 1000);
  hit(120);
  EXPECT_EQ(status.Hp(), 930);
  EXPECT_FALSE(enemy.IsInvincibility());
}

TEST_F(TimeEffectTest, NothingGetsPastAShieldThatBreaksBeforeAnother) {
  auto small = Row("Small", "ShieldByHpRate"), large = Row("Large", "ShieldByHpRate");
  small.SkillValue = 50;
  large.SkillValue = 300;
  for (auto* row : {&small, &large}) row->OverlapType = "IdOverwrite";
  effects.Apply(Make(small));
  effects.Apply(Make(large));
  auto hit = [&](int damage) {
    auto info = std::make_shared<DamageInfo>();
    info->Damage = damage;
    enemy.OnDamage.Publish(info);
    enemy.OnDamageAfter.Publish({info, false});
  };
  hit(200);
  EXPECT_EQ(status.Hp(), 1000);
  EXPECT_EQ(effects.CurrentEffects().size(), 1u);
  hit(120);
  // 20 of 120 get through, so the large shield had 100 left: it took the whole 200 although the
  // small one broke under the same blow. Sharing it would have left 150.
  EXPECT_EQ(status.Hp(), 980);
}

// Only the row with PassTagCharacter goes over, and it takes along the 4 seconds it has lived and
// its cooldown. So it ends 6 seconds later on the other character, who then still has to wait out
// the 30.
TEST_F(TimeEffectTest, PassOnToTheNextHero) {
  auto stays = Row("Stays", "AttackStatus"), goes = Row("Goes", "CriticalStatus");
  stays.SkillValue = goes.SkillValue = 10;
  goes.PassTagCharacter = 1;
  goes.CoolDown = 30;
  effects.Apply(Make(stays));
  effects.Apply(Make(goes));
  Loop::Run(4);
  auto& other = *AddEnemy().TimeEffect();
  other.ApplyTransferData(effects.GetTransferData(), true);
  ASSERT_EQ(other.CurrentEffects().size(), 1u);
  EXPECT_NEAR(other.CurrentEffects().front()->CurrentLifeTime(), 4, 0.1);
  effects.ApplyTransferData(other.GetTransferData(), true);
  EXPECT_EQ(effects.CurrentEffects().size(), 2u) << "tagged back in, he has it once";
  Loop::Run(6.1);
  EXPECT_TRUE(other.CurrentEffects().empty());
  EXPECT_EQ(other.Apply(Make(goes)), nullptr);  // still cooling down
}

TEST_F(TimeEffectTest, WhatEndsLeavesAnEnemyToWhatStillHoldsIt) {
  auto& tree = *enemy.TreeOwner();
  tree.StartBehaviour(std::make_shared<BehaviourTree>());
  // A pause with its own resume, which must not release the tree while something else holds it.
  auto somethingShort = [this] {
    enemy.PauseLogic();
    enemy.ResumeLogic();
    Loop::Run(0.1);
  };
  effects.Apply(Make(Row("Roots", "Snare")));
  SetTimeScale(E_Team::Enemy, 0);
  Loop::Run(0.1);
  EXPECT_TRUE(tree.IsPaused()) << "its time stands still";
  somethingShort();
  EXPECT_TRUE(tree.IsPaused()) << "its time still stands still";
  SetTimeScale(E_Team::Enemy, 1);
  Loop::Run(0.1);
  // The snare still runs, but it doesn't pause the tree.
  EXPECT_FALSE(tree.IsPaused());

  enemy.JumpAsync({0, 0, 4}, 1, true, -20, true).Forget();
  somethingShort();
  EXPECT_TRUE(tree.IsPaused()) << "a pad has thrown it";
  Loop::Run(1.1);
  EXPECT_FALSE(tree.IsPaused());

  for (auto* kind : {"Stun", "Freeze", "Confusion"}) {
    auto row = Row(kind, kind);
    row.Time = 1;
    effects.Apply(Make(row));
    somethingShort();
    EXPECT_TRUE(tree.IsPaused()) << kind;
    Loop::Run(1.1);
    EXPECT_FALSE(tree.IsPaused()) << kind;
  }
}

TEST_F(TimeEffectTest, SeveralStunsHoldUntilTheLastEnds) {
  auto one = Row("One", "Stun"), two = Row("Two", "Stun");
  for (auto* row : {&one, &two}) row->OverlapType = "IdOverwrite";
  two.Time = 2;
  effects.Apply(Make(one));
  effects.Apply(Make(two));
  Loop::Run(2.5);
  EXPECT_TRUE(enemy.IsCantControlState());
  EXPECT_TRUE(enemy.IsAiPaused);
  Loop::Run(8);
  EXPECT_FALSE(enemy.IsCantControlState());
  EXPECT_FALSE(enemy.IsAiPaused);
}

// Goes through all 16 pairs, a kind with itself included. At 0.7 only the shorter one is over, at
// 1.5 both are.
TEST_F(TimeEffectTest, WhoeverIsHeldTwiceGoesOnAfterBoth) {
  std::array kinds{"Stun", "Freeze", "Airborne", "Confusion"};
  auto make = [this](const std::string& kind, float time) {
    auto row = Row((kind + std::to_string(time)).c_str(), kind.c_str());
    // With the time in the id, two of the same kind run side by side instead of one replacing the
    // other.
    row.OverlapType = "IdOverwrite";
    row.Time = time;
    return Make(row);
  };
  for (auto* longer : kinds)
    for (auto* shorter : kinds) {
      auto& held = AddEnemy();
      auto& tree = *held.TreeOwner();
      tree.StartBehaviour(std::make_shared<BehaviourTree>());
      held.ApplyTimeEffect(make(longer, 1));
      held.ApplyTimeEffect(make(shorter, 0.5f));
      Loop::Run(0.7);
      EXPECT_TRUE(tree.IsPaused()) << longer << " and " << shorter;
      Loop::Run(0.8);
      EXPECT_FALSE(held.IsAiPaused || tree.IsPaused()) << longer << " and " << shorter;
    }
}

}  // namespace
}  // namespace Korvane
