/*
 * Shoots missiles with one column of their table row changed and measures what became of them. A
 * table of cases gives for each column the change, the measure and the expected number, and one
 * parameterized test runs them all through the same second of flight. The tests after it cover
 * what a single number can't show: the box that looks ahead for walls, the warnings before a beam
 * strikes, and a beam that ends at its target.
 */
#include "battle/gimmicks/warning_attack_guide_manager.h"
#include "battle/missiles/go_missile_laser.h"
#include "skill_fight.h"

// For the columns that shape a missile's flight: one number after a second. The plain ball flies 10 units
// a second along z; who shot it steps 2 units aside and turns to the right.
namespace Korvane::MissileColumnCases {

using Fight = SkillFight;
using Missile = MissileMaster;

// Needs a missile still in flight, since at() throws on an empty list. Cases whose ball may be
// gone by the end use Count or Dealt instead.
Object& BallOf(Fight& f) { return f.Flying().at(0)->Host(); }
double Ahead(Fight& f) { return BallOf(f).Position().z; }
double Aside(Fight& f) { return BallOf(f).Position().x; }
// Distance from the origin in the ground plane, whichever way the ball has circled. With circling
// delayed by 0.6 seconds it flies out 6 units and then keeps about that distance.
double Away(Fight& f) { return std::hypot(Ahead(f), Aside(f)); }
double TenthsOfSize(Fight& f) { return 10 * BallOf(f).LocalScale().x; }
double TensOfDegrees(Fight& f) {
  // The arguments are x before z, so straight ahead is 0 and a turn to the right, towards x, is
  // positive: facing along x gives 90 degrees, which is 9.
  auto forward = BallOf(f).Forward();
  return glm::degrees(std::atan2(forward.x, forward.z)) / 10;
}
// Counts the ball itself too. Dropping another every 0.4 seconds from the start gives those of 0,
// 0.4 and 0.8, and so 4 in all; with a first delay of 0.7 there is one drop, and so 2.
double Count(Fight& f) { return static_cast<double>(f.Flying().size()); }
// A hit deals 100, so 200 means two hits, and 0 that the shot missed or was stopped.
double Dealt(Fight& f) { return f.Dealt(); }

void EnemyAhead(Fight& f) { f.AddEnemy("Ox", {0, 0, 3}); }
// About 39 degrees off the ball's way (4 aside, 5 ahead): a guide angle of 90 takes it in, one of
// 20 doesn't, and an unguided ball flies past.
void EnemyAside(Fight& f) { f.AddEnemy("Ox", {4, 0, 5}); }
void TimeStands(Fight& f) { f.battle->TimeScale->SetTimeScale(E_Team::Player, 0); }
// One wall beside the way, which touches the ball's side, and one across it; behind each an enemy.
void TwoWalls(Fight& f) {
  // Should this wall stop the ball, nothing is dealt; should the one across fail to, both enemies
  // are hit for 200. Only stopping at the right wall gives 100, as the case lets the ball pierce 9
  // times.
  Fight::AddPost(Tag::Wall, Layer::Wall, 1).SetPosition({2.1f, 0, 1});
  EnemyAhead(f);
  Fight::AddPost(Tag::Wall, Layer::Wall, 6);
  f.AddEnemy("Ox", {0, 0, 8});
}

struct Case {
  // Also becomes part of the test's name, so it must be unique and made of letters, digits or
  // underscores.
  const char* Name;
  void (*Set)(Missile&);
  double (*Look)(Fight&);
  // Follows from the columns' units. Speeds are in hundredths: an acceleration of 400 adds 4 / 2 =
  // 2 to the plain 10 units. With 1000 and a limit of 1200 the ball reaches speed 12 after 0.2
  // seconds, so it flies 11 * 0.2 + 12 * 0.8 = 11.8. Scales are in thousandths and rotations in
  // tenths of a degree.
  double Expected;
  // Adds enemies or walls, or stops time, once the hero stands and before the shot.
  void (*Before)(Fight&) = nullptr;
};
// Found by googletest through the namespace of Case; without it a failure would print the bytes of
// the struct.
void PrintTo(const Case& each, std::ostream* out) { *out << each.Name; }

// clang-format off
const Case cases[] = {
    {"Plain", [](Missile&) {}, Ahead, 10},
    {"SpeedAccel", [](Missile& m) { m.SpeedAccel = 400, m.LimitSpeedMax = 5000; }, Ahead, 12},
    {"LimitSpeedMax", [](Missile& m) { m.SpeedAccel = 1000, m.LimitSpeedMax = 1200; }, Ahead, 11.8},
    {"LimitSpeedMin", [](Missile& m) { m.SpeedAccel = -1000, m.LimitSpeedMin = 800, m.LimitSpeedMax = 1000; }, Ahead, 8.2},
    {"SpeedAccelStartDelay", [](Missile& m) { m.SpeedAccel = 800, m.LimitSpeedMax = 5000, m.SpeedAccelStartDelay = 0.5f; }, Ahead, 11},
    {"ScaleAccel", [](Missile& m) { m.ScaleAccel = 500; }, TenthsOfSize, 15},
    {"ScaleMax", [](Missile& m) { m.ScaleAccel = 500, m.ScaleMax = 1200; }, TenthsOfSize, 12},
    {"ScaleMin", [](Missile& m) { m.ScaleAccel = -900, m.ScaleMin = 600; }, TenthsOfSize, 6},
    {"ScaleAccelStartDelay", [](Missile& m) { m.ScaleAccel = 500, m.ScaleAccelStartDelay = 0.6f; }, TenthsOfSize, 12},
    {"Rotation", [](Missile& m) { m.Rotation = 900; }, TensOfDegrees, 9},
    {"RotationStartDelay", [](Missile& m) { m.Rotation = 900, m.RotationStartDelay = 0.5f; }, TensOfDegrees, 4.5},
    {"RotationLifeTime", [](Missile& m) { m.Rotation = 600, m.RotationLifeTime = 0.5f; }, TensOfDegrees, 3},
    {"RotationAccel", [](Missile& m) { m.RotationAccel = 1000, m.RotationMax = 9000; }, TensOfDegrees, 5},
    {"RotationInverseTime", [](Missile& m) { m.Rotation = 600, m.RotationInverseTime = 0.5f; }, TensOfDegrees, 3},
    {"UseRotateAroundByStartPosition", [](Missile& m) { m.UseRotateAroundByStartPosition = 1, m.RotateAroundByStartPositionStartDelay = 0.6f; }, Away, 6.2},
    {"LinkParentMove", [](Missile& m) { m.LinkParentMove = 1; }, Aside, 2},
    {"LinkParentDirection", [](Missile& m) { m.LinkParentDirection = 1; }, TensOfDegrees, 9},
    {"Unguided", [](Missile&) {}, Dealt, 0, EnemyAside},
    {"GuideAngle", [](Missile& m) { m.GuideAngle = 90, m.GuideCurveSpeed = 20; }, Dealt, 100, EnemyAside},
    {"GuideAngleTooNarrow", [](Missile& m) { m.GuideAngle = 20, m.GuideCurveSpeed = 20; }, Dealt, 0, EnemyAside},
    {"GuideDelay", [](Missile& m) { m.GuideAngle = 90, m.GuideCurveSpeed = 20, m.GuideDelay = 0.9f; }, Dealt, 0, EnemyAside},
    {"MoveMissileScript", [](Missile& m) { m.MoveMissileScript = "Field", m.MoveMissileRepeatTime = 0.4f; }, Count, 4},
    {"MoveMissileStartDelay", [](Missile& m) { m.MoveMissileScript = "Field", m.MoveMissileStartDelay = 0.7f, m.MoveMissileRepeatTime = 0.4f; }, Count, 2},
    {"NoMoveMissilesWhileTimeStands", [](Missile& m) { m.MoveMissileScript = "Field", m.MoveMissileRepeatTime = 5; }, Count, 1, TimeStands},
    {"MoveMissileLimitCount", [](Missile& m) { m.MoveMissileScript = "Field", m.MoveMissileRepeatTime = 0.1f, m.MoveMissileLimitCount = 2; }, Count, 3},
    {"PenetrateMissileScript", [](Missile& m) { m.Penetration = 1, m.PenetrateMissileScript = "Field", m.PenetrateMissileScriptCount = 1; }, Dealt, 200, EnemyAhead},
    {"ObstacleForwardOnly", [](Missile& m) { m.ObstacleForwardOnly = 1, m.Penetration = 9; }, Dealt, 100, TwoWalls},
    // A beam without a life time, which its clip ends.
    {"Beam", [](Missile& m) { m.Prefab = "Missile/TagStroke", m.BulletType = "Lazer", m.Penetration = 9; }, Dealt, 200, [](Fight& f) { EnemyAhead(f), f.AddEnemy("Ox", {0, 0, 9}); }},
    {"BeamsClip", [](Missile& m) { m.Prefab = "Missile/TagStroke", m.BulletType = "Lazer"; }, Count, 0},
};
// clang-format on

class EachMissileColumnTest : public SkillFight, public testing::WithParamInterface<Case> {};

TEST_P(EachMissileColumnTest, DoesWhatItSays) {
  auto& [name, set, look, expected, prepare] = GetParam();
  battle->MissileManager->InitializeAsync().Forget();
  AddHero();
  if (prepare) prepare(*this);
  auto missile = Ball();
  set(missile);
  Shoot(missile);
  ASSERT_EQ(Flying().size(), 1u);
  // Moved only after the shot has left, so the ball's place or direction changes with it only
  // where a column links the two.
  owner.SetPosition({2, 0, 0});
  owner.LookAt({9, 0, 0});
  Loop::Run(1);
  EXPECT_NEAR(look(*this), expected, 0.3);
}

INSTANTIATE_TEST_SUITE_P(All, EachMissileColumnTest, testing::ValuesIn(cases),
                         [](auto& info) { return std::string(info.param.Name); });

using ForwardBoxTest = SkillFight;

// The box that looks ahead of a missile is used again.
TEST_F(ForwardBoxTest, LooksAheadOfEachMissile) {
  battle->MissileManager->InitializeAsync().Forget();
  AddHero();
  auto missile = Ball();
  missile.ObstacleForwardOnly = 1;
  // Backwards first: the second missile gets a box that was last turned the other way, and it must
  // be turned anew to face ahead.
  for (int angle : {180, 0}) {
    Shoot(Script(missile, {.UseAbsAngle = 1, .AbsAngle = angle}));
    auto& flying = Flying().at(0)->Host();
    // The box is attached last, after whatever children the missile's own prefab has.
    auto& box = flying.Child(flying.ChildCount() - 1);
    ASSERT_EQ(box.Name(), "ForwardOnlyCheckBox");
    EXPECT_GT(glm::dot(box.Forward(), flying.Forward()), 0.9f);
    Flying().at(0)->ForceDestroy(true);
  }
}

// Else whoever shoots such missiles could hurt nobody.
TEST_F(ForwardBoxTest, TheyFlyAlsoWhereItsTemplateIsMissing) {
  // InitializeAsync, which the test above calls, is left out here, so the box's template isn't
  // there.
  Begin();
  auto missile = Ball();
  missile.ObstacleForwardOnly = 1;
  Shoot(missile);
  Loop::Run(0.6);
  EXPECT_EQ(Dealt(), 100);
  AddPost(Tag::Wall, Layer::Wall, 1.5f);
  // The damage adds up over both shots, so a total still at 100 means that the second one hit
  // nobody.
  Shoot(missile);
  Loop::Run(0.6);
  EXPECT_EQ(Dealt(), 100) << "through a wall";
}

using BeamTest = SkillFight;

TEST_F(BeamTest, WarnsUntilItStrikesOrIsCalledOff) {
  battle->WaringGuide = std::make_shared<WarningAttackGuideManager>(battle->PrefabCache);
  AddHero();
  auto row = Ball();
  row.Prefab = "Missile/EnemyBeam";
  row.BulletType = "Lazer";
  row.LifeTime = 3;
  // The warning lasts as long as the beam holds back. After 0.5 seconds both shapes show; at 1.1
  // the beam has struck. A beam called off is looked at after 0.6, when only the calling off can
  // have removed them.
  row.WarningTime = row.StartDelayTime = 1;
  row.WarningRange = 2;
  auto warnings = [] { return Object::FindAll<WarningAttackGuideBase>().size(); };
  for (auto* circle : {"", "Common/Ingame/WarningAttackGroundFill"}) {
    row.WarningPrefab = circle;
    for (bool isCalledOff : {false, true}) {
      Shoot(row);
      Loop::Run(0.5);
      EXPECT_EQ(warnings(), 2u);  // around who shoots, and along its way
      if (isCalledOff) Flying().at(0)->ForceDestroy(false);
      Loop::Run(isCalledOff ? 0.1 : 0.6);
      EXPECT_EQ(warnings(), 0u) << circle << isCalledOff;
      // A beam that struck lives for 3 seconds and would otherwise still be the first in flight on
      // the next round.
      battle->MissileManager->ClearFieldMissile();
    }
  }
}

TEST_F(BeamTest, WarnsWhereItIsWhenItsShooterIsGone) {
  battle->WaringGuide = std::make_shared<WarningAttackGuideManager>(battle->PrefabCache);
  shooter = Korvane::MissileShooter::Create(battle->MissileManager, E_Team::Enemy, nullptr);
  auto row = Ball();
  row.WarningTime = row.StartDelayTime = 1;
  // The script waits 0.5 seconds before it shoots, so the shooter is gone by the time the warning
  // appears. What remains is the one along the beam's way, at the place given here.
  Shoot(Script(row, {.StartDelay = 0.5f}), {5, 0, 3});
  owner.Destroy();  // as a box that has burst
  Loop::Run(0.7);
  auto warnings = Object::FindAll<WarningAttackGuideBase>();
  ASSERT_EQ(warnings.size(), 1);
  EXPECT_NEAR(warnings[0]->Host().Position().x, 5, 0.01f);
}

TEST_F(BeamTest, EndsAtItsTargetWhileItsMaterialChanges) {
  auto beam = Object::CreateAsleep("Beam");
  beam->Add<LineRenderer>().materials = {std::make_shared<Material>()};
  auto& laser = beam->Add<GoMissileLaserAlt>();
  laser._stopAtTarget = true;
  // Rises evenly from 0 to 8 in one second, so it is near 4 at half time and must stay at 8 once
  // the curve has ended.
  laser._materialAnimationInfos = {{.PropertyName = "_Glow", .AnimationCurve = Curve::Linear(0, 0, 1, 8)}};
  assets.Add("Effect/Beam", std::make_shared<Template>(beam));
  AddHero();
  auto& target = Object::Create("Target");
  target.SetPosition({0, 1, 10});
  target.Add<CapsuleCollider>().radius = 1;
  auto row = Ball();
  row.Prefab = "Beam";
  row.BulletType = "Lazer";
  row.LifeTime = 3;
  // Called directly, to hand over the target at which the beam is to stop.
  shooter
      ->ShootAsync({.ShootPos = {0, 1, 0},
                    .Direction = {0, 0, 1},
                    .MissileScript = Script(row),
                    .DamageParameter = std::make_shared<DamageParameter>(E_DamageType::Missile, 100, &owner),
                    .Target = &target})
      .Forget();
  // Held across both runs below, 1.1 seconds in all, which the beam's life of 3 seconds outlasts.
  auto& line = *Flying().at(0)->Get<LineRenderer>();
  Loop::Run(0.5);
  // Within the target, whose near side is at 10 - 1 = 9.
  EXPECT_NEAR(line.points.back().z, 9.5, 0.01);
  EXPECT_GT(line.OwnMaterials()[0]->Get<float>("_Glow"), 3.5f);
  Loop::Run(0.6);
  EXPECT_EQ(line.OwnMaterials()[0]->Get<float>("_Glow"), 8);
}

}  // namespace Korvane::MissileColumnCases
