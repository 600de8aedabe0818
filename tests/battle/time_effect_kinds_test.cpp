/*
 * Puts each timed effect of a table on its bearer, measures it half a second in and again after
 * its end, then puts it on the hero and takes him through a door. The rows go in first, Begin()
 * starts the fight, an effect is made from its row's id, and Loop::Run moves time on. Some
 * measures shoot or walk, so taking one also changes the fight. The remaining tests cover what the
 * table can't show: immunity, early death, overlaps and relics that come after their effect.
 */
#include "battle/time_effects/time_effect_kinds.h"
#include "skill_fight.h"

// For each kind of timed effect: one number while it lasts, and when it is over.
namespace Korvane::TimeEffectCases {

using Fight = SkillFight;
using Measure = double (*)(Fight&);

template <auto stat>
double OfHero(Fight& f) {
  return (f.hero->StatusHero.get()->*stat)();
}
double SpeedPercent(Fight& f) {
  return 100 * f.hero->StatusHero->MoveSpeed() / f.hero->StatusHero->BaseMoveSpeed();
}
// Counts what the shot really took, after reductions and shields. It also wears a shield down, so
// a second call may give another number.
template <E_DamageType type = E_DamageType::Missile>
double LossToAShot(Fight& f) {
  int before = f.hero->CurrentHp();
  f.ShootAtHero(type);
  return before - f.hero->CurrentHp();
}
double IsHeld(Fight& f) { return f.enemy->IsCantControlState(); }
double Dealt(Fight& f) { return f.Dealt(); }
double Walks(Fight& f) {
  auto from = f.enemy->Position();
  f.enemy->Move({1, 0, 0});
  Loop::Run(0.2);
  f.enemy->Stop();
  return glm::distance(from, f.enemy->Position()) > 0.1f;
}
double CanBeStunned(Fight& f) { return !f.hero->IgnoreStun; }
double RelicShot(Fight& f) {
  int before = f.Dealt();
  f.Attack();
  return f.Dealt() - before - 100;
}

enum Bearer { Hero, Enemy };
struct Case {
  TimeEffectMaster Row;
  Bearer On;
  Measure Look;
  double During, Afterwards;
};
// GoogleTest finds this by argument lookup, so it has to stay in the namespace of Case; a failure
// then names the kind.
void PrintTo(const Case& each, std::ostream* out) { *out << each.Row.SkillType; }

// It lasts 1.9 seconds.
TimeEffectMaster Effect(const char* type, int value = 0, const char* apply = "Default", const char* text = "",
                        int param1 = 0) {
  // All rows get this id, which the tests look up, so a test with two rows has to give them ids of
  // their own.
  return {.SkillId = "Tested",
          .SkillType = type,
          .SkillTypeParam = text,
          .ExtensionMasterKey = "Strike",
          .Prob = 1000,
          .Apply = apply,
          .SkillValue = value,
          .Time = 1.9f,
          .Param1 = param1};
}

// Rates count in thousandths: 200 as Percent turns 100 into 120, and 300 of damage reduction
// leaves 70 of a shot of 100. DotHeal at 100 gives 20 of the caster's 200 per tick, so ticks at 0
// and 1 second lift 500 to 520 and 540, and the end at 1.9 comes before a third. DelayExplosion at
// 1500 deals 300 when its time is up. The Speed row adds both speeds, hence 250 against 200.
const std::vector<Case>& Cases() {
  using Status = CharacterStatusHero;
  using enum E_DamageType;
  // clang-format off
  static const std::vector<Case> cases = {
      {Effect("AttackStatus", 200, "Percent"), Hero, OfHero<&Status::AtkTag>, 120, 100},
      {Effect("AttackNormal", 200, "Percent"), Hero, OfHero<&Status::Atk>, 120, 100},
      {Effect("AttackNormal", 200, "Percent"), Hero, OfHero<&Status::AtkCharge>, 100, 100},
      {Effect("AttackTag", 30), Hero, OfHero<&Status::AtkTag>, 130, 100},
      {Effect("AttackCharge", 30), Hero, OfHero<&Status::AtkCharge>, 130, 100},
      {Effect("AttackSpeed", 250, "Percent"), Hero, OfHero<&Status::AtkSpeed>, 125, 100},
      {Effect("MoveSpeed", 250, "Percent", "Down"), Hero, SpeedPercent, 75, 100},
      {Effect("Speed", 250, "Percent"), Hero, [](Fight& f) { return SpeedPercent(f) + f.hero->StatusHero->AtkSpeed(); }, 250, 200},
      {Effect("CriticalStatus", 150), Hero, OfHero<&Status::Critical>, 150, 0},
      {Effect("CriticalDamage", 300), Hero, OfHero<&Status::CriticalDamageRate>, 0.3, 0},
      {Effect("DamageReduce", 300), Hero, LossToAShot, 70, 100},
      {Effect("Invincibility"), Hero, LossToAShot, 0, 100},
      {Effect("ShieldByHpRate", 30), Hero, LossToAShot, 70, 100},
      {Effect("IgnoreMissile"), Hero, LossToAShot, 0, 100},
      {Effect("IgnoreMelee"), Hero, LossToAShot<BodyAttack>, 0, 100},
      {Effect("IgnoreMelee"), Hero, LossToAShot, 100, 100},
      {Effect("SuperArmor"), Hero, CanBeStunned, 0, 1},
      {Effect("SilenceShootSE"), Hero, [](Fight& f) -> double { return f.hero->TimeEffect()->IsSilenceShootSE; }, 1, 0},
      {Effect("EnhanceHeroSkill", 0, "Default", "AttackCountMissile"), Hero, RelicShot, 500, 300},
      // Their caster's value is 200. They tick at once, and then every second.
      {Effect("DotHeal", 100), Hero, OfHero<&Status::Hp>, 520, 540},
      {Effect("DotDamage", 300, "Default", "Poison"), Enemy, Dealt, 60, 120},
      {Effect("DelayExplosion", 1500), Enemy, Dealt, 0, 300},
      {Effect("Stun"), Enemy, IsHeld, 1, 0},
      {Effect("Freeze"), Enemy, [](Fight& f) -> double { return f.enemy->IsFreeze() && IsHeld(f); }, 1, 0},
      {Effect("Snare"), Enemy, Walks, 0, 1},
      {Effect("CC", 0, "Default", "Stun"), Enemy, IsHeld, 1, 0},
      {Effect("Airborne"), Enemy, [](Fight& f) -> double { return f.enemy->IsJump(); }, 1, 0},
      {Effect("Confusion", 250, "Percent", "", 500), Enemy, [](Fight& f) -> double { return f.enemy->Status()->AtkSpeed(); }, 75, 100},
  };
  // clang-format on
  return cases;
}

class EachTimeEffectTest : public SkillFight, public testing::WithParamInterface<Case> {};

TEST_P(EachTimeEffectTest, DoesWhatItSays) {
  auto& [row, bearer, look, during, afterwards] = GetParam();
  rows.Add(row);
  Begin();
  // Leaves DotHeal room for its 40, and is enough to outlive two shots of 100.
  hero->StatusHero->SetHp(500);
  party->AddHeroSkill(Relic({.SkillType = "AttackCountMissile", .SkillId = "Heavy"}), true);
  auto effect = std::make_shared<DataTimeEffect>(TimeEffectMaster::Get("Tested"), 1);
  effect->CustomValueByExternal = 200;
  (bearer == Hero ? static_cast<GoCharacterBase*>(hero) : enemy)->ApplyTimeEffect(effect);
  // Past the first tick and short of the second.
  Loop::Run(0.5);
  EXPECT_NEAR(look(*this), during, 0.01);
  Loop::Run(2.5);
  EXPECT_NEAR(look(*this), afterwards, 0.01);
}

// Even the rows meant for an enemy go on the hero here. With 1.4 of the 1.9 seconds left, the
// effect still runs when the door comes.
TEST_P(EachTimeEffectTest, EndsAtTheDoor) {
  rows.Add(GetParam().Row);
  Begin();
  hero->ApplyTimeEffect(std::make_shared<DataTimeEffect>(TimeEffectMaster::Get("Tested"), 1));
  Loop::Run(0.5);
  ExpectCleanBodyBehindADoor();
}

INSTANTIATE_TEST_SUITE_P(All, EachTimeEffectTest, testing::ValuesIn(Cases()), NameOfKind);

struct ImmunityTest : SkillFight, testing::WithParamInterface<const char*> {};

// Tries each control under its own type and as a CC whose text names it, since both have to
// respect immunity. The enemy is immune by its flags, the hero by super armor.
TEST_P(ImmunityTest, LeavesItsBearerFree) {
  for (auto* type : {GetParam(), "CC"}) {
    auto row = Effect(type, 0, "Default", GetParam());
    row.SkillId = type;
    rows.Add(row);
  }
  Begin();
  enemy->IgnoreStun = enemy->IgnoreFreeze = true;
  hero->SetTagSuperArmorMode(true);
  for (auto* type : {GetParam(), "CC"}) {
    auto effect = std::make_shared<DataTimeEffect>(TimeEffectMaster::Get(type), 1);
    enemy->ApplyTimeEffect(effect);
    // Reaches the hero the way effects pass between characters, so that path has to respect
    // immunity as well.
    hero->TimeEffect()->ApplyTransferData({{effect}, {0}, {}}, false);
    EXPECT_FALSE(enemy->IsCantControlState() || hero->IsCantControlState()) << type;
    EXPECT_EQ(Walks(*this), 1) << type;
  }
}

INSTANTIATE_TEST_SUITE_P(To, ImmunityTest, testing::Values("Stun", "Freeze"),
                         [](auto& info) { return std::string(info.param); });

using DelayExplosionTest = SkillFight;

// 1500 thousandths of 200 make 300 for the other enemy. With 9 seconds to run, a loss seen after 2
// can only come from the death; the second look, at 11, is past the regular end and would show 600
// if it went off again.
TEST_F(DelayExplosionTest, GoesOffOnceWhenItsBearerDiesEarly) {
  auto row = Effect("DelayExplosion", 1500);
  row.ExtensionMasterKey = "Field";
  row.Time = 9;
  rows.Add(row);
  Begin();
  auto effect = std::make_shared<DataTimeEffect>(TimeEffectMaster::Get("Tested"), 1);
  effect->CustomValueByExternal = 200;
  auto& bearer = AddEnemy("Slime", {2, 0, 3});
  bearer.ApplyTimeEffect(effect);
  bearer.Status()->InstantKill();
  for (double seconds : {2.0, 9.0}) {  // it falls first
    Loop::Run(seconds);
    EXPECT_EQ(enemy->CurrentHp(), OxHp - 300);
  }
}

using HandMadeEffectTest = SkillFight;

// Level 3 adds 20 twice to 100, which makes 140. The unseen pass comes first, so no spark of the
// other can spoil its count of 0.
TEST_F(HandMadeEffectTest, EvasionGrowsWithItsLevelAndMayComeUnseen) {
  auto row = Effect("AttackStatus", 100, "Percent", "Down");  // neither word counts
  row.AddSkillValueByLevel = 20;
  row.CreateEffect = "Spark";
  rows.Add(row);
  AddSpark();
  Begin();
  for (bool isSeen : {false, true}) {
    auto effect = CreateEvasion();
    effect->Initialize(*hero->TimeEffect(),
                       std::make_shared<DataTimeEffect>(TimeEffectMaster::Get("Tested"), 3), *hero, 0);
    if (!isSeen) effect->DisableCreateEffect();
    effect->Apply();
    Loop::Run(0.1);
    EXPECT_EQ(hero->StatusHero->EvasionMissile(), 140);
    EXPECT_EQ(Sparks(), isSeen ? 1 : 0);
    effect->OnDestroy();
    EXPECT_EQ(hero->StatusHero->EvasionMelee(), 0);
  }
}

TEST_F(HandMadeEffectTest, ClearingOneTypeLeavesTheOthers) {
  rows.Add(Effect("AttackSpeed", 250, "Percent"));
  Begin();
  for (auto* id : {"Tested", "Plus30"})
    hero->ApplyTimeEffect(std::make_shared<DataTimeEffect>(TimeEffectMaster::Get(id), 1));
  hero->TimeEffect()->ClearByType(E_TimeEffect::AttackSpeed);
  EXPECT_EQ(hero->StatusHero->AtkSpeed(), 100);
  EXPECT_EQ(hero->StatusHero->Atk(), 130);
}

TEST_F(HandMadeEffectTest, AShieldDoesntWearWhileATagProtects) {
  rows.Add(Effect("ShieldByHpRate", 30));
  Begin();
  hero->ApplyTimeEffect(std::make_shared<DataTimeEffect>(TimeEffectMaster::Get("Tested"), 1));
  hero->ProtectByTag();
  EXPECT_EQ(LossToAShot(*this), 0);
  hero->EndTagProtection(hero->TagProtection());
  // 30 are still held back, so the protected shot used up nothing; a worn shield would let all 100
  // through.
  EXPECT_EQ(LossToAShot(*this), 70);
}

// At 0.5 seconds the shorter one is over and the longer still runs, so an end that simply switched
// protection off would let the shot through. Different ids let both stand side by side under
// IdOverwrite.
TEST_F(HandMadeEffectTest, TwoOfAKindProtectUntilTheLastEnds) {
  for (auto [id, time] : {std::pair("Longer", 1.9f), {"Shorter", 0.3f}}) {
    auto row = Effect("IgnoreMissile");
    row.SkillId = id;
    row.OverlapType = "IdOverwrite";
    row.Time = time;
    rows.Add(row);
  }
  Begin();
  for (auto* id : {"Longer", "Shorter"})
    hero->ApplyTimeEffect(std::make_shared<DataTimeEffect>(TimeEffectMaster::Get(id), 1));
  Loop::Run(0.5);
  EXPECT_EQ(LossToAShot(*this), 0);
  Loop::Run(1);
  EXPECT_EQ(LossToAShot(*this), 100);
}

// The stun ends at 0.5 and the flight at 1.9. At 1 second the end of the stun must not have set
// him going; at 2.5 nothing holds him any more.
TEST_F(HandMadeEffectTest, AHeroWhoseStunEndsInTheAirGoesOnAfterwards) {
  rows.Add(Effect("Airborne"));
  rows.Add<TimeEffectMaster>({.SkillId = "Short", .SkillType = "Stun", .Prob = 1000, .Time = 0.5f});
  Begin();
  for (auto* id : {"Tested", "Short"})
    hero->ApplyTimeEffect(std::make_shared<DataTimeEffect>(TimeEffectMaster::Get(id), 1));
  Loop::Run(1);
  EXPECT_TRUE(hero->IsAiPaused);
  Loop::Run(1.5);
  EXPECT_FALSE(hero->IsAiPaused);
}

TEST_F(HandMadeEffectTest, ARelicStaysEnhancedBehindADoor) {
  rows.Add(Effect("EnhanceHeroSkill", 0, "Default", "AttackCountMissile"));
  Begin();
  party->AddHeroSkill(Relic({.SkillType = "AttackCountMissile", .SkillId = "Heavy"}), true);
  // Effects come into the next room before the relics.
  hero->HeroSkillManager->Reset();
  hero->ApplyTimeEffect(std::make_shared<DataTimeEffect>(TimeEffectMaster::Get("Tested"), 1));
  // Sets the relics up while the effect already runs, so they have to pick the enhancement up; 300
  // below would mean they missed it.
  hero->HeroSkillManager->Initialize(party->SelectSkills());
  EXPECT_NEAR(RelicShot(*this), 500, 0.01);
  Loop::Run(2);
  EXPECT_NEAR(RelicShot(*this), 300, 0.01);
}

// A new value of E_TimeEffect needs a row in Cases() for this to pass.
TEST(TimeEffectKinds, HaveTheirCases) {
  EXPECT_THAT(KindsWithoutCase<E_TimeEffect>(Cases()), testing::IsEmpty());
}

}  // namespace Korvane::TimeEffectCases
