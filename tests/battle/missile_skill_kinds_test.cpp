/*
 * Runs the skills of missiles through real fights and compares the outcome with a number. A table
 * pairs each skill row with a function that stages the attack and measures it, and one
 * parameterized test goes through the table: it adds the row, begins the fight, gives the hero a
 * relic that refers to the row, and calls the function. Tests below it cover what one number can't
 * show, such as effects, lost relics and burns that overlap. The last one holds the table against
 * the list of skill types.
 */
#include "battle/characters/go_character_pet.h"
#include "skill_fight.h"

// For each kind of missile skill: a hero who has it attacks, and one number shows what it did.
namespace Korvane::MissileSkillCases {

using Fight = SkillFight;

// ── Each gives what was dealt; a plain attack deals 100, a charge attack 300 ──
template <int times = 1>
double Attack(Fight& f) {
  // The number of attacks is a template argument so that each variant still fits the plain
  // function pointer in Case. The half second after it gives the shots time to arrive and a short
  // burn time to tick.
  f.Attack(times);
  Loop::Run(0.5);
  return f.Dealt();
}
double Charge(Fight& f) {
  f.ChargeAttack();
  return f.Dealt();
}
double Tag(Fight& f) {
  // Raises the event of the animation by hand: 2 brings the shot of the tag skill, where FlyingFor
  // uses 0 for a plain one.
  f.hero->Animation()->OnAnimationEvent({.Int = 2});
  Loop::Run(0.6);
  return f.Dealt();
}
double AtTheWeak(Fight& f) {
  // A tenth of its health is under the limits of 250 and 300 thousandths that the rows use.
  f.enemy->Status()->SetHp(Fight::OxHp / 10);
  return Attack(f);
}
template <int x, int z>
double WithAnotherAt(Fight& f) {
  f.AddEnemy("Ox", {x, 0, z});
  return Attack(f);
}
double AtAChampion(Fight& f) {
  f.enemy->DataEnemy()->IsReinforce = true;
  return Attack(f);
}
double Burning(Fight& f) {
  Attack(f);
  // Counts the fire's damage alone and leaves out the hit that lit it.
  return f.Dealt(E_DamageType::DotDamage_Fire);
}
double OffTheWall(Fight& f) {
  // Stands between the hero and his target, so what is dealt comes from the shot thrown back at
  // the ox behind him.
  f.AddPost(Tag::Wall, Layer::Wall, 1.5f);
  f.AddEnemy("Ox", {0, 0, -2}).SetIgnoreTargeting(true);  // or he would turn to it
  return Attack(f);
}

// ── Or something else ──
template <double (*attack)(Fight&)>
double IsCritical(Fight& f) {
  attack(f);
  // If nothing was hit, at() throws and the case fails, instead of passing as "not critical".
  return f.damages.at(0)->IsCritical;
}
template <double (*attack)(Fight&)>
double EnemyAtk(Fight& f) {
  attack(f);
  return f.enemy->Status()->Atk();
}
GoMissileBase& FlyingFor(Fight& f, double seconds) {
  // Moves the enemy far off, so that the missile is still in the air when it is looked at.
  f.enemy->Host().SetPosition({0, 0, 15});
  f.hero->Animation()->OnAnimationEvent({.Int = 0});
  Loop::Run(seconds);
  return *f.Flying().at(0);
}
double Speed(Fight& f) {
  auto& missile = FlyingFor(f, 0.1).Host();
  // Measured over 0.4 seconds from a point already in flight, then rounded to whole units a
  // second, which evens out the frames.
  float from = missile.Position().z;
  Loop::Run(0.4);
  return std::round((missile.Position().z - from) / 0.4);
}
// Rounded to steps of 0.2, since the size depends on the exact frame.
double SizeAfterHalfASecond(Fight& f) { return std::round(FlyingFor(f, 0.5).Host().LocalScale().x * 5) / 5; }
double Pets(Fight& f) {
  Attack<3>(f);
  return static_cast<double>(Object::FindAll<GoCharacterPet>().size());
}
double Pulls(Fight& f) {
  auto& beside = f.AddEnemy("Ox", {2, 0, 2});
  Attack(f);
  // The ox starts at x = 2, so anything under 1.9 means it was drawn towards the one that was hit.
  return beside.Position().x < 1.9f;
}

// Result is a bare function pointer, so a lambda in the table may not capture anything; what it
// needs has to come through the fight.
struct Case {
  MissilePropertyMaster Row;
  double (*Result)(Fight&);
  double Expected;
};
// GoogleTest finds this by its name and argument, and a failing case then shows its skill type
// instead of raw bytes.
void PrintTo(const Case& each, std::ostream* out) { *out << each.Row.SkillType; }

// Each row gets the same id and the SkillId "Tested", which the relics below refer to, so a test
// can use one such row at a time. Both IsApply flags are set, so that the skill also counts for
// tag skills and charge attacks.
MissilePropertyMaster Skill(const char* type, int value, std::array<int, 4> params = {},
                            const char* target = "", const char* effect = "") {
  return {.id = 1,
          .SkillId = "Tested",
          .SkillType = type,
          .TargetId = target,
          .TimeEffectId = effect,
          .SkillValue = value,
          .Param1 = params[0],
          .Param2 = params[1],
          .Param3 = params[2],
          .Param4 = params[3],
          .IsApplyTagSkill = 1,
          .IsApplyCharge = 1};
}

// Shares are in thousandths: MissileAddForward with 800 makes two missiles of 80 each,
// MissileAddDouble with 700 two of 70. Distances are in hundredths: the target is near enough for
// the limit of 350 but not for 250, and so gets 120 in one case and 100 in the other.
// OverlapAttack grows by 100 and then by 50 thousandths, so three hits deal 100, 110 and 115. The
// table is built at the first call, whatever the order in which static objects start.
const std::vector<Case>& Cases() {
  // clang-format off
  static const std::vector<Case> cases = {
      // More missiles
      {Skill("MissileAddForward", 800), Attack, 80 + 80},
      {Skill("MissileAddBack", 600), WithAnotherAt<0, -3>, 100 + 60},
      {Skill("MissileAddSide", 600), WithAnotherAt<4, 0>, 100 + 60},
      {Skill("MissileAddDiagonal", 700, {90}), WithAnotherAt<3, 3>, 100 + 70},
      {Skill("MissileAddStrafe", 500, {2, 1000, 80}), Attack, 100 + 2 * 50},
      {Skill("MissileAddDouble", 700, {150}), Attack, 70 + 70},
      {Skill("Explosion", 0, {1}, "Strike"), Attack, 100 + 100},
      {Skill("Explosion", 0, {0}, "Strike"), Attack, 100},
      {Skill("AddMoveMissile", 0, {50, 0, 2}, "Trail"), [](Fight& f) -> double { FlyingFor(f, 0.08); return f.Flying().size() > 1; }, 1},
      {Skill("EnemyHitMissile", 0, {}, "Strike"), Attack, 100 + 100},
      {Skill("EnemyHitChain", 600, {0, 0, 1, 5000}), WithAnotherAt<3, 4>, 100 + 60},
      {Skill("ElementLightning", 400, {0, 0, 2, 5000}, "Strike"), WithAnotherAt<3, 4>, 100 + 40 + 40},

      // Flight
      {Skill("Penetrate", 1, {500}), WithAnotherAt<0, 5>, 100 + 100},
      {Skill("Reflect", 1, {800}), OffTheWall, 80},
      {Skill("Snowball", 0, {500, 100}), Attack, 150},
      {Skill("AddScale", 600), SizeAfterHalfASecond, 1.6},
      {Skill("ScaleAcceleration", 2000), SizeAfterHalfASecond, 2},
      {Skill("AddSpeed", 100, {0, 500}), Speed, 15},
      {Skill("AddStartSpeed", 300), Speed, 13},

      // Conditions
      {Skill("TargetHpUnderDamageUp", 300, {250}), AtTheWeak, 125},
      {Skill("TargetHpUnderDamageUp", 300, {250}), Attack, 100},
      {Skill("TargetHpUnderCriticalUp", 300, {1000, 400}), AtTheWeak, 140},
      {Skill("TargetHpOverDamageUp", 900, {300}), Attack, 130},
      {Skill("TargetHpOverCriticalUp", 900, {1000}), IsCritical<Attack>, 1},
      {Skill("NormalAttackDamageUp", 200), Attack, 120},
      {Skill("NormalAttackDamageUp", 200), Charge, 300},
      {Skill("ChargeAttackDamageUp", 200), Charge, 360},
      {Skill("TagSkillDamageUp", 200), Tag, 120},
      {Skill("ChargeAttackCriticalUp", 1000), IsCritical<Charge>, 1},
      {Skill("CCDamageUp", 500, {}, "", "Burn"), Burning, 15},
      {Skill("DotDamageUp", 500, {}, "Fire", "Burn"), Burning, 15},
      {Skill("DotDamageUp", 500, {}, "Poison", "Burn"), Burning, 10},
      {Skill("DistanceOverDamageUp", 250, {200}), Attack, 120},
      {Skill("DistanceUnderDamageUp", 350, {200}), Attack, 120},
      {Skill("DistanceUnderDamageUp", 250, {200}), Attack, 100},
      {Skill("OverlapAttack", 5000, {100, 50, 400}), Attack<3>, 100 + 110 + 115},
      {Skill("ChampionDamageUp", 300), AtAChampion, 130},
      {Skill("BossDamageUp", 300), AtAChampion, 130},
      {Skill("DamageUpByProb", 1000, {0, 0}), Attack, 200},
      {Skill("MonsterTypeCriticalUp", 0, {1000}, "Normal"), IsCritical<Attack>, 1},
      {Skill("MonsterTypeCriticalDamageUp", 0, {400}, "Normal"), [](Fight& f) { f.hero->StatusHero->ApplyCriticalUp(1000); return Attack(f); }, 140},

      // Beyond damage
      {Skill("Enchant", 0, {}, "", "Plus30"), EnemyAtk<Attack>, 130},
      {Skill("EnchantTeam", 0, {}, "", "Plus30"), [](Fight& f) -> double { return EnemyAtk<Attack>(f) + f.hero->StatusHero->Atk(); }, 100 + 130},
      {Skill("ChargeAttackTimeEffect", 0, {}, "Plus30"), EnemyAtk<Charge>, 130},
      {Skill("ChargeAttackTimeEffect", 0, {}, "Plus30"), EnemyAtk<Attack>, 100},
      {Skill("SummonPet", 500, {0, 9000, 2}, "7"), Pets, 2},
      {Skill("AroundEnemyPulling", 0, {4000, 50}), Pulls, 1},
  };
  // clang-format on
  return cases;
}

// The fixture already is a test, so it takes just the parameter interface; TestWithParam would
// bring in a second testing::Test.
class EachMissileSkillTest : public SkillFight, public testing::WithParamInterface<Case> {};

TEST_P(EachMissileSkillTest, DoesWhatItSays) {
  rows.Add(GetParam().Row);
  // Every case gets this row, but only those that name "Burn" light it. A tick is 100 thousandths
  // of an attack of 100, so 10, and a bonus of 500 makes it 15.
  rows.Add<TimeEffectMaster>({.SkillId = "Burn",
                              .SkillType = "DotDamage",
                              .SkillTypeParam = "Fire",
                              .Prob = 1000,
                              .SkillValue = 100,
                              .Time = 0.5f});
  // The rows are in place before the fight begins, and the relic comes after, when there is a
  // party to give it to.
  Begin({.SkillType = "Default", .MissileScript = "Bolt"});
  party->AddHeroSkill(Relic({.SkillType = "Missile", .SkillId = "Tested"}), true);
  EXPECT_NEAR(GetParam().Result(*this), GetParam().Expected, 0.01);
}

INSTANTIATE_TEST_SUITE_P(All, EachMissileSkillTest, testing::ValuesIn(Cases()), NameOfKind);

using MissileSkillLookTest = SkillFight;

TEST_F(MissileSkillLookTest, ItsEffectFliesWithTheMissileAndEndsWithIt) {
  MissilePropertyMaster row{.id = 1, .SkillId = "Tested", .SkillType = "NormalAttackDamageUp"};
  row.AttachEffect = "Spark";
  rows.Add(row);
  AddSpark();
  Begin();
  party->AddHeroSkill(Relic({.SkillType = "Missile", .SkillId = "Tested"}), true);
  for (int shot = 0; shot < 2; ++shot) {  // the second one is of the pool
    EXPECT_TRUE(FlyingFor(*this, 0.2).Host().GetInChildren<ParticleSystem>());
    // Exactly one: a reused missile that kept its old effect would show two at the second shot.
    EXPECT_EQ(Sparks(), 1);
    Loop::Run(3);
    EXPECT_EQ(Sparks(), 0);
  }
}

TEST_F(MissileSkillLookTest, AnEnhancedChargeAttackIsOneToo) {
  rows.Add(Skill("ChargeAttackDamageUp", 200));
  Begin();
  party->AddHeroSkill(Relic({.SkillType = "Missile", .SkillId = "Tested"}), true);
  party->AddHeroSkill(Relic({.SkillType = "EnhanceChargeMissile"}), true);
  EXPECT_EQ(Charge(*this), 600);
}

TEST_F(MissileSkillLookTest, AnEchoAndItsShotHitAtItsOwnShare) {
  rows.Add(Skill("MissileAddDouble", 700, {150}));
  Begin();
  party->AddHeroSkill(Relic({.SkillType = "Missile", .SkillId = "Tested"}), true);
  party->AddHeroSkill(Relic({.SkillType = "AddChargeAttack", .Param1 = 400}), true);
  // The charge attack and its echo come to 600, and each is split into two at 0.7 of its strength,
  // which makes 840.
  EXPECT_NEAR(Charge(*this), (300 + 300) * 0.7 * 2, 1) << "whatever the shot's";
}

TEST_F(MissileSkillLookTest, WhoFloatsAboveATowerShootsBothOfTwoOverIt) {
  rows.Add(Skill("MissileAddForward", 800));
  Begin();
  // The tower stands where the hero is, so both missiles start over it. If it caught one of the
  // two, only 80 would be dealt.
  AddPost(Tag::MissileTower, Layer::MissileTower, 0);
  party->AddHeroSkill(Relic({.SkillType = "Missile", .SkillId = "Tested"}), true);
  party->AddHeroSkill(Relic({.HeroSkillId = "Balloon", .SkillType = "Levitation"}), true);
  Attack();
  Loop::Run(0.5);
  EXPECT_EQ(Dealt(), 80 + 80);
}

// The weapon's missiles outlast the relic.
TEST_F(MissileSkillLookTest, ALostRelicLeavesNoTrailBehindShots) {
  rows.Add(Skill("AddMoveMissile", 0, {50, 0, 2}, "Trail"));
  Begin();
  auto relic = Relic({.SkillType = "Missile", .SkillId = "Tested"});
  auto missilesOfACombo = [&] {
    size_t count = 0;
    for (int shot = 0; shot < 3; ++shot) {
      FlyingFor(*this, 0.08);
      count += Flying().size();
      // Three seconds clear the air, so that each count holds the missiles of its own shot alone.
      Loop::Run(3);
    }
    return count;
  };
  party->AddHeroSkill(relic, true);
  EXPECT_GT(missilesOfACombo(), 3u);
  party->RemoveHeroSkill(relic);
  // One missile for each of three shots. More would mean that the skill still hangs on the
  // weapon's missiles after the relic is gone.
  EXPECT_EQ(missilesOfACombo(), 3u);
}

TEST_F(MissileSkillLookTest, AWeaponWhoseShotsDoubleNeverStopsDoublingThem) {
  rows.Add(Skill("MissileAddDouble", 700, {150}));
  // Here the skill belongs to the weapon's own missile row and no relic brings it. The fourth
  // attack starts the combo over and so uses a step a second time; it has to deal 140 again,
  // neither 70 nor more.
  Changed(MissileMaster::Get("Bolt")).MissileProperty1 = "Tested";
  Begin();
  Attack(4);  // the combo has three steps
  Loop::Run(0.5);
  EXPECT_EQ(Dealt(), 4 * (70 + 70));
}

TEST_F(MissileSkillLookTest, ABurnStaysAsStrongAsTheShotThatLitIt) {
  rows.Add(Skill("Enchant", 0, {}, "", "Burn"));
  rows.Add<TimeEffectMaster>({.SkillId = "Burn",
                              .SkillType = "DotDamage",
                              .SkillTypeParam = "Fire",
                              .Prob = 1000,
                              .SkillValue = 100,
                              .Time = 60});
  Begin();
  party->AddHeroSkill(Relic({.SkillType = "Missile", .SkillId = "Tested"}), true);
  Attack();
  // Out of the line of fire, so that the next shot lights the new target and not this one again.
  enemy->Host().SetPosition({15, 0, 0});
  hero->SetTarget(&AddEnemy("Ox", {0, 0, 3}));
  hero->StatusHero->ApplyAttackUp(900);
  Attack();
  // Drops the two hits themselves, so that only ticks are left to count.
  damages.clear();
  Loop::Run(3);
  std::set<int> ticks;
  for (auto& damage : damages) ticks.insert(damage->Damage);
  // The first burn keeps ticking at 10, from an attack of 100, while the second ticks at 100, from
  // an attack of 1000. If a burn looked at the hero's attack anew for each tick, 10 would be
  // missing from the set.
  EXPECT_EQ(ticks, (std::set{10, 100}));
}

// It stands around his body, and is hit instead.
TEST_F(MissileSkillLookTest, BurnsABossWhoHasABoxForShots) {
  rows.Add(Skill("Enchant", 0, {}, "", "Burn"));
  rows.Add<TimeEffectMaster>({.SkillId = "Burn",
                              .SkillType = "DotDamage",
                              .SkillTypeParam = "Fire",
                              .Prob = 1000,
                              .SkillValue = 100,
                              .Time = 60});
  auto row = EnemyRow("Millwright");
  row.Scale = 2;
  row.HpMin = row.HpMax = OxHp;
  rows.Add(row);
  Begin();
  enemy->Host().SetPosition({15, 0, 0});
  hero->SetTarget(&AddEnemy("Millwright", {0, 0, 3}));
  party->AddHeroSkill(Relic({.SkillType = "Missile", .SkillId = "Tested"}), true);
  Attack();
  Loop::Run(1);
  EXPECT_GT(Dealt(E_DamageType::DotDamage_Fire), 0);

  // Now the missile goes on after its first touch and meets the body inside the box as well. Both
  // belong to one enemy, so there must be one touch and one hit of 100.
  Changed(MissileMaster::Get("Bolt")).Penetration = 1;
  damages.clear();
  hero->Animation()->OnAnimationEvent({.Int = 0});
  int touches = 0;
  Flying().at(0)->OnAttackEvent.Subscribe([&touches] { ++touches; });
  Loop::Run(0.6);
  EXPECT_EQ(touches, 1);
  EXPECT_EQ(Dealt(E_DamageType::Missile), 100);
}

using EnemySkillTest = SkillFight;

TEST_F(EnemySkillTest, EnchantsAFriendOnItsWayToTheHero) {
  Begin();
  auto& friendOnTheWay = AddEnemy("Ox", {0, 0, 1.5f});
  auto row = std::make_shared<MissilePropertyMaster>(Skill("EnchantTeam", 0, {}, "", "Plus30"));
  // The enemy has no relics, so the skill is put straight on a script of its own.
  auto script = std::make_shared<DataMissileScript>("Bolt");
  script->ApplyMissileSkills(
      std::make_shared<MissileSkills>(MissileSkills{std::make_shared<DataMissileSkill>(row, 1)}));
  int heroHp = hero->Status()->Hp();
  enemy->MissileShooter()
      ->ShootAsync(
          {.ShootPos = {0, 1, 2.6f},
           .Direction = {0, 0, -1},
           .MissileScript = script,
           .DamageParameter = std::make_shared<DamageParameter>(E_DamageType::Missile, 100, &enemy->Host())})
      .Forget();
  Loop::Run(0.5);
  EXPECT_EQ(friendOnTheWay.Status()->Atk(), 130);
  EXPECT_LT(hero->Status()->Hp(), heroHp);
}

// The first three do nothing. A forced tag needs a whole battle: sandbox/play-skills has it in "Hot Potato".
TEST(MissileSkillKinds, HaveTheirCases) {
  // ElementsAre wants exactly these, in this order, so a new skill type fails here until it has a
  // case in the table or a place in this list.
  EXPECT_THAT(KindsWithoutCase<E_MissileSkillType>(Cases()),
              testing::ElementsAre("KillHp", "Stun", "RadiusDamage", "ForceTag"));
}

}  // namespace Korvane::MissileSkillCases
