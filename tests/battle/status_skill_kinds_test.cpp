/*
 * Runs a table of status skills through one parameterized test: a case adds its row to the master
 * data, gives it to the hero as a relic or as a passive ability, begins a fight and compares one
 * number of the hero's status with the expected one. The table is filtered by source into two
 * suites. Its rows share the SkillId "Tested", by which the relic or the ability refers to them.
 * Further tests cover passive abilities that give damage reductions or a hero skill, and the last
 * one looks for kinds without a case.
 */
#include "skill_fight.h"

// For each kind of status skill: one of the hero's numbers, with it as a relic or as a passive ability.
namespace Korvane::StatusSkillCases {

using Status = CharacterStatusHero;

// The getter is a template argument, so the result is a plain function and fits the same Look
// pointer as a lambda without captures.
template <auto stat>
double Of(const Status& status) {
  return (status.*stat)();
}

// The values are bits: Both is 3, so it meets either source in the & of CasesOf, while AsRelic &
// AsAbility is 0.
enum Source { AsRelic = 1, AsAbility, Both };
struct Case {
  StatusSkillMaster Row;
  double (*Look)(const Status&);
  double Expected;
  Source From = Both;
};
void PrintTo(const Case& each, std::ostream* out) { *out << each.Row.SkillType; }

// The RelicCount kinds use `most` as their upper bound: 30 with a bound of 20 lifts the attack
// from 100 to 120, not to 130.
StatusSkillMaster Flat(const char* type, int value, int most = 0) {
  StatusSkillMaster row{
      .id = 9, .SkillId = "Tested", .SkillType = type, .Apply = "Default", .SkillValue = value};
  row.SkillValue2 = most;
  return row;
}
StatusSkillMaster Share(const char* type, int perMille) {
  auto row = Flat(type, perMille);
  row.Apply = "Percent";
  return row;
}

// The numbers rest on a hero with attack 100, 1000 hit points, move speed 4 and a tag cooltime of
// 20. Some kinds take their share of another number: 30 per mille of 1000 hit points add 30
// attack, and 500 per mille of 100 attack add 50 hit points. AttackNormal is also looked at
// through AtkCharge, which has to stay at 100.
const std::vector<Case>& Cases() {
  // What is for one kind of attack only, an ability can give only by way of a hero skill.
  // clang-format off
  static const std::vector<Case> cases = {
      {Share("AttackStatus", 200), Of<&Status::AtkTag>, 120},
      {Share("AttackNormal", 200), Of<&Status::Atk>, 120, AsRelic},
      {Share("AttackNormal", 200), Of<&Status::AtkCharge>, 100, AsRelic},
      {Share("AttackTag", 200), Of<&Status::AtkTag>, 120, AsRelic},
      {Share("AttackCharge", 200), Of<&Status::AtkCharge>, 120, AsRelic},
      {Share("AttackUpByHp", 30), Of<&Status::Atk>, 130, AsRelic},
      {Flat("AttackRelicCount", 30, 20), Of<&Status::Atk>, 120, AsRelic},
      {Share("AttackSpeed", 250), Of<&Status::AtkSpeed>, 125},
      {Flat("AttackSpeedRelicCount", 30, 20), Of<&Status::AtkSpeed>, 120, AsRelic},
      {Share("MoveSpeed", 250), Of<&Status::MoveSpeed>, 5},
      {Flat("CriticalStatus", 150), Of<&Status::CriticalTag>, 150},
      {Flat("CriticalNormal", 150), Of<&Status::Critical>, 150, AsRelic},
      {Flat("CriticalNormal", 150), Of<&Status::CriticalTag>, 0, AsRelic},
      {Flat("CriticalTag", 150), Of<&Status::CriticalTag>, 150, AsRelic},
      {Flat("CriticalCharge", 150), Of<&Status::CriticalCharge>, 150, AsRelic},
      {Flat("CriticalDamageStatus", 300), Of<&Status::CriticalDamageRateTag>, 0.3},
      {Flat("CriticalDamageNormal", 300), Of<&Status::CriticalDamageRate>, 0.3, AsRelic},
      {Flat("CriticalDamageTag", 300), Of<&Status::CriticalDamageRateTag>, 0.3, AsRelic},
      {Flat("CriticalDamageCharge", 300), Of<&Status::CriticalDamageRateCharge>, 0.3, AsRelic},
      {Share("MaxHp", 200), Of<&Status::MaxHp>, 1200},
      {Share("HpUpByAttack", 500), Of<&Status::MaxHp>, 1050},
      {Flat("RecoveryHpUp", 300), Of<&Status::AddHealRate>, 0.3},
      {Flat("Evasion", 30), [](const Status& s) -> double { return s.EvasionMelee() + s.EvasionMissile(); }, 60},
      {Flat("EvasionMissile", 30), Of<&Status::EvasionMissile>, 30},
      {Flat("EvasionMelee", 30), Of<&Status::EvasionMelee>, 30},
      {Share("TagCooltimeReduce", 250), Of<&Status::TagCooltime>, 15},
      {Flat("ElementDamageRate", 300), Of<&Status::ElementDamageRate>, 0.3},
      {Flat("BossDamageRate", 300), Of<&Status::BossDamageRate>, 0.3},
      // The charge takes a second; its move lasts 0.2 seconds, at a power of 8, and stops 2 units before.
      {Share("ChargeTimeReduce", 250), Of<&Status::ChargeTime>, 0.75},
      {Share("ChargeMoveTime", 500), Of<&Status::ChargeMoveTime>, 0.3},
      {Share("ChargeMovePower", 500), Of<&Status::ChargeMovePower>, 12},
      {Share("ChargeMoveStopDistance", 500), Of<&Status::ChargeMoveStopDistance>, 3},
      // Relics can't change these.
      {Flat("Def", 40), Of<&Status::Def>, 40, AsAbility},
      {Flat("Hit", 40), Of<&Status::Hit>, 40, AsAbility},
      {Flat("ElementDamageReduce", 40), Of<&Status::ElementDamageReduce>, 40, AsAbility},
      {Flat("CriticalDamageReduce", 40), Of<&Status::CriticalDamageReduce>, 40, AsAbility},
  };
  // clang-format on
  return cases;
}

// Works on a copy, so the static table keeps its rows for the other suite. From is narrowed to the
// one source because the test compares it with ==, and Both would equal neither.
std::vector<Case> CasesOf(Source source) {
  auto cases = Cases();
  std::erase_if(cases, [&](auto& each) { return !(each.From & source); });
  for (auto& each : cases) each.From = source;
  return cases;
}

class EachStatusSkillTest : public SkillFight, public testing::WithParamInterface<Case> {};

TEST_P(EachStatusSkillTest, DoesWhatItSays) {
  auto& [row, look, expected, source] = GetParam();
  rows.Add(row);
  // The base of the ChargeMove cases: 500 per mille more turn 0.2 into 0.3, 8 into 12 and 2 into
  // 3.
  auto& charge = Changed(EquipWeaponChargeMaster::Get(2));
  charge.ChargeMoveTime = 0.2f;
  charge.ChargeMovePower = 8;
  charge.ChargeMoveEnemyStopDistance = 2;
  // Nothing after Begin hands the ability over, so its row has to be there before.
  if (source == AsAbility)
    rows.Add<RevenantAbilityMaster>(
        {.id = 1, .AbilityType = "Passive", .ApplyType = "Self", .SkillType = "Status", .SkillId = "Tested"});
  Begin();
  if (source == AsRelic) {
    party->AddHeroSkill(Relic({.SkillType = "IgnoreFirstDamage"}), true);  // one to be counted
    party->AddHeroSkill(Relic({.SkillType = "Status", .SkillId = "Tested"}), true);
  }
  EXPECT_NEAR(look(*hero->StatusHero), expected, 0.01);
}

INSTANTIATE_TEST_SUITE_P(Relics, EachStatusSkillTest, testing::ValuesIn(CasesOf(AsRelic)), NameOfKind);
INSTANTIATE_TEST_SUITE_P(Abilities, EachStatusSkillTest, testing::ValuesIn(CasesOf(AsAbility)), NameOfKind);

using PassiveAbilityTest = SkillFight;

// The ability names a key that two rows share, and both must count. The shot loses 300 per mille
// of 100 and takes 70; with the Trap row alone it would take the full 100.
TEST_F(PassiveAbilityTest, GivesAllReductionsOfItsKey) {
  rows.Add<DamageReduceMaster>({.id = 2, .Key = "Coat", .SkillType = "Trap", .SkillValue = 500});
  rows.Add<DamageReduceMaster>({.id = 3, .Key = "Coat", .SkillType = "Missile", .SkillValue = 300});
  rows.Add<RevenantAbilityMaster>({.id = 1,
                                   .AbilityType = "Passive",
                                   .ApplyType = "Self",
                                   .SkillType = "DamageReduce",
                                   .SkillId = "Coat"});
  Begin();
  ShootAtHero();
  EXPECT_EQ(hero->CurrentHp(), 1000 - 70);
}

TEST_F(PassiveAbilityTest, GivesItsHeroSkillInEachRoom) {
  rows.Add(Share("AttackNormal", 200));
  rows.Add<HeroSkillMaster>(
      {.HeroSkillId = "Own", .SkillType = "Status", .SkillId = "Tested", .MaxLevel = 1});
  rows.Add<RevenantAbilityMaster>(
      {.id = 1, .AbilityType = "Passive", .ApplyType = "Self", .SkillType = "HeroSkill", .SkillId = "Own"});
  Begin();
  // The second round shows that the skill comes back after a reset without piling up: 100 would
  // mean it was lost, 140 that it was given twice.
  for (int room = 0; room < 2; ++room) {
    hero->HeroSkillManager->Reset();
    hero->HeroSkillManager->Initialize({});
    EXPECT_EQ(hero->StatusHero->Atk(), 120);
  }
}

// That one does nothing.
TEST(StatusSkillKinds, HaveTheirCases) {
  EXPECT_THAT(KindsWithoutCase<E_StatusSkillType>(Cases()), testing::ElementsAre("ElementDamage"));
}

}  // namespace Korvane::StatusSkillCases
